/** Opens the page to which a notice leads, from a list of notices or a banner. */
import { QUIET } from '@/api/client'
import { getOrganizeList } from '@/api/organize'
import { messageRead } from '@/api/user'
import { switchToAgency, switchToPerson } from '@/composables/account/identity'
import { actingAgency } from '@/composables/account/self'
import { closeTopDialog, modal } from '@/platform/dialogs'
import {
  back,
  currentPage,
  isPageAddress,
  openPages,
  pageTraces,
  runHook,
  type PageInstance,
  type PagePath,
} from '@/platform/pages'
import { closeAllScreens } from '@/platform/present'
import type { PushPayload } from '@/platform/push'
import { readQuery, splitAddress } from '@/platform/query'
import { accepted } from './action'
import { latestTap } from './latestTap'

const PERSON = '0'

/** Switches to the identity that a notice's page needs (an agency or the private person), if the user agrees. Returns
 *  the page that is then on top, or undefined if the identity still doesn't match. */
async function actAs(identity: string, page: PageInstance): Promise<PageInstance | undefined> {
  if (identity === (actingAgency()?.mechanism_uuid ?? PERSON)) return page
  const stays = latestTap()
  const joined = identity === PERSON ? [] : (await getOrganizeList()).data
  if (!stays()) return undefined
  const membership = joined.find(({ mechanism }) => mechanism.uuid === identity)
  if (identity !== PERSON && !membership)
    return void modal({ title: '温馨提示', content: '这条通知属于你已离开的机构，无法查看', showCancel: false })
  const owner = membership ? `机构“${membership.mechanism.mechanism_name}”` : '你的个人身份'
  const above = pageTraces().length - 1
  const closing = above ? '切换后，之前打开的页面将关闭。' : ''
  // An open dialog would hide this question until it is answered.
  closeTopDialog()
  const { confirm } = await modal({ title: '温馨提示', content: `这条通知属于${owner}，是否切换后查看？${closing}` })
  if (!confirm) return undefined
  // The other pages belong to the old identity.
  if (above) await back(above)
  const [first] = openPages()
  return (await (membership ? switchToAgency(membership.uuid) : switchToPerson())) ? first : undefined
}

const LIVE_CHAT = '/pages/chat/chat'

/** `id`: the notice, which is marked as read. `title`: for a chat, the other person's name. */
export async function openNotice(address = '', { id, title }: PushPayload = {}): Promise<void> {
  if (id) messageRead({ message_id: id }, QUIET).catch(() => {})
  const page = currentPage()
  if (!page || !isPageAddress(address)) return
  const { path, rawQuery } = splitAddress(address)
  const { identity, ...query } = readQuery(rawQuery)
  await accepted(async () => {
    const from = identity ? await actAs(String(identity), page) : page
    if (!from) return
    closeAllScreens()
    const isOpen =
      `/${from.route}` === path && Object.entries(query).every(([name, value]) => String(from.query[name]) === value)
    if (isOpen) return void runHook(from, 'return')
    await from.push({ path: path as PagePath, query: path === LIVE_CHAT ? { ...query, to: { name: title } } : query })
  })
}
