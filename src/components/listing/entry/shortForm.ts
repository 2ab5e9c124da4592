/** The fields and rules of the page `pages/house/info/enterRoom`, a short form for a new listing. */
import { markRaw } from 'vue'
import type { enterHouse } from '@/api/room'
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Rules } from '@/components/form/rules'
import { heading } from '@/components/form/sections'
import type { Id } from '@/model/answer'
import { isHome } from '@/model/houseFacts'
import { isSale, ownerFields, type ListingKind } from '@/model/listingEntry'
import type { Project } from '@/model/project'
import { labels } from '@/tables/labels'
import {
  amount,
  textField,
  listingFields,
  needed,
  singleChoice,
  photos,
  section,
  multipleChoice,
  titleLimit,
} from './fields'
import HouseTypeChoice from './HouseTypeChoice.vue'
import PhotoPair from './PhotoPair.vue'
import ProjectWheel from './ProjectWheel.vue'

export const emptyShortForm = () => ({
  name: '',
  labels: [] as string[],
  cover: [] as string[],
  user_name: '',
  user_phone: '',
  telephone: '',
  identity_cards: [] as string[],
  otherUser: [] as object[],
  papers: [] as string[],
  with_project: undefined as Project | undefined,
  with_house_type: undefined as Id | undefined,
  building: '',
  detailed_address: '',
  price: '',
  area: '',
})
type ShortForm = ReturnType<typeof emptyShortForm>

const buildings = labels('1# 2# 3# 4# 5# 6# 7# 8# 9# 10# 11#')
const inputs = {
  name: { maxlength: 10 },
  phone: { type: 'number', maxlength: 11, placeholder: '请输入手机号码' },
}
const pair = (label: string, name: string, ...tiles: [string, string][]): FieldRecord => ({
  type: 'custom',
  widget: markRaw(PhotoPair),
  label,
  name,
  props: { tiles },
  labelPosition: 'top',
})

export function shortFields(kind: ListingKind, tags: string[], project?: Project): FieldRecord[] {
  const [shared, home, types] = [listingFields(kind), isHome(kind), project?.house_type ?? []]
  return [
    heading('基本信息'),
    textField('名称', 'name', { placeholder: '请输入房源名称', ...titleLimit }),
    multipleChoice(
      '标签',
      'labels',
      tags.map((name) => ({ name, value: name })),
      { format: String },
    ),
    photos('封面图', 'cover', 1, { uploadType: 'house', caption: '上传图片' }),
    ...section('业主信息'),
    textField('姓名', 'user_name', { placeholder: '请输入业主姓名', maxlength: 10 }),
    { ...shared.phone, name: 'user_phone', placeholder: '请输入业主手机号码', maxlength: 11, suffix: 'icon-enterin' },
    { ...shared.landline, name: 'telephone', placeholder: '请输入座机号码', maxlength: 20 },
    pair('上传业主身份证照片正、反面', 'identity_cards', ['人像页', '上传人像页'], ['国徽页', '上传国徽页']),
    { type: 'addContacts', label: home ? '添加联系人' : '添加业主', name: 'otherUser', owners: !home, inputs },
    ...section('物业地址', '录入地址标准：与产权地址或实际物理地址一致'),
    {
      ...pair('上传凭证', 'papers', ['不动产权证', '上传不动产权证'], ['上传图片', '上传合同']),
      help: '说明：不动产权证/购房合同/抵押合同 三选一',
    },
    { type: 'custom', widget: markRaw(ProjectWheel), label: '楼盘', name: 'with_project' },
    singleChoice('楼栋', 'building', buildings),
    textField('详细地址', 'detailed_address', { placeholder: '请输入单元号-楼层-门牌' }),
    { type: 'community', link: '新建楼盘', path: '/pages/mi/certification/publish/createSale', borderBottom: false },
    ...section('价格信息'),
    { ...shared.price, name: 'price', placeholder: '请输入' },
    ...section('房源信息'),
    { ...shared.area, name: 'area', placeholder: '请输入', suffix: 'm²', maxlength: 10 },
    {
      type: 'custom',
      widget: markRaw(HouseTypeChoice),
      label: '户型',
      name: 'with_house_type',
      props: { types },
      show: types.length > 0,
    },
  ]
}

const marked = [{ show: true }]
export const shortRules: Rules = {
  name: needed('请输入名称'),
  labels: needed('请选择标签'),
  cover: needed('请上传封面图'),
  user_name: needed('请输入业主姓名'),
  user_phone: needed('请输入业主手机号码'),
  with_project: needed('请选择楼盘'),
  price: amount('请输入价格'),
  area: amount('请输入面积'),
  with_house_type: needed('请选择户型'),
  identity_cards: marked,
  papers: marked,
  building: marked,
  detailed_address: marked,
}

export const shortPayload = (kind: ListingKind, form: ShortForm): NonNullable<Parameters<typeof enterHouse>[0]> => ({
  name: form.name,
  labels: form.labels.join(),
  cover: form.cover.join(),
  user_name: form.user_name,
  user_phone: form.user_phone,
  room_type: ({ 住宅: 0, 商铺: 1, 写字楼: 2 } as const)[kind.LRLX],
  trade_type: isSale(kind) ? 1 : 0,
  with_project: form.with_project!.id,
  with_house_type: form.with_house_type ?? 0,
  price: form.price,
  area: form.area,
  YZSFZ: form.identity_cards.some(Boolean) ? form.identity_cards.join() : '',
  WYDZ: form.papers.filter(Boolean).join('|-=-|'),
  [ownerFields(kind).contacts]: JSON.stringify(form.otherUser),
  ZJ: isHome(kind) ? undefined : form.telephone,
  with_building: form.building.replace('#', ''),
  XXDZ: form.detailed_address,
})
