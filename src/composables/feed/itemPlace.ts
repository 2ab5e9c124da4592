import type { NewsItem } from '@/model/news'
import { showLocation } from '@/platform/places'

export const openPlace = ({ address_name: name, latitude, longitude }: NewsItem) =>
  showLocation({ name, latitude: Number(latitude), longitude: Number(longitude) })
