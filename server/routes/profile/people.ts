/** People: their homepages, follows and blocks, and finding them. */
import * as lookup from '../../../src/api/lookup'
import * as mine from '../../../src/api/mine'
import * as news from '../../../src/api/news'
import * as user from '../../../src/api/user'
import { newsType } from '../../../src/model/news'
import { listingStatus } from '../../../src/model/room'
import { phoneOf } from '../../../src/utils/written'
import { answer, refuse, type Ask } from '../../answers'
import { membersOf } from '../../data/agencies'
import { personOf } from '../../data/agencyViews'
import { mayFind } from '../../data/circleRights'
import type { Club } from '../../data/circleTypes'
import { ownedBy } from '../../data/circles'
import { linkCard } from '../../data/linkCards'
import { notify } from '../../data/events'
import { heatOf, isOfKind, items, tags, type Item } from '../../data/news'
import { anonymousPerson, showCard } from '../../data/newsViews'
import { itemsTagged, isListedFor, isUnsigned, isWanted, ownsTag } from '../../data/newsRights'
import { GONE, isGone, people, qualificationFor, shownSex, userOf, type User, type Viewer } from '../../data/people'
import { block } from '../../data/postEndings'
import {
  agentLikes,
  apart,
  blocks,
  fansOf,
  followed,
  follows,
  mentionedUsers,
  relation,
  anonymousBlocks,
} from '../../data/relations'
import { rows } from '../../data/rooms'
import type { Row } from '../../data/roomTypes'
import { each, text, textOrTexts } from '../../fields'
import { plainList, done, ok, paged } from '../../lists'
import { findByPhone } from '../../phoneLookups'
import { needAgency } from '../agency/access'
import { itemFor } from '../feed/access'
import { worksOf } from '../publish/works'

/**
 * Finds the user whom a field of the request names, or ends the request with a 404, so callers
 * need no check of their own.
 */
const someone = (ask: Ask, name: string): User => userOf(ask.text(name)) ?? refuse(404, '用户不存在')

answer(mine.userQualificationIdent, (ask) => {
  const me = ask.user()
  const sent = ask.fields({ ...each(text, 'ZHMC', 'ZHLX', 'ZZLX', 'ZZMC', 'ZLBH', 'ZLQX', 'BCSM'), RZZL: textOrTexts })
  if (!sent.ZZLX) refuse(422, '请选择资质类型')
  if (!sent.RZZL?.length) refuse(422, '请上传认证资料')
  if ((sent.BCSM?.length ?? 0) > 100) refuse(422, '补充说明不能超过100字')
  // `ZHMC` follows the spread, so the nickname replaces whatever name was sent. A new submission
  // replaces the earlier qualification as a whole.
  me.qualification = { ...sent, ZHMC: me.nickname } as User['qualification']
  return done
})

// Follows, likes, blocks

export function followUser(me: User, other: User) {
  // Compares the objects themselves, so both must be the stored users and not copies.
  if (other === me) refuse(422, '不能关注自己')
  if (isGone(other)) refuse(422, GONE)
  // The user's own block is checked before `apart`, which holds for a block from either side. This
  // way the user learns of a block that they can undo, while a block by the other person gets only
  // the general refusal.
  if (blocks.has(me, other.id)) refuse(403, '你已拉黑对方，取消拉黑后才能关注')
  if (apart(me, other)) refuse(403, '无法关注该用户')
  follows.set(me, other.id, true)
  notify('follow', me, other.id)
  return done
}
answer([user.follow, news.userAttention], (ask) => followUser(ask.user(), someone(ask, 'follow_id')))
answer(user.cancelFollow, (ask) => {
  follows.set(ask.user(), someone(ask, 'follow_id').id, false)
  return done
})
answer(user.userLike, (ask) => {
  agentLikes.set(ask.user(), someone(ask, 'uid').id, true)
  return done
})
answer(user.userUnlike, (ask) => {
  agentLikes.set(ask.user(), someone(ask, 'uid').id, false)
  return done
})

/**
 * Needs no more than an id, so that `news.userBlock` can pass an item's author without looking up
 * the user.
 */
export function blockUser(me: User, other: { id: number }) {
  if (other.id === me.id) refuse(422, '不能拉黑自己')
  // `block` does more than set a mark: afterwards neither person appears in the other's list of
  // follows or fans.
  block(me, other)
  return done
}
answer([lookup.userBlockNews, news.blockComment], (ask) => blockUser(ask.user(), someone(ask, 'block_uid')))
answer(news.userBlock, (ask) => {
  const [me, item] = [ask.user(), itemFor(ask, ask.text('new'))]
  // For a signed item the author is blocked as usual, and the answer carries their id. For an
  // unsigned one the block goes into a store of its own, and the answer must not contain
  // `block_uid`, which would reveal the author.
  if (!isUnsigned(item, me)) return { ...blockUser(me, { id: item.by }), block_uid: item.by }
  anonymousBlocks.set(me, item.by, true)
  return done
})
answer(user.checkBlack, (ask) => ok(apart(ask.me, { id: ask.number('target_uid') }) ? 1 : 0))

// The id of an entry is the blocked user's id. For an anonymous user it is the id of the block, which reveals nobody.
answer(mine.blackUserList, (ask) => {
  const me = ask.user()
  // An anonymous block gets `on: 0`, so the row below takes the anonymous card with the id of the
  // block. The author's id doesn't leave the server. Both kinds are then sorted together by the id
  // of their mark, highest first.
  const entries = [...blocks.of(me), ...anonymousBlocks.of(me).map((mark) => ({ ...mark, on: 0 }))]
  return paged(
    ask,
    entries.sort((a, b) => b.id - a.id),
    ({ id, on }) => ({ ...(on ? personOf(userOf(on)!) : { ...anonymousPerson, id }), status: true }),
  )
})
answer([mine.blackUserCancel, news.relieveBlock], (ask) => {
  // The list sends a user's id for one kind of entry and a block's id for the other, so the id is
  // tried in both stores.
  blocks.set(ask.user(), ask.number('id'), false)
  anonymousBlocks.drop(ask.user(), ({ id }) => id === ask.number('id'))
  return done
})

// People

const fans = (one: User) => fansOf(one).length

answer(lookup.getMyfollowList, (ask) => {
  const me = ask.user()
  // `is_correlation` is 1 if the follow is mutual. Here the caller follows `one` already, so it is
  // the other direction that is asked.
  return plainList(ask, followed(me), (one) => ({
    ...personOf(one),
    user_id: one.id,
    fans_sum: fans(one),
    subscriptions: fans(one),
    is_correlation: follows.has(one, me.id) ? (1 as const) : (0 as const),
  }))
})
answer(lookup.getMyfansList, (ask) => {
  const me = ask.user()
  // The reverse of the list above: `one` follows the caller, so the question is whether the caller
  // follows back.
  return paged(ask, fansOf(me), (one) => ({
    id: one.id,
    user_modle: personOf(one),
    subscriptions: fans(one),
    is_correlation: follows.has(me, one.id) ? (1 as const) : (0 as const),
  }))
})

/** Real names aren't searched: the name on an agent's card must not lead to the account. */
export function findPeople(words: string, me: Viewer): User[] {
  // Guests must not learn who has a phone number.
  const holder = me && findByPhone(me, phoneOf(words))
  // A part of the nickname is enough, but `u_number` and the phone number must match as a whole.
  // Every nickname includes the empty string, so callers must not pass empty words.
  return people.filter(
    (one) => !isGone(one) && (one.nickname.includes(words) || one.u_number === words || one === holder),
  )
}
const mentionable = (one: User) => ({ ...personOf(one), user_id: one.id, fans_sum: fans(one) })

answer(lookup.getMySearch, (ask) => {
  // Blank input gives an empty list. Without this check it would list everyone who isn't gone.
  const words = ask.text('keyword').trim()
  return plainList(ask, words ? findPeople(words, ask.me) : [], mentionable)
})
/**
 * Leaves out people who have been separated from the caller by a block since the mention, and
 * those who no longer exist. The order of the marks is kept, with the latest mention first.
 */
export const recentlyMentioned = (me: User) =>
  mentionedUsers.of(me).flatMap(({ on }) => (apart(me, { id: on }) ? [] : (userOf(on) ?? [])))
answer(lookup.getContacts, (ask) => plainList(ask, recentlyMentioned(ask.user()), mentionable))
answer(lookup.saveat, (ask) => {
  mentionedUsers.set(ask.user(), someone(ask, 'user_id').id, true)
  return done
})
// An unknown number is answered with `null`, not with an error. The caller is passed on too, so
// guests are refused before the lookup.
answer(lookup.getPhoneUserInfo, (ask) => {
  const found = findByPhone(ask.user(), ask.text('phone'))
  return ok(found ? { ...personOf(found), uni_id: found.u_number } : null)
})
// Only people with an introduction qualify, and nobody who is apart from the viewer. Those with
// the most fans come first.
answer(mine.qualityUser, (ask) => {
  const best = people.filter((one) => one.introduction && !apart(ask.me, one)).toSorted((a, b) => fans(b) - fans(a))
  return paged(ask, best, (one) => ({ id: one.id, user: { ...personOf(one), fans_sum: fans(one) } }))
})
answer(mine.qualityNews, (ask) => {
  const best = items
    .filter((item) => item.news_type === newsType.article && isWanted(item, ask.me))
    .toSorted((a, b) => b.heat - a.heat)
  return paged(ask, best, (item) => showCard(item, ask.me))
})

// Homepages

const writtenBy = (uid: number) => (item: Item) => item.by === uid
/**
 * Anonymous items are left out even for their author, since a place on the agency's page would
 * hint at who wrote them.
 */
const publishedFor = (agency: { id: number }) => (item: Item) => item.agency === agency.id && !item.anonymous

/**
 * The lists and the counts on both kinds of homepage share this filter, which keeps them equal. An
 * item needs a link that gives a card for this viewer, must be listed for them, and must be
 * signed: an unsigned item on a homepage would name its author.
 */
const showroom = (ask: Ask, belongs: (item: Item) => boolean) =>
  items.filter(
    (item) =>
      belongs(item) &&
      item.outer_chain &&
      linkCard(item.outer_chain, ask.me) &&
      isListedFor(item, ask.me) &&
      !isUnsigned(item, ask.me),
  )

/**
 * Circles that the viewer may not find are left out, so the count can differ between viewers.
 */
const circlesOf = (ask: Ask, owners: number[]) => ownedBy(owners).filter((one) => mayFind(one, ask.me))

/** Each count is the length of the list that it leads to. */
function counts(works: Item[], exhibits: Item[], circles: Club[], offers: (row: Row) => boolean) {
  // `isOfKind` rather than `===`, because a tab can hold more than one `news_type`: the tab for
  // micro articles also shows type 5, and the one for discussions also type 4.
  const count = (kind: number) => works.filter((item) => isOfKind(item, kind)).length
  return {
    news_article_count: count(newsType.article),
    news_vedio: count(newsType.video),
    news_microArticle: count(newsType.micro),
    news_discussion: count(newsType.question),
    circle_count: circles.length,
    house_count: rows.filter((row) => row.status === listingStatus.onShelf && offers(row)).length,
    news_count: exhibits.length,
  }
}

// The counts depend on the viewer, since works, showroom and circles are filtered by what `ask.me`
// may see. The -1 asks for works of all kinds, which `counts` then divides.
answer(news.getPersonalHomeInfo, (ask) => {
  const one = someone(ask, 'uid')
  return ok({
    ...counts(
      worksOf(ask, one.id, -1),
      showroom(ask, writtenBy(one.id)),
      circlesOf(ask, [one.id]),
      ({ keeper }) => keeper === one.id,
    ),
    user: personOf(one),
    u_number: one.u_number,
    nickname: one.nickname,
    follow_count: followed(one).length,
    fans_count: fans(one),
    fabulous: heatOf(one),
    is_subscribed: relation(ask.me, one),
    introduction: one.introduction,
    sex: shownSex(one),
    school: one.school,
    profession: one.profession,
    background: one.background,
    qualification: qualificationFor(one, ask.me),
    // Shows other people's collections only if the viewer can see an item in them. A collection of anonymous items
    // stays hidden, since its title would link them to the author.
    tag: tags.filter((tag) => tag.uid === one.id && (ownsTag(tag, ask.me) || itemsTagged(tag.id, ask.me).length)),
  })
})

/**
 * Serves both the counts and the list of an agency's homepage, so that they agree. A `news_type`
 * of -1 stands for all kinds.
 */
const worksOfAgency = (ask: Ask, agency: { id: number }, news_type: number) =>
  items.filter(publishedFor(agency)).filter((item) => isOfKind(item, news_type) && isWanted(item, ask.me))

answer(news.getMechanismHomeInfo, (ask) => {
  const agency = needAgency(ask, ask.text('uuid'))
  const { id, uuid, PPMC, avatar, mechanism_type, mechanism_name, hots } = agency
  // An agency's circles are those that its members own.
  const staff = membersOf(agency).map(({ uid }) => uid)
  // The remainder keeps the number at eight digits that start with 66: the id 1234567 gives
  // 66000000 + 234567, so `QA66234567`.
  return ok({
    ...counts(
      worksOfAgency(ask, agency, -1),
      showroom(ask, publishedFor(agency)),
      circlesOf(ask, staff),
      (row) => row.agency === id,
    ),
    id,
    uuid,
    PPMC,
    avatar,
    mechanism_type,
    mechanism_name,
    hots,
    mechanism_number: `QA${66_000_000 + (id % 1_000_000)}`,
  })
})
answer(news.getMechanismHomeNewsList, (ask) => {
  const agency = needAgency(ask, ask.text('uuid'))
  return paged(ask, worksOfAgency(ask, agency, ask.number('news_type', -1)), (item) => showCard(item, ask.me))
})
answer(news.getPersonalHomeLinkList, (ask) => {
  // With `agency_flag` 2 the id names an agency, otherwise a user. An unknown agency ends the
  // request, while an unknown user just has an empty showroom.
  const belongs =
    ask.number('agency_flag') === 2 ? publishedFor(needAgency(ask, ask.text('id'))) : writtenBy(ask.number('id'))
  return paged(ask, showroom(ask, belongs), (item) => showCard(item, ask.me))
})
