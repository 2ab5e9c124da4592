// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { createApp, nextTick } from 'vue'
import SinglePicture from './SinglePicture.vue'

/** Shows a picture of this size so far down; answers with its place before and after it has come. */
async function show(image: string, [naturalWidth, naturalHeight]: [number, number], top: number) {
  const place = document.createElement('div')
  createApp(SinglePicture, { image }).mount(place)
  const look = () => {
    const { width, height, aspectRatio } = (place.firstElementChild as HTMLElement).style
    return `${width} ${height || Number.parseFloat(aspectRatio).toFixed(2)}${place.textContent}`
  }
  const before = look()
  const picture = place.querySelector('img')!
  Object.defineProperties(picture, { naturalWidth: { value: naturalWidth }, naturalHeight: { value: naturalHeight } })
  picture.getBoundingClientRect = () => new DOMRect(0, top, 1, 1)
  picture.dispatchEvent(new Event('load'))
  await nextTick()
  return [before, look()]
}

it('gives a picture its own shape only where nothing in view moves', async () => {
  const usual = '214px 1.33'
  const below = innerHeight + 100
  expect(await show('wide', [1000, 500], below)).toEqual([usual, '250px 2.00'])
  expect(await show('long', [600, 900], below)).toEqual([usual, '150px 200px长图'])
  expect(await show('seen', [1000, 1000], 100)).toEqual([usual, usual])
  expect(await show('seen', [1000, 1000], 100)).toEqual(['188px 1.00', '188px 1.00'])
})
