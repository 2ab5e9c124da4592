/** What hands without a touch screen need; loaded only where a mouse exists, and set up by that. */
import { setUpMouse } from './mouse'
import { setUpWheels } from './wheels'

setUpMouse()
setUpWheels()
