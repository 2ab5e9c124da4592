import { usePicker } from '@/composables/pickerPage'
import type { Contact } from '@/platform/contacts'
import { phoneOf, plainNumber } from '@/utils/written'

/** Returns a function that opens the address book. */
export function useContactPicker(take: (picked: { name: string; phone: string }) => void): () => void {
  const open = usePicker<Contact>('/pages/IM/contacts/contacts?type=getPhone', ({ displayName, phoneNumbers }) =>
    take({ name: displayName ?? '', phone: phoneOf(plainNumber(phoneNumbers?.[0]?.value ?? '')) }),
  )
  return () => void open()
}
