import { expect, test, vi } from 'vitest'
import { mapPlaceToRegion } from './region'

const get = vi.hoisted(() => vi.fn<(url: string, data: { parentCode: number }) => Promise<unknown>>())
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get } }))

const regions: Record<string, [code: number, name: string][]> = {
  100000: [
    [150000, '内蒙古'],
    [310000, '上海市'],
    [440000, '广东省'],
  ],
  150000: [[150100, '呼和浩特市']],
  150100: [[150102, '新城区']],
  310000: [[310100, '市辖区']],
  310100: [
    [310101, '黄浦区'],
    [310115, '浦东新区'],
  ],
  440000: [
    [441900, '东莞市'],
    [442000, '中山市'],
  ],
  442000: [
    [442001, '石岐街道'],
    [442002, '小榄镇'],
  ],
}

test.each([
  ['上海市 上海市 浦东新区', [310000, 310100, 310115]],
  ['内蒙古自治区 呼和浩特市 新城区', [150000, 150100, 150102]],
  ['上海市 上海市 南汇区', [310000, 310100]],
  ['广东省 东莞市 ', [440000, 441900, 441900]],
  ['广东省 中山市 ', [440000, 442000]],
  ['Île-de-France Paris Paris', []],
])('%s gets the codes that the shop has for it', async (names, codes) => {
  get.mockRejectedValueOnce({ errMsg: 'request:fail' })
  get.mockImplementation(async (_url, { parentCode }) => ({
    data: (regions[parentCode] ?? []).map(([code, name]) => ({ code, name })),
  }))
  const [province, city, district] = names.split(' ')
  const found = await mapPlaceToRegion({ province, city, district })
  expect(found.map(({ code }) => code)).toEqual(codes)
})
