import { dropRows, table } from '../tools/table'

/** Half of a friendship in the mini-games. Each friendship has two rows, one for either friend. */
interface GameFriendship {
  memberId: number
  friendId: number
}

const demoMemberId = 10001

const friendships = table<GameFriendship>('game-friendships', () =>
  [10002, 10011, 10012, 10013, 10014, 10015, 10016].flatMap((friendId) => makeFriendshipRows(demoMemberId, friendId)),
)

function makeFriendshipRows(one: number, other: number) {
  return [
    { memberId: one, friendId: other },
    { memberId: other, friendId: one },
  ]
}

/**
 * Invitation through which a guest has come to the mini-games. `isPaid` says in which games the host has collected the
 * reward for it.
 */
export interface GameInvitation {
  memberId: number
  guestId: number
  isPaid: { siliao?: boolean; shuidi?: boolean }
}

export const gameInvitations = table<GameInvitation>('game-invitations', () => [
  { memberId: demoMemberId, guestId: 10016, isPaid: {} },
  { memberId: demoMemberId, guestId: 10015, isPaid: {} },
  { memberId: demoMemberId, guestId: 10014, isPaid: { siliao: true, shuidi: true } },
])

const isFriendshipRowOf = (one: number, other: number) => (row: GameFriendship) =>
  row.memberId === one && row.friendId === other

/**
 * Whether two members are friends. Both rows are needed, since a member who closes the account leaves one of them
 * behind.
 */
export const isGameFriend = (one: number, other: number) =>
  friendships.some(isFriendshipRowOf(one, other)) && friendships.some(isFriendshipRowOf(other, one))

export const gameFriendIdsOf = (memberId: number) =>
  friendships
    .filter((row) => row.memberId === memberId)
    .map(({ friendId }) => friendId)
    .filter((friendId) => isGameFriend(memberId, friendId))

/**
 * Makes friends of a host and a guest who has opened the host's invitation. Only the first invitation between the two
 * is counted, so that nobody gets a second reward.
 */
export function addGameFriendship(hostId: number, guestId: number) {
  if (isGameFriend(hostId, guestId)) return
  friendships.push(...makeFriendshipRows(hostId, guestId))
  const hasInvitation = gameInvitations.some(
    (row) => [row.memberId, row.guestId].includes(hostId) && [row.memberId, row.guestId].includes(guestId),
  )
  if (!hasInvitation) gameInvitations.unshift({ memberId: hostId, guestId, isPaid: {} })
}

export function endGameFriendship(one: number, other: number) {
  const wereFriends = isGameFriend(one, other)
  dropRows(friendships, isFriendshipRowOf(one, other))
  dropRows(friendships, isFriendshipRowOf(other, one))
  return wereFriends
}
