import type { Id } from './answer'
import type { Agency } from './user'

/** What the registration form sends: the agency's fields and the code sent to the operator's phone. */
export type AgencyForm = Partial<Omit<Agency, 'id'>> & {
  code?: string
  GSMC?: string
  contact_information?: string
  /** Names of the businesses, from the older form. */
  business?: string[]
}

/** The JSON text of an agency invitation, parsed: who invites, into which agency, as what. */
export interface AgencyInvitation {
  params: { id: Id; nickname: string; organization_name: string; name: string }
}
