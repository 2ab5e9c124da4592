/** Draws a simple town map: coast, streets, parks, and the names of places. */
import { chance, islandOutline, landmarks, placesBetween, seaOutline, type Point } from './places'

/** The part of the map to draw, in pixels of its zoom level. */
interface View {
  x: number
  y: number
  width: number
  height: number
  zoom: number
}

const worldSize = (zoom: number) => 256 * 2 ** zoom
export const toWorld = ({ lat, lng }: Point, zoom: number): [x: number, y: number] => [
  ((lng + 180) / 360) * worldSize(zoom),
  (0.5 - Math.asinh(Math.tan((lat * Math.PI) / 180)) / (2 * Math.PI)) * worldSize(zoom),
]
const toPoint = (x: number, y: number, zoom: number): Point => ({
  lng: (x / worldSize(zoom)) * 360 - 180,
  lat: (Math.atan(Math.sinh((0.5 - y / worldSize(zoom)) * 2 * Math.PI)) * 180) / Math.PI,
})

/** The kinds of streets. Each forms a grid: `step` is its spacing in degrees, `from` the zoom level at which it
 *  appears, and `width` the width of its streets at that level. */
const streets = [
  { step: 0.002, from: 15, width: 4, fill: '#ffffff', edge: '#e4e1da' },
  { step: 0.006, from: 13, width: 5, fill: '#ffffff', edge: '#dcd8cf' },
  { step: 0.024, from: 10, width: 6, fill: '#fdebc8', edge: '#e9cf9c' },
]

export function drawMap(view: View, above = ''): string {
  const { zoom, width, height } = view
  const [north, south] = [toPoint(view.x, view.y, zoom), toPoint(view.x + width, view.y + height, zoom)]
  const at = (lng: number, lat: number) => {
    const [x, y] = toWorld({ lng, lat }, zoom)
    return `${(x - view.x).toFixed(1)} ${(y - view.y).toFixed(1)}`
  }
  const shape = (points: [number, number][]) => `M${points.map(([lng, lat]) => at(lng, lat)).join('L')}Z`

  const coast = (points: [number, number][]) => {
    const middles = points.map(([lng, lat], n): [number, number] => {
      const [nextLng, nextLat] = points[(n + 1) % points.length]!
      return [(lng + nextLng) / 2, (lat + nextLat) / 2]
    })
    return `M${at(...middles.at(-1)!)}${points.map((point, n) => `Q${at(...point)} ${at(...middles[n]!)}`).join('')}Z`
  }

  /** A grid of slightly bent streets, which continue in the neighbouring tiles of the map. */
  const lines = (step: number) => {
    const paths: string[] = []
    const half = step / 2
    const sway = (line: number, along: number) => (line + 0.18 * Math.sin(along / step / 2 + line * 1.7)) * step
    const run = (from: number, to: number, [low, high]: [number, number], draw: (a: number, b: number) => string) => {
      for (let line = Math.floor(from / step) - 1; line <= Math.ceil(to / step) + 1; line++) {
        if (chance(line, step * 1e4) < 0.15) continue
        const steps: string[] = []
        for (let n = Math.floor(low / half) - 1; n <= Math.ceil(high / half) + 1; n++)
          steps.push(draw(sway(line, n * half), n * half))
        paths.push(`M${steps.join('L')}`)
      }
    }
    run(north.lng, south.lng, [south.lat, north.lat], (lng, lat) => at(lng, lat))
    run(south.lat, north.lat, [north.lng, south.lng], (lat, lng) => at(lng, lat))
    return paths.join('')
  }

  const parks = () => {
    const cell = 0.012
    const found: string[] = []
    for (let x = Math.floor(north.lng / cell) - 1; x <= south.lng / cell + 1; x++)
      for (let y = Math.floor(south.lat / cell) - 1; y <= north.lat / cell + 1; y++) {
        if (chance(x, y) > 0.3) continue
        const [lng, lat] = [(x + chance(x, y, 1)) * cell, (y + chance(x, y, 2)) * cell]
        const [w, h] = [0.001 + chance(x, y, 3) * 0.003, 0.001 + chance(x, y, 4) * 0.002]
        const corners: [number, number][] = [
          [lng - w, lat - h * 0.7],
          [lng + w * 0.8, lat - h],
          [lng + w, lat + h * 0.6],
          [lng - w * 0.7, lat + h],
        ]
        found.push(shape(corners))
      }
    return `<path d="${found.join('')}" fill="#d5e8c9" stroke="#d5e8c9" stroke-width="${2 ** (zoom - 12)}" stroke-linejoin="round"/>`
  }

  const drawn = streets.filter(({ from }) => zoom >= from).map((street) => ({ ...street, path: lines(street.step) }))
  const broad = ({ width: base, from }: { width: number; from: number }) => base * 1.25 ** Math.min(6, zoom - from)

  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">` +
    `<rect width="100%" height="100%" fill="#f5f3ef"/>` +
    (zoom >= 11 ? parks() : '') +
    `<g fill="none" stroke-linejoin="round">` +
    drawn.map((one) => `<path d="${one.path}" stroke="${one.edge}" stroke-width="${broad(one) + 1.5}"/>`).join('') +
    drawn.map((one) => `<path d="${one.path}" stroke="${one.fill}" stroke-width="${broad(one)}"/>`).join('') +
    `</g>` +
    `<path d="${coast(seaOutline)}${coast(islandOutline)}" fill="#bcd9ea" fill-rule="evenodd" stroke="#a9cde2" stroke-width="2" stroke-linejoin="round"/>` +
    names(view, { lng: north.lng, lat: south.lat }, { lng: south.lng, lat: north.lat }) +
    above +
    `</svg>`
  )
}

const escape = (text: string) => text.replace(/[<>&]/g, '')
const LETTER = 12

/** Leaves out each name that overlaps an earlier one in `places`, even if the earlier one isn't drawn either. Otherwise
 *  neighbouring tiles could choose different names, and a name at their shared edge would be cut off. */
function names({ x, y, width, height, zoom }: View, low: Point, high: Point): string {
  if (zoom < 13) return ''
  // The names of places just outside may reach into the map.
  const small = zoom < 16 ? [] : placesBetween(low, high, 1)
  const places = [...landmarks, ...small].map((one) => {
    const [wx, wy] = toWorld(one, zoom)
    return { name: one.name, x: wx, y: wy, half: (one.name.length * LETTER) / 2 }
  })
  return places
    .filter(
      (one, at) =>
        Math.abs(one.x - x - width / 2) < width / 2 + one.half &&
        Math.abs(one.y - y - height / 2) < height / 2 + 30 &&
        !places
          .slice(0, at)
          .some((two) => Math.abs(two.x - one.x) < two.half + one.half && Math.abs(two.y - one.y) < 30),
    )
    .map((one) => {
      const [px, py] = [(one.x - x).toFixed(1), one.y - y]
      return (
        `<circle cx="${px}" cy="${py.toFixed(1)}" r="3.5" fill="#8a8f97" stroke="#fff" stroke-width="1.5"/>` +
        `<text x="${px}" y="${(py + 18).toFixed(1)}" text-anchor="middle" font-size="${LETTER}" font-family="PingFang SC,Noto Sans CJK SC,sans-serif" fill="#555b63" stroke="#fff" stroke-width="3" paint-order="stroke">${escape(one.name)}</text>`
      )
    })
    .join('')
}

export const pin = (x: number, y: number): string =>
  `<path transform="translate(${x.toFixed(1)} ${y.toFixed(1)})" d="M0 0C-4-8-13-14-13-24a13 13 0 0 1 26 0C13-14 4-8 0 0Z" fill="#fd5411" stroke="#fff" stroke-width="2"/>` +
  `<circle cx="${x.toFixed(1)}" cy="${(y - 24).toFixed(1)}" r="4.5" fill="#fff"/>`
