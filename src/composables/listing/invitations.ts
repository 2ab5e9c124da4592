/** Brings a listing and a customer together. If they have different agents, one agent invites the other by a chat
 *  card. */
import { clientConfirmCooperate, clientInviteCooperate, inviteConfirm, roomInviteCooperate } from '@/api/broker'
import { useAct } from '@/composables/action'
import { sendFromOutside } from '@/composables/chat/contact'
import type { Id } from '@/model/answer'
import { messageKind } from '@/model/chat'
import { inviterBringsListing, inviteCard, startsFromListing, startsFromOwn, type InviteType } from '@/model/chatCards'
import type { Customer } from '@/model/customer'
import { familyOf } from '@/model/listingWork'
import type { Listing, SalesRow } from '@/model/room'
import { modal, ShowToast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { useStore } from '@/store'

export interface Match {
  listing: Listing
  row: SalesRow
  customer: Customer
}

export const matchedKind = (type: InviteType) => (startsFromListing(type) ? '客源' : '房源')

export function useInvitations(type: InviteType) {
  const me = useStore().user.userinfo!
  const act = useAct()
  const { back, replace } = usePage()
  /** The ids of the invitations created so far, by share of the commission, listings and customers. A retry finds its
   *  invitation here, and doesn't create a second one. */
  const made = new Map<string, string>()

  async function request(matches: Match[], terms: { ZLYJ: string; type?: 0 | 1 }) {
    const [{ listing, row, customer }] = matches as [Match]
    if (startsFromListing(type)) {
      const client = matches.map((one) => one.customer.id)
      return roomInviteCooperate({ ...terms, model: familyOf(listing), room: row.id, client })
    }
    const room = matches.map((one) => ({ room_id: one.row.id, model: familyOf(one.listing) }))
    return clientInviteCooperate({ ...terms, room, client: customer.id })
  }

  async function invitationFor(matches: Match[], terms: Parameters<typeof request>[1]) {
    const name = [terms.ZLYJ, ...matches.map(({ row, customer }) => `${row.id}-${customer.id}`).toSorted()].join()
    if (!made.has(name)) made.set(name, (await request(matches, terms)).data.invite)
    return made.get(name)!
  }

  function sendCard(invite: string, ZLYJ: string, match: Match) {
    const lister = (startsFromListing(type) ? match.listing : match.row).user
    const adviser = match.customer.user
    const keepers = { listing: lister?.nickname, customer: adviser?.nickname }
    const card = inviteCard({ ...match, invite, type, from: me, ZLYJ, keepers })
    const partner = (inviterBringsListing(type) ? adviser : lister)?.u_number
    if (partner) void sendFromOutside(partner, messageKind.invite, JSON.stringify(card))
  }

  /** Asks for the share of the commission that the user keeps, then invites the other agents. */
  async function inviteAgents(matches: Match[]) {
    const { content: ZLYJ = '', ...answer } = await modal({
      title: `匹配${matchedKind(type)}`,
      editable: true,
      placeholder: '请输入自留的业绩比例',
      digits: 2,
      suffix: '%',
      confirmText: '确认',
      dismissible: true,
      check: (text) => (text ? undefined : '自留业绩不能为空'),
    })
    if (answer.cancel) ShowToast('已取消')
    if (!answer.confirm) return
    const send = async () => {
      const invite = await invitationFor(matches, { ZLYJ, type: startsFromOwn(type) ? 0 : 1 })
      for (const match of matches) sendCard(invite, ZLYJ, match)
    }
    if (await act(send, { busy: '发送中', done: '已发送邀请' })) await back()
  }

  /** Links a listing and a customer that are both the agent's own, then opens the page for planning a viewing. */
  async function linkOwn(match: Match) {
    if (!(await modal({ title: '提示', content: `确认关联我的${matchedKind(type)}?` })).confirm) return
    const id: Id = match.customer.id
    const link = async () => {
      const invite = await invitationFor([match], { ZLYJ: '100' })
      await (startsFromListing(type)
        ? inviteConfirm({ invite, client_id: id })
        : clientConfirmCooperate({ uuid: invite }))
    }
    if (await act(link, { busy: '关联中' }))
      await replace({ path: '/pages/mi/Customer/makeLook', query: { id, roomId: match.listing.uuid } })
  }

  return { inviteAgents, linkOwn }
}
