import { minCache } from './min-cache'

/** What an earlier version of the app has sent without an answer is asked about all the same. */
export function takeOverNotes(): void {
  const former = minCache.get('unsettled')
  if (!former) return
  const members = minCache.get('knownMembers') ?? []
  const notes = Object.entries(former).flatMap(([key, note]) => {
    const [owner, name] = key.split(' ')
    const { name: _, ...by } = members.find((one) => one.name === owner) ?? { name: '' }
    return name && (by.ut || !owner) ? [{ ...note, name, by }] : [] // a guest has no marks
  })
  minCache.set('unsettledDeeds', [...notes, ...(minCache.get('unsettledDeeds') ?? [])])
  minCache.delete('unsettled')
  minCache.delete('knownMembers')
}
