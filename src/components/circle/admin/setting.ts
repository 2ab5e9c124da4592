import type { SettingRow } from '@/components/list/settingRow'
import type { SettingChoices } from '@/composables/circle/settings'
import type { CircleConfig } from '@/model/circleSettings'

/** A row of the circle's settings. If it has a `key`, a switch in the row changes that setting. If it also has a
 *  `scale`, a picker replaces the switch. */
export interface Setting extends SettingRow {
  key?: keyof CircleConfig
  scale?: SettingChoices
}
