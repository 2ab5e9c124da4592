/** Actions that several of the user's menus offer. */
import { getWithdrawInfo } from '@/api/payment'
import { actionsOf } from '@/composables/action'
import type { UserInfo } from '@/model/user'
import { currentPage, push, stayChecker } from '@/platform/pages'
import { webAddress } from '@/platform/links'
import { share, type ShareRequest } from '@/platform/sharing'
import { operator } from '@/operator'
import { settings } from '@/settings'
import { Viflogin } from '@/store/login'
import { formatImage } from '@/utils/image'

/** The server refuses `getWithdrawInfo` if the user hasn't entered the payment password lately. The API client then
 *  opens the password page, which leads on to the wallet. */
export function openWallet() {
  if (!Viflogin()) return
  const page = currentPage()!
  const stays = stayChecker()
  const open = () => getWithdrawInfo().then(() => stays() && page.push('/pages/mi/homePage/wallet/wallet'))
  void actionsOf(page)(open, { of: openWallet })
}

export const openWebPage = (url: string) => push({ path: '/pages/webview/webview', query: { url } })

const shareToChat = (page: Pick<ShareRequest, 'href' | 'title' | 'summary' | 'imageUrl'>) =>
  share({ provider: 'wechat', scene: 'WXSceneSession', type: 'webPage', ...page }).catch((failure: Error) =>
    console.debug('Nothing was shared.', failure.message),
  )

export const shareApp = () =>
  shareToChat({
    href: `${settings.webHost}/downloads/`,
    title: '寻觅天地，明理笃志',
    summary: operator.shareSummary,
    imageUrl: `${settings.webHost}/downloads/logo.png`,
  })

export const shareHomepage = ({ id, nickname, introduction, avatar }: UserInfo) =>
  shareToChat({
    href: `${settings.webHost}/#/pages/mi/information/ownHomepage?id=${id}`,
    title: `${nickname}的个人主页`,
    summary: `简介：${introduction ?? ''}`,
    imageUrl: avatar && webAddress(`${formatImage(avatar)}/yasuo`),
  })
