/** An invitation to work together that came by a link: its terms are shown first, and only a yes accepts it. */
import { clientCooperateList, roomCooperateList } from '@/api/broker'
import { forgetIfExpired } from '@/composables/account/invitation'
import { isOwnId } from '@/composables/account/self'
import { modal, ShowToast } from '@/platform/dialogs'
import { currentPage } from '@/platform/pages'

const names = (list: (string | undefined)[]) => list.filter(Boolean).join('、')

/** Who invites, for what and on which terms; nothing when it has ended or isn't for this user. */
async function termsOf(invite: string): Promise<string | undefined> {
  const [listings, customers] = await Promise.all([
    roomCooperateList({ params: { invite } }),
    clientCooperateList({ params: { invite } }),
  ])
  const offer = [
    ...listings.data.map((one) => ({
      ...one,
      homes: [one.room.name],
      people: one.client.map(({ client }) => client.name),
    })),
    ...customers.data.map((one) => ({
      ...one,
      homes: one.room.map(({ ershoufang }) => ershoufang.name),
      people: [one.client.name],
    })),
  ].find(({ uuid, status }) => uuid === invite && status === 0)
  if (!offer || isOwnId(offer.form.id)) return undefined
  const { form, homes, people, ZLYJ } = offer
  return `${form.nickname}邀请你合作。\n房源：${names(homes)}\n客户：${names(people)}\n对方自留业绩：${ZLYJ ?? 0}%`
}

/** True once the user has accepted it. */
export async function answerCooperation(
  invite: string,
  accept: (arg: { invite: string }) => Promise<unknown>,
): Promise<boolean> {
  const page = currentPage()!
  try {
    const content = await termsOf(invite)
    if (!page.inUse()) return false
    if (!content) {
      ShowToast('邀请已过期')
      return false
    }
    const { confirm } = await modal({ title: '合作邀请', content, confirmText: '同意', cancelText: '暂不' })
    if (confirm) await accept({ invite })
    return confirm
  } catch (failure) {
    await forgetIfExpired(failure)
    return false
  }
}
