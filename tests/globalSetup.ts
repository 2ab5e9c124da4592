/** Bundles the back ends once. Each test starts one of its own, and loading 250 single files would double the time. */
import { mkdirSync, readdirSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { build, type Plugin } from 'vite'

const ROUTES = resolve('server/routes')
const routeFiles = () =>
  readdirSync(ROUTES, { recursive: true, encoding: 'utf8' }).filter(
    (file) => /[\\/].*\.ts$/.test(file) && !file.endsWith('.test.ts'),
  )

/** The bundled files still have to find the files beside their sources. */
const keepPlaces: Plugin = {
  name: 'keep-places',
  enforce: 'pre',
  transform(code, id) {
    if (id === join(ROUTES, 'index.ts'))
      return routeFiles()
        .map((file) => `import './${file}'`)
        .join('\n')
    return code.replaceAll('import.meta.url', JSON.stringify(pathToFileURL(id).href))
  },
}

export default async function bundleBackEnds(): Promise<void> {
  const outDir = resolve('node_modules/.backEnd')
  await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    plugins: [keepPlaces],
    resolve: { alias: { '@': resolve('src') } },
    define: { 'import.meta.env': 'undefined' },
    ssr: { noExternal: true, external: ['sharp', 'ws'] },
    build: {
      ssr: true,
      rolldownOptions: { input: ['server/index.ts', 'tests/plainBackEnd.ts'] },
      outDir,
      emptyOutDir: true,
      target: 'node20',
    },
  })
  process.env.QUORVI_BACK_ENDS = outDir
  process.env.QUORVI_TEST_PICTURES = join(outDir, 'pictures')
  mkdirSync(process.env.QUORVI_TEST_PICTURES)
}
