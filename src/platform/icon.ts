/** Creates the component that an import from `~icons` returns. */
import { h, type FunctionalComponent } from 'vue'

export function drawIcon(innerHTML: string): FunctionalComponent {
  const Icon: FunctionalComponent = (props) =>
    h('svg', {
      viewBox: '0 0 24 24',
      width: '1em',
      height: '1em',
      innerHTML,
      ...('aria-label' in props ? { role: 'img' } : { 'aria-hidden': true }),
      ...props,
    })
  Icon.inheritAttrs = false
  return Icon
}
