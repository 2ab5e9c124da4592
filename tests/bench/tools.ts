/** Helpers for the measurements of all areas. */
import type { CDPSession, Page } from '@playwright/test'
import { logIn, type Account } from '../app'

export interface Bench {
  /** A phone with a new back end and a processor slowed down four times. The app isn't open yet. */
  page: Page
  cdp: CDPSession
  report(figure: string, value: string, budget: string): void
  /** Measures something that happens only once on each phone. Returns the median of several new phones. */
  firstTime(time: (page: Page) => Promise<number>): Promise<number>
}

export const ms = (value: number) => `${Math.round(value)} ms`
export const middle = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

/** Opens the home page, and gives the app time to preload code. */
export async function startApp(page: Page, account: Account) {
  await logIn(page, account)
  await page.goto('/#/pages/home/homePage/index')
  await page.waitForResponse(/assets\/MineTab.*\.js/)
  await page.waitForTimeout(1000)
}

/** The time from a tap until the frame in which the selector matches. */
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

/** The durations of all tasks over 50 ms that the page runs during the action. */
export async function longTasks(page: Page, action: () => Promise<unknown>): Promise<number[]> {
  // This call makes Playwright add its script to the page before the measurement starts. Otherwise this would count as
  // a task of the page.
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

/** Scrolls an area from its top until about `spare` screens are left, counting the visible one. */
export const scrollThrough = (page: Page, selector: string, spare = 1) =>
  page.evaluate(
    async ([from, screens]) => {
      const area = document.querySelector(from)!
      const far = area.scrollHeight - screens * area.clientHeight
      for (let top = 0; top < far; top += 400) {
        area.scrollTop = top
        await new Promise(requestAnimationFrame)
      }
    },
    [selector, spare] as const,
  )
