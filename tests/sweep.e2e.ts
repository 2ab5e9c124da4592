/** Opens every page of the page table, for a guest, a person and an agent, with full, empty and failing answers. */
import { existsSync } from 'node:fs'
import { ENTRY, HOME, pages } from '../src/pages'
import { expect, logIn, open, test, type Account } from './app'

const readers: (Account | 'guest')[] = ['guest', 'reader', 'agent']
const answers = ['full', 'empty', 'fail']

// The home page closes all others, and the splash page leads on to it: they come last.
const last = [ENTRY, HOME]
const paths = pages.map(({ path }) => path).sort((a, b) => last.indexOf(a) - last.indexOf(b))

const built = paths.filter((path) => existsSync(`src/${path}.vue`))

for (const reader of readers)
  for (const answer of answers)
    test(`every page opens: ${reader}, ${answer} answers`, async ({ page, errors }) => {
      test.setTimeout(300_000)
      if (reader !== 'guest') await logIn(page, reader)
      if (answer !== 'full') await page.setExtraHTTPHeaders({ 'x-disturb': answer })
      const blank: string[] = []
      // Pages that aren't built yet all show the same view: once is enough for them.
      const swept = reader === 'reader' && answer === 'full' ? paths : built
      for (const [at, path] of swept.entries()) {
        // A fresh start now and then keeps the stack of living pages short.
        if (at % 40 === 0) await page.goto(`/?${at}#/pages/login/web?urlType=/protocol/user.html`)
        const before = errors.length
        await open(page, `/${path}?id=1&uuid=1`)
        const shown = await page
          .waitForFunction(
            (expected) => {
              const now = document.querySelector('.page:not([inert])') as HTMLElement | null
              const there = now && expected.includes(now.dataset.route!)
              return (
                there && (now.innerText.trim() || now.querySelector('img, svg, canvas, video, iframe, .van-loading'))
              )
            },
            [path, 'pages/login/phone', ...(path === ENTRY ? [HOME] : [])],
            { timeout: 5000, polling: 20 },
          )
          .catch(() => undefined)
        if (!shown) blank.push(path)
        errors.splice(before, Infinity, ...errors.slice(before).map((error) => `${path}: ${error}`))
      }
      expect(blank).toEqual([])
    })
