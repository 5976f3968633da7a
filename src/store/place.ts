import type { PositionInfo } from '@/api/types'
import { areaName } from '@/utils/area-name'

const placeFields = [
  ...(['id', 'title', 'address', 'detailAddress', 'provinceCode', 'provinceName', 'cityCode', 'cityName'] as const),
  ...(['regionCode', 'regionName', 'latitude', 'longitude'] as const),
]

/** A saved address also tells whose it is, which is no part of the place. */
export const placeOf = (record: PositionInfo): PositionInfo =>
  Object.fromEntries(placeFields.filter((field) => field in record).map((field) => [field, record[field]]))

/** The place without the member who has an address there: of that, only the district is left. */
export function withoutMember(record: PositionInfo): PositionInfo {
  const place = placeOf(record)
  if (!place.id) return place
  const address = areaName([place.provinceName, place.cityName])
  return { ...place, id: undefined, title: undefined, address, detailAddress: place.regionName }
}
