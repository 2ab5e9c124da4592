import { updateHouseRecording } from '@/api/broker'
import { QUIET } from '@/api/client'
import type { Listing } from '@/model/room'

/** `manage_type` of work on a listing. */
const workCodes = { opened: 1, followedUp: 2 } as const

/** Counts work for the agency's statistics. */
export const recordWork = ({ id }: Listing, work: keyof typeof workCodes): void =>
  void updateHouseRecording({ manage_type: workCodes[work], sales_center_id: id }, QUIET).catch(() => {})
