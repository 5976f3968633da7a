/*
 * Checks the map service through its requests: the search for places, the geocoder, and a tile's
 * text.
 */
import { expect, it } from 'vitest'
import type { MapPlace } from '@/api/map'
import { app } from '../app'
import { newShopper, origin } from '../testing'

const { get } = newShopper()
const geocoder = '/map-service/ws/geocoder/v1'
const searchPlaces = async (keyword: string) => {
  const response = await get('/map-service/ws/place/v1/search', { keyword, boundary: 'nearby(31.2347,121.5076,1000)' })
  return response.data as MapPlace[]
}

// The first place lies near the searched point. The second is far from it and needs the search to
// reach across the town.
it.each([
  ['金茂大厦', '浦东新区', 'near'],
  ['静安寺', '静安区', 'across the town'],
])('the map’s search finds %s in %s, %s', async (name, district) => {
  const found = await searchPlaces(name)
  expect(found.find(({ title }) => title === name)?.ad_info?.district).toBe(district)
})

it('the map places an address in the district that it names', async () => {
  // The address holds more than a district's name, so the district must be recognised inside the
  // longer text.
  const query = { address: '上海市上海市浦东新区世纪大道100号12楼', region: '上海市' }
  const { result } = (await get(geocoder, query)) as any
  expect(result.address_component.district).toBe('浦东新区')
})

it('the map shows the names of places that its search lists', async () => {
  // The map tile that shows 外滩.
  const tile = await (await app.request(`${origin}/sandbox-img/map/16_54884_26776`)).text()
  expect(tile).toContain('外滩')
})
