/** Makes the sample circles with their members, posts and comments. */
import dayjs from 'dayjs'
import { circleRole, membershipStatus, postType } from '../../src/model/circle'
import { membershipTerm, joiningMethod } from '../../src/model/circleSettings'
import { contentKind } from '../../src/model/publish'
import {
  addPost,
  addRemark,
  challenges,
  postCollections,
  postLikes,
  posts,
  postVisits,
  remarks,
} from '../data/circlePosts'
import {
  clubs,
  createClub,
  addMembership,
  membershipIn,
  newLabel,
  memberships,
  membersOf,
  nextEntryId,
  themes,
} from '../data/circles'
import type { Club, Membership } from '../data/circleTypes'
import { people, userOf } from '../data/people'
import { ago, byDay, DAY, latestFirst, pick, stamp } from '../data/seed'
import { usersWithProfile } from './cast'
import { userNamed } from './themes'
import {
  challengeNotes,
  circleRemarks,
  circleTexts,
  filmingAdvice,
  homeworkAnswers,
  labelledTexts,
  longTexts,
  threadReplies,
} from './circleTexts'

const scenes = [
  'living1',
  'tower1',
  'kitchen',
  'park',
  'living3',
  'plan',
  'street',
  'bedroom2',
  'river2',
  'dining',
  'bedroom1',
  'desk',
]
const scene = (at: number) => `seed/${pick(scenes, at)}-${at % 7}.svg`
const files = ['seed/看房检查表四十项.pdf', 'seed/二手房税费对照表.pdf']

circleTexts.forEach((text, at) => {
  const owner = people.find(({ card_name }) => card_name === text.owner)!
  const one = createClub({
    title: text.title,
    avatar: `seed/${text.emblem}.svg`,
    themes: themes.filter(({ title }) => text.themes.includes(title)),
    price: text.price,
    pay_type: at % 2 ? membershipTerm.commonEnd : membershipTerm.yearFromJoining,
    owner: owner.id,
    introduction: text.introduction,
    highlights: at % 3 ? `seed/${pick(scenes, at * 2)}-${at}w.svg` : '',
    columns: text.columns.map((title) => ({ id: nextEntryId(), title })),
    labels: text.labels.map((title) => newLabel(title)),
    heat: 4_860 - at * 297,
    income: text.price * (38 + ((at * 17) % 60)),
    created_at: ago(640 - at * 31),
  })
  const joined = (n: number) => ({ created_at: ago(300 - ((n * 13 + at) % 290)) })
  one.config.alarm_clock_article_quantity = 7
  one.config.column_nickname = text.columns.length ? `专栏：${text.columns.join('、')}` : ''
  addMembership(one, owner.id, circleRole.owner, { introduction: owner.introduction })
  usersWithProfile
    .filter((id, n) => id !== owner.id && (n * 7 + at * 5) % 3 !== 0)
    .forEach((id, n) => addMembership(one, id, n === 4 ? circleRole.admin : circleRole.member, joined(n)))
  text.helpers
    .split(' ')
    .forEach((name, n) => addMembership(one, userNamed(name).id, n ? circleRole.guest : circleRole.partner, joined(n)))
})
const titled = (name: string): Club => clubs.find(({ title }) => title === name)!

/** The reader is a member of some circles, and can try out joining others. */
const [reader, agent, admin] = people
const joinedByReader = ['看懂房价', '小户型改造现场', '租客互助站', '我们上车了', '地铁沿线找家', '带看实战课']
clubs.forEach((one) => {
  const at = memberships.findIndex(({ club: id, uid }) => id === one.id && uid === reader!.id)
  if (joinedByReader.includes(one.title)) addMembership(one, reader!.id)
  else if (at >= 0) memberships.splice(at, 1)
})

membershipIn(titled('小户型改造现场').id, reader!.id)!.expires = ago(-12.5)
addMembership(titled('商铺投资日记'), agent!.id, circleRole.member, { expires: ago(10.5) })
titled('六平米阳台').config.is_approve = 1
Object.assign(titled('老楼加装电梯').config, { no_new_join: 1, joining_method: joiningMethod.closed })
Object.assign(titled('看懂房价').config, { watermark: 1, copy_forbidden: 1, share_theme: 0 })

/** This circle belongs to the agent. Most of its memberships end in about three weeks, so that you can try out renewing
 *  one. */
const course = titled('带看实战课')
const yearsBeforeEnd = (years: number) => stamp(dayjs(ago(-20.5)).subtract(years, 'year').valueOf())
Object.assign(course, { pay_type: membershipTerm.commonEnd, created_at: yearsBeforeEnd(2), expires: yearsBeforeEnd(0) })
memberships.splice(memberships.indexOf(membershipIn(course.id, admin!.id)!), 1)
for (const row of membersOf(course)) row.expires = course.expires
membershipIn(course.id, agent!.id)!.created_at = course.created_at
membershipIn(course.id, reader!.id)!.created_at = ago(210)
membersOf(course).findLast(({ role }) => role === circleRole.guest)!.role = circleRole.member
for (const row of membersOf(course))
  if (row.role <= circleRole.guest) row.introduction = userOf(row.uid)!.introduction ?? ''
course.labels.push(newLabel('课程通知', { is_all: 0 }))

/** The posts of each circle over the last weeks. */
clubs.forEach((one, at) => {
  const text = circleTexts[at]!
  const crowd = membersOf(one).filter(({ role }) => role !== circleRole.owner)
  const day = (n: number) => 0.15 + n * 3.1 + at * 0.37
  const make = (values: Parameters<typeof addPost>[0], n: number) =>
    addPost({
      heat: 1_286 - ((n * 173 + at * 97) % 1_150),
      likes: (n * 19 + at * 7) % 64,
      created_at: ago(day(n)),
      ...values,
    })

  text.clocks.forEach(([title, description, total_days], n) =>
    challenges.push({
      id: nextEntryId(),
      club: one.id,
      by: one.owner,
      title,
      description,
      total_days,
      end_date: '',
      show_type: 0,
      created_at: ago(20 + n),
    }),
  )
  /** Splits a sample line into its text and its writer, who becomes a member if necessary. */
  const signed = (text: string) => {
    const [content = '', name] = text.split('@')
    const by = name ? userNamed(name).id : one.owner
    if (!membershipIn(one.id, by)) addMembership(one, by, circleRole.member, { created_at: ago(120 + (by % 90)) })
    return { content, by }
  }
  const clock = challenges.find(({ club: id }) => id === one.id)
  const topics = text.homework.map((content, n) =>
    make({ club: one.id, by: one.owner, type: postType.homeworkTopic, content, created_at: ago(24.2 + n * 9) }, n),
  )
  const labelsIn = (content: string) => one.labels.filter(({ title }) => content.includes(title)).map(({ id }) => id)
  const written = [...text.posts, ...(labelledTexts[one.title] ?? [])]
  written.forEach((line, n) => {
    const { content, by } = signed(line)
    const attached = /附件|附上|表格|模板|清单|打印/.test(content)
    const pictures = attached && n === 0 ? 0 : [1, 3, 0, 2, 1, 4, 0][(n + at) % 7]!
    make(
      {
        club: one.id,
        by,
        content,
        images: Array.from({ length: pictures }, (_, m) => scene(at * 3 + n * 2 + m)),
        attachments: attached ? [pick(files, n + at)] : [],
        labels: labelsIn(content),
        columns: n % 3 === 0 && one.columns[0] ? [pick(one.columns, n).id] : [],
        original: n % 2 ? contentKind.unstated : contentKind.original,
        essence: n < 2 || n === 5,
        top: n === 0,
      },
      n,
    )
  })
  longTexts[one.title]?.forEach(([content, file], n) => {
    const values = {
      content,
      attachments: file ? [`seed/${file}`] : [],
      labels: labelsIn(content),
      original: contentKind.original,
    } as const
    const { id } = make(
      { ...values, club: one.id, by: one.owner, essence: !n, created_at: ago(day(n * 3) + 0.9) },
      n + 1,
    )
    addRemark({
      post: id,
      by: pick(crowd, n + at).uid,
      content: pick(circleRemarks, 8 + n * 2)[0],
      created_at: ago(day(n * 3)),
    })
  })
  text.questions.forEach(([line, answer], n) => {
    const { content, by } = signed(line)
    const post = make(
      { club: one.id, by, type: postType.question, content, asked: one.owner, created_at: ago(6 + n * 8 + at * 0.2) },
      n + 4,
    )
    addRemark({ post: post.id, by: one.owner, content: answer, pinned: true, created_at: ago(5.6 + n * 8 + at * 0.2) })
  })
  const [topic] = topics
  if (topic)
    homeworkAnswers[one.title]?.forEach((line, n) =>
      make(
        {
          club: one.id,
          ...signed(line),
          homework: topic.id,
          images: [scene(at + n)],
          created_at: ago(12.8 + n * 4.1),
        },
        n + 2,
      ),
    )
  if (clock)
    challengeNotes[one.title]?.forEach((line, n) =>
      make(
        {
          club: one.id,
          ...signed(line),
          clock: clock.id,
          images: n ? [] : [scene(at * 2)],
          created_at: ago(0.6 + n * 1.3),
        },
        n + 6,
      ),
    )
})

const outsiders = usersWithProfile.filter((id) => id !== admin!.id && !membershipIn(course.id, id))
/** Two applicants, two lapsed members and a banned member. */
const atTheDoor: Partial<Membership>[] = [
  { status: membershipStatus.waiting, created_at: ago(0.2) },
  { status: membershipStatus.waiting, created_at: ago(1.1) },
  { created_at: ago(560), expires: yearsBeforeEnd(1) },
  { created_at: ago(480), expires: yearsBeforeEnd(1) },
  { created_at: ago(96), banned: true },
]
atTheDoor.forEach((values, at) => addMembership(course, outsiders[at]!, circleRole.member, values))

const ageOf = ({ created_at }: { created_at: string }) => (Date.now() - Date.parse(created_at)) / DAY
const isEssay = ({ type, clock, homework }: (typeof posts)[0]) => type === postType.post && !clock && !homework
posts.filter(isEssay).forEach((post, at) => {
  for (let n = 0; n < (at * 5) % 4; n++) {
    const since = ageOf(post)
    const [content, reply] = pick(circleRemarks, at + n * 5)
    const thread = addRemark({
      post: post.id,
      by: pick(
        usersWithProfile.filter((id) => id !== post.by),
        at * 3 + n * 7,
      ),
      content,
      created_at: ago(since * (0.8 - n * 0.2)),
    })
    if ((at + n) % 5 < 2)
      addRemark({
        post: post.id,
        by: post.by,
        thread: thread.id,
        to: thread.by,
        content: reply,
        created_at: ago(since * 0.1),
      })
  }
})

/** A post with 25 comments, more than the app loads at once. One comment has more replies than are shown at first. */
const busy = posts.find(({ content }) => content.startsWith('退租那天'))!
const talkers = membersOf(titled('租客互助站'))
const busyFor = ageOf(busy)
const had = remarks.filter(({ post, thread }) => post === busy.id && !thread).length
const [lively] = Array.from({ length: 25 - had }, (_, n) =>
  addRemark({
    post: busy.id,
    by: pick(talkers, n + 2).uid,
    content: n ? pick(circleRemarks, n)[0] : filmingAdvice,
    created_at: ago(busyFor * (0.05 + n * 0.03)),
  }),
)
for (let n = 0; n < 5; n++) {
  const reply = { thread: lively!.id, to: lively!.by, created_at: ago(busyFor * (0.04 - n * 0.005)) }
  addRemark({
    ...reply,
    post: busy.id,
    by: pick(talkers, n + 5).uid,
    content: pick(threadReplies, n),
  })
}
latestFirst(remarks)
for (const written of [...posts, ...remarks]) written.created_at = stamp(byDay(Date.parse(written.created_at)))
posts.slice(2, 40).forEach((post, at) => {
  if (at % 5 === 0) postLikes.set(reader!, post.id, true, ago(at * 0.3))
  if (at % 7 === 1) postCollections.set(reader!, post.id, true, ago(at * 0.3))
  if (at % 3 === 0) postVisits.set(reader!, post.id, true, ago(at * 0.2))
})
