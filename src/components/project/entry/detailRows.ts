/** The form rows for a stored project's details, and their values. */
import { band, heading } from '@/components/form/sections'
import { textsOf, type FormValues } from '@/composables/project/entry'
import { entriesOf, inWords, infoFields, lifeFields } from '@/model/projectFacts'
import { roomLists } from '@/tables/dictionary/room'
import { digitRow, numberRow, optionsOf, radioRow, selectRow, textRow, type EntryRow } from './rows'

export function detailsOf({ info, life }: { info?: FormValues; life?: FormValues }): FormValues {
  return inWords({ ...textsOf(info, infoFields), ...textsOf(life, lifeFields), XQSS: entriesOf(info?.XQSS) })
}

const yesNo = optionsOf(['是', '否'])
const needed = (row: EntryRow, verb = '请输入'): EntryRow => ({ ...row, required: verb + row.label })
const fee = (label: string, name: string, show: boolean) =>
  textRow(label, name, { placeholder: '请输入', maxlength: 20, show })
const joined = (names: string[]) => names.join()

export const detailRows = (model: FormValues): EntryRow[] => [
  heading('项目信息'),
  digitRow('占地面积', 'ZDMJ', { suffix: 'm²' }),
  digitRow('建筑面积', 'JJMJ', { suffix: 'm²' }),
  textRow('绿化率', 'LHL'),
  digitRow('容积率', 'RJL'),
  needed(
    {
      type: 'selectChange',
      label: '小区设施',
      name: 'XQSS',
      placeholder: '请选择',
      options: roomLists.communityFacilitiesList,
      format: joined,
    },
    '请选择',
  ),
  radioRow('人车分流', 'RCFL', yesNo),
  radioRow('是否封闭', 'SFFB', yesNo),
  numberRow('地上车位', 'DSCWS'),
  numberRow('地下车位', 'DXCWS'),
  textRow('车位配比', 'CWPB'),
  needed(digitRow('物业费', 'WYF', { suffix: '元/m²/月' })),
  textRow('停车服务费', 'TCFWF', { suffix: '元/月' }),
  needed(textRow('开发企业', 'KFQY')),
  needed(textRow('物业公司', 'WYGS')),
  textRow('物业电话', 'WYDH', { phone: true }),
  band,
  heading('生活信息'),
  needed(selectRow('用电类型', 'YDLX', roomLists.electricTypeList), '请选择'),
  selectRow('用水类型', 'YSLX', roomLists.waterTypeLIst),
  needed(radioRow('是否有燃气', 'SFYRQ', yesNo), '请选择'),
  digitRow('燃气费', 'RQF', { placeholder: '请输入', show: model.SFYRQ === '是' }),
  radioRow('是否有热水', 'SFYRS', yesNo),
  fee('热水费', 'RSF', model.SFYRS === '是'),
  radioRow('是否有中水', 'SFYZS', yesNo),
  fee('中水费', 'ZSF', model.SFYZS === '是'),
  selectRow('供暖类型', 'GNLX', roomLists.heatingTypeList),
  fee('供暖费', 'GNFY', Boolean(model.GNLX) && model.GNLX !== '无供暖'),
]
