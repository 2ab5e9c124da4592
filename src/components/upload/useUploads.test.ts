import { expect, it, vi } from 'vitest'
import { useUploads, type NewFile } from './useUploads'

// The widget runs without a page.
vi.mock('@/composables/pageUploads', () => ({ reportUploads() {} }))

/** Uploads that end when the test says so. */
function held() {
  const ends = new Map<string, { store(key: string): void; fail(): void }>()
  const send = ({ path }: NewFile) =>
    new Promise<string>((store, fail) => void ends.set(path, { store, fail: () => fail(new Error('refused')) }))
  return { ends, send }
}
const files = ['a', 'b', 'c'].map((path) => ({ name: '同名.jpg', path }))
const nextTask = () => new Promise((resolve) => setTimeout(resolve))

it('reports only stored files, and stays pending until all uploads have ended', async () => {
  const { ends, send } = held()
  const [write, pending] = [vi.fn(), vi.fn()]
  const { tiles, add, remove, retry } = useUploads({ given: ['old'], send, write, pending })

  const sent = add(files)
  expect(pending).toHaveBeenLastCalledWith(true)
  expect([...ends.keys()]).toEqual(['a'])
  remove(tiles.value[0]!.id)
  expect(write).toHaveBeenLastCalledWith([])

  ends.get('a')!.store('key-a')
  await nextTask()
  expect(write).toHaveBeenLastCalledWith(['key-a'])
  remove(tiles.value[2]!.id) // the last one still waits
  ends.get('b')!.fail()
  await sent
  expect(write).toHaveBeenLastCalledWith(['key-a'])
  expect(tiles.value.map(({ status }) => status)).toEqual(['success', 'failed'])
  expect(ends.has('c')).toBe(false)
  expect(pending).toHaveBeenLastCalledWith(false)

  const again = retry(tiles.value[1]!)
  ends.get('b')!.store('key-b')
  await again
  expect(write).toHaveBeenLastCalledWith(['key-a', 'key-b'])
})
