/** The facts in a listing's description and about its rent. */
import { fact, factIfGiven, isGiven, orDash, type FactLine } from '@/components/detail/facts'
import { floorLevel, holdingPeriod, workstations } from '@/model/houseDetails'
import { businessOf, isHome, isPublishedByOwner } from '@/model/houseFacts'
import type { Listing } from '@/model/room'
import type { Asking } from './headline'

/**
 * A home for sale gets facts about its ownership. Any other gets facts about the home itself,
 * where an inner list groups two facts in one line.
 */
function homeFacts({ JYLX, info, MJ, HX, CX, ZX, room_building }: Listing): FactLine[] {
  if (JYLX === '出售')
    return [
      factIfGiven('抵押情况：', info?.DYQK),
      factIfGiven('户口名额：', info?.HKQK),
      isGiven(info?.SFMN) && fact('房屋年限：', holdingPeriod(String(info?.SFMN))),
    ]
  const building = room_building?.[0]
  // Without an area the whole first line is left out, including the room type.
  return [
    isGiven(MJ) && [fact('建筑面积：', `${MJ}m²`), factIfGiven('房型：', HX)],
    [factIfGiven('朝向：', CX), factIfGiven('年代：', building?.JCND, '年')],
    [factIfGiven('装修：', ZX), factIfGiven('电梯：', building?.SFYDT)],
  ]
}

function businessFacts(listing: Listing, ask: Asking): FactLine[] {
  const own = businessOf(listing)
  const building = listing.room_building?.[0]
  const isShop = listing.LRLX === '商铺'
  const isSale = listing.JYLX === '出售'
  // Decides whether a fact keeps its place without a value: if `kept`, it goes through `orDash`,
  // otherwise through `factIfGiven`.
  const dashedIf = (kept: boolean, label: string, value: unknown) =>
    kept ? fact(label, orDash(value)) : factIfGiven(label, value)
  // Conditions that are false leave `false` in the list in place of a line. The line with 老板间 and
  // 会议室 appears for every rented office, but for one on sale only if `LBJSL` is given. `KFZCGS` is
  // compared as text, so 0 and '0' both read 可注册公司.
  return [
    factIfGiven('建筑面积：', own.MJ, 'm²'),
    fact('套内面积：', '暂无数据', ask('咨询面积', 4)),
    isShop && [factIfGiven('规格：', own.GG), isSale && factIfGiven('行业：', own.HY)],
    [fact('楼层：', floorLevel(own)), dashedIf(isShop, '装修：', own.ZXQK)],
    !isShop && [fact('工位数量：', workstations(own.MJ)), dashedIf(!isSale, '隔间数量：', own.GJSL)],
    !isShop &&
      (!isSale || isGiven(own.LBJSL)) && [
        factIfGiven('老板间数量：', own.LBJSL),
        factIfGiven('会议室数量：', own.HYSSL),
      ],
    [dashedIf(isShop, '类型：', own.WYZT), factIfGiven('年代：', building?.JCND, '年')],
    [factIfGiven('状态：', own.XYZLSJ), dashedIf(isShop && !isSale, '停车位：', own.TCWLX)],
    [
      factIfGiven('家具：', own.JJQK),
      isGiven(own.KFZCGS) && fact('注册：', String(own.KFZCGS) === '0' ? '可注册公司' : '不可注册公司'),
    ],
    (isSale || !isShop) && [factIfGiven('权属：', building?.JYQS), factIfGiven('用途：', building?.TJYT)],
    isSale && fact('首付：', '暂无数据', ask('咨询更多详情', 5)),
    isSale && fact('挂牌：', orDash(listing.created_at?.slice(0, 10))),
  ]
}

export const descriptionFacts = (listing: Listing, ask: Asking): FactLine[] =>
  isHome(listing) ? homeFacts(listing) : businessFacts(listing, ask)

/**
 * The rent itself is stated even when the amount is missing; homes and premises keep it in
 * different records.
 */
export function rentFacts(listing: Listing): FactLine[] {
  const rent = (amount: unknown) => fact('租金：', `${orDash(amount)}元/月`)
  if (isHome(listing))
    return [
      rent(listing.ZJ),
      factIfGiven('押金：', listing.rent?.YJ, '元'),
      factIfGiven('付款：', listing.rent?.FKFS),
      factIfGiven('租期：', listing.rent?.ZQYQ),
      !isPublishedByOwner(listing) && fact('中介服务费：', '需咨询'),
    ]
  // The empty object lets a listing without rent details pass: all six values are then undefined.
  const { YJ, JZPL, ZRFQK, ZDZQ, ZCZQ, ZXMZQ } = listing.business?.business_rent ?? {}
  // The lease term needs both ends: 6 and 24 give '6~24个月', and with one of them missing the term
  // is dropped.
  return [
    rent(businessOf(listing).ZJ_price),
    factIfGiven('押金：', YJ, '元'),
    factIfGiven('付款：', JZPL, '个月支付一次租金'),
    factIfGiven('转让费：', ZRFQK),
    [isGiven(ZDZQ) && isGiven(ZCZQ) && fact('租期：', `${ZDZQ}~${ZCZQ}个月`), factIfGiven('装修免租期：', ZXMZQ)],
  ]
}
