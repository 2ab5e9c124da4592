import type { Agency, AgencyMember, Person } from './user'

/** What an agency's registration form sends. `code` is the SMS code that was sent to its `operator_phone`. */
export type AgencyForm = Partial<Omit<Agency, 'id'>> & {
  code?: string
  GSMC?: string
  contact_information?: string
  /** Names of the businesses, from the older form. */
  business?: string[]
}

/** An invitation to join an agency. `name`: the role's name. `id`: the inviter's user id. */
export interface InvitationRecord {
  type: 'organization_add'
  path: string
  params: { name: string; organization_name: string; nickname: string; id: Person['id'] }
}

export const AGENCY_LIST = '/pages/mi/certification/index'

export const agencyStatus = { inReview: 0, open: 1, closing: -1, closed: -2 } as const

export const LOGOFF_QUESTION = { content: '注销后无法再次找回，是否确认注销?', confirmColor: 'var(--q-brand)' }

export const isPublicBody = (mechanism_type?: string) => mechanism_type === '国家机构' || mechanism_type === '社群团体'

export const memberName = ({ XM, user }: AgencyMember): string => XM || user.nickname || ''

/** The keys of the two pictures of an identity card. The list is empty if `SFZJ` holds the card's number instead. */
export const cardPictures = (SFZJ = ''): string[] => (SFZJ.includes(',') ? SFZJ.split(',').slice(0, 2) : [])

/** A member's professional certificate (资格证件): the first of the pictures in `ZGZJ`. */
export const certificateOf = (ZGZJ = ''): string => ZGZJ.split(',')[0]!
