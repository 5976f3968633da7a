import { onceForEach } from '@/utils/once'
import { sendAgain } from '@/utils/sending'
import { askQuietly } from '@/utils/request/quietly'
import { getList } from './ask'
import type { Id } from './types'

export interface Region {
  code: Id
  name: string
  /** The initial letters that lists are sorted by. */
  abbreviation?: string
  level: number
}

/** The regions directly under a code: none at the lowest level. */
export const queryAreaList = (code: Id) =>
  getList<Region>('/social-web/frontapi/common/location/children/list', { parentCode: code })

const wholeCountry = 100000
const regionsUnder = onceForEach(
  async (code: Id) => (await sendAgain(() => askQuietly(() => queryAreaList(code)))).data,
)

/** 内蒙古 or 内蒙古自治区 */
const areAlike = (one: string | undefined, other: string) => !!one && (one.startsWith(other) || other.startsWith(one))

/**
 * Map services name a place's regions; prices and stock go by their codes. Answers with those that are found, from the
 * province down: a map may name none, or another one. Where there is nothing to choose, a region stands for its only one.
 */
export async function mapPlaceToRegion(place: { province?: string; city?: string; district?: string }) {
  const found: Pick<Region, 'code' | 'name'>[] = []
  for (const name of [place.province, place.city, place.district]) {
    const above = found.at(-1)
    const regions = await regionsUnder(above?.code ?? wholeCountry)
    const named =
      regions.find((region) => region.name === name) ?? regions.find((region) => areAlike(name, region.name))
    const region = named ?? (above && regions.length < 2 ? (regions[0] ?? above) : undefined)
    if (!region) break
    found.push({ code: region.code, name: region.name })
  }
  return found
}
