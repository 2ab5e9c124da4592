/** The content of the card for the link that an author can add to an item, and what a tap on the card opens. */
import type { OuterChain } from '@/model/news'
import { modal } from '@/platform/dialogs'
import { openApp, openExternal } from '@/platform/links'
import { currentPage, push, type PagePath, type Query } from '@/platform/pages'
import { shopLink, shopName, type Shop } from './shopLink'

export interface Linked {
  picture?: string
  title: string
  note?: string
  price?: string
  open(): void
}

const page = (path: PagePath, query: Query) => () => void push({ path, query })

async function openShop(shop: Shop, url?: string) {
  const link = shopLink(shop, url)
  if (!link) return
  const { inUse, showBusy } = currentPage()!
  try {
    // It takes a moment to find out that no installed app opens the link.
    await openApp(link.app).finally(showBusy())
  } catch {
    if (!inUse()) return
    const { confirm } = await modal({ content: '本机未检测到对应客户端，是否打开浏览器访问页面？' })
    if (confirm && link.web) void openExternal(link.web)
  }
}

export function outerLinkCard(chain?: OuterChain): Linked | undefined {
  const { type, roomInfo, circleInfo, videoInfo, url } = chain ?? {}
  if (type === 'room' && roomInfo) {
    const { uuid, cover, name = '', JYLX, LRLX = '住宅', SJ, ZJ } = roomInfo
    const [amount, unit] = JYLX === '出租' ? [ZJ, '元/月'] : [SJ, '万元']
    return {
      picture: cover,
      title: name,
      price: Number(amount) ? `${amount}${unit}` : '',
      open: page('/pages/houseDetail/roomDetail/index', { id: uuid, JYLX, LRLX }),
    }
  }
  if (type === 'circle' && circleInfo) {
    const { id, avatar, title, number_people } = circleInfo
    return { picture: avatar, title, note: `成员${number_people ?? 0}人`, open: page('/pages/circle/punch', { id }) }
  }
  if (type === 'video' && videoInfo) {
    const { uuid, cover, title } = videoInfo
    return { picture: cover?.[0], title, open: page('/pages/video/listLook/index/index', { id: uuid }) }
  }
  if (type === 'taobao' || type === 'jd') return { title: shopName(type), open: () => void openShop(type, url) }
  return undefined
}
