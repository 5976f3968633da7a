import { groupListBy } from '@/utils/misc'

export interface RegionGroup<Region> {
  /** The initial letters that its regions share. */
  title: string
  list: Region[]
}

/** Regions as an index lists them. */
export function transformData<Region extends { name: string; abbreviation?: string }>(
  regions: Region[],
): RegionGroup<Region>[] {
  if (!Array.isArray(regions)) throw new TypeError('params muse be array.')
  if (regions.some(({ name }) => !name)) throw new Error('the data must includes `name` props')
  const titleOf = ({ abbreviation = '#' }: Region) => abbreviation
  const sorted = [...regions].sort((one, other) => titleOf(one).localeCompare(titleOf(other)))
  return groupListBy(sorted, titleOf).map((list) => ({ title: titleOf(list[0]), list }))
}
