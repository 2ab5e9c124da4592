/** The sections of a listing's page and their order. */
import type { AnchorTab } from '@/components/detail/AnchorTabs.vue'
import { isPublishedByOwner } from '@/model/houseFacts'
import type { PropertyBar, RoomKind } from '@/model/property'
import type { Listing, Trade } from '@/model/room'

export type SectionId = 'detail' | 'desc' | 'periphery' | 'look' | 'housing' | 'comment' | 'store' | 'recommend'
/** The sections in their order, with the names of their tabs. A section without a name has no tab. */
type Layout = Partial<Record<SectionId, string>>

const [periphery, look, recommend] = ['周边配套', '看房动态', '推荐房源']
const business = (housing: string): Record<Trade, Layout> => {
  const sale = { desc: '房源简介', periphery, look, housing, store: '', recommend }
  return { 出售: sale, 出租: { detail: '租金详情', ...sale } }
}
const layouts: Record<RoomKind, Record<Trade, Layout>> = {
  住宅: {
    出售: { periphery, desc: '房源情况', look, housing: '小区详情', comment: '小区点评', store: '门店详情', recommend },
    出租: { detail: '租住详情', desc: '房源简介', look, housing: '小区详情', periphery, store: '', recommend },
  },
  商铺: business('小区详情'),
  写字楼: business('楼盘详情'),
}

export const isHomeForSale = ({ LRLX, JYLX }: Listing) => LRLX === '住宅' && JYLX === '出售'

export function layoutOf(listing: Listing): { sections: SectionId[]; tabs: AnchorTab[] } {
  const layout = layouts[listing.LRLX]?.[listing.JYLX === '出售' ? '出售' : '出租'] ?? {}
  const named = isHomeForSale(listing) && isPublishedByOwner(listing) ? { ...layout, desc: '', store: '' } : layout
  return {
    sections: Object.keys(layout) as SectionId[],
    tabs: Object.entries(named).flatMap(([id, name]) => (name ? { id, name } : [])),
  }
}

export function footerType({ LRLX, JYLX }: Listing): PropertyBar['type'] {
  if (LRLX === '商铺' || LRLX === '写字楼') return 'shangban'
  return LRLX === '住宅' && JYLX !== '出售' ? 'zulin' : 'ershoufang'
}
