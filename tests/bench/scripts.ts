/** Counts the pages of the built app that can open only after a large script, such as the chart library, has loaded. */
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import legacyCustomer from '../visits/legacyCustomer'
import legacyHouse from '../visits/legacyHouse'
import type { Bench } from './tools'

const read = (file: string) => readFileSync(`${process.env.QUORVI_DIST ?? 'dist'}/${file}`, 'utf8')

/** The scripts of each page, from the bundler's list for parallel loading. */
function scriptsByPage(): Map<string, string[]> {
  const entry = read(/assets\/index-[^"]+\.js/.exec(read('index.html'))![0])
  const list = read(`assets/${/pageFiles-[\w-]+\.js/.exec(entry)![0]}`)
  const files = JSON.parse(/m\.f=(\[.*?\])/.exec(list)![1]!) as string[]
  return new Map(
    Array.from(list.matchAll(/"\.\/([^"]+)\.vue":.*?__vite__mapDeps\((\[.*?\])/g), ([, path, places]) => [
      path!,
      (JSON.parse(places!) as number[]).map((at) => files[at]!).filter((file) => file.endsWith('.js')),
    ]),
  )
}

export default async function ({ report }: Bench) {
  const pages = scriptsByPage()
  const loading = (name: RegExp, paths = [...pages.keys()]) =>
    String(paths.filter((path) => pages.get(path)!.some((file) => name.test(file))).length)

  report('pages that load the editor library: the article’s and the answer’s', loading(/\/RichEditor-/), '2')
  report('pages that wait for the chart library or the scanner', loading(/\/(drawing|ScanScreen)-/), '0')
  const waiting = ['pages/mi/certification/publish/createSale', 'pages/mi/properties/index']
  report(
    'project form and building dictionary: waiting for the districts',
    loading(/\/(areaTree|division)/, waiting),
    '0',
  )

  const parts = /\/legacyHouse-/
  const legacy = [...legacyHouse, ...legacyCustomer].map(({ path }) => path)
  const live = [...pages.keys()].filter((path) => !legacy.includes(path))
  report('live pages that load the legacy property screens', loading(parts, live), '0')
  // Each page's own script, which is the first in its list, and the one with the shared components (`parts`).
  const own = [
    ...new Set(legacyHouse.flatMap(({ path }) => pages.get(path)!.filter((file, at) => !at || parts.test(file)))),
  ]
  const zipped = own.reduce((sum, file) => sum + gzipSync(read(file)).length, 0)
  report('own script of the legacy property pages, zipped', `${(zipped / 1024).toFixed(1)} KB`, '30 KB')
}
