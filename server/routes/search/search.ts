/** The search over all content, and the words that it suggests. */
import * as news from '../../../src/api/news'
import * as common from '../../../src/api/public'
import type { CircleWork } from '../../../src/model/creator'
import { newsType } from '../../../src/model/news'
import { searchKind } from '../../../src/model/search'
import { fileName } from '../../../src/utils/fileKind'
import { lightRow } from '../../../src/utils/lightRow'
import { answer, type Ask } from '../../answers'
import { agencies, isOpen } from '../../data/agencies'
import { entryOf } from '../../json'
import { personById, personOf } from '../../data/agencyViews'
import { isShownOutside, isShown, posts } from '../../data/circlePosts'
import { isMine } from '../../data/circleRights'
import { findClub } from '../../data/circles'
import type { Post } from '../../data/circleTypes'
import { showPost, textFor } from '../../data/circleViews'
import { constants, suggestedWords, hotWords } from '../../data/choices'
import { items, topics, type Item, type NewsTopic } from '../../data/news'
import { bodyOf, filesOf, plainBody, showCard } from '../../data/newsViews'
import { isListedFor, isWanted, titleOf, topicsOf } from '../../data/newsRights'
import { isGone, people, userOf, type User, type Viewer } from '../../data/people'
import { estates, findEstate, placeText } from '../../data/projects'
import { estateCard } from '../../data/projectViews'
import { apart, fansOf, follows } from '../../data/relations'
import { isOnSale, onShelf, rooms } from '../../data/rooms'
import { roomCard } from '../../data/roomViews'
import { stamp } from '../../data/seed'
import { ok, paged } from '../../lists'
import { findPeople, recentlyMentioned } from '../profile/people'

/** Nearly all content is about this city, so its name finds everything. */
const city = '厦门'

const figures: Record<string, number> = { 一: 1, 两: 2, 二: 2, 三: 3, 四: 4, 五: 5, 六: 6, 七: 7, 八: 8, 九: 9 }
/** Writes the number of rooms as listings do: "三房两厅" becomes "3室2厅". */
const plain = (text: string) =>
  text
    .toLowerCase()
    .replace(/[一两二三四五六七八九](?=[室房居厅卫])/g, (figure) => `${figures[figure]}`)
    .replace(/(?<=\d)(居室|[房居])/g, '室')

interface Found<R = unknown> {
  rank: number
  /** Builds the record. Called only for the results that are sent. */
  info: () => R
}

/** Finds the records that contain more than half of what the user typed, best first. */
function finder(typed: string) {
  const words = plain(typed).split(/\s+/).filter(Boolean)
  const rest = plain(typed).replaceAll(city, '').slice(0, 100)
  const letters = rest.match(/[a-z\d]+|\p{L}/gu) ?? []
  /** Returns 2 if the text contains everything that was typed, otherwise the share of the typed characters that it
   *  contains. A character counts only together with a neighbour. After typing 湖滨里, for example, a text with 湖滨 gets
   *  2/3, and a text with only 湖 gets 0. A Latin word or a number counts as one character. */
  const rate = (text: string) => {
    if (words.every((word) => text.includes(word))) return 2
    const joined = letters.map((letter, at) => at > 0 && text.includes(letters[at - 1]! + letter))
    const share = letters.filter((_, at) => joined[at] || joined[at + 1]).length / (letters.length || 1)
    return share === 1 ? 2 : share
  }
  return <T, R>(
    records: readonly T[],
    textsOf: (record: T) => (string | undefined)[],
    show: (record: T) => R,
    titleOf = (_: T) => '',
  ): Found<R>[] =>
    records
      .flatMap((record) => {
        const fit = rate(plain([city, ...textsOf(record)].join(' ')))
        return fit > 0.5 ? [{ rank: fit + rate(plain(titleOf(record))), info: () => show(record) }] : []
      })
      .sort((a, b) => b.rank - a.rank)
}

/** Leaves out what fits badly, unless there is little else. */
function best<T extends Found>(found: T[]): T[] {
  const good = found.filter(({ rank }) => rank >= 1)
  return good.length < 3 ? found : good
}

/** The text in which a search looks for its words. It leaves out the paid part of an item that the viewer hasn't
 *  bought. Otherwise the viewer could find out by searching which words that part contains. */
const textOf = (item: Item, me: Viewer) =>
  [
    titleOf(item, me),
    plainBody({ ...item, body: bodyOf(item, me) }),
    ...topicsOf(item, me).map(({ title }) => title),
  ].join(' ')

const proposed = new Set(topics)
/** New topics are found once the viewer can see an item that has them. */
function topicsWith(words: string, me: Viewer) {
  const uses = new Map<NewsTopic, number>()
  for (const item of items)
    if (isListedFor(item, me)) for (const topic of topicsOf(item, me)) uses.set(topic, (uses.get(topic) ?? 0) + 1)
  return topics.flatMap((topic) => {
    const usage_frequency = uses.get(topic) ?? 0
    return topic.title.includes(words) && (usage_frequency || proposed.has(topic)) ? { ...topic, usage_frequency } : []
  })
}

const showCirclePost = (post: Post, me: Viewer): CircleWork => {
  const { title, heat } = findClub(post.club)!
  const { content, images = [], attachments, uid, circles_user_model: writer } = showPost(post, me)
  return {
    id: post.id,
    content,
    cover: images,
    files: attachments,
    charge_price: 0,
    writer: post.anonymous ? { id: uid ?? 0, nickname: writer?.name ?? '', avatar: '' } : personById(post.by),
    circle: { name: title, hots: heat },
  }
}
answer(news.worksCenterCircleList, (ask) => {
  const { me } = ask
  const own = posts.filter(
    (post) =>
      post.by === ask.number('uid') &&
      (isMine(post, me) ? isShown(post, me) : isShownOutside(post, me) && !post.anonymous),
  )
  return ok({ data: paged(ask, own, (post) => showCirclePost(post, ask.me)).data })
})

/** What the app calls its homes. */
const offers = { 出售: '二手房', 出租: '租房 租赁' }

/** What a search finds, by kind of result. */
function results(ask: Ask, title: string): Record<number, () => Found[]> {
  const { me } = ask
  const find = finder(title)
  const cards = (
    wanted: (item: Item) => unknown,
    show = (item: Item): unknown => showCard(item, me),
    fileNames = (_: Item): string[] => [],
  ) =>
    find(
      items.filter((item) => wanted(item) && isWanted(item, me)),
      (item) => [textOf(item, me), item.anonymous ? '' : userOf(item.by)?.nickname, ...fileNames(item)],
      show,
      (item) => titleOf(item, me),
    )
  const showUser = (user: User) => ({
    ...personOf(user),
    fans_sum: fansOf(user).length,
    is_follow: follows.has(me, user.id) ? 1 : 0,
  })
  const named = title.trim() && title !== city ? findPeople(title, me) : []
  return {
    [searchKind.video]: () => cards((item) => item.news_type === newsType.video),
    [searchKind.article]: () => cards((item) => item.news_type === newsType.article),
    [searchKind.micro]: () => cards((item) => item.news_type === newsType.micro || item.news_type === newsType.vote),
    [searchKind.post]: () =>
      find(
        posts.filter((post) => isShownOutside(post, me) && !post.clock),
        (post) => {
          const { title, introduction, themes } = findClub(post.club)!
          return [textFor(post, me), title, introduction, ...themes.map((theme) => theme.title)]
        },
        (post) => showCirclePost(post, me),
      ),
    [searchKind.topic]: () =>
      find(
        topicsWith('', me),
        (topic) => [topic.title],
        (topic) => topic,
      ),
    [searchKind.discussion]: () =>
      cards((item) => item.news_type === newsType.question || item.news_type === newsType.answer),
    [searchKind.home]: () => [
      ...find(
        rooms.filter(onShelf),
        ({ name, with_room, HX, LRLX, JYLX, BQ }) => {
          const offer = LRLX === '住宅' ? offers[JYLX] : '商办'
          return [name, placeText(findEstate(with_room)), HX, LRLX, JYLX, BQ, offer]
        },
        (room) => ({
          id: room.id,
          room_ershoufang_id: room.id,
          hand_house: roomCard(room, me),
          room_new_project_id: 0,
        }),
      ),
      ...find(
        estates.filter(isOnSale),
        (project) => [placeText(project), project.LPBQ, '新房'],
        (project) => ({
          id: project.id,
          room_ershoufang_id: 0,
          room_new_project_id: project.id,
          project: { ...estateCard(project), projectId: project.id },
        }),
      ),
    ],
    [searchKind.user]: () => [
      ...named.map((user) => ({ rank: 2, info: () => showUser(user) })),
      ...find(
        people.filter((user) => !isGone(user) && !apart(me, user) && !named.includes(user)),
        (user) => [user.profession, user.introduction],
        showUser,
      ),
    ],
    [searchKind.picture]: () => cards((item) => item.news_type !== newsType.video && item.cover.length),
    [searchKind.file]: () =>
      cards(
        (item) => item.news_type !== newsType.video && filesOf(item, me).length,
        (item) => ({ ...showCard(item, me), files: item.files }),
        (item) => item.files.map(fileName),
      ),
    [searchKind.agency]: () =>
      find(
        agencies.filter(isOpen),
        (agency) => [agency.PPMC, agency.mechanism_name, agency.mechanism_type],
        ({ uuid, avatar, PPMC }) => ({ uuid, avatar, PPMC }),
      ),
  }
}

/** The kinds that the mixed list leaves out, since their items also appear under other kinds. */
const repeating: number[] = [searchKind.picture, searchKind.file]
/** Results that contain everything the user typed come first: their rank is at least 2. They alternate between the
 *  kinds: the first result of each kind, then the second of each, and so on. The other results follow by rank. */
function ranked(kinds: ReturnType<typeof results>, wanted: number) {
  const rows = Object.entries(kinds).flatMap(([kind, list]) => {
    const type = Number(kind)
    return (wanted ? type === wanted : !repeating.includes(type))
      ? list().map((found, at) => ({ ...found, type, at }))
      : []
  })
  return best(rows).sort((a, b) => Math.min(b.rank, 2) - Math.min(a.rank, 2) || a.at - b.at)
}

const mentionable = (ask: Ask, title: string) =>
  title ? findPeople(title, ask.me).slice(0, 50) : recentlyMentioned(ask.user())

answer([common.homeSearch, common.searchInfos], (ask) => {
  const [title, type] = [ask.text('title'), ask.text('type')]
  if (type.startsWith('user')) return ok(mentionable(ask, title).map(personOf) as never[])
  return paged(ask, ranked(results(ask, title), Number(type)), ({ type, info }) => ({
    type,
    info: lightRow(info()) as never,
  }))
})

answer(news.searchRecommend, (ask) => {
  const found = finder(ask.text('search'))(
    items.filter((item) => isWanted(item, ask.me)),
    (item) => [textOf(item, ask.me)],
    (item) => showCard(item, ask.me),
    (item) => titleOf(item, ask.me),
  )
  return paged(ask, best(found), ({ info }) => lightRow(info()))
})

answer(news.searchTopList, () => ok(hotWords.map((title) => ({ title }))))
answer(news.searchFindList, () => ok({ find: suggestedWords.map((center) => ({ center })) }))
answer(common.getCommonDataList, (ask) => ok(entryOf(constants, ask.text('type')) ?? []))

// Topics

answer(news.newsTopicList, (ask) => ok(topicsWith(ask.text('title'), ask.me)))
answer(news.newsTopicPageList, (ask) =>
  paged(
    ask,
    topicsWith('', ask.me).toSorted((a, b) => b.usage_frequency - a.usage_frequency),
  ),
)
answer([news.topNewsList, news.topicNewsList], (ask) => {
  const filed = items.filter(
    (item) => isWanted(item, ask.me) && topicsOf(item, ask.me).some(({ id }) => id === ask.number('topic_id')),
  )
  return paged(ask, filed, (item) => lightRow({ ...showCard(item, ask.me), createdAt: stamp(item.at) }))
})
