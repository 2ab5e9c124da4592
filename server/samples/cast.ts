/** Chooses the people of the sample content. */
import { testAccounts } from '../data/testAccounts'
import { agencies, membersOf } from '../data/agencies'
import { people } from '../data/people'
import { pick } from '../data/seed'

/** The agency that sells and lets homes, and the one that builds them. */
export const [brokerAgency, , builderAgency] = agencies as [(typeof agencies)[0], unknown, (typeof agencies)[0]]
export const staffOf = (agency: { id: number }) => membersOf(agency).map(({ uid }) => uid)

export const usersWithProfile = people
  .filter(({ introduction, is_youth_mode, logoff_time }) => introduction && !is_youth_mode && !logoff_time)
  .map(({ id }) => id)

/** Users without a profile. Most sample texts fit them. */
export const usersWithoutProfile = people
  .filter(({ birthday, phone }) => !birthday && !testAccounts.some((one) => one.phone === phone))
  .map(({ id }) => id)

const said = new Set<string>()
/** Returns a user from `among` who hasn't written this text yet, and records that this user has written it now. The
 *  search starts at the index `at`. */
export function speakerOf(text: string, among: number[], at: number): number | undefined {
  const by = among.map((_, step) => pick(among, at + step)).find((id) => !said.has(`${id} ${text}`))
  if (by) said.add(`${by} ${text}`)
  return by
}
