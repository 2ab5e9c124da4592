/** For tests: calls operations as a user would, past the network. */
import { prepare, type Operation } from '../src/api/endpoint'
import { dispatch } from './answers'
import './routes'
import { people } from './data/people'
import { issue, startSession } from './sessions'

/** The test account with this number, counted from 1, in a session of its own; 0 is a guest. */
export const as = (account: number) => {
  const authorization = account ? `Bearer ${issue(startSession(people[account - 1]!)).token}` : undefined
  return async <A, R>(operation: Operation<A, R>, arg?: A) => {
    const { method, path, body } = prepare(operation, arg)
    const query = Object.fromEntries(new URL(path, 'http://x').searchParams)
    const answer = await dispatch({ method, path, query, body, authorization })
    return answer as { status: number; body: R & { message?: string } }
  }
}
