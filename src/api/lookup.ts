/*
 * Declares requests about people: finding them by phone, keyword or relation, reading their papers
 * from a picture, and reporting or hiding what they post. Each constant ties an argument type and
 * an answer type to an address, and a name in braces there is a property of the argument. The
 * constants don't depend on each other, so they need no order of calls.
 */
import type { Answer, BareList, Done, Flag, Id } from '@/model/answer'
import type { Report } from '@/model/report'
import type { BusinessLicence, IdCard, Person, UserInfo } from '@/model/user'
import type { Ids, Query } from './arguments'
import { create, get, post } from './endpoint'

type Related = { id: Id; subscriptions?: number; is_correlation?: Flag }
/**
 * The person's fields lie directly on the entry here, while a `Fan` nests them under `user_modle`.
 * Code that shows both lists must read them from different places.
 */
export type Followed = Related & Person & { user_id: Id }
export type Fan = Related & { user_modle: Person }
type Mentioned = Person & { user_id?: Id; fans_sum?: number }
/** News items 1, circle posts 2, listings 3. */
type ItemArg = { news_type: 1 | 2 | 3; news_id: Id }
type PictureArg = { type: 'id_card' | 'business_license'; url: string }

/** `data` is empty when nobody has an account with that number. */
export const getPhoneUserInfo = get.params<{ phone: string }, Answer<Partial<Person> | null>>('/user/phone/{phone}')
export const getAppUserInfo = get.params<Query, Answer<UserInfo>>('/user/info')
export const getMyfollowList = get.params<Ids<'page'>, BareList<Followed>>('/user/myfollow?page={page}')
export const getMyfansList = get.params<Ids<'page'>, Answer<Fan[]>>('/user/myfans?page={page}')
export const getMySearch = get.params<{ keyword: string }, BareList<Mentioned>>('/user/usersearch?keyword={keyword}')
export const getContacts = get.params<void, BareList<Mentioned>>('/user/atlist')
export const saveat = post.body<Ids<'user_id'>, Done>('/user/saveat')
/**
 * The answer type joins the fields of both papers, so it doesn't show which were filled for the
 * `type` sent.
 */
export const identVerify = post.body<PictureArg, Answer<IdCard & BusinessLicence>>('/ocr/recognize')
export const scanAppUserLogin = post.body<{ code: string }, Done>('/qr-auth/record-code')
export const infoUninterested = post.body<ItemArg, Done>('/news/uninterested')
export const userBlockNews = post.body<Ids<'block_uid'>, Done>('/news/block/user')
export const infoReport = create.body<ItemArg & { report_desc: string }, Done>('/news/report/news')
export const userReport = create.body<Report & Ids<'by_uid'>, Done>('/user/report')
