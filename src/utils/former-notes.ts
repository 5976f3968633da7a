import { minCache } from './min-cache'

/**
 * An earlier version of the app noted requests whose response was lost. Converts these notes, so that the app can still
 * find out whether the requests have arrived.
 */
export function takeOverNotes(): void {
  const former = minCache.get('unsettled')
  if (!former) return
  const members = minCache.get('knownMembers') ?? []
  const notes = Object.entries(former).flatMap(([key, note]) => {
    const [owner, name] = key.split(' ')
    const { name: _, ...by } = members.find((one) => one.name === owner) ?? { name: '' }
    return name && (by.ut || !owner) ? [{ ...note, name, by }] : [] // notes of a guest have no owner
  })
  minCache.set('unsettledDeeds', [...notes, ...(minCache.get('unsettledDeeds') ?? [])])
  minCache.delete('unsettled')
  minCache.delete('knownMembers')
}
