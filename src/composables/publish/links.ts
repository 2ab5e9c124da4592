/** Finds a link in a pasted text and turns it into a card. */
import { circleInfo } from '@/api/circle'
import { QUIET } from '@/api/client'
import { particulars } from '@/api/news'
import { getroomErshoufang } from '@/api/room'
import { circleLink, roomLink, videoLink } from '@/model/linkCard'
import { newsType, type OuterChain } from '@/model/news'
import { settings } from '@/settings'
import { itemOf, troubleOf } from '@/utils/answers'

const LINK = /https?:\/\/[-a-z\d()@:%_+.~#?&/=]+/gi
const DOTTED_NAME = /^https?:\/\/[-a-z\d@:%._+~#=]{1,256}\.[a-z\d()]{1,6}\b/i

const parsed = (link: string) => (URL.canParse(link) ? new URL(link) : undefined)
const isWithin = (host: string | undefined, domain: string) => `.${host}`.endsWith(`.${domain}`)
const isOurs = (link: string) => isWithin(parsed(link)?.host, new URL(settings.webHost).host)

/** The host name of a link to this app needs no dot, since it can be `localhost`. */
export const findLink = (text: string): string | undefined =>
  text.match(LINK)?.find((link) => DOTTED_NAME.test(link) || isOurs(link))

const lookUps = {
  circle: async (id: string) => circleLink((await circleInfo({ circles_id: id }, QUIET)).data),
  houseDetail: async (id: string) => roomLink((await getroomErshoufang({ id }, QUIET)).data),
  async video(id: string) {
    const item = itemOf(await particulars({ new: id }, QUIET))
    if (item?.news_type !== newsType.video) throw new TypeError('the link names no video')
    return videoLink(item)
  },
}

/** Returns the card for a link, or an error message for the writer. Throws if the card needs data from the server and
 *  there is no connection. */
export async function cardOf(link: string): Promise<OuterChain | string> {
  const url = parsed(link)
  if (url && isOurs(link)) {
    // The page and its query usually follow a "#". Without a "#", they are the link's own path and query.
    const [page = '', query] = (url.hash || url.pathname + url.search).split('?')
    const [, lookUp] = Object.entries(lookUps).find(([word]) => page.includes(word)) ?? []
    const card = lookUp?.(new URLSearchParams(query).get('id') ?? '').catch((failure: unknown) => {
      if (troubleOf(failure).offline) throw failure
      return '当前链接不是完整链接'
    })
    return card ?? '当前链接无效'
  }
  const type = (['jd', 'taobao'] as const).find((shop) =>
    settings.shopDomains[shop].some((domain) => isWithin(url?.hostname, domain)),
  )
  return type ? { type, url: link } : '当前链接无效'
}
