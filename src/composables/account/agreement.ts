import { push } from '@/platform/pages'

/** Shows the terms or the notice of this name. */
export const openAgreement = (type: string) => push({ path: '/pages/mi/homePage/privacyDetails', query: { type } })
