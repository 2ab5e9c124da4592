/** Stores the files of unsent chat messages, since the local path of a file is lost on a reload. */
import { clear, createStore, del, get, set } from 'idb-keyval'
import { localFile, localPath } from '@/platform/localFiles'

const shelf = createStore('quorvi-unsent', 'files')

export const unsentFiles = {
  put: async (id: string, path: string): Promise<void> => set(id, await localFile(path), shelf),
  async restore(id: string): Promise<string | undefined> {
    const file = await get<File>(id, shelf)
    return file && localPath(file)
  },
  remove: async (id: string): Promise<void> => del(id, shelf),
  clear: async (): Promise<void> => clear(shelf),
}
