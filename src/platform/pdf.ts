/** Draws PDF pages as they come into view. The `legacy` build of the library also runs in older browsers. */
import { getDocument, GlobalWorkerOptions } from 'pdfjs-dist/legacy/build/pdf.mjs'
import workerAddress from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker&url'

GlobalWorkerOptions.workerSrc = workerAddress

/** What some PDFs need besides the library: tables for Chinese text without its font, and the decoder for JPEG 2000, as
 *  in scans. */
const extras = import.meta.glob<string>('/node_modules/pdfjs-dist/{cmaps/*GB*.bcmap,wasm/openjpeg.wasm}', {
  query: '?url&no-inline',
  import: 'default',
  eager: true,
})
class Extras {
  async fetch({ filename }: { filename: string }): Promise<Uint8Array> {
    const path = Object.keys(extras).find((one) => one.endsWith(`/${filename}`))
    if (!path) throw new Error(`no file ${filename}`)
    return new Uint8Array(await (await fetch(extras[path]!)).arrayBuffer())
  }
}

export interface DrawnPdf {
  /** Resolves when the first page shows. */
  begun: Promise<void>
  close(): void
}

export async function drawPdf(file: File, into: HTMLElement, failed: () => void): Promise<DrawnPdf> {
  const loading = getDocument({ data: new Uint8Array(await file.arrayBuffer()), BinaryDataFactory: Extras })
  const document = await loading.promise
  const width = into.clientWidth * Math.min(3, window.devicePixelRatio)

  const draw = async (canvas: HTMLCanvasElement) => {
    const page = await document.getPage(Number(canvas.dataset.page))
    const viewport = page.getViewport({ scale: width / page.getViewport({ scale: 1 }).width })
    canvas.width = viewport.width
    canvas.height = viewport.height
    canvas.style.aspectRatio = ''
    await page.render({ canvas, viewport }).promise
    canvas.ariaBusy = null
  }
  const seen = new IntersectionObserver(
    (entries) => {
      for (const { isIntersecting, target } of entries) {
        if (!isIntersecting) continue
        seen.unobserve(target)
        draw(target as HTMLCanvasElement).catch(() => !loading.destroyed && failed())
      }
    },
    { rootMargin: '400px' },
  )

  const first = (await document.getPage(1)).getViewport({ scale: 1 })
  for (let number = 1; number <= document.numPages; number++) {
    const canvas = window.document.createElement('canvas')
    canvas.dataset.page = String(number)
    canvas.ariaBusy = 'true'
    canvas.style.aspectRatio = `${first.width} / ${first.height}`
    into.append(canvas)
    if (number > 1) seen.observe(canvas)
  }
  return {
    begun: draw(into.firstElementChild as HTMLCanvasElement),
    close() {
      seen.disconnect()
      void loading.destroy()
    },
  }
}
