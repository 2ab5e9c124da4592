import { expect, it } from 'vitest'
import type { Demand } from '@/model/customer'
import { demandsToSend } from './demandsToSend'

const home = { id: 1, GMLX: '买二手', FWLX: '住宅', MJ: '90-110', JS: '3居-3居' } as Demand
const shop = { id: 2, GMLX: '租赁', FWLX: '商铺', MJ: '50-100' } as Demand
const office = { id: 3, GMLX: '租赁', FWLX: '写字楼', MJ: '100-150' } as Demand
const smaller = { ...home, MJ: '70-90' }
const fewerRooms = { ...home, JS: '2居-3居' }
const kiosk = { ...shop, MJ: '1-50' }

it.each([
  [
    "keeps a colleague's edit and addition",
    [fewerRooms, shop],
    [smaller, shop, office],
    [{ ...fewerRooms, MJ: '70-90' }, shop, office],
  ],
  ["keeps a colleague's removal", [smaller, shop], [home], [smaller]],
  ['removes what was removed here', [home], [home, kiosk], [home]],
  ['keeps what was changed here and removed there', [home, kiosk], [home], [home, kiosk]],
  ['adds what is new here', [home, shop, office], [home, shop], [home, shop, office]],
])('%s', (_, form, stored, sent) => {
  expect(demandsToSend(form, structuredClone([home, shop]), stored)).toEqual(sent)
})
