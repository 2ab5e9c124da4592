/** Helpers for video pages. */
import type { Page } from '@playwright/test'
import { top } from './app'
import { named } from './taps'

export const shownVideo = (page: Page) => top(page).locator('.player.current')
export const control = (page: Page, name: string) => shownVideo(page).getByRole('button', { name: named(name) })

export const stateOf = (page: Page) =>
  shownVideo(page)
    .locator('video')
    .evaluate(({ paused, muted, currentTime, duration }: HTMLVideoElement) => ({
      paused,
      muted,
      currentTime,
      duration,
    }))

export async function videoCalled(page: Page, start: string) {
  const pages = await Promise.all([1, 2].map((n) => page.request.get(`/app/v2/news/video/list?page=${n}`)))
  const lists = await Promise.all(
    pages.map((answer) => answer.json() as Promise<{ data: { uuid: string; title: string }[] }>),
  )
  return lists.flatMap(({ data }) => data).find(({ title }) => title.startsWith(start))!
}

/** `rest`: how long the finger stays at the end, in ms, before it is lifted. */
export async function drag(page: Page, from: [x: number, y: number], to: [x: number, y: number], rest = 0) {
  const cdp = await page.context().newCDPSession(page)
  const at = (share: number) => [{ x: from[0] + (to[0] - from[0]) * share, y: from[1] + (to[1] - from[1]) * share }]
  await cdp.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) })
  for (let n = 1; n <= 6; n++) await cdp.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(n / 6) })
  if (rest) await page.waitForTimeout(rest)
  await cdp.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await cdp.detach()
}

/** Swipes to the next or the previous video, and waits until it has stopped moving. */
export async function swipe(page: Page, by: 1 | -1 = 1) {
  const left = await shownVideo(page).elementHandle()
  await drag(page, [150, 380 + by * 300], [150, 380 - by * 300])
  await page.waitForFunction((before) => {
    const now = document.querySelector('.page:not([inert]) .player.current')
    return now && now !== before && Math.abs(now.getBoundingClientRect().top) < 1
  }, left)
  await left!.dispose()
}

export async function seekTo(page: Page, fraction: number) {
  await page.waitForFunction(() => Number(document.querySelector('.page:not([inert]) .current .seek')?.ariaValueMax))
  await top(page).evaluate((frame) => Promise.all(frame.getAnimations().map(({ finished }) => finished)))
  const { x, y, width } = (await shownVideo(page).locator('.track').boundingBox())!
  await drag(page, [x + 4, y], [x + width * fraction, y])
}
