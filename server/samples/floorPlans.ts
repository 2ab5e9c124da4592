/** Floor plans of the sample homes, shops and offices, each drawn for its own rooms and area. */
import { paperDrawings } from './papers'

/** `size` is the room's area in proportion to the others. `fitting` is the furniture as SVG: x runs along the room's
 *  outer wall from its left end, and y into the room. */
interface Space {
  name: string
  size: number
  colour: string
  fitting?: string
}

const box = (x: number, y: number, width: number, height: number) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="6"/>`
const bed = `${box(0, 0, 72, 84)}<path d="M0 22h72"/>`
const desks = [0, 1, 2].map((at) => box(at * 76, 0, 60, 56)).join('')
const [SLEEPING, LIVING, WET, SERVING] = ['#eadfce', '#f3ead9', '#dbe6e8', '#e6e8e0']

const bedroom = (name: string, size: number): Space => ({ name, size, colour: SLEEPING, fitting: bed })
const bath: Space = { name: '卫', size: 6, colour: WET, fitting: box(0, 0, 34, 56) }
const kitchen: Space = { name: '厨房', size: 8, colour: SERVING, fitting: box(0, 0, 62, 30) }
const hall = (name: string, size: number, fitting: string): Space => ({ name, size, colour: LIVING, fitting })

const [LEFT, TOP, WIDTH, HEIGHT] = [70, 60, 660, 480]
const total = (spaces: Space[]) => spaces.reduce((sum, { size }) => sum + size, 0)

/** Draws two rows of rooms, with the northern one above. */
function draw(north: Space[], south: Space[], area: number): string {
  const whole = total(north) + total(south)
  const middle = TOP + Math.max(180, Math.round((HEIGHT * total(north)) / whole))
  const side = (spaces: Space[], outer: number) => {
    const inward = Math.sign(middle - outer)
    let right = LEFT
    return spaces.map(({ name, size, colour, fitting = '' }) => {
      const [left, width] = [right, Math.round((WIDTH * size) / total(spaces))]
      right = Math.min(left + width, LEFT + WIDTH)
      const [centre, label] = [left + width / 2, middle - inward * 66]
      // Walls and common parts take a fifth of a home's area.
      const squareMetres = ((area * 0.8 * size) / whole).toFixed(1)
      return `<path d="M${left} ${outer}H${right}V${middle}H${left}z" fill="${colour}" stroke="#3c4650" stroke-width="9"/>
<path d="M${left + width * 0.25} ${outer}h${width / 2}" stroke="#c5d6dd" stroke-width="5"/>
<g transform="translate(${left + 16} ${outer + inward * 18}) scale(1 ${inward})" fill="none" stroke="#a39a8b" stroke-width="2.4">${fitting}</g>
<path d="M${left + 14} ${middle}v${-inward * 34}q34 0 34 ${inward * 34}" fill="none" stroke="#8f989f" stroke-width="2"/>
<text x="${centre}" y="${label}" font-size="23" fill="#3c4650">${name}</text>
<text x="${centre}" y="${label + 24}" font-size="17" fill="#7d868f">${squareMetres}㎡</text>`
    })
  }
  return `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="600" viewBox="0 0 800 600" font-family="sans-serif" text-anchor="middle"><rect width="800" height="600" fill="#fbfaf7"/>${[...side(north, TOP), ...side(south, TOP + HEIGHT)].join('')}</svg>`
}

/** Plans with an odd area are mirrored, like those of neighbouring flats. */
function keep(name: string, [north, south]: [Space[], Space[]], area: number): string {
  const key = `seed/floor-${name}-${Math.round(area * 10)}.svg`
  const turned = (spaces: Space[]) => (Math.round(area) % 2 ? spaces.toReversed() : spaces)
  paperDrawings.set(key, draw(turned(north), turned(south), area))
  return key
}

/** Draws the plan for a layout such as "3室2厅1卫" or "3-2-1", and returns its key. */
export function homePlan(layout: string, area: number): string {
  const [rooms = 1, halls = 1, baths = 1] = layout.match(/\d+/g)?.map(Number) ?? []
  const others = [bedroom('次卧', 14), bedroom('书房', 11), bedroom('客卧', 12), bedroom('儿童房', 12)].slice(
    0,
    rooms - 1,
  )
  const living = hall(halls > 1 ? '客餐厅' : '客厅', halls > 1 ? 32 : 24, box(0, 0, 130, 42) + box(34, 56, 62, 32))
  const sunny = rooms > 2 ? others.splice(0, 1) : []
  const north = [bath, ...others, kitchen, ...(baths > 1 ? [bath] : [])]
  return keep(`${rooms}-${halls}-${baths}`, [north, [bedroom('主卧', 19), ...(halls ? [living] : []), ...sunny]], area)
}

export function premisesPlan(shop: boolean, area: number): string {
  const closed = (name: string, size: number): Space => ({ name, size, colour: SLEEPING, fitting: box(0, 0, 84, 40) })
  return shop
    ? keep('shop', [[closed('仓储', 12), { ...kitchen, name: '操作间' }, bath], [hall('营业区', 60, desks)]], area)
    : keep(
        'office',
        [
          [closed('会议室', 16), closed('经理室', 12), { ...kitchen, name: '茶水间' }],
          [hall('办公区', 50, desks), closed('前台', 14)],
        ],
        area,
      )
}
