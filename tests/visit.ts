/** Opens a page at a real record and tells what is wrong with it. The areas list their pages in `visits`. */
import type { Page, Request, Response } from '@playwright/test'
import { readdirSync } from 'node:fs'
import { startWith, type Account } from './app'

export interface Visit {
  /** As in the page table. */
  path: string
  /** Records and lists travel as JSON. */
  query?: Record<string, unknown>
  /** The reader unless said otherwise. */
  as?: Account | 'guest'
  /** What the page before it would have stored. */
  storage?: Record<string, unknown>
  /** The records that the page before it would have handed over. */
  records?: Record<string, unknown>
  /** Where the page leads on to by itself, if it does. */
  leadsTo?: string
  /** The page has nothing to show below its bar. */
  bare?: boolean
  /** Taps that bring up a further view, such as a tab or a sheet; done with full answers only. */
  steps?: (page: Page) => Promise<unknown>
}

export const areas = readdirSync(new URL('./visits', import.meta.url)).map((file) => file.replace(/\.ts$/, ''))

export const visitsOf = async (area: string) => ((await import(`./visits/${area}.ts`)) as { default: Visit[] }).default

/** The visits in groups that one phone can make. */
export function byAccount(visits: Visit[]): [Account | 'guest', Visit[]][] {
  const who = ({ as = 'reader' }: Visit) => as
  return [...new Set(visits.map(who))].map((account) => [account, visits.filter((one) => who(one) === account)])
}

const asText = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value))

function addressOf({ path, query = {} }: Visit): string {
  const pairs = Object.entries(query).map(([key, value]) => `${key}=${encodeURIComponent(asText(value))}`)
  return `/${path}${pairs.length ? `?${pairs.join('&')}` : ''}`
}

/** Runs in the browser: what the page on top shows. */
function look(withFields: boolean) {
  const top = document.querySelector<HTMLElement>('.page:not([inert], [data-seen], [class*="leave"], [class*="enter"])')
  if (!top) return undefined
  const shows = (selector: string) =>
    [...top.querySelectorAll(selector)].some((element) => {
      const { left, right, top: above } = element.getBoundingClientRect()
      return (
        element.checkVisibility({ visibilityProperty: true }) &&
        right > 1 &&
        left < innerWidth - 1 &&
        above < innerHeight
      )
    })
  const body = top.querySelector<HTMLElement>('.page-body')!
  // A page may show nothing but a popup, which lies beside its body.
  const words = [body, ...top.querySelectorAll<HTMLElement>('.van-popup')].map((part) => part.innerText.trim()).join('')
  // What stands in a field is no part of the page's text.
  const fields = withFields ? [...top.querySelectorAll<HTMLInputElement>('input, textarea')] : []
  const text = [top.innerText, ...fields.flatMap(({ value, placeholder }) => [value, placeholder])].join('\n')
  return {
    route: top.dataset.route,
    loading: shows('[data-state="loading"]'),
    failed: shows('[data-state="failed"]'),
    blank: !words && !shows('.page-body :is(img, svg, canvas, video, iframe, input, textarea)'),
    wide: body.scrollWidth > body.clientWidth + 1,
    junk: /\bundefined\b|\bnull\b|\bNaN\b|\[object Object\]|Invalid Date/.exec(text)?.[0],
    broken: [...top.querySelectorAll('img')].find((one) => one.currentSrc && one.complete && !one.naturalWidth)?.src,
  }
}

/** Leaves the page before, and with it whatever that still waits for, and starts the app at this one. */
async function startAt(page: Page, visit: Visit): Promise<void> {
  await page.goto('/static/quorvi/empty-box.svg')
  await page.evaluate(
    (entries) => {
      // The tabs and pages of the visit before would come back.
      sessionStorage.clear()
      for (const [key, value] of entries) localStorage.setItem(`quorvi:${key}`, JSON.stringify(value))
    },
    Object.entries(visit.storage ?? {}),
  )
  await startWith(page, addressOf(visit), visit.records ?? {})
}

/** Opens it in the running app, as a link does: that costs a third of a start. False when the app doesn't open it. */
const openAt = (page: Page, visit: Visit): Promise<boolean> =>
  page
    .evaluate(
      async (address) => {
        const pages = document.querySelectorAll<HTMLElement>('.page')
        if (!pages.length || pages.length > 8) return false
        for (const one of pages) one.dataset.seen = ''
        location.hash = address
        const deadline = Date.now() + 2000
        while (!document.querySelector('.page:not([data-seen])') && Date.now() < deadline)
          await new Promise((done) => setTimeout(done, 20))
        return Boolean(document.querySelector('.page:not([data-seen])'))
      },
      `#${addressOf(visit)}`,
    )
    .catch(() => false)

/** With `whole` the app starts anew, and the page must show its record, too. */
export async function faultsOf(page: Page, visit: Visit, whole: boolean): Promise<string[]> {
  const faults: string[] = []
  const running = new Set<Request>()
  // A film and the stream of pushes never end.
  const begin = (request: Request) =>
    void (!['media', 'eventsource'].includes(request.resourceType()) && running.add(request))
  const end = (request: Request) => void running.delete(request)
  const crash = (error: Error) => void faults.push(error.stack ?? error.message)
  function judge(answer: Response) {
    const limit = answer.request().resourceType() === 'image' ? 400 : 500
    if (whole && answer.status() >= limit) faults.push(`${answer.status()} from ${answer.url()}`)
  }

  /** Twice in a row nothing runs and nothing loads. */
  async function settle() {
    const deadline = Date.now() + 20_000
    for (let calm = 0; ; await page.waitForTimeout(50)) {
      const seen = await page.evaluate(look, whole).catch(() => undefined)
      calm = seen && !seen.loading && (!seen.blank || visit.bare) && !running.size ? calm + 1 : 0
      const arrived = !whole || !visit.leadsTo || seen?.route === visit.leadsTo
      if ((calm >= 2 && arrived) || Date.now() > deadline) return seen
    }
  }

  page.on('request', begin).on('requestfinished', end).on('requestfailed', end).on('response', judge)
  page.on('pageerror', crash)
  if (whole || visit.storage || visit.records || !(await openAt(page, visit))) await startAt(page, visit)
  let seen = await settle()
  if (whole && seen && seen.route !== (visit.leadsTo ?? visit.path)) faults.push(`ends on ${seen.route}`)
  if (whole && visit.steps) {
    await visit.steps(page).catch(crash)
    seen = await settle()
  }
  page.off('request', begin).off('requestfinished', end).off('requestfailed', end).off('response', judge)
  page.off('pageerror', crash)

  if (!seen || (seen.blank && !visit.bare)) faults.push('stays blank')
  if (seen?.loading) faults.push('never stops loading')
  if (seen?.junk) faults.push(`shows "${seen.junk}"`)
  if (whole && seen?.broken) faults.push(`can't show the picture ${seen.broken}`)
  if (whole && seen?.failed) faults.push('shows its failure view')
  if (whole && seen?.wide) faults.push('is wider than the screen')
  return faults.map((fault) => `${visit.path}: ${fault}`)
}
