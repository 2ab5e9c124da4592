/** Sharing to other apps, simulated by a sheet. */
import { PlatformError, cancelled } from './failure'
import { callService } from './local'
import { present, presetAnswer } from './present'

export interface ShareRequest {
  provider: 'wechat' | 'qq' | 'weibo'
  /** WeChat: a chat, or the moments. */
  scene?: 'WXSceneSession' | 'WXSceneTimeline'
  type: 'webPage' | 'text'
  href?: string
  title?: string
  summary?: string
  imageUrl?: string
}

export type ShareAnswer = 'success' | 'fail' | 'cancel'

export async function share(request: ShareRequest): Promise<void> {
  const answer =
    (presetAnswer('share') as ShareAnswer | undefined) ??
    (await present<ShareAnswer>(() => import('./ShareSheet.vue'), { request }))
  if (answer === 'cancel') throw cancelled('share')
  if (answer === 'fail') throw new PlatformError('share:fail', -2, '分享失败')
  await callService('share', request)
}
