/** Opens every page: with full, empty and failing answers, as a guest, and by a link to a missing record. `-g "sweep
 *  customer"` runs one area. */
import { expect, logIn, test } from './app'
import { accessFaults } from './access'
import { areas, byAccount, faultsOf, visitsOf, type Visit } from './visit'

const cases: Record<string, { disturb?: string; change?: Partial<Visit> }> = {
  'full answers': {},
  'empty answers': { disturb: 'empty' },
  'failing answers': { disturb: 'fail' },
  'as a guest': { change: { as: 'guest' } },
  'by a dead link': { change: { query: { id: 1, uuid: 1 }, storage: {}, records: undefined } },
}

for (const area of areas)
  for (const [name, { disturb, change }] of Object.entries(cases))
    test(`sweep ${area}: ${name}`, async ({ anotherPhone, errors }) => {
      test.setTimeout(900_000)
      const whole = !disturb && !change
      const changed = (await visitsOf(area)).map((visit) => ({ ...visit, ...change }))
      // Without their steps some visits are identical, and one of them is enough.
      const visits = whole ? changed : [...new Map(changed.map((visit) => [JSON.stringify(visit), visit])).values()]
      const faults: string[] = []
      for (const [account, own] of byAccount(visits)) {
        const page = await anotherPhone()
        if (account !== 'guest') await logIn(page, account)
        if (disturb) await page.setExtraHTTPHeaders({ 'x-disturb': disturb })
        for (const visit of own) {
          faults.push(...(await faultsOf(page, visit, whole)))
          if (whole) faults.push(...(await accessFaults(page)).map((fault) => `${visit.path}: ${fault}`))
        }
        await page.close()
      }
      errors.length = 0 // they stand among the faults, with their page
      expect(faults).toEqual([])
    })
