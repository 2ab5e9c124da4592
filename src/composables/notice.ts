/** Opening what a notice leads to, from any list and from a banner. */
import { QUIET } from '@/api/client'
import { getOrganizeList } from '@/api/organize'
import { messageRead } from '@/api/user'
import { switchToAgency, switchToPerson } from '@/composables/account/identity'
import { actingAgency } from '@/composables/account/self'
import { modal } from '@/platform/dialogs'
import { currentPage, isPageAddress, type PageMoves, type PagePath } from '@/platform/pages'
import { clearAbove } from '@/platform/present'
import { readQuery, splitAddress } from '@/platform/query'
import { accepted } from './action'

const PERSON = '0'

/** Some pages show what only one identity of the user has: then he is asked to switch. */
async function actAs(identity: string, { inUse }: PageMoves): Promise<unknown> {
  if (identity === (actingAgency()?.mechanism_uuid ?? PERSON)) return true
  const joined = identity === PERSON ? [] : (await getOrganizeList()).data
  if (!inUse()) return false
  const membership = joined.find(({ mechanism }) => mechanism.uuid === identity)
  if (identity !== PERSON && !membership)
    return void modal({ title: '温馨提示', content: '这条通知属于你已离开的机构，无法查看', showCancel: false })
  const owner = membership ? `机构“${membership.mechanism.mechanism_name}”` : '你的个人身份'
  const { confirm } = await modal({ title: '温馨提示', content: `这条通知属于${owner}，是否切换后查看？` })
  return confirm && (membership ? switchToAgency(membership.uuid) : switchToPerson())
}

/** From a banner it comes with its `id`, and is read by that. */
export async function openNotice(address = '', id?: number): Promise<void> {
  if (id) messageRead({ message_id: id }, QUIET).catch(() => {})
  const page = currentPage()
  if (!page || !isPageAddress(address)) return
  const { path, rawQuery } = splitAddress(address)
  const { identity, ...query } = readQuery(rawQuery)
  await accepted(async () => {
    if (identity && !(await actAs(String(identity), page))) return
    clearAbove()
    await page.push({ path: path as PagePath, query })
  })
}
