/** An agent's taps in the customer book. */
import type { Locator, Page } from '@playwright/test'
import { expect, logIn, top, type Account } from './app'

export const BOOK = '/pages/mi/Customer'

export async function start(page: Page, path: string, account: Account = 'agent at 安居') {
  await logIn(page, account)
  await page.goto(`/#${path}`)
}

export const button = (within: Locator | Page, name: string) => within.getByRole('button', { name, exact: true })
/** Not while a page slides: its buttons are elsewhere then. */
export async function tap(page: Page, name: string) {
  await expect(page.locator('.page[class*="slide"]')).toHaveCount(0)
  await button(top(page), name).click()
}
export const answer = (page: Page, name = '确定') => button(page.locator('.platform-modal'), name).click()
export const said = (page: Page, text: string) => expect(page.getByText(text, { exact: true }).first()).toBeVisible()
export const isAt = (page: Page, name: string) =>
  expect(top(page)).toHaveAttribute('data-route', new RegExp(`/${name}$`))

export const card = (page: Page, name: string) => top(page).locator('.customer').filter({ hasText: name })
export const row = (page: Page, label: string) =>
  top(page)
    .locator('.form-row')
    .filter({ has: page.getByText(`${label}:`, { exact: true }) })

/** Turns the open picker's wheels, one name for each from the left, and confirms. */
export async function turn(page: Page, ...names: string[]) {
  const picker = page.locator('.van-picker:visible')
  await expect(picker.locator('.van-picker__loading')).toHaveCount(0)
  for (const [column, name] of names.entries()) {
    const entry = button(picker.locator('.van-picker-column').nth(column), name)
    await entry.dispatchEvent('click')
    await expect(entry).toHaveClass(/selected/)
  }
  await expect(picker.locator('.van-picker__loading')).toHaveCount(0)
  await button(picker, '确定').click()
}

export async function pick(page: Page, label: string, ...names: string[]) {
  await row(page, label).locator('.picker-row').click()
  await turn(page, ...names)
  await expect(page.locator('.van-picker:visible')).toHaveCount(0)
}
