/** What hands without a touch screen need; loaded only where a mouse exists. */
import { setUpKeys } from './keys'
import { setUpMouse } from './mouse'
import { setUpWheels } from './wheels'

export function setUpLaptop(): void {
  setUpMouse()
  setUpWheels()
  setUpKeys()
}
