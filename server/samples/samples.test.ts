/** Checks that the sample content is believable, for example that texts fit their homes and writers. */
import { expect, it } from 'vitest'
import { flatListing, floorLevel } from '../../src/model/houseDetails'
import { picturesOf } from '../../src/model/houseFacts'
import { LONGEST_TITLE } from '../../src/model/listingEntry'
import type { Building } from '../../src/model/project'
import type { Listing } from '../../src/model/room'
import '../routes'
import { viewings } from '../data/customers'
import { agentReviews } from '../data/roomRecords'
import { buildingOf, rooms, rowOf } from '../data/rooms'
import type { Room } from '../data/roomTypes'
import { ago } from '../data/seed'
import { commentsOn } from '../data/comments'
import { posts } from '../data/circlePosts'
import { items } from '../data/news'
import { userOf } from '../data/people'
import { estateComments, estates, questions } from '../data/projects'
import { brokerAgency, builderAgency, usersWithoutProfile, staffOf } from './cast'
import { placesAround } from '../map/places'

/**
 * A listing with the values that the checks compare, already parsed from its text fields, so that
 * a claim can be a plain comparison.
 */
interface Facts extends Listing {
  floor: number
  floors: number
  deed: string
  building: Building
  finish: string
  /** The three stops that the listing's page shows. */
  stops: string
}

/**
 * Searched once for each estate, since homes in the same estate share their stops. The key is the
 * estate's id, which a room holds in `with_room`.
 */
const stopsBy = new Map(
  estates.map(({ id, lat, lng }) => {
    const stops = placesAround({ lat: Number(lat), lng: Number(lng) }, { radius: 1000, types: ['150500', '150700'] })
    return [id, stops.slice(0, 3).map(({ name }) => name)]
  }),
)

function factsOf(room: Room): Facts {
  const flat = flatListing(room as Listing)
  // The floor is the second part of the door number: '3-12-1202' gives 12. Without a second part
  // it is NaN, which makes every comparison false, so a text that names a floor then counts as
  // wrong.
  const [, floor = NaN] = String(flat.XXDZ).split('-').map(Number)
  // Takes the first date found in `SFMN`, or in `FBDJRQ` if the former is absent. A home without a
  // date gets an empty string, which `held` rejects and the deed test skips.
  const deed = /\d{4}-\d\d-\d\d/.exec(String(flat.SFMN ?? flat.FBDJRQ))?.[0] ?? ''
  const building = buildingOf(room)!
  return {
    ...flat,
    floor,
    floors: Number(flat.ZLC),
    deed,
    building,
    finish: String(flat.ZX ?? flat.ZXQK),
    stops: stopsBy.get(room.with_room)!.join(),
  }
}

/**
 * A listing without `HX` gives undefined, which counts as a false claim.
 */
const count = (HX: string) => (facts: Facts) => facts.HX?.startsWith(HX)
/**
 * Dates written year first sort correctly as strings, so no parsing is needed. `held(5, 99)` asks
 * for a deed at least 1825 days old. An empty deed passes the first comparison but fails the
 * second.
 */
const held = (from: number, to: number) => (facts: Facts) =>
  facts.deed <= ago(from * 365).slice(0, 10) && facts.deed > ago(to * 366).slice(0, 10)
const faces = (toward: RegExp) => (facts: Facts) => toward.test(facts.CX!)

/** Words in a text, and the facts that make them true. */
const claims: [RegExp, (facts: Facts) => unknown][] = [
  [/一楼/, ({ floor }) => floor === 1],
  [/二楼/, ({ floor }) => floor === 2],
  [/顶楼/, ({ floor, floors }) => floor === floors],
  [/高楼层(?!。)|高层/, ({ floor, floors }) => floor * 3 >= floors * 2],
  [/中间楼层/, ({ floor, floors }) => floor * 3 >= floors && floor * 3 < floors * 2],
  [/低楼层|楼层偏低/, ({ floor, floors }) => floor * 3 < floors],
  [/满五/, held(5, 99)],
  [/满两年(?!了吗)/, held(2, 5.1)],
  [/满五唯一/, ({ SFWY }) => SFWY === '唯一'],
  [/毛坯/, ({ finish }) => finish === '毛坯'],
  [/精装|拎包入住|保养/, ({ finish }) => /精装|豪华/.test(finish)],
  [/豪装|豪华/, ({ finish }) => finish === '豪华装修'],
  [/简装|装修简单/, ({ finish }) => finish === '简装装修'],
  [/南北|朝南|南向/, faces(/南/)],
  [/朝东/, faces(/东/)],
  [/朝北/, faces(/北/)],
  [/一室/, count('1室')],
  [/两房|两间卧室/, count('2室')],
  [/三房/, count('3室')],
  [/四房/, count('4室')],
  [/车位/, ({ YWCW, TCWLX, FWYT }) => YWCW === '有车位' || /免费|可租/.test(String(TCWLX)) || FWYT === '车库'],
  [/学区名额|学区房/, ({ XQME }) => XQME === '有学区名额'],
  [/地铁/, ({ stops }) => stops.includes('地铁')],
  [/(?<!少等|不等)电梯/, ({ building, FWYT }) => building.SFYDT === '是' || FWYT === '车库'],
  [/次新/, ({ building }) => new Date().getFullYear() - Number(building.JCND) < 9],
  [/花园$|别墅|独栋/, ({ FWYT, floors }) => FWYT === '别墅' && floors <= 4],
  [/带租约/, ({ XYZLSJ }) => XYZLSJ === '有租约，带租约转让'],
  [/一楼|临街|底商/, (facts) => floorLevel(facts) === '低'],
  [/月底可/, ({ KFSJ }) => !String(KFSJ).includes('随时')],
  [/地库/, ({ building }) => building.SFYDT === '是'],
  [/随时入住|可看/, ({ KFSJ, FWXZ }) => FWXZ !== '出租中' || !String(KFSJ).includes('随时')],
]

it('gives listings titles that the entry form accepts', () => {
  expect(rooms.map(({ name = '' }) => name).filter((name) => name.length > LONGEST_TITLE)).toEqual([])
})

// Claims work in one direction: a text fails if it contains the words of a claim whose check is
// falsy, while a fact that no text mentions is no error. On floor 4 of 6, "高楼层" holds since 4 * 3
// >= 6 * 2. Floor 3 is in the middle, since 9 lies between 6 and 12, and floor 1 is low, since 3 <
// 6.
it('describes no home against its facts', () => {
  const wrong = rooms.flatMap((room) => {
    const facts = factsOf(room)
    // Reviews and viewings belong to the row's id, but estate comments to the room's `uuid`, so
    // both keys are needed to gather the texts.
    const row = rowOf(room).id
    const review = agentReviews.get(row)
    const said = viewings.filter((one) => one.row === row).map(({ describe }) => describe ?? '')
    const {
      selling_points = '',
      unit_types_desc = '',
      surrounding_supporting = '',
      community_introduction = '',
    } = review ?? {}
    // The texts stay separate instead of being joined. A pattern such as /花园$/ then sees the end
    // of each one, and a failure names the exact text beside the home's facts.
    return [
      room.name!,
      ...room.BQ!.split('、'),
      selling_points,
      unit_types_desc,
      surrounding_supporting,
      community_introduction,
      ...said,
      ...estateComments.filter(({ on }) => on === room.uuid).map(({ content }) => content),
    ]
      .filter((text) => claims.some(([words, isTrue]) => words.test(text) && !isTrue(facts)))
      .map(
        (text) =>
          `${room.id} ${facts.HX} ${facts.CX} ${facts.finish} ${facts.XXDZ}/${facts.ZLC} ${facts.deed}: ${text}`,
      )
  })
  expect(wrong).toEqual([])
})

it('gives each home a deed younger than its building, and fitting pictures', () => {
  for (const room of rooms) {
    const { deed, building, finish, LRLX, name } = factsOf(room)
    // The comparison is strict, so a deed from the building's own year fails too.
    if (deed) expect(Number(deed.slice(0, 4)), name).toBeGreaterThan(Number(building.JCND))
    const inside = picturesOf(room.SNT ?? room.business?.business_info.SNT).join()
    const furnished = /living|bedroom|kitchen|dining/.test(inside)
    // Checks both directions: a finished home must show furnished rooms, and a bare one or a shop
    // must not. The `!!` is needed because `toBe` compares with a boolean, while `HX` is a string.
    expect(furnished, `${name} ${inside}`).toBe(LRLX === '住宅' && finish !== '毛坯' && !!room.HX)
  }
})

/** A sample comment that matches the first pattern of a pair may stand only below an item that matches the second. */
const specific: [RegExp, RegExp][] = [
  [/电梯|分摊表|一楼的补偿/, /电梯/],
  [/八百米/, /八百米/],
  [/学位/, /学位/],
  [/四十五天/, /四十五天/],
  [/乒乓球/, /乒乓球/],
  [/转让费/, /转让费/],
  [/豆浆/, /豆浆/],
]

it('has no agent who receives visitors for a developer', () => {
  const advisers = estates.flatMap((one) => one.advisers.map(({ user }) => user))
  // Without this line the next check would also pass if no estate had an adviser.
  expect(advisers).not.toEqual([])
  expect(advisers.filter((user) => staffOf(brokerAgency).includes(user))).toEqual([])
})

it('has only one home for each door number', () => {
  // A door number needs to be unique only within its estate, so the two are compared as a pair.
  // Rooms without a door number are left out.
  const doors = rooms.map((room) => [room.with_room, factsOf(room).XXDZ]).filter(([, door]) => door)
  // The pairs are arrays, which `===` compares by identity, so they are turned into strings first.
  // Only the second and later homes with the same door are reported.
  expect(doors.filter((door, at) => doors.findIndex((one) => `${one}` === `${door}`) < at)).toEqual([])
})

it('has comments that fit the text above them', () => {
  // Title and body are searched together, so the matching word may stand in either. A comment with
  // none of the special words fits anywhere.
  const wrong = items.flatMap((item) =>
    commentsOn(item)
      .filter(({ text }) => specific.some(([words, about]) => words.test(text) && !about.test(item.title + item.body)))
      .map(({ text }) => `${item.title || item.body}: ${text}`),
  )
  expect(wrong).toEqual([])
})

/**
 * Returns each repeat but not the first occurrence: a text that occurs three times appears twice
 * in the result.
 */
const twice = (texts: string[]) => texts.filter((text, at) => texts.indexOf(text) < at)

it('contains no text twice', () => {
  // Splitting at the tags compares single paragraphs, even between different articles. Pieces of
  // up to 12 characters may repeat, which also covers the empty ones between adjacent tags.
  const paragraphs = items.flatMap(({ body }) => body.split(/<[^>]+>/)).filter((text) => text.length > 12)
  expect(twice(paragraphs)).toEqual([])
  expect(twice(posts.map(({ content }) => content))).toEqual([])
  expect(
    twice([...estateComments, ...questions].filter(({ content }) => content.length > 20).map(({ content }) => content)),
  ).toEqual([])
})

it('has no user who says the same thing twice', () => {
  // Here even short texts count, as the writer is part of the key: two users may both say the same
  // few words, but one user may not. Users who share a nickname count as one.
  const said = [
    ...items.flatMap((item) => commentsOn(item)).map(({ by, text }) => ({ by, text })),
    ...posts.map(({ by, content }) => ({ by, text: content })),
    ...[...estateComments, ...questions].map(({ by, content }) => ({ by, text: content })),
  ]
  expect(twice(said.map(({ by, text }) => `${userOf(by)!.nickname}: ${text}`))).toEqual([])
  // A user may start only one thread below an item, but may reply there any number of times.
  const openings = items.flatMap((item) => commentsOn(item).filter(({ parent }) => !parent))
  expect(twice(openings.map(({ by, on }) => `${userOf(by)!.nickname} on ${on}`))).toEqual([])
})

it('gives a user without personal facts a single post', () => {
  expect(
    twice(items.filter(({ by }) => usersWithoutProfile.includes(by)).map(({ by }) => userOf(by)!.nickname)),
  ).toEqual([])
})

it('has nothing written in the middle of the night', () => {
  // Local midnight in milliseconds. Whatever was written today is exempt from the check below,
  // which otherwise rejects the hours 0 to 6 and accepts 7:00.
  const today = new Date().setHours(0, 0, 0, 0)
  const written = [...items.map(({ at }) => at), ...posts.map(({ created_at }) => Date.parse(created_at))]
  expect(written.filter((at) => at < today && new Date(at).getHours() < 7)).toEqual([])
})

/** Statements that only some people can make about themselves. */
const trades: [RegExp, (by: number, profession: string) => unknown][] = [
  [
    /陪客人|带看.组|刚从.+签约回来|客人复看/,
    (by) => [brokerAgency, builderAgency].some((one) => staffOf(one).includes(by)),
  ],
  [/我做.+律师|^客户问：“律师|调解成功/, (_, profession) => profession === '律师'],
  [/在.+量房/, (_, profession) => /设计师|工程师/.test(profession)],
  [/合租招室友|室友留了/, (_, profession) => !profession || profession === '研究生'],
  [/下夜班/, (_, profession) => profession === '护士'],
  [/收了二十年租|租客开店/, (_, profession) => profession === '个体经营者'],
]

it('has users who write only about their own life', () => {
  // Only the title is tested if there is one, otherwise the body. A user without a profession is
  // passed on as an empty string, which the claim about shared flats accepts and the other
  // profession checks reject.
  const wrong = items.filter(({ by, title, body }) =>
    trades.some(([words, fits]) => words.test(`${title || body}`) && !fits(by, userOf(by)!.profession ?? '')),
  )
  expect(wrong.map(({ by, title, body }) => `${userOf(by)!.nickname}: ${title || body}`)).toEqual([])
})
