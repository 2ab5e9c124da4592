/** Support for a mouse. It is loaded only where a mouse exists, and loading it sets it up. */
import { setUpMouse } from './mouse'

setUpMouse()
