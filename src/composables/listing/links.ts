/** Opens the pages of the agents' workbench. */
import type { InviteType } from '@/model/chatCards'
import type { Listing, SalesRow } from '@/model/room'
import { push, type Query } from '@/platform/pages'

/** `type` in the address of a listing's page in the workbench. It decides which footer the page has, and whether the
 *  page shows the listing's keeper. */
export const viewMode = { colleague: 0, own: 1, publicPool: 3, readOnly: 4 } as const
export type ViewMode = (typeof viewMode)[keyof typeof viewMode]

export const openView = ({ uuid }: Listing, query: Query) =>
  push({ path: '/pages/house/listing/mainInfo', query: { uuid, ...query } })

export function openRow({ id, project, hand_house }: SalesRow, type: ViewMode) {
  if (project) return push({ path: '/pages/house/listing/projectInfo', query: { id: project.id } })
  return hand_house && openView(hand_house, type === viewMode.publicPool ? { type, outer_id: id } : { type })
}

const entryQuery = ({ LRLX, JYLX, uuid }: Listing) => ({ house: LRLX, sell: JYLX, id: uuid })

/** `type` in the address of the form with a listing's details: whether it opens for reading or for editing. */
export const detailMode = { read: 0, change: 1 } as const

export const openDetailEntry = (listing: Listing, type: (typeof detailMode)[keyof typeof detailMode]) =>
  push({ path: '/pages/house/info/index', query: { ...entryQuery(listing), type } })

/** Opens the entry form, filled with a listing's data. With `edit` the form changes this listing. Without it the form
 *  creates a new listing. */
export const openEntryForm = (listing: Listing, query: { edit?: 1 } = {}) =>
  push({ path: '/pages/house/listing/basicInformation', query: { ...entryQuery(listing), ...query } })

export const openFollowUps = ({ uuid }: Listing) => push({ path: '/pages/house/listing/followup', query: { uuid } })

export const openMatching = ({ uuid }: Listing, type: InviteType) =>
  push({ path: '/pages/house/listing/mateList/mateList', query: { uuid, type } })
