import type { PositionInfo } from '@/api/types'
import { areaName, isRealName } from '@/utils/area-name'

const placeFields = [
  ...(['id', 'title', 'address', 'detailAddress', 'provinceCode', 'provinceName', 'cityCode', 'cityName'] as const),
  ...(['regionCode', 'regionName', 'latitude', 'longitude'] as const),
]

/** A saved address also tells whose it is, which is no part of the place, and may name no city, but a group of districts. */
export function placeOf(record: PositionInfo): PositionInfo {
  const place: PositionInfo = Object.fromEntries(
    placeFields.filter((field) => field in record).map((field) => [field, record[field]]),
  )
  const { provinceName, cityName, regionName } = place
  if (cityName && !isRealName(cityName)) place.cityName = provinceName?.endsWith('市') ? provinceName : regionName
  return place
}

/** The place without the member who has an address there: of that, only the district is left. */
export function withoutMember(record: PositionInfo): PositionInfo {
  const place = placeOf(record)
  if (!place.id) return place
  const address = areaName([place.provinceName, place.cityName])
  return { ...place, id: undefined, title: undefined, address, detailAddress: place.regionName }
}
