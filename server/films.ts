/** The boxes that make up a film. */

/** Numbers, since a file may consist of nothing but millions of tiny boxes. */
export const codes = (...kinds: string[]) => kinds.map((kind) => Buffer.from(kind).readUInt32BE())

/** What a box holds lies between `from` and `to`, which may be further than the film goes. */
export function eachBox(film: Buffer, see: (kind: number, at: number, from: number, to: number) => void): void {
  for (let at = 0; at + 8 <= film.length;) {
    const size = film.readUInt32BE(at)
    const isLong = size === 1 && at + 16 <= film.length
    const whole = isLong ? Number(film.readBigUInt64BE(at + 8)) : size || film.length - at
    const head = isLong ? 16 : 8
    // No film, whatever its name says.
    if (whole < head) return
    see(film.readUInt32BE(at + 4), at, at + head, at + whole)
    at += whole
  }
}
