/** Shows the components of each file in this folder as a page: `/tests/componentPages/#/components/<file>`. */
import type { Component } from 'vue'
import { pageTable } from '@/navigation'
import './bench.css'

const files = import.meta.glob<{ default: Component }>('./*.vue')
for (const [file, load] of Object.entries(files)) {
  const title = file.slice(2, -4)
  pageTable.push({ path: `components/${title}`, title, meta: {}, window: {}, load: async () => (await load()).default })
}

await import('@/main')
