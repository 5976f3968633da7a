import type { PositionInfo } from '@/api/types'
import { areaName, isRealPlaceName } from '@/utils/area-name'

const placeFields = [
  ...(['id', 'title', 'address', 'detailAddress', 'provinceCode', 'provinceName', 'cityCode', 'cityName'] as const),
  ...(['regionCode', 'regionName', 'latitude', 'longitude'] as const),
]

/**
 * Returns the place of a record, without other data such as the receiver of a saved address. Some addresses have a
 * group of districts in place of the city, such as "市辖区". The real city's name then replaces it.
 */
export function toPlace(record: PositionInfo): PositionInfo {
  const place: PositionInfo = Object.fromEntries(
    placeFields.filter((field) => field in record).map((field) => [field, record[field]]),
  )
  const { provinceName, cityName, regionName } = place
  if (cityName && !isRealPlaceName(cityName)) place.cityName = provinceName?.endsWith('市') ? provinceName : regionName
  return place
}

/**
 * Returns the place without the member's data. Of a saved address, the district and the coordinates are kept, but
 * neither the street nor the title.
 */
export function withoutMemberData(record: PositionInfo): PositionInfo {
  const place = toPlace(record)
  if (!place.id) return place
  const address = areaName([place.provinceName, place.cityName])
  return { ...place, id: undefined, title: undefined, address, detailAddress: place.regionName }
}
