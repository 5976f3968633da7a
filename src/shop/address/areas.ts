import type { Area, Id, PositionInfo } from '@/api/types'
import { withDistrict } from '@/utils/with-district'

/**
 * Returns the province, city and district of a place. A level that repeats the one above it is left out, such as the
 * district of a city without districts.
 */
export function areasOf(place: Partial<PositionInfo>): Area[] {
  const { provinceCode, provinceName, cityCode, cityName, regionCode, regionName } = place
  const toArea = (code: Id = '', name = '') => ({ code: String(code), name })
  if (!regionCode) return []
  const areas = [toArea(provinceCode, provinceName), toArea(cityCode, cityName), toArea(regionCode, regionName)]
  return areas.filter(({ code }, index) => code !== areas[index - 1]?.code)
}

/**
 * Returns an address's fields for province, city and district, such as `provinceCode`, from the result of `areasOf`.
 * The services expect all three levels, so `withDistrict` fills in a missing one.
 */
export const regionFieldsOf = ([province, city, region]: Area[]) =>
  withDistrict({
    provinceCode: province?.code,
    provinceName: province?.name,
    cityCode: city?.code,
    cityName: city?.name,
    regionCode: region?.code,
    regionName: region?.name,
  })
