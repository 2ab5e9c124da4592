/** The sample content's pictures and files. The key "seed/living1-3v.svg" stands for variation 3 of the drawing
 *  "living1", upright (v). Other forms are wide (w), square (s) and, without a letter, 4:3. */
import { readdirSync, readFileSync } from 'node:fs'
import { readFile, rename, writeFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import sharp from 'sharp'
import { paperDrawings } from '../samples/papers'
import { pick } from './seed'

export interface StoredFile {
  body: Uint8Array<ArrayBuffer>
  type: string
}

const folder = new URL('../samples/art/', import.meta.url)

const drawings = new Map(
  readdirSync(folder)
    .filter((file) => /^[^.]+\.(svg|webp)$/.test(file))
    .map((file) => [file.split('.')[0]!, readFileSync(new URL(file, folder))] as const),
)

const forms: Record<string, [number, number]> = { '': [800, 600], v: [600, 800], w: [960, 540], s: [600, 600] }

/** Colour and strength of the tints. `null` leaves the colours as they are. */
const tints = [
  null,
  ['#ffb765', 0.3],
  ['#9dc3ff', 0.34],
  ['#ffd9a0', 0.45],
  ['#e0c4f0', 0.35],
  ['#fff3d6', 0.5],
  ['#bfe8d8', 0.4],
] as const

const backdrops = [
  '#dbe6ec #b3c9d6',
  '#f0e4d2 #dcc4a0',
  '#dde8dd #b4cab6',
  '#f3dfd8 #dfb9ac',
  '#e4e6e8 #bfc5ca',
  '#e3deee #bdb3d3',
]
const clothes = [
  '#71877d #4c6157',
  '#4d6485 #33476a',
  '#a4604f #7c4337',
  '#f4f1ec #d9d4cc',
  '#5a5560 #3b3740',
  '#c49a5c #9b7540',
]

/** Drawings that contain text. They aren't varied, since this could mirror the text. */
const lettered = ['plan', 'desk']

/** Backgrounds for the emblems of agencies and circles. */
const plates = [
  '#1f4f63 #1b4455',
  '#b5603a #9a4f2e',
  '#3f6f5a #335b4a',
  '#31405c #273349',
  '#a8803f #8d6a32',
  '#7b4b63 #673d52',
]

const recolour = (drawing: string, id: string | undefined, colours: string) => {
  const [light, dark] = colours.split(' ')
  return drawing.replace(
    new RegExp(`(id="${id}"[^>]*>)<stop stop-color="[^"]+"/><stop offset="1" stop-color="[^"]+"/>`),
    `$1<stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/>`,
  )
}

function portrait(drawing: string, variation: number): string {
  if (!variation) return drawing
  const backdrop = /<rect[^>]*url\(#(\w+)\)/.exec(drawing)?.[1]
  // The clothes are the path that starts below the picture's edge, at y = 122.
  const cloth = /d="M\d+ 122[^>]*url\(#(\w+)\)/.exec(drawing)?.[1]
  const behind = pick(cloth ? backdrops : plates, variation)
  return recolour(recolour(drawing, backdrop, behind), cloth, pick(clothes, variation * 5 + 1))
}

/** Varies a drawing by crop, mirroring and tint. */
async function scene(drawing: Buffer, variation: number, form: string): Promise<Buffer> {
  const [width, height] = forms[form]!
  const zoom = Math.max(width / 800, height / 600) * (variation ? 1 + ((variation * 7) % 5) * 0.07 : 1)
  const [w, h] = [Math.ceil(800 * zoom), Math.ceil(600 * zoom)]
  const left = Math.floor((w - width) * (variation ? ((variation * 13) % 7) / 6 : 0.5))
  const top = Math.floor((h - height) * (variation ? 1 - (0.4 + ((variation * 5) % 4) * 0.15) : 0.5))
  const photo = sharp(drawing, { density: 96 }).resize(w, h).extract({ left, top, width, height })
  if (variation % 2) photo.flop()
  const tint = pick(tints, variation)
  if (tint) {
    const [colour, alpha] = tint
    const [r, g, b] = [1, 3, 5].map((at) => parseInt(colour.slice(at, at + 2), 16))
    const background = { r, g, b, alpha }
    photo.composite([{ input: { create: { width, height, channels: 4, background } }, blend: 'soft-light' }])
  }
  return photo.webp({ quality: 78, effort: 2 }).toBuffer()
}

const samples = new URL('../samples/files/', import.meta.url)
const types: Record<string, string> = {
  '.mp4': 'video/mp4',
  '.wav': 'audio/wav',
  '.pdf': 'application/pdf',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
}

/** Sample files that aren't made from a drawing, such as videos and documents. */
const kept = new Map(
  readdirSync(samples)
    .filter((file) => extname(file) in types)
    .map((file): [string, StoredFile] => [
      file,
      {
        body: new Uint8Array(readFileSync(new URL(encodeURIComponent(file), samples))),
        type: types[extname(file)]!,
      },
    ]),
)

export const sampleFile = (key: string): StoredFile | undefined => kept.get(nameOf(key))

const drawn = new Map<string, Promise<StoredFile>>()

const isPortrait = (name: string) => /^[fm]\d/.test(name)

async function draw(drawing: Buffer, name: string, variation: number, form: string): Promise<StoredFile> {
  if (isPortrait(name))
    return { body: new TextEncoder().encode(portrait(drawing.toString(), variation)), type: 'image/svg+xml' }
  const photo = await keptInFolder(`${name}-${variation}${form}`, () =>
    scene(drawing, lettered.includes(name) ? 0 : variation, form),
  )
  return { body: new Uint8Array(photo), type: 'image/webp' }
}

/** Stores the picture in the folder `QUORVI_TEST_PICTURES`, if it is set. End-to-end tests set it, so that their
 *  hundreds of back ends share the pictures. */
async function keptInFolder(name: string, make: () => Promise<Buffer>): Promise<Buffer> {
  const folder = process.env.QUORVI_TEST_PICTURES
  if (!folder) return make()
  const file = join(folder, name)
  const known = await readFile(file).catch(() => undefined)
  if (known) return known
  const made = await make()
  // The file gets its name when it is complete, so that no other back end reads half of it.
  await writeFile(`${file}.${process.pid}`, made)
  await rename(`${file}.${process.pid}`, file)
  return made
}

const SAMPLE = /^([a-z]+\d*)(?:-(\d{1,2})([vws]?))?\.svg$/
const nameOf = (key: string) => key.slice(key.lastIndexOf('/') + 1)

/** Width / height of a sample scene. */
export function sampleShape(key = ''): number | undefined {
  const [, name = '', , form = ''] = SAMPLE.exec(nameOf(key)) ?? []
  const [width, height] = forms[form]!
  return drawings.has(name) && !isPortrait(name) ? width / height : undefined
}

export async function samplePicture(key: string): Promise<StoredFile | undefined> {
  const sample = kept.get(nameOf(key))
  if (sample) return sample
  const paper = paperDrawings.get(key)
  if (paper) return { body: new TextEncoder().encode(paper), type: 'image/svg+xml' }
  const [which, name = '', number = '0', form = ''] = SAMPLE.exec(nameOf(key)) ?? []
  const drawing = drawings.get(name)
  if (!which || !drawing) return undefined
  if (!drawn.has(which)) drawn.set(which, draw(drawing, name, Number(number), form))
  return drawn.get(which)
}
