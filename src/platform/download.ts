import { NoAnswer } from './failure'
import { localPath, nameOf } from './localFiles'

/** The answer's content as a local address; progress comes in whole percent. */
export async function download(options: {
  url: string
  onProgress?(percent: number): void
}): Promise<{ statusCode: number; tempPath: string }> {
  try {
    const answer = await fetch(options.url, { signal: AbortSignal.timeout(60000) })
    const total = Number(answer.headers.get('content-length')) || 0
    const chunks: Uint8Array<ArrayBuffer>[] = []
    let received = 0
    const reader = answer.body!.getReader()
    for (let part = await reader.read(); !part.done; part = await reader.read()) {
      chunks.push(part.value as Uint8Array<ArrayBuffer>)
      received += part.value.length
      if (total) options.onProgress?.(Math.floor((received / total) * 100))
    }
    const type = answer.headers.get('content-type') ?? undefined
    const file = new File(chunks, nameOf(options.url), { type })
    return { statusCode: answer.status, tempPath: localPath(file, { temporary: true }) }
  } catch (error) {
    throw new NoAnswer('downloadFile', (error as Error).message)
  }
}
