import type { Demand } from './customer'

/** A text such as "500-800万·110-130㎡·3居". With `keepEmpty` the separators of a home's missing facts stay:
 *  "500-800万··". */
export function demandSummary(demand: Demand, { units = true, rentUnit = true, keepEmpty = false } = {}): string {
  const { FWLX, XLZJ_ZONG, XLZJ_ZU, MJ, JS, SPLX, LDXQ } = demand
  const last = { 住宅: JS, 商铺: SPLX, 写字楼: LDXQ }
  if (!(FWLX in last)) return ''
  const amount = (value: Demand[string], unit: string) => value && (units ? `${value}${unit}` : value)
  const parts = [amount(XLZJ_ZONG, '万') || amount(XLZJ_ZU, rentUnit ? '元/月' : ''), amount(MJ, '㎡'), last[FWLX]]
  return (keepEmpty && FWLX === '住宅' ? parts : parts.filter(Boolean)).join('·')
}

export const demandName = ({ GMLX, FWLX }: Demand): string => GMLX + FWLX
