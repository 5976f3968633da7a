import { groupListBy } from '@/utils/misc'

export interface RegionGroup<Region> {
  /** Initial letter of the regions in this group, or "#" if the letter is unknown. */
  title: string
  list: Region[]
}

/** Sorts regions by their initial letters, with a group for each letter. */
export function transformData<Region extends { name: string; abbreviation?: string }>(
  regions: Region[],
): RegionGroup<Region>[] {
  if (!Array.isArray(regions)) throw new TypeError('params muse be array.')
  if (regions.some(({ name }) => !name)) throw new Error('the data must includes `name` props')
  const initialOf = ({ abbreviation = '#' }: Region) => abbreviation
  const sorted = [...regions].sort((one, other) => initialOf(one).localeCompare(initialOf(other)))
  return groupListBy(sorted, initialOf).map((list) => ({ title: initialOf(list[0]), list }))
}
