/** Facts of listings and new homes that their cards don't show. */
import { readTime } from '@/utils/dates'
import type { Id } from './answer'
import { businessOf, isHome, trimTrailingZeros, type Facts } from './houseFacts'
import type { Building, PlotInfo } from './project'
import type { Listing } from './room'

export function floorLevel({ XXDZ, ZLC }: { XXDZ?: string; ZLC?: unknown }, { lowUpTo = -Infinity } = {}): string {
  const floor = Number(XXDZ?.split('-')[1] || Number.NaN)
  const total = Number(ZLC)
  if (floor <= lowUpTo) return '低'
  if (!floor || !total) return '-'
  return floor * 3 < total ? '低' : floor * 3 < total * 2 ? '中' : '高'
}

/** How long the owner has had the property, such as 满两年. Counted from the first date in a text like
 *  "房本日期2019-01-10". */
export function holdingPeriod(text: string, now = Date.now()): string {
  const date = /\d{4}-\d{2}-\d{2}/.exec(text)?.[0]
  const days = (date && Math.floor((now - readTime(`${date} 00:00:00`)) / 86_400_000)) || 0
  return days < 730 ? '不满两年' : days <= 1825 ? '满两年' : '满五年'
}

/** How many desks fit into an office, such as "13-26". The desks use four fifths of the area, and each desk needs 3 to
 *  6 m². */
export function workstations(area?: Id | null): string {
  const size = Number.parseFloat(String(area))
  return Number.isNaN(size) ? '-' : [6, 3].map((each) => Math.floor((size * 4) / (5 * each))).join('-')
}

export function plotRatio(info?: PlotInfo): string {
  const [built, ground] = [Number(info?.JJMJ) || Number(info?.ZJZMJ), Number(info?.ZDMJ)]
  return built && ground ? trimTrailingZeros(built / ground) : ''
}

export function buildingOf(listing: Facts): Partial<Building> {
  const unit = (isHome(listing) ? listing : businessOf(listing)).XXDZ?.split('-')[0]
  return listing.room_building?.[0] ?? listing.room?.building?.find(({ DYH }) => unit && String(DYH) === unit) ?? {}
}

/** Merges a listing with its `info`, `rent` and `business`, whose values take precedence. */
export function flatListing(listing: Listing): Listing {
  const flat: Listing = Object.assign({ ...listing }, !isHome(listing) && businessOf(listing))
  // The nested records may have these fields, too.
  const { id, uuid, created_at } = listing
  return Object.assign(flat, flat.info, flat.rent, listing.business?.business_rent, { id, uuid, created_at })
}

/** The code 0 means that a company can be registered at the address. */
export const registrationText = (KFZCGS: unknown): string =>
  (KFZCGS ?? '') === '' ? '' : Number(KFZCGS) === 0 ? '可注册' : '不可注册'
