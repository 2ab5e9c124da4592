/*
 * Builds the collect and share buttons of a photo bar; `collected` decides between the filled star
 * with "取消收藏" and the outlined one.
 */
import IconShare from '~icons/tabler/share-3'
import IconStar from '~icons/tabler/star'
import IconStarred from '~icons/tabler/star-filled'
import type { BarAction } from '@/components/detail/PhotoBar.vue'

export const barActions = (collected: boolean, collect: () => unknown, share: () => unknown): BarAction[] => [
  { icon: collected ? IconStarred : IconStar, label: collected ? '取消收藏' : '收藏', run: collect },
  { icon: IconShare, label: '分享', run: share },
]
