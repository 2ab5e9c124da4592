import { copyTable, deepFreeze } from '../copy'
import type { FilterMenu, MenuTable } from '../types'
import { hierarchy } from './build'
import { changingFilter } from './changing'
import {
  businessMenuArea,
  businessMenuMore,
  businessMenuMoreNew,
  businessMenuMoreNo,
  businessMenuSort,
  businessMenuType,
  businessRentMenuSort,
  businessSellMenuSort,
  priceMenu,
  rentMenu,
} from './consumer'
import { consumerQuery } from './query'

const anyPrice = hierarchy('价格', [{ name: '不限', value: '' }], 'price')

/** The menus for each type, in the order of `businessMenuType`: 全部, 租商铺, 买商铺, 租写字楼, 买写字楼. */
const byType: MenuTable[] = [
  [anyPrice, businessMenuSort, businessMenuMore],
  [rentMenu, businessRentMenuSort, businessMenuMore],
  [priceMenu, businessSellMenuSort, businessMenuMore],
  [rentMenu, businessRentMenuSort, businessMenuMoreNo],
  [priceMenu, businessSellMenuSort, businessMenuMoreNo],
]

/** `typePosition` is null until a type is chosen. */
export const commercialMenus = (typePosition: number | null): FilterMenu[] =>
  copyTable(typePosition === null ? [anyPrice, businessMenuSort, businessMenuMoreNew] : byType[typePosition])

/** The menus with which the commercial list opens. */
export const businessMenuList: MenuTable = deepFreeze([businessMenuType, businessMenuArea, ...byType[0]])

export const commercialFilter = () =>
  changingFilter(({ indexs, vlaue }) => {
    const [type] = indexs[0]
    return [...vlaue.slice(0, 2), ...commercialMenus(typeof type === 'number' ? type : null)]
  }, consumerQuery)
