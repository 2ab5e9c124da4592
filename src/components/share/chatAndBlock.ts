/** Opens chats with people, blocks people, and hides news items that the user doesn't want. */
import { infoUninterested } from '@/api/lookup'
import { actionNews } from '@/api/news'
import { checkBlack } from '@/api/user'
import { accepted } from '@/composables/action'
import { block, blockWriterOf, confirmBlockAuthor } from '@/composables/feed/blockAuthor'
import { reportHeat } from '@/composables/feed/tracking'
import { chatUniImMessageToUser } from '@/composables/chat/chat'
import { latestTap } from '@/composables/latestTap'
import type { Id } from '@/model/answer'
import { closeKind } from '@/model/feed'
import type { NewsItem } from '@/model/news'
import { behaviour, heat } from '@/model/tracking'
import type { Person } from '@/model/user'
import { currentPage } from '@/platform/pages'
import { storedSession } from '@/store/session'
import { failureText } from '@/utils/answers'
import { isEmpty } from '@/utils/isEmpty'
import { ShowToast } from '@/platform/dialogs'
import { Viflogin } from '@/store/login'

async function during(calls: () => Promise<unknown>, done: string): Promise<boolean> {
  const { say, showBusy } = currentPage()!
  try {
    await calls().finally(showBusy('加载中'))
    say(done)
    return true
  } catch (failure) {
    const text = failureText(failure)
    if (text) ShowToast(text)
    return false
  }
}

export async function openChat(writer: NewsItem['writer'] | undefined, uid: Id, news_id: Id): Promise<void> {
  reportHeat(news_id, uid, heat.chat)
  if (writer) await accepted(() => chatUnlessBlocked(writer).finally(currentPage()!.showBusy('加载中')))
}

/** Opens a chat. Without `u_number` a toast says that the other person's account is incomplete. */
export const chatWith = (u_number?: string, name?: string) =>
  u_number ? void chatUniImMessageToUser(u_number, name) : ShowToast('对方用户信息尚未完善，请等他重新登录!')

type Met = Pick<Person, 'id' | 'u_number' | 'nickname'>
/** Opens a chat. If one of the two people has blocked the other, the toast for an incomplete account shows instead, so
 *  that the user doesn't learn of the block. */
export async function chatUnlessBlocked({ id, u_number, nickname }: Met): Promise<boolean> {
  const stays = latestTap()
  const { data } = await checkBlack({ target_uid: id })
  // Some answers hold an empty list in place of `false`.
  const isBlocked = Boolean(data) && !isEmpty(data)
  if (stays()) chatWith(isBlocked ? undefined : u_number, nickname)
  return !isBlocked
}

export const shieldItem = (uuid: string, news_id: Id | undefined) =>
  during(async () => {
    await infoUninterested({ news_type: closeKind.news, news_id: uuid })
    const uid = storedSession()?.userinfo.id
    if (uid && news_id) await actionNews({ uid, news_id, action: behaviour.dislike })
  }, '屏蔽成功')

const BLOCKED = '可在“我的-设置-隐私设置”中解除'

export async function blockAuthor(uuid: string | undefined): Promise<void> {
  if ((await confirmBlockAuthor()) && uuid) await during(() => blockWriterOf(uuid), BLOCKED)
}

export async function blockUser(block_uid: Id): Promise<boolean> {
  if (!Viflogin() || !(await confirmBlockAuthor())) return false
  return during(() => block(block_uid), BLOCKED)
}
