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

/** Texts follow the reader's font scale: every text size of the app and of the control kit is multiplied by it. */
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
/** Adds the value that the control kit gives a variable to each use of it. */
const withDefaults = (value: string): string =>
  value.replace(/var\((--van-[\w-]+)\)/g, (use, name: string) => {
    const given = kitVariables.get(name)
    return given ? `var(${name}, ${withDefaults(given)})` : use
  })

/** The control kit's sheets set variables on the root. A sheet that arrived later would style all open pages anew, so
 *  the variables become defaults where they are used. */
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

/** Screen readers skip the characters of the control kit's icon font. Older browsers take the value without the empty
 *  name. */
const silentIcons = (): PostcssPlugin => ({
  postcssPlugin: 'silent-icons',
  Declaration(declaration) {
    const { prop, value } = declaration
    if (prop === 'content' && /^"\\[ef]\w{3}"$/.test(value))
      declaration.after(declaration.clone({ value: `${value} / ""` }))
  },
})

/** With this first line the browser compiles a script beside the page while it arrives, and not function by function
 *  during a tap. Of the large libraries a page calls too little for that. */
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

/** Writes `askAhead` into the first page itself, before the styles, which a script would wait for. */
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

/** The plugin keeps every component's syntax trees, which only hot updates read again. In a build (only there is the
 *  template inlined) they are let go at once: moving a thousand of them kept the garbage collector busy. */
const compileScript: typeof sfc.compileScript = (descriptor, options) => {
  const script = sfc.compileScript(descriptor, options)
  if (!options.inlineTemplate) return script
  if (descriptor.template) descriptor.template.ast = undefined
  return { ...script, scriptAst: undefined, scriptSetupAst: undefined }
}

type Compiling = NonNullable<sfc.SFCTemplateCompileOptions['compilerOptions']>

/** Whatever the templates call a link or a button can be reached by Tab; an `a` that hears taps is a link, too. */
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

/** The sign of Quorvi's coins is read out by its name. A picture without words is silent, also where taps are heard. */
const spoken: NonNullable<Compiling['nodeTransforms']>[number] = (node) => {
  if (node.type !== 1) return
  const { tag, props, loc } = node
  const says = (name: string, text: string) =>
    props.some((prop) => prop.type === 6 && prop.name === name && (prop.value?.content ?? '') === text)
  const add = (name: string, content: string) =>
    props.push({ type: 6, name, nameLoc: loc, value: { type: 2, content, loc }, loc })
  if (says('class', 'q-coin') && !says('aria-hidden', 'true')) {
    add('role', 'img')
    add('aria-label', 'Quorvi币')
  } else if (tag === 'img' && says('alt', '')) add('aria-hidden', 'true')
}

/** Defining an operation does nothing else: those that only the back end answers need not travel. */
const dropUnusedOperations = (): Plugin => ({
  name: 'drop-unused-operations',
  apply: 'build',
  transform: {
    filter: { id: /\/src\/api\/\w+\.ts$/ },
    handler: (code) => code.replace(/(?<= = )(?=(get|post|create|order|put|del)\.)/g, '/* @__PURE__ */ '),
  },
})

/** Tells `npm start` that the files are written: the build's process takes up to a second more to end. */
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
      template: { compilerOptions: { nodeTransforms: [reachable, spoken] } },
    }),
    // Without a filter the bundler waits for these two at each of several thousand modules and imports.
    withFilter(components({ dirs: [], dts: false, resolvers: [VantResolver()] }), {
      transform: { code: /resolve(Component|Directive)/ },
    }),
    withFilter(icons({ compiler: { compiler: compileIcon } }), { resolveId: { id: ICON }, load: { id: ICON } }),
    dropUnusedOperations(),
    headStart(),
    compileEarly(),
    tellWritten(),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  css: { postcss: { plugins: [adaptStyles(), silentIcons()] } },
  build: {
    target: 'es2022',
    modulePreload: { polyfill: false },
    chunkSizeWarningLimit: 600,
    reportCompressedSize: false,
    rolldownOptions: {
      checks: { pluginTimings: false },
      output: {
        // What the first screen needs comes in one file, not in thirty that follow each other.
        codeSplitting: {
          groups: [
            { name: 'first', tags: ['$initial'] },
            // What most pages need comes once, soon after the first screen: each file costs a page's first opening more
            // than its bytes do.
            { name: 'common', minShareCount: 30 },
            // Each further sheet makes the browser gather the rules of all sheets anew.
            { name: 'kit', test: /vant\/es\/.*\/(index\.css|style\/index\.mjs)$/ },
            { name: 'icons', test: ICON, minShareCount: 2 },
            // Many tiny parts that the same pages share: they zip far better as one.
            { name: 'legacyHouse', test: /src\/components\/legacy\/house\//, includeDependenciesRecursively: false },
          ],
        },
      },
    },
  },
  test: {
    environment: 'node',
    include: ['{src,server,tests}/**/*.test.ts'],
    reporters: ['minimal'],
    // Threads load the tested files faster than processes. They can't set the time zone, so `clock.ts` sets it here.
    pool: 'threads',
    restoreMocks: true,
    // On a busy machine, loading a page's parts alone can take seconds.
    testTimeout: 30_000,
    hookTimeout: 60_000,
    server: { deps: { inline: ['vant'] } },
  },
})
