// Recognises whether the same member still uses the phone. An action may have to wait, such as for the network. If
// another member has logged in meanwhile, the action must not go on in their name.
import { minCache } from './min-cache'

const userKeys = ['ut', 'memberId', 'mobile'] as const
/**
 * Data by which the phone recognises the member who has sent or entered something. Each value is stored as a short code
 * (`digest`). Some may be missing, such as the mobile number after a login with an outside account.
 */
export type User = { [Mark in (typeof userKeys)[number]]?: string }

/**
 * Returns a short code for a text. Two texts can be compared by their codes, without storing the texts themselves. This
 * matters since some codes stay on the phone after a logout.
 */
export function digest(text: string) {
  let hash = 0
  for (const character of text) hash = Math.imul(hash ^ character.codePointAt(0)!, 16777619)
  return hash.toString(36)
}

/**
 * Number of characters that are kept of a mobile number's `digest`. Some 150,000 mobile numbers share the same 3
 * characters, so nobody can guess the right number. The whole code would belong to a single number.
 */
export const mobileCodeLength = 3

export function currentUser(): User {
  const known = userKeys.map((key) => [key, minCache.get(key)] as const).filter(([, value]) => value)
  return Object.fromEntries(
    known.map(([mark, value]) => [mark, digest(String(value)).slice(mark === 'mobile' ? -mobileCodeLength : 0)]),
  )
}

/**
 * Whether two senders are the same member. If both ids are known, only the ids are compared, since a mobile number may
 * belong to somebody else by now.
 */
export const isSameUser = (one: User, other: User) =>
  one.memberId && other.memberId
    ? one.memberId === other.memberId
    : one.ut === other.ut || (!!one.mobile && one.mobile === other.mobile)

/**
 * Throws an error unless the phone is still used by the same member, or still by a guest. The action then stops, and
 * the shopper sees no message about it.
 */
export function assertSameUser(by: User): void {
  if (!isSameUser(by, currentUser())) throw { statusCode: 401 }
}

/**
 * Returns a function that runs `act` if the same member still uses the phone, and otherwise throws like
 * `assertSameUser`. Meant for actions that have to wait for something.
 */
export function forSameUser<Result>(act: () => Result, by = currentUser()): () => Result {
  return () => {
    assertSameUser(by)
    return act()
  }
}

/**
 * Adds all known data about the member to the notes about their requests without a response (`unsettledDeeds`). Called
 * before a logout, so that the notes are recognised after the next login.
 */
export function updateOwnersOfUnsettledEntries(): void {
  const now = currentUser()
  const withCurrentData = (by: User) => (isSameUser(by, now) ? { ...by, ...now } : by)
  minCache.set(
    'unsettledDeeds',
    minCache.get('unsettledDeeds')?.map((note) => ({ ...note, by: withCurrentData(note.by) })) ?? [],
  )
}
