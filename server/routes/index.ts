/** Loads the files in the subfolders, which register the answers. */
import { readdirSync } from 'node:fs'

const here = new URL('.', import.meta.url)
const areas = readdirSync(here, { withFileTypes: true }).filter((entry) => entry.isDirectory())
for (const { name: area } of areas)
  for (const file of readdirSync(new URL(`${area}/`, here)))
    if (/^[^.]+\.ts$/.test(file)) await import(`./${area}/${file.replace(/\.ts$/, '')}.ts`)
