import { minCache } from './min-cache'
import { mobileCodeLength } from './current-user'

/**
 * Converts what earlier versions of the app have noted about requests whose response was lost. The app can then still
 * find out whether the requests have arrived.
 */
export function convertFormerUnsettledEntries(): void {
  const members = minCache.get('knownMembers') ?? []
  const former = Object.entries(minCache.get('unsettled') ?? {}).flatMap(([key, note]) => {
    const [owner, name] = key.split(' ')
    const { name: _, ...by } = members.find((one) => one.name === owner) ?? { name: '' }
    return name && (by.ut || !owner) ? [{ ...note, name, by }] : [] // notes of a guest have no owner
  })
  const notes = [...former, ...(minCache.get('unsettledDeeds') ?? [])].map(({ by, ...note }) => {
    // Earlier versions stored the whole code of the mobile number.
    return { ...note, by: { ...by, mobile: by.mobile?.slice(-mobileCodeLength) } }
  })
  minCache.set('unsettledDeeds', notes)
  minCache.delete('unsettled')
  minCache.delete('knownMembers')
}
