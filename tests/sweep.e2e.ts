/** Opens every page of the page table, for a guest, a person and an agent, with full, empty and failing answers. */
import { pages } from '../src/pages'
import { expect, logIn, open, test, type Account } from './app'

const readers: (Account | 'guest')[] = ['guest', 'reader', 'agent']
const answers = ['full', 'empty', 'fail']

// The home page closes all others; it comes last.
const paths = pages
  .map(({ path }) => path)
  .sort((a, b) => Number(a.endsWith('homePage/index')) - Number(b.endsWith('homePage/index')))

for (const reader of readers)
  for (const answer of answers)
    test(`every page opens: ${reader}, ${answer} answers`, async ({ page, errors }) => {
      test.setTimeout(300_000)
      if (reader !== 'guest') await logIn(page, reader)
      if (answer !== 'full') await page.setExtraHTTPHeaders({ 'x-disturb': answer })
      await page.goto('/#/pages/login/web?urlType=/protocol/user.html')
      const blank: string[] = []
      for (const path of paths) {
        const before = errors.length
        await open(page, `/${path}?id=1&uuid=1`)
        const shown = await page
          .waitForFunction(
            (route) => {
              const now = document.querySelector('.page:not([inert])') as HTMLElement | null
              const there = now && (now.dataset.route === route || now.dataset.route === 'pages/login/phone')
              return (
                there && (now.innerText.trim() || now.querySelector('img, svg, canvas, video, iframe, .van-loading'))
              )
            },
            path,
            { timeout: 5000, polling: 20 },
          )
          .catch(() => undefined)
        if (!shown) blank.push(path)
        for (const at of errors.keys()) if (at >= before) errors[at] = `${path}: ${errors[at]}`
        await page.goBack().catch(() => {})
      }
      expect(blank).toEqual([])
    })
