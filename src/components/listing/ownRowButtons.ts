/** The buttons under the rows of "我的房源". */
import IconDown from '~icons/tabler/arrow-bar-down'
import IconUp from '~icons/tabler/arrow-bar-to-up'
import IconCopy from '~icons/tabler/copy'
import IconEdit from '~icons/tabler/edit'
import IconQuestion from '~icons/tabler/help-circle'
import IconChat from '~icons/tabler/message-circle'
import IconPhone from '~icons/tabler/phone'
import IconMatch from '~icons/tabler/user-search'
import type { WorkAction } from '@/components/list/workAction'
import { openDetailEntry, openEntryForm, openFollowUps, openMatching, detailMode } from '@/composables/listing/links'
import { call, deal, deleteRow, offShelf, putOnShelf, toChat, type OwnRow } from '@/composables/listing/ownRow'
import { inviteType } from '@/model/chatCards'
import { listingStatus, type Listing } from '@/model/room'
import { push } from '@/platform/pages'

interface Button extends Omit<WorkAction, 'label' | 'run'> {
  shown?(status: number): boolean
  act(own: OwnRow): unknown
}

const { onShelf, sold, deleted } = listingStatus
const only = (wanted: number) => (status: number) => status === wanted
const unless =
  (...codes: number[]) =>
  (status: number) =>
    !codes.includes(status)
const onListing =
  (act: (listing: Listing) => unknown) =>
  ({ row }: OwnRow) =>
    row.hand_house && act(row.hand_house)

const buttons = {
  私信聊: { icon: IconChat, act: toChat },
  打电话: { icon: IconPhone, act: call },
  配客户: { icon: IconMatch, shown: unless(sold), act: onListing((one) => openMatching(one, inviteType.ownListing)) },
  再来一套: { icon: IconCopy, shown: only(sold), act: onListing(openEntryForm) },
  上架: { icon: IconUp, shown: unless(onShelf, sold), act: putOnShelf },
  下架: { icon: IconDown, shown: only(onShelf), act: offShelf },
  编辑: { icon: IconEdit, act: onListing((one) => openDetailEntry(one, detailMode.change)) },
  写跟进: { shown: unless(sold, deleted), act: onListing(openFollowUps) },
  成交: { shown: unless(sold), act: deal },
  删除: { danger: true, shown: unless(sold), act: deleteRow },
  评论管理: {
    shown: unless(sold),
    act: ({ row }) => push({ path: '/pages/house/propertyButler/commentManage/commentManage', query: { id: row.id } }),
  },
  楼盘问答: {
    icon: IconQuestion,
    act: ({ row }) => push({ path: '/pages/house/listing/room/askAnswer/askAnswer', query: { id: row.project?.id } }),
  },
} satisfies Record<string, Button>

/** The properties of `WorkActions` for one row. */
export function ownRowButtons(own: OwnRow) {
  const { status, project } = own.row
  const line = (...labels: (keyof typeof buttons)[]): WorkAction[] =>
    labels.flatMap((label) => {
      const { shown, act, ...look }: Button = buttons[label]
      return shown?.(status) === false ? [] : [{ ...look, label, run: () => act(own) }]
    })

  if (!own.isMember)
    return { actions: line('编辑', '上架', '下架'), more: line('评论管理', '成交', '删除'), staysOpen: true }
  if (project) return { actions: line('私信聊', '打电话', '上架', '下架', '楼盘问答') }
  const editing = unless(sold, deleted)(status) ? line('编辑') : []
  return {
    actions: line('私信聊', '打电话', '配客户', '再来一套'),
    more: [...editing, ...line('写跟进', '评论管理', '上架', '下架', '成交', '删除')],
  }
}
