/** Opens the app for the end-to-end tests. */
import {
  test as base,
  expect,
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  type Page,
} from '@playwright/test'
import type { LoginToken, Membership, UserInfo } from '../src/model/user'
import { startBackEnd } from './backEnd'
import { moveClock, shift } from './sameDay'

export const phones = {
  reader: '13800000001',
  agent: '13800000002',
  admin: '13800000003',
  fresh: '13800000004',
  young: '13800000006',
  developer: '13950117318',
}
const memberships = {
  'agent at 安居': ['agent', '安居置业'],
  'admin at 安居': ['admin', '安居置业'],
  /** `admin` is an ordinary member here. The agency hasn't bought the service that it needs to publish listings. */
  'admin at 澜湾': ['admin', '澜湾地产'],
  /** The manager of the same agency, which must renew its certification. */
  'manager at 澜湾': ['developer', '澜湾地产'],
} as const
export type Account = keyof typeof phones | keyof typeof memberships

/** The current page, without those that are closing. */
export const top = (page: Page) => page.locator('.page:not([inert], [class*="leave"])')

/** Call this between two taps at the same place if the first one puts something else there. Otherwise the app may
 *  ignore the second one as part of a double tap. */
export const pauseTaps = (page: Page) => page.waitForTimeout(250)

export async function goBack(page: Page): Promise<void> {
  await pauseTaps(page)
  await top(page).getByRole('button', { name: '返回' }).click()
}

/** Opens an address in the running app, like a link. */
export const open = (page: Page, path: string) => page.evaluate((to) => void (location.hash = `#${to}`), path)

/** What a page expects from the pages before it. */
export interface Left {
  records?: Record<string, unknown>
  storage?: Record<string, unknown>
}

/** Starts the app on a page, as after a reload. */
export async function startWith(page: Page, path: string, { records = {}, storage = {} }: Left): Promise<void> {
  await page.goto('/static/quorvi/empty-box.svg')
  await page.evaluate(
    ([address, records, storage]) => {
      const pages = [{ address, records, views: {} }]
      sessionStorage.clear()
      sessionStorage.setItem('quorvi:pages', JSON.stringify({ hash: `#${address}`, owner: '', pages }))
      for (const [key, value] of Object.entries(storage)) localStorage.setItem(`quorvi:${key}`, JSON.stringify(value))
    },
    [path, records, storage] as const,
  )
  await page.goto(`/#${path}`, { waitUntil: 'commit' })
}

async function actFor(page: Page, login: LoginToken, brand: string): Promise<UserInfo> {
  const call = async (method: string, path: string) =>
    (await page.request.fetch(`/app/v2${path}`, { method, headers: { authorization: `Bearer ${login.token}` } })).json()
  const joined: Membership[] = (await call('GET', '/mechanism/joined')).data
  const { uuid } = joined.find(({ mechanism }) => mechanism.PPMC === brand)!
  login.token = (await call('POST', `/user/auth/mechanism/${uuid}/switch`)).token
  return (await call('GET', '/user/info')).data
}

export async function logIn(page: Page, account: Account): Promise<void> {
  const post = async (path: string, data: object) =>
    (await page.request.post(`/app/v2${path}`, { data })).json() as Promise<{
      token: LoginToken
      data: UserInfo
    }>
  const [person, brand] = memberships[account as keyof typeof memberships] ?? [account]
  const phone = phones[person]
  await post('/PHONE_LOGIN/sms/send', { phone, type: 'PHONE_LOGIN' })
  const { token, data } = await post('/user/login', { phone, code: '123456' })
  if (brand) Object.assign(data, await actFor(page, token, brand))
  await page.addInitScript(
    ([session, own]) => {
      if (window.origin === 'null') return
      if (localStorage.getItem('quorvi:user') !== null) return
      localStorage.setItem('quorvi:user', JSON.stringify(session))
      localStorage.setItem('quorvi:currentUser', JSON.stringify(own))
    },
    [
      { ...token, userinfo: data },
      { uuid: data.id, name: data.nickname, avatar: data.avatar },
    ] as const,
  )
}

export async function enterPayPassword(page: Page, password = '123456'): Promise<void> {
  await expect(top(page)).toHaveAttribute('data-route', 'pages/mi/homePage/wallet/payPassword/index')
  for (const digit of password) await top(page).getByRole('button', { name: digit, exact: true }).tap()
  await top(page).getByRole('button', { name: '确认' }).click()
}

/** For all pages of a phone, also those that the app opens. `page.clock` must come later, since it builds on this. */
async function prepareContext(context: BrowserContext): Promise<void> {
  // The bench and the contact sheets run with `tsx`, which adds calls of `__name` to functions. Some of these functions
  // run in the page, so the page must define `__name`.
  await context.addInitScript('globalThis.__name = (named) => named')
  await context.addInitScript(moveClock, shift)
}

async function prepare(page: Page, errors: string[]): Promise<void> {
  page.on('pageerror', (error) => errors.push(error.stack ?? error.message))
  await keepToasts(page)
  await keepPagesInPlace(page)
  // On the first visit the app restarts once. A stored time of an earlier visit avoids that.
  await page.addInitScript(() => {
    if (window.origin === 'null') return // a framed page without an origin has no storage
    localStorage.setItem('quorvi:hideTime', String(Date.now()))
    Object.assign(window, {
      quorviAnswers: { loginProviders: [], ...(window as { quorviAnswers?: object }).quorviAnswers },
    })
  })
}

/** Keeps the texts of toasts in the document's head until the next tap or key. A toast shows for 1.5 s, and on a busy
 *  machine a test may look for it too late. */
const keepToasts = (page: Page) =>
  page.addInitScript(() => {
    const forget = () => document.querySelectorAll('meta[data-testid]').forEach((kept) => kept.remove())
    for (const type of ['pointerdown', 'keydown']) addEventListener(type, forget, true)
    new MutationObserver((changes) => {
      for (const added of changes.flatMap(({ addedNodes }) => [...addedNodes])) {
        if (!(added instanceof Element) || !added.closest('[role="alert"]')) continue
        for (const { textContent } of [added, ...added.querySelectorAll('*')]) {
          const kept = document.createElement('meta')
          kept.dataset.testid = textContent!.trim()
          document.head.append(kept)
        }
      }
    }).observe(document, { childList: true, subtree: true })
  })

/** Keeps Playwright from scrolling to a page that is about to slide in. It would tap there so soon after the last tap
 *  that the app could take both for a double tap. */
const keepPagesInPlace = (page: Page) =>
  page.addInitScript(() => {
    const style = new CSSStyleSheet()
    style.replaceSync('.page-stack { overflow: clip !important }')
    document.adoptedStyleSheets = [style]
  })

export async function newPhone(browser: Browser, options: BrowserContextOptions, errors: string[] = []): Promise<Page> {
  const context = await browser.newContext(options)
  await prepareContext(context)
  const page = await context.newPage()
  await prepare(page, errors)
  return page
}

export interface Fixtures {
  /** The environment of the test's back end. */
  settings: Record<string, string>
  /** The file that starts the back end. */
  program: string
  /** Uncaught errors in the test's pages. The test fails if there are any at its end. */
  errors: string[]
  anotherPhone: () => Promise<Page>
  anotherTab: () => Promise<Page>
}

/** Each test has its own back end with unchanged sample data. */
export const test = base.extend<Fixtures>({
  settings: [{}, { option: true }],
  program: ['server/app.ts', { option: true }],
  baseURL: async ({ settings, program }, use) => {
    const { origin } = await startBackEnd(settings, program)
    await use(origin)
  },
  context: async ({ context }, use) => {
    await prepareContext(context)
    await use(context)
  },
  errors: [
    async ({ page }, use) => {
      const errors: string[] = []
      await prepare(page, errors)
      await use(errors)
      expect(errors).toEqual([])
    },
    { auto: true },
  ],
  anotherPhone: async ({ browser, baseURL, errors }, use) => {
    const opened: Page[] = []
    await use(async () => {
      const page = await newPhone(browser, { baseURL }, errors)
      opened.push(page)
      return page
    })
    await Promise.all(opened.map((page) => page.context().close()))
  },
  anotherTab: ({ context, errors }, use) =>
    use(async () => {
      const page = await context.newPage()
      await prepare(page, errors)
      return page
    }),
})

export { expect }
