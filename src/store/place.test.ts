/*
 * Group names give way to the province if it ends in "市", otherwise to the district.
 */
import { expect, test } from 'vitest'
import { toPlace } from './place'

test.each([
  [['上海市', '上海市', '浦东新区'], '上海市'],
  [['北京市', '市辖区', '东城区'], '北京市'],
  [['湖北省', '省直辖县级行政区划', '仙桃市'], '仙桃市'],
])('the city of %j is shown as %s', ([provinceName, cityName, regionName], city) => {
  expect(toPlace({ provinceName, cityName, regionName }).cityName).toBe(city)
})
