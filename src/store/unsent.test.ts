// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { storage } from '@/platform/storage'
import { hasUnsent, keepDraft, unsentList } from './unsent'

// All four foreign rows must vanish: `[]`, the row without `row`, `null`, and `{ at: 1, row: 5 }`,
// whose computed id doesn't match its key. The expected order b, a proves sorting by time of
// storing, not by key.
it('drops messages that an earlier version has stored in another form', () => {
  const list = unsentList<{ chatNo: string }>('files', ({ chatNo }) => chatNo)
  list.put({ chatNo: 'b' })
  list.put({ chatNo: 'a' })
  for (const [id, value] of Object.entries({ c: [], d: { at: 1 }, e: { at: 1, row: 5 }, f: null }))
    storage.set(`unsent::files:${id}`, value)
  expect(list.all()).toEqual([{ chatNo: 'b' }, { chatNo: 'a' }])
  // A skipped row must also be gone from the storage, not just from the result.
  expect(storage.keys()).toHaveLength(2)
})

it('counts unsent messages, but not drafts', () => {
  const list = unsentList<string>('frames', String)
  // The storage still holds rows of the test above, which would make the first `hasUnsent()` true.
  storage.keys().forEach(storage.remove)
  keepDraft('1002', '好的')
  expect(hasUnsent()).toBe(false)
  list.put('好的')
  expect(hasUnsent()).toBe(true)
})
