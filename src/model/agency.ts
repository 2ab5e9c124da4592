import type { Agency } from './user'

/** What the registration form sends: the agency's fields and the code sent to the operator's phone. */
export type AgencyForm = Partial<Omit<Agency, 'id'>> & {
  code?: string
  GSMC?: string
  contact_information?: string
  /** Names of the businesses, from the older form. */
  business?: string[]
}

export const isPublicBody = (mechanism_type?: string) => mechanism_type === '国家机构' || mechanism_type === '社群团体'
