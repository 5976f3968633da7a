/*
 * Checks that the names of a province, city and district lead to the shop's region codes, level by
 * level, as far as they match. `get` answers from a small table of regions instead of the service.
 */
import { expect, test, vi } from 'vitest'
import { mapPlaceToRegion } from './region'

const get = vi.hoisted(() => vi.fn<(url: string, data: { parentCode: number }) => Promise<unknown>>())
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get } }))

/**
 * Children of each region by the parent's code; 100000 holds the provinces. 441900 has no entry,
 * so its list of children comes back empty.
 */
const regions: Record<string, [code: number, name: string][]> = {
  100000: [
    [150000, '内蒙古'],
    [310000, '上海市'],
    [420000, '湖北省'],
    [440000, '广东省'],
    [500000, '重庆市'],
  ],
  150000: [[150100, '呼和浩特市']],
  150100: [[150102, '新城区']],
  310000: [[310100, '市辖区']],
  310100: [
    [310101, '黄浦区'],
    [310115, '浦东新区'],
  ],
  420000: [
    [420100, '武汉市'],
    [422800, '恩施州'],
    [429000, '省直辖县级行政区划'],
  ],
  420100: [
    [420102, '江岸区'],
    [420103, '江汉区'],
  ],
  422800: [[422801, '恩施市']],
  429000: [[429004, '仙桃市']],
  440000: [
    [441900, '东莞市'],
    [442000, '中山市'],
  ],
  442000: [
    [442001, '石岐街道'],
    [442002, '小榄镇'],
  ],
  500000: [
    [500100, '市辖区'],
    [500200, '县'],
  ],
  500100: [[500103, '渝中区']],
  500200: [[500229, '城口县']],
}

// Names needn't match exactly: "内蒙古自治区" finds "内蒙古". An unknown district leaves two codes. Without
// a district, 441900 is repeated because it has no children, while 442000 has some and stands
// alone.
test.each([
  ['上海市 上海市 浦东新区', [310000, 310100, 310115]],
  ['内蒙古自治区 呼和浩特市 新城区', [150000, 150100, 150102]],
  ['上海市 上海市 南汇区', [310000, 310100]],
  ['湖北省 恩施土家族苗族自治州 恩施市', [420000, 422800, 422801]],
  ['湖北省 仙桃市 ', [420000, 429000, 429004]],
  ['湖北省 武汉市 光谷新区', [420000, 420100]],
  ['重庆市 重庆市 渝中区', [500000, 500100, 500103]],
  ['重庆市 重庆市 城口县', [500000, 500200, 500229]],
  ['广东省 东莞市 ', [440000, 441900, 441900]],
  ['广东省 中山市 ', [440000, 442000]],
  ['Île-de-France Paris Paris', []],
])('mapPlaceToRegion finds the shop’s region codes for %s', async (names, codes) => {
  // The next request fails once, yet the expected codes must still come out.
  get.mockRejectedValueOnce({ errMsg: 'request:fail' })
  get.mockImplementation(async (_url, { parentCode }) => ({
    data: (regions[parentCode] ?? []).map(([code, name]) => ({ code, name })),
  }))
  const [province, city, district] = names.split(' ')
  const found = await mapPlaceToRegion({ province, city, district })
  expect(found.map(({ code }) => code)).toEqual(codes)
})
