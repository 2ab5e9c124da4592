/** Rows that several settings pages share. */
import { ref } from 'vue'
import { linkRow, type SettingRow } from '@/components/list/settingRow'
import { storage } from '@/platform/storage'
import { ShowToast } from '@/platform/dialogs'

/** A row that opens the operator's text with this name. */
export const agreementRow = (type: string) =>
  linkRow(type, { path: '/pages/mi/homePage/privacyDetails', query: { type } })

export function deviceSwitch(title: string, key: string, tip: string): SettingRow {
  const on = ref(Boolean(storage.get(key)))
  return {
    title,
    tip,
    get on() {
      return on.value
    },
    toggle(next) {
      storage.set(key, next)
      on.value = next
    },
  }
}

export const idleSwitch = (title: string): SettingRow => ({
  title,
  on: true,
  toggle: () => ShowToast('暂未开放'),
})
