import type { Flag, Id } from './answer'

/** A province, city or district. */
export interface Region {
  /** The administrative code. */
  id: Id
  title: string
  short_title?: string
  children?: Region[]
  /** Whether listings of the city carry a listing code. */
  property_number?: Flag
}

export interface MapDistrict {
  name: string
  districts: MapDistrict[]
}

export interface MapAnswer {
  /** "1" when the query succeeded. */
  status: string
}
