/** Opens every page with full, empty, failing and odd answers, by a link to a missing record, and as a guest. */
import type { Page } from '@playwright/test'
import { expect, logIn, test, type Account } from './app'
import { accessFaults } from './access'
import { areas, byAccount, faultsOf, visitsOf, type Visit } from './visit'

async function on(page: Page, account: Account | 'guest'): Promise<Page> {
  if (account !== 'guest') await logIn(page, account)
  return page
}

/** Blocks pictures to save processor time. */
async function withoutPictures(page: Page): Promise<void> {
  const cdp = await page.context().newCDPSession(page)
  await cdp.send('Network.enable')
  await cdp.send('Network.setBlockedURLs', { urls: ['svg', 'jpg', 'png', 'webp'].map((ending) => `*.${ending}*`) })
}

/** Removes repeated visits, for the test that uses neither the visits' `steps` nor their `shows`. Visits that differ
 *  only in these count as the same: `steps` is a function, so `JSON.stringify` leaves it out. */
const distinct = (visits: Visit[]) => [
  ...new Map(visits.map((visit) => [JSON.stringify({ ...visit, shows: undefined }), visit])).values(),
]

type Case = [name: string, disturb: string, change?: Partial<Visit>]
const cases: Case[] = [
  ['with empty answers', 'empty'],
  ['with failing answers', 'fail'],
  ['with numbers as texts', 'texts'],
  ['by a dead link', '', { query: { id: 1, uuid: 1 }, storage: undefined, records: undefined }],
]

for (const area of areas) {
  test(`sweep ${area}: full answers`, async ({ anotherPhone, errors }) => {
    test.setTimeout(900_000)
    const faults: string[] = []
    for (const [account, visits] of byAccount(await visitsOf(area))) {
      const page = await on(await anotherPhone(), account)
      for (const visit of visits) {
        faults.push(...(await faultsOf(page, visit, true)))
        faults.push(...(await accessFaults(page)).map((fault) => `${visit.path}: ${fault}`))
      }
      await page.close()
    }
    errors.length = 0 // `faults` has them already, each with its page
    expect(faults).toEqual([])
  })

  test(`sweep ${area}: other answers, dead links, guests`, async ({ anotherPhone, errors }) => {
    test.setTimeout(900_000)
    const faults: string[] = []
    const visits = await visitsOf(area)
    const asGuest = visits.map((visit): Visit => ({ ...visit, as: 'guest' }))
    const groups = [
      ...byAccount(visits).map((group) => [...group, cases] as const),
      ['guest', asGuest, [['as a guest', '']] as Case[]] as const,
    ]
    for (const [account, own, ways] of groups) {
      const page = await on(await anotherPhone(), account)
      await withoutPictures(page)
      await page.emulateMedia({ reducedMotion: 'reduce' }) // pages open at once instead of sliding in
      for (const [name, disturb, change] of ways) {
        await page.setExtraHTTPHeaders(disturb ? { 'x-disturb': disturb } : {})
        for (const visit of distinct(own.map((one) => ({ ...one, ...change }))))
          faults.push(...(await faultsOf(page, visit, false)).map((fault) => `${name}: ${fault}`))
      }
      await page.close()
    }
    errors.length = 0
    expect(faults).toEqual([])
  })
}
