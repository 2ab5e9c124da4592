/** An invitation to cooperate that came by a link. */
import { clientCooperateList, roomCooperateList } from '@/api/broker'
import { forgetIfExpired } from '@/composables/account/invitation'
import { isOwnId } from '@/composables/account/self'
import { useAct } from '@/composables/action'
import { cooperationStatus } from '@/model/customer'
import { modal, ShowToast } from '@/platform/dialogs'
import { onReturn, usePage, type Target } from '@/platform/pages'

const names = (list: (string | undefined)[]) => list.filter(Boolean).join('、')

/** Undefined when the invitation has ended or isn't for this user. */
async function termsOf(invite: string): Promise<{ content: string; isAccepted: boolean } | undefined> {
  const [listings, customers] = await Promise.all([
    roomCooperateList({ params: { invite } }),
    clientCooperateList({ params: { invite } }),
  ])
  const offer = [
    ...listings.data.map((one) => ({
      ...one,
      homes: [one.room?.name],
      people: one.client.map(({ client }) => client?.name),
      isAccepted: one.client.every((entry) => entry.status === cooperationStatus.accepted),
    })),
    ...customers.data.map((one) => ({
      ...one,
      homes: one.room.map(({ ershoufang }) => ershoufang?.name),
      people: [one.client?.name],
      isAccepted: one.status === cooperationStatus.accepted,
    })),
  ].find(({ uuid, status }) => uuid === invite && status <= cooperationStatus.accepted)
  if (!offer || isOwnId(offer.form.id)) return undefined
  const { form, homes, people, ZLYJ, isAccepted } = offer
  const content = `${form.nickname}邀请你合作。\n房源：${names(homes)}\n客户：${names(people)}\n对方自留业绩：${ZLYJ ?? 0}%`
  return { content, isAccepted }
}

/** Shows the invitation. Accepting it opens `list`. */
export function useOfferedCooperation(
  invite: string,
  accept: (arg: { invite: string }) => Promise<unknown>,
  list: Extract<Target, string>,
): void {
  const act = useAct()
  const { inUse, replace, showBusy } = usePage()
  let answered = !invite
  async function offer() {
    const terms = await termsOf(invite)
    if (!inUse()) return
    answered = true
    if (!terms) return ShowToast('邀请已过期')
    // The user has accepted before.
    if (terms.isAccepted) return void replace(list)
    const { confirm } = await modal({
      title: '合作邀请',
      content: terms.content,
      confirmText: '同意',
      cancelText: '暂不',
    })
    if (!confirm) return
    answered = false
    try {
      await accept({ invite }).finally(showBusy())
      answered = true
    } catch (failure) {
      await forgetIfExpired(failure)
      throw failure
    }
    void replace(list)
  }
  const offerOnce = () => answered || act(offer)
  void offerOnce()
  onReturn(offerOnce)
}
