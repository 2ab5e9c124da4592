import { expect, it } from 'vitest'
import { sendThrough } from '@/api/endpoint'
import { traceTabs } from './traces'

it.each(traceTabs.flatMap(({ label, removal }) => (removal ? [[label, removal] as const] : [])))(
  'the tab %s counts a row as removed only if the server has removed it',
  async (_, { send }) => {
    sendThrough(async () => Promise.reject({ status: 500 }))
    expect(await send(['7', '8'])).toEqual(['7', '8'])
    const sent: string[] = []
    sendThrough(async ({ path, body }) => sent.push(path + JSON.stringify(body)))
    expect(await send(['7', '8'])).toEqual([])
    expect(sent.join()).toMatch(/7.*8/)
  },
)
