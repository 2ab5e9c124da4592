/** Login credentials, their sessions, and what a user has proved in a session, such as knowing the pay password. */
import { randomBytes } from 'node:crypto'
import { isGone, people, type User } from './data/people'
import { refuse } from './refusal'

export interface Session {
  user: User
  /** The uuid of the user's membership in the agency for which the user acts; absent for a private person. */
  membership?: string
  /** The push id of the phone of this session. */
  pushId?: string
  /** What the user has proved in this session, such as knowing the pay password, with the time when each proof expires.
   *  Several proofs of the same kind are possible, since each payment uses one up. */
  proofs: Map<string, number[]>
}

interface Credential {
  session: Session
  until: number
  /** Until this time the credential can be exchanged for a new one, even if it has expired. */
  renewUntil: number
  /** The credential that this one replaces. */
  replaces?: Credential
}

export const lifetime = {
  use: Number(process.env.QUORVI_SESSION_SECONDS ?? 86_400) * 1000,
  renewal: 30 * 86_400_000,
  /** How long a replaced credential stays valid after the first use of the new one, for calls still under way. */
  grace: 60_000,
}

const credentials = new Map<string, Credential>()

export function issueCredential(session: Session, replaces = ''): { token: string; token_type: string } {
  const now = Date.now()
  const token = randomBytes(24).toString('base64url')
  credentials.set(token, {
    session,
    until: now + lifetime.use,
    renewUntil: now + lifetime.renewal,
    replaces: credentials.get(replaces),
  })
  return { token, token_type: 'Bearer' }
}

export const tokenOf = (authorization = '') => authorization.split(' ').at(-1) ?? ''

/** What the app sends as credential for a guest. */
const NOBODY = ['', 'Bearer', 'guest']

/** An invalid credential is refused, and not treated as a guest's. */
export function sessionOf(authorization?: string, renewing = false): Session | undefined {
  const token = tokenOf(authorization)
  if (NOBODY.includes(token)) return undefined
  const credential = credentials.get(token)
  if (!credential || credential[renewing ? 'renewUntil' : 'until'] <= Date.now()) refuse(401, '登录已过期，请重新登录')
  const old = credential.replaces
  if (old) {
    old.renewUntil = Math.min(old.renewUntil, Date.now() + lifetime.grace)
    old.until = Math.min(old.until, old.renewUntil)
    delete credential.replaces
  }
  return credential.session
}

/** From now on the phone with this `pushId` gets the push messages of the session's user, and of nobody else. */
export function bindPhone(session: Session, pushId: string): void {
  if (!pushId) return
  for (const { session: other } of credentials.values()) if (other.pushId === pushId) delete other.pushId
  session.pushId = pushId
}

export const phonesOf = ({ id }: { id: number }): Set<string> =>
  new Set(
    [...credentials.values()].flatMap(({ session: { user, pushId }, renewUntil }) =>
      user.id === id && pushId && renewUntil > Date.now() ? pushId : [],
    ),
  )

/** Finds the user even if the session of the credential has ended. */
export const userOfCredential = (authorization?: string): User | undefined =>
  credentials.get(tokenOf(authorization))?.session.user

const endings: ((session: Session) => void)[] = []
export const onSessionEnd = (hear: (session: Session) => void): void => void endings.push(hear)

export function endSession(session: Session): void {
  for (const credential of credentials.values())
    if (credential.session === session) credential.until = credential.renewUntil = 0
  for (const hear of endings) hear(session)
}

export function endSessions(user: User): void {
  for (const { session } of credentials.values()) if (session.user === user) endSession(session)
}

export const startSession = (user: User): Session => ({ user, proofs: new Map() })

const valid = (session: Session | undefined, what: string) =>
  (session?.proofs.get(what) ?? []).filter((until) => until > Date.now())
export const prove = (session: Session, what: string, minutes = 10) =>
  void session.proofs.set(what, [...valid(session, what), Date.now() + minutes * 60_000])
export const isProved = (session: Session | undefined, what: string) => valid(session, what).length > 0
/** Removes one proof: each payment uses one up. */
export const spendProof = (session: Session, what: string) =>
  void session.proofs.set(what, valid(session, what).slice(1))

export const userByPhone = (phone: string) => people.find((user) => !isGone(user) && user.phone === phone)
