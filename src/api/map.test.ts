/*
 * Checks which origin the map's requests and tiles use when a base URL is set.
 */
import { expect, test, vi } from 'vitest'

test('in the phone app, place names and map tiles are requested from the back end', async () => {
  vi.stubEnv('VITE_API_BASE_URL', 'https://shop.example')
  const requestSpy = vi.fn(async (_address: string) => new Response('{"status":0}'))
  vi.stubGlobal('fetch', requestSpy)
  // The module builds its urls while it loads, so the base URL has to be stubbed before this
  // import.
  const { getAddressName, mapTilesUrl } = await import('./map')
  await getAddressName({ latitude: 31, longitude: 121 })
  expect([requestSpy.mock.lastCall![0], mapTilesUrl].map((address) => new URL(address).origin)).toEqual([
    'https://shop.example',
    'https://shop.example',
  ])
})
