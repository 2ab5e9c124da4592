/** The side of the identity card that was recognised. */
export interface IdCard {
  face?: { data: { name: string; idNumber: string } }
  back?: unknown
}

/** Empty when the picture shows no licence. */
export interface BusinessLicence {
  companyName?: string
  creditCode?: string
  businessAddress?: string
  legalPerson?: string
}
