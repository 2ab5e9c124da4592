/** The coupons of the test accounts. */
import { couponType, couponPurpose } from '../../src/model/money'
import { fenOf } from '../../src/utils/money'
import { people } from '../data/people'
import { ago } from '../data/seed'

const { circle, publishing, certification } = couponPurpose
const { discount, voucher } = couponType

const coupons = [
  { coupon_name: '入圈八五折', use_type: circle, coupon_type: discount, discount: 8.5 },
  { coupon_name: '入圈立减券', use_type: circle, coupon_type: voucher, price: fenOf(20) },
  { coupon_name: '找房服务八折', use_type: publishing, coupon_type: discount, discount: 8 },
  { coupon_name: '找房服务抵用券', use_type: publishing, coupon_type: voucher, price: fenOf(30) },
  { coupon_name: '机构认证立减券', use_type: certification, coupon_type: voucher, price: fenOf(100) },
  { coupon_name: '新人入圈七折', use_type: circle, coupon_type: discount, discount: 7, used: true },
] as const

export const sampleCoupons = () =>
  people
    .slice(0, 3)
    .flatMap(({ id }) => coupons.map((coupon) => ({ by: id, used: false, until: ago(-40).slice(0, 10), ...coupon })))
