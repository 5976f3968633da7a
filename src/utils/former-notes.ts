import { minCache } from './min-cache'

/**
 * Converts the notes of an earlier app version about requests without a response, so that the app still checks whether
 * they have arrived.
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
