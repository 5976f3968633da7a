import { send } from '@/kit/http'
import { locate, type Position } from '@/kit/locate'
import { areaName, isRealPlaceName } from '@/utils/area-name'
import { minCache } from '@/utils/min-cache'
import { loadOnceForEach } from '@/utils/load-once'
import { pause } from '@/utils/pause'
import { normalizeResponse } from '@/utils/request/normalize-response'
import { apiBaseUrl } from '@/utils/settings'
import type { CodeOf, Id, PositionInfo } from './types'

const service: string = import.meta.env.VITE_MAP_URL || `${apiBaseUrl}map-service`
const key: string = import.meta.env.VITE_MAP_KEY || ''
/** Url template for the map's tiles. `z` is the zoom level, `x` the column and `y` the row. */
export const mapTilesUrl: string = import.meta.env.VITE_MAP_TILES_URL || `${apiBaseUrl}sandbox-img/map/{z}_{x}_{y}`

export const mapStatuses = { done: 0, foundNothing: 347 } as const

interface Point {
  lat: number
  lng: number
}

export interface PlaceNames {
  province?: string
  city?: string
  district?: string
}

export interface MapPlace {
  id: Id
  title?: string
  address?: string
  location: Point
  ad_info?: PlaceNames
}

export interface MapAddress {
  location: Point
  address?: string
  address_component: PlaceNames
  ad_info?: PlaceNames
  /** Places around the point. */
  pois?: MapPlace[]
  poi_count?: number
  [field: string]: unknown
}

export interface MapResponse {
  status: CodeOf<typeof mapStatuses>
  message?: string
  result?: MapAddress
}

export interface MapQuery extends PositionInfo {
  /** Page of the list of places around the point. */
  pageIndex?: number
  /** Number of places around the point on each page. */
  pageSize?: number
}

/**
 * Sends a request to the map service, which another company may run. So the request contains a key for this service,
 * and never the member's login.
 */
async function requestFromMap<T extends { status: number }>(
  path: string,
  query: Record<string, string | number>,
): Promise<T> {
  const text = new URLSearchParams({ key, ...query, output: 'json' } as Record<string, string>)
  try {
    const data = (await send({ url: `${service}${path}?${text}` })).data as T
    normalizeResponse(data)
    // The map service also uses the status to refuse requests, such as after too many of them.
    if (data.status !== mapStatuses.done && data.status !== mapStatuses.foundNothing) throw data
    return data
  } catch (error) {
    throw new Error('地图服务暂时无法使用，请稍后再试', { cause: error })
  }
}

/** Returns the phone's position as [undefined, position], or a failure as [error, undefined]. */
export async function getLocation(): Promise<[undefined, Position] | [{ errCode?: number }, undefined]> {
  try {
    return [undefined, await locate()]
  } catch (error) {
    return [error as { errCode?: number }, undefined]
  }
}

const nearbyPlacesQuery = (pageSize = 20, pageIndex = 1) => ({
  poi_options: `page_size=${pageSize};page_index=${pageIndex};policy=1`,
  coord_type: 5,
  get_poi: 1,
})

/**
 * Returns the address of a point, and the places around the point. Without a point, uses the `position` in the cache.
 */
export function getAddressName(point?: MapQuery, mode?: 1): Promise<MapResponse>
/** Returns the coordinates of a city, or of a whole address that is passed as `city`. */
export function getAddressName(place: { city: string; region?: string }, mode: 2): Promise<MapResponse>
export function getAddressName(placeQuery: MapQuery & { city?: string; region?: string } = {}, mode = 1) {
  if (mode === 2) {
    const { city = '', region } = placeQuery
    return requestFromMap('/ws/geocoder/v1', { address: city, region: region || city, ...nearbyPlacesQuery() })
  }
  const { latitude, longitude, pageSize, pageIndex } = placeQuery.latitude
    ? placeQuery
    : ({ ...minCache.get('position') } as MapQuery)
  return requestFromMap('/ws/geocoder/v1', {
    location: `${latitude},${longitude}`,
    ...nearbyPlacesQuery(pageSize, pageIndex),
  })
}

const locateAddress = loadOnceForEach(([city, region]: [address: string, city: string]) =>
  getAddressName({ city, region }, 2),
)

/**
 * Adds coordinates to a place that has none, such as a saved address. Returns `undefined` if the map service doesn't
 * even know the district.
 * The phone's position can't be used instead, since the phone may be elsewhere.
 */
export async function withCoordinates(address: PositionInfo): Promise<PositionInfo | undefined> {
  if (address.latitude) return address
  const { provinceName, cityName, regionName, detailAddress = '' } = address
  const area = areaName([provinceName, cityName, regionName])
  const city = (isRealPlaceName(cityName) ? cityName : provinceName) ?? ''
  // If the map service doesn't know the house, the middle of its district is close enough.
  const { result = (await locateAddress([area, city])).result } = await locateAddress([area + detailAddress, city])
  return result && { ...address, latitude: result.location.lat, longitude: result.location.lng }
}
/**
 * Adds coordinates to an address. After a failure or 2 seconds, returns the address without them, so that a slow map
 * service doesn't hold up the shopper.
 */
export const withCoordinatesInTime = (address: PositionInfo): Promise<PositionInfo> =>
  Promise.race([withCoordinates(address), pause(2000)]).then(
    (located) => located ?? address,
    () => address,
  )

/**
 * Returns up to 10 places that match the keyword, within 1000 m of the centre. If there are none, returns places
 * further away. `centre` is "latitude,longitude".
 */
export const getSearch = (keyword: string, centre = '39.980014,116.313972') =>
  requestFromMap<{ status: number; message?: string; data?: MapPlace[] }>('/ws/place/v1/search', {
    keyword,
    page_size: 10,
    page_index: 1,
    boundary: `nearby(${centre},1000)`,
    location: centre,
  })
