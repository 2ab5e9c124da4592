/** Bundles each back end into one script. `backEndHost.ts` runs this script again for each test. */
import { mkdirSync, readdirSync, rmSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { build, normalizePath, type Plugin } from 'vite'

const ROUTES = normalizePath(resolve('server/routes'))
const routeFiles = () =>
  readdirSync(ROUTES, { recursive: true, encoding: 'utf8' })
    .map((file) => normalizePath(file))
    .filter((file) => /\/[^.]+\.ts$/.test(file))

/** Replaces two things that wouldn't work in the bundle:
 *  - `import.meta.url` becomes the address of the source file, since the server finds its data files by it.
 *  - `routes/index.ts` searches its folder for routes when the server starts. Imports of all routes replace the search,
 *    so that the bundle contains them. */
const keepPlaces: Plugin = {
  name: 'keep-places',
  enforce: 'pre',
  transform(code, id) {
    if (id === `${ROUTES}/index.ts`)
      return routeFiles()
        .map((file) => `import './${file}'`)
        .join('\n')
    return code.replaceAll('import.meta.url', JSON.stringify(pathToFileURL(id).href))
  },
}

export default async function bundleBackEnds(): Promise<void> {
  const outDir = resolve('node_modules/.backEnd')
  rmSync(outDir, { recursive: true, force: true })
  for (const program of ['server/app.ts', 'tests/plainBackEnd.ts'])
    await build({
      configFile: false,
      publicDir: false,
      logLevel: 'warn',
      plugins: [keepPlaces],
      resolve: { alias: { '@': resolve('src') } },
      define: { 'import.meta.env': 'undefined' },
      build: {
        ssr: true,
        rolldownOptions: { input: program, output: { format: 'cjs', entryFileNames: '[name].js' } },
        outDir,
        emptyOutDir: false,
        target: 'node20',
      },
    })
  process.env.QUORVI_BACK_ENDS = outDir
  process.env.QUORVI_TEST_PICTURES = join(outDir, 'pictures')
  mkdirSync(process.env.QUORVI_TEST_PICTURES)
}
