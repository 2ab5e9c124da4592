/** The test accounts' home valuations and listing drafts, and unanswered questions about a project. */
import { people, type User } from '../data/people'
import { estates, questions } from '../data/projects'
import { nextQuestionId } from '../data/projectTypes'
import { homeCommunities, soldByBrokers } from './projectSamples'
import { keepValuation, saveDraft } from '../data/roomRecords'
import { ago, pick } from '../data/seed'
import { valuate } from '../data/valuation'
import { brokerAgency, usersWithoutProfile } from './cast'

/**
 * Fills the shared stores as soon as it is imported: two drafts for the second person in `people`,
 * twelve valuations for the first, and two questions at the front of `questions`. Nothing is
 * exported. Each group is added from its oldest record to its newest, with the ages given to `ago`
 * in days.
 */
const [reader, agent] = people as [User, User]
const named = (name?: string) => estates.find(({ LPMC }) => LPMC === name)!

saveDraft(agent, brokerAgency.id, {
  LRLX: '住宅',
  JYLX: '出租',
  YZXM: '许燕玲',
  YZSJ: '13800002210',
  ZJ: '4200',
}).create_time = ago(5.2)
saveDraft(agent, brokerAgency.id, {
  LRLX: '住宅',
  JYLX: '出售',
  name: '高层三房 客厅看湖',
  BQ: ['满五年', '有电梯'],
  cover: ['seed/living2-4.svg'],
  YZXM: '郑金水',
  YZSJ: '13800002217',
  with_room: homeCommunities[0]!.id,
  with_building: '2',
  SJ: '612',
  MJ: '108.5',
  HX: '3室2厅2卫',
  SNT: ['seed/living2-4.svg', 'seed/bedroom1-2.svg'],
}).create_time = ago(1.1)

for (let at = 11; at >= 0; at--) {
  const [estate, room_num] = [pick(homeCommunities, at * 5), pick([3, 2, 4, 3, 1, 5], at)]
  // The last term differs in each of the twelve rounds, as 7 and 12 have no common factor. With
  // two rooms and `at` = 1, the area is 18 + 54 + 7 = 79.
  const area = 18 + room_num * 27 + ((at * 7) % 12)
  const { projectInfo, area_price_array } = valuate(estate, room_num, area)
  const valuation = { by: reader.id, project: projectInfo, room_num, area, average_price: area_price_array.price }
  keepValuation(valuation, ago(0.6 + at * 3.37))
}

// `unshift` puts the second question, half a day old, ahead of the first, which is 1.5 days old.
for (const [at, content] of ['公积金和商贷可以组合吗？', '车位是只卖还是也能租？'].entries())
  questions.unshift({
    id: nextQuestionId(),
    project: named(soldByBrokers[0]).id,
    by: pick(usersWithoutProfile, 4 + at * 3),
    content,
    created_at: ago(1.5 - at),
    replies: [],
  })
