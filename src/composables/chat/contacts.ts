import { awaitOnce } from '@/platform/bus'
import type { Contact } from '@/platform/contacts'
import { push } from '@/platform/pages'

/** Opens the address book to take a name and the first number from it; both may be empty. */
export function pickContact(take: (picked: { name: string; phone: string }) => void): void {
  awaitOnce('getPhone', ({ displayName, phoneNumbers }: Partial<Contact>) =>
    take({ name: displayName ?? '', phone: phoneNumbers?.[0]?.value.replace(/\s/g, '') ?? '' }),
  )
  void push({ path: '/pages/IM/contacts/contacts', query: { type: 'getPhone' } })
}
