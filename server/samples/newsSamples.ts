/** The sample news, and their order in the recommended feed. */
import { newsType, type Link } from '../../src/model/news'
import { contentKind } from '../../src/model/publish'
import { members } from '../data/agencies'
import { constants } from '../data/choices'
import { clubs } from '../data/circles'
import './circleSamples'
import {
  collections,
  items,
  likes,
  newItem,
  newPoll,
  newTag,
  purchases,
  shares,
  topics,
  visits,
  type Item,
} from '../data/news'
import { addressOf, people } from '../data/people'
import { polls } from './polls'
import { onShelf, rooms } from '../data/rooms'
import type { Room } from '../data/roomTypes'
import { ago, byDay, chance, DAY, find, pick } from '../data/seed'
import { userNamed, themes, type Essay, type SampleText, type Theme } from './themes'

const MINUTE = 60_000

/**
 * The account that the purchases, history, ballot and unfinished items below belong to.
 */
const reader = people[0]!

/**
 * Pictures of all subjects together, which `drawings` falls back on when a subject has too few of
 * its own.
 */
const scenes = themes.flatMap(({ pictures }) => pictures)
/** `round` varies the pictures. */
function drawings({ pictures }: Theme, round: number, count: number, form = ''): string[] {
  // Begins at a picture that depends on the round, then takes the rest of the theme, then the
  // other scenes. A Set keeps the first occurrence of a value in place, so no name repeats. With
  // pictures a, b, c and round 4, the order is b, c, a, scenes.
  const turned = new Set([...pictures.slice(round % pictures.length), ...pictures, ...scenes])
  // The number after the name stays between 0 and 6 and moves with round and position: round 4
  // gives 5, 6, 0 for the first three pictures.
  return [...turned].slice(0, count).map((name, n) => `seed/${name}-${(round * 3 + n) % 7}${form}.svg`)
}

/** A line that begins with "表 " becomes a table: "；" separates its rows, and blanks separate the cells. */
function blockOf(line: string): string {
  if (!line.startsWith('表 ')) return `<p>${line}</p>`
  // The slice drops the mark and its blank. "表 房型 单价；两房 5万" gives the head [房型, 单价] and one row
  // [两房, 5万]. Two blanks in a row would make an empty cell.
  const [head, ...rows] = line
    .slice(2)
    .split('；')
    .map((row) => row.split(' '))
  const cells = (row: string[], tag: string) => `<tr>${row.map((cell) => `<${tag}>${cell}</${tag}>`).join('')}</tr>`
  return `<table><tbody>${cells(head!, 'th')}${rows.map((row) => cells(row, 'td')).join('')}</tbody></table>`
}

/**
 * Puts a wide picture after the opening paragraph and, in odd rounds, a second one further down.
 * `round + 1` starts the pictures one place later than the article's cover, which is drawn with
 * `round`.
 */
function textOf(theme: Theme, { paragraphs }: Essay, round: number): string {
  const [opening, ...blocks] = paragraphs.map(blockOf)
  const [top, middle] = drawings(theme, round + 1, 2, 'w').map((key) => `<p><img src="${addressOf(key)}"></p>`)
  // `blocks` no longer holds the opening, so index 2 is after the third paragraph. In a shorter
  // text, splice puts the picture at the end.
  if (round % 2) blocks.splice(2, 0, middle!)
  return [opening, top, ...blocks].join('')
}

/**
 * Splits a question into title and body at the bar. The cast promises two parts: without a bar,
 * the second is undefined at run time, and text after a second bar is lost to callers that take
 * two.
 */
const parted = (text: string) => text.split('｜') as [title: string, rest: string]

/**
 * `at` is the article's position among those of all subjects and varies the number of covers, the
 * label and the claim of originality: positions 3, 7 and 11 are unstated. `round` is its position
 * within its own subject and varies the pictures. The hand-made choices further down may replace
 * the cover, label and claim.
 */
const article = (theme: Theme, essay: Essay, at: number, round: number): Item =>
  newItem({
    news_type: newsType.article,
    by: essay.by.id,
    title: essay.title,
    body: textOf(theme, essay, round),
    cover: drawings(theme, round, pick([1, 3, 0, 1, 1, 0, 1, 5, 1, 2], at)),
    is_original: at % 4 === 3 ? contentKind.unstated : contentKind.original,
    label: pick([5, 0, 0, 2, 0, 1, 0, 0, 3, 0, 4, 0, 0], at),
  })

/**
 * Sets no title, so `called` finds a micro-post by the start of its body. `round + 2` begins the
 * cover at another picture than an article of the same round and subject.
 */
const micro = (theme: Theme, { text, by }: SampleText, at: number, round: number): Item =>
  newItem({
    news_type: newsType.micro,
    by: by.id,
    body: text,
    cover: drawings(theme, round + 2, pick([1, 0, 3, 0, 1, 2, 0, 1, 0, 2], at)),
  })

/** Sample clips, each with the scenes that suit it as a cover. */
const clips: [string, RegExp][] = [
  ['seed/clip-home.mp4', /living|bedroom|dining|kitchen|office(?!2)/],
  ['seed/clip-city.mp4', /river/],
  ['seed/clip-estate.mp4', /tower|estate|office2/],
  ['seed/clip-desk.mp4', /desk/],
]
/**
 * The first pattern that matches wins. A video without a cover counts as a river scene and gets
 * the city clip. The lookahead in the home pattern leaves office2 to the estate clip. The result
 * is undefined for a scene that no pattern covers.
 */
const clipFor = (scene = 'river') => clips.find(([, covers]) => covers.test(scene))?.[0]
/** What a video shows, by its title. */
const settings: [RegExp, string][] = [
  [/海边|随便走走|清晨|公交|早高峰|地铁|上学路|一碗汤/, 'river1 river3 river4 river2'],
  [/新盘|小区|电梯|工地|观澜|天桥|店门口|上楼看看|陪客人/, 'estate tower1 tower2 tower3'],
  [/办公室/, 'office'],
  [/银行|税费|合同|定金|过户|提前还/, 'desk dining'],
  [/./, 'living1 kitchen living3 bedroom1 living2 bedroom2'],
]
/**
 * The first matching row decides, so a title with both 公交 and 办公室 shows a river. The last pattern
 * accepts any character, which makes the non-null assertion hold for titles that aren't empty.
 */
const settingOf = (title: string, at: number) => pick(settings.find(([words]) => words.test(title))![1].split(' '), at)

/**
 * Has the same parameters as `article` and `micro`, so that `inTurn` can call it, though it
 * doesn't need the theme. Position 21 stays without a cover. Elsewhere the key ends in `w` at
 * positions 1, 4, 7 and so on, and in `v` at the others; `strip` accepts just the `v` ones.
 */
const video = (_theme: Theme, { text, by }: SampleText, at: number, round: number): Item =>
  newItem({
    news_type: newsType.video,
    by: by.id,
    title: text,
    body: text,
    cover: at === 21 ? [] : [`seed/${settingOf(text, at)}-${(round * 3) % 7}${at % 3 === 1 ? 'w' : 'v'}.svg`],
    is_original: contentKind.original,
    is_download: at % 2 === 0,
    video_time: 12,
  })

/**
 * Keeps the order of the constants, not that of the theme, and passes over names the constants
 * don't have. The entries are the constants' own objects, so changing one on an item would change
 * it everywhere.
 */
const categoriesOf = ({ categories }: Theme) => constants.interest!.filter(({ title }) => categories.includes(title))

/** Takes one text of each subject in turn. */
function inTurn<T>(
  lists: T[][],
  make: (theme: Theme, entry: T, at: number, round: number) => Item,
  shift: number,
): Item[] {
  // Its length doubles as the position of the next item, so positions have no gaps even where a
  // subject has run out.
  const made: Item[] = []
  // Runs as long as the longest list, so no text is left out.
  for (let round = 0; round < Math.max(...lists.map(({ length }) => length)); round++) {
    for (let step = 0; step < lists.length; step++) {
      // Steps of 5 keep neighbouring subjects apart and reach each list once, provided the number
      // of lists isn't a multiple of 5. With 12 lists and a shift of 4, the order begins 4, 9, 2,
      // 7, 0, 5.
      const which = (step * 5 + shift) % lists.length
      const entry = lists[which]![round]
      if (entry === undefined) continue
      // The same index serves `lists`, `themes` and `topics`, so all three must keep the same
      // order of subjects.
      const item = make(themes[which]!, entry, made.length, round)
      item.classification = categoriesOf(themes[which]!)
      // The item isn't in `made` yet, so the length is still its own position: positions 1, 7 and
      // 13 get a second topic.
      item.topics = [topics[which]!.id, ...(made.length % 6 === 1 ? [topics[12 + (made.length % 3)]!.id] : [])]
      made.push(item)
    }
  }
  return made
}

/**
 * The shifts 0, 4 and 7 of the three calls make articles, micro-posts and videos begin with
 * different subjects.
 */
const articles = inTurn(
  themes.map((theme) => theme.articles),
  article,
  0,
)
const micros = inTurn(
  themes.map((theme) => theme.micros),
  micro,
  4,
)
const videos = inTurn(
  themes.map((theme) => theme.videos),
  video,
  7,
)

const questions: Item[] = []
const answers: Item[] = []
themes.forEach((theme, which) =>
  theme.questions.forEach((entry, n) => {
    // Differs for each question as long as a subject has at most three. It varies the pictures,
    // and which entries are anonymous.
    const at = which * 3 + n
    const [title, body] = parted(entry.text)
    // Answers carry their question's title, topics and categories. `called` looks at titles first,
    // so it can't find an answer by its body.
    const shared = { title, topics: [topics[which]!.id], classification: categoriesOf(theme) }
    // Has to exist before its answers, since they store its id.
    const question = newItem({
      ...shared,
      news_type: newsType.question,
      by: entry.by.id,
      body,
      cover: drawings(theme, at, at % 3 === 0 ? 1 : 0),
      anonymous: at % 9 === 4,
    })
    questions.push(question)
    entry.answers.forEach(({ text, by }, m) =>
      answers.push(
        newItem({
          ...shared,
          news_type: newsType.answer,
          by: by.id,
          body: text,
          cover: drawings(theme, at + m + 1, pick([0, 1, 0, 4], at + m)),
          question: question.id,
          anonymous: (at + m) % 8 === 0,
          is_original: contentKind.original,
        }),
      ),
    )
  }),
)

const votes = polls.map(({ by, text, title, options, days }, at) => {
  const poll = newPoll(title, [], days * DAY)
  // Replaces the empty list given to `newPoll`, so that each option can start with votes from
  // before the sample was loaded.
  poll.options = options.map(([option, earlier]) => ({ title: option, earlier }))
  return newItem({
    news_type: newsType.vote,
    by: userNamed(by).id,
    body: text,
    cover: drawings(pick(themes, at), at, pick([0, 0, 1, 3, 0], at)),
    topics: [topics[12]!.id],
    poll,
  })
})

const all = [...articles, ...micros, ...videos, ...votes, ...questions, ...answers]
/**
 * Returns the first match in the order of `all`, where questions precede answers, so a title they
 * share leads to the question. A start that matches nothing gives undefined despite the assertion,
 * and the module then fails on loading wherever a property is set on the result.
 */
const called = (start: string) => all.find(({ title, body }) => (title || body).startsWith(start))!

/** The items on the first screens are chosen by hand. */
const chosen: [string, Partial<Item>][] = [
  ['地铁6号线', { cover: ['seed/metro.svg'] }],
  ['89平米', { cover: ['seed/living1.svg', 'seed/kitchen.svg', 'seed/bedroom1-2.svg'] }],
  ['看房记得挑', { cover: ['seed/living2-3.svg', 'seed/dining.svg'] }],
  ['三分钟走完', { cover: ['seed/estate-0w.svg'] }],
  ['二手房挂牌量', { cover: ['seed/river4.svg'], label: 5, mentioned: [reader.id] }],
  ['存量房贷', { cover: ['seed/desk.svg'] }],
  ['搬到海边', { cover: ['seed/river3.svg', 'seed/park-1.svg', 'seed/living3-5.svg'] }],
  ['傍晚六点四十', { cover: ['seed/river1-3.svg'] }],
  ['押金退不回来', { cover: ['seed/bedroom2-1.svg'] }],
  ['我们楼加装电梯', { cover: [] }],
  ['改造前后', { cover: ['seed/living3-0v.svg'] }],
  ['加装电梯全过程', { cover: ['seed/tower1-1v.svg'] }],
  ['收房那天', { cover: ['seed/tower3-1.svg'] }],
  ['第七次搬家', { cover: ['seed/bedroom1.svg', 'seed/street-2.svg', 'seed/desk.svg'] }],
  ['验房第2137套', {}],
  ['校门口的梧桐', {}],
  ['客户问：“律师', {}],
  ['租客开店十周年', {}],
  ['下夜班，', {}],
  ['周末的老城区', { cover: Array.from({ length: 9 }, (_, n) => `seed/street-${n}.svg`) }],
]
// Entries with no values of their own are still marked as original, and their place in the list
// matters for `leading`.
for (const [start, values] of chosen) Object.assign(called(start), { is_original: contentKind.original }, values)
// Comes after the chosen covers are in place, because the clip is picked to suit the final cover.
for (const one of videos) one.files = [clipFor(one.cover[0])!]
/**
 * Searches the bodies directly, as the title of an answer is that of its question.
 */
const advice = answers.find(({ body }) => body.startsWith('我们在2021年'))!
advice.anonymous = true

/** Items at the top of the recommended feed. */
export const pinnedItems = ['多地推行', '学区政策变化', '小区车位从七百'].map(called)

const leading = chosen.map(([start]) => called(start))
/**
 * Puts the chosen items first, in their listed order. `indexOf` gives -1 for the others, which
 * becomes 0 and then 99, so they follow. The sort is stable and keeps their earlier order. The
 * list must stay shorter than 99. The result is a new array, so emptying it leaves the source
 * whole.
 */
const queue = (from: Item[]) =>
  from
    .filter((item) => !pinnedItems.includes(item))
    .toSorted((a, b) => (leading.indexOf(a) + 1 || 99) - (leading.indexOf(b) + 1 || 99))

/**
 * An item, a strip of videos, or the name of a kind of entry that is filled in elsewhere. Code
 * that wants single items must rule out both strings and arrays.
 */
type Slot = Item | Item[] | 'room' | 'project' | 'circle'

/**
 * Cuts the variant off: `seed/river1-3v.svg` and `seed/river1-5v.svg` are both `seed/river1`.
 */
const sceneOf = ({ cover }: Item) => cover[0]?.split('-')[0]
/** Six upright videos, each with a different scene on its cover. */
function strip(from: number): Item[] {
  const seen = new Set<string | undefined>()
  // Goes from the starting point to the end and then through the whole list again. Videos met
  // twice drop out below, as their scene has been seen.
  const next = [...videos.slice(from % videos.length), ...videos].filter(({ cover }) => cover[0]?.endsWith('v.svg'))
  // `add` returns the set, which is truthy, so one expression both accepts a video and remembers
  // its scene. The strip is shorter than six if there are fewer scenes.
  return next.filter((video) => !seen.has(sceneOf(video)) && seen.add(sceneOf(video))).slice(0, 6)
}

/** The order of the feed's entries, with a letter for the kind of each. `a`: article, `m`: micro-post, `v`: video,
 *  `q`: question or answer, `p`: poll, `s`: strip of videos, `r`: listing, `j`: project, `c`: circle post. */
const pages = ['aamvcrapqa', 'asmqavjqam', 'amavqraqma', 'samqcqavja']

/** When one kind of items runs out, another takes its places. */
function arrange(): Slot[] {
  // Puts the chosen answer first; the Set below removes its second appearance. The comparison
  // needs `chance` to give the same number for the same arguments.
  const talks = [advice, ...[...answers, ...questions].toSorted((a, b) => chance(a.id, 9, 99) - chance(b.id, 9, 99))]
  // Copies, because `next` empties them with `shift`.
  const queues: Record<string, Item[]> = {
    a: queue(articles),
    m: queue(micros),
    v: queue(videos),
    q: [...new Set(talks)],
    p: [...votes],
  }
  // Tries the wanted kind, then micro-posts, questions and answers, articles and videos. Polls
  // aren't among the substitutes, so they wait for a `p`, which occurs once in the four pages.
  const next = (kind: string) =>
    [kind, 'm', 'q', 'a', 'v']
      .map((one) => queues[one]!)
      .find(({ length }) => length)
      ?.shift()
  const others: Record<string, Slot> = { r: 'room', j: 'project', c: 'circle' }
  const slots: Slot[] = []
  // Ends when the queues are empty, polls included, so each queued item gets a slot.
  for (let page = 0; Object.values(queues).some(({ length }) => length); page++)
    for (const kind of pick(pages, page)) {
      // Strips leave the queue of videos alone, so a video can be in a strip and also have its own
      // slot. Page 1 starts its strip at index 13, page 3 at 23.
      const slot = kind === 's' ? strip(page * 5 + 8) : (others[kind] ?? next(kind))
      // Nothing comes back once the wanted queue and the substitutes are empty; the place is then
      // left out.
      if (slot) slots.push(slot)
    }
  return slots
}
export const recommendedSlots = arrange()

/**
 * The pinned items follow the slots, so the remainder gives them 0, 1 and 2, the same positions as
 * the first slots.
 */
const places = new Map<Slot, number>(
  [...recommendedSlots, ...pinnedItems].map((slot, at) => [slot, at % recommendedSlots.length]),
)
for (const item of all) {
  const at = places.get(item) ?? 300 + chance(item.id, 1, 700)
  // Age in minutes grows faster than the position. Before the random part and `byDay`, position 0
  // is 25 minutes old, position 10 about two and a half hours, and position 100 nearly five days.
  item.at = byDay(Date.now() - (25 + at ** 1.75 * 2.2 + chance(item.id, 2, 420)) * MINUTE)
  const heat = 300 + chance(item.id, 3, 2600) + (at < 12 ? 1900 : 0) + (chance(item.id, 4, 9) === 0 ? 6000 : 0)
  item.heat = heat
  // The other figures follow from the heat and so stay in proportion. If the random parts are 0, a
  // heat of 900 gives 2,700 reads, 100 likes, 30 collects and 18 shares.
  item.reads = heat * 3 + chance(item.id, 8, 997)
  item.earlier = {
    like: Math.round(heat / (9 + chance(item.id, 5, 22))),
    collect: Math.round(heat / (30 + chance(item.id, 6, 60))),
    share: Math.round(heat / (50 + chance(item.id, 7, 140))),
  }
}
// Adds the age just given to the item, so that backdating doesn't use up the poll's time: a poll
// dated three days ago gets three days more. It must follow the loop that sets `at`.
for (const { poll, at } of votes) poll!.lasts += Date.now() - at
// Overrides the heat from the loop with 12,860, 9,690 and 6,520. Reads and earlier counts keep the
// values derived before.
pinnedItems.forEach((item, at) => (item.heat = 12_860 - at * 3170))
for (const answer of answers) {
  const question = find(questions, answer.question)!
  const wait = chance(answer.id, 10, 90) * MINUTE
  // An answer comes at least 20 minutes plus its wait after the question. Both dates must be final
  // by now, so this loop follows the one above.
  const after = Math.max(answer.at, question.at + 20 * MINUTE + wait)
  // Keeps the answer out of the future. With a question 30 minutes old and a wait of 40, the
  // earliest time would be 30 minutes ahead; the cap makes it about 16 minutes ago.
  answer.at = byDay(Math.min(Date.now() - 12 * MINUTE - wait / 9, after))
}

/** Collections of their authors' own articles. */
for (const [name, who, count] of [
  ['看懂一座城的房价', '李牧远', 12],
  ['小家大改造', '苏晚晴', 6],
  ['沿着地铁看房', '郑启航', 5],
  ['合同里的小字', '许知夏', 4],
  ['我的看房笔记', '陈一舟', 4],
] as const) {
  const owner = userNamed(who)
  const tag = newTag(name, owner.id)
  // Takes the first articles in the order `inTurn` made them, or fewer if the author hasn't
  // written that many. An item holds one tag, and no author is listed twice, so nothing is
  // overwritten.
  articles
    .filter(({ by }) => by === owner.id)
    .slice(0, count)
    .forEach((item) => (item.tag = tag.id))
}

for (const [start, price] of [
  ['一份二手房估价', 12],
  ['签二手房合同前', 20],
  ['装修预算二十万', 18],
  ['收了二十年租', 15],
  ['楼层怎么选', 9],
  ['老房翻新四十五天', 6],
] as const) {
  const item = called(start)
  item.price = price
  // The price also serves as the number of days since the purchase. Of these, the articles at 20
  // and 18 are bought and the one at 15 is not.
  if (price > 15) purchases.set(reader, item.id, true, ago(price))
}
// Assigning `files` replaces a clip chosen by cover, so this must stay after that step.
for (const [start, price] of [
  ['乒乓球滚', 8],
  ['老厨房翻新', 5],
  ['110平四房', 10],
] as const)
  Object.assign(called(start), { price, files: ['seed/clip-guide.mp4'], video_time: 24, is_download: true })

const paper = (title: string) => `seed/${title}.pdf`
/**
 * The names must follow the order of the titles. The cast is needed because `map` doesn't keep the
 * number of entries in its type.
 */
const [checklist, taxes, lease] = ['看房检查表四十项', '二手房税费对照表', '租房合同要点十二条'].map(paper) as [
  string,
  string,
  string,
]
const papers = [checklist, ...['装修预算参考表', '贷款申请资料清单', '收房工具与步骤'].map(paper)]
articles.forEach(({ title, files }, at) => {
  // Positions 35, 71 and 107 get a document: one that suits the title, or else the next of
  // `papers`, with index 0, 1, 2. The push relies on each item having its own `files` array.
  if (at % 36 === 35)
    files.push(/租/.test(title) ? lease : /过户|成交/.test(title) ? taxes : pick(papers, (at - 35) / 36))
})
// These assignments replace whatever the loop above may have added.
called('毕业租第一套房').files = [lease]
called('契税、个税').files = [taxes]
called('一份二手房估价').files = [checklist, taxes]
called('收房那天').files = [paper('收房工具与步骤')]

/** Of the agencies' published homes that `fits` accepts, finds the one whose price is nearest to `price`: in 万元 for a
 *  sale, in 元 a month for a rent. */
export const homeFor = (price: number, fits: (room: Room) => unknown): Room | undefined =>
  rooms
    .filter((room) => room.LRLX === '住宅' && room.with_mechanism && onShelf(room) && fits(room))
    .toSorted((a, b) => Math.abs(Number(a.SJ ?? a.ZJ) - price) - Math.abs(Number(b.SJ ?? b.ZJ) - price))[0]
const tour = called('三分钟走完')
const shop = 'https://shop.example.com/item/'
const [, club] = clubs as [unknown, (typeof clubs)[0]]
/**
 * Rooms and videos are linked by uuid, the circle by id. Testing `SJ` limits the search to sales,
 * since a monthly rent in 元 can't be compared with a price in 万元.
 */
const links: [string, Link][] = [
  ['看懂一座城的房价', { type: 'circle', id: club.id }],
  ['同一栋楼差价六十万', { type: 'room', id: homeFor(570, ({ SJ }) => SJ)!.uuid }],
  [
    '今天陪客人复看',
    { type: 'room', id: homeFor(400, ({ SJ, with_user }) => SJ && with_user === userNamed('谢俊豪').id)!.uuid },
  ],
  ['南北通透真的', { type: 'video', id: tour.uuid }],
  ['灯光对了', { type: 'taobao', url: `${shop}floor-lamp` }],
  ['收房那天', { type: 'jd', url: `${shop}inspection-hammer` }],
]
for (const [start, outer_chain] of links) called(start).outer_chain = outer_chain

/**
 * One object shared by three items, so a change made through one shows in the others.
 */
const beach = { address_name: '环岛路木栈道', address: '厦门市思明区环岛南路', longitude: 118.1197, latitude: 24.4339 }
for (const start of ['搬到海边', '傍晚六点四十', '这座城市适合散步']) called(start).place = beach
// Must follow the hand-made choices, which mark their items as original.
called('跨海大桥通车一周年').is_original = contentKind.reprinted
called('次新房和老房子').is_original = contentKind.adapted
for (const start of ['父母出钱买房', '为了上学搬家']) called(start).restricted = '仅粉丝可评论'
for (const start of ['收房那天', '公交首末站']) called(start).promote = `promote-${called(start).id}`

// Stays undefined for an author who isn't a member of an agency.
for (const item of all) item.agency = members.find(({ uid }) => uid === item.by)?.mechanism_id

// Joins the shared list once dates and links are set. The reader also gets a draft and a post
// dated a day and a half ahead.
items.push(
  ...all,
  newItem({
    news_type: newsType.article,
    by: reader.id,
    title: '看了二十一套房之后，我给自己列的三条底线',
    body: '<p>写到一半，周末把照片补上。</p>',
    draft: true,
  }),
  newItem({
    news_type: newsType.micro,
    by: reader.id,
    body: '周六去看第二十二套，希望是最后一套。',
    at: Date.now() + DAY * 1.5,
  }),
)
// Sorts the shared array in place, newest first; later modules rely on that order.
items.sort((a, b) => b.at - a.at)

/** Items near the top of the recommended feed. */
const seen = recommendedSlots
  .filter((slot): slot is Item => typeof slot === 'object' && !Array.isArray(slot))
  .slice(0, 90)
// Goes from the bottom up, so the records are made oldest first. With 90 items the first is dated
// 3.75 days ago, and the last, at the top of the feed, one hour ago.
seen.toReversed().forEach((item, at) => {
  const when = ago((seen.length - at) / 24)
  // The four tests are independent: the item at 9 is visited and liked, the one at 2 is liked
  // without a visit.
  if (at % 3 === 0) visits.set(reader, item.id, true, when)
  if (at % 7 === 2) likes.set(reader, item.id, true, when)
  if (at % 8 === 3) collections.set(reader, item.id, true, when)
  if (at % 21 === 5) shares.set(reader, item.id, true, when)
})
// Ballots are keyed by the user's id, whereas the lists above take the user.
votes[1]!.poll!.ballots.set(reader.id, 1)
