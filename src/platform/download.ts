import { NoAnswer } from './failure'
import { refuseHtml, localPath, nameOf } from './localFiles'

/** A download fails if no data comes for this time, in ms. Its total time has no limit. */
const PATIENCE = 60_000

/** `onProgress` gets whole percents. */
export async function download(options: {
  url: string
  onProgress?(percent: number): void
}): Promise<{ statusCode: number; tempPath: string }> {
  const stop = new AbortController()
  let silence: ReturnType<typeof setTimeout> | undefined
  function heard() {
    clearTimeout(silence)
    silence = setTimeout(() => stop.abort(), PATIENCE)
  }
  heard()
  try {
    const answer = await fetch(options.url, { signal: stop.signal })
    const type = answer.headers.get('content-type') ?? undefined
    refuseHtml(type)
    const total = Number(answer.headers.get('content-length')) || 0
    const chunks: Uint8Array<ArrayBuffer>[] = []
    let received = 0
    const reader = answer.body!.getReader()
    for (let part = await reader.read(); !part.done; part = await reader.read()) {
      heard()
      chunks.push(part.value as Uint8Array<ArrayBuffer>)
      received += part.value.length
      if (total) options.onProgress?.(Math.floor((received / total) * 100))
    }
    const file = new File(chunks, nameOf(options.url), { type })
    return { statusCode: answer.status, tempPath: localPath(file, { temporary: true }) }
  } catch (error) {
    throw new NoAnswer('downloadFile', (error as Error).message)
  } finally {
    clearTimeout(silence)
  }
}
