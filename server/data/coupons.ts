/** Coupons, and what they take off a price. */
import { sampleCoupons } from '../samples/coupons'
import { sequence } from './seed'

const nextCouponId = sequence(95_001)

export interface Voucher {
  id: number
  by: number
  used: boolean
  /** 1 a discount in tenths of the price, 2 an amount. */
  coupon_type: 1 | 2
  use_type: number
  discount?: number
  price?: number
  coupon_name: string
  until: string
}
export const vouchers: Voucher[] = sampleCoupons().map((coupon) => ({ id: nextCouponId(), ...coupon }))

export function discounted(total: number, coupon?: Voucher): number {
  if (!coupon) return total
  return Math.max(0, coupon.coupon_type === 1 ? Math.round((total * coupon.discount!) / 10) : total - coupon.price!)
}
