import type { SettingRow } from '@/components/list/settingRow'
import type { Scale } from '@/composables/circle/settings'
import type { CircleConfig } from '@/model/circle'

/** With a `key` of the configuration the row is its switch, or with a `scale` too its picker. */
export interface Setting extends SettingRow {
  key?: keyof CircleConfig
  scale?: Scale
}
