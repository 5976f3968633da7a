import { isRealPlaceName } from '@/utils/area-name'
import { loadOnceForEach } from '@/utils/load-once'
import { sendWithRetry } from '@/utils/sending'
import { getList } from './requests'
import type { Id } from './types'

export interface Region {
  /** Official code of the region, such as 310115. */
  code: Id
  name: string
  /** Initial letter of the name in pinyin, such as "S" for 上海市. Lists have a group for each value. */
  abbreviation?: string
  /** Level of the region: 1 for a province, 2 for a city, 3 for a district. */
  level: number
}

/**
 * Returns the regions directly below the region with this code. Provinces are below 100000. Regions where nothing is
 * sold must be included.
 * Districts have no regions below them, since nobody chooses a street.
 */
export const queryAreaList = (code: Id) =>
  getList<Region>('/social-web/frontapi/common/location/children/list', { parentCode: code })

const wholeCountry = 100000
const loadRegionsBelow = loadOnceForEach(async (code: Id) => (await sendWithRetry(() => queryAreaList(code))).data)

/** Whether `short` is a short form of `whole`, such as 内蒙古 for 内蒙古自治区, or 恩施州 for 恩施土家族苗族自治州. */
const isShortFor = (short: string, whole: string) =>
  whole.startsWith(short) || (short.length > 2 && short.at(-1) === whole.at(-1) && whole.startsWith(short.slice(0, -1)))
const findRegionByName = (regions: Region[], name?: string) =>
  regions.find((region) => region.name === name) ??
  regions.find((region) => name && (isShortFor(name, region.name) || isShortFor(region.name, name)))

const withRealPlaceName = ({ code, name }: Pick<Region, 'code' | 'name'>, onMap?: string) => ({
  code,
  name: isRealPlaceName(name) ? name : (onMap ?? name),
})

/**
 * Returns the regions of a place on the map, from the province down. Map services send only names, but prices and stock
 * need codes. The list ends at the first region that isn't found. Exception: if there is only one city or district to
 * choose from, it is taken whatever its name. A city without districts counts as its own district.
 */
export async function mapPlaceToRegion(place: { province?: string; city?: string; district?: string }) {
  const found: Pick<Region, 'code' | 'name'>[] = []
  for (const name of [place.province, place.city, place.district]) {
    const above = found.at(-1)
    const regions = await loadRegionsBelow(above?.code ?? wholeCountry)
    const region = findRegionByName(regions, name) ?? (above && regions.length < 2 ? (regions[0] ?? above) : undefined)
    if (!region) break
    found.push(withRealPlaceName(region, name))
  }
  const [province] = found
  if (!province || found.length === 3) return found
  // Some districts belong directly to the province, not to a city. For them, a map names the town as the city, or
  // repeats the province.
  for (const group of await loadRegionsBelow(province.code)) {
    if (isRealPlaceName(group.name)) continue
    const district = findRegionByName(await loadRegionsBelow(group.code), place.district || place.city)
    if (district) return [province, withRealPlaceName(group, place.city), withRealPlaceName(district)]
  }
  return found
}
