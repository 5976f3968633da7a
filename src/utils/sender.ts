import { minCache } from './min-cache'

const marks = ['ut', 'memberId', 'mobile'] as const
/**
 * Who has sent something, as far as the phone knows: an account of another app tells no number, and the id comes with the
 * member's record, which a slow line holds up.
 */
export type Sender = { [Mark in (typeof marks)[number]]?: string }

/** Tells texts apart without keeping them: what is noted stays on the phone when its member logs out. */
export function digest(text: string) {
  let hash = 0
  for (const sign of text) hash = Math.imul(hash ^ sign.codePointAt(0)!, 16777619)
  return hash.toString(36)
}

export function currentSender(): Sender {
  const known = marks.map((mark) => [mark, minCache.get(mark)] as const).filter(([, value]) => value)
  return Object.fromEntries(known.map(([mark, value]) => [mark, digest(String(value))]))
}

/** A number may have gone over to somebody else: the id decides, once both are known. */
export const isSameSender = (one: Sender, other: Sender) =>
  one.memberId && other.memberId
    ? one.memberId === other.memberId
    : one.ut === other.ut || (!!one.mobile && one.mobile === other.mobile)

/** A deed is its member's own: it goes no further once the phone is somebody else's, who needn't read of it. */
export function mindSender(by: Sender): void {
  if (!isSameSender(by, currentSender())) throw { statusCode: 401 }
}

/** For what has to wait until it is its turn. */
export function forSender<Result>(act: () => Result, by = currentSender()): () => Result {
  return () => {
    mindSender(by)
    return act()
  }
}

/** Before a logout: what is known of its member by now tells after the next login, too, that the notes are theirs. */
export function signNotes(): void {
  const now = currentSender()
  const sign = (by: Sender) => (isSameSender(by, now) ? { ...by, ...now } : by)
  minCache.set('unsettledDeeds', minCache.get('unsettledDeeds')?.map((note) => ({ ...note, by: sign(note.by) })) ?? [])
}
