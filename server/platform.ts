/** Simulates services of the phone, such as payments and logins with other apps, sharing and push messages. */
import { Hono, type Context } from 'hono'
import { streamSSE } from 'hono/streaming'
import { socialAccounts } from './socialAccounts'
import { Refusal, refuse } from './answers'
import { cashier } from './cashier'
import { MALFORMED } from './fields'
import { listenForPushes, pushTo, type Push } from './push'
import { sessionOf } from './sessions'
import { issueTicket, redeemTicket } from './tickets'

const SIM = process.env.QUORVI_SIM_NUMBER ?? '13800000001'
export const simulatesServices = process.env.QUORVI_SERVICES !== 'off'

export const platform = new Hono().basePath('/_platform')

platform.use('*', async (context, next) => (simulatesServices ? next() : context.notFound()))
platform.onError((error, context) => {
  if (error instanceof Refusal) return context.json({ message: error.message }, error.status as 400)
  if (error instanceof SyntaxError) return context.json({ message: MALFORMED }, 400)
  return context.json({ message: '服务暂不可用' }, 500)
})

platform.route('/pay', cashier)

platform.get('/login/providers', (context) => context.json(['oneTap', 'wechat', 'qq', 'apple', 'alipay']))
platform.get('/login/oneTap/number', (context) => context.json({ number: SIM.replace(/^(\d{3})\d{4}/, '$1****') }))
platform.post('/login/oneTap', (context) => context.json({ access_token: issueTicket('sim', SIM), openid: 'sim' }))

platform.get('/accounts', (context) => context.json(socialAccounts.map(({ id, name }) => ({ id, name }))))

platform.post('/login/:kind{wechat|qq|apple|alipay}', async (context) => {
  const kind = context.req.param('kind')
  const { id } = await context.req.json<{ id: string }>()
  const openid = `${kind}-${id}`
  const proof = issueTicket(kind, openid)
  const person = { nickname: '安居新友', gender: '女', gender_type: 1, province: '福建', city: '厦门', year: '1995' }
  const answers: Record<string, object> = {
    wechat: { code: proof },
    alipay: { data: { authCode: proof } },
    qq: { openId: openid, access_token: proof, ...person, avatarUrl: '' },
    apple: { openId: openid, identityToken: proof, fullName: { familyName: '林', givenName: '安' } },
  }
  return context.json(answers[kind]!)
})

/** Exchanges the carrier's token for the phone number, and for a `proof` that the login accepts in place of an SMS
 *  code. */
platform.post('/cloud/getPhoneNumber', async (context) => {
  const { access_token } = await context.req.json<{ access_token: string }>()
  const phoneNumber = redeemTicket('sim', access_token)
  return context.json({ result: { data: { phoneNumber, proof: issueTicket('phone', phoneNumber) } } })
})
platform.post('/cloud/add/:collection', (context) => context.json({}))
platform.post('/account/:action', (context) => context.json({}))

const shares: { by: number; request: unknown }[] = []
const viewer = (context: Context) => sessionOf(context.req.header('authorization'))?.user.id
platform.post('/share', async (context) => {
  const by = viewer(context)
  if (by) shares.unshift({ by, request: await context.req.json() })
  shares.length = Math.min(shares.length, 100)
  return context.json({})
})
platform.get('/share', (context) => {
  const by = viewer(context)
  return context.json(shares.filter((one) => one.by === by).map(({ request }) => request))
})

platform.get('/push', (context) => {
  const id = context.req.query('clientid') ?? ''
  return streamSSE(context, async (stream) => {
    const stop = listenForPushes(id, (payload) => void stream.writeSSE({ data: JSON.stringify(payload) }))
    await new Promise<void>((resolve) => stream.onAbort(resolve))
    stop()
  })
})

platform.post('/push/test', async (context) => {
  if (!sessionOf(context.req.header('authorization'))) refuse(401, '请先登录')
  const { clientid, ...payload } = await context.req.json<Push & { clientid: string }>()
  pushTo(clientid, payload)
  return context.json({})
})
