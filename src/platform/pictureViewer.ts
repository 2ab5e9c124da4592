/** The library that shows pictures in full screen, with its style sheets. */
import 'photoswipe/style.css'
import './preview.css'
export { default } from 'photoswipe'
