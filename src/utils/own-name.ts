import { minCache } from './min-cache'

const marks = ['ut', 'memberId', 'mobile'] as const
/** By these the phone knows a member again, also after a logout. */
export type KnownMember = { name: string } & { [Mark in (typeof marks)[number]]?: string }

/** Tells texts apart without keeping them: what is noted stays on the phone when its member logs out. */
export function digest(text: string) {
  let hash = 0
  for (const sign of text) hash = Math.imul(hash ^ sign.codePointAt(0)!, 16777619)
  return hash.toString(36)
}

/**
 * What is known of a member before they log out tells who they are after the next login, too.
 *
 * The name under which the phone notes what a member has sent: the same from the first tap on, by whatever way they log in.
 * An account of another app tells no number, and the id comes with the member's record, which a slow line holds up. Who turns
 * out to have been here before takes over what was noted then.
 */
export function noteMember(): string {
  const now = marks.map((mark) => [mark, minCache.get(mark)] as const).filter(([, value]) => value)
  const known = Object.fromEntries(now.map(([mark, value]) => [mark, digest(String(value))])) as Partial<KnownMember>
  if (!known.ut) return ''
  const members = minCache.get('knownMembers') ?? []
  const { memberId } = known
  // A number may have gone over to somebody else.
  const mayBe = members.filter((one) => !one.memberId || !memberId || one.memberId === memberId)
  const own = marks.map((mark) => mayBe.find((one) => known[mark] && one[mark] === known[mark])).find(Boolean)
  const earlier = mayBe.find((one) => one !== own && memberId && one.memberId === memberId)
  const member = { name: known.ut, ...own, ...known }
  if (JSON.stringify(member) !== JSON.stringify(own))
    minCache.set('knownMembers', [member, ...members.filter((one) => one !== own && one !== earlier)])
  if (earlier) rename(earlier.name, member.name)
  return member.name
}

function rename(earlier: string, name: string) {
  const notes = Object.entries(minCache.get('unsettled') ?? {})
  const own = notes.map(([key, note]) => [key.startsWith(`${earlier} `) ? key.replace(earlier, name) : key, note])
  minCache.set('unsettled', Object.fromEntries(own))
}

export const isOwnName = (name: string) => name.startsWith(`${noteMember()} `)
export function ownName(name: string): string {
  const own = `${noteMember()} ${digest(name)}`
  // Earlier versions have noted it under the member's id.
  const former = digest(`${minCache.get('memberId')} ${name}`)
  const { [former]: note, ...others } = minCache.get('unsettled') ?? {}
  if (note) minCache.set('unsettled', { ...others, [own]: note })
  return own
}
