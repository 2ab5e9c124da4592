/** Publishing and editing news items, and keeping drafts. */
import * as news from '../../../src/api/news'
import { isRichText, newsType } from '../../../src/model/news'
import {
  HIGHEST_PRICE,
  LONGEST_POLL_TITLE,
  LONGEST_VIDEO,
  SHORTEST_PAID,
  contentKind,
  pollOptions,
  viewScope,
  type RefusedText,
} from '../../../src/model/publish'
import { answer, refuse, type Ask } from '../../answers'
import { memberOf } from '../../data/agencies'
import { constants, refusedWords } from '../../data/choices'
import { linkIn } from '../../data/linkCards'
import { notify } from '../../data/events'
import { coinsOf, fenOf } from '../../../src/utils/money'
import {
  isPublished,
  itemOf,
  items,
  newItem,
  newPoll,
  tagOf,
  topicCalled,
  topicOf,
  type Item,
  type Tag,
} from '../../data/news'
import { plainBody, showCard } from '../../data/newsViews'
import { isMine, isShutOut, mayRead, ownsTag } from '../../data/newsRights'
import { userOf, type User } from '../../data/people'
import { endItem } from '../../data/postEndings'
import { DAY } from '../../data/seed'
import { actingAgency, demandStillMember } from '../../identity'
import { text, textUpTo } from '../../fields'
import { listOf, ownSources, recordOf } from '../../json'
import { done, ok, paged } from '../../lists'
import { callAt } from '../../timers'
import { anonymised } from '../../anonymousUploads'
import { demandLength } from '../circle/access'
import { ownItem } from '../feed/access'

/** The most entries in each of an item's lists, such as its topics or pictures. A huge list would block the server. */
const MOST_ENTRIES = 100
function texts(value: unknown): string[] {
  const sent = listOf(value).filter(Boolean)
  return sent.length <= MOST_ENTRIES ? sent.map(text) : refuse(422, '填写的内容过多')
}
const voteOptions = (ask: Ask) => texts(ask.arg.vote).filter((option) => option.trim())

export const ownTag = (ask: Ask, name: string): Tag | undefined => {
  const key = ask.text(name)
  if (!key) return undefined
  const tag = tagOf(key)
  return tag && ownsTag(tag, ask.user()) ? tag : refuse(404, '合集不存在')
}

const passagesIn = (text: string): RefusedText[] =>
  Object.entries(refusedWords).flatMap(([content, reason]) => (text.includes(content) ? [{ content, reason }] : []))

const flagged = (ask: Ask, item: Item) =>
  passagesIn(
    [item.title, plainBody(item), ask.text('vote_title'), ...voteOptions(ask), ...texts(ask.arg.topic)].join('\n'),
  )

const pollTitle = textUpTo(LONGEST_POLL_TITLE, `投票标题不能超过${LONGEST_POLL_TITLE}个字`)
const pollOption = textUpTo(pollOptions.longest, `投票选项不能超过${pollOptions.longest}个字`)
/** The editor sends the time at which the poll would end if it began now. But a poll begins when its item is published,
 *  perhaps later. So the server stores the poll's duration. */
function pollOf(ask: Ask, old: Item): Item['poll'] {
  if (ask.arg.vote === undefined || (old.poll && !old.draft)) return old.poll
  const options = voteOptions(ask).map(pollOption)
  if (!options.length) return undefined
  const title = pollTitle(ask.text('vote_title'))
  return newPoll(title, options, ask.number('vote_time', Date.now() + DAY) - Date.now())
}

const placeOf = (ask: Ask): Item['place'] =>
  ask.text('address_name')
    ? {
        address_name: ask.text('address_name'),
        address: ask.text('address'),
        longitude: ask.text('longitude'),
        latitude: ask.text('latitude'),
      }
    : undefined

function releaseOf(ask: Ask, old: Item): number {
  if (isPublished(old)) return old.at
  const time = Date.parse(ask.text('release_time').replace(' ', 'T'))
  return time > Date.now() ? time : Math.max(old.at, Date.now())
}

/** If the author edits an item after leaving the agency, the item is no longer in the agency's name. */
function agencyFor(ask: Ask, { draft, agency }: Item): number | undefined {
  if (draft) return actingAgency(ask) || undefined
  return memberOf(ask.me, agency) ? agency : undefined
}

function questionFor(ask: Ask): Item | undefined {
  const item = itemOf(ask.text('news'))
  return mayRead(item, ask.me) && item.news_type === newsType.question ? item : undefined
}

const textKinds: number[] = [newsType.article, newsType.micro, newsType.vote]
function kindOf(ask: Ask, { news_type: old }: Item): number {
  const sent = ask.number('news_type', old)
  return textKinds.includes(old) && textKinds.includes(sent) ? sent : old
}

function changed(ask: Ask, old: Item): Item {
  if (old.draft) demandStillMember(ask)
  const { arg } = ask
  const sent = <T>(name: string, value: () => T, otherwise: T): T => (arg[name] === undefined ? otherwise : value())
  const question = old.news_type === newsType.answer ? (questionFor(ask) ?? itemOf(old.question)) : undefined
  const item: Item = {
    ...old,
    news_type: kindOf(ask, old),
    title: mayRead(question, ask.me) ? question.title : ask.text('title', old.title),
    body: ask.longText('contnet', old.body),
    cover: sent('cover', () => texts(arg.cover), old.cover),
    files: sent('file', () => texts(arg.file), old.files),
    mentioned: sent('at_users', () => [...new Set(texts(arg.at_users).map(Number))], old.mentioned),
    classification: sent(
      'classification',
      () => constants.interest!.filter(({ value }) => texts(arg.classification).includes(value)),
      old.classification,
    ),
    outer_chain: sent('outer_chain', () => linkIn(recordOf(arg.outer_chain), ask.me, old.outer_chain), old.outer_chain),
    is_original: ask.number('is_original', old.is_original),
    label: ask.number('label', old.label),
    view_scope: ask.number('view_scope', old.view_scope),
    price: coinsOf(fenOf(Math.max(0, Math.min(HIGHEST_PRICE, ask.number('charge_price', old.price))))),
    anonymous: sent('anonymous', () => ask.number('anonymous') === 1, old.anonymous),
    room: sent('room', () => ask.text('room') || undefined, old.room),
    circle: ask.number('circle', old.circle) || undefined,
    activity: ask.text('activity', old.activity),
    tag: sent('user_tag_id', () => ownTag(ask, 'user_tag_id')?.id, old.tag),
    is_download: sent('is_download', () => ask.number('is_download') === 1, old.is_download),
    video_time: ask.number('video_time', old.video_time),
    question: question?.id,
    agency: agencyFor(ask, old),
    at: releaseOf(ask, old),
    draft: !isPublished(old) && ask.number('is_release', 1) === 0,
    place: sent('address_name', () => placeOf(ask), old.place),
    poll: pollOf(ask, old),
  }
  if (isRichText(item.news_type)) item.body = ownSources(item.body)
  else demandLength(item.body)
  if (!item.anonymous) return item
  const [cover, files] = [item.cover, item.files].map((keys) => keys.map(anonymised)) as [string[], string[]]
  return { ...item, cover, files, body: anonymised(item.body) }
}

const mayCharge = (user: User) => !!user.certified

function checkPrice(user: User, { price, news_type, video_time }: Item): void {
  if (!price) return
  if (!mayCharge(user)) refuse(422, '您暂未开通收费功能')
  if (news_type === newsType.video && video_time <= SHORTEST_PAID) refuse(422, '视频时长需要大于60秒才可发起付费')
}

function check(ask: Ask, item: Item, old: Item): void {
  const me = ask.user()
  const { poll } = item
  if (!item.title.trim() && !plainBody(item) && !item.cover.length) refuse(422, '请输入内容')
  if (item.is_original === contentKind.original && !me.card_name) refuse(422, '需要完成实名认证才可发布原创内容')
  // Only the writer's followers would see the item. So a reader could find the anonymous writer by following one person
  // after the other until the item appears.
  if (item.anonymous && item.view_scope === viewScope.followers) refuse(422, '匿名内容不能仅对粉丝公开')
  // An unchanged price may stay: readers already pay it.
  if (old.draft || item.price !== old.price || item.video_time !== old.video_time) checkPrice(me, item)
  if (item.video_time > LONGEST_VIDEO) refuse(422, '超过时长，不利观看！\n600s内的视频更好看！')
  if (recordOf(ask.arg.outer_chain).type && !item.outer_chain) refuse(422, '当前链接无效')
  const { fewest, most } = pollOptions
  if (poll && poll !== old.poll && (!poll.title || poll.options.length < fewest || poll.options.length > most))
    refuse(422, `投票需要标题和${fewest}到${most}个选项`)
  if (item.news_type !== newsType.answer || !old.draft) return
  const question = itemOf(item.question)
  if (!mayRead(question, me)) refuse(422, '问题不存在或已删除')
  if (isShutOut(question, me.id)) refuse(403, '由于提问者的设置，你无法回答')
}

function announce(item: Item): void {
  if (item.draft || !items.includes(item)) return
  if (!isPublished(item)) return callAt(item.at, () => announce(item))
  const asker = itemOf(item.question)?.by
  const recipients = new Set([asker ?? [], item.mentioned].flat())
  for (const id of recipients) {
    if (item.told?.includes(id) || !mayRead(item, userOf(id))) continue
    if (id === asker) notify('answer', item, id)
    else notify('mention', item, id)
    item.told = [...(item.told ?? []), id]
  }
}

/** Answers have their question's title as a topic. This gives them the new title: the old one may hold what the asker
 *  has taken back, and everybody can read it there, even if the question is for followers only. */
function renameTopic({ id, title }: Item, before: string): void {
  const renamed = (topic: number) => {
    if (topicOf(topic)?.title !== before) return topic
    return title.trim() ? topicCalled(title).id : []
  }
  for (const answer of items) if (answer.question === id) answer.topics = [...new Set(answer.topics.flatMap(renamed))]
}

function keep(ask: Ask, item: Item, values: Item): Item {
  const { title } = item
  Object.assign(item, values)
  if (item.title !== title) renameTopic(item, title)
  const titles = texts(ask.arg.topic).filter((title) => title.trim() && !passagesIn(title).length)
  if (ask.arg.topic !== undefined) item.topics = [...new Set(titles)].map((title) => topicCalled(title).id)
  if (items.includes(item)) items.splice(items.indexOf(item), 1)
  const older = items.findIndex(({ at }) => at <= item.at)
  items.splice(older < 0 ? items.length : older, 0, item)
  announce(item)
  return item
}

/** Makes the draft that holds a refused edit of an item. The item itself stays as it is. */
function draftBeside(item: Item): Item {
  const { news_type, by, poll } = item
  const { id, uuid, at, pinned, heat, reads, earlier } = newItem({ news_type, by })
  const own = { id, uuid, at, pinned, heat, reads, earlier, told: undefined, promote: undefined }
  const options = poll?.options.map(({ title }) => title)
  const fresh = poll && newPoll(poll.title, options!, poll.lasts)
  return { ...item, ...own, poll: fresh, draft: true, refused: true, editOf: item.id }
}

/** The caller's items that an earlier call with the same key (`writing`) has saved. The app sends a text again, with
 *  the same key, if the answer was lost. */
const madeOf = (ask: Ask): Item[] =>
  items.filter((item) => item.writings?.includes(ask.text('writing')) && isMine(item, ask.me))

/** Whether another phone or tab has changed the item since the caller last read it. */
function isChangedSince(ask: Ask, { writings = [] }: Item): boolean {
  const writing = ask.text('writing')
  const [last = ''] = writings
  return ![writing, ask.text('after', writings.includes(writing) ? writing : last)].includes(last)
}

/** A text that the text check refuses is stored as a draft. */
function store(ask: Ask, old: Item) {
  const writings = [...new Set([ask.text('writing'), ...(old.writings ?? [])])].filter(Boolean)
  const item = { ...changed(ask, old), writings }
  if (!item.draft) check(ask, item, old)
  const errorMsg = item.draft && !item.refused ? [] : flagged(ask, item)
  const refused = errorMsg.length > 0
  if (item.draft) return { uuid: keep(ask, old, { ...item, refused }).uuid, errorMsg: [] }
  const refusedEdits = items.filter((one) => one.refused && one.editOf === old.id)
  const made = madeOf(ask).filter((one) => !isChangedSince(ask, one))
  const drafts = [...made, ...refusedEdits].filter((one) => one.draft && one !== old)
  if (refused) {
    const draft = old.draft ? old : (drafts[0] ?? draftBeside(old))
    const { uuid } = keep(ask, draft, { ...changed(ask, draft), writings: writings.slice(0, 1), draft: true, refused })
    return { uuid, errorMsg }
  }
  drafts.forEach(endItem)
  return { uuid: keep(ask, old, { ...item, refused, editOf: undefined }).uuid, errorMsg }
}

answer(news.homeCreate, (ask) => {
  const news_type = ask.number('news_type')
  if (!Object.values<number>(newsType).includes(news_type)) refuse(422, '不支持该内容类型')
  const source = itemOf(ask.text('edits'))
  const existing = [...madeOf(ask), ...(source && isMine(source, ask.me) ? [source] : [])]
  const newer = existing.filter((item) => isChangedSince(ask, item))
  const publishes = ask.number('is_release', 1) !== 0
  if (publishes && newer.some(({ draft }) => !draft))
    refuse(422, '这篇内容已在别处发布或修改。可以先存草稿，核对后再发布')
  // This text must not overwrite a draft that another phone or tab has changed in the meantime.
  const own = existing.filter((item) => !item.draft || !newer.includes(item))
  // A draft may contain an edit of a published item.
  const work = itemOf(existing[0]?.editOf) ?? own[0]
  // Saving a scheduled item as a draft cancels its publication.
  const waits = work && !work.draft && !isPublished(work)
  const old = waits || publishes ? work : own.find(({ draft }) => draft)
  const editOf = work?.draft ? undefined : work?.id
  const { uuid, errorMsg } = store(ask, old ?? newItem({ news_type, by: ask.user().id, draft: true, editOf }))
  return { ...done, uuid, errorInfo: errorMsg.length ? '内容未通过审核' : '', errorMsg }
})

answer(news.homeCompile, (ask) => {
  const { uuid, errorMsg } = store(ask, ownItem(ask, ask.text('new')))
  return errorMsg.length ? refuse(422, '未通过审核，含有敏感内容', { data: errorMsg }) : { ...done, uuid }
})

function remove(ask: Ask, key: string) {
  endItem(ownItem(ask, key))
  return done
}
answer(news.delectNews, (ask) => {
  const item = ownItem(ask, ask.text('type'))
  // If another tab has published or changed the draft since, it stays.
  return ask.arg.draft && (!item.draft || isChangedSince(ask, item)) ? done : remove(ask, item.uuid)
})
answer(news.delectNewsList, (ask) => remove(ask, ask.text('news_id')))

answer(news.draftsList, (ask) => {
  const me = ask.user()
  const drafts = items.filter((item) => item.draft && isMine(item, me))
  return paged(ask, drafts, (item) => showCard(item, me))
})

answer(news.checkCanPay, (ask) => ok(mayCharge(ask.user())))
answer(news.createrPay, (ask) => {
  const item = ownItem(ask, ask.text('news_lists_id'))
  const price = ask.number('charge_price')
  if (price < 0 || price > HIGHEST_PRICE) refuse(422, '价格应在0到200之间')
  checkPrice(ask.user(), { ...item, price })
  Object.assign(item, { price: coinsOf(fenOf(price)), agency: agencyFor(ask, item) })
  return done
})
