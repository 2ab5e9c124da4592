import type { VNode } from 'vue'

/** Names Vant's stars, slider handles and delete keys, which have no labels of their own:
 *  `@vue:mounted="labelControls($event, () => '面积')"`. */
export function labelControls({ el }: VNode, nameOf: (at: number) => string): void {
  const parts = (el as Element).querySelectorAll('[role=slider], [role=radio], .van-key--delete')
  parts.forEach((part, at) => part.setAttribute('aria-label', nameOf(at)))
}
