import { expect, test, vi } from 'vitest'
import { mapPlaceToRegion } from './region'

const get = vi.hoisted(() => vi.fn<(url: string, data: { parentCode: number }) => Promise<unknown>>())
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get } }))

const regions: Record<string, { code: number; name: string }[]> = {
  100000: [
    { code: 320000, name: '江苏省' },
    { code: 310000, name: '上海市' },
  ],
  310000: [{ code: 310100, name: '上海市' }],
  310100: [{ code: 310115, name: '浦东新区' }],
}
const pudong = { province: '上海市', city: '上海市', district: '浦东新区' }

test('a place on the map gets the codes that prices go by', async () => {
  get.mockRejectedValueOnce({ errMsg: 'request:fail' })
  get.mockImplementation(async (_url, { parentCode }) => ({ code: '0', data: regions[parentCode] }))

  await expect(mapPlaceToRegion(pudong)).rejects.toEqual({ errMsg: 'request:fail' })
  expect(await mapPlaceToRegion(pudong)).toEqual([
    { code: 310000, name: '上海市' },
    { code: 310100, name: '上海市' },
    { code: 310115, name: '浦东新区' },
  ])
  await expect(mapPlaceToRegion({ ...pudong, district: '朝阳区' })).rejects.toThrow('朝阳区')
})
