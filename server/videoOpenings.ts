/** Free previews of paid videos. The key of a preview doesn't reveal that of the whole video. */
import { randomBytes } from 'node:crypto'
import { SHORTEST_PAID } from '../src/model/publish'
import { FREE_OPENING } from '../src/model/video'
import { sampleFile } from './data/pictures'
import { storedFiles } from './files'
import { boxKinds, eachBox } from './videoBoxes'

const [PICTURES] = boxKinds('mdat')

/** The smallest size of a preview, in bytes. It leaves room for the first frame, which is much larger than later ones.
 *  Only small videos have a smaller preview: half of the video. */
const ROOM = 2 * 1024 * 1024

/** Blanks the frames after the preview. The file keeps its length, since a video refers to its frames by their
 *  position. */
function beginning(film: Uint8Array, duration: number): Uint8Array<ArrayBuffer> {
  const shown = new Uint8Array(film)
  const free = (film.length * 3 * FREE_OPENING) / (duration || SHORTEST_PAID)
  const end = Math.ceil(Math.min(film.length / 2, Math.max(free, ROOM)))
  let hasBoxes = false
  eachBox(Buffer.from(shown.buffer), (kind, _, from, to) => {
    if (kind !== PICTURES) return
    hasBoxes = true
    shown.fill(0, Math.max(from, end), Math.max(to, end))
  })
  return hasBoxes ? shown : shown.fill(0, end)
}

/** The key of each preview, by the key of the whole video. */
export const openings = new Map<string, string>()

export function videoOpening(key: string, duration: number): string[] {
  const film = storedFiles.get(key) ?? sampleFile(key)
  if (!film) return []
  const earlier = openings.get(key)
  if (earlier) return [earlier]
  const opening = `opening/${randomBytes(18).toString('hex')}${/\.\w+$/.exec(key)?.[0] ?? ''}`
  storedFiles.set(opening, { ...film, body: beginning(film.body, duration) })
  const still = storedFiles.get(`${key}/still`) ?? sampleFile(key.replace(/\.mp4$/, '.jpg'))
  if (still) storedFiles.set(`${opening}/still`, still)
  openings.set(key, opening)
  return [opening]
}
