import { expect, it, vi } from 'vitest'
import { homePage, homePage1 } from '@/api/news'
import { latestVideos, randomVideos } from './sources'

vi.mock('@/api/news')

const filledUpTo = (last: number) =>
  vi
    .mocked(homePage1)
    .mockImplementation(
      async (asked) =>
        ({ data: { data: { recommend: asked!.page! <= last ? [{ uuid: `on ${asked!.page}` }] : [] } } }) as never,
    )

it('skips empty pages, and ends only if the first one is empty', async () => {
  filledUpTo(1)
  const next = randomVideos()
  expect(await next()).toMatchObject([{ uuid: 'on 1' }])
  expect(await next()).toMatchObject([{ uuid: 'on 1' }])
  filledUpTo(0)
  expect(await next()).toEqual([])
})

it('loads a failed page again', async () => {
  const asked = vi.mocked(homePage).mockRejectedValueOnce(new Error('lost'))
  asked.mockResolvedValue({ data: [{ uuid: 'a' }] } as never)
  const next = latestVideos()
  await expect(next()).rejects.toThrow('lost')
  await next()
  await next()
  expect(asked.mock.calls.map(([sent]) => sent!.page)).toEqual([1, 1, 2])
})
