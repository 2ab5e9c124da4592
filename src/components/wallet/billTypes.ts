import IconRenew from '~icons/tabler/calendar-repeat'
import IconBank from '~icons/tabler/building-bank'
import IconIncome from '~icons/tabler/chart-line'
import IconCoin from '~icons/tabler/coin-yen'
import IconInvoice from '~icons/tabler/file-text'
import IconCosts from '~icons/tabler/receipt'
import IconShield from '~icons/tabler/shield-lock'
import IconCoupon from '~icons/tabler/ticket'

/** The entries of the wallet's menu, in their order. Their keys are the `type` in the address of `billList.vue`. */
export const billTypes = {
  SY: { title: '收益明细', icon: IconIncome },
  TX: { title: '提现记录', icon: IconBank },
  FY: { title: '费用明细', icon: IconCosts },
  CZ: { title: '充值记录', icon: IconCoin },
  XF: { title: '续费管理', icon: IconRenew },
  AQ: { title: '安全管理', icon: IconShield },
  KJ: { title: '卡券管理', icon: IconCoupon },
  FP: { title: '发票管理', icon: IconInvoice },
}
export type BillType = keyof typeof billTypes
