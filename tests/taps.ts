/** Helpers for what users do and see on any page. */
import type { Locator, Page, Route } from '@playwright/test'
import { BROKEN } from '../server/answers'
import { enterPayPassword, expect, goBack, logIn, pauseTaps, top, type Account } from './app'

export type Files = Parameters<Locator['setInputFiles']>[0]

export async function start(page: Page, account: Account, path = '/pages/home/homePage/index'): Promise<Page> {
  await logIn(page, account)
  await page.goto(`/#${path}`)
  return page
}

/** Waits for the page whose path ends like this. */
export const isAt = (page: Page, end: string) =>
  expect(top(page)).toHaveAttribute('data-route', new RegExp(`(^|/)${end}$`))

/** Hides the app and shows it again, with its `hideTime` set to a time long ago. */
export const beAwayForLong = (page: Page) =>
  page.evaluate(() => {
    for (const state of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
      if (state === 'visible') localStorage.setItem('quorvi:hideTime', '1')
      document.dispatchEvent(new Event('visibilitychange'))
    }
  })

export async function backTo(page: Page, ...pages: string[]): Promise<void> {
  for (const below of pages) {
    await goBack(page)
    await isAt(page, below)
  }
}

/** A toast, also after it has disappeared: see `keepToasts`. */
export const toast = (page: Page, text: string | RegExp) => page.getByTestId(text).first()

/** Waits for a toast, or any other text. */
export const said = (page: Page, text: string | RegExp) =>
  expect(
    toast(page, text)
      .or(page.getByText(text, { exact: true }).filter({ visible: true }))
      .first(),
  ).toBeAttached()

const literally = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')

/** Waits until the page shows the texts in this order. */
export const shows = (page: Page, ...texts: string[]) =>
  expect(top(page)).toContainText(new RegExp(texts.map(literally).join('.*')))

/** Chooses an option in a menu of the filter bar. */
export async function filterBy(page: Page, menu: string, option: string): Promise<void> {
  await top(page).locator('.filter .title').getByText(menu, { exact: true }).click()
  await top(page).locator('.filter .entry').getByText(option, { exact: true }).click()
}

/** Returns the phone number that `tap` dials. */
export async function dialled(page: Page, tap: () => Promise<unknown>): Promise<string> {
  const cdp = await page.context().newCDPSession(page)
  await cdp.send('Page.enable')
  let called = ''
  cdp.on('Page.frameRequestedNavigation', ({ url }) => (called = url))
  await tap()
  await expect.poll(() => called).toMatch(/^tel:/)
  return called.replace('tel:', '')
}

/** Turns a text into a pattern for the complete name of a button or tab. A count or a state such as "有未读" may follow
 *  the name. */
export const named = (name: string | RegExp) =>
  name instanceof RegExp ? name : new RegExp(`^\\s*${literally(name)}( \\d\\S*| ?有(未读|待\\S+)| ?已筛选.*)?\\s*$`)

export const button = (within: Locator | Page, name: string | RegExp) =>
  ('goto' in within ? top(within) : within).getByRole('button', { name: named(name) })

export const tab = (page: Page, name: string) => top(page).getByRole('tab', { name: named(name) })

export const labelled = (page: Page, label: string) => top(page).getByLabel(label, { exact: true })

export const field = (page: Page, placeholder: string) => top(page).getByPlaceholder(placeholder)

export const formRow = (page: Page, label: string) =>
  top(page)
    .locator('.form-row')
    .filter({ has: page.locator('.label', { hasText: new RegExp(`^\\s*${label}:`) }) })

/** The last match, since sheets come after their page in the document. */
export const shown = (page: Page, text: string | RegExp) =>
  page
    .getByText(text, { exact: true })
    .and(page.locator(':not([inert] *, [class*="leave"] *)'))
    .filter({ visible: true })
    .last()

export async function tap(page: Page, ...texts: string[]): Promise<void> {
  for (const text of texts) await shown(page, text).click()
}

/** Taps buttons on the current page. */
export async function press(page: Page, ...names: (string | RegExp)[]): Promise<void> {
  for (const name of names) {
    await expect(page.locator('.page[class*="slide"]')).toHaveCount(0)
    await button(page, name).last().click()
  }
}

/** Goes on to the publishing options, and chooses the originality, if given, and a category. */
export async function chooseOptions(page: Page, originality?: '原创' | '二创' | '转载') {
  await press(page, '下一步')
  if (originality) await top(page).getByRole('radio', { name: originality }).tap()
  await press(page, /分类/)
  await top(page).getByRole('checkbox', { name: '买房攻略' }).tap()
  await press(page, '保存')
}

export async function fill(page: Page, texts: Record<string, string>): Promise<void> {
  for (const [label, text] of Object.entries(texts)) await labelled(page, label).first().fill(text)
}

/** Taps a button in the open dialog. */
export const answer = (page: Page, name = '确定') =>
  button(page.locator('.platform-modal, [role="dialog"]').filter({ visible: true }), name)
    .last()
    .click()

/** Selects the named entries in the open picker, one for each column from the left, and confirms. */
export async function turn(page: Page, ...names: string[]): Promise<void> {
  const picker = page.locator('.van-picker:visible')
  const loaded = () => expect(picker.locator('.van-picker__loading')).toHaveCount(0)
  await loaded()
  for (const [column, name] of names.entries()) {
    const entry = picker.getByRole('listbox').nth(column).getByRole('option', { name, exact: true })
    await entry.dispatchEvent('click')
    await expect(entry).toHaveClass(/selected/)
    await loaded()
  }
  await button(picker, '确定').click()
}

/** Chooses a value in a picker row of a form. Without names it takes the preselected entries. */
export async function pick(page: Page, label: string, ...names: string[]): Promise<void> {
  await formRow(page, label).last().locator('.picker-row').first().click()
  await turn(page, ...names)
  await expect(page.locator('.van-picker:visible')).toHaveCount(0)
}

export async function chooseFiles(opener: Locator, files: Files): Promise<void> {
  const [chooser] = await Promise.all([opener.page().waitForEvent('filechooser'), opener.click()])
  await chooser.setFiles(files)
}

/** Chooses files by a button that first asks whether to use the camera or the album. */
export async function chooseFromAlbum(opener: Locator, files: Files): Promise<void> {
  const album = opener.page().getByText('从相册选择')
  await opener.click()
  await chooseFiles(album.last(), files)
  await expect(album.filter({ visible: true })).toHaveCount(0)
}

/** Types with a pinyin keyboard. Without `words` the letters stay unconfirmed. */
export async function compose(page: Page, letters: string, words?: string) {
  const cdp = await page.context().newCDPSession(page)
  await cdp.send('Input.imeSetComposition', {
    text: letters,
    selectionStart: letters.length,
    selectionEnd: letters.length,
  })
  if (words) await cdp.send('Input.insertText', { text: words })
}

export async function payFromWallet(page: Page, password?: string): Promise<void> {
  await page.getByRole('button', { name: '确认支付' }).click()
  await answer(page)
  await enterPayPassword(page, password)
}

/** Copies the link in an open share sheet, and opens it as on another phone. */
export async function followCopiedLink(page: Page): Promise<void> {
  await pauseTaps(page)
  await tap(page, '复制链接')
  await said(page, '复制成功')
  const copied = await page.evaluate(() => localStorage.getItem('quorvi:clipboard')!)
  await page.goto('about:blank')
  await page.goto(`/${new URL(JSON.parse(copied) as string).hash}`)
}

/** Asks the server for a record or list, as the page's user. */
export async function ask(page: Page, path: string) {
  const { token } = await page.evaluate(() => JSON.parse(localStorage.getItem('quorvi:user')!) as { token: string })
  const headers = { authorization: `Bearer ${token}` }
  return (await page.request.get(`/app/v2${path}`, { headers })).json()
}

/** Asks the server for the user's balance in coins, since the wallet's page may ask for the pay password. */
export const coins = async (page: Page): Promise<number> => (await ask(page, '/order/list?page=1')).user_balance

/** How often an item was liked, collected, shared and commented on. Asks as a guest, so it works before any page is
 *  open. */
export async function countsOf(page: Page, uuid: string): Promise<number[]> {
  const answer = await (await page.request.get(`/app/v2/news/${uuid}`)).json()
  const { like_count, collection_number, share_count, comment_count } = answer.data ?? answer
  return [like_count, collection_number, share_count, comment_count]
}

/** Taps until the effect shows. The app ignores a second tap on the same person or item within half a second. */
export const tapUntil = (target: Locator, effect: () => Promise<unknown>) =>
  expect(async () => {
    if (await target.count()) await target.click()
    await effect()
  }).toPass({ timeout: 60_000 })

/** Taps a button such as 点赞 or 收藏 until it is on. The app ignores a tap too soon after another one. */
export const mark = (button: Locator) =>
  expect(async () => {
    if ((await button.getAttribute('aria-pressed')) !== 'true') await button.click()
    await expect(button).toHaveAttribute('aria-pressed', 'true', { timeout: 400 })
  }).toPass({ timeout: 30_000 })

export const walletFigure = (page: Page, name: string) =>
  top(page)
    .locator('.balances p')
    .filter({ hasText: new RegExp(`^\\s*${name}`) })
    .locator('b')

/** Drops the answers to a call while `act` runs. The server still carries out the call, unless `arrives` is false. */
export async function unanswered(page: Page, call: RegExp, act: () => Promise<unknown>, arrives = true): Promise<void> {
  const lose = async (route: Route) => {
    if (arrives) await route.fetch()
    await route.abort()
  }
  await page.route(call, lose)
  await act()
  await page.unroute(call, lose)
}

/** Lets calls to this path fail while `act` runs, and expects that the page reports the failure and not the success. */
export async function refused(page: Page, path: string, act: () => Promise<unknown>, success?: string): Promise<void> {
  await page.setExtraHTTPHeaders({ 'x-disturb': `fail ${path}` })
  await Promise.all([page.waitForResponse((answer) => !answer.ok()), act()])
  await said(page, new RegExp(BROKEN))
  if (success) await expect(toast(page, success)).toHaveCount(0)
  await page.setExtraHTTPHeaders({})
}

/** Does what a browser does to translate the page: replaces each text by an element, also later ones. */
export const translate = (page: Page) =>
  page.evaluate(() => {
    function replaceTexts() {
      const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
      const found: Text[] = []
      while (texts.nextNode()) found.push(texts.currentNode as Text)
      for (const text of found) {
        if (!text.data.trim() || text.parentElement!.closest('font, script, [translate="no"]')) continue
        text.replaceWith(Object.assign(document.createElement('font'), { textContent: text.data }))
      }
    }
    replaceTexts()
    new MutationObserver(replaceTexts).observe(document.body, { childList: true, characterData: true, subtree: true })
  })

/** Holds matching calls back until `release` is called. Then they go on to the server, or get `refusal` as answer. */
export async function hold(page: Page, call: RegExp, refusal?: Parameters<Route['fulfill']>[0]) {
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  const held = { count: 0, release }
  await page.route(call, async (route) => {
    if (route.request().method() === 'OPTIONS') return route.continue()
    held.count++
    await released
    await (refusal ? route.fulfill(refusal) : route.continue())
  })
  return held
}
/** Waits long enough for late answers and the like to take effect. */
export const settled = (page: Page) => page.waitForTimeout(1500)
