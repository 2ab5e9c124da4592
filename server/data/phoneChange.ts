/** Changes a user's phone number, also in the user's agencies, billing data and private listings: the old number may
 *  soon belong to a stranger. */
import { ownerFields } from '../../src/model/listingEntry'
import { agencies, members } from './agencies'
import { invoiceTitles } from './invoices'
import type { User } from './people'
import { rows } from './rooms'

export function changePhone(one: User, phone: string): void {
  const follow = (record: object | undefined, ...names: string[]) => {
    const entries = record as Record<string, unknown> | undefined
    for (const name of names) if (entries?.[name] === one.phone) entries[name] = phone
  }
  for (const member of members) if (member.uid === one.id) follow(member, 'LXDH')
  for (const agency of agencies) follow(agency, 'operator_phone', 'phone')
  for (const title of invoiceTitles) if (title.by === one.id) follow(title, 'SPRSJ')
  for (const { room, keeper, agency } of rows)
    if (room && keeper === one.id && !agency) follow(room.business?.business_info ?? room, ownerFields(room).phone)
  one.phone = phone
}
