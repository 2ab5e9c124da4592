/** Links to products in two shopping apps. For safety, only web addresses and addresses of the shop's own app are
 *  opened. */
const shops = {
  taobao: { name: '淘宝链接', scheme: 'taobao:', app: (rest: string) => `taobao://${rest}` },
  jd: {
    name: '京东链接',
    scheme: 'openapp.jdmobile:',
    app(rest: string) {
      const params = JSON.stringify({ category: 'jump', des: 'getCoupon', url: rest })
      // The shop's app decodes the whole address before it parses the JSON. A "%22" in the link would then become a
      // quotation mark and end the JSON string. So the "%" is encoded as well.
      return `openApp.jdMobile://virtual?params=${params.replace(/[%&#+]/g, encodeURIComponent)}`
    },
  },
}
export type Shop = keyof typeof shops

export const shopName = (shop: Shop): string => shops[shop].name

/** `app` is the address for the shop's app, `web` the one for a browser. A link that already leads to the shop's app
 *  has no `web`. */
export function shopLink(shop: Shop, link = ''): { app: string; web?: string } | undefined {
  const { scheme, app } = shops[shop]
  try {
    const { protocol, href } = new URL(/^[a-z][a-z\d+.-]*:/i.test(link) ? link : `https://${link}`)
    if (protocol === scheme) return { app: link }
    return /^https?:$/.test(protocol) ? { app: app(href.replace(/^https?:\/\//, '')), web: href } : undefined
  } catch {
    return undefined
  }
}
