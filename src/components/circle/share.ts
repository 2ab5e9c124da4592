/** The preview cards of shared circles and circle posts. */
import { circleAddress, circlePostAddress, coverThumbnail } from '@/components/share/links'
import { shareTo, type ShareCard } from '@/components/share/targets'
import type { Circle, CircleArticle } from '@/model/circle'
import { isOpen } from '@/model/circleSettings'
import { teaser } from '@/model/outsiders'
import { storedSession } from '@/store/session'

export const SHARING_OFF = '圈主当前设置无法分享内容'
export const LINK_COPIED = '复制成功,快去分享吧'

export const circleShareCard = ({ id, title, introduction, avatar }: Circle): ShareCard => ({
  href: circleAddress(id),
  title: `${storedSession()?.userinfo.nickname ?? ''}邀你加入圈子：${title}`,
  summary: introduction,
  imageUrl: coverThumbnail(avatar),
})

/** Outsiders see the writer's public name, not the name that the writer uses in the circle. */
const knownOutside = ({ circles_user_model: writer }: CircleArticle) =>
  writer?.user_model?.nickname ?? writer?.name ?? ''

export const postShareCard = (post: CircleArticle, circle?: Circle): ShareCard => ({
  href: circlePostAddress(post.id),
  title: `${knownOutside(post)}发布了一个圈文！`,
  summary:
    circle && isOpen(circle.pay_number, circle.config_model) ? post.introduction : teaser(post.introduction ?? ''),
  imageUrl: coverThumbnail(circle?.avatar),
})

/** `key` is that of an entry in the share sheet. */
export const shareToMessenger = (key: string, card: ShareCard) => shareTo(key === 'PYQ' ? 'moments' : 'wechat', card)
