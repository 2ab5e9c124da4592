// @vitest-environment happy-dom
import { createApp, h, shallowReactive, type App } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { updataMechanismUser } from '@/api/user'
import type { AgencyMember, Session } from '@/model/user'
import { pageKey, type PageInstance } from '@/platform/pages'
import { pinia, useStore } from '@/store'
import MemberForm from './MemberForm.vue'

vi.mock('@/api/user', async (load) => ({
  ...(await load<object>()),
  updataMechanismUser: vi.fn(async () => ({})),
  mechanismUserList: vi.fn(async () => ({ data: stored })),
}))
vi.mock('@/composables/account/account', () => ({ updateUserInfo: vi.fn(async () => {}) }))

let app: App | undefined
afterEach(() => app?.unmount())

async function open(memberInfo: AgencyMember | false) {
  const closed = vi.fn()
  const props = shallowReactive({ show: false, memberInfo, 'onUpdate:show': closed })
  const host = document.createElement('div')
  app = createApp({ render: () => h(MemberForm, props) }).use(pinia)
  const page = {
    bar: {},
    record: {},
    say: vi.fn(),
    showBusy: () => () => {},
    hooks: {},
    earlier: { value: undefined },
    views: new Map(),
    lastViews: {},
    finished: {},
  }
  app.provide(pageKey, page as unknown as PageInstance)
  app.mount(host)
  props.show = true
  const button = () => host.querySelector<HTMLElement>('footer button')
  await vi.waitFor(() => expect(button()).toBeTruthy(), 10_000)
  return { closed, text: () => host.textContent, submit: () => button()!.click() }
}

const person = { id: 7, nickname: '小周', avatar: '/a.png' }
const card = { XM: '周明远', ZW: '店长', LXDH: '13800000009', YX: '', SFZJ: '350203199001011234', ZGZJ: '', QX: 'F' }
const mechanism = { id: 3, uuid: 'agency' }
const member: AgencyMember = { ...card, id: 1, uuid: 'their-place', user: person, role: 'F', mechanism }
const stored: AgencyMember[] = []

it('asks users for their own picture and name, and refuses every incomplete entry', async () => {
  const identity = { uuid: 'my-place', mechanism_type: '物业经纪', role: 'F' }
  const userinfo = { ...person, card_name: '林晓雯', card_number: card.SFZJ, phone: card.LXDH, mechanism: identity }
  useStore().setUser({ userinfo } as unknown as Session)

  const own = await open(false)
  own.submit()
  await vi.waitFor(() => expect(own.text()).toContain('请更换你的头像'), 10_000)
  expect(own.text()).toContain('请输入你的昵称')
  expect(updataMechanismUser).not.toHaveBeenCalled()
  app!.unmount()

  for (const SFZJ of [card.SFZJ, 'card-front.png,card-back.png']) {
    // A colleague has changed the position (`ZW`) since the list was read. Sending the form must not undo that.
    stored[0] = { ...member, SFZJ, ZW: '经理' }
    const theirs = await open({ ...member, SFZJ })
    expect(theirs.text()).not.toContain('昵称')
    theirs.submit()
    await vi.waitFor(() => expect(theirs.closed).toHaveBeenCalledWith(false), 10_000)
    const { nickname, avatar } = person
    const whole = { ...card, SFZJ, ZW: '经理', nickname, avatar, mechanism: 'their-place' }
    expect(updataMechanismUser).toHaveBeenLastCalledWith(whole)
    app!.unmount()
  }

  // The position that the form suggests is stored with it.
  const mine = await open({ ...member, uuid: 'my-place', ZW: '' })
  mine.submit()
  await vi.waitFor(() => expect(mine.closed).toHaveBeenCalledWith(false), 10_000)
  expect(updataMechanismUser).toHaveBeenLastCalledWith(expect.objectContaining({ mechanism: 'my-place', ZW: '店长' }))
})
