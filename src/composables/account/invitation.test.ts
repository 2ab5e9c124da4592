// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { sendThrough } from '@/api/endpoint'
import type { Session } from '@/model/user'
import { openDialogs } from '@/platform/dialogs'
import { push, setPageTable, type PagePath } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { useStore } from '@/store'
import { joinMechanismByInviteId } from './invitation'

const invite = JSON.stringify({ params: { id: 2, nickname: '明远', organization_name: '安居', name: '运营成员' } })

it.each([
  ['accepted', true, () => ({}), ['加入成功', 1]],
  ['declined', false, () => ({}), [undefined, 0]],
  ['refused', true, () => Promise.reject({ message: '邀请已失效' }), ['邀请已失效', 0]],
] as const)(
  'adds a user to an agency only by a valid invitation that the user accepts: %s',
  async (code, confirm, join, outcome) => {
    setPageTable([{ path: 'home', meta: {}, window: {}, load: async () => ({}) }])
    await push('/home' as PagePath)
    const session = { token: 't', userinfo: { id: 1, certified: { card_name: '李明' } } } as unknown as Session
    storage.set('user', session)
    useStore().setUser(session)
    sendThrough(async ({ path }) =>
      path.endsWith(`/${code}/invite/info`) ? { message: 'success', data: { invite } } : join(),
    )
    openDialogs.toast = undefined
    const joined = vi.fn()
    const asked = joinMechanismByInviteId(code, joined)
    await vi.waitFor(() => expect(openDialogs.modals).toHaveLength(1), 10_000)
    openDialogs.modals[0]!.settle({ confirm, cancel: !confirm })
    await asked
    expect([(openDialogs.toast as { title: string } | undefined)?.title, joined.mock.calls.length]).toEqual(outcome)
  },
)
