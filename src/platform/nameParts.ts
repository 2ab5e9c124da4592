import type { VNode } from 'vue'

/** The control kit gives its stars, the handles of its sliders and the keypad's delete key no names: `@vue:mounted="nameParts($event, () => '面积')"`. */
export function nameParts({ el }: VNode, nameOf: (at: number) => string): void {
  const parts = (el as Element).querySelectorAll('[role=slider], [role=radio], .van-key--delete')
  parts.forEach((part, at) => part.setAttribute('aria-label', nameOf(at)))
}
