import type { MapAddress, MapPlace, MapResponse } from '@/api/map'
import { isRealPlaceName } from '@/utils/area-name'
import { defineServices, type Call } from '../service'
import {
  matchesKeyword,
  placeAt,
  placeOfDistrict,
  placesAround,
  placeNameOf,
  regions,
  placesInShanghai,
  streetAddressAt,
  type MapPoint,
  type Place,
  type Region,
} from '../world'

/** Makes a response of the map service, which belongs to another company and has a format of its own. */
const mapResponse = (response: MapResponse | { status: number; data: MapPlace[]; count: number }) =>
  Response.json(response)

/** Codes of 东莞, 中山, 儋州 and 嘉峪关. These cities have towns, but no districts. */
const citiesWithoutDistricts = [441900, 442000, 460400, 620200]

/**
 * Returns the name of the city as maps show it. If a district belongs to no real city, this is the province, such as
 * 上海市, or the district itself.
 */
const mapCityNameOf = ({ province, city, district }: Place) =>
  isRealPlaceName(city.name) ? city.name : province.name.endsWith('市') ? province.name : district.name

const mapAreaNamesOf = ({ province, city, district }: Place) => ({
  nation: '中国',
  province: province.name,
  city: mapCityNameOf({ province, city, district }),
  district: citiesWithoutDistricts.includes(city.code) ? '' : district.name,
})

const mapPlaceRow = ({ id, title, address, latitude, longitude, place }: MapPoint): MapPlace => ({
  id,
  title,
  address,
  location: { lat: latitude, lng: longitude },
  ad_info: { ...mapAreaNamesOf(place), adcode: String(place.district.code) } as MapPlace['ad_info'],
})

/** Returns the places around a point. `options` are written as "page_size=20;page_index=1;policy=1". */
function pagedPlacesAround(latitude: number, longitude: number, options = ''): Pick<MapAddress, 'pois' | 'poi_count'> {
  const { page_size: size, page_index: page } = Object.fromEntries(options.split(';').map((part) => part.split('=')))
  const places = placesAround(latitude, longitude)
  const start = (Number(page || 1) - 1) * Number(size || 10)
  return { pois: places.slice(start, start + Number(size || 10)).map(mapPlaceRow), poi_count: places.length }
}

function addressOfPoint({ query }: Call): MapResponse {
  const [latitude, longitude] = String(query.location).split(',').map(Number)
  if (!latitude || !longitude) return { status: 310, message: '请求参数信息有误' }
  const place = placeAt(latitude, longitude)
  const names = mapAreaNamesOf(place)
  return {
    status: 0,
    message: 'query ok',
    result: {
      location: { lat: latitude, lng: longitude },
      address: placeNameOf(place) + streetAddressAt(latitude, longitude),
      address_component: names,
      ad_info: { ...names, adcode: String(place.district.code) } as MapAddress['ad_info'],
      ...pagedPlacesAround(latitude, longitude, query.poi_options),
    },
  }
}

/**
 * Returns the region that an address names. If several fit, regions in the city `preferredCity` are preferred, then
 * exact names, then the smallest region.
 */
function regionNamedIn(address: string, preferredCity: string): Region | undefined {
  const withoutAreaSuffix = (name: string) => (name.length > 2 ? name.replace(/[市区县省]$/, '') : name)
  return regions
    .filter(({ level, name, points }) => level > 1 && points.length && address.includes(withoutAreaSuffix(name)))
    .toSorted((a, b) => {
      const isInPreferredCity = (region: Region) =>
        Number(region.name === preferredCity || placeOfRegion(region).city.name === preferredCity)
      const hasExactName = ({ name }: Region) => Number(name === address)
      return isInPreferredCity(b) - isInPreferredCity(a) || hasExactName(b) - hasExactName(a) || b.level - a.level
    })[0]
}

const placeOfRegion = (region: Region): Place =>
  region.level === 3 ? placeOfDistrict(region) : placeOfDistrict(regions.find(({ parent }) => parent === region.code)!)

function pointOfAddress({ query }: Call): MapResponse {
  const region = regionNamedIn(String(query.address), String(query.region ?? ''))
  if (!region) return { status: 347, message: '查询无结果' }
  const [latitude, longitude] = region.points[0]
  const place = placeOfRegion(region)
  return {
    status: 0,
    message: 'query ok',
    result: {
      location: { lat: latitude, lng: longitude },
      title: region.name,
      address: placeNameOf(place),
      address_component: mapAreaNamesOf(place),
    },
  }
}

/**
 * Returns the places whose name, address or kind matches the keyword. Searches within `radius` km first, then within 5
 * km, and in Shanghai at last in the whole centre.
 */
function searchPlaces(keyword: string, latitude: number, longitude: number, radius: number) {
  for (const reach of [radius, 5]) {
    const found = placesAround(latitude, longitude, reach).filter((place) => matchesKeyword(place, keyword))
    const hasKeywordInTitle = ({ title }: MapPoint) => Number(title.includes(keyword))
    if (found.length) return found.toSorted((a, b) => hasKeywordInTitle(b) - hasKeywordInTitle(a))
  }
  const town = placeAt(latitude, longitude).city
  return placesInShanghai.filter((place) => place.place.city === town && matchesKeyword(place, keyword))
}

export default defineServices({
  'GET /map-service/ws/geocoder/v1': (call) =>
    mapResponse(call.query.address ? pointOfAddress(call) : addressOfPoint(call)),

  'GET /map-service/ws/place/v1/search': ({ query }) => {
    // `boundary` is written as "nearby(39.98,116.31,1000)": latitude, longitude and radius in metres.
    const [latitude, longitude, metres = 1000] = (String(query.boundary).match(/[\d.]+/g) ?? []).map(Number)
    if (!latitude || !longitude) return mapResponse({ status: 310, message: '请求参数信息有误' })
    const found = searchPlaces(String(query.keyword ?? ''), latitude, longitude, Math.min(metres, 5000) / 1000)
    const size = Number(query.page_size ?? 10)
    const start = (Number(query.page_index ?? 1) - 1) * size
    return mapResponse({ status: 0, count: found.length, data: found.slice(start, start + size).map(mapPlaceRow) })
  },
})
