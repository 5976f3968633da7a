import { isRealName } from '@/utils/area-name'
import { onceForEach } from '@/utils/once'
import { sendAgain } from '@/utils/sending'
import { getList } from './ask'
import type { Id } from './types'

export interface Region {
  /** The national code: 310115. */
  code: Id
  name: string
  /** The initial letters that lists are sorted by. */
  abbreviation?: string
  /** Provinces have 1, districts 3. */
  level: number
}

/**
 * The regions directly under a code, the provinces under 100000: also those where nothing is sold. Nobody chooses a street:
 * districts have none.
 */
export const queryAreaList = (code: Id) =>
  getList<Region>('/social-web/frontapi/common/location/children/list', { parentCode: code })

const wholeCountry = 100000
const regionsUnder = onceForEach(async (code: Id) => (await sendAgain(() => queryAreaList(code))).data)

/** 内蒙古 for 内蒙古自治区, 恩施州 for 恩施土家族苗族自治州 */
const isShortFor = (short: string, whole: string) =>
  whole.startsWith(short) || (short.length > 2 && short.at(-1) === whole.at(-1) && whole.startsWith(short.slice(0, -1)))
const findNamed = (regions: Region[], name?: string) =>
  regions.find((region) => region.name === name) ??
  regions.find((region) => name && (isShortFor(name, region.name) || isShortFor(region.name, name)))

const called = ({ code, name }: Pick<Region, 'code' | 'name'>, onMap?: string) => ({
  code,
  name: isRealName(name) ? name : (onMap ?? name),
})

/**
 * Map services name a place's regions; prices and stock go by their codes. Answers with those that are found, from the
 * province down: a map may name none, or another one. Where there is nothing to choose, a region stands for its only one.
 */
export async function mapPlaceToRegion(place: { province?: string; city?: string; district?: string }) {
  const found: Pick<Region, 'code' | 'name'>[] = []
  for (const name of [place.province, place.city, place.district]) {
    const above = found.at(-1)
    const regions = await regionsUnder(above?.code ?? wholeCountry)
    const region = findNamed(regions, name) ?? (above && regions.length < 2 ? (regions[0] ?? above) : undefined)
    if (!region) break
    found.push(called(region, name))
  }
  const [province] = found
  if (!province || found.length === 3) return found
  // Where the province runs the district itself, a map names its town, or the province once more.
  for (const group of await regionsUnder(province.code)) {
    if (isRealName(group.name)) continue
    const district = findNamed(await regionsUnder(group.code), place.district || place.city)
    if (district) return [province, called(group, place.city), called(district)]
  }
  return found
}
