/** The phone's address book: the browser's own picker where there is one, else sample contacts. */
import { app } from './app'
import { modal } from './dialogs'
import { PlatformError } from './failure'
import { callService } from './local'
import { allowContacts, contactsGrant } from './permissions'

export interface Contact {
  displayName: string
  phoneNumbers: { value: string }[]
}

interface ContactPicker {
  select(fields: string[], options: { multiple: boolean }): Promise<{ name?: string[]; tel?: string[] }[]>
}
const picker = () => (navigator as { contacts?: ContactPicker }).contacts

export const contacts = {
  /** Asks once whether the app may read the sample contacts, and throws if not. Only `PermissionScreen` can change the
   *  answer later. The browser's own picker needs no permission. */
  async open(): Promise<void> {
    if (picker()) return
    if (contactsGrant() === 'undetermined') {
      const { confirm } = await modal({
        title: '模拟通讯录',
        content: '允许应用读取通讯录吗？浏览器不提供通讯录，这里使用示例联系人。',
        cancelText: '拒绝',
        confirmText: '允许',
      })
      allowContacts(confirm)
    }
    if (contactsGrant() !== 'authorized') throw new PlatformError('getAddressBook:fail No Permission', 1)
  },
  async all(): Promise<Contact[]> {
    const own = picker()
    if (!own) return callService<Contact[]>('contacts')
    const chosen = await app.covered(() => own.select(['name', 'tel'], { multiple: true }))
    return chosen.map(({ name = [], tel = [] }) => ({
      displayName: name[0] ?? '',
      phoneNumbers: tel.map((value) => ({ value })),
    }))
  },
}
