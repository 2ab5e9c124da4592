/** The facts about a project in four sections. */
import { fact, withUnit, type Fact } from '@/components/detail/facts'
import type { Project } from '@/model/project'
import { entriesOf, yesOrNo } from '@/model/projectFacts'

const row = (label: string, value: unknown, unit = '') => fact(label, withUnit(value, unit))
const rowOrDash = (label: string, value: unknown, unit = '') => fact(label, withUnit(value, unit) || '-')

interface Section {
  id: string
  name: string
  title?: string
  blocks: Fact[][]
}

export function factSheet(project: Project): Section[] {
  const info = project.info ?? {}
  const [sale, stage] = [project.sell?.[0], project.installment?.[0]]
  const basics = [
    row('楼盘特色：', info.XQTD),
    row('参考均价：', project.DJ, '元/m²'),
    rowOrDash('参考总价：', sale?.CKZJ, '万元'),
    row('物业类型：', project.LRLX),
    rowOrDash('建筑类型：', stage?.JZLX),
    rowOrDash('装修标准：', project.building?.[0]?.ZX),
    rowOrDash('产权年限：', stage?.CQNX),
    row('品牌：', project.PP),
    row('开发商：', project.KFS),
    row('所在区域：', project.SSCQ),
    row('楼盘位置：', project.LPDZ),
  ]
  const sales = [
    rowOrDash('售卖状态：', sale?.XSZT),
    rowOrDash('售卖楼栋：', sale?.XSLD),
    rowOrDash('售卖户型：', sale?.XSHX),
    rowOrDash('最新开盘：', sale?.ZXKPSJ),
    rowOrDash('最近交房：', sale?.ZJJFSJ),
    row('售楼地址：', project.SLDZ),
    row('接待时间：', project.JDSJ),
    row('是否验资：', yesOrNo(project.SFYZ, '是', '否')),
  ]
  const permits = (project.sell ?? []).map(({ YSZH, FZSJ, BDLD }) => [
    row('预售证：', YSZH),
    row('发证时间：', FZSJ),
    row('绑定楼栋：', BDLD),
  ])
  const overview = [
    row('占地面积：', info.ZDMJ, 'm²'),
    row('建筑面积：', info.ZJZMJ, 'm²'),
    row('绿化率：', info.LHL, '%'),
    row('容积率：', info.RJL),
    row('规划车位：', info.GHCW),
    row('车位配比：', info.CWPB),
    row('规划楼栋：', info.LDSL),
    row('规划户数：', info.ZHS),
    row('物业公司：', info.WYGS),
    row('物业费用：', info.WYF, '元/㎡/月'),
    row('供暖方式：', info.GNLX),
    row('供水方式：', info.YSLX),
    row('供电方式：', info.YDLX),
    row('是否有燃气：', yesOrNo(info.SFYRQ, '是', '否')),
    row('小区特点：', entriesOf(info.XMPT).join('、')),
  ]
  return [
    { id: 'tab0', name: '基础信息', blocks: [basics] },
    { id: 'tab1', name: '销售信息', blocks: [sales] },
    { id: 'tab2', name: '预售许可证', blocks: permits },
    { id: 'tab3', name: '楼盘情况', title: '楼盘概况', blocks: [overview] },
  ]
}
