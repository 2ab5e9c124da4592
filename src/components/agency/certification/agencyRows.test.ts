// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { registrationFields } from '@/model/registration'
import { bodyOf, draftOf } from './agencyRows'

it('sends an unchanged registration as it was loaded', () => {
  const agency = Object.fromEntries(registrationFields.map((name) => [name, `的${name}`]))
  expect(bodyOf(draftOf(agency))).toMatchObject(agency)
})
