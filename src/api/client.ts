/** The HTTP client: adds the credential, renews an expired one, and handles refusals. */
import type { Answer } from '@/model/answer'
import { passwordPage, passwordStep, WALLET_PAGE, type PasswordStep } from '@/model/payPassword'
import type { LoginToken, Session } from '@/model/user'
import { PlatformError } from '@/platform/failure'
import { services } from '@/platform/local'
import { cloudAccount } from '@/platform/cloud'
import { request, type NetworkAnswer } from '@/platform/network'
import { currentPage, stayChecker, type PageInstance } from '@/platform/pages'
import { settings } from '@/settings'
import { changeSession, dropSession, isSameUser, tabIdentity, storedSession, switchedFrom } from '@/store/session'
import { noteStatus, smsLimit, statusOf, troubleOf, UNAVAILABLE } from '@/utils/answers'
import { $showMsg, ShowToast } from '@/platform/dialogs'
import { openLogin } from '@/store/login'
import { post, sendThrough, type Call } from './endpoint'
import { getAppUserInfo } from './ownRecord'
import { idempotencyKey, withRetries } from './repeats'

interface Spoken {
  message?: string
  msg?: string
}

export interface FailedAnswer {
  statusCode: number
  data: Spoken & Record<string, unknown>
  request: Call
}

const REFRESH = '/user/auth/token'
/** Paths where a refused guest isn't asked to log in. */
const silentForGuests = (path: string) => path === '/circle/home' || path.includes('/advertisement/')

/** With this option the client shows no error message and opens no login page. */
export const QUIET = { quiet: true }

/** Some changes are sent by GET. */
const isReading = ({ method, changes }: Call) => method === 'GET' && !changes

const isAbsolute = (path: string) => /^[a-z][a-z\d+.-]*:\/\//i.test(path)

function address({ template, path }: Call): string {
  if (isAbsolute(path)) return path
  const base = settings.apiHost + (template.startsWith('/api/') ? '' : '/app/v2')
  return `${base}/${path.replace(/^\//, '')}`
}

function credential(session: LoginToken | undefined = storedSession()): Record<string, string> {
  return { authorization: `${session?.token_type ?? 'Bearer'} ${session?.token ?? 'guest'}` }
}

/** Calls about the session, such as loading, switching or ending it. They don't send the header `x-opened-for`, which
 *  contains this tab's identity: if the user has switched the identity in another tab, the server refuses calls with
 *  the old one. This tab must still be able to load the new identity, or to log out. */
const isAboutSession = (path: string) => path === '/user/info' || path.startsWith('/user/auth/')

/** Headers beyond the interface go only to a back end with extensions. Other back ends may refuse them by their CORS
 *  rules. */
function header(call: Call): Record<string, string> {
  if (isAbsolute(call.path)) return {}
  const own = credential(call.options?.login)
  if (!settings.extensions) return own
  const identity = storedSession() && !isAboutSession(call.path) && tabIdentity()
  return {
    ...call.headers,
    ...call.options?.headers,
    ...own,
    ...(identity && { 'x-opened-for': identity }),
  }
}

/** These fields go only to a back end with extensions: the interface doesn't have them. */
const EXTRA_FIELDS = ['writing', 'edits', 'after']
const bodyOf = ({ body }: Call): unknown =>
  settings.extensions || !body
    ? body
    : JSON.parse(JSON.stringify(body, (name, value) => (EXTRA_FIELDS.includes(name) ? undefined : value)))

/** The names of codes and counts. */
const NUMBERS = new RegExp(
  [
    '^(has|is|new|news|no)_',
    '^(alipay|apple|data|disable|label|last_record|original|qq|wechat)$',
    '(anonymous|code|comment_user|count|flag|forbidden|method|_number|pages?|permission|_question|renew|role|scope)$',
    '(sort|status?|_theme|times|total|type|watermark)$',
  ].join('|'),
  'i',
)
/** Back ends differ in the form of some values. Codes and counts may arrive as texts, and become numbers here. What isn't
 *  set may arrive as null, and is left out, so that default values replace it. */
const read = (name: string, value: unknown) =>
  typeof value === 'string' && NUMBERS.test(name) && /^(0|-?[1-9]\d{0,4})$/.test(value)
    ? Number(value)
    : (value ?? undefined)

/** Does nothing if the refused credential is no longer the stored one. */
function endExpiredSession(sent: Session | undefined): void {
  if (storedSession()?.token !== sent?.token) return
  // A guest has no session to end.
  if (sent) dropSession()
  $showMsg('更新用户信息失败，请重新登录')
  openLogin()
}

const tokenupdate = post.path<void, Answer<{ token: string }>>(REFRESH)

/** The renewal under way. Calls that are refused together share it, since a back end may accept an expired credential
 *  only once. */
let renewal: Promise<boolean> | undefined
function shared(begun: Promise<boolean>): Promise<boolean> {
  // Another renewal may have begun meanwhile.
  const end = () => {
    if (renewal === begun) renewal = undefined
  }
  // If the answer is lost on the line, later calls don't wait for it.
  setTimeout(end, 10_000)
  begun.then(end, end)
  return begun
}

async function renew(before: Session, quiet?: boolean): Promise<boolean> {
  const { data } = await tokenupdate(undefined, { quiet })
  const isRenewed = Boolean(data?.token && changeSession({ token: data.token }, before))
  if (isRenewed) cloudAccount.refreshToken()
  return isRenewed
}

/** Whether the server has refused the credential. A lost connection or a server error isn't a refusal. */
const isRefusal = (failure: unknown) => statusOf(failure) === 401 || troubleOf(failure).final === true

/** Returns whether the caller may send its refused request again. `sent`: the session with which it was sent. The caller
 *  may not if the server refuses to renew the credential, or if the user has logged out or another user has logged in
 *  meanwhile. */
async function refreshCredential(sent: Session | undefined, quiet?: boolean): Promise<boolean> {
  const session = storedSession()
  if (!session) return false
  // The credential has been renewed, or a user has logged in, since the request was sent.
  if (sent?.token !== session.token) return !sent || isSameUser(sent, session)
  renewal ??= shared(renew(session, quiet))
  return renewal.catch((reason) => {
    if (!isRefusal(reason)) throw reason
    // Ending the session shows a message and opens the login page. A quiet call may do neither, so it leaves this to
    // the next call that isn't quiet.
    if (!quiet) endExpiredSession(session)
    return false
  })
}

async function unauthorised(call: Call, answer: NetworkAnswer, repeated: boolean, sent?: Session): Promise<unknown> {
  const failure = whole(call, answer)
  const quiet = call.options?.quiet
  if (repeated || call.path === REFRESH) throw failure
  if (!storedSession() && !quiet && !silentForGuests(call.path)) endExpiredSession(sent)
  if (!(await refreshCredential(sent, quiet))) throw failure
  return againRequest(call)
}

const againRequest = (call: Call) => send(call, true)

/** Sends a request that isn't one of the API's operations, such as an upload, with the credential. */
async function authorised<A extends { statusCode: number }>(
  request: (header: Record<string, string>) => Promise<A>,
): Promise<A> {
  const sent = storedSession()
  const answer = await request(credential(sent))
  const isRepeated = answer.statusCode === 401 && (await refreshCredential(sent))
  return isRepeated ? request(credential()) : answer
}

/** Called when the server refuses a request because the user's identity has changed, for example in another tab. If
 *  this tab's pages still belong to the earlier identity, storing the user's new record restarts the app. */
async function followIdentity(): Promise<void> {
  const before = storedSession()
  const { data } = await getAppUserInfo(undefined, QUIET)
  changeSession({ userinfo: data }, before)
}

const whole = (call: Call, { statusCode, data }: NetworkAnswer) => ({ statusCode, data, request: call }) as FailedAnswer

let askingForPassword = false

async function askForPassword(step: PasswordStep, page: PageInstance | undefined): Promise<void> {
  const target = passwordPage(step)
  const { route, rawQuery } = currentPage() ?? {}
  if (askingForPassword || target === `/${route}?${rawQuery}`) return
  const first = step === passwordStep.set
  const text = first ? '请先设置密码' : '请先输入密码'
  if (!page) return
  // After the password the wallet usually opens. If the current page is the wallet, the password page replaces it:
  // otherwise the wallet would be open twice. The page for setting a first password also replaces any other page, but
  // not the home page, which holds the tabs.
  const leaves = first ? route !== 'pages/home/homePage/index' : `/${route}` === WALLET_PAGE
  askingForPassword = true
  await (leaves ? page.replace : page.push)(target)
  askingForPassword = false
  setTimeout(() => ShowToast(text), 100)
}

/** A gateway may refuse with a web page or an empty body. */
function worded(data: unknown): Spoken {
  const refusal = (typeof data === 'object' && data ? data : {}) as Spoken
  return refusal.message || refusal.msg ? refusal : { ...refusal, message: UNAVAILABLE }
}

/** After these statuses a `create` call may be sent again, so it keeps its idempotency key. */
const OPEN_OUTCOME = [401, 502, 503, 504]

async function send(call: Call, repeated = false): Promise<unknown> {
  const sent = storedSession()
  const page = currentPage()
  const stays = stayChecker()
  const own = header(call)
  const change = settings.extensions && !isReading(call) ? idempotencyKey(call) : undefined
  if (change) own['idempotency-key'] = change.key
  const ask = () => request({ url: address(call), method: call.method, header: own, data: bodyOf(call), read })
  const answer = await (change ? withRetries(ask) : ask())
  const { statusCode, data } = answer
  // A gateway or a public Wi-Fi may answer with a web page.
  const succeeded = statusCode >= 200 && statusCode < 300
  const isMarkup = typeof data === 'string' && data !== '' && !answer.header.get('content-type')?.includes('json')
  if (!isMarkup && !OPEN_OUTCOME.includes(statusCode)) change?.answered()
  if (succeeded && isMarkup) throw new PlatformError('request:fail the answer is no data', statusCode, UNAVAILABLE)
  if (succeeded || statusCode === 302) return data
  if (statusCode === 401) return unauthorised(call, answer, repeated, sent)

  const refusal = worded(data)
  const { message, msg } = refusal
  // The user must learn of a refused change on any page, but of a refused read only on the page that made it.
  const isHeard = !call.options?.quiet && (page?.inUse() || !isReading(call))
  const say = (text?: string) => text && isHeard && $showMsg(smsLimit(text) ?? text)
  const identity = own['x-opened-for']
  if (statusCode === 412 && identity) {
    // The user may have switched the identity in this tab while the call was under way.
    if (isReading(call) && !repeated && (await switchedFrom(identity))) return againRequest(call)
    say(message)
    followIdentity().catch(() => {})
    throw whole(call, { ...answer, data: refusal })
  }
  switch (statusCode) {
    case 403:
      say(message || msg)
      throw whole(call, { ...answer, data: refusal })
    case 405:
      say(msg || message)
      throw whole(call, { ...answer, data: refusal })
    case 428:
      say(message)
      if (message?.includes('实名认证')) void page?.push('/pages/mi/authentication/list')
      throw refusal
    case 460:
    case 461:
      void askForPassword(statusCode === 460 ? passwordStep.set : passwordStep.verify, stays() ? page : undefined)
      throw whole(call, answer)
    default:
      say(message || msg)
      noteStatus(refusal, statusCode)
      throw refusal
  }
}

export function setUpClient(): void {
  sendThrough((call) => send(call))
  const map = { host: settings.mapHost, key: settings.mapKey }
  Object.assign(services, { host: settings.apiHost, map, header: credential, authorised })
}
