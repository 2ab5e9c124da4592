/*
 * Maps the codes of listings and contracts to labels for display. The formatters take unknown
 * input, compare it as text and return an empty text if nothing fits, so callers needn't check
 * first.
 */
import { contractStatus, dealType } from '@/model/customer'
import { listingStatus } from '@/model/room'
import { deepFreeze } from './copy'

export const roomStatus: Readonly<Record<string, string>> = deepFreeze({
  [listingStatus.toSubmit]: '提交',
  [listingStatus.inReview]: '待审核',
  [listingStatus.toShelve]: '待上架',
  [listingStatus.onShelf]: '已上架',
  [listingStatus.offShelf]: '已下架',
  [listingStatus.sold]: '已成交',
  [listingStatus.deleted]: '已删除',
})

/**
 * The own-key check keeps inherited names such as "constructor" from being returned as labels.
 */
export const formatStatus = (status: unknown): string =>
  Object.hasOwn(roomStatus, String(status)) ? roomStatus[String(status)] : ''

/**
 * Compares strictly, unlike the other formatters: 6 gives 已下架, but the text "6" gives an empty
 * text.
 */
export const offMarket = (status: unknown): string =>
  status === listingStatus.offShelf || status === listingStatus.sold ? roomStatus[status] : ''

export const contractTypeList = deepFreeze([
  { label: '买卖', value: dealType.sale },
  { label: '租赁', value: dealType.rent },
])

export const formatContractType = (flag: unknown): string =>
  contractTypeList.find(({ value }) => String(value) === String(flag))?.label ?? ''

export const contractStates = deepFreeze([
  { name: '已签约', value: contractStatus.signed },
  { name: '已成交', value: contractStatus.closed },
  { name: '已失效', value: contractStatus.void },
])

export const formatContractStatus = (status: unknown): string =>
  contractStates.find(({ value }) => String(value) === String(status))?.name ?? ''
