/** Prints how many pages are built and which are missing, and the operations that the local back end doesn't answer yet. */
import { existsSync } from 'node:fs'
import '../server/routes'
import { pages } from '../src/pages'
import { allOperations, hasAnswer } from './operations'

const missing = pages.filter(({ path }) => !existsSync(`src/${path}.vue`))
console.log(`${pages.length - missing.length} of ${pages.length} pages are built. Missing:`)
for (const { path, title } of missing) console.log(`  ${path}  ${title}`)

const operations = await allOperations()
const silent = operations.filter(([, operation]) => !hasAnswer(operation))
console.log(`\n${operations.length - silent.length} of ${operations.length} operations are answered. Missing:`)
for (const [name] of silent) console.log(`  ${name}`)
process.exit()
