/** The map service: places, addresses, districts, and drawn maps. */
import { Hono, type Context } from 'hono'
import { divisions, type Division } from '../../src/tables/regions/divisions'
import { drawMap, pin, toWorld } from './drawing'
import { addressOf, cities, estates, placesAround, type Point } from './places'

export const map = new Hono().basePath('/v3')

/** Reads a position such as "118.09,24.48". */
function pointOf(text = ''): Point | undefined {
  const [lng = NaN, lat = NaN] = text.split(',').map((part) => (part.trim() ? Number(part) : NaN))
  return Math.abs(lat) <= 85 && Math.abs(lng) <= 180 ? { lng, lat } : undefined
}

const failed = (context: Context) => context.json({ status: '0', info: 'INVALID_PARAMS' })

map.get('/place/around', (context) => {
  const { location, types = '', radius, keywords, offset, page } = context.req.query()
  const centre = pointOf(location)
  if (!centre) return failed(context)
  const found = placesAround(centre, {
    radius: Math.min(50_000, Number(radius) || 3000),
    types: types.split('|').filter(Boolean),
    keywords,
  })
  const size = Math.min(25, Number(offset) || 20)
  const first = (Math.max(1, Number(page) || 1) - 1) * size
  const { province, name: city } = addressOf(centre)
  return context.json({
    status: '1',
    info: 'OK',
    count: String(found.length),
    pois: found.slice(first, first + size).map((one) => ({
      id: one.id,
      name: one.name,
      type: one.type,
      typecode: one.typecode,
      address: one.address,
      location: `${one.lng.toFixed(6)},${one.lat.toFixed(6)}`,
      distance: String(one.distance),
      pname: province,
      cityname: city,
      adname: one.district,
    })),
  })
})

/** Called by `positionL`. */
map.get('/geocode/regeo', (context) => {
  const point = pointOf(context.req.query('location'))
  if (!point) return failed(context)
  const { province, name: city, code: citycode, district, street } = addressOf(point)
  return context.json({
    status: '1',
    info: 'OK',
    regeocode: {
      formatted_address: [...new Set([province, city, district, street])].join(''),
      addressComponent: { country: '中国', province, city, citycode, district, township: street },
    },
  })
})

/** The parts of a province, city or district. A district without sample estates gets made-up parts. */
function below({ name, units }: Division): { name: string; districts: object[] }[] {
  if (units.length) return units.map((unit) => ({ name: unit.name, districts: [] }))
  const areas = new Set(estates.filter(({ district }) => district === name).map(({ area }) => area))
  const usual = ['城关街道', '城东街道', '城西街道', '城南街道', '城北街道']
  return (areas.size ? [...areas] : usual).map((area) => ({ name: area, districts: [] }))
}

/** Called by `getDistrict`. */
map.get('/config/district', (context) => {
  const wanted = context.req.query('keywords') ?? ''
  const all = divisions.flatMap((one) => [one, ...one.units, ...one.units.flatMap(({ units }) => units)])
  const found = all.find(({ code, name }) => code === wanted || name === wanted)
  const districts = found ? [{ adcode: found.code, name: found.name, districts: below(found) }] : []
  return context.json({ status: '1', info: 'OK', count: String(districts.length), districts })
})

const picture = (svg: string) =>
  new Response(svg, { headers: { 'content-type': 'image/svg+xml', 'cache-control': 'public, max-age=86400' } })

map.get('/staticmap', (context) => {
  const { location, zoom: level, size = '', markers = '' } = context.req.query()
  const zoom = Math.min(17, Math.max(3, Number(level) || 15))
  const [width, height] = size.split('*').map((side) => Math.min(1024, Math.max(50, Number(side) || 400))) as [
    number,
    number?,
  ]
  const [w, h] = [width, height ?? width]
  const [x, y] = toWorld(pointOf(location) ?? cities[0]!, zoom)
  const view = { x: x - w / 2, y: y - h / 2, width: w, height: h, zoom }
  const pins = markers.split('|').flatMap((group) => (group.split(':').at(-1) ?? '').split(';'))
  const above = pins.flatMap((text) => {
    const point = pointOf(text)
    if (!point) return []
    const [px, py] = toWorld(point, zoom)
    return pin(px - view.x, py - view.y)
  })
  return picture(drawMap(view, above.join('')))
})

map.get('/tile/:zoom/:x/:y', (context) => {
  const [zoom, x, y] = ['zoom', 'x', 'y'].map((name) => parseInt(context.req.param(name as 'x'), 10)) as [
    number,
    number,
    number,
  ]
  if (!(zoom >= 3 && zoom <= 18 && x >= 0 && y >= 0 && x < 2 ** zoom && y < 2 ** zoom)) return context.notFound()
  return picture(drawMap({ x: x * 256, y: y * 256, width: 256, height: 256, zoom }))
})
