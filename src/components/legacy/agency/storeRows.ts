/** The rows of the pages `release` and `releaseInfo`, by the names of their fields. */
import { customRow, hints, textRow } from '@/components/agency/certification/rows'
import { businessRow, pictureRow } from './rows'
import TextWithPictures from './TextWithPictures.vue'

export const storeRows = {
  name: textRow('name', '门店全称', '请填写门店全称'),
  phone: textRow('phone', '联系方式', '请填写联系方式', { phone: true }),
  address: textRow('address', '门店地址', '请填写门店地址', { suffix: 'icon-map' }),
  head: pictureRow('head', '上传门店头像', { text: '上传门店头像' }),
  qualifications: pictureRow('qualifications', '上传资质照片', { text: '上传资质照片' }, { help: hints.scan }),
  Promotion: customRow(TextWithPictures, 'Promotion', '优惠促销（选填）'),
  service: pictureRow('service', '服务流程', { text: '上传图片' }),
  standard: customRow(TextWithPictures, 'standard', '收费标准'),
  business: businessRow({ props: { allClears: true } }),
}
