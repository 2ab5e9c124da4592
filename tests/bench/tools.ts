/** What the areas' measurements share. */
import type { CDPSession, Page } from '@playwright/test'
import { logIn, type Account } from '../app'

export interface Bench {
  /** A phone on a fresh back end, its processor slowed four times, before the app is opened. */
  page: Page
  cdp: CDPSession
  /** Adds a row to the table. */
  report(figure: string, value: string, budget: string): void
  /** For what happens once in a phone's life: the middle of its times on several fresh phones. */
  firstTime(time: (page: Page) => Promise<number>): Promise<number>
}

export const ms = (value: number) => `${Math.round(value)} ms`
export const middle = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

/** Opens the home page and waits until the app has fetched what it fetches by itself. */
export async function startApp(page: Page, account: Account) {
  await logIn(page, account)
  await page.goto('/#/pages/home/homePage/index')
  await page.waitForResponse(/assets\/MineTab.*\.js/)
  await page.waitForTimeout(1000)
}

/** From a tap in the page to the frame in which the selector matches. */
export const tapTo = (page: Page, tap: string, shown: string) =>
  page.evaluate(
    ([from, to]) =>
      new Promise<number>((resolve) => {
        const start = performance.now()
        ;(document.querySelector(from) as HTMLElement).click()
        const look = () =>
          document.querySelector(to) ? resolve(performance.now() - start) : requestAnimationFrame(look)
        requestAnimationFrame(look)
      }),
    [tap, shown] as const,
  )

export async function heap(cdp: CDPSession): Promise<number> {
  await cdp.send('HeapProfiler.collectGarbage')
  const { metrics } = await cdp.send('Performance.getMetrics')
  return metrics.find(({ name }) => name === 'JSHeapUsedSize')!.value
}

/** The lengths of the tasks over 50 ms that the page runs during the action. */
export async function longTasks(page: Page, action: () => Promise<unknown>): Promise<number[]> {
  // The driver puts its own script into the page at its first use there: that task is not the app's.
  await page.locator('html').evaluate(() => {})
  const watched = await page.evaluateHandle(() => {
    const tasks: number[] = []
    const observer = new PerformanceObserver((list) => tasks.push(...list.getEntries().map(({ duration }) => duration)))
    observer.observe({ type: 'longtask' })
    return { tasks, observer }
  })
  await action()
  await page.waitForTimeout(200)
  return watched.evaluate(({ tasks, observer }) => (observer.disconnect(), tasks))
}

export const tasksText = (tasks: number[]) =>
  tasks.length ? `${tasks.length}, longest ${ms(Math.max(...tasks))}` : '0'

/** Scrolls an area from its top, 400 px a frame, until `spare` screens before its end. */
export const scrollThrough = (page: Page, selector: string, spare = 1) =>
  page
    .locator(selector)
    .first()
    .evaluate(async (area, screens) => {
      const far = area.scrollHeight - screens * area.clientHeight
      for (let top = 0; top < far; top += 400) {
        area.scrollTop = top
        await new Promise(requestAnimationFrame)
      }
    }, spare)
