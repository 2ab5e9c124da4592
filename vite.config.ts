import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import type { Plugin as PostcssPlugin } from 'postcss'
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import icons from 'unplugin-icons/vite'
import components from 'unplugin-vue-components/vite'
import { withFilter, type Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import * as sfc from 'vue/compiler-sfc'
import './server/clock.ts'
import { LONG_ABSENCE, askAhead } from './src/askAhead.ts'

/** Multiplies every font size and line height by the font scale that the user has set (`--q-scale`). */
const scaled = (property: string, value: string) =>
  /^(--van-.*|)(font|font-size|line-height)(-(xs|sm|md|lg))?$/.test(property) && !value.includes('--q-scale')
    ? value.replace(/\b(\d*\.?\d+)px/g, 'calc($1px * var(--q-scale, 1))')
    : value

const KIT_ROOT = ':root,:host'
const kitVariables = new Map(
  readFileSync(new URL('node_modules/vant/lib/index.css', import.meta.url), 'utf8')
    .split(KIT_ROOT)
    .flatMap((rule) => [...rule.split('}')[0]!.matchAll(/(--van-[\w-]+): *([^;]+)/g)])
    .map(([, name, value]) => [name!, scaled(name!, value!)]),
)
/** Adds Vant's value of a variable as the default to each `var()` that reads it. */
const withDefaults = (value: string): string =>
  value.replace(/var\((--van-[\w-]+)\)/g, (use, name: string) => {
    const given = kitVariables.get(name)
    return given ? `var(${name}, ${withDefaults(given)})` : use
  })

/** Replaces the variables that Vant's style sheets set on the root element by default values at each use. Otherwise the
 *  browser would recalculate the styles of all open pages whenever it loads another sheet. */
const adaptStyles = (): PostcssPlugin => ({
  postcssPlugin: 'adapt-styles',
  Rule(rule) {
    if (rule.selector === KIT_ROOT) rule.remove()
  },
  Declaration(declaration) {
    const { parent, prop, value } = declaration
    const ofRoot = parent?.type === 'rule' && (parent as { selector: string }).selector.startsWith('html')
    declaration.value = withDefaults(ofRoot ? value : scaled(prop, value))
  },
})

/** Gives the characters of Vant's icon font an empty name, so that screen readers skip them. Older browsers don't know
 *  such names and use the first `content`, which has none. */
const silentIcons = (): PostcssPlugin => ({
  postcssPlugin: 'silent-icons',
  Declaration(declaration) {
    const { prop, value } = declaration
    if (prop === 'content' && /^"\\[ef]\w{3}"$/.test(value))
      declaration.after(declaration.clone({ value: `${value} / ""` }))
  },
})

/** Adds a first line that tells the browser to compile the whole script while it loads. Without it, the browser
 *  compiles each function at its first call, which delays taps. Pages call only a small part of the large libraries, so
 *  these go without the line. */
const compileEarly = (): Plugin => ({
  name: 'compile-early',
  generateBundle: {
    order: 'post',
    handler(_options, files) {
      for (const file of Object.values(files))
        if (file.type === 'chunk' && file.code.length < 400_000)
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
})

/** Writes `askAhead` into `index.html` before the style sheets, since a script after them would wait until they have
 *  loaded. */
function headStart(): Plugin {
  let host = ''
  return {
    name: 'head-start',
    configResolved: ({ env }) => void (host = env.VITE_API_HOST ?? ''),
    transformIndexHtml: (html) =>
      html.replace(
        '</title>',
        () => `</title>\n    <script>(${askAhead})(${JSON.stringify(host)}, ${LONG_ABSENCE})</script>`,
      ),
  }
}

/** Drops a component's syntax trees after compiling it, which saves memory and garbage collection. Only hot reload
 *  needs them later, so this applies only to builds, where `inlineTemplate` is set. */
const compileScript: typeof sfc.compileScript = (descriptor, options) => {
  const script = sfc.compileScript(descriptor, options)
  if (!options.inlineTemplate) return script
  if (descriptor.template) descriptor.template.ast = undefined
  return { ...script, scriptAst: undefined, scriptSetupAst: undefined }
}

type Compiling = NonNullable<sfc.SFCTemplateCompileOptions['compilerOptions']>

/** Lets the Tab key reach every element whose `role` is `link` or `button`. An `a` with a click handler gets the role
 *  `link`. */
const reachable: NonNullable<Compiling['nodeTransforms']>[number] = (node) => {
  if (node.type !== 1 || node.tagType > 1 || /^(button|input|textarea)$/.test(node.tag)) return
  const has = (name: string) =>
    node.props.some((prop) => (prop.type === 6 ? prop.name : prop.arg?.type === 4 && prop.arg.content) === name)
  const add = (name: string, content: string) => {
    const { loc } = node
    if (!has(name)) node.props.push({ type: 6, name, nameLoc: loc, value: { type: 2, content, loc }, loc })
  }
  const role = node.props.find((prop) => prop.type === 6 && prop.name === 'role')
  if (node.tag === 'a' && has('click')) add('role', 'link')
  else if (role?.type !== 6 || !/^(link|button)$/.test(role.value?.content ?? '')) return
  add('tabindex', '0')
}

const isCoin = (node: Parameters<typeof reachable>[0]) =>
  node.type === 1 && node.props.some((prop) => prop.type === 6 && prop.value?.content === 'q-coin')

/** Excludes an amount beside the icon of Quorvi's coins from translation. A browser that translates the page replaces
 *  each text by an element, and Vue would go on updating the replaced text. */
const untranslated: typeof reachable = (node) => {
  if (node.type !== 1 || !node.children.some(isCoin)) return
  if (node.children.some((child) => child.type === 2 && child.content.trim())) return
  const { loc } = node
  node.props.push({ type: 6, name: 'translate', nameLoc: loc, value: { type: 2, content: 'no', loc }, loc })
}

/** Names the icon of Quorvi's coins for screen readers. Pictures with an empty `alt` are hidden from them, even
 *  pictures with a click handler. */
const spoken: NonNullable<Compiling['nodeTransforms']>[number] = (node) => {
  if (node.type !== 1) return
  const { tag, props, loc } = node
  const says = (name: string, text: string) =>
    props.some((prop) => prop.type === 6 && prop.name === name && (prop.value?.content ?? '') === text)
  const add = (name: string, content: string) =>
    props.push({ type: 6, name, nameLoc: loc, value: { type: 2, content, loc }, loc })
  if (isCoin(node) && !says('aria-hidden', 'true')) {
    add('role', 'img')
    add('aria-label', 'Quorvi币')
  } else if (tag === 'img' && says('alt', '')) add('aria-hidden', 'true')
}

/** Marks the definitions of operations as free of side effects. The build then leaves out those that the app never
 *  calls. */
const dropUnusedOperations = (): Plugin => ({
  name: 'drop-unused-operations',
  apply: 'build',
  transform: {
    filter: { id: /\/src\/api\/\w+\.ts$/ },
    handler: (code) =>
      code.replace(/(?<=^(export )?const \w+ = )(?=(get|change|post|create|put|del)\.)/gm, '/* @__PURE__ */ '),
  },
})

/** Replaces the bundler's function that loads a module's files: see `src/platform/importing.ts`. */
const fetchBeforeImport = (): Plugin => ({
  name: 'fetch-before-import',
  transform: {
    filter: { id: /vite\/preload-helper/ },
    handler: () => `export { importModule as __vitePreload } from '@/platform/importing'`,
  },
})

/** Tells `npm start` as soon as the files are written, since the build's process ends up to a second later. */
const tellWritten = (): Plugin => ({
  name: 'tell-written',
  writeBundle: { order: 'post', sequential: true, handler: () => void process.send?.('written') },
})

const ICON = /~icons\//
/** The markup of an icon, without the element around it. */
const compileIcon = (svg: string) =>
  `import { drawIcon } from '@/platform/icon'
export default /* @__PURE__ */ drawIcon(${JSON.stringify(svg.replace(/^<svg[^>]*>|<\/svg>$/g, ''))})`

export default defineConfig({
  plugins: [
    vue({
      compiler: { ...sfc, compileScript },
      features: { optionsAPI: false },
      template: {
        // The pictures in `public` keep their addresses. Otherwise each would be a module, which the unit tests can't
        // load on Windows.
        transformAssetUrls: { includeAbsolute: false },
        compilerOptions: { nodeTransforms: [reachable, spoken, untranslated] },
      },
    }),
    // The filters save time: the bundler calls these two plugins only for the modules and imports that match.
    withFilter(components({ dirs: [], dts: false, resolvers: [VantResolver()] }), {
      transform: { code: /resolve(Component|Directive)/ },
    }),
    withFilter(icons({ compiler: { compiler: compileIcon } }), { resolveId: { id: ICON }, load: { id: ICON } }),
    dropUnusedOperations(),
    fetchBeforeImport(),
    headStart(),
    compileEarly(),
    tellWritten(),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  css: { postcss: { plugins: [adaptStyles(), silentIcons()] } },
  build: {
    target: ['chrome92', 'safari15.4'],
    modulePreload: {
      polyfill: false,
      // By default the list of a module without dependencies is empty. A style sheet alone can't be imported, since it has
      // no script.
      resolveDependencies: (file, files, { hostType }) => (hostType === 'js' && !files.length ? [file] : files),
    },
    chunkSizeWarningLimit: 600,
    reportCompressedSize: false,
    rolldownOptions: {
      checks: { pluginTimings: false },
      output: {
        // Advert blockers block a file whose name has "Ad" between two signs, as base64 hashes can.
        hashCharacters: 'base36',
        // The first screen needs one file instead of about thirty that are requested one after another.
        codeSplitting: {
          groups: [
            { name: 'first', tags: ['$initial'] },
            // `input.ts` needs this file, but nothing else of `common`.
            { name: 'focus', test: /src\/platform\/focus\.ts$/ },
            // Modules that at least 30 others share come in one file soon after the first screen. Many small files
            // would delay a page's first opening more than their size does.
            { name: 'common', minShareCount: 30 },
            // One style sheet for Vant: with each further sheet the browser processes the rules of all sheets again.
            { name: 'kit', test: /vant\/es\/.*\/(index\.css|style\/index\.mjs)$/ },
            { name: 'icons', test: ICON, minShareCount: 2 },
            // The same pages share many tiny components. One file with all of them compresses far better.
            { name: 'legacyHouse', test: /src\/components\/legacy\/house\//, includeDependenciesRecursively: false },
          ],
        },
      },
    },
  },
  // The names of workers get base36 hashes, too: see `hashCharacters` above.
  worker: { format: 'es', rolldownOptions: { output: { hashCharacters: 'base36' } } },
  test: {
    environment: 'node',
    // Newer versions of Node.js have a `localStorage` of their own, which would hide that of the simulated browser.
    execArgv: 'localStorage' in globalThis ? ['--no-experimental-webstorage'] : [],
    include: ['{src,server,tests}/**/[!.]*.test.ts'],
    reporters: ['minimal'],
    // Threads load the tested files faster than processes. They can't set the time zone, so `clock.ts` sets it here.
    pool: 'threads',
    // More workers are hardly faster, and need a third more processor time. `npm test` also runs the browser tests then.
    maxWorkers: 3,
    restoreMocks: true,
    // On a busy machine, importing a page's modules alone can take seconds, and work on a large picture half a minute.
    testTimeout: 300_000,
    hookTimeout: 300_000,
    server: { deps: { inline: ['vant'] } },
  },
})
