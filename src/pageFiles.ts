/** The code of the pages, a chunk for each. The list of chunks is long, so it is a chunk of its own. */
import type { Component } from 'vue'

const files = import.meta.glob<{ default: Component }>([
  './pages/**/*.vue',
  '!./pages/home/homePage/{guide,index}.vue',
  './components/ArticleCardWrapper/articleOutlink.vue',
  './components/comment/whole.vue',
  './components/search/search1.vue',
])

export const loadPage = async (path: string) => (await files[`./${path}.vue`]!()).default
