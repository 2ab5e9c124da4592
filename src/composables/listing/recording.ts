import { updateHouseRecording } from '@/api/broker'
import { QUIET } from '@/api/client'
import type { Listing } from '@/model/room'

/** Counts work for the agency's statistics: 1 for an opened listing, 2 for a follow-up. */
export const recordWork = ({ id }: Listing, manage_type: 1 | 2): void =>
  void updateHouseRecording({ manage_type, sales_center_id: id }, QUIET).catch(() => {})
