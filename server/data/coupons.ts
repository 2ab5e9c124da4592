/** Coupons, and what they take off a price. */
import { isDiscount, type couponType, type CouponPurpose } from '../../src/model/money'
import { sampleCoupons } from '../samples/coupons'
import { sequence } from './seed'

const nextCouponId = sequence(95_001)

export interface Voucher {
  id: number
  by: number
  used: boolean
  coupon_type: (typeof couponType)[keyof typeof couponType]
  use_type: CouponPurpose
  /** In tenths of the full price. */
  discount?: number
  price?: number
  coupon_name: string
  until: string
}
export const vouchers: Voucher[] = sampleCoupons().map((coupon) => ({ id: nextCouponId(), ...coupon }))

export function discounted(total: number, coupon?: Voucher): number {
  if (!coupon) return total
  return Math.max(0, isDiscount(coupon) ? Math.round((total * coupon.discount!) / 10) : total - coupon.price!)
}
