/** The files behind the page table, each a chunk of its own. The list is long, so it comes after the first screen. */
import type { Component } from 'vue'

const files = import.meta.glob<{ default: Component }>([
  './pages/**/*.vue',
  '!./pages/home/homePage/{guide,index}.vue',
  './components/ArticleCardWrapper/articleOutlink.vue',
  './components/comment/whole.vue',
  './components/search/search1.vue',
])

export const loadPage = async (path: string) => (await files[`./${path}.vue`]!()).default
