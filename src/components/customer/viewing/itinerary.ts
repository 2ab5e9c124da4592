import type { Viewing } from '@/model/customer'
import { weekdayTime } from '@/utils/formatDate'

export type Itinerary = ReturnType<typeof itineraryOf>

/** An appointment for one or more viewings. */
export function itineraryOf(viewings: Viewing[]) {
  const [{ DKRQ, address, user, client }] = viewings
  const card = user?.mechanismWithUser
  // An owner without an agency shows the home in person, so `shareText` doesn't say "经纪人".
  const office = user?.mechanism?.PPMC ? `【${user.mechanism.PPMC}】经纪人` : ''
  const agent = card?.XM || user?.nickname || ''
  const buildings = [...new Set(viewings.flatMap(({ room }) => room?.room?.LPMC ?? []))]
  const time = weekdayTime(DKRQ)
  return {
    viewings,
    agent,
    avatar: user?.avatar,
    agency: card?.mechanism_name,
    customerPhone: client?.phone,
    /** If the server sends no `client`, the viewer is the customer. */
    isForSending: Boolean(client),
    when: [...buildings, time].join(','),
    where: [...buildings, address].join(','),
    shareText:
      `您好，我是${office}【${agent}】。我已经为您安排${time}` +
      `看房计划看${buildings.join(',')}${buildings.length}个小区${viewings.length}套房源` +
      `，详情联系${agent} ${card?.LXDH || user?.phone || ''}`,
  }
}
