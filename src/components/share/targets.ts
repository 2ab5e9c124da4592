/** The places to which things can be shared. */
import type { Component } from 'vue'
import IconMoments from '~icons/tabler/aperture'
import IconQQ from '~icons/tabler/brand-qq'
import IconWechat from '~icons/tabler/brand-wechat'
import IconLink from '~icons/tabler/link'
import IconCollect from '~icons/tabler/star'
import IconCollected from '~icons/tabler/star-filled'
import { clipboard } from '@/platform/clipboard'
import { isCancel } from '@/platform/failure'
import { currentPage } from '@/platform/pages'
import { saveToAlbum } from '@/platform/preview'
import { share, type ShareRequest } from '@/platform/sharing'
import { ShowToast } from '@/platform/dialogs'

export type Target = 'wechat' | 'moments' | 'qq'

const requests: Record<Target, Pick<ShareRequest, 'provider' | 'scene'>> = {
  wechat: { provider: 'wechat', scene: 'WXSceneSession' },
  moments: { provider: 'wechat', scene: 'WXSceneTimeline' },
  qq: { provider: 'qq' },
}

export const targetEntries: Record<Target | 'copy', { text: string; icon: Component }> = {
  wechat: { text: '微信', icon: IconWechat },
  moments: { text: '朋友圈', icon: IconMoments },
  qq: { text: 'QQ', icon: IconQQ },
  copy: { text: '复制链接', icon: IconLink },
}

export const collectEntry = (on: boolean) => ({
  text: on ? '已收藏' : '收藏',
  icon: on ? IconCollected : IconCollect,
  active: on,
})

export type ShareCard = Pick<ShareRequest, 'href' | 'title' | 'summary' | 'imageUrl'>

/** True if it was sent. `failed` isn't called when the user cancels. */
export async function shareTo(target: Target, card: ShareCard, failed?: () => void): Promise<boolean> {
  try {
    await share({ ...requests[target], type: card.href ? 'webPage' : 'text', ...card })
    return true
  } catch (failure) {
    console.debug('Nothing was shared.', (failure as Error).message)
    if (!isCancel(failure)) failed?.()
    return false
  }
}

export async function copyLink(link: string, copied = '复制成功'): Promise<void> {
  await clipboard.write(link, { notice: false }).then(
    () => ShowToast(copied),
    () => ShowToast('复制失败请重试'),
  )
}

export async function savePoster(path: string): Promise<void> {
  if (!path) return ShowToast('暂无海报')
  const { say, showBusy } = currentPage()!
  try {
    await saveToAlbum(path, 'image').finally(showBusy('正在保存'))
    say('保存成功', 'success')
  } catch (failure) {
    console.debug('No poster was saved.', (failure as Error).message)
  }
}
