import { updateHouseRecording } from '@/api/broker'
import { QUIET } from '@/api/client'
import type { Listing } from '@/model/room'

/** The agency's statistics: 1 the listing was opened, 2 a follow-up was written. */
export const recordWork = ({ id }: Listing, manage_type: 1 | 2): void =>
  void updateHouseRecording({ manage_type, sales_center_id: id }, QUIET).catch(() => {})
