import { expect, it } from 'vitest'
import { files, storedFiles } from './files'

it('lets browsers keep an upload only if they ask each time whether it still exists', async () => {
  const key = '1001/news/own.jpg'
  storedFiles.set(key, { body: new Uint8Array(9), type: 'image/jpeg' })
  const { headers } = await files.request(`/oss/${key}`)
  expect(headers.get('cache-control')).toContain('no-cache')
  const again = async () =>
    (await files.request(`/oss/${key}`, { headers: { 'if-none-match': headers.get('etag')! } })).status
  expect(await again()).toBe(304)
  storedFiles.set(key, { body: new Uint8Array(8), type: 'image/jpeg' })
  expect(await again()).toBe(200)
  storedFiles.delete(key)
  expect(await again()).toBe(404)
})
