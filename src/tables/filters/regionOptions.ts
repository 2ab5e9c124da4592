/*
 * Turns region trees into the nested options of filter menus, with each name doubling as the
 * option's value. The area tree is imported only when `withRegions` runs, which then puts the
 * resulting options into the menus that wait for them.
 */
import { fetchCode } from '@/platform/late'
import type { AreaProvince, DeepReadonly, FilterOption, MenuTable } from '../types'

interface RegionNode {
  title: string
  children?: readonly RegionNode[]
}

const option = (name: string, submenu?: FilterOption[]): FilterOption =>
  submenu ? { name, value: name, submenu } : { name, value: name }

/** A choice has three levels, so a city without districts is repeated as its only district. */
export const areaOptions = (provinces: DeepReadonly<AreaProvince[]>): FilterOption[] =>
  provinces.map(({ name, cities }) =>
    option(
      name,
      cities.map((city) =>
        option(
          city.name,
          (city.districts.length ? city.districts : [city]).map((district) => option(district.name)),
        ),
      ),
    ),
  )

/**
 * Nodes without `children` become plain options and end the recursion; an empty `children` array
 * still gives an empty submenu.
 */
export const regionOptions = (nodes: readonly RegionNode[]): FilterOption[] =>
  nodes.map(({ title, children }) => option(title, children && regionOptions(children)))

export async function withRegions(menus: MenuTable): Promise<MenuTable> {
  const { areaList } = await fetchCode(() => import('../regions/areaTree'))
  const submenu = areaOptions(areaList)
  // Menus that already have options, or have another type, pass through as the same objects. The
  // filled ones are copies, because the tables are read-only.
  return menus.map((menu) => (menu.type === 'grade' && !menu.submenu.length ? { ...menu, submenu } : menu))
}
