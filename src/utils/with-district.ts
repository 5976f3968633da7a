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
 * Adds a district to a place that has none. Some cities have no districts, some provinces have no cities, and our list
 * of regions lacks some regions that the map has. The next larger region then takes the place of the missing one.
 */
export function withDistrict<Place extends Regions>(place: Place): Place {
  if (place.regionCode) return place
  const cityCode = place.cityCode || place.provinceCode
  const cityName = place.cityName || place.provinceName
  return { ...place, cityCode, cityName, regionCode: cityCode, regionName: place.regionName || cityName }
}
