import { expect, it } from 'vitest'
import { storedFiles } from './files'
import { videoOpening } from './videoOpenings'

it.each([
  ['a phone’s film, which ends with its table of contents', 'mdat', 'moov', 100],
  ['a film of another make, whose length nobody knows', 'webm', 'cues', 0],
])('shows only the free beginning of %s, and not how the rest is addressed', (_, pictures, last, seconds) => {
  const box = (kind: string, content: string) => `\0\0${String.fromCharCode(0, content.length + 8)}${kind}${content}`
  const film = box(pictures, 'x'.repeat(92)) + box(last, 'y'.repeat(12))
  const own = `1002/news/${pictures}.mov`
  storedFiles.set(own, { body: new Uint8Array(Buffer.from(film)), type: 'video/quicktime' })
  const [key = ''] = videoOpening(own, seconds)
  const shown = Buffer.from(storedFiles.get(key)!.body).toString()
  expect(key).not.toMatch(/1002\/|news/)
  expect(shown).toHaveLength(film.length)
  expect(shown).toMatch(/^....(mdat|webm)x{10,60}\0{30,}/s)
  expect(shown.endsWith(box('moov', 'y'.repeat(12)))).toBe(pictures === 'mdat')
  expect(videoOpening(own, seconds)).toEqual([key])
})
