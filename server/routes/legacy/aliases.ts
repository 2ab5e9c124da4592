/** Operations that no page calls any more. Most of them are answered by their successor. */
import * as advert from '../../../src/api/advert'
import * as broker from '../../../src/api/broker'
import type { Bag } from '../../../src/api/endpoint'
import * as login from '../../../src/api/login'
import * as mechanism from '../../../src/api/mechanism'
import * as mine from '../../../src/api/mine'
import * as news from '../../../src/api/news'
import * as payment from '../../../src/api/payment'
import * as room from '../../../src/api/room'
import * as theme from '../../../src/api/roomTheme'
import * as user from '../../../src/api/user'
import { alias, answer, refuse, type Ask } from '../../answers'
import { personOf } from '../../data/agencyViews'
import { qualificationFor, userOf } from '../../data/people'
import { storedFiles } from '../../files'
import { ok } from '../../lists'

// Logins: each needs the proof that the other app gave

alias(login.wechat, login.thirdPartyLogin, () => ({ type: 'wechat' }))
alias(login.wechatLogin, login.thirdPartyLogin, () => ({ type: 'wechat' }))
alias(login.qqlog, login.thirdPartyLogin, () => ({ type: 'qq' }))
alias(login.alipay, login.thirdPartyLogin, ({ arg }) => ({ type: 'alipay', code: arg.auth_code }))
alias(login.jwtAppleLogin, login.thirdPartyLogin, () => ({ type: 'apple' }))
for (const [operation, type] of [
  [login.qqlogPhone, 'qq'],
  [login.alipayPhoneLogin, 'alipay'],
  [login.applePhoneLogin, 'apple'],
] as const)
  alias(operation, login.thirdPartyLoginBindPhone, ({ arg: { phone, code } }) => ({ type, phone, code }))

for (const [operation, type] of [
  [user.wechatBind, 'wechat'],
  [user.qqBind, 'qq'],
  [user.alipayBind, 'alipay'],
  [user.appleBind, 'apple'],
] as const)
  alias(operation, user.otherInfoBind, () => ({ type }))

// People, messages and agencies

alias(user.userLogoff, user.canCel)
alias(user.imsearch, user.searchUser, ({ arg }) => ({ byid: arg.user_id }))
alias(user.relatedtome, user.dynamiclist)
alias(user.notifyDynamicList, user.dynamiclist)
alias(user.notifyPushList, user.pushlists)
alias(user.qualityList, mine.qualityUser)
answer([broker.getUserInfo, user.qualityDetails], (ask) => {
  const one = userOf(ask.text('quality_id') || ask.text('id')) ?? refuse(404, '用户不存在')
  return ok({ ...personOf(one), qualification: qualificationFor(one, ask.me) })
})
alias(user.applyAttestation, mechanism.mechanismRegister)
answer(theme.getTheme, () => ok({ name: 'default' }))

/** The record of a file that has been uploaded before. */
answer(user.upload, (ask) => {
  ask.user()
  const path = ask.text('path')
  const file = storedFiles.get(path) ?? refuse(422, '没有收到文件')
  const filename = path.split('/').at(-1)!
  return ok({ path, filename, size: file.body.length, ext: filename.split('.').at(-1)! })
})

// News and orders

alias(news.homeFixed, news.recommendTopList)
alias(news.homeRecommendNews, news.homeRecommendNewsList)
alias(news.delectNewsOf_view, news.newsHistoryDelete, ({ arg }) => ({ ids: [arg.id] }))
alias(mine.myRelease, news.createCenter, (ask) => ({ uid: ask.user().id }))
alias(advert.getShopList, advert.getAdvertList)
alias(news.homePayment, payment.placeOrder, () => ({ pay_type: 'wechat' }))
alias(news.homeAlipay, payment.placeOrder, () => ({ pay_type: 'alipay' }))
alias(mine.recharge, mine.order, () => ({ type: 'CZ' }))
alias(payment.invoiceMake, payment.invoiceApply)
alias(payment.invoiceList, payment.orderUnpaidList, () => ({ is_it_invoic: '1' }))

// Listings and contracts

alias(broker.getRoomInfo, room.roomDetail2, ({ arg }) => ({ room: arg.id }))
alias(broker.updataContractStatus, broker.contractUpdate, ({ arg }) => ({ contract_id: arg.id }))

/** The older forms send all fields in one record. */
const fields = (name: 'room' | 'info') => (ask: Ask) => {
  const { id, room_id = id, ...form } = ask.arg
  return { id: room_id, [name]: form as Bag }
}
alias(room.editHouse, room.SecondRoomEdit, fields('room'))
alias(room.replenishHouse, room.SecondRoomEdit, fields('info'))
