/** The older form for an agency's certification. It is checked, but not submitted. */
import { hints, textRow } from '@/components/agency/certification/rows'
import { band, heading } from '@/components/form/sections'
import { garden, pictureRow } from './rows'

export const certificationRows = [
  band,
  heading('机构信息登记'),
  pictureRow('License', '营业执照/组织机构代码证', { text: '上传营业执照' }, { help: hints.scan }),
  textRow('name', '机构全称', '请填写机构全称'),
  textRow('code', '机构代码', '请填写机构代码', { code: true }),
  textRow('person', '机构法人', '请填写机构法人'),
  pictureRow('certificate', '机构资质证书', { text: '上传资质证书' }),
  pictureRow('head', '账号品牌头像', garden('上传品牌头像')),
  textRow('accountName', '账号品牌名称', '机构在平台展示的账号名称'),
  textRow('accountIntrod', '账号品牌简介', '一句话介绍你的品牌特点'),
  textRow('accountMailbox', '账号联系邮箱', '请填写邮箱', { email: true }),
  band,
  heading('运营管理者信息'),
  textRow('controllerName', '管理者姓名', '请填写负责人姓名'),
  textRow('controllerCode', '管理者身份证号码', '请填写负责人身份证号码', { code: true }),
  textRow('accountPhone', '管理者手机号码', '请填写负责人手机号码', { phone: true }),
]

export const formErr = {
  License: '请上传营业执照/组织机构代码证',
  name: '请填写机构全称',
  code: '请填写机构代码',
  person: '请填写机构法人',
  certificate: '请上传资质证书',
  head: '请上传品牌头像',
  accountName: '请填写机构在平台展示的账号名称',
  accountIntrod: '请填写你的品牌特点',
  accountMailbox: '请填写邮箱',
  controllerName: '请填写负责人姓名',
  controllerCode: '请填写负责人身份证号码',
  accountPhone: '请填写负责人手机号码',
}
