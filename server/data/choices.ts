/** Lists to choose from, and words to search for. */
import type { Constant } from '../../src/model/app'

const list = (titles: string): Constant[] => titles.split(' ').map((title, at) => ({ title, value: String(at + 1) }))

export const constants: Record<string, Constant[]> = {
  interest: list(
    '买房攻略 二手房 新房楼盘 租房生活 装修设计 小户型 家居好物 楼市政策 房贷理财 公积金 学区教育 城市规划 地铁沿线 物业邻里 商铺投资 写字楼 法律维权 验房避坑 园艺阳台 海边生活',
  ),
  age: list('18岁以下 18-24岁 25-34岁 35-44岁 45-59岁 60岁以上'),
}

/** Shown in the search bar, one after the other. */
export const hotWords = ['存量房贷利率调整', '带押过户', '加装电梯', '学区', '小户型', '地铁6号线', '验房', '租房']
export const suggestedWords = [
  '南北通透',
  '公积金',
  '四房两卫',
  '五缘湾',
  '合租',
  '定金',
  '厨房',
  '湖滨里',
  '样板间',
  '海边',
]

/** Words that may not be published, with the reason. */
export const refusedWords: Record<string, string> = {
  保证升值: '虚假宣传',
  代开发票: '违法信息',
  办假证: '违法信息',
  包过贷款: '虚假宣传',
  刷单返利: '欺诈信息',
}
