/** Licences, certificates and identity cards for sample records. */
import { randomBytes } from 'node:crypto'

/**
 * Drawings by key, filled by `keep`. They live in memory and their keys are random, so a key from
 * one run is of no use in the next.
 */
export const paperDrawings = new Map<string, string>()

/**
 * Labels and their values, drawn in the order they are written. An undefined value would appear as
 * the word "undefined".
 */
type Facts = Record<string, string | undefined>

const lines = (facts: Facts, left: number, top: number) =>
  Object.entries(facts)
    .map(([label, value], at) => {
      // Rows are 52 apart: from a top of 244 they stand at 244, 296 and 348. Values begin 130 to
      // the right, which leaves room for five full-width characters at size 24.
      const y = top + at * 52
      return `<text x="${left}" y="${y}" fill="#686c73">${label}</text><text x="${left + 130}" y="${y}">${value}</text>`
    })
    .join('')

/** Stores a drawing under a random address, which is its only protection. */
function keep(name: string, height: number, content: string): string {
  // Eighteen random bytes give 36 hex digits, so drawing the same name again makes a new entry and
  // leaves the old one.
  const key = `seed/paper-${name}-${randomBytes(18).toString('hex')}.svg`
  paperDrawings.set(
    key,
    `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="${height}" viewBox="0 0 800 ${height}" font-family="serif" font-size="24" fill="#2b2b2b">${content}</svg>`,
  )
  // Callers store the key in a record; the drawing itself stays in the map.
  return key
}

/** A framed sheet with a seal. */
export const samplePaper = (name: string, title: string, facts: Facts): string =>
  keep(
    name,
    600,
    `<rect width="800" height="600" fill="#fbf6e8"/>
<g fill="none" stroke="#c9a961"><rect x="22" y="22" width="756" height="556" stroke-width="8"/><rect x="38" y="38" width="724" height="524" stroke-width="1.5"/></g>
<text x="400" y="136" font-size="52" font-weight="700" letter-spacing="8" text-anchor="middle" fill="#8a6a24">${title}</text>
<path d="M250 168h300" stroke="#c9a961" stroke-width="2"/>${lines(facts, 100, 244)}
<g transform="rotate(-12 640 468)" opacity=".75"><circle cx="640" cy="468" r="66" fill="none" stroke="#c8372d" stroke-width="5"/><text x="640" y="482" font-size="40" font-weight="700" text-anchor="middle" fill="#c8372d">样本</text></g>`,
  )

/**
 * The background of both sides. It must come first in the content, as later SVG elements cover
 * earlier ones, and its height has to match the 504 passed to `keep`.
 */
const card =
  '<rect width="800" height="504" rx="28" fill="#e6eff5"/><path d="M0 340q200-110 400 0t400 0v136q0 28-28 28H28q-28 0-28-28z" fill="#f3e8ee"/>'

/** Draws both sides, and returns their keys, joined by a comma. */
export const identityCard = (name: string, facts: Facts): string =>
  [
    keep(
      `${name}-front`,
      504,
      `${card}${lines(facts, 64, 120)}<rect x="560" y="72" width="180" height="224" rx="8" fill="#cfdce6"/><g fill="#8fa5b5"><circle cx="650" cy="160" r="44"/><path d="M576 296a74 74 0 0 1 148 0z"/></g>`,
    ),
    keep(
      `${name}-back`,
      504,
      `${card}<text x="400" y="170" font-size="56" font-weight="700" letter-spacing="10" text-anchor="middle">身份证件样本</text>${lines({ 签发机关: '示例机关', 有效期限: '长期' }, 230, 360)}`,
    ),
  ].join(',')
