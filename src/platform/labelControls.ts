import type { VNode } from 'vue'

/** Names the stars of Vant's ratings and the delete key of its number pad, which have no labels of their own:
 *  `@vue:mounted="labelControls($event, () => '删除')"`. */
export function labelControls({ el }: VNode, nameOf: (at: number) => string): void {
  const parts = (el as Element).querySelectorAll('[role=radio], .van-key--delete')
  parts.forEach((part, at) => part.setAttribute('aria-label', nameOf(at)))
}
