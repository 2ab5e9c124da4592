import type { SettingRow } from '@/components/list/settingRow'
import type { SettingChoices } from '@/composables/circle/settings'
import type { CircleConfig } from '@/model/circleSettings'

/** A row of the circle's settings. With a `key` it is a switch for that setting, and with a `scale` as well a
 *  picker. */
export interface Setting extends SettingRow {
  key?: keyof CircleConfig
  scale?: SettingChoices
}
