/** Fixed questions and an answer for the sample pages in `pages/redact/askAnswer`. */
export interface SampleQuestion {
  content: string
  heat: number
  reply: number
  read: number
  collection: boolean
}

const questions = (texts: string, heat: number) => (): SampleQuestion[] =>
  texts.split('|').map((content, at) => {
    const own = heat - at * Math.round(heat / 11) + content.length * 7
    return { content, heat: own, reply: 3 + (own % 87), read: own * 6 + at * 131, collection: false }
  })

/** For each of the tabs "全部", "热点" and "最新" a function that creates its list. */
export const boards = [
  questions(
    '首套房选近郊新房还是市区老房？|楼层怎么选，中间层一定最好吗？|公积金和商贷怎么组合最省钱？|二手房签约前要查清哪些事？|八十平的房子做三房会不会太挤？|西晒的房子住起来到底怎么样？|带租约的房子能不能买？|物业费贵的小区值得吗？',
    3200,
  ),
  questions(
    '存量房贷利率调整后还要提前还吗？|带押过户办下来要多久？|老小区加装电梯，一楼该怎么补偿？|地铁开通前后房价差多少？|学区重新划片，买了房怎么办？|先卖后买还是先买后卖？|现房销售对买房人有什么好处？|租金回报率多少才算合理？',
    9600,
  ),
  questions(
    '收房时发现墙面空鼓该找谁？|回南天怎么给衣柜防潮？|合租时押金怎么约定才稳妥？|开放式厨房能通燃气吗？|车位是买还是租划算？|顶楼带阁楼的房子好卖吗？|中介费可以谈到多少？',
    480,
  ),
]

export const furtherQuestions = questions(
  '婚前买房写谁的名字更合适？|装修半包和全包怎么选？|临街的房子装隔音窗有用吗？|公寓和住宅的区别有多大？|给父母买养老房要看什么？|期房延期交付能要求赔偿吗？|一楼带院子的房子有哪些坑？|等额本金和等额本息怎么选？',
  1500,
)

/** The only answer of the detail page. */
export const sampleAnswer = {
  title: '首套房选近郊新房还是市区老房？',
  author: { img: 'seed/f4.svg', name: '晚晴的家', date: '06-18 09:24', from: '福建' },
  blocks: [
    {
      text: '两种我都住过。先说结论：如果未来五年工作地点不会变，通勤时间比房龄重要得多。',
      picture: 'seed/street-1w.svg',
    },
    {
      text: '第一套买在近郊，小区新、绿化好，可是每天来回两个半小时。第三年换到市区的老小区，面积小了二十平，晚饭却能在家吃了。',
      picture: 'seed/living2-1w.svg',
    },
    {
      text: '老房子要多留一笔钱换水电和窗户，看房时记得问清楼里有没有加装电梯的计划。把这两笔账算进去再比较，就不容易后悔。',
    },
  ],
}
