import { expect, it } from 'vitest'
import type { Project } from '@/model/project'
import { factSheet } from './factSheet'

it('lists a project’s facts at their labels, and each presale permit with its building', () => {
  const basics = {
    LPMC: '澜悦湾',
    DJ: 56800,
    PP: '澜湾',
    KFS: '鹭澜',
    SSCQ: '厦门市-湖里区',
    LPDZ: '环湾路',
  }
  const office = { SLDZ: '营销中心', JDSJ: '09:00-21:00', SFYZ: '是' }
  const first = {
    CKZJ: '386-625',
    XSZT: '在售',
    XSLD: '1号楼',
    XSHX: '两房',
    ZXKPSJ: '2026-10-04',
    ZJJFSJ: '2028-02-26',
  }
  const plot = { ZDMJ: 18000, ZJZMJ: 62000, LHL: 30, RJL: 3.44, GHCW: 576, CWPB: '1:0.9', LDSL: 8, ZHS: 640, WYF: 1.8 }
  const life = { WYGS: '安里', GNLX: '无供暖', YSLX: '民用水', YDLX: '商用电', SFYRQ: '否', XQTD: '人车分流' }
  const project: Project = {
    id: 1,
    LRLX: '住宅',
    ...basics,
    ...office,
    building: [{ LDMC: '1号楼', ZX: '精装修' }],
    installment: [{ CQNX: '70', JZLX: '小高层' }],
    sell: [first, { YSZH: '第2号', FZSJ: '2026-09-20', BDLD: '2' }],
    info: { ...plot, ...life, XMPT: '["会所","食堂"]' },
  }
  const sections = factSheet(project).map(({ name, blocks }) => [
    name,
    ...blocks.map((facts) => facts.map(({ label, value }) => label + value).join(' ')),
  ])
  expect(sections).toEqual([
    [
      '基础信息',
      '楼盘特色：人车分流 参考均价：56800元/m² 参考总价：386-625万元 物业类型：住宅 建筑类型：小高层 装修标准：精装修 ' +
        '产权年限：70 品牌：澜湾 开发商：鹭澜 所在区域：厦门市-湖里区 楼盘位置：环湾路',
    ],
    [
      '销售信息',
      '售卖状态：在售 售卖楼栋：1号楼 售卖户型：两房 最新开盘：2026-10-04 最近交房：2028-02-26 售楼地址：营销中心 ' +
        '接待时间：09:00-21:00 是否验资：是',
    ],
    ['预售许可证', '预售证： 发证时间： 绑定楼栋：', '预售证：第2号 发证时间：2026-09-20 绑定楼栋：2'],
    [
      '楼盘情况',
      '占地面积：18000m² 建筑面积：62000m² 绿化率：30% 容积率：3.44 规划车位：576 车位配比：1:0.9 规划楼栋：8 规划户数：640 ' +
        '物业公司：安里 物业费用：1.8元/㎡/月 供暖方式：无供暖 供水方式：民用水 供电方式：商用电 是否有燃气：否 小区特点：会所、食堂',
    ],
  ])
})
