/** Converts the circles of older operations to `Circle`, and reads their settings. */
import { getCircleSetting } from '@/api/user'
import type { Id } from '@/model/answer'
import type { Circle } from '@/model/circle'
import type { LegacyCircle, LegacySettings } from '@/model/legacyCircle'
import { isOn } from '@/utils/flags'

export const asCircle = (legacy: LegacyCircle): Circle => ({
  id: legacy.id,
  title: legacy.name,
  avatar: legacy.cover,
  introduction: legacy.introduce,
  heat: legacy.hots,
  is_pay: legacy.pay_number ? 1 : 0,
  number_people: legacy.count?.user ?? legacy.user_count,
  circle_leader: { name: legacy.lineup?.creater.nickname ?? '' },
})

export const readSettings = async (circle: Id) => (await getCircleSetting({ circle })).data

/** A circle without this setting allows sharing. */
export const allowsSharing = (settings?: LegacySettings | null) => !!settings && isOn(settings.YXFXZT ?? 1)
export const watermarkOf = (settings?: LegacySettings) => (isOn(settings?.KQSY) ? settings?.name : undefined)

export const defaultSettings: Partial<LegacySettings> = {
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
