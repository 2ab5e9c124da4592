/** Stores files in the browser, by their path. They survive a restart of the app, but not a logout. */
import { clear, createStore, get, set } from 'idb-keyval'
import { PlatformError } from './failure'

const shelf = createStore('quorvi-files', 'saved')

export const keepFile = (path: string, file: File): Promise<void> => set(path, file, shelf)

export const dropFiles = (): Promise<void> => clear(shelf)

export async function savedFile(path: string): Promise<File> {
  const file = await get<File>(path, shelf)
  if (!file) throw new PlatformError('readFile:fail no such file', 1, '文件不存在或已被清除')
  return file
}
