/** Helpers for the tests of the chats. */
import type { Locator, Page, WebSocketRoute } from '@playwright/test'
import { expect, top, type Account } from './app'
import { button, start } from './taps'

export const row = (page: Page, name: string) => top(page).locator('.person-row', { hasText: name })
export const bubble = (page: Page, text: string) => top(page).locator('.chat-row', { hasText: text })
export const choose = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().tap()

/** Hides the banners of new notifications, which cover the top bars for several seconds. */
export async function hideBanners(page: Page): Promise<void> {
  await page.addLocatorHandler(
    page.locator('button.notice'),
    (banner) => banner.evaluate((shown) => (shown.style.display = 'none')),
    { noWaitAfter: true },
  )
}

export async function startQuiet(page: Page, account: Account, path: string): Promise<Page> {
  await hideBanners(page)
  return start(page, account, `/pages/${path}`)
}

export async function showTab(page: Page, name: string): Promise<void> {
  await top(page).getByText('消息', { exact: true }).last().tap()
  await top(page).getByRole('tab', { name }).tap()
}

export async function say(page: Page, ...texts: string[]): Promise<void> {
  for (const text of texts) {
    await top(page).getByPlaceholder('发送消息').fill(text)
    await button(page, '发送').tap()
  }
}

export const hold = (target: Locator) => target.click({ button: 'right' })

/** Waits until the chat shows `count` messages with the mark, and all messages have been sent. Returns the texts with
 *  the mark in the order of the chat. */
export async function sentTexts(page: Page, mark: string, count: number): Promise<string[]> {
  const bubbles = top(page).locator('.text-bubble', { hasText: mark })
  await expect(bubbles).toHaveCount(count, { timeout: 45_000 })
  await expect(top(page).getByLabel('发送中')).toHaveCount(0, { timeout: 45_000 })
  return bubbles.allTextContents()
}

/** Cuts and restores a phone's WebSockets to the chat and the IM cloud. `swallow` drops the next frame from the server
 *  that matches. `deafen` lets the open WebSockets lose everything, or only the server's frames, without closing them.
 *  New ones work. */
export async function lineOf(page: Page) {
  const open = new Map<WebSocketRoute, WebSocketRoute>()
  const deaf = new Set<WebSocketRoute>()
  let down = false
  let swallowed: RegExp | undefined
  await page.routeWebSocket(/\/connect|\/_platform\/im/, (socket) => {
    if (down) return socket.close()
    const server = socket.connectToServer()
    open.set(socket, server)
    socket.onMessage((frame) => deaf.has(server) || server.send(frame))
    server.onMessage((frame) => {
      if (swallowed?.test(String(frame))) swallowed = undefined
      else if (!deaf.has(socket)) socket.send(frame)
    })
  })
  return {
    async cut() {
      down = true
      await Promise.all([...open].flat().map((socket) => socket.close()))
      open.clear()
    },
    mend: () => void (down = false),
    swallow: (frame: RegExp) => void (swallowed = frame),
    deafen(lost: 'everything' | 'answers') {
      for (const [socket, server] of open) deaf.add(socket).add(lost === 'answers' ? socket : server)
    },
  }
}
