import { fixed } from './copy'

/** The states of a listing, by the code in its `status`. */
export const roomStatus: Readonly<Record<string, string>> = fixed({
  0: '提交',
  1: '待审核',
  4: '待上架',
  5: '已上架',
  6: '已下架',
  7: '已成交',
  8: '已删除',
})

/** The label of a listing's state; the empty text for a code that has none. */
export const formatStatus = (status: unknown): string =>
  Object.hasOwn(roomStatus, String(status)) ? roomStatus[String(status)] : ''

/** The label of a listing that was taken off the shelf or sold. Empty for all others. */
export const offMarket = (status: unknown): string => (status === 6 || status === 7 ? roomStatus[status] : '')

/** The kinds of contracts, by their `type_flag`. */
export const contractTypeList = fixed([
  { label: '买卖', value: 1 },
  { label: '租赁', value: 2 },
])

export const formatContractType = (flag: unknown): string =>
  contractTypeList.find(({ value }) => String(value) === String(flag))?.label ?? ''

export const contractStates = fixed([
  { name: '已签约', value: 1 },
  { name: '已成交', value: 2 },
  { name: '已失效', value: 3 },
])

export const formatContractStatus = (status: unknown): string =>
  contractStates.find(({ value }) => String(value) === String(status))?.name ?? ''
