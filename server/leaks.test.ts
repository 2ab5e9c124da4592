/** What callers must not find out or be able to do. */
import sharp from 'sharp'
import { expect, it } from 'vitest'
import * as broker from '../src/api/broker'
import * as circle from '../src/api/circle'
import * as commodity from '../src/api/commodity'
import * as download from '../src/api/download'
import * as lookup from '../src/api/lookup'
import { mechanismInviteInfo } from '../src/api/mechanism'
import * as mine from '../src/api/mine'
import * as news from '../src/api/news'
import * as payment from '../src/api/payment'
import * as common from '../src/api/public'
import * as room from '../src/api/room'
import { getShop } from '../src/api/shopOrder'
import * as user from '../src/api/user'
import { issueTicket } from './tickets'
import { as } from './as'
import { agencyOf, memberOf, members } from './data/agencies'
import { membershipsOf } from './data/agencyViews'
import { chatBetween, addMessage } from './data/chats'
import { addPost, addRemark, findPost } from './data/circlePosts'
import { showPost } from './data/circleViews'
import { clubs, createClub, addMembership, membershipIn } from './data/circles'
import { addComment } from './data/comments'
import { askFriend } from './data/groups'
import { addViewing, clients } from './data/customers'
import { messages, wordsOf } from './data/messages'
import { wareFor, wares } from './data/wares'
import { purseOf } from './data/wallets'
import { newsType } from '../src/model/news'
import type { Membership } from '../src/model/user'
import type { OrderKind } from '../src/tables/money'
import { fenOf } from '../src/utils/money'
import { watermarkSuffix } from '../src/utils/watermark'
import { isPublished, items, newItem, newTag, topicCalled } from './data/news'
import { plainBody, showCard } from './data/newsViews'
import { isWanted } from './data/newsRights'
import { people, userOf } from './data/people'
import { block, endClubMembership, endItem } from './data/postEndings'
import { estateComments, estates, questions } from './data/projects'
import { nextCommentId } from './data/projectTypes'
import { follows, mentionedUsers } from './data/relations'
import { agentReviews } from './data/roomRecords'
import { onShelf, rooms, rowOf, rows } from './data/rooms'
import { demandUseful, placeSale } from './data/orders'
import { markPaid } from './data/payments'
import { files, storedFiles } from './files'
import { issueCredential, startSession } from './sessions'
import { uploads } from './uploads'

const reader = people[0]!
/**
 * Person 1 is `people[0]`, so `call` acts as `reader`. Both are shared by the whole file, which is
 * why some tests undo blocks and status changes at their end.
 */
const call = as(1)
/**
 * Changes an existing item in place: the first published one that is free, signed, readable for
 * guests and not by `reader`. The callers below set a price or `anonymous`, so the changed item no
 * longer matches the search and the next call gets a different one.
 */
const itemLike = (changes: Partial<(typeof items)[0]>) =>
  Object.assign(
    items.find(
      (item) =>
        isPublished(item) && isWanted(item, undefined) && !item.price && !item.anonymous && item.by !== reader.id,
    )!,
    changes,
  )

const order = (commodity: string | number) => call(payment.placeOrder, { commodity, pay_type: 'balance' })
/**
 * Takes the answer of `order` instead of placing the order itself, so that a test can change a
 * price or a circle between ordering and paying. The payment password goes first, in a request of
 * its own.
 */
async function pay({ body }: Awaited<ReturnType<typeof order>>) {
  await call(payment.inspectPassWord, { password: '123456' })
  return call(payment.userBalancePay, { order_number: body.data.system_order, callback: '' })
}

it('stores the same nickname that it has checked', async () => {
  await as(4)(user.useredit, { nickname: 123 as never })
  expect(people[3]!.nickname).toBe('123')
  // `\u202E` would reverse the text after it, for example in notices with this nickname.
  await as(4)(user.useredit, { nickname: '\u202E知通\n👨‍👩‍👧' })
  // The line break is gone as well, but the invisible joiners within the family emoji must stay.
  // Without them, it would fall apart into three separate faces.
  expect(people[3]!.nickname).toBe('知通👨‍👩‍👧')
  // Editing the card in an agency also changes the nickname.
  const { uuid } = membershipsOf(people[1]!)[0]!
  const rename = async (nickname: string) =>
    (await as(2)(user.updataMechanismUser, { mechanism: uuid, nickname })).status
  // Seventeen characters are too many, and that request must leave the name alone. The second name
  // is accepted, but stored without its control character.
  expect([await rename('名'.repeat(17)), await rename('\u202E林晓雯')]).toEqual([422, 200])
  expect(people[1]!.nickname).toBe('林晓雯')
})

it('keeps the text, the pictures and the attachments of paid items out of cards and searches', async () => {
  const post = itemLike({
    news_type: 2,
    price: 5,
    title: '独家',
    body: '开头的话很长，结论在最后',
    files: ['secret.pdf'],
    cover: ['first.jpg', 'second.jpg'],
  })
  // The card may show how the text begins, but neither the conclusion at its end nor any cover
  // after the first.
  expect(JSON.stringify(showCard(post, undefined))).not.toMatch(/结论|second/)
  // The author isn't subject to the price and gets the whole text in the same field.
  expect(showCard(post, userOf(post.by)).priveiw).toBe(post.body)
  const found = await as(0)(common.homeSearch, { params: { title: '独家', type: 10 } } as never)
  // An error answer wouldn't contain the file name either, so the next check means something only
  // if the search has succeeded.
  expect(found.status).toBe(200)
  expect(JSON.stringify(found.body)).not.toContain('secret.pdf')
})

it('sells at the current price, both for the order and for the payment', async () => {
  const item = itemLike({ price: 1 })
  // The ware keeps the price at which it was made. When the item then goes from 1 to 200, this
  // ware is out of date, and so is any order placed for it.
  const { id } = wareFor({ kind: 'NEWS_BUY', name: '', about: item.uuid, price: fenOf(1) })
  const early = await order(id)
  item.price = 200
  // A new order for the old ware is refused, and so is the payment of `early`, which was placed
  // while the price was still right. Checking only when an order is placed would let buyers keep a
  // low price in reserve.
  expect([(await order(id)).status, (await pay(early)).status]).toEqual([422, 422])
})

it('sells no membership in a closed circle, and refunds an applicant who is removed', async () => {
  // Any paid circle that `reader` hasn't joined will do. It gets a new owner, who may or may not
  // be a member already, so the code below adds the membership if needed and sets the role in both
  // cases.
  const club = clubs.find((one) => one.price && !membershipIn(one.id, reader.id))!
  Object.assign(club, { price: 1, owner: people[2]!.id })
  Object.assign(club.config, { is_approve: 1, joining_method: 2, no_new_join: 0 })
  if (!membershipIn(club.id, club.owner)) addMembership(club, club.owner, 1)
  membershipIn(club.id, club.owner)!.role = 1
  const { id } = (await call(circle.circleJoin, { circles_id: club.id, join_type: 1 })).body.data
  // Ordered while the circle still accepts members. The order is paid twice below: once in vain
  // while the circle is closed, and once with success after it has opened again.
  const early = await order(id)

  club.config.no_new_join = 1
  expect([(await order(id)).status, (await pay(early)).status]).toEqual([403, 403])

  club.config.no_new_join = 0
  const before = purseOf(reader).coins
  await pay(early)
  // The price of 1 costs 100 coins, because the purse counts in hundredths.
  expect(purseOf(reader).coins).toBe(before - 100)
  // Since the circle approves its members, the payer is only an applicant at this point. Removing
  // the applicant must give back all 100 coins.
  await as(3)(circle.circleUserRemove, { circles_id: club.id, uid: reader.id })
  expect(purseOf(reader).coins).toBe(before)
})

it('blocks an anonymous author without revealing the name', async () => {
  const item = itemLike({ anonymous: true })
  // The request names the item and not its author, whom the caller doesn't know.
  await call(news.userBlock, { new: item.uuid } as never)
  const [entry] = (await call(mine.blackUserList, {})).body.data
  expect(entry).toMatchObject({ nickname: '匿名用户', uid: 0 })
  // The entry needs an id by which the block can be lifted, but the author's own id would give the
  // name away. It therefore has an id of a different kind, which `blackUserCancel` accepts further
  // down.
  expect(entry!.id).not.toBe(item.by)
  expect(isWanted(item, reader)).toBe(false)
  await call(mine.blackUserCancel, { id: entry!.id })
  expect(isWanted(item, reader)).toBe(true)
})

it('finds nothing by words that the caller can’t read, and no users by phone number for guests', async () => {
  const author = people[1]!
  // The filler is four characters long and repeated 40 times, so the search word comes after 160
  // characters, too late for a short preview. A match would tell the caller something about the
  // part that has to be paid for.
  const paid = newItem({
    news_type: 0,
    by: author.id,
    price: 5,
    title: '收费文章',
    body: `${'开头的话'.repeat(40)}暗语甲`,
  })
  items.unshift(paid)
  const closed = createClub({ title: '付费圈', avatar: '', themes: [], price: 99, pay_type: 2, owner: author.id })
  addPost({ club: closed.id, by: author.id, content: `${'开头的话'.repeat(40)}密文乙` })
  const hidden = createClub({ title: '隐身圈', avatar: '', themes: [], price: 0, pay_type: 2, owner: author.id })
  // This circle is kept out of the search altogether, so its post needs no filler: not even the
  // opening words may be found.
  hidden.config.search_user = 0
  addPost({ club: hidden.id, by: author.id, content: '哑谜丙' })
  const found = async (asker: number, title: string) =>
    (await as(asker)(common.homeSearch, { params: { title } } as never)).body.data.length
  // Asks as a guest, as another user and as the author. The author's single hit proves that the
  // word can be found at all, so the two zeros aren't due to a broken search.
  for (const word of ['暗语甲', '密文乙', '哑谜丙'])
    expect([word, await found(0, word), await found(1, word), await found(2, word)]).toEqual([word, 0, 0, 1])
  // A signed-in user finds the author by phone number, while a guest gets an empty list here and a
  // 401 from the direct lookup.
  expect([await found(0, author.phone), await found(1, author.phone)]).toEqual([0, 1])
  expect((await as(0)(lookup.getPhoneUserInfo, { phone: author.phone } as never)).status).toBe(401)
})

it('reveals the author of an anonymous item neither by addresses nor by totals', async () => {
  const question = newItem({ news_type: 3, by: people[6]!.id, title: '问' })
  items.unshift(question)
  storedFiles.set('1002/news/abc123.jpg', { body: new Uint8Array(1), type: 'image/jpeg' })
  const home = async (who: number) =>
    (await as(who)(news.getPersonalHomeInfo, { uid: people[1]!.id } as never)).body.data
  const total = async () => (await home(0)).fabulous
  const before = await total()
  // Both parts of this address point to the author: the path starts with the uploader's id, and
  // the suffix is made from the nickname.
  const picture = `1002/news/abc123.jpg${watermarkSuffix(people[1]!.nickname)}`
  const hosts = ['', 'http://127.0.0.1', 'https://api.example.com:8443']
  const shows = (key: string) => hosts.map((host) => `<img src="${host}/oss/${key}">`).join('')
  const contnet = shows(picture)
  const form = { news_type: 4, news: question.uuid, contnet, cover: [picture], anonymous: 1 }
  const { uuid } = (await as(2)(news.homeCreate, form as never)).body as unknown as { uuid: string }
  const [item] = items.filter((one) => one.uuid === uuid)
  // With this much heat, the author's total would visibly jump if the anonymous item counted
  // towards it. Comparing the total before and after would then be enough to find the author.
  item!.heat = 500
  const collection = newTag('没有署名的', people[1]!.id)
  item!.tag = collection.id
  // The author's collection now holds nothing but the anonymous item. Guests must not see it on
  // the author's page, since opening it would connect the two, while the author still does.
  expect([(await home(0)).tag, (await home(2)).tag]).toEqual([[], [collection]])
  // The picture has moved to an address without the user's id. The file must exist under the new
  // key too, or the item would show a broken picture.
  expect(item!.cover[0]).toMatch(/^unsigned\//)
  expect(item!.body).toBe(shows(item!.cover[0]!))
  expect(storedFiles.has(item!.cover[0]!)).toBe(true)
  expect(await total()).toBe(before)
  const asked = addPost({ club: clubs[0]!.id, by: people[1]!.id, type: 2, content: '匿名问圈主', anonymous: true })
  // The author gets the real `uid` and can thus recognise the post as their own, whereas another
  // user gets 0. The displayed name and avatar are the anonymous ones for both.
  for (const [viewer, uid] of [
    [people[1], people[1]!.id],
    [people[2], 0],
  ] as const)
    expect(showPost(asked, viewer)).toMatchObject({ uid, circles_user_model: { name: '匿名成员', avatar: '' } })
})

it('shows an anonymous item the same way to followers of its author', async () => {
  const form = { news_type: 3, title: '匿名问', contnet: '如题', anonymous: 1 as const }
  // An anonymous item can't be limited to followers (`view_scope` 3), because whoever is able to
  // open it would know that its author is among the people they follow.
  expect((await as(2)(news.homeCreate, { ...form, view_scope: 3 } as never)).status).toBe(422)
  const { uuid } = (await as(2)(news.homeCreate, form as never)).body as unknown as { uuid: string }
  people[1]!.comment_user = 1
  // Reads the same item as the same person, with only the follow switched on or off in between.
  const seen = async (follow: boolean) => {
    follows.set(people[8]!, people[1]!.id, follow)
    return (await as(9)(news.particulars, { new: uuid })).body
  }
  // Compares the whole answers and not selected fields. A reader could follow one person after
  // another and watch for a change, so not even a minor field may depend on the follow.
  expect(await seen(true)).toEqual(await seen(false))
  people[1]!.comment_user = 0
})

it('shows the question above an answer only to users who may open it', async () => {
  const asked = newItem({ news_type: 3, by: people[6]!.id, title: '粉丝们怎么看', body: '只给粉丝看', view_scope: 3 })
  // The answer carries a topic with the same words as the question's title. The title could
  // therefore reach a reader in three ways: through the question, the answer's copy of the title,
  // and the topic.
  const topics = [topicCalled(asked.title).id]
  const answered = newItem({
    news_type: 4,
    by: people[7]!.id,
    title: asked.title,
    body: '答',
    question: asked.id,
    topics,
  })
  items.unshift(asked, answered)
  const read = async (who: number) => JSON.stringify((await as(who)(news.particulars, { new: answered.uuid })).body)
  // Kept as a separate string, since the edit in the next line changes `asked.title`. The answer
  // was created with the old wording, which must stay hidden just like the new one.
  const firstTitle = asked.title
  await as(7)(news.homeCompile, { new: asked.uuid, title: '老粉怎么看' } as never)
  expect(await read(0)).not.toContain(firstTitle)
  // The guest sees neither title nor text, but the question's author, person 7, sees both. This
  // shows that they are withheld from certain readers and not simply missing from the answer.
  for (const text of [asked.title, asked.body])
    expect([(await read(0)).includes(text), (await read(7)).includes(text)]).toEqual([false, true])
  // Opening the question itself gives a 404 that says only followers can see it, again without the
  // title.
  const refusal = await as(0)(news.particulars, { new: asked.uuid })
  expect([refusal.status, JSON.stringify(refusal.body)]).toEqual([404, expect.stringContaining('仅粉丝可见')])
  // Deleting the question doesn't reveal it either.
  endItem(asked)
  expect(await read(0)).not.toContain(asked.title)
})

it('lists no topic of which the reader can’t open a single item', async () => {
  const form = { news_type: 3, contnet: '', is_original: 0 }
  // Each question gets a topic of its own, named like its title, so that a listed topic can be
  // traced to exactly one item.
  const write = (title: string, more: object) =>
    call(news.homeCreate, { ...form, title, topic: [title], ...more } as never)
  await write('要不要离职', { is_release: 0 })
  await write('要不要搬家', { is_release: 1, view_scope: 3 })
  await write('要不要买房', { is_release: 1 })
  const found = async (who: number) =>
    (await as(who)(news.newsTopicList, { params: { title: '要不要' } })).body.data.map(({ title }) => title)
  // The guest finds only the topic of the public question. The author also finds that of the
  // question for followers, but not that of the draft.
  expect([await found(0), await found(1)]).toEqual([['要不要买房'], ['要不要搬家', '要不要买房']])
})

it('reveals no title or topic of a draft to users who answer or open it', async () => {
  const topic = topicCalled('草稿的话题').id
  const draft = newItem({ news_type: 3, by: people[6]!.id, title: '还没想好的标题', draft: true, topics: [topic] })
  items.unshift(draft, newItem({ news_type: 0, by: people[6]!.id, title: '同一话题', topics: [topic] }))
  // Recommendations are chosen by shared topics. If another user got the published item with the
  // same topic, the result would reveal what the draft is about, so only its author, person 7,
  // gets it.
  const near = async (who: number) =>
    JSON.stringify((await as(who)(news.homeRecommend, { news: draft.uuid } as never)).body)
  expect([(await near(1)).includes('同一话题'), (await near(7)).includes('同一话题')]).toEqual([false, true])
  // An answer that is itself a draft may refer to an unpublished question, but must not show its
  // title. Publishing such an answer is refused with 422.
  const form = { news_type: 4, news: draft.uuid, contnet: '答', is_release: 0 } as const
  const { uuid } = (await call(news.homeCreate, form as never)).body as unknown as { uuid: string }
  expect(JSON.stringify((await call(news.particulars, { new: uuid })).body)).not.toContain(draft.title)
  expect((await call(news.homeCreate, { ...form, is_release: 1 } as never)).status).toBe(422)
})

it('hides everything that a blocked user writes', async () => {
  const [blocker, other] = [people[6]!, people[7]!]
  // Within this test, `mine` is the blocker's caller and hides the imported module of that name.
  // Calls from `src/api/mine` therefore can't be made here.
  const [mine, theirs] = [as(7), as(8)]
  follows.set(other, blocker.id, true)
  const item = newItem({ news_type: 0, by: blocker.id, title: '一篇', body: '正文' })
  const question = newItem({ news_type: 3, by: blocker.id, title: '一问' })
  items.unshift(item, question)
  await theirs(news.homeLike, { new: item.uuid, type: 'comment', message: '先说一句' } as never)
  const [first] = (await theirs(news.homeComment, { new: item.uuid })).body.data
  // A third person replies below the comment of the user who is about to be blocked. The reply
  // must survive when the comment above it disappears.
  addComment({ on: item.id, by: people[8]!.id, text: '别人的回复', parent: first!.id })
  // Used before and after the block: the same request has to succeed the first time and be refused
  // the second time.
  const reply = () =>
    theirs(news.homeCreate, { title: '', contnet: '先答一句', news_type: 4, is_release: 1, news: question.uuid })
  expect((await reply()).status).toBe(200)
  const notices = async () => JSON.stringify((await mine(user.noticeMessageList, { type: 'call_me' } as never)).body)
  expect(await notices()).toContain('先说一句')
  askFriend(blocker, other, 1)
  addMessage(chatBetween(blocker, other), other, { messageType: 1, content: '在吗', chatNo: '' })
  const unread = async () => (await mine(user.messageCountNum)).body.data.chat
  const chats = await unread()
  await mine(lookup.userBlockNews, { block_uid: other.id })
  expect(await notices()).not.toContain('先说一句')
  // Exactly one chat had an unread message from the blocked user, so the count drops by one.
  // Otherwise, the blocker would see a number that no visible chat explains.
  expect(await unread()).toBe(chats! - 1)
  const friends = async (who: typeof mine) => (await who(user.mobileContacts)).body.list.map((one) => one.im_user_id)
  expect(await friends(mine)).not.toContain(other.id)
  // The friendship disappears on both sides, although only one of them has blocked the other.
  expect(await friends(theirs)).not.toContain(blocker.id)
  expect(follows.has(other, blocker.id)).toBe(false)
  // The number of notices is compared as well as the status, because a refused comment could still
  // have sent its notice.
  const heard = messages.length
  const more = await theirs(news.homeLike, { new: item.uuid, type: 'comment', message: '你看不到' } as never)
  expect([more.status, messages.length]).toEqual([403, heard])
  const seenBy = async (who: typeof mine) => JSON.stringify((await who(news.homeComment, { new: item.uuid })).body)
  // The blocked user keeps seeing their own comment, while the blocker and other readers don't.
  // This differs from answers to a question, which other readers continue to see, as checked
  // below.
  expect(await seenBy(theirs)).toContain('先说一句')
  expect(await seenBy(as(9))).not.toContain('先说一句')
  // Other people's replies to the blocked user stay visible.
  for (const who of [mine, theirs, as(10)]) expect(await seenBy(who)).toContain('别人的回复')
  const thread = async (who: typeof mine) => JSON.stringify((await who(news.particulars, { new: question.uuid })).body)
  expect([(await reply()).status, await thread(theirs)]).toEqual([403, expect.stringContaining('先答一句')])
  // The question tells a blocked user in advance that an answer would be refused.
  expect(await thread(theirs)).toContain('"is_shut_out":1')
  expect(await thread(mine)).not.toContain('先答一句')
  // Other readers still see the blocked user's answer.
  expect(await thread(as(9))).toContain('先答一句')
  expect(JSON.stringify((await mine(news.commentTypeList, { type: 1 } as never)).body)).not.toContain('先说一句')
  const befriend = async (who: typeof mine, uuid: number) =>
    (await who(user.addFriends, { uuid } as never)).body.message
  // Both requests fail, but only the blocker is told why. The blocked user gets a neutral message
  // that doesn't mention the block.
  expect([await befriend(theirs, blocker.id), await befriend(mine, other.id)]).toEqual([
    '无法添加该用户',
    '无法添加该用户：你已拉黑对方',
  ])
  const group = await theirs(user.checktest, { name: '群', userList: JSON.stringify([String(blocker.id)]) } as never)
  // The answer holds a list as JSON text, and stringifying it again puts a backslash before each
  // inner quote. An id at the end of a quoted entry is hence followed by a backslash and a quote,
  // which is what the check looks for.
  expect(JSON.stringify(group.body)).not.toContain(`${blocker.id}\\"`)

  // A home on the shelf (status 5) whose agent is person 2. A like turns the visitor into a lead
  // of that agent, so blocking has to clean up this list too.
  const home = rows.find(({ room, status, keeper }) => room && status === 5 && keeper === people[1]!.id)!
  const leads = async () => JSON.stringify((await as(2)(broker.clientActionList, {})).body)
  await theirs(room.secondRoomOperate, { id: home.room!.id, type: 'like' })
  expect(await leads()).toContain(other.nickname)
  await as(2)(lookup.userBlockNews, { block_uid: other.id })
  expect(await leads()).not.toContain(other.nickname)
})

it('hides a blocked user from suggestions, answers and lists of works', async () => {
  const [blocker, other] = [people[11]!, people[12]!]
  const [question] = questions
  question!.replies.push({ id: nextCommentId(), by: other.id, content: '我来回答', created_at: '' })
  const asked = newItem({ news_type: 3, by: people[13]!.id, title: '问' })
  const tag = newTag('合集', other.id).id
  const outer_chain = { type: 'jd', url: 'https://a.cn' } as const
  // One answer serves three of the pages below: it belongs to the question, lies in the collection
  // `tag`, and has a link for the list of links.
  items.unshift(newItem({ news_type: 4, by: other.id, body: '答', question: asked.id, tag, outer_chain }), asked)
  mentionedUsers.set(blocker, other.id, true)
  const open = clubs.find((one) => !one.price && one.config.search_user)!
  addPost({ club: open.id, by: other.id, content: '四处可见' })
  createClub({ title: '自己的圈', avatar: '', themes: [], price: 0, pay_type: 2, owner: other.id })
  // Returns one boolean for each of the nine pages, in the order of the calls: whether the page
  // contains the nickname of `other`.
  const seen = async () => {
    const answers = await Promise.all([
      as(12)(circle.circleList, { limit: 500 } as never),
      as(12)(room.questionDetail, { question_id: question!.id } as never),
      as(12)(mine.qualityUser, { page: 1, limit: 100 } as never),
      as(12)(common.homeSearch, { params: { title: other.profession, type: 8, page: 1, limit: 100 } } as never),
      as(12)(lookup.getContacts),
      as(12)(news.particulars, { new: asked.uuid }),
      as(12)(user.circleQuery, { search: '四处可见', page: 1 }),
      as(12)(news.tagNewsList, { params: { collection_id: tag } } as never),
      as(12)(news.getPersonalHomeLinkList, { id: other.id, agency_flag: 1, page: 1 } as never),
    ])
    return answers.map(({ body }) => JSON.stringify(body).includes(other.nickname))
  }
  // Before the block, all nine pages must show the user. Without this check, a page that is empty
  // for some other reason would pass the check after the block.
  expect(await seen()).not.toContain(false)
  block(blocker, other)
  expect(await seen()).not.toContain(true)
})

it('hides a blocked user’s comments on the blocker’s own pages until the block is lifted', async () => {
  const [keeper, other] = [people[1]!, people[9]!]
  const [keepers, theirs, third] = [as(2), as(10), as(9)]
  const home = rows.find((row) => row.room && row.status === 5 && row.keeper === keeper.id)!.room!
  const club = createClub({ title: '自己的圈子', avatar: '', themes: [], price: 0, pay_type: 2, owner: keeper.id })
  // The owner of this circle, `people[8]`, is also the `third` reader. The post placed here later
  // belongs to `keeper`, but the circle doesn't.
  const elsewhere = createClub({
    title: '别人的圈子',
    avatar: '',
    themes: [],
    price: 0,
    pay_type: 2,
    owner: people[8]!.id,
  })
  addMembership(club, people[8]!.id)
  for (const { id } of [other, keeper]) addMembership(elsewhere, id)
  addMembership(club, other.id)
  const note = addPost({ club: elsewhere.id, by: keeper.id, content: '圈主不是我' })
  const project = estates[0]!.uuid
  // Writes in four places, in the same order as `heard` reads them: the keeper's listing, the
  // keeper's post in someone else's circle, the keeper's own circle, and a project page that
  // belongs to neither.
  const say = (content: string) =>
    Promise.all([
      theirs(room.houseComment, { id: home.uuid, comment: content } as never),
      theirs(circle.circleArticleCommentCreate, { circles_article_id: note.id, content } as never),
      theirs(circle.circleArticleCreate, { circles_id: club.id, content } as never),
      theirs(room.newProjectComment, { id: project, comment: content } as never),
    ])
  const heard = async (who: typeof theirs, content: string) => {
    const pages = await Promise.all([
      who(room.houseCommentList, { id: home.uuid } as never),
      who(circle.circleArticleCommentList, { circles_article_id: note.id } as never),
      who(circle.circleArticleList, { circles_id: club.id } as never),
      who(room.newProjectCommentList, { new_project_id: project, page: 1 } as never),
    ])
    return pages.map(({ body }) => JSON.stringify(body).includes(content))
  }
  await say('先说的话')
  expect(await heard(third, '先说的话')).toEqual([true, true, true, true])
  // Replies to whichever comment currently comes first in the list for this user. The result
  // depends on what is hidden from them, and the last use below relies on that.
  const reply = async (who: typeof theirs, content: string) => {
    const [{ id }] = (await who(circle.circleArticleCommentList, { circles_article_id: note.id })).body.data.list
    const sent = { circles_article_comment_id: id, circle_id: elsewhere.id, content }
    return (await who(circle.circleArticleCommentReply, sent)).body.data
  }
  expect(await reply(third, '圈主的回复')).toMatchObject({ content: '先说的话', son: [{ content: '圈主的回复' }] })
  await keepers(lookup.userBlockNews, { block_uid: other.id })
  // The first three places belong to the keeper and are closed to the blocked user. The project
  // page is neutral ground, so the comment there is accepted.
  expect((await say('后说的话')).map(({ status }) => status)).toEqual([403, 403, 403, 200])
  // Other readers no longer see what the blocked user wrote on the blocker's listing and in the blocker's circle.
  expect(await heard(third, '先说的话')).toEqual([false, true, false, true])
  expect(await heard(third, '后说的话')).toEqual([false, false, false, true])
  // The blocked user still finds all of their earlier comments, and the keeper finds none, not
  // even on the project page.
  expect(await heard(theirs, '先说的话')).toEqual([true, true, true, true])
  expect(await heard(keepers, '先说的话')).toEqual([false, false, false, false])
  // For the keeper, the blocked user's comment is gone, and the reply to it has moved up to the
  // top level. That is why the keeper's own reply now lands below the reply of `third`.
  expect(await reply(keepers, '再补充')).toMatchObject({ content: '圈主的回复', son: [{ content: '再补充' }] })
  // Members with a role stay visible in the circle.
  membershipIn(club.id, other.id)!.role = 3
  expect(await heard(third, '先说的话')).toEqual([false, true, true, true])
  // After leaving the circle, that person is hidden again.
  endClubMembership(membershipIn(club.id, other.id)!)
  // The role ended together with the membership, so the exception for members with a role no
  // longer applies.
  expect(await heard(third, '先说的话')).toEqual([false, true, false, true])
  addMembership(club, other.id, 5)
  await keepers(mine.blackUserCancel, { id: other.id })
  expect(await heard(third, '先说的话')).toEqual([true, true, true, true])
})

it('sells a blocked user nothing that concerns the blocker, and leaves the name out of notices', async () => {
  const [blocker, other, theirs] = [people[6]!, people[7]!, as(8)]
  block(blocker, other)
  const club = createClub({ title: '私圈', avatar: '', themes: [], price: 0, pay_type: 2, owner: blocker.id })
  club.config.is_approve = 1
  expect((await theirs(circle.circleJoin, { circles_id: club.id, join_type: 1 })).status).toBe(403)
  // A pending application (status 3). When the owner blocks the applicant, the application must
  // end too, or it would go on waiting for approval.
  const waiting = addMembership(club, people[13]!.id, 5, { status: 3 })
  await as(7)(lookup.userBlockNews, { block_uid: waiting.uid })
  expect(membershipIn(club.id, waiting.uid)).toBeUndefined()
  // Makes the blocked user a member with a role, so that the refusals below can come only from the
  // block and not from a missing membership.
  addMembership(club, other.id, 3)
  const question = { circles_id: club.id, content: '看到我了吗', images: [], question_uid: blocker.id, pay_money: 9 }
  const ask = async (anonymous: 0 | 1) =>
    (await theirs(circle.circleQuestionCreate, { ...question, anonymous } as never)).status
  // The anonymous question has to be refused as well. If it went through, hiding the name would be
  // a way around the block.
  expect([await ask(0), await ask(1)]).toEqual([403, 403])
  const ware = wareFor({ kind: 'CIRCLE_REWARD', name: '赞赏圈文', about: '1', seller: blocker.id })
  // Creates the sale directly and marks it as paid, without the checks of a request. This makes it
  // possible to see the notice for a payment that arrives from a blocked user.
  markPaid(placeSale({ ware, by: other.id, agency: 0, about: '1', total: 1, price: 1, channel: 'wechat' }))
  const { to, content } = messages[0]!
  // The newest notice comes first in `messages`. It goes to the blocker and says "someone" in
  // place of the buyer's nickname.
  expect([to, wordsOf(content)]).toEqual([blocker.id, '有人 赞赏圈文'])
})

it('pins and answers only comments of the same item', async () => {
  const [own, foreign] = [people[0]!, people[8]!].map((by) =>
    newItem({ news_type: 0, by: by.id, title: '文', body: '文' }),
  )
  items.unshift(own!, foreign!)
  // The comment is on the item of another author. The requests below send its id together with the
  // caller's own item, on which the caller would be allowed to do all four things.
  const { id } = addComment({ on: foreign!.id, by: people[9]!.id, text: '评论' })
  for (const type of ['topcomment', 'untopcomment', 'reply', 'uncomment'])
    expect((await call(news.homeLike, { new: own!.uuid, type, comment_id: id, message: '答' } as never)).status).toBe(
      404,
    )
})

it('names no listing in review among the downloads', async () => {
  // The listing must belong to an agency without `reader`, since colleagues may see listings that
  // are still in review.
  const room = rooms.find((listing) => onShelf(listing) && !memberOf(reader, listing.with_mechanism))!
  await call(download.add, { files_type: 1, files_url: 'a.jpg', with_room: room.uuid } as never)
  const titles = async () => (await call(download.list, { page: 1, files_type: 1 })).body.data.map(({ title }) => title)
  expect(await titles()).toContain(room.name)
  // Taking the listing off the shelf must also remove its name from a download that was recorded
  // earlier. The name is thus looked up for each request, and the status is put back afterwards
  // for later tests.
  rowOf(room).status = 1
  expect(await titles()).not.toContain(room.name)
  rowOf(room).status = 5
})

it('accepts no reply to a comment on another listing', async () => {
  const [one, other] = rooms.filter((listing) => onShelf(listing))
  const comment = { id: nextCommentId(), on: other!.uuid, by: people[9]!.id, content: '评', created_at: '', likes: 0 }
  estateComments.unshift(comment)
  const reply = (id: string) => call(room.houseCommentReply, { id, commentId: comment.id, comment: '答' } as never)
  // The comment exists, but only on `other`. Sent with the id of `one` it counts as not found, and
  // with the right listing it is accepted.
  expect([(await reply(one!.uuid)).status, (await reply(other!.uuid)).status]).toEqual([404, 200])
})

it('ends a circle’s invitations and scheduled posts when their author loses the right to them', async () => {
  const club = createClub({ title: '新圈', avatar: '', themes: [], price: 99, pay_type: 2, owner: people[2]!.id })
  addMembership(club, reader.id, 4)
  const code = async () => (await call(circle.circleInvite, { circles_id: club.id, role: 3 })).body.data.invite_code
  // The letter repeats what the link says about circle and role. By default it matches the
  // invitation; a test can pass a different one.
  const join = async (uuid: string, who = 9, letter = { circle: club.id, role: 3 }) =>
    (await as(who)(user.inviteJoin, { uuid, params: letter })).status
  // Two invitations, since the first is used up by joining. The second stays open, to show what
  // later events do to it.
  const [used, late] = [await code(), await code()]
  // A link that names another circle or role than the invitation is refused.
  for (const lie of [{ circle: club.id - 1 }, { role: 2 }])
    expect(await join(used, 9, { circle: club.id, role: 3, ...lie })).toBe(422)
  // The two refused attempts with false letters haven't used up the invitation.
  expect(await join(used)).toBe(200)
  await as(3)(circle.circleUserRemove, { circles_id: club.id, uid: people[8]!.id })
  // The person who has just been removed can't come back with another invitation, although its
  // author still has the right to invite at this point.
  expect(await join(late)).toBe(422)
  const { id } = addPost({ club: club.id, by: reader.id, content: '预约', publish_time: '2099-01-01 00:00' })
  await as(3)(circle.circleBlackCreate, { circles_id: club.id, uid: reader.id })
  // Person 10 has never been in the circle, so this refusal is due to the author of the
  // invitation, who is now on the blacklist. The author's post for a later time is gone as well
  // and won't appear on its date.
  expect([await join(late, 10), findPost(id)]).toEqual([422, undefined])
})

it('keeps applicants off the blacklist, since the entry would end with the application', async () => {
  const club = createClub({ title: '审批圈', avatar: '', themes: [], price: 0, pay_type: 2, owner: people[2]!.id })
  club.config.is_approve = 1
  // Approval is switched on, so this only files an application. The owner can remove or refuse the
  // applicant, but a blacklist entry needs a real membership.
  await call(circle.circleJoin, { circles_id: club.id, join_type: 1 })
  expect((await as(3)(circle.circleBlackCreate, { circles_id: club.id, uid: reader.id })).status).toBe(422)
})

it('shows a paid answer to its asker even after leaving the circle', async () => {
  const club = createClub({ title: '答圈', avatar: '', themes: [], price: 99, pay_type: 2, owner: people[2]!.id })
  for (const { id } of [reader, people[8]!]) addMembership(club, id)
  const { id } = addPost({ club: club.id, by: reader.id, type: 2, content: '问', asked: club.owner, paid: true })
  // Two members leave: the asker and somebody else. The owner answers only after that, so neither
  // has seen the answer as a member.
  for (const ask of [call, as(9)]) await ask(circle.circleExit, { circles_id: club.id, uid: 0 })
  addRemark({ post: id, by: club.owner, content: '答' })
  const read = async (ask: typeof call) =>
    (await ask(circle.circleArticleCommentList, { circles_article_id: id })).body.data.list.length
  // Having once been a member isn't enough, as the 0 for the other person shows. The asker keeps
  // access because the question is theirs and was paid for.
  expect([await read(call), await read(as(9))]).toEqual([1, 0])
  // After blocking the owner, the asker still sees the owner's answer, but not the owner's later comments.
  await call(lookup.userBlockNews, { block_uid: club.owner })
  addRemark({ post: id, by: club.owner, content: '还有' })
  // Still 1 and not 2: the answer from before the block stays, as the asker has paid for it, and
  // the later remark is hidden.
  expect(await read(call)).toBe(1)
  await call(mine.blackUserCancel, { id: club.owner })
})

it('reveals the author of an anonymous question in a circle by no detour', async () => {
  const club = createClub({ title: '问圈', avatar: '', themes: [], price: 0, pay_type: 2, owner: people[2]!.id })
  const [asker, curious, other] = [people[1]!, people[7]!, people[8]!]
  for (const { id } of [asker, curious, other]) addMembership(club, id)
  const question = addPost({
    club: club.id,
    by: asker.id,
    type: 2,
    content: '匿名问',
    asked: people[2]!.id,
    anonymous: true,
  })
  const { id } = question
  const picture = `${asker.id}/news/abc456.jpg`
  storedFiles.set(picture, { body: new Uint8Array(1), type: 'image/jpeg' })
  // The edit adds a picture whose address starts with the asker's id, both as an image and as an
  // attachment. Each of them has to get a neutral address when the post is saved.
  const edit = { circles_article_id: id, content: '匿名问', images: [picture], attachments: [picture] }
  expect((await as(2)(circle.circleArticleEdit, edit as never)).status).toBe(200)
  question.answered = true
  addRemark({ post: id, by: asker.id, content: '补充一句' })
  const threads = async () => (await as(8)(circle.circleArticleCommentList, { circles_article_id: id })).body.data.list
  // Person 8 sends two replies that each guess who has written the anonymous remark. One guess is
  // right and one is wrong, and the results must look alike.
  for (const suspect of [asker, other])
    await as(8)(user.commentReply, { release: id, parent_user_id: suspect.id, comment: '是你吗' })
  // The asker's remark and the two replies all stand at the top level with nothing below them. If
  // the right guess had been attached to the remark, its place would have confirmed the guess.
  expect((await threads()).map(({ son }) => son!.length)).toEqual([0, 0, 0])
  expect(JSON.stringify((await as(8)(circle.circleArticleInfo, { circles_article_id: id })).body)).not.toContain(
    picture,
  )
})

/**
 * Buys a promotion without going through a request. `demandUseful` throws if the promotion would
 * be pointless, before a sale is placed, and the tests below rely on this with `toThrow`. The ware
 * is found by its kind alone; `about` says what is promoted.
 */
function promote(kind: OrderKind, about: string | number, by = reader.id) {
  const wish = { ware: wares.find((one) => one.kind === kind)!, by, about: String(about), agency: 0 }
  demandUseful(wish)
  markPaid(placeSale({ ...wish, total: 1, price: 1, channel: 'wechat' }))
}

it('reveals an anonymous author neither by banned words nor by the list of promotions', async () => {
  const writer = people[1]!
  // Banned words belong to a person, not to an item. If they also applied to an anonymous item, a
  // reader could try the known banned words of a suspect and compare the answers.
  Object.assign(writer, { open_black_word: 1, black_word: '暗号' })
  const [signed, unsigned] = [false, true].map((anonymous) =>
    newItem({ news_type: 3, by: writer.id, title: '问', anonymous }),
  )
  items.unshift(signed!, unsigned!)
  const refused = async ({ uuid }: (typeof items)[0]) =>
    (await as(9)(news.writeComment, { new: uuid, type: 'comment', message: '暗号' })).status
  // The same comment is refused below the signed item and accepted below the unsigned one.
  expect([await refused(signed!), await refused(unsigned!)]).toEqual([422, 200])
  Object.assign(writer, { open_black_word: 0, black_word: '' })

  writer.avatar = '/oss/1002/user/face1.jpg'
  storedFiles.set('1002/user/face1.jpg', { body: new Uint8Array(1), type: 'image/jpeg' })
  // Counts the promotions shown to guests. Each time, it also checks that no address in them
  // contains the writer's id as a folder, as the avatar set above does.
  const ticker = async () => {
    const { data } = (await as(0)(commodity.commodityOrderList, { params: { limit: 1000 } })).body
    expect(JSON.stringify(data)).not.toContain(`/${writer.id}/`)
    return data.length
  }
  const before = await ticker()
  // The unsigned item comes first and must add nothing, so `before` is still the right starting
  // point for the signed one, which adds one entry.
  for (const [{ uuid }, more] of [
    [unsigned!, 0],
    [signed!, 1],
  ] as const) {
    promote('NEWS_PROMOTE', uuid, writer.id)
    expect(await ticker()).toBe(before + more)
  }
})

it('lists a silent member of a circle to no other member', async () => {
  const club = createClub({ title: '密圈', avatar: '', themes: [], price: 99, pay_type: 2, owner: people[2]!.id })
  // Only one of the two will post. The other can't be noticed by members and must therefore not be
  // confirmed by an answer.
  const [silent, writer] = [addMembership(club, people[7]!.id), addMembership(club, people[8]!.id)]
  addPost({ club: club.id, by: writer.uid, content: '大家好' })
  const hide = async ({ id }: { id: number }) =>
    (await call(circle.circleShieldCreate, { circles_id: club.id, circles_user_id: id })).status
  // For the silent member the answer is 404, the same as if there were no such membership.
  // Otherwise, trying out ids would reveal who is in the circle.
  expect([await hide(silent), await hide(writer)]).toEqual([404, 200])
  expect((await call(circle.circleShieldList, { circles_id: club.id })).body.data).toHaveLength(1)
})

it('sells no promotion for items that the buyer can’t read, and shows none for hidden items', async () => {
  const row = rows.find(({ room, status, agency }) => room && status === 5 && agency && !memberOf(reader, agency))!
  const club = createClub({ title: '闲圈', avatar: '', themes: [], price: 0, pay_type: 2, owner: people[2]!.id })
  const post = addPost({ club: club.id, by: people[2]!.id, content: '还没到时候' })
  // Functions instead of finished purchases, because each is run several times: first to succeed,
  // and later to throw once the listing or the post is hidden.
  const both = [() => promote('HOUSE_TRAFFIC_PAY', row.room!.id), () => promote('QW_TRAFFIC_PAY', post.id)]
  for (const buy of both) buy()
  const bought = async () => JSON.stringify((await call(getShop, { page: 1, order_type: 'all' })).body)
  const seen = async () =>
    [row.room!.name!, post.content].map(
      (
        (text) => (title: string) =>
          text.includes(title)
      )(await bought()),
    )
  // Shows that the list of orders does contain both titles while they are public, which gives the
  // check after hiding them its meaning.
  expect(await seen()).toEqual([true, true])
  // Non-members don't find anything from a hidden circle.
  club.config.search_user = 0
  expect(both[1]).toThrow()
  club.config.search_user = 1
  row.status = 1
  // The listing goes back to review and the post gets a publishing time far ahead. Both were paid
  // for, yet the buyer's orders may no longer quote them.
  post.publish_time = '2099-01-01 00:00'
  expect(await seen()).toEqual([false, false])
  for (const buy of both) expect(buy).toThrow()
  row.status = 5
})

it('hides the phone number of a user who has entered a community', async () => {
  const form = { LPMC: '无名小区', SSCQ: '福建省-厦门市-思明区', is_submit: 1 }
  const { id } = (await call(room.secondHouseBasicAdd, form as never)).body.data
  // The community stores who entered it, and `reader` did so as a private user. A guest's view of
  // it must not pass on that person's number.
  expect(JSON.stringify((await as(0)(room.roomProjectInfo, id)).body)).not.toContain(reader.phone)
})

it('shows an agent’s phone number outside the agency only with a review and a viewing', async () => {
  const keeper = people[1]!
  const home = rows.find((row) => row.keeper === keeper.id && row.agency && agentReviews.has(row.id))!
  const { uuid, id } = agencyOf(home.agency)!
  const member = members.find((one) => one.uid === keeper.id && one.mechanism_id === id)!
  // Name, number and position as the agency keeps them. The texts are chosen so that a simple
  // search can find them in any answer.
  Object.assign(member, { XM: '内部姓名', LXDH: '13700009999', ZW: '内部职务' })
  // The customer is a user as well.
  const customer = Object.assign(
    clients.find(({ with_user }) => with_user === keeper.id)!,
    { phone: people[7]!.phone },
  )
  // The customer now has the phone number of `people[7]`, so person 8 is the customer of this
  // viewing when signed in.
  const viewing = { row: home.id, client: customer.id, by: keeper.id, DWZS: '是', describe: '采光好' }
  const watch = addViewing(viewing as never)
  // Joins the answers of four pages into one text: the listing, its viewings, the agent's page and
  // the agency's page. One search then covers all of them.
  const seen = async (call: ReturnType<typeof as>) =>
    JSON.stringify([
      await call(room.getroomErshoufang, { id: home.room!.uuid }),
      await call(room.roomWatchList, { page: 1, with_room: home.id }),
      await call(user.roomRoomDetailExt, { mechanism_id: id, flag: 1 } as never),
      await call(user.mechanisminfo, { mechanism: uuid }),
    ])
  // Being the customer changes nothing on these general pages: person 8 sees as little there as a
  // guest.
  for (const call of [as(0), as(8)]) expect(await seen(call)).not.toMatch(/内部|13700009999/)
  expect(await seen(as(3))).toMatch(/内部姓名.*13700009999/)
  // The review shows name and number, but not the position. `toEqual` would fail if `ZW` came
  // along.
  const card = { XM: '内部姓名', LXDH: '13700009999' }
  const review = (await as(0)(room.commentDetail, { sales_center_comment_id: home.id } as never)).body.data
  expect(review!.userInfo!.mechanismWithUser).toEqual(card)
  // Here the customer opens their own viewing and gets the agent's name and number, with the name
  // of the agency added.
  const arranged = (await as(8)(room.getClientWatchDetail, { id: watch.id })).body.data
  expect(arranged.user!.mechanismWithUser).toEqual({ ...card, mechanism_name: agencyOf(id)!.mechanism_name })
})

it('gives no access to other identity cards by a changed address', async () => {
  const [mine, theirs] = members.filter(({ SFZJ }) => SFZJ?.includes('/'))
  const open = async (key: string) => (await files.request(`/oss/${key.split(',')[0]}`)).status
  // Puts the other member's id into one's own address. This must give a 404, so the rest of the
  // key has to differ between members in a way that the id doesn't reveal.
  const guess = mine!.SFZJ!.replaceAll(String(mine!.id), String(theirs!.id))
  expect([await open(mine!.SFZJ!), await open(theirs!.SFZJ!), await open(guess)]).toEqual([200, 200, 404])
})

it('stores an uploaded photo without its metadata, such as the phone and the place', async () => {
  const exif = { IFD0: { Artist: 'Xiaowen Lin' }, IFD3: { GPSLatitude: '24/1 28/1 0/1' } }
  // Orientation 6 tells viewers to turn the picture by a quarter. A photo of 4 by 2 is thus kept
  // with a width of 2: the turn must be applied to the pixels before the tag is dropped. One of
  // 16,000 by 4,096 becomes 4,096 by 16,000, and scaling the height to 4,096 leaves a width of
  // 1,048.6, rounded to 1049.
  const taken = (width: number, height: number) =>
    sharp({ create: { width, height, channels: 3, background: 'red' }, limitInputPixels: false })
      .withMetadata({ exif, orientation: 6 })
      .jpeg()
      .toBuffer()
  async function keep(name: string, photo: Buffer) {
    const form = new FormData()
    const headers = { authorization: issueTicket('upload', '1002/'), 'content-length': '1' }
    form.set('key', `1002/news/${name}.jpg`)
    form.set('file', new File([new Uint8Array(photo)], 'blob'))
    const { status } = await uploads.request('/_platform/oss/files', { method: 'POST', headers, body: form })
    const kept = storedFiles.get(`1002/news/${name}.jpg`)
    // Nothing is stored for a refused upload, so there is no picture to measure and the width
    // stays undefined.
    const picture = kept && (await sharp(kept.body).metadata())
    return { status, width: picture?.width, format: picture?.format, told: !!picture?.exif }
  }
  expect(await keep('photo', await taken(4, 2))).toEqual({ status: 200, width: 2, format: 'jpeg', told: false })
  // Photos with a side of more than 4096 pixels are scaled down.
  expect(await keep('vast', await taken(16_000, 4_096))).toMatchObject({ status: 200, width: 1049, told: false })
  const plain = await sharp({ create: { width: 5000, height: 50, channels: 3, background: 'red' } })
    .png()
    .toBuffer()
  expect(await keep('large', plain)).toMatchObject({ status: 200, width: 4096 })
  // The name ends in `.jpg`, but the content begins like a HEIC file. The type is judged by the
  // content, and this one is refused with 415.
  expect(await keep('other', Buffer.from('0000ftypheic'))).toMatchObject({ status: 415, width: undefined })
})

it('stores an uploaded video without its metadata, and with unchanged frames', async () => {
  // Builds one box of a QuickTime or MP4 file: four bytes of length, four of type, then the
  // content. The length includes these eight bytes, so `ftyp` with four bytes of content has a
  // length of 12. In Latin-1 the "©" of a type takes one byte; in UTF-8 it would take two and
  // shift everything after it.
  const box = (kind: string, ...content: Buffer[]): Buffer => {
    const size = Buffer.alloc(4)
    size.writeUInt32BE(8 + content.reduce((sum, part) => sum + part.length, 0))
    return Buffer.concat([size, Buffer.from(kind, 'latin1'), ...content])
  }
  const place = Buffer.from('+24.4798+118.0894/')
  // The place is written in two kinds of boxes, and both are put into the track as well as into
  // `moov`, so clearing only the outer level would not be enough.
  const notes = [box('udta', box('©xyz', place)), box('meta', place)]
  const film = Buffer.concat([
    box('ftyp', Buffer.from('qt  ')),
    box('moov', box('trak', ...notes, box('tkhd', Buffer.from('track'))), ...notes),
    box('mdat', Buffer.from('pictures')),
  ])
  const form = new FormData()
  const headers = { authorization: issueTicket('upload', '1002/'), 'content-length': '1' }
  form.set('key', '1002/news/home.mov')
  form.set('file', new File([new Uint8Array(film)], 'blob'))
  expect((await uploads.request('/_platform/oss/files', { method: 'POST', headers, body: form })).status).toBe(200)
  const kept = Buffer.from(storedFiles.get('1002/news/home.mov')!.body)
  // Such files refer to their frames by position from the start of the file. The metadata must
  // therefore be overwritten and not cut out, since a shorter file would make these positions
  // wrong.
  expect([kept.length, kept.indexOf('pictures'), kept.indexOf('track')]).toEqual([
    film.length,
    film.indexOf('pictures'),
    film.indexOf('track'),
  ])
  expect(kept.includes(place)).toBe(false)
})

it('names the real sender and the real agency in an invitation', async () => {
  const [{ mechanism: agency }] = membershipsOf(people[2]!) as [Membership]
  // Everything here claims to be somebody else: the position, the organisation, the nickname and
  // the id.
  const params = { name: '局长', organization_name: '厦门市住房保障局', nickname: '局长办公室', id: 1 }
  const forged = { mechanism: agency.uuid, role: 'C', params: JSON.stringify({ params }) } as const
  const { invite } = (await as(3)(user.mechanism, forged as never)).body.data
  const { data } = (await call(mechanismInviteInfo, { params: { invite }, invite } as never)).body
  const { id, nickname } = people[2]!
  // All four values are replaced by those of the sender's account, agency and the role in the
  // invitation, so the recipient sees who is really inviting.
  expect(JSON.parse(data.invite)).toMatchObject({
    params: { name: '运营成员', organization_name: agency.mechanism_name, nickname, id },
  })
})

it('stores no picture, video or file from another host, which would learn who opens it', async () => {
  // Returns the stored avatar or, if the request was refused, the status, so that both outcomes
  // can be checked with one comparison.
  const avatarOf = async (avatar: string) => {
    const { status } = await as(9)(user.useredit, { avatar })
    return status === 200 ? people[8]!.avatar : status
  }
  // Browsers treat a backslash like a slash and skip tabs in an address, so the third and fourth
  // spelling lead to the other host just like the second. The last one has no host but a scheme of
  // its own, and its colon is enough to refuse it.
  for (const elsewhere of [
    'https://spy.test/1.png',
    '//spy.test/1.png',
    '/\\spy.test/1.png',
    '/\t/spy.test/1.png',
    'data:,',
  ])
    expect(await avatarOf(elsewhere)).toBe(422)
  // An address below `/oss/` loses its host, and a bare key gets the `/oss/` in front. Both
  // spellings end up as the same stored address.
  expect([await avatarOf('http://127.0.0.1:8080/oss/9/user/a.png'), await avatarOf('9/user/a.png')]).toEqual([
    '/oss/9/user/a.png',
    '/oss/9/user/a.png',
  ])
  const publish = async (more: object) => {
    const post = { news_type: newsType.article, title: '图', contnet: '图', is_release: 1 as const, ...more }
    const { status, body } = await as(9)(news.homeCreate, post)
    return status === 200 ? items.find(({ uuid }) => uuid === body.uuid)!.body : status
  }
  // The first picture of the list is the user's own, but a single foreign address is enough to
  // refuse the whole item.
  for (const elsewhere of [{ cover: ['9/news/a.png', 'https://spy.test/1.png'] }, { file: ['https://spy.test/1.mp4'] }])
    expect(await publish(elsewhere)).toBe(422)
  // HTML isn't refused but made harmless: no `src` or `poster` may keep its "=". The samples hide
  // the address behind a quote in another attribute, spaces around the sign, a line break, and a
  // character reference for the first letter.
  for (const contnet of [
    '<img src="https://spy.test/1.png">',
    '<img alt=" src=\'" src = //spy.test/1.png>',
    '<img src="/\n/spy.test/1.png">',
    '<video poster="&#104;ttps://spy.test/1.png">',
  ])
    expect(await publish({ contnet })).not.toMatch(/(src|poster)\s*=/)
  const own = '<img src="/oss/9/a.png"><img src="/static/emoji/1.png">'
  const text = '<a href="https://a.test/src=b">&lt;img src="b"&gt;</a>'
  const contnet = own.replace('/oss', 'https://api.test/oss') + text
  // The user's own pictures keep working, and their host is removed. In the link and in the
  // visible text, "src=" becomes `src&#61;`, which browsers display and follow as before.
  expect(await publish({ contnet })).toBe(own + text.replaceAll('src=', 'src&#61;'))
  // The visible text must read as the user wrote it. The real tags are removed, and the escaped
  // ones turn back into plain characters.
  expect(plainBody(items.find(({ by }) => by === people[8]!.id)!)).toBe('<img src="b">')
  // This field carries its list as JSON text, and the address inside has to be checked all the
  // same.
  const project = { LPMC: '外链苑', is_submit: 0, XQ_DMZP: '["//spy.test/1.png"]' } as const
  expect((await as(9)(user.project, project as never)).status).toBe(422)
})

it('deletes the photos of an identity card together with the account', async () => {
  // Uploads go to their own endpoint and not through `as`, so the test needs a session token that
  // it can send itself.
  const { token } = issueCredential(startSession(people[9]!))
  const upload = async (type: string) => {
    const form = new FormData()
    form.set('type', type)
    form.set('file', new File(['%PDF'], 'card.pdf'))
    const sent = { method: 'POST', headers: { authorization: token, 'content-length': '1' }, body: form }
    return ((await (await uploads.request('/app/v1/file/upload', sent)).json()) as { data: { path: string } }).data.path
  }
  const [card, contract] = [await upload('user'), await upload('room')]
  const served = async (key: string) => (await files.request(`/oss/${key}`)).status
  expect([await served(card), await served(contract)]).toEqual([200, 200])
  people[9]!.logoff_time = '2026-01-01 00:00:00'
  await as(10)(user.clearMoney)
  expect((await as(10)(user.logoffConfirm)).status).toBe(200)
  // Both files came from the same user, but only the one uploaded as `user` goes with the account.
  // The one uploaded as `room` must stay available, so deleting everything by uploader would be
  // wrong.
  expect([await served(card), await served(contract)]).toEqual([404, 200])
})
