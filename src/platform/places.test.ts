import { expect, it } from 'vitest'
import { toGcj02 } from './places'

it('converts positions on the mainland for its maps, and leaves others unchanged', () => {
  const { latitude, longitude } = toGcj02({ latitude: 39.90734, longitude: 116.39123 })
  expect([latitude.toFixed(4), longitude.toFixed(4)]).toEqual(['39.9087', '116.3975'])
  expect(toGcj02({ latitude: 48.85, longitude: 2.35 })).toEqual({ latitude: 48.85, longitude: 2.35 })
})
