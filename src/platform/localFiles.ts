/** Keeps local files in memory. Pictures and videos accept a file's path as their `src`. */
import { PlatformError } from './failure'
import { fetchCode } from './late'
import { decoded } from './query'

interface Kept {
  file: File
  /** Removed when the user clears the cache. */
  temporary: boolean
}
const kept = new Map<string, Kept>()

/** The prefix of paths whose files `savedFiles.ts` keeps over a restart. */
export const SAVED_PREFIX = 'saved://'

const extensions: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/svg+xml': 'svg',
  'video/quicktime': 'mov',
  'audio/mpeg': 'mp3',
  'text/plain': 'txt',
}

/** The file's extension, in letters and digits only: it becomes part of a path on the server. */
export const extensionOf = (name: string, type = ''): string =>
  /\.([a-z\d]{1,8})$/i.exec(name)?.[1]?.toLowerCase() ??
  extensions[type] ??
  /^[a-z]+\/([a-z\d]{1,8})$/.exec(type)?.[1] ??
  ''

export function localPath(file: File, { temporary = false } = {}): string {
  const extension = extensionOf(file.name, file.type)
  const path = `${URL.createObjectURL(file)}#${kept.size}${extension && `.${extension}`}`
  kept.set(path, { file, temporary })
  return path
}

export const nameOf = (address: string): string =>
  decoded(
    address
      .replace(/[?#].*$/s, '')
      .split('/')
      .at(-1)!,
  )

/** Throws for an HTML page: a gateway may send one in place of the file, with a status of success. */
export function refuseHtml(type?: string): void {
  if (type?.startsWith('text/html')) throw new Error('a page in place of the file')
}

/** The file behind a local path, a data address or a web address whose server allows the app to read it. */
export async function localFile(path: string): Promise<File> {
  const local = kept.get(path)
  if (local) return local.file
  if (path.startsWith(SAVED_PREFIX)) return (await fetchCode(() => import('./savedFiles'))).savedFile(path)
  try {
    const answer = await fetch(path)
    if (!answer.ok) throw new Error(String(answer.status))
    const content = await answer.blob()
    refuseHtml(content.type)
    const name = /^(data|blob):/.test(path) ? `file.${extensionOf('', content.type)}` : nameOf(path)
    return new File([content], name, { type: content.type })
  } catch (error) {
    throw new PlatformError(`readFile:fail ${(error as Error).message}`, 1, '文件无法读取')
  }
}

const temporaries = () => [...kept].filter(([, { temporary }]) => temporary)

export const temporarySize = (): number => temporaries().reduce((sum, [, { file }]) => sum + file.size, 0)

export function dropTemporaries(): void {
  for (const [path] of temporaries()) {
    URL.revokeObjectURL(path)
    kept.delete(path)
  }
}
