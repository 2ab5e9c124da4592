/** Opens pages and reports their faults. Each area lists its pages in `visits`. */
import type { Page, Request, Response } from '@playwright/test'
import { readdirSync } from 'node:fs'
import { startWith, type Account, type Left } from './app'

export interface Visit extends Left {
  path: string
  /** Records and lists are sent as JSON. */
  query?: Record<string, unknown>
  /** The reader by default. */
  as?: Account | 'guest'
  /** The page to which this one redirects, if any. */
  leadsTo?: string
  /** The page has no content below its top bar. */
  bare?: boolean
  /** Actions on the page before it is checked, such as opening a tab or a sheet. `faultsOf` runs them only if its
   *  argument `whole` is true. */
  steps?: (page: Page) => Promise<unknown>
  /** Texts that the page must then show, such as the main facts of its record. A blank stands for any space or line
   *  break between two elements. The values of fields follow the page's text, in their order. */
  shows?: (string | number)[]
}

export const areas = readdirSync(new URL('./visits', import.meta.url))
  .filter((file) => /^[^.]+\.ts$/.test(file))
  .map((file) => file.replace(/\.ts$/, ''))

export const visitsOf = async (area: string) => ((await import(`./visits/${area}.ts`)) as { default: Visit[] }).default

export function byAccount(visits: Visit[]): [Account | 'guest', Visit[]][] {
  const who = ({ as = 'reader' }: Visit) => as
  return [...new Set(visits.map(who))].map((account) => [account, visits.filter((one) => who(one) === account)])
}

const asText = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value))

function addressOf({ path, query = {} }: Visit): string {
  const pairs = Object.entries(query).map(([key, value]) => `${key}=${encodeURIComponent(asText(value))}`)
  return `/${path}${pairs.length ? `?${pairs.join('&')}` : ''}`
}

/** Runs in the browser: reads what the current page shows, once it is at rest or a second has passed. */
async function look({
  withFields,
  mayBeBlank,
  wanted,
}: {
  withFields: boolean
  mayBeBlank?: boolean
  wanted: string[]
}) {
  const read = () => {
    const top = document.querySelector<HTMLElement>(
      '.page:not([inert], [data-seen], [class*="leave"], [class*="enter"])',
    )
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
    // A page may consist of a popup, which is rendered beside the page's body.
    const words = [body, ...top.querySelectorAll<HTMLElement>('.van-popup')]
      .map((part) => part.innerText.trim())
      .join('')
    // The values of fields are not part of the page's text.
    const fields = withFields ? [...top.querySelectorAll<HTMLInputElement>('input, textarea')] : []
    const text = [top.innerText, ...fields.map(({ value, placeholder }) => value || placeholder)]
      .join(' ')
      .replace(/\s+/g, ' ')
    const missing = wanted.filter((one) => !text.includes(one))
    return {
      route: top.dataset.route,
      loading: shows('[data-state="loading"]'),
      failed: shows('[data-state="failed"]'),
      blank: !words && !shows('.page-body :is(img, svg, canvas, video, iframe, input, textarea)'),
      wide: body.scrollWidth > body.clientWidth + 1,
      missing,
      text: missing.length ? text.slice(0, 1500) : '',
      junk: /\bundefined\b|\bnull\b|\bNaN\b|\[object Object\]|Invalid Date/.exec(text)?.[0],
      broken: [...top.querySelectorAll('img')].find((one) => one.currentSrc && one.complete && !one.naturalWidth)?.src,
    }
  }
  const isAtRest = (seen = read()) => Boolean(seen && !seen.loading && (mayBeBlank || !seen.blank))
  const deadline = Date.now() + 1000
  for (let calm = 0; calm < 2 && Date.now() < deadline; calm = isAtRest() ? calm + 1 : 0)
    await new Promise((done) => setTimeout(done, 25))
  const seen = read()
  return seen && { ...seen, isAtRest: isAtRest(seen) }
}

/** Opens the page in the running app, which is faster than a new start. False if no page has opened. */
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

/** With `whole` the app is started anew, and more is checked, such as the page's path, pictures and width. */
export async function faultsOf(page: Page, visit: Visit, whole: boolean): Promise<string[]> {
  const faults: string[] = []
  const running = new Set<Request>()
  // Videos and the stream of push messages may never finish loading.
  const begin = (request: Request) =>
    void (!['media', 'eventsource'].includes(request.resourceType()) && running.add(request))
  const end = (request: Request) => void running.delete(request)
  const crash = (error: Error) => void faults.push(error.stack ?? error.message)
  function judge(answer: Response) {
    const limit = answer.request().resourceType() === 'image' ? 400 : 500
    if (whole && answer.status() >= limit) faults.push(`${answer.status()} from ${answer.url()}`)
  }

  const wanted = whole ? (visit.shows ?? []).map(String) : []
  const PATIENCE = 20_000
  /** `missing`: how long to wait, in ms, for a page that doesn't appear at all. `texts`: what to wait for. */
  async function settle(missing = PATIENCE, texts: string[] = []) {
    const begun = Date.now()
    for (;;) {
      const wasQuiet = !running.size
      const seen = await page
        .evaluate(look, { withFields: whole, mayBeBlank: visit.bare, wanted: texts })
        .catch(() => undefined)
      const arrived = !whole || !visit.leadsTo || seen?.route === visit.leadsTo
      if (seen?.isAtRest && !seen.missing.length && wasQuiet && !running.size && arrived) return seen
      if (Date.now() - begun > (seen ? PATIENCE : missing)) return seen
    }
  }

  page.on('request', begin).on('requestfinished', end).on('requestfailed', end).on('response', judge)
  page.on('pageerror', crash)
  const startsAnew = whole || visit.storage || visit.records
  // Opens the page in the running app if possible. A page without its data may close itself at once, so that no new
  // page is found. Then the app starts anew with this page. If the page closes again, the home page opens and is
  // checked in its place.
  let seen = !startsAnew && (await openAt(page, visit)) ? await settle(3000) : undefined
  if (!seen) {
    await startWith(page, addressOf(visit), visit)
    seen = await settle(PATIENCE, visit.steps ? [] : wanted)
  }
  if (whole && seen && seen.route !== (visit.leadsTo ?? visit.path)) faults.push(`ends on ${seen.route}`)
  if (whole && visit.steps) {
    await visit.steps(page).catch(crash)
    seen = await settle(PATIENCE, wanted)
  }
  page.off('request', begin).off('requestfinished', end).off('requestfailed', end).off('response', judge)
  page.off('pageerror', crash)

  if (!seen || (seen.blank && !visit.bare)) faults.push('stays blank')
  if (seen?.loading) faults.push('never stops loading')
  if (seen?.junk) faults.push(`shows "${seen.junk}"`)
  if (seen?.missing.length)
    faults.push(`doesn't show ${seen.missing.map((one) => `“${one}”`).join(', ')} but ${seen.text}`)
  if (whole && seen?.broken) faults.push(`can't show the picture ${seen.broken}`)
  if (whole && seen?.failed) faults.push('shows its failure view')
  if (whole && seen?.wide) faults.push('is wider than the screen')
  return faults.map((fault) => `${visit.path}: ${fault}`)
}
