import type { Demand } from '@/model/customer'

const MONEY = 'SF YG FKFS MJ'
const PLACE = 'ZX CX LC LL SQ XQ GZDD'
const OFFICE = 'FJ QJXQ LDXQ DZ'
const SHOP = 'SPLX SPYT FSSS QTXQ'

/** The fields that count for the completion rate, by type of demand. A key that is listed twice counts twice. */
const formatNum: Record<Demand['GMLX'], Record<Demand['FWLX'], string>> = {
  买二手: {
    住宅: `GFMD XLZJ_ZONG ${MONEY} JS ${PLACE} YT GFZZ ${OFFICE}`,
    商铺: `XLZJ_ZONG ${MONEY} ${PLACE} YT ${SHOP} FJ QJXQ DZ`,
    写字楼: `XLZJ_ZONG ${MONEY} ${PLACE}`,
  },
  租赁: {
    住宅: `XLZJ_ZU ${MONEY} JS ${PLACE} QTXQ ZQ QTXQ ${OFFICE}`,
    商铺: `XLZJ_ZU XLDJ ${MONEY} ${PLACE} ${SHOP} ${OFFICE}`,
    写字楼: `XLZJ_ZU XLDJ ${MONEY} ${PLACE}`,
  },
  买新房: {
    住宅: `GFMD XLZJ_ZONG ${MONEY} JS ${PLACE} GFZZ ${OFFICE}`,
    商铺: `XLZJ_ZONG ${MONEY} ${PLACE} ${SHOP} ${OFFICE}`,
    写字楼: `XLZJ_ZONG ${MONEY} ${PLACE}`,
  },
}

/** The number of a customer's fields besides the demands, such as the name. `completionRate` gets only the demands, so
 *  these fields always count as empty. The rate therefore never reaches 100%. */
const OWN_FIELDS = 7

export function completionRate(demands: readonly Demand[] = []): number {
  const values = demands.flatMap((one) => formatNum[one.GMLX]?.[one.FWLX]?.split(' ').map((key) => one[key]) ?? [])
  return Math.round((values.filter(Boolean).length * 100) / (values.length + OWN_FIELDS))
}
