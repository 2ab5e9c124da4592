import { expect, test } from './app'
import { FIRST_SCRIPT_KB, scriptOfFirstCard } from './firstScreen'

test('the first feed card needs only the scripts of the first page, and they stay within their budget', async ({
  page,
}) => {
  expect(await scriptOfFirstCard(page)).toBeLessThanOrEqual(FIRST_SCRIPT_KB * 1024)
})
