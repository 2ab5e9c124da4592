/** What an agency must enter for its registration. The older form `registration/info.vue` needs less. */

/** The message for each missing field, in the order of the form. */
export const missingTexts = {
  business_license: '营业执照不能为空',
  mechanism_name: '机构名称不能为空',
  ZZJGDM: '组织机构代码不能为空',
  address: '公司地址不能为空',
  lp_name: '法人姓名不能为空',
  lp_card_front: '法人身份证照不能为空',
  lp_card_reverse: '法人身份证照不能为空',
  bank_name: '开户银行不能为空',
  bank_num: '银行账号不能为空',
  phone: '联系电话不能为空',
  mechanism_type: '机构类型不能为空',
  category: '行业类型不能为空',
  PPMC: '品牌名称不能为空',
  avatar: '机构头像不能为空',
  operator_card_front: '运营者身份照不能为空',
  operator_card_reverse: '运营者身份照不能为空',
  operator_name: '运营者姓名不能为空',
  operate_card: '运营者身份证不能为空',
  operator_phone: '运营者手机不能为空',
  LXYX: '联系不能为空',
  porxy_book: '授权委托书不能为空',
}

export const requiredFields = Object.keys(missingTexts) as (keyof typeof missingTexts)[]
export const registrationFields = [...requiredFields, 'ZZZS', 'PPJJ'] as const
export type RegistrationField = (typeof registrationFields)[number]

export const isCreditCode = (code: unknown): boolean =>
  /^[\dA-HJ-NPQRTUWXY]{2}\d{6}[\dA-HJ-NPQRTUWXY]{10}$/.test(String(code))
export const BAD_CREDIT_CODE = '请检查组织机构是否正确'
