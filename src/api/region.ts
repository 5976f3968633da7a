import { minRequest } from '@/utils/request/min-request'
import type { Id } from './types'

export interface Region {
  code: Id
  name: string
  /** The initial letters that lists are sorted by. */
  abbreviation: string
  level: number
}

/** The regions directly under a code: none at the lowest level. */
export const queryAreaList = (code: Id) =>
  minRequest.get<Region[]>('/social-web/frontapi/common/location/children/list', { parentCode: code })

const wholeCountry = 100000
const regionsByParent = new Map<Id, Region[]>()

async function regionsUnder(code: Id) {
  const regions = regionsByParent.get(code) ?? (await queryAreaList(code)).data
  regionsByParent.set(code, regions)
  return regions
}

/** Map services name a place's regions; prices and stock go by their codes. Rejects when a region is unknown. */
export async function mapPlaceToRegion(place: { province: string; city: string; district: string }) {
  const found: Pick<Region, 'code' | 'name'>[] = []
  for (const name of [place.province, place.city, place.district]) {
    const parent = found.at(-1)?.code ?? wholeCountry
    const region = (await regionsUnder(parent)).find((under) => under.name === name)
    if (!region) throw new Error(`No region "${name}" under ${parent}`)
    found.push({ code: region.code, name: region.name })
  }
  return found
}
