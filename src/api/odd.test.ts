/*
 * Checks the requests whose address or body doesn't follow plainly from the argument, and how the
 * map service's key and refusals are handled. The table compares what `prepare` makes of an
 * operation, so it needs no answer from a server. The district test runs a whole request against a
 * `fetch` replaced by `mapAnswers`. `afterEach` takes the replacements back, so one test can't
 * affect the next.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { settings } from '@/settings'
import { inviteEnd } from './broker'
import { getDistrict } from './district'
import { prepare } from './endpoint'
import type { Operation } from './endpoint'
import { circleRewardPost, placeOrder } from './payment'
import { positionL } from './news'
import { roomErshoufangList, searchProject, secondHouseInfoEdit, uploadRoomErshoufang } from './room'

/**
 * Keeps only path and body, so other results of `prepare` can't fail a comparison. `toEqual`
 * treats an undefined `body` as absent, so cases without one list just the path.
 */
const sent = <A>(operation: Operation<A, unknown>, arg?: A) => {
  const { path, body } = prepare(operation, arg)
  return { path, body }
}
const home = { room: {}, roomType: '住宅' } as const
const office = { room: {}, roomType: '写字楼' } as const
/**
 * Three different ids show which ones the address uses: 12 and 34 reach it, 56 stays in the body.
 */
const plot = { id: 12, info: { id: 34 }, life: { id: 56 } }
const order = { commodity: 7, pay_type: 'balance' } as const
const end = { invite: 'v', ZZYY: '已成交' }

it.each([
  ['a home', sent(uploadRoomErshoufang, home), { path: '/room/ershoufang?LRLX=ershoufang', body: home }],
  ['an office', sent(uploadRoomErshoufang, office), { path: '/room/ershoufang?LRLX=shangban', body: office }],
  ['listings of all families', sent(roomErshoufangList), { path: '/room/ershoufang' }],
  ['listings of one family', sent(roomErshoufangList, { type: 'shangban' }), { path: '/room/ershoufang/shangban' }],
  ['projects without a search word', sent(searchProject), { path: '/room/project' }],
  ['plot data stored before', sent(secondHouseInfoEdit, plot), { path: '/room/project/12/info/34', body: plot }],
  ['an order less its commodity', sent(placeOrder, order), { path: '/order/7/make', body: { pay_type: 'balance' } }],
  ['a reward without details', sent(circleRewardPost, { id: 9 }), { path: '/circle/9/reward', body: {} }],
  ['an end for all customers', sent(inviteEnd, end), { path: '/mechanism/cooperate/invite/v/end', body: end }],
])('sends %s', (_, actual, expected) => expect(actual).toEqual(expected))

it('gives the map service a key only when a setting has one', () => {
  const point = { lng: 118.1, lat: 24.5 }
  // Relies on the settings having no map key by default.
  expect(sent(positionL, point).path).toBe(`${settings.mapHost}/v3/geocode/regeo?location=118.1,24.5`)
  vi.spyOn(settings, 'mapKey', 'get').mockReturnValue('k')
  expect(sent(positionL, point).path).toBe(`${settings.mapHost}/v3/geocode/regeo?key=k&location=118.1,24.5`)
})

const mapAnswers = (status: string) => {
  // `Response.json` answers with HTTP status 200, so only the `status` in the body can mark a
  // refusal.
  const fetch = vi.fn(async () => Response.json({ status, districts: [] }))
  vi.stubGlobal('fetch', fetch)
  return fetch
}
afterEach(() => {
  // Both calls are needed: this one restores the global `fetch`, the next one the spied getter of
  // `mapKey`.
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

it('asks for a district without the credential, and fails on a refusal with status 200', async () => {
  const fetch = mapAnswers('1')
  await expect(getDistrict({ keywords: 350203, extensions: 'base' })).resolves.toEqual({ status: '1', districts: [] })
  // The whole text is compared, so the order of the parameters counts too: `keywords` comes last
  // although the argument names it first.
  const url = `${settings.mapHost}/v3/config/district?extensions=base&output=json&subdistric=3&keywords=350203`
  expect(fetch).toHaveBeenCalledWith(url, expect.objectContaining({ headers: undefined }))
  mapAnswers('0')
  await expect(getDistrict({ keywords: 1 })).rejects.toEqual({ status: '0', districts: [] })
})
