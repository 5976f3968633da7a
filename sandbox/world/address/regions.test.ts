/*
 * Checks the region data as a whole: that coordinates lead to the right district, that parents lie
 * one level up, and that names get their proper letter.
 */
import { expect, it } from 'vitest'
import { placeAt, placeNameOf, regionByCode, regions, wholeCountryCode } from './regions'

it.each([
  [31.2347, 121.5076, '上海市浦东新区'],
  [39.9087, 116.4605, '北京市朝阳区'],
  [22.5353, 114.0549, '广东省深圳市福田区'],
  [30.2448, 120.1486, '浙江省杭州市西湖区'],
  [30.6571, 104.0805, '四川省成都市锦江区'],
  [29.5582, 106.5775, '重庆市渝中区'],
  [34.2583, 108.9286, '陕西省西安市碑林区'],
])('the coordinates %f, %f lie in %s', (latitude, longitude, text) => {
  expect(placeNameOf(placeAt(latitude, longitude))).toBe(text)
})

it('the coordinates of each city lie within that city', () => {
  // Cities without a point are skipped. The others carry a point of one of their own districts, so
  // landing in another city means that two districts share that point.
  const misplacedCities = regions.filter(
    ({ level, points: [point], code }) => level === 2 && point && placeAt(...point).city.code !== code,
  )
  expect(misplacedCities.map(({ name }) => name)).toEqual([])
})

it('every region has an initial and a parent of the next higher level', () => {
  const misplacedRegions = regions.filter(
    ({ level, parent, abbreviation }) =>
      !/^[A-Z]$/.test(abbreviation) ||
      (level === 1 ? parent !== wholeCountryCode : regionByCode(parent)?.level !== level - 1),
  )
  expect(misplacedRegions).toEqual([])
  // Of two regions with the same code, `regionByCode` would find only the later one.
  expect(new Set(regions.map(({ code }) => code)).size).toBe(regions.length)
})

// 重, 长, 厦 and 六 have fixed readings; 容, 洛 and 绵 are sorted by the collator.
it.each([
  ['重庆市', 'C'],
  ['长沙市', 'C'],
  ['厦门市', 'X'],
  ['六安市', 'L'],
  ['容城县', 'R'],
  ['洛阳市', 'L'],
  ['绵阳市', 'M'],
])('%s is listed under the letter %s', (name, initial) => {
  expect(regions.find((region) => region.name === name)?.abbreviation).toBe(initial)
})
