import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'
import type { ScannedCode } from './codes'

prepareZXingModule({ overrides: { locateFile: () => wasm } })
const detector = new BarcodeDetector()

/** Finds the first QR code or barcode in a picture or in a video's current frame. */
export async function readCode(source: Blob | HTMLVideoElement): Promise<ScannedCode | undefined> {
  const [found] = await detector.detect(source)
  return found && { type: found.format.toUpperCase(), text: found.rawValue }
}
