import type { AreaProvince, DeepReadonly, FilterOption } from '../types'

interface RegionNode {
  title: string
  children?: readonly RegionNode[]
}

const option = (name: string, submenu?: FilterOption[]): FilterOption =>
  submenu ? { name, value: name, submenu } : { name, value: name }

/** The options of a region menu from the area tree. A bar marks them, so each bar needs its own. */
export const areaOptions = (provinces: DeepReadonly<AreaProvince[]>): FilterOption[] =>
  provinces.map(({ name, cities }) =>
    option(
      name,
      cities.map((city) =>
        option(
          city.name,
          city.districts.map((district) => option(district.name)),
        ),
      ),
    ),
  )

/** The same from the server's region tree. */
export const regionOptions = (nodes: readonly RegionNode[]): FilterOption[] =>
  nodes.map(({ title, children }) => option(title, children && regionOptions(children)))
