/** Ways out of the user's own corner that several menus offer. */
import { getWithdrawInfo } from '@/api/payment'
import { pending } from '@/composables/pending'
import type { UserInfo } from '@/model/user'
import { push } from '@/platform/pages'
import { share, type ShareRequest } from '@/platform/sharing'
import { settings } from '@/settings'

/** Opens only for a user whose payment password is set and checked; the client leads all others to it. */
export const openWallet = () =>
  pending('wallet', () =>
    getWithdrawInfo().then(
      () => push('/pages/mi/homePage/wallet/wallet'),
      () => {},
    ),
  )

export const openWebPage = (url: string) => push({ path: '/pages/webview/webview', query: { url } })

const shareToChat = (page: Pick<ShareRequest, 'href' | 'title' | 'summary' | 'imageUrl'>) =>
  share({ provider: 'wechat', scene: 'WXSceneSession', type: 'webPage', ...page }).catch((failure: Error) =>
    console.debug('Nothing was shared.', failure.message),
  )

export const shareApp = () =>
  shareToChat({
    href: `${settings.webHost}/downloads/`,
    title: '寻觅天地，明理笃志',
    summary:
      'Quorvi，让专业创造价值，让知识创造财富！这里有每天更新的房产资讯和深度解读，有买房、租房、装修路上的真实经验，' +
      '也有新房、二手房、租赁和商办的一手房源。加入感兴趣的圈子，向懂行的人提问，和邻居聊聊小区的新鲜事；' +
      '经纪人在这里管理客户、发布房源，创作者在这里分享见解、获得回报。无论你是在找一个家，还是在经营一份事业，Quorvi都愿意陪你走好每一步。',
    imageUrl: `${settings.webHost}/downloads/logo.png`,
  })

export const shareHomepage = ({ id, nickname, introduction, avatar }: UserInfo) =>
  shareToChat({
    href: `${settings.webHost}/#/pages/mi/information/ownHomepage?id=${id}`,
    title: `${nickname}的个人主页`,
    summary: `简介：${introduction ?? ''}`,
    imageUrl: `${avatar}/yasuo`,
  })
