/** The linter's rules, and the layers of `src`. The linter finds only JSON and TypeScript files by itself, so
 *  `package.json` names this file with `-c`. */

/** The layers from top to bottom. A file may import only from its own layer and from those after it. */
const layers = ['pages', 'components', 'composables', 'api', 'store', 'tables', 'model', 'utils', 'platform']
const upwards = 'A file imports from its own layer or a lower one, and a page imports no page.'
const onlyLegacy = { group: ['**/legacy/**'], message: 'Only legacy code imports legacy code.' }

const refuse = (files, ...patterns) => ({
  files: [files],
  rules: { 'no-restricted-imports': ['error', { patterns }] },
})

const layerRules = layers.flatMap((layer, at) => {
  const above = layers.slice(0, at).flatMap((one) => [`@/${one}`, `@/${one}/**`, `../**/${one}/**`])
  if (!at)
    return refuse('src/pages/**', {
      group: ['@/pages/**', '../**/pages/**', './**/*.vue', '../**/*.vue'],
      message: upwards,
    })
  const higher = { group: above, message: upwards }
  if (layer !== 'components' && layer !== 'composables') return refuse(`src/${layer}/**`, higher)
  return [refuse(`src/${layer}/**`, higher, onlyLegacy), refuse(`src/${layer}/legacy/**`, higher)]
})

/** Functions that `src` may use although the oldest browsers lack them. `src/olderBrowsers.ts` adds the first two. The
 *  code uses the others only where they exist. */
const exceptions = [
  ...['reportError', 'structuredClone'],
  ...['navigator.clearAppBadge', 'navigator.permissions', 'navigator.setAppBadge', 'navigator.vibrate'],
  'screen.orientation',
  'es:all', // the compiler checks the functions of the language itself: see `lib` in `tsconfig.json`
]

export default {
  plugins: ['typescript', 'vue', 'unicorn', 'oxc', 'import'],
  jsPlugins: ['./tests/lint/ownPage.js', './tests/lint/rights.js', 'eslint-plugin-compat'],
  settings: { browsers: ['chrome 92', 'safari 15.4'], polyfills: exceptions },
  categories: { correctness: 'error', suspicious: 'error' },
  rules: {
    'typescript/no-explicit-any': 'error',
    'no-unused-vars': [
      'error',
      {
        argsIgnorePattern: '^_',
        varsIgnorePattern: '^_',
        caughtErrorsIgnorePattern: '^_',
        ignoreRestSiblings: true,
      },
    ],
    'import/no-cycle': ['error', { ignoreTypes: false }],
    'quorvi/own-page': 'error',
    'max-params': ['error', { max: 4 }],
    'no-shadow': 'off',
    'no-underscore-dangle': 'off',
    'no-unmodified-loop-condition': 'off',
    'unicorn/consistent-function-scoping': 'off',
    'unicorn/no-array-sort': 'off',
    'unicorn/prefer-add-event-listener': 'off',
    'import/no-unassigned-import': 'off',
    'import/no-named-as-default': 'off',
    'import/no-named-as-default-member': 'off',
    'import/default': 'off',
  },
  ignorePatterns: ['dist', 'node_modules'],
  overrides: [
    ...layerRules,
    { files: ['src/**'], rules: { 'compat/compat': 'error' } },
    { files: ['server/routes/**'], rules: { 'rights/beside-the-record': 'error' } },
    {
      files: ['**/*.test.ts'],
      rules: {
        'no-restricted-imports': 'off',
        'quorvi/own-page': 'off',
        'compat/compat': 'off',
        'rights/beside-the-record': 'off',
      },
    },
    { files: ['**/*.test.ts', 'server/samples/**'], rules: { 'max-params': 'off' } },
  ],
}
