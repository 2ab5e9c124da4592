/** What the share sheets offer for a circle post from the back end's older operations. For a post from the current
 *  operations see `components/circle/postActions.ts`. */
import type { Component } from 'vue'
import IconTop from '~icons/tabler/arrow-bar-to-up'
import IconEssence from '~icons/tabler/award'
import IconColumn from '~icons/tabler/folder-plus'
import IconHide from '~icons/tabler/eye-off'
import IconEdit from '~icons/tabler/pencil'
import IconCollect from '~icons/tabler/star'
import IconDelete from '~icons/tabler/trash'
import IconReport from '~icons/tabler/alert-triangle'
import IconBlock from '~icons/tabler/user-off'
import { circleBlackCreate } from '@/api/circle'
import { circleDelete, operateCancel, operateLike, updataOperateCollect } from '@/api/user'
import { actionsOf } from '@/composables/action'
import type { Id } from '@/model/answer'
import type { CircleRelease } from '@/model/legacyCircle'
import { teaser } from '@/model/outsiders'
import { modal } from '@/platform/dialogs'
import { currentPage, push, type PagePath, type Query } from '@/platform/pages'
import { isOn } from '@/utils/flags'
import { sameId } from '@/utils/sameId'
import type { SheetRow } from './ActionSheetGrid.vue'
import { defaultShareIcon, circlePostAddress } from './links'
import { copyLink, shareTo, targetEntries } from './targets'

const actOn = async ({ id }: { id: Id }, send: () => Promise<unknown>, done: string, failed?: string) =>
  (await actionsOf(currentPage())(send, { of: id, busy: '', done, failed })) === true

export const collectPost = (post: CircleRelease, done = '已收藏') =>
  actOn(post, () => updataOperateCollect({ release: post.id, action: 'collect' }), done)

export const hideAuthor = (post: CircleRelease, done = '已屏蔽') =>
  actOn(post, () => updataOperateCollect({ release: post.id, action: 'shield_user', shield_user: 'shield' }), done)

const setTop = (post: CircleRelease) =>
  actOn(post, () => operateLike({ release: post.id, action: 'set_top' }), '置顶成功', '置顶失败')

const deletePost = (post: CircleRelease) =>
  actOn(post, () => circleDelete({ id: post.id }), '删除成功', '删除失败，请稍后再试！')

async function toggleEssence(post: CircleRelease): Promise<void> {
  const on = !post.statu
  const send = () => operateCancel({ release: post.id, action: on ? 'set_essence' : 'remove_essence' })
  if (await actOn(post, send, on ? '设置成功' : '取消成功', '设置失败，稍后再试')) post.statu = on ? 1 : 0
}

async function blockMember(post: CircleRelease): Promise<boolean> {
  const { circle, writer } = post
  const { confirm } = await modal({ title: '拉黑后该用户所发布内容仅个人可见,不会骚扰其圈子其他成员' })
  if (!confirm) return false
  return actOn(
    post,
    () => circleBlackCreate({ circles_id: circle.id!, uid: writer!.id }),
    '拉黑成功',
    '拉黑失败，请稍后再试！',
  )
}

export function postCard({ id, content, circle, writer }: CircleRelease) {
  const owner = sameId((circle.lineup?.creater ?? circle.owner)?.id, writer?.id) ? '圈主' : ''
  return {
    href: circlePostAddress(id),
    title: isOn(circle.is_open) ? content : teaser(content),
    summary: `来自${circle.name}${owner}${writer?.account_name ?? writer?.nickname ?? ''}的分享`,
    imageUrl: defaultShareIcon(),
  }
}

/** What the sheet does after an action. */
type Outcome = 'stay' | 'close' | 'gone'
type Action = (post: CircleRelease, query: Query) => Outcome | Promise<Outcome>

const then =
  (outcome: Outcome, action: (post: CircleRelease) => Promise<boolean>): Action =>
  async (post) =>
    (await action(post)) ? outcome : 'stay'

const open =
  (
    path: PagePath,
    query: (post: CircleRelease, own: Query) => Query = () => ({}),
    outcome: Outcome = 'close',
  ): Action =>
  (post, own) => {
    void push({ path, query: query(post, own) })
    return outcome
  }

const stay =
  (action: (post: CircleRelease) => unknown): Action =>
  (post) => {
    void action(post)
    return 'stay'
  }

export const postActions = {
  postWechat: stay((post) => shareTo('wechat', postCard(post))),
  postMoments: stay((post) => shareTo('moments', postCard(post))),
  postCopy: stay(({ id }) => copyLink(circlePostAddress(id), '复制成功,快去分享吧')),
  top: then('close', setTop),
  essence: stay(toggleEssence),
  column: open('/pages/circle/selection', ({ id }, own) => ({ id: own.id, circleId: id })),
  postCollect: then('close', collectPost),
  postReport: open('/pages/mi/homePage/userFeedback', undefined, 'stay'),
  blockMember: then('gone', blockMember),
  postHide: then('close', hideAuthor),
  edit: open('/pages/circle/edit/editCon', ({ id }, { id: circle, createId }) => {
    return { id: circle, createId, releaseDex: id }
  }),
  delete: then('gone', deletePost),
} satisfies Record<string, Action>

export type PostCode = keyof typeof postActions

const shareEntries = [
  { code: 'postWechat' as const, ...targetEntries.wechat },
  { code: 'postMoments' as const, ...targetEntries.moments },
  { code: 'postCopy' as const, ...targetEntries.copy },
]

export function postRows(post: Partial<CircleRelease>, me: Id | undefined, shared: boolean): SheetRow<PostCode>[] {
  const rows: SheetRow<PostCode>[] = shared ? [{ heading: '分享至', entries: shareEntries }] : []
  if (!post.id) return rows
  const owner = sameId(post.circle?.owner?.id, me)
  const author = sameId(post.writer?.id, me)
  const entries: [shown: boolean, code: PostCode, text: string, icon: Component][] = [
    [owner, 'top', '置顶', IconTop],
    [owner, 'essence', post.statu ? '取消精华' : '设为精华', IconEssence],
    [owner, 'column', '收进专栏', IconColumn],
    [!author, 'postCollect', '收藏', IconCollect],
    [!author, 'postReport', '举报', IconReport],
    [owner && !author, 'blockMember', '拉黑用户', IconBlock],
    [!author, 'postHide', '不看他', IconHide],
    [author, 'edit', '修改', IconEdit],
    [author, 'delete', '删除', IconDelete],
  ]
  const seen = entries.filter(([shown]) => shown).map(([, code, text, icon]) => ({ code, text, icon }))
  return [...rows, { entries: seen }]
}
