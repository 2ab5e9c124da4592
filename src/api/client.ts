/** The one HTTP client: credential, central status handling, and one refresh of an expired credential. */
import type { Answer } from '@/model/answer'
import { services } from '@/platform/local'
import { account } from '@/platform/logins'
import { request, type NetworkAnswer } from '@/platform/network'
import { currentPage, push, replace } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { settings } from '@/settings'
import { changeSession, storedSession } from '@/store/session'
import { $showMsg, ShowToast } from '@/utils/common'
import { post, sendThrough, type Call } from './endpoint'

interface Spoken {
  message?: string
  msg?: string
}

/** How a call fails when the whole answer goes to the caller. */
export interface FailedAnswer {
  statusCode: number
  data: Spoken & Record<string, unknown>
  request: Call
}

const REFRESH = '/user/auth/token'
/** Guests may be refused here without being asked to log in. */
const silentForGuests = (path: string) => path === '/circle/home' || path.includes('/advertisement/')

/** Report calls: no message, and no way to the login page. */
export const QUIET = { quiet: true }

const isAbsolute = (path: string) => /^[a-z][a-z\d+.-]*:\/\//i.test(path)

/** The template decides, not the filled path: values play no part in the choice. */
function address({ template, path }: Call): string {
  if (isAbsolute(path)) return path
  const base = settings.apiHost + (template.startsWith('/api/') || template.startsWith('/v3/') ? '' : '/app/v2')
  return `${base}/${path.replace(/^\//, '')}`
}

const ofApiHost = ({ template, path }: Call) => !isAbsolute(path) && !template.startsWith('/v3/')

function credential(): Record<string, string> {
  const session = storedSession()
  return { authorization: `${session?.token_type ?? 'Bearer'} ${session?.token ?? 'guest'}` }
}

const header = (call: Call): Record<string, string> => (ofApiHost(call) ? { ...call.headers, ...credential() } : {})

/** The refresh's own 401 and its caller's both end the session: one of them is enough. */
function endExpiredSession(had: string | undefined): void {
  if (had !== undefined && storedSession()?.token !== had) return
  storage.set('user', '')
  ShowToast('更新用户信息失败，请重新登录')
  if (currentPage()?.route !== 'pages/login/phone') void push('/pages/login/phone')
}

const tokenupdate = post.path<void, Answer<{ token: string }>>(REFRESH)

async function refreshCredential(): Promise<void> {
  const { data } = await tokenupdate()
  if (!data?.token) throw new Error('the refresh answered without a credential')
  changeSession({ token: data.token })
  account.refreshToken()
}

async function unauthorised(call: Call, answer: NetworkAnswer, repeated: boolean): Promise<unknown> {
  const session = storedSession()
  const failure = whole(call, answer)
  if (call.path === REFRESH) {
    endExpiredSession(session?.token)
    throw answer.data
  }
  if (repeated || call.options?.quiet) throw failure
  if (!session) {
    if (!silentForGuests(call.path)) endExpiredSession(undefined)
    throw failure
  }
  try {
    await refreshCredential()
  } catch {
    endExpiredSession(session.token)
    throw failure
  }
  return send(call, true)
}

/** For requests that are no operation, uploads for example: the same credential, and the same one refresh. */
async function authorised<A extends { statusCode: number }>(
  request: (header: Record<string, string>) => Promise<A>,
): Promise<A> {
  const answer = await request(credential())
  if (answer.statusCode !== 401 || !storedSession()) return answer
  await refreshCredential()
  return request(credential())
}

const whole = (call: Call, { statusCode, data }: NetworkAnswer) => ({ statusCode, data, request: call }) as FailedAnswer

async function send(call: Call, repeated = false): Promise<unknown> {
  const answer = await request({ url: address(call), method: call.method, header: header(call), data: call.body })
  const { statusCode, data } = answer
  if ((statusCode >= 200 && statusCode < 300) || statusCode === 302) return data
  if (statusCode === 401) return unauthorised(call, answer, repeated)

  // A gateway may answer with a page of its own: its markup is no message.
  const { message, msg } = (typeof data === 'object' && data ? data : {}) as Spoken
  const quiet = call.options?.quiet === true
  const say = (text?: string) => text && !quiet && $showMsg(text)
  switch (statusCode) {
    case 403:
      say(message ?? msg)
      throw whole(call, answer)
    case 405:
      say(msg ?? message)
      throw whole(call, answer)
    case 428:
      say(message)
      if (message?.includes('实名认证')) void push('/pages/mi/authentication/list')
      throw data
    case 460:
    case 461: {
      const page = `/pages/mi/homePage/wallet/payPassword/index?type=${statusCode - 459}`
      const opened = statusCode === 460 ? replace(page) : push(page)
      const notice = statusCode === 460 ? '请先设置密码' : '请先输入密码'
      void opened.then(() => setTimeout(() => ShowToast(notice), 100))
      throw whole(call, answer)
    }
    default:
      say(message ?? msg)
      throw data
  }
}

export function setUpClient(): void {
  sendThrough((call) => send(call))
  Object.assign(services, { host: settings.apiHost, header: credential, authorised })
}
