import type { Customer, Demand } from '@/model/customer'

/** What a customer looks for in one line. Shops and offices leave out what isn't known. */
export function demandSummary({ FWLX, XLZJ_ZONG, XLZJ_ZU, MJ, JS, SPLX, LDXQ }: Demand): string {
  const price = XLZJ_ZONG ? `${XLZJ_ZONG}万` : XLZJ_ZU && `${XLZJ_ZU}元/月`
  const last = { 住宅: JS, 商铺: SPLX, 写字楼: LDXQ }
  return FWLX in last ? [price, MJ && `${MJ}㎡`, last[FWLX]].filter(Boolean).join('·') : ''
}

export const followSummary = ({ follow, watch }: Partial<Customer>): string =>
  `${follow?.at(-1)?.content || '暂无跟进'} | ${watch?.length ? '已带看' : '未带看'}`
