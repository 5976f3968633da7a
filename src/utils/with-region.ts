type Code = string | number

/** A place's levels, from the province down. */
interface Regions {
  provinceCode?: Code
  provinceName?: string
  cityCode?: Code
  cityName?: string
  regionCode?: Code
  regionName?: string
}

/**
 * Some cities have no districts, some provinces no cities, and our regions lack some of the map's: then the next larger one
 * stands for what is missing.
 */
export function withRegion<Place extends Regions>(place: Place): Place {
  if (place.regionCode) return place
  const cityCode = place.cityCode || place.provinceCode
  const cityName = place.cityName || place.provinceName
  return { ...place, cityCode, cityName, regionCode: cityCode, regionName: place.regionName || cityName }
}
