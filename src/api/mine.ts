/*
 * Declares the requests behind the user's own pages: orders, income, coupons, paid services,
 * blocked users and creation figures. The answers come in several shapes, some wrapped in
 * `Answer`, some paged and some bare, so check the declared type before reading a list.
 */
import type { Answer, Done, Id, NestedPage, Paged, TopPage } from '@/model/answer'
import type { Circle } from '@/model/circle'
import type { CreatorSummary } from '@/model/creator'
import type { Commodity, Coupon, Income, Order, PaidService, Profit, Renewable } from '@/model/money'
import type { NewsItem } from '@/model/news'
import type { BlockedUser, Person, Qualification } from '@/model/user'
import type { Ids, Query } from './arguments'
import { create, get, post } from './endpoint'

/** The wallet's lists call the page size `pageSize`. */
type Sized = { page?: number; pageSize?: number }
type IncomeArg = Sized & { income_from?: Id | null; status?: Id | null }
type CouponArg = Sized & { coupon_type?: number; status?: number; use_type?: number }
type Author = { id: Id; user: Person & { fans_sum: number } }

/**
 * `user_balance` comes beside the list in the same answer, so a page can show both from one
 * request.
 */
export const order = get.params<Query<Paged & { type?: Id }>, Answer<Order[]> & { user_balance: number }>('/order/list')
/**
 * The answer is the service itself with its `expire_time`, without the `Answer` wrapper that
 * `order` has.
 */
export const renewal = get.object<{ order_number: string }, Renewable & { expire_time: string }>(
  '/order/find/house/renewal',
)
export const orders = get.params<Query, NestedPage<PaidService>>('/room/room/expire/list')
export const userIncome = get.object<IncomeArg, Answer<Income[]>>('/order/income')
export const usecouponList = get.object<CouponArg, Answer<Coupon[]>>('/sys/usecoupon')
/**
 * A bare array, and `Pick` lets callers read only three fields of each commodity.
 */
export const memberpay = get.params<Query, Pick<Commodity, 'id' | 'name' | 'price'>[]>('/order/memberpay')
/**
 * The page is written into the address as 1; there is no placeholder to fill with another.
 */
export const profit = get.params<Query, Profit>('/user/profit?page=1')
export const qualityUser = get.object<Paged, TopPage<Author>>('/high/quality/user')
export const qualityNews = get.object<Paged, TopPage<NewsItem>>('/high/quality/news')
export const creationCenter = get.path<void, Answer<CreatorSummary>>('/user/creation/center')
export const userQualificationIdent = create.body<Qualification, Done>('/user/qualification')
export const blackUserList = post.body<Paged, Answer<BlockedUser[]>>('/news/block')
export const blackUserCancel = post.body<Ids<'id'>, Done>('/news/{id}/unblock/attitude')

// Part of the interface, called by no page
export const recharge = get.path('/user/recharge/list')
export const circleList = get.object('/circle/search')
export const qualityCircle = get.path<void, Circle[]>('/high/quality/circle')
export const myRelease = post.body('/news/home')
