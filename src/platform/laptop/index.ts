/** Importing this file sets up the support for a mouse. */
import { setUpMouse } from './mouse'

setUpMouse()
