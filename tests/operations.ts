/** All operations of the API, by the names of their module and function. */
import { readdirSync } from 'node:fs'
import type { Bag, Operation } from '../src/api/endpoint'

const folder = new URL('../src/api/', import.meta.url)
/**
 * Leaves out four modules by name, and files with a second dot, such as `x.d.ts`.
 */
const isModule = (file: string) => /^(?!(endpoint|client|arguments|upload)\.)[^.]+\.ts$/.test(file)

export async function allOperations(): Promise<[name: string, operation: Operation<Bag>][]> {
  const found: [string, Operation<Bag>][] = []
  const gather = (name: string, value: unknown): void => {
    // A function with a `template` is an operation. Plain objects are searched further, and each
    // level adds to the name: `list` within `sales` of `room.ts` becomes `room.sales.list`.
    if (typeof value === 'function' && 'template' in value) found.push([name, value as unknown as Operation<Bag>])
    else if (value && typeof value === 'object')
      for (const [key, member] of Object.entries(value)) gather(`${name}.${key}`, member)
  }
  for (const file of readdirSync(folder).filter(isModule))
    gather(file.replace('.ts', ''), { ...((await import(new URL(file, folder).href)) as object) })
  return found
}
