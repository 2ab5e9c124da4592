/** The steps of the page for the pay password. */
export const passwordStep = {
  set: 1,
  verify: 2,
  change: 3,
  repeatFirst: 4,
  pay: 5,
  setNew: 6,
  repeatNew: 7,
  closeYouthMode: 8,
} as const
export type PasswordStep = (typeof passwordStep)[keyof typeof passwordStep]

export const passwordPage = (step: PasswordStep) => `/pages/mi/homePage/wallet/payPassword/index?type=${step}` as const

export const WALLET_PAGE = '/pages/mi/homePage/wallet/wallet'
