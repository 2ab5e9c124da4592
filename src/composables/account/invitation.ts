/** Writes, reads and accepts invitations to an agency. */
import type { InvitationRecord } from '@/model/agency'
import { clipboard } from '@/platform/clipboard'
import { modal, ShowToast } from '@/platform/dialogs'
import { PlatformError } from '@/platform/failure'
import { fetchCode } from '@/platform/late'
import { currentPage, type PageInstance } from '@/platform/pages'
import { storedSession } from '@/store/session'
import { failureText, statusOf } from '@/utils/answers'
import { checkVerified } from './account'
import { isVerified } from './self'

const MARK = '&qv'

export async function writeInvitation({ params }: InvitationRecord, code: string): Promise<string> {
  const { aes_encrypt } = await fetchCode(() => import('@/utils/aes_endecrypt'))
  const payload = aes_encrypt({ t: 'organ_add', p: code })
  return `#${params.nickname}邀请你成为${params.organization_name}的${params.name}${MARK}${payload}${MARK}复制全部内容打开QuorviAPP`
}

async function readInvitation(text: string): Promise<{ t?: string; p?: string } | undefined> {
  const [start, end] = [text.indexOf(MARK), text.lastIndexOf(MARK)]
  const payload = start >= 0 && end > start ? text.slice(start + MARK.length, end) : ''
  if (!payload) return undefined
  try {
    // Fetched only if there is an invitation, not at every start.
    const { aes_decrypt } = await import('@/utils/aes_endecrypt')
    const content: unknown = JSON.parse(aes_decrypt(payload))
    return content && typeof content === 'object' ? content : undefined
  } catch {
    return undefined
  }
}

/** The invitations that each user has accepted. If the server's answer is lost, the app doesn't ask again at the next
 *  try. For an invitation on the clipboard, the next try comes when the user returns to the app. */
const agreed = new Set<string>()

/** Asks the user to accept the invitation `code`, and then adds the user to the agency. After a success, calls `joined`
 *  with the page that was open before the request to join. The page's `push` opens nothing if the user has left it
 *  meanwhile. */
export async function joinMechanismByInviteId(code: string, joined: (page: PageInstance) => unknown): Promise<void> {
  const { mechanismInviteInfo, mechanisminvite } = await import('@/api/mechanism')
  const { message, data } = await mechanismInviteInfo({ invite: code })
  if (message !== 'success') return
  const { params } = JSON.parse(data.invite) as InvitationRecord
  const session = storedSession()
  if (!session || session.userinfo.id === params.id) return
  const acceptance = `${session.userinfo.id} ${code}`
  const content = `${params.nickname}邀请你成为${params.organization_name}的${params.name},是否同意`
  // Users who haven't passed the real-name check are asked each time. Otherwise the page for the check would open by
  // itself whenever they return to the app.
  if (!(agreed.has(acceptance) && isVerified()) && !(await modal({ title: '提示', content })).confirm) return
  agreed.add(acceptance)
  const page = currentPage()!
  if (!(await checkVerified().finally(page.showBusy()))) {
    ShowToast('实名认证后才可加入机构')
    await page.push('/pages/mi/authentication/list')
    return
  }
  try {
    await mechanisminvite({ uuid: code }).finally(page.showBusy())
    page.say('加入成功')
    joined(page)
  } catch (failure) {
    const { message: reason } = (failure ?? {}) as { message?: string }
    if (reason) ShowToast(reason)
    // Without an answer from the server the invitation stays on the clipboard, to be tried again.
    if (failure instanceof PlatformError) return
  }
  await clipboard.write('', { notice: false })
}

let offering = false

export async function copyInfoDispose(): Promise<void> {
  if (offering) return
  offering = true
  try {
    const invitation = await readInvitation(await clipboard.read())
    if (invitation?.t === 'organ_add' && invitation.p)
      await joinMechanismByInviteId(
        invitation.p,
        ({ push }) => void setTimeout(push, 1000, '/pages/mi/certification/index?tab=1'),
      )
  } catch (error) {
    console.debug('No invitation was read.', (error as Error | undefined)?.message)
    // Empties the clipboard if the server refuses the invitation: otherwise the app would try it again and again.
    if (statusOf(error) === 422) await clipboard.write('', { notice: false })
  } finally {
    offering = false
  }
}

/** Empties the clipboard if an invitation to cooperate has expired, since its useless text may still be there.
 *  `mateCustomers.vue` creates this text. */
export const forgetIfExpired = (failure: unknown) =>
  failureText(failure) === '邀请已过期' ? clipboard.write('', { notice: false }) : undefined
