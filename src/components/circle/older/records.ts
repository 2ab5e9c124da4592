/** Between the records of the older interface and the pieces that show a circle. */
import { getCircleSetting } from '@/api/user'
import type { Id } from '@/model/answer'
import type { Circle } from '@/model/circle'
import type { OlderCircle, OlderSettings } from '@/model/olderCircle'
import { isOn } from '@/utils/flags'

export const asCircle = (older: OlderCircle): Circle => ({
  id: older.id,
  title: older.name,
  avatar: older.cover,
  introduction: older.introduce,
  heat: older.hots,
  is_pay: older.pay_number ? 1 : 0,
  number_people: older.count?.user ?? older.user_count,
  circle_leader: { name: older.lineup?.creater.nickname ?? '' },
})

export const readSettings = async (circle: Id) => (await getCircleSetting({ circle })).data

export const allowsSharing = (settings?: OlderSettings | null) => isOn(settings?.YXFXZT)
export const olderWatermark = (settings?: OlderSettings) => (isOn(settings?.KQSY) ? settings?.name : undefined)

export const defaultSettings: Partial<OlderSettings> = {
  YXFXZT: '0',
  SZFBQZ: JSON.stringify({
    theme: '所有人',
    is_theme: false,
    comment: '所有人',
    is_anonymous: false,
    month_order: '无限次',
  }),
  SZNRBHQX: JSON.stringify({ is_read: false, is_download: false }),
  FBZTQX: '0',
  FBPLQX: '1',
  JJFZQZNR: '0',
  JJXZ: null,
  KQSY: '1',
}
