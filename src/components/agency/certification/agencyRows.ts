/** The registration form: its record, rows and rules. */
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Rules } from '@/components/form/rules'
import { band, heading } from '@/components/form/sections'
import { cardSamples, type DocumentOptions } from '@/components/upload/documents'
import { accepted } from '@/composables/action'
import type { AgencyForm } from '@/model/agency'
import {
  BAD_CREDIT_CODE,
  isCreditCode,
  missingTexts,
  registrationFields,
  type RegistrationField,
} from '@/model/registration'
import type { Agency } from '@/model/user'
import { chooseLocation } from '@/platform/places'
import { customerLists } from '@/tables/dictionary/customer'
import { bothSides, documentRow, groupedRow, hints, openLetterTemplate, required, requiredRules, textRow } from './rows'

/** The values that the form starts with. The two sides of an identity card share a row, so they form one value. */
export function draftOf(agency: Partial<Agency>) {
  const texts = Object.fromEntries(registrationFields.map((name) => [name, agency[name] ?? '']))
  const { lp_card_front, lp_card_reverse, operator_card_front, operator_card_reverse, ...rest } = texts as Record<
    RegistrationField,
    string
  >
  return {
    ...rest,
    lng: agency.lng ?? '',
    lat: agency.lat ?? '',
    code: '',
    lp_card: [lp_card_front, lp_card_reverse],
    operator_card: [operator_card_front, operator_card_reverse],
  }
}
type Draft = ReturnType<typeof draftOf>

export const bodyOf = ({
  lp_card,
  operator_card,
  ...rest
}: AgencyForm & Pick<Draft, 'lp_card' | 'operator_card'>): AgencyForm => ({
  GSMC: '',
  contact_information: '',
  ...rest,
  lp_card_front: lp_card[0],
  lp_card_reverse: lp_card[1],
  operator_card_front: operator_card[0],
  operator_card_reverse: operator_card[1],
})

export const rules: Rules = {
  ...requiredRules({ ...missingTexts, code: '验证码不能为空' }),
  ZZJGDM: [required(missingTexts.ZZJGDM), required(BAD_CREDIT_CODE, { validator: isCreditCode })],
  lp_card: bothSides(missingTexts.lp_card_front),
  operator_card: bothSides(missingTexts.operator_card_front),
}

const typeTips: Record<string, string> = {
  自媒体: '适用于为产品、品牌和知识传播服务为主\n的企业。如：楼市观察、家装课堂等自媒体。',
  群媒体: '适用于特定领域垂直内容的共享共创为主\n的企业。如：汽车联盟等群媒体。',
  MCN: '适用于组织签约者持续内容创作和变现为主\n的企业。如：达人经纪、短视频孵化等机构。',
  国家机构: '适用于政府、党群及其组成部门等社会\n管理单位。',
  社群团体: '适用于科研院校、专业服务机构等社会\n服务单位。',
}

const card = (fills?: DocumentOptions['fills']): DocumentOptions[] => [
  { text: '上传人像页', sample: cardSamples.face, expects: 'face', fills },
  { text: '上传国徽页', sample: cardSamples.back, expects: 'back' },
]

export const mapButton = (take: (place: { address: string; lng: number; lat: number }) => unknown) => ({
  suffix: 'icon-map',
  onIconClick: () =>
    accepted(async () => {
      const { address, name, longitude, latitude } = await chooseLocation()
      take({ address: address || name, lng: longitude, lat: latitude })
    }),
})

export function companyRows(draft: Draft): FieldRecord[] {
  const licence: DocumentOptions = {
    text: '上传营业执照',
    expects: 'licence',
    fills: {
      form: draft,
      from: ({ companyName, creditCode, businessAddress, legalPerson }) => ({
        mechanism_name: companyName,
        ZZJGDM: creditCode,
        address: businessAddress,
        lp_name: legalPerson,
      }),
    },
  }
  return [
    heading('公司信息'),
    documentRow('business_license', '营业执照/组织机构代码证', [licence], { help: hints.scan }),
    textRow('mechanism_name', '公司全称', '请输入公司全称'),
    textRow('ZZJGDM', '组织机构代码', '请输入组织机构代码', { code: true }),
    textRow(
      'address',
      '公司地址',
      '请填写公司地址',
      mapButton((place) => Object.assign(draft, place)),
    ),
    textRow('lp_name', '公司法人姓名', '请填写公司法人'),
    documentRow('lp_card', '上传法人身份证照片正、反面', card(), { help: hints.card }),
    textRow('bank_name', '开户银行', '请填写开户行'),
    textRow('bank_num', '银行账号', '请填写对公银行账号', { code: true }),
    textRow('phone', '联系电话', '请填写联系电话', { phone: true, borderBottom: false }),
  ]
}

export const accountRows = (type: string, stored?: Agency): FieldRecord[] => [
  band,
  heading('机构账号信息'),
  groupedRow('mechanism_type', '选择机构类型', customerLists.institution_type, {
    placeholder: '机构类型',
    tooltip: typeTips[type],
    help: '审核通过后不可修改，请谨慎选择。',
    readOnly: stored?.reviewed,
  }),
  groupedRow('category', '选择行业类型', customerLists.industryType, {
    placeholder: '行业类型',
    help: '审核通过后不可修改，请选择与公司主体、产品或服务最为相关的行业\n发布房源需选择地产开发、物业运营或中介经纪',
    readOnly: Boolean(stored?.reviewed && stored.category),
  }),
  documentRow('ZZZS', '行业资质证书/组织机构凭证', [{ text: '上传资质证书' }], {
    help: `如属【金融、医疗医药】等行业，需上传行业资质证书。\n${hints.scan}`,
  }),
  textRow('PPMC', '机构账号名称', '需与公司主体、产品或服务有相关性'),
  documentRow('avatar', '机构账号头像', [{ text: '上传机构头像', round: true }], {
    help: '头像要求清晰、健康、代表企业形象；\n不可包含二维码、联络方式；',
  }),
  textRow('PPJJ', '机构品牌简介', '一句话介绍品牌特点', { borderBottom: false }),
]

export function operatorRows(draft: Draft): FieldRecord[] {
  const sides = card({
    form: draft,
    from: ({ face }) => ({ operator_name: face!.data.name, operate_card: face!.data.idNumber }),
  })
  return [
    band,
    heading('机构运营人信息'),
    documentRow('operator_card', '上传运营负责人身份证照片正、反面', sides, { help: hints.card }),
    textRow('operator_name', '运营负责人姓名', '请填写真实姓名'),
    textRow('operate_card', '运营负责人身份证号', '请填写负责人身份证号', { code: true }),
  ]
}

export const closingRows: FieldRecord[] = [
  textRow('LXYX', '机构联系邮箱', '请填写邮箱', { email: true }),
  documentRow('porxy_book', '上传企业授权委托书（加盖公章）', [{ text: '上传委托书' }], {
    props: { link: { text: '《企业授权委托书》模板', open: openLetterTemplate } },
    borderBottom: false,
  }),
]
