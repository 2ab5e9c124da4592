/** What a person does and sees on any page. */
import type { Locator, Page, Route } from '@playwright/test'
import { enterPayPassword, expect, goBack, logIn, top, type Account } from './app'

export type Files = Parameters<Locator['setInputFiles']>[0]

/** Starts the app at an address, logged in. */
export async function start(page: Page, account: Account, path = '/pages/home/homePage/index'): Promise<Page> {
  await logIn(page, account)
  await page.goto(`/#${path}`)
  return page
}

/** Waits for the page whose path ends with this. */
export const isAt = (page: Page, end: string) =>
  expect(top(page)).toHaveAttribute('data-route', new RegExp(`(^|/)${end}$`))

/** Taps the back arrow on one page after the other, each time arriving at the next of these. */
export async function backTo(page: Page, ...pages: string[]): Promise<void> {
  for (const below of pages) {
    await goBack(page)
    await isAt(page, below)
  }
}

/** Waits for a toast, or any other text. */
export const said = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text, { exact: true }).filter({ visible: true }).first()).toBeVisible()

/** The whole name of a button; a counter's figure may follow it. */
export const named = (name: string | RegExp) =>
  name instanceof RegExp ? name : new RegExp(`^\\s*${name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')}( \\d\\S*)?\\s*$`)

/** In a part of a page, or on the page on top. */
export const button = (within: Locator | Page, name: string | RegExp) =>
  ('goto' in within ? top(within) : within).getByRole('button', { name: named(name) })

export const tab = (page: Page, name: string) => top(page).getByRole('tab', { name, exact: true })

export const labelled = (page: Page, label: string) => top(page).getByLabel(label, { exact: true })

export const field = (page: Page, placeholder: string) => top(page).getByPlaceholder(placeholder)

export const formRow = (page: Page, label: string) =>
  top(page)
    .locator('.form-row')
    .filter({ has: page.locator('.label', { hasText: new RegExp(`^\\s*${label}:`) }) })

/** On the page on top or in what lies over it; the last match, since a sheet lies after its page. */
export const shown = (page: Page, text: string | RegExp) =>
  page
    .getByText(text, { exact: true })
    .and(page.locator(':not([inert] *, [class*="leave"] *)'))
    .filter({ visible: true })
    .last()

export async function tap(page: Page, ...texts: string[]): Promise<void> {
  for (const text of texts) await shown(page, text).click()
}

/** Taps buttons of the page on top; not while a page slides, when they are elsewhere. */
export async function press(page: Page, ...names: (string | RegExp)[]): Promise<void> {
  for (const name of names) {
    await expect(page.locator('.page[class*="slide"]')).toHaveCount(0)
    await button(page, name).last().click()
  }
}

/** Goes on from a text to how it is published, and chooses there what nothing is published without. */
export async function chooseOptions(page: Page, kind?: string) {
  await press(page, '下一步')
  if (kind) await top(page).getByRole('radio', { name: kind }).tap()
  await press(page, /分类/)
  await top(page).getByRole('checkbox', { name: '买房攻略' }).tap()
  await press(page, '保存')
}

/** Types each text into the first field of that label. */
export async function fill(page: Page, texts: Record<string, string>): Promise<void> {
  for (const [label, text] of Object.entries(texts)) await labelled(page, label).first().fill(text)
}

/** Taps a button of the dialog that the app has put up. */
export const answer = (page: Page, name = '确定') =>
  button(page.locator('.platform-modal, [role="dialog"]').filter({ visible: true }), name)
    .last()
    .click()

/** Turns the open picker's wheels, one name for each from the left, and confirms. */
export async function turn(page: Page, ...names: string[]): Promise<void> {
  const picker = page.locator('.van-picker:visible')
  const loaded = () => expect(picker.locator('.van-picker__loading')).toHaveCount(0)
  await loaded()
  for (const [column, name] of names.entries()) {
    const entry = button(picker.locator('.van-picker-column').nth(column), name)
    await entry.dispatchEvent('click')
    await expect(entry).toHaveClass(/selected/)
    await loaded()
  }
  await button(picker, '确定').click()
}

/** Fills a form's row from its picker; without names it takes what the wheels show. */
export async function pick(page: Page, label: string, ...names: string[]): Promise<void> {
  await formRow(page, label).last().locator('.picker-row').first().click()
  await turn(page, ...names)
  await expect(page.locator('.van-picker:visible')).toHaveCount(0)
}

/** Taps what opens the phone's file chooser, and chooses there. */
export async function chooseFiles(opener: Locator, files: Files): Promise<void> {
  const [chooser] = await Promise.all([opener.page().waitForEvent('filechooser'), opener.click()])
  await chooser.setFiles(files)
}

/** The same, for an opener that first asks whether to take the camera or the album. */
export async function chooseFromAlbum(opener: Locator, files: Files): Promise<void> {
  const album = opener.page().getByText('从相册选择')
  await opener.click()
  await chooseFiles(album.last(), files)
  await expect(album.filter({ visible: true })).toHaveCount(0)
}

/** As a pinyin keyboard does; without `words` the letters stay unconfirmed. */
export async function compose(page: Page, letters: string, words?: string) {
  const cdp = await page.context().newCDPSession(page)
  await cdp.send('Input.imeSetComposition', {
    text: letters,
    selectionStart: letters.length,
    selectionEnd: letters.length,
  })
  if (words) await cdp.send('Input.insertText', { text: words })
}

/** Confirms the open pay sheet, with the wallet as its way. */
export async function payFromWallet(page: Page, password?: string): Promise<void> {
  await page.getByRole('button', { name: '确认支付' }).click()
  await answer(page)
  await enterPayPassword(page, password)
}

/** Coins in the wallet of the person who has the app open; the wallet itself would ask for the password. */
export async function coins(page: Page): Promise<number> {
  const { token } = await page.evaluate(() => JSON.parse(localStorage.getItem('quorvi:user')!) as { token: string })
  const headers = { authorization: `Bearer ${token}` }
  return (await (await page.request.get('/app/v2/order/list?page=1', { headers })).json()).user_balance
}

/** While `act` runs, no answer to this call comes back. The server does what it asks, unless nothing arrives there. */
export async function unanswered(page: Page, call: RegExp, act: () => Promise<unknown>, arrives = true): Promise<void> {
  const lose = async (route: Route) => {
    if (arrives) await route.fetch()
    await route.abort()
  }
  await page.route(call, lose)
  await act()
  await page.unroute(call, lose)
}

/** Holds the matching calls back until the returned call, then refuses them if it is given how. Counts them. */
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
/** For what must not happen any more. */
export const settled = (page: Page) => page.waitForTimeout(1500)
