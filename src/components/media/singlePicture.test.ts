// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { createApp, nextTick } from 'vue'
import SinglePicture from './SinglePicture.vue'

/** Loads a picture of this size. Returns how its frame looks before and after loading. */
async function show(image: string, [naturalWidth, naturalHeight]: [number, number], ratio?: number) {
  const place = document.createElement('div')
  createApp(SinglePicture, { image, ratio }).mount(place)
  const look = () => {
    const { width, height, aspectRatio } = (place.firstElementChild as HTMLElement).style
    return `${width} ${height || Number.parseFloat(aspectRatio).toFixed(2)}${place.textContent}`
  }
  const before = look()
  const picture = place.querySelector('img')!
  Object.defineProperties(picture, { naturalWidth: { value: naturalWidth }, naturalHeight: { value: naturalHeight } })
  picture.dispatchEvent(new Event('load'))
  await nextTick()
  return [before, look()]
}

it('gives a picture its own shape, at once if the shape is known and otherwise after loading', async () => {
  const usual = '214px 1.33'
  expect(await show('wide', [1000, 500])).toEqual([usual, '250px 2.00'])
  expect(await show('wide', [1000, 500])).toEqual(['250px 2.00', '250px 2.00'])
  expect(await show('long', [600, 900])).toEqual([usual, '150px 200px长图'])
  expect(await show('told', [1000, 1000], 1)).toEqual(['188px 1.00', '188px 1.00'])
})
