/** The files behind the page table, each a chunk of its own. */
import type { Component } from 'vue'
import { pages } from './pages'
import type { PageRecord } from './platform/pages'

const files = import.meta.glob<{ default: Component }>([
  './pages/**/*.vue',
  './components/ArticleCardWrapper/articleOutlink.vue',
  './components/comment/whole.vue',
  './components/search/search1.vue',
])
const unbuilt = () => import('./components/chrome/PageUnbuilt.vue')

export const pageTable: PageRecord[] = pages.map((entry) => ({
  ...entry,
  load: async () => (await (files[`./${entry.path}.vue`] ?? unbuilt)()).default,
}))
