import type { SettingRow } from '@/components/list/settingRow'
import type { Scale } from '@/composables/circle/settings'
import type { CircleConfig } from '@/model/circleSettings'

/** With a `key` the row is a switch for that member of the configuration. With a `scale` as well it is a picker. */
export interface Setting extends SettingRow {
  key?: keyof CircleConfig
  scale?: Scale
}
