/** Shows an item's place on the map. Not a part of `itemPages.ts`, so that the first screen doesn't load the map
 *  service. */
import type { NewsItem } from '@/model/news'
import { showLocation } from '@/platform/places'

export const openPlace = ({ address_name: name, latitude, longitude }: NewsItem) =>
  showLocation({ name, latitude: Number(latitude), longitude: Number(longitude) })
