import { readFileSync } from 'node:fs'
import { afterEach, expect, it, vi } from 'vitest'
import { identVerify } from '../../../src/api/lookup'
import { mechanismInfoEdit, mechanismRegister } from '../../../src/api/mechanism'
import { userQualificationIdent } from '../../../src/api/mine'
import { homeSearch } from '../../../src/api/public'
import { deleteMechanismUser, realattestation, userIdentGo } from '../../../src/api/user'
import { isCreditCode, requiredFields } from '../../../src/model/registration'
import type { Agency } from '../../../src/model/user'
import { isIdentityNumber } from '../../../src/utils/identityNumber'
import { as } from '../../as'
import { sendCode } from '../../codes'
import { agencies, agencyOf, memberOf } from '../../data/agencies'
import { messages } from '../../data/messages'
import { sales } from '../../data/orders'
import { markPaid } from '../../data/payments'
import { people } from '../../data/people'
import { storedFiles } from '../../files'
import { demandCertifiable } from './access'

vi.hoisted(() => (process.env.QUORVI_SMS_CODE = '123456'))
afterEach(() => vi.useRealTimers())

const [reader, me] = [as(1), people[0]!]
const code = (phone = me.phone) => (sendCode({ caller: '' }, phone, 'MECHANISM_REGISTER'), '123456')
const formOf = (at: number) => ({
  ...Object.fromEntries(requiredFields.map((name) => [name, '已填'])),
  mechanism_name: `新机构${at}`,
  ZZJGDM: `91350200MA0000000${at}`,
  operator_phone: me.phone,
})
const pay = ({ uuid }: Agency, by = me.id) =>
  markPaid({ ...sales.find(({ ware }) => ware.kind === 'AGENCY_AUTH')!, paid: false, by, about: uuid })

it('refuses an invalid registration without using up its SMS code', async () => {
  const form = { ...formOf(1), code: code() }
  expect((await as(4)(mechanismRegister, form)).status).toBe(428)
  for (const [fault, message] of [
    [{ lp_card_reverse: '' }, '法人身份证照不能为空'],
    [{ ZZJGDM: '' }, '组织机构代码不能为空'],
    [{ ZZJGDM: '91350200MA0000000I' }, '请检查组织机构是否正确'],
    [{ ZZJGDM: agencies[0]!.ZZJGDM }, '该组织机构代码已注册'],
    [{ mechanism_name: ` ${agencies[0]!.mechanism_name}\u200B` }, '该机构已注册'],
    [{ PPMC: agencies[0]!.PPMC }, '该机构账号名称已被使用'],
    [{ operator_phone: people[1]!.phone }, '运营负责人手机号码须为本账号绑定的号码'],
    [{ code: undefined }, '请输入验证码'],
    [{ code: '000000' }, '验证码不正确'],
  ] as const)
    expect((await reader(mechanismRegister, { ...form, ...fault })).body.message).toBe(message)
  expect(memberOf(me, (await reader(mechanismRegister, form)).body.data)?.role).toBe('F')
})

it('reviews an agency after its payment, and again after an important change', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const agency = agencyOf((await reader(mechanismRegister, { ...formOf(2), code: code() })).body.data)!
  const edit = async (change: object) =>
    (await reader(mechanismInfoEdit, { uuid: agency.uuid, code: code(), ...change })).body
  const statusLater = () => (vi.advanceTimersByTime(5000), agency.status)
  const isFound = async () =>
    JSON.stringify(
      (await as(3)(homeSearch, { params: { title: agency.mechanism_name, type: '11', page: 1 } })).body,
    ).includes(agency.uuid)

  pay(agency)
  expect([agency.status, Boolean(agency.expired_time), await isFound()]).toEqual([0, true, false])
  expect((await edit({ lp_name: '审核前改的', category: '银行' })).is_pay).toBe(true)
  expect([statusLater(), agency.expired_time]).toEqual([0, undefined])

  const colleague = people[4]!.id
  pay(agency, colleague)
  expect([statusLater(), messages[0]!.to, messages[0]!.title]).toEqual([1, colleague, '机构审核通过'])
  expect(await isFound()).toBe(true)
  expect((await edit({ PPJJ: '新简介', category: '保险' })).is_pay).toBe(false)
  expect(agency).toMatchObject({ status: 1, PPJJ: '新简介', category: '银行' })
  expect((await edit({ code: '' })).message).toBe('请输入验证码')
  expect((await edit({ mechanism_name: agencies[0]!.mechanism_name })).message).toBe('该机构已注册')

  const notices = messages.length
  pay(agency)
  expect([agency.status, statusLater(), messages.length]).toEqual([1, 1, notices])
})

it('accepts a registration again after a lost answer, even with changes, and asks for the fee', async () => {
  const send = async (change: object) =>
    (await reader(mechanismRegister, { ...formOf(4), code: code(), ...change })).body
  const { data: id } = await send({})
  expect((await send({ PPJJ: '改过的简介' })).data).toBe(id)
  expect((await send({ mechanism_name: '改过的名字' })).data).toBe(id)
  await send({})
  const agency = agencyOf(id)!
  expect(agency.PPJJ).toBe('改过的简介')

  const edit = async (change: object) =>
    (await reader(mechanismInfoEdit, { uuid: agency.uuid, code: code(), ...change })).body.is_pay
  pay(agency)
  expect((await send({})).message).toBe('该机构已注册')
  expect([await edit({ lp_name: '新法人' }), await edit({ PPJJ: '再改' })]).toEqual([true, true])
})

it('lets the founder withdraw an unpaid registration, so that the company can be registered again', async () => {
  const register = async () => (await reader(mechanismRegister, { ...formOf(5), code: code() })).body.data
  const id = await register()
  const quit = { mechanism: agencyOf(id)!.uuid, user: me.id }
  expect((await reader(deleteMechanismUser, quit)).status).toBe(200)
  expect(memberOf(me, id)).toBeUndefined()
  pay(agencyOf(await register())!)
  expect((await reader(deleteMechanismUser, { ...quit, mechanism: agencies.at(-1)!.uuid })).status).toBe(422)
})

it('accepts the short form without an SMS code, and the fee once the documents are complete', async () => {
  const short = {
    mechanism_type: '社群团体',
    mechanism_name: '邻里会',
    contact_information: '05925800000',
    business: ['新房', '租赁'],
  }
  const agency = agencyOf((await reader(mechanismRegister, short)).body.data)
  expect(agency).toMatchObject({
    status: 0,
    phone: '05925800000',
    main_business: '新房、租赁',
    operator_phone: me.phone,
  })
  const certify = () => demandCertifiable(me.id, agency!.uuid)
  expect(certify).toThrow('补全资料')
  await reader(mechanismRegister, { ...formOf(6), ...short, code: code() })
  expect(certify).not.toThrow()
})

it('has sample agencies that pass an edit without changes', async () => {
  for (const agency of agencies.slice(0, 6)) {
    const head = as(people.findIndex(({ id }) => id === agency.with_user) + 1)
    const { body } = await head(mechanismInfoEdit, { ...agency, code: code(agency.operator_phone) })
    expect([body.message, body.is_pay]).toEqual(['success', false])
  }
})

it('recognises both sides of the sample identity card, and a company only in a licence', async () => {
  const read = async (name: string, type: 'id_card' | 'business_license') => {
    storedFiles.set(`1/${name}`, {
      body: new Uint8Array(readFileSync(`public/static/quorvi/${name}.png`)),
      type: 'image/png',
    })
    return (await reader(identVerify, { type, url: `/oss/1/${name}` })).body.data
  }
  const [front, back] = [await read('id-front', 'id_card'), await read('id-back', 'id_card')]
  expect([isIdentityNumber(front.face!.data.idNumber), front.back, back.face, back.back]).toEqual([
    true,
    undefined,
    undefined,
    { data: {} },
  ])
  expect(await read('id-back', 'business_license')).toEqual({})
  for (const _ of [1, 2]) {
    const { companyName, creditCode } = await read('logo', 'business_license')
    const { status } = await reader(mechanismRegister, {
      ...formOf(3),
      mechanism_name: companyName,
      ZZJGDM: creditCode,
      code: code(),
    })
    expect([isCreditCode(creditCode), status]).toEqual([true, 200])
  }
})

it('never changes a verified name, and accepts a qualification without one', async () => {
  const [fresh, own] = [as(4), { card_name: '陈新', card_number: '350203199001010018' }]
  const sides = { type: '身份证', card_front: 'a', card_back: 'b' }
  for (const fault of [{ card_back: '' }, { card_number: '350203199001010019' }, { card_name: ' ' }])
    expect((await fresh(realattestation, { ...sides, ...own, ...fault })).status).toBe(422)
  expect((await fresh(realattestation, { ...sides, ...own })).status).toBe(200)
  expect(people[3]).toMatchObject({
    certified: { card_name: '陈新' },
    card_name: '陈新',
    card_number: '3502**********0018',
  })

  const card = { ...sides, card_name: '别人', card_number: '11010519491231002X' }
  expect((await reader(realattestation, card)).body.message).toBe('你已完成实名认证')
  expect((await reader(userIdentGo, {})).body).toEqual({ message: '你已完成实名认证', data: null })

  const paper = { ZHMC: '', ZHLX: '个人账号', ZZLX: '教育', RZZL: 'key', ZZMC: '', ZLBH: '', ZLQX: '' }
  for (const [change, status] of [
    [{ ZZLX: '' }, 422],
    [{ BCSM: '长'.repeat(101) }, 422],
    [{}, 200],
  ] as const)
    expect((await reader(userQualificationIdent, { ...paper, ...change })).status).toBe(status)
})
