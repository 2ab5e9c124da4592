import type { Id } from '@/model/answer'
import type { MapAnswer, MapDistrict } from '@/model/region'
import { settings } from '@/settings'
import { get, prepare } from './endpoint'
import type { Bag } from './endpoint'
import { askMap } from './places'

type Districts = MapAnswer & { districts: MapDistrict[] }
type DistrictArg = Bag & { keywords: Id }

const { method, template, travel } = get.built<DistrictArg, Districts>(() => `${settings.mapHost}/v3/config/district`)

/** Asks the map service for a region and what lies below it. */
async function ask(arg?: DistrictArg): Promise<Districts> {
  // `subdistric` is the service's own spelling.
  const fixed = { key: settings.mapKey, extensions: 'all', output: 'json', subdistric: 3 }
  const { path } = prepare({ method, template, travel }, { ...fixed, ...(arg as DistrictArg) })
  return askMap<Districts>(path)
}

export const getDistrict = Object.assign(ask, { method, template, travel })
