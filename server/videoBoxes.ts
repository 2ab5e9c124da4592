/** Reads the boxes of which video files consist. */

/** The kinds of boxes as numbers. Comparing these is fast, even if a file consists of millions of tiny boxes. */
export const boxKinds = (...kinds: string[]) => kinds.map((kind) => Buffer.from(kind).readUInt32BE())

/** A box's content lies between `from` and `to`. In a broken file `to` can lie behind the end. */
export function eachBox(film: Buffer, see: (kind: number, at: number, from: number, to: number) => void): void {
  for (let at = 0; at + 8 <= film.length;) {
    const size = film.readUInt32BE(at)
    const isLong = size === 1 && at + 16 <= film.length
    const whole = isLong ? Number(film.readBigUInt64BE(at + 8)) : size || film.length - at
    const head = isLong ? 16 : 8
    // The size is invalid, so this is no video.
    if (whole < head) return
    see(film.readUInt32BE(at + 4), at, at + head, at + whole)
    at += whole
  }
}
