/** The search over all content, and the words that it suggests. */
import * as news from '../../../src/api/news'
import * as common from '../../../src/api/public'
import type { CircleWork } from '../../../src/model/creator'
import { newsType } from '../../../src/model/news'
import { searchKind } from '../../../src/model/search'
import { answer, type Ask } from '../../answers'
import { agencies, isOpen } from '../../data/agencies'
import { entryOf } from '../../json'
import { personById, type Viewer } from '../../samples/cast'
import { personOf } from '../../data/agencyViews'
import { isShownOutside, isShown, posts } from '../../data/circlePosts'
import { isMine } from '../../data/circleRights'
import { findClub } from '../../data/circles'
import type { Post } from '../../data/circleTypes'
import { showPost, textFor } from '../../data/circleViews'
import { constants, suggestedWords, hotWords } from '../../data/choices'
import { items, topics, type Item, type NewsTopic } from '../../data/news'
import { bodyOf, filesOf, plainBody, showCard } from '../../data/newsViews'
import { isListedFor, isWanted, titleOf, topicsOf } from '../../data/newsRights'
import { isGone, people, userOf } from '../../data/people'
import { estates, findEstate, placeText } from '../../data/projects'
import { estateCard } from '../../data/projectViews'
import { apart, fansOf, follows } from '../../data/relations'
import { isOnSale, onShelf, rooms } from '../../data/rooms'
import { roomCard } from '../../data/roomViews'
import { stamp } from '../../data/seed'
import { ok, paged } from '../../lists'
import { findPeople, recentlyMentioned } from '../profile/people'

/** All content is about this city, so its name finds everything. */
const city = '厦门'

const figures: Record<string, number> = { 一: 1, 两: 2, 二: 2, 三: 3, 四: 4, 五: 5, 六: 6, 七: 7, 八: 8, 九: 9 }
/** Writes the number of rooms as listings do: "三房两厅" becomes "3室2厅". */
const plain = (text: string) =>
  text
    .toLowerCase()
    .replace(/[一两二三四五六七八九](?=[室房居厅卫])/g, (figure) => `${figures[figure]}`)
    .replace(/(?<=\d)(居室|[房居])/g, '室')

const matcher = (title: string) => {
  // "思明3室2厅" means three words.
  const words = plain(title)
    .replace(/\d+[室厅卫]/g, ' $&')
    .split(/\s+/)
    .filter(Boolean)
  return (...texts: (string | undefined)[]) => {
    const text = plain([city, ...texts].join(' '))
    return words.every((word) => text.includes(word))
  }
}

/** Leaves out what the viewer would have to pay for: searches for one word after another would reveal it. */
const textOf = (item: Item, me: Viewer) =>
  [
    titleOf(item, me),
    plainBody({ ...item, body: bodyOf(item, me) }),
    ...topicsOf(item, me).map(({ title }) => title),
  ].join(' ')

const proposed = new Set(topics)
/** Finds the `proposed` topics and those of items that the reader can see. Any other topic may be the title of a hidden
 *  question. */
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

type Found = () => unknown

/** What a search finds, by kind of result. Records are built only for the page that is shown. */
function results(ask: Ask, title: string): Record<number, Found[]> {
  const { me } = ask
  const fits = matcher(title)
  // Items with the words in their title come first.
  const found = items
    .filter((item) => isWanted(item, me) && fits(textOf(item, me), item.anonymous ? '' : userOf(item.by)?.nickname))
    .toSorted((a, b) => Number(fits(titleOf(b, me))) - Number(fits(titleOf(a, me))))
  const named = title.trim() && title !== city ? findPeople(title, me) : []
  const alike = people.filter(
    (user) => !isGone(user) && !apart(me, user) && !named.includes(user) && fits(user.profession, user.introduction),
  )
  const cards = (wanted: (item: Item) => unknown) =>
    found.filter(wanted).map(
      (item): Found =>
        () =>
          showCard(item, me),
    )
  return {
    [searchKind.video]: cards((item) => item.news_type === newsType.video),
    [searchKind.article]: cards((item) => item.news_type === newsType.article),
    [searchKind.micro]: cards((item) => item.news_type === newsType.micro),
    [searchKind.post]: posts
      .filter((post) => {
        const { title, introduction, themes } = findClub(post.club)!
        const subjects = themes.map((theme) => theme.title)
        return isShownOutside(post, me) && !post.clock && fits(textFor(post, me), title, introduction, ...subjects)
      })
      .map((post) => () => showCirclePost(post, me)),
    [searchKind.topic]: topicsWith('', me)
      .filter((topic) => fits(topic.title))
      .map((topic) => () => topic),
    [searchKind.discussion]: cards(
      (item) => item.news_type === newsType.question || item.news_type === newsType.answer,
    ),
    [searchKind.home]: [
      ...rooms
        .filter(
          (room) =>
            onShelf(room) &&
            fits(room.name, placeText(findEstate(room.with_room)), room.HX, room.LRLX, room.JYLX, room.BQ),
        )
        .map((room) => () => ({
          id: room.id,
          room_ershoufang_id: room.id,
          hand_house: roomCard(room, me),
          room_new_project_id: 0,
        })),
      ...estates
        .filter((project) => isOnSale(project) && fits(placeText(project), project.LPBQ))
        .map((project) => () => ({
          id: project.id,
          room_ershoufang_id: 0,
          room_new_project_id: project.id,
          project: { ...estateCard(project), projectId: project.id },
        })),
    ],
    [searchKind.user]: [...named, ...alike].map((user) => () => ({
      ...personOf(user),
      fans_sum: fansOf(user).length,
      is_follow: follows.has(me, user.id) ? 1 : 0,
    })),
    [searchKind.picture]: cards((item) => item.news_type !== newsType.video && item.cover.length),
    [searchKind.file]: found
      .filter((item) => item.news_type !== newsType.video && filesOf(item, me).length)
      .map((item) => () => ({ ...showCard(item, me), files: item.files })),
    [searchKind.agency]: agencies
      .filter((agency) => isOpen(agency) && fits(agency.PPMC, agency.mechanism_name, agency.mechanism_type))
      .map(({ uuid, avatar, PPMC }) => () => ({ uuid, avatar, PPMC })),
  }
}

/** An item with pictures or files is also found among the items of its own kind, so the mixed list leaves these two
 *  out. */
const repeating: number[] = [searchKind.picture, searchKind.file]
/** Mixes the kinds: the first result of each, then the second of each, and so on. */
function mixed(kinds: Record<number, Found[]>) {
  const lists = Object.entries(kinds).filter(([kind, list]) => list.length && !repeating.includes(Number(kind)))
  const longest = Math.max(0, ...lists.map(([, list]) => list.length))
  return Array.from({ length: longest }, (_, at) =>
    lists.flatMap(([kind, list]) => (list[at] ? [{ type: Number(kind), info: list[at] }] : [])),
  ).flat()
}

const mentionable = (ask: Ask, title: string) =>
  title ? findPeople(title, ask.me).slice(0, 50) : recentlyMentioned(ask.user())

answer([common.homeSearch, common.searchInfos], (ask) => {
  const [title, type] = [ask.text('title'), ask.text('type')]
  if (type.startsWith('user')) return ok(mentionable(ask, title).map(personOf) as never[])
  const kinds = results(ask, title)
  const rows = Number(type) ? (kinds[Number(type)] ?? []).map((info) => ({ type: Number(type), info })) : mixed(kinds)
  return paged(ask, rows, (row) => ({ type: row.type, info: row.info() as never }))
})

answer(news.searchRecommend, (ask) => {
  const fits = matcher(ask.text('search'))
  const found = items.filter((item) => isWanted(item, ask.me) && fits(textOf(item, ask.me)))
  return paged(ask, found, (item) => showCard(item, ask.me))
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
  return paged(ask, filed, (item) => ({ ...showCard(item, ask.me), createdAt: stamp(item.at) }))
})
