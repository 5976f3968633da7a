type Code = string | number

/** Province, city and district (`region`) of a place. */
interface Regions {
  provinceCode?: Code
  provinceName?: string
  cityCode?: Code
  cityName?: string
  regionCode?: Code
  regionName?: string
}

/**
 * Adds a district to a place that has none, since some cities have no districts, and some provinces no cities. The next
 * larger region then takes the place of the missing one.
 */
export function withDistrict<Place extends Regions>(place: Place): Place {
  if (place.regionCode) return place
  const cityCode = place.cityCode || place.provinceCode
  const cityName = place.cityName || place.provinceName
  return { ...place, cityCode, cityName, regionCode: cityCode, regionName: place.regionName || cityName }
}
