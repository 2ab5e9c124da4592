/** Converts a new customer from the older form into the record that the current form sends. The older form sends one
 *  demand, mixed with the customer's own data. The current form sends a list of demands. */
import type { Bag } from '../../../src/api/endpoint'
import type { Ask } from '../../answers'
import { entryOf } from '../../json'

/** "1000万-2000万" is 1000-2000, "200平以上" is 200. */
const range = (text: string) => text.match(/\d+/g)?.join('-') ?? ''

export function fromFlatForm({ text, number }: Ask): Bag {
  const rents = text('way') === '租赁'
  const home = text('type') === '住宅'
  const [rooms] = text('room').split(' ')
  return {
    name: text('name'),
    phone: text('phone'),
    sex: entryOf({ 先生: '男', 女士: '女' }, text('sex')) ?? text('sex'),
    score: Math.min(3, number('score')),
    from: text('from'),
    group: text('group'),
    DKQK: text('loan'),
    demand: [
      {
        GMLX: text('way'),
        FWLX: text('type'),
        // The older form sends a total price even for a tenant.
        XLZJ_ZONG: rents ? '' : range(text('total_price')),
        XLZJ_ZU: rents ? range(text('rent')) : '',
        XLDJ: rents && !home ? range(text('unit_price')) : '',
        MJ: range(text('area')),
        JS: home && rooms ? `${rooms}-${rooms}` : '',
        GFMD: text('purpose'),
        SQ: text('business_district'),
        XQ: text('community'),
        GZDD: text('address'),
      },
    ],
  }
}
