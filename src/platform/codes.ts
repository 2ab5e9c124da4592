/** Scans codes, draws QR codes, and makes pictures of HTML elements. */
import { fetchCode } from './late'
import { present, presetAnswer } from './present'

export interface ScannedCode {
  type: string
  text: string
}

export async function scanCode(): Promise<ScannedCode> {
  const preset = presetAnswer('scanCode')
  return typeof preset === 'string'
    ? { type: 'QR_CODE', text: preset }
    : present<ScannedCode>(() => import('./ScanScreen.vue'))
}

const loaded = (src: string): Promise<HTMLImageElement> =>
  new Promise((resolve, reject) => {
    const image = new Image()
    image.crossOrigin = 'anonymous'
    image.addEventListener('load', () => resolve(image))
    image.addEventListener('error', reject)
    image.src = src
  })

/** Returns a data URL. */
export async function qrImage(options: {
  text: string
  size: number
  margin?: number
  logo: string
  /** The logo's share of the width. Above a quarter the code may be unreadable. */
  logoRatio: number
}): Promise<string> {
  const { text, size, margin = 0, logo, logoRatio } = options
  const { toCanvas } = await fetchCode(() => import('qrcode'))
  const code = document.createElement('canvas')
  await toCanvas(code, text, { margin: 0, width: size - 2 * margin, errorCorrectionLevel: 'H' })

  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = size
  const drawing = canvas.getContext('2d')!
  drawing.fillStyle = '#fff'
  drawing.fillRect(0, 0, size, size)
  drawing.drawImage(code, margin, margin, size - 2 * margin, size - 2 * margin)
  // A code without its logo still works.
  const image = await loaded(logo).catch(() => undefined)
  if (image) {
    const side = size * logoRatio
    const at = (size - side) / 2
    const edge = side * 0.08
    drawing.fillRect(at - edge, at - edge, side + 2 * edge, side + 2 * edge)
    drawing.drawImage(image, at, at, side, side)
  }
  return canvas.toDataURL('image/png')
}

/** Returns a data URL. */
export async function elementToImage(element: HTMLElement): Promise<string> {
  const { toPng } = await fetchCode(() => import('html-to-image'))
  return toPng(element, { pixelRatio: 2, width: element.offsetWidth, height: element.offsetHeight })
}
