/** Support for a mouse and its wheel. It is loaded only where a mouse exists, and loading it sets it up. */
import { setUpMouse } from './mouse'
import { setUpWheels } from './wheels'

setUpMouse()
setUpWheels()
