/*
 * Drives the region columns with answers that the test releases by hand, so that they can arrive
 * in another order than they were asked for. It goes from a failed first load to a complete
 * choice.
 */
import { expect, it, vi } from 'vitest'
import { getProvince } from '@/api/public'
import { useRegionColumns } from './regionColumns'

vi.mock('@/api/public', () => ({ getProvince: vi.fn() }))

const nextTask = () => new Promise((resolve) => setTimeout(resolve))

it('shows the regions of the latest choice, in whatever order the answers come', async () => {
  const answers = new Map<string, (titles?: string[]) => Promise<void>>()
  vi.mocked(getProvince).mockImplementation(
    (arg) =>
      new Promise((resolve, reject) =>
        answers.set(String(arg?.params?.id ?? 'top'), async (titles) => {
          if (titles) resolve({ message: '', data: titles.map((title) => ({ id: title, title })) })
          else reject(new Error('offline'))
          // A timer runs after the pending promise callbacks, so the columns have already taken
          // the answer and sent their next request.
          await nextTask()
        }),
      ),
  )
  const { state, load, move, chosen } = useRegionColumns()
  const shown = () => state.lists.map((list) => list.map(({ title }) => title).join()).join(' | ')

  void load()
  await answers.get('top')!()
  expect([shown(), state.loading, chosen()]).toEqual([' |  | ', false, undefined])

  // The failure left nothing in the cache, so this load asks again.
  void load()
  await answers.get('top')!(['福建省', '浙江省'])
  expect(state.loading).toBe(true)
  // Chosen while the cities of 福建省 are pending; their late answer must change nothing.
  move(0, 1)
  await answers.get('浙江省')!(['杭州市', '宁波市'])
  await answers.get('福建省')!(['厦门市'])
  expect([shown(), chosen()]).toEqual(['福建省,浙江省 | 杭州市,宁波市 | ', undefined])

  move(1, 1)
  await answers.get('宁波市')!(['海曙区', '江北区'])
  await answers.get('杭州市')!(['上城区'])
  move(2, 1)
  expect([state.loading, chosen()]).toEqual([false, '浙江省-宁波市-江北区'])
})
