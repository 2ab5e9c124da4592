/** Prints how many pages are built and which are missing, and the operations that the local back end doesn't answer yet. */
import { existsSync, readdirSync } from 'node:fs'
import { isAnswered } from '../server/answers'
import '../server/routes'
import { pages } from '../src/pages'

const missing = pages.filter(({ path }) => !existsSync(`src/${path}.vue`))
console.log(`${pages.length - missing.length} of ${pages.length} pages are built. Missing:`)
for (const { path, title } of missing) console.log(`  ${path}  ${title}`)

type Shape = { method: 'GET'; template: unknown }
const operations: [name: string, operation: Shape][] = []
for (const file of readdirSync('src/api').filter((name) => !/test|endpoint|client|arguments/.test(name))) {
  const module = (await import(`../src/api/${file}`)) as Record<string, unknown>
  const gather = (name: string, value: unknown) => {
    if (typeof value === 'function' && 'template' in value) operations.push([name, value as unknown as Shape])
    else if (value && typeof value === 'object')
      for (const [key, one] of Object.entries(value)) gather(`${name}.${key}`, one)
  }
  for (const [name, value] of Object.entries(module)) gather(`${file.replace('.ts', '')}.${name}`, value)
}
const silent = operations.filter(([, operation]) => !isAnswered(operation))
console.log(`\n${operations.length - silent.length} of ${operations.length} operations are answered. Missing:`)
console.log(silent.map(([name]) => `  ${name}`).join('\n'))
process.exit()
