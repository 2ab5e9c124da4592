/** What a reader does with a news item or its author from the share sheet. */
import { infoUninterested } from '@/api/lookup'
import { actionHots, actionNews, userBlock } from '@/api/news'
import { checkBlack } from '@/api/user'
import { confirmBlockAuthor } from '@/composables/feed/blockAuthor'
import { chatUniImMessageToUser } from '@/composables/chat/chat'
import type { Id } from '@/model/answer'
import { behaviour, heat, type NewsItem } from '@/model/news'
import { loading } from '@/platform/dialogs'
import { storedSession } from '@/store/session'
import { failureText } from '@/utils/answers'
import { ShowToast } from '@/utils/common'

/** Runs calls under a busy indicator and says how it went. */
async function during(calls: () => Promise<unknown>, done: string): Promise<void> {
  loading.show({ title: '加载中', mask: true })
  try {
    await calls()
    ShowToast(done)
  } catch (failure) {
    const text = failureText(failure)
    if (text) ShowToast(text)
  } finally {
    loading.hide()
  }
}

export async function openChat(writer: NewsItem['writer'] | undefined, uid: Id, news_id: Id): Promise<void> {
  try {
    await actionHots({ uid, news_id, action: heat.chat })
  } catch (failure) {
    return ShowToast(failureText(failure))
  }
  if (!writer) return
  const blocked = await checkBlack({ target_uid: writer.id }).catch(() => undefined)
  if (!blocked) return
  if (writer.u_number && !blocked.data) void chatUniImMessageToUser(writer.u_number)
  else ShowToast('对方用户信息尚未完善，请等他重新登录!')
}

export const shieldItem = (uuid: string, news_id: Id | undefined) =>
  during(async () => {
    await infoUninterested({ news_type: 1, news_id: uuid })
    const uid = storedSession()?.userinfo.id
    if (uid && news_id) await actionNews({ uid, news_id, action: behaviour.dislike })
  }, '屏蔽成功')

export async function blockAuthor(uuid: string | undefined): Promise<void> {
  if (!(await confirmBlockAuthor()) || !uuid) return
  await during(() => userBlock({ new: uuid }), '可在“我的-设置-隐私设置”中解除')
}
