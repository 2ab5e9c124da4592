/** For tests: calls operations as a given user, without the network. */
import { prepare, type Given, type Operation } from '../src/api/endpoint'
import { dispatch } from './answers'
import './routes'
import { membershipsOf } from './data/agencyViews'
import { people } from './data/people'
import { issueCredential, startSession } from './sessions'

type More = Partial<Parameters<typeof dispatch>[0]>

/** Returns a function that calls operations as a sample user. `account`: the user's number, from 1; 0 is a guest.
 *  `brand`: the short name of the agency for which the user acts. */
export const as = (account: number, brand?: string) => {
  const session = account ? startSession(people[account - 1]!) : undefined
  if (session && brand)
    session.membership = membershipsOf(session.user).find(({ mechanism }) => mechanism.PPMC === brand)!.uuid
  const authorization = session && `Bearer ${issueCredential(session).token}`
  return async <A, R>(operation: Operation<A, R>, ...[arg, more]: Given<NoInfer<A>, More>) => {
    const { method, path, body } = prepare(operation, arg)
    const query = Object.fromEntries(new URL(path, 'http://x').searchParams)
    const answer = await dispatch({ method, path, query, body, authorization, ...more })
    return answer as { status: number; body: R & { message?: string } }
  }
}
