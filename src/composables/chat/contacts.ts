import { awaitOnce } from '@/platform/bus'
import type { Contact } from '@/platform/contacts'
import { push } from '@/platform/pages'
import { phoneOf } from '@/utils/written'

/** Opens the address book to take a name and the first number from it; both may be empty. */
export function pickContact(take: (picked: { name: string; phone: string }) => void): void {
  awaitOnce('getPhone', ({ displayName, phoneNumbers }: Partial<Contact>) =>
    take({ name: displayName ?? '', phone: phoneOf(phoneNumbers?.[0]?.value ?? '') }),
  )
  void push({ path: '/pages/IM/contacts/contacts', query: { type: 'getPhone' } })
}
