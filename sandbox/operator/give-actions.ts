import { demoLogin, memberByMobile, members, sessions } from '../world'

/**
 * Makes buttons that give something to a member: one for the demo member and for each of the members who logged in
 * last, five at most.
 */
export function makeGiveActions(give: (memberId: number) => unknown) {
  const latest = sessions.map(({ memberId }) => memberId).toReversed()
  const ids = [...new Set([memberByMobile(demoLogin.mobile)?.id, ...latest])].slice(0, 5)
  return Object.fromEntries(
    members.filter(({ id }) => ids.includes(id)).map(({ id, mobile }) => [`发给${mobile}`, () => give(id)]),
  )
}
