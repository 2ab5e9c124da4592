/** The tools of the user's menus. */
import type { Component } from 'vue'
import IconAdvert from '~icons/tabler/ad-2'
import IconAgencies from '~icons/tabler/building-cog'
import IconAgency from '~icons/tabler/building-estate'
import IconAllRooms from '~icons/tabler/buildings'
import IconApplets from '~icons/tabler/apps'
import IconApproval from '~icons/tabler/clipboard-check'
import IconCalculator from '~icons/tabler/calculator'
import IconCart from '~icons/tabler/shopping-cart'
import IconCircles from '~icons/tabler/circles'
import IconCollection from '~icons/tabler/bookmarks'
import IconContract from '~icons/tabler/contract'
import IconCreate from '~icons/tabler/pencil-star'
import IconCustomers from '~icons/tabler/users-group'
import IconData from '~icons/tabler/chart-histogram'
import IconDictionary from '~icons/tabler/book-2'
import IconDownload from '~icons/tabler/download'
import IconFinance from '~icons/tabler/report-money'
import IconFresh from '~icons/tabler/clock-bolt'
import IconHistory from '~icons/tabler/history'
import IconHomes from '~icons/tabler/building-community'
import IconIndex from '~icons/tabler/chart-line'
import IconMap from '~icons/tabler/map-search'
import IconMyCustomers from '~icons/tabler/user'
import IconMyRooms from '~icons/tabler/home'
import IconNewCustomer from '~icons/tabler/user-plus'
import IconPool from '~icons/tabler/stack-2'
import IconPromote from '~icons/tabler/speakerphone'
import IconResults from '~icons/tabler/trophy'
import IconService from '~icons/tabler/headset'
import IconShare from '~icons/tabler/share'
import IconSharedCustomers from '~icons/tabler/heart-handshake'
import IconSharedRooms from '~icons/tabler/home-share'
import IconShop from '~icons/tabler/shopping-bag'
import IconStaff from '~icons/tabler/users'
import IconStarred from '~icons/tabler/home-heart'
import IconValuation from '~icons/tabler/home-dollar'
import IconWallet from '~icons/tabler/wallet'
import { push, type PagePath, type Target } from '@/platform/pages'
import { settings } from '@/settings'
import { useStore } from '@/store'
import { openWallet, openWebPage, shareApp } from './menuActions'

export interface Tool {
  title: string
  /** What screen readers say after the title. */
  hint?: string
  icon: Component
  dot?: boolean
  open(): unknown
}

interface Entry extends Omit<Tool, 'title' | 'open'> {
  /** A path or an action. A tool without either opens an empty page. */
  to?: PagePath | (() => unknown)
  hidden?(): boolean
}

const inReview = () => useStore().inReview
const ofAgency = (path: PagePath) => () =>
  push({ path, query: { id: useStore().user.userinfo?.mechanism.mechanism_uuid } })

export const AGENCY_MENU = '/pages/mi/common/houseMore'
export const openAgencyInfo = ofAgency('/pages/mi/certification/publish/institutionInfo')

const advert: Entry = { icon: IconAdvert, to: '/pages/mi/advert/advert' }
const valuation: Entry = { icon: IconValuation, to: '/pages/house/purchaseTools/houseValuation/houseValuation' }

const entries = {
  浏览收藏: { icon: IconCollection, to: '/pages/mi/collection/index' },
  创作中心: { icon: IconCreate, hint: '我发布的内容', to: '/pages/mi/common/createCore' },
  我的圈子: { icon: IconCircles },
  dera: { icon: IconHomes, to: AGENCY_MENU },
  数据助理: { icon: IconData, to: '/pages/mi/homePage/dataAssistant' },
  我的钱包: { icon: IconWallet, to: openWallet, hidden: inReview },
  我的下载: { icon: IconDownload, to: '/pages/mi/myDownload/myDownload2' },
  我的推广: { icon: IconPromote, to: '/pages/mi/HotsPromotion/HotsPromotion' },
  我的购物: { icon: IconCart, hidden: inReview },
  vud: { icon: IconShop, to: '/pages/mi/shop/shop' },
  分享APP: { icon: IconShare, to: shareApp },
  小程序: { icon: IconApplets, to: '/pages/mi/homePage/fouthcontent/applet' },
  广告合作: advert,
  广告管理: advert,
  客服中心: { icon: IconService, to: '/pages/mi/service/center' },

  机构管理: { icon: IconAgencies, to: '/pages/mi/certification/index' },
  机构信息: { icon: IconAgency, to: openAgencyInfo },
  人员管理: { icon: IconStaff, to: ofAgency('/pages/mi/homePage/mechanism/info/info') },
  审批管理: { icon: IconApproval, to: '/pages/mi/homePage/approvalManagement/approvalManagement' },
  合同管理: { icon: IconContract, to: '/pages/mi/homePage/contractManagement/contractManagement' },
  业绩管理: { icon: IconResults, to: '/pages/mi/homePage/performance/performance' },
  财务管理: { icon: IconFinance, to: '/pages/mi/homePage/finance/finance' },

  全部房源: { icon: IconAllRooms, to: '/pages/house/listing/room/wholeroom' },
  我的房源: { icon: IconMyRooms, to: '/pages/house/listing/room/myRoom' },
  合作房源: { icon: IconSharedRooms, to: '/pages/house/listing/room/cooperateRoom' },
  房源公共池: { icon: IconPool, to: '/pages/house/listing/room/publicRoom' },
  '48H新上': { icon: IconFresh, to: '/pages/house/listing/room/fortyEightHourRoom' },
  地图找房: { icon: IconMap, to: '/pages/houseDetail/more/map' },
  浏览历史: { icon: IconHistory, to: '/pages/house/listing/history/history' },
  楼盘字典: { icon: IconDictionary, to: '/pages/mi/properties/index' },
  收藏关注: { icon: IconStarred, to: '/pages/houseDetail/roomCollection/roomCollection' },

  全部客源: { icon: IconCustomers, to: '/pages/mi/Customer/wholeCustomer' },
  我的客源: { icon: IconMyCustomers, to: '/pages/mi/Customer/myCustomer' },
  合作客源: { icon: IconSharedCustomers, to: '/pages/mi/Customer/cooperateCustomer' },
  客源公共池: { icon: IconCustomers, to: '/pages/mi/Customer/publicCustomer' },
  客户获取: { icon: IconNewCustomer, to: '/pages/mi/Customer/obtainCustomer' },

  贷款计算: { icon: IconCalculator, to: () => openWebPage(`${settings.webHost}/calc/`) },
  房屋估值: valuation,
  房屋估价: valuation,
  楼市指数: { icon: IconIndex, to: '/pages/mi/purchaseTools/floorPolicy' },
} satisfies Record<string, Entry>

export type ToolName = keyof typeof entries

export const toolsOf = (names: readonly ToolName[], own: { [name in ToolName]?: Partial<Entry> } = {}): Tool[] =>
  names.flatMap((title, position) => {
    const { to, hidden, ...look }: Entry = { ...entries[title], ...own[title] }
    const placeholder: Target = { path: '/pages/mi/homePage/nocontent', query: { noIndex: title, nIndex: position } }
    return hidden?.() ? [] : { ...look, title, open: typeof to === 'function' ? to : () => push(to ?? placeholder) }
  })
