/**
 * The sample content's pictures, drawn from their key: "seed/living1-3.svg" is the third variation of
 * the drawing "living1". A letter after the number changes the form: v upright, w wide, s square.
 */
import { readdirSync, readFileSync } from 'node:fs'
import type { StoredFile } from '../files'

const folder = new URL('./art/', import.meta.url)

/** The drawings by name: vector drawings as text, shaded ones as a data address. */
const drawings = new Map(
  readdirSync(folder).map((file) => {
    const [name, ending] = file.split('.') as [string, string]
    const body = readFileSync(new URL(file, folder))
    const drawing = ending === 'svg' ? body.toString() : `data:image/webp;base64,${body.toString('base64')}`
    return [name, drawing]
  }),
)

const forms: Record<string, [number, number]> = { '': [800, 600], v: [600, 800], w: [960, 540], s: [600, 600] }

/** Colour, strength and blending of the light at some times of the day. */
const lights = [
  null,
  ['#ffb765', 0.3, 'soft-light'],
  ['#9dc3ff', 0.34, 'soft-light'],
  ['#ffe9c7', 0.55, 'multiply'],
  ['#a79fd0', 0.26, 'multiply'],
  ['#fff3d6', 0.5, 'soft-light'],
  ['#cfe4dc', 0.5, 'multiply'],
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

/** Writing must not be mirrored or cut. */
const lettered: Record<string, number> = { plan: 0, desk: 0 }

/** Behind the emblems of agencies and circles. */
const plates = [
  '#1f4f63 #1b4455',
  '#b5603a #9a4f2e',
  '#3f6f5a #335b4a',
  '#31405c #273349',
  '#a8803f #8d6a32',
  '#7b4b63 #673d52',
]

/** Gives the gradient `id` other colours. */
const recolour = (drawing: string, id: string | undefined, colours: string) => {
  const [light, dark] = colours.split(' ')
  return drawing.replace(
    new RegExp(`(id="${id}"[^>]*>)<stop stop-color="[^"]+"/><stop offset="1" stop-color="[^"]+"/>`),
    `$1<stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/>`,
  )
}

const pick = <T>(list: readonly T[], at: number) => list[at % list.length]!

function portrait(drawing: string, variation: number): string {
  if (!variation) return drawing
  const backdrop = /<rect[^>]*url\(#(\w+)\)/.exec(drawing)?.[1]
  // The shoulders are the path that starts below the picture's edge.
  const cloth = /d="M\d+ 122[^>]*url\(#(\w+)\)/.exec(drawing)?.[1]
  const behind = pick(cloth ? backdrops : plates, variation)
  return recolour(recolour(drawing, backdrop, behind), cloth, pick(clothes, variation * 5 + 1))
}

function scene(drawing: string, variation: number, form: string): string {
  const [width, height] = forms[form]!
  const address = drawing.startsWith('data:')
    ? drawing
    : `data:image/svg+xml;base64,${Buffer.from(drawing).toString('base64')}`
  const zoom = Math.max(width / 800, height / 600) * (variation ? 1 + ((variation * 7) % 5) * 0.07 : 1)
  const [w, h] = [800 * zoom, 600 * zoom]
  const x = (width - w) * (variation ? ((variation * 13) % 7) / 6 : 0.5)
  const y = (height - h) * (variation ? 0.4 + ((variation * 5) % 4) * 0.15 : 0.5)
  const mirror = variation % 2 ? ` transform="matrix(-1 0 0 1 ${width} 0)"` : ''
  const light = pick(lights, variation)
  const veil = light
    ? `<rect width="${width}" height="${height}" fill="${light[0]}" opacity="${light[1]}" style="mix-blend-mode:${light[2]}"/>`
    : ''
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">` +
    `<image href="${address}" x="${x.toFixed(1)}" y="${y.toFixed(1)}" width="${w.toFixed(1)}" height="${h.toFixed(1)}"${mirror}/>${veil}</svg>`
  )
}

const samples = new URL('./files/', import.meta.url)
const types: Record<string, string> = { mp4: 'video/mp4', pdf: 'application/pdf', jpg: 'image/jpeg', webp: 'image/webp' }

/** The few videos, documents and posters that can't be drawn. */
const kept = new Map(
  readdirSync(samples).map((file): [string, StoredFile] => [
    file,
    {
      body: new Uint8Array(readFileSync(new URL(encodeURIComponent(file), samples))),
      type: types[file.split('.').at(-1)!]!,
    },
  ]),
)

export function picture(key: string): StoredFile | undefined {
  const sample = kept.get(key.split('/').at(-1)!)
  if (sample) return sample
  const [, name = '', number = '0', form = ''] = /([a-z]+\d*)(?:-(\d+)([vws]?))?\.svg$/.exec(key) ?? []
  const drawing = drawings.get(name)
  if (!drawing) return undefined
  const variation = Number(number)
  const text = /^[fm]\d/.test(name) ? portrait(drawing, variation) : scene(drawing, lettered[name] ?? variation, form)
  return { body: new TextEncoder().encode(text), type: 'image/svg+xml' }
}
