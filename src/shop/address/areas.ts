import type { Area, Id, PositionInfo } from '@/api/types'
import { withRegion } from '@/utils/with-region'

/** From the province down to the district, if the city has any; none when the place is known only in part. */
export function areasOf(place: Partial<PositionInfo>): Area[] {
  const { provinceCode, provinceName, cityCode, cityName, regionCode, regionName } = place
  const area = (code: Id = '', name = '') => ({ code: String(code), name })
  if (!regionCode) return []
  const areas = [area(provinceCode, provinceName), area(cityCode, cityName), area(regionCode, regionName)]
  return areas.filter(({ code }, at) => code !== areas[at - 1]?.code)
}

/** The other way round: the services keep all three levels. */
export const regionsOf = ([province, city, region]: Area[]) =>
  withRegion({
    provinceCode: province?.code,
    provinceName: province?.name,
    cityCode: city?.code,
    cityName: city?.name,
    regionCode: region?.code,
    regionName: region?.name,
  })
