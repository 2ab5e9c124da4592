import { usePicker } from '@/composables/pickerPage'
import type { Contact } from '@/platform/contacts'
import { phoneOf, plainNumber } from '@/utils/written'

/** Returns a function that opens the address book. A contact without a number is ignored. */
export function useContactPicker(take: (picked: { name: string; phone: string }) => void): () => void {
  const open = usePicker<Contact>('/pages/IM/contacts/contacts?type=getPhone', ({ displayName, phoneNumbers }) => {
    const phone = phoneOf(plainNumber(phoneNumbers?.[0]?.value ?? ''))
    if (phone) take({ name: displayName ?? '', phone })
  })
  return () => void open()
}
