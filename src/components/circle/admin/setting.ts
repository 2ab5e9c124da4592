import type { SettingRow } from '@/components/list/settingRow'
import type { SettingChoices } from '@/composables/circle/settings'
import type { CircleConfig } from '@/model/circleSettings'

/** A row of the circle's settings. With a `key` it changes that setting: with a picker if there is a `scale`, else with
 *  a switch. */
export interface Setting extends SettingRow {
  key?: keyof CircleConfig
  scale?: SettingChoices
}
