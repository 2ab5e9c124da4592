/** Loads a page's code, a chunk for each page. `navigation.ts` imports this module lazily, since the list of all chunks
 *  is long. */
import type { Component } from 'vue'
import { bus } from '@/platform/bus'

const files = import.meta.glob<{ default: Component }>([
  './pages/**/*.vue',
  '!./pages/home/homePage/{guide,index}.vue',
  './components/ArticleCardWrapper/articleOutlink.vue',
  './components/comment/whole.vue',
  './components/search/search1.vue',
])

export async function loadPage(path: string): Promise<Component> {
  bus.emit('loadInput')
  return (await files[`./${path}.vue`]!()).default
}
