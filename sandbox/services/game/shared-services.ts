/*
 * Builds the services that the chicken game and the orchard have in common: log, ranking, friends,
 * invitation rewards and the exchange of the harvest for points. The table `games` holds what
 * differs, and `servicesOfGame` turns one entry into a set of services whose keys contain the
 * game's name. Friendships and invitations are shared by both games, while the payment of a reward
 * is recorded separately for each kind of food.
 */
import type { GameFriend, GameLogRow, GameRanking } from '@/api/game'
import { gameResponse, needsPlayer, refuseGame } from './game-service'
import { defineAlternatives, paginate, defineServices } from '../../service'
import {
  addGameFriendship,
  addGameTransaction,
  endGameFriendship,
  gameBalanceOf,
  gameFriendIdsOf,
  gameInvitations,
  gameTransactionsOf,
  givePoints,
  isPlayer,
  playerById,
  findOrAddPlayer,
  playerProfileOf,
  rankPlayersByHarvest,
  startOfDay,
  timeText,
  type GameInvitation,
  type GameTransaction,
  type Player,
} from '../../world'

/** Reward for each invited friend, in grams of feed or water. */
const invitationReward = 20
const maxRankedPlayers = 20

/**
 * The keys are also the route names in the service keys. `as const` keeps the literal types, so
 * that `food` and `harvest` can serve as names of goods and as keys of `isPaid`.
 */
const games = {
  yangji: {
    food: 'siliao',
    harvest: 'jidan',
    goods: ['siliao', 'jidan', 'jifen'],
    /** Number of the shop's points for one egg. */
    worth: 5,
    nothing: '还没有鸡蛋，先去喂小鸡吧',
    nameOf: (count: number) => `${count}枚鸡蛋`,
  },
  orchard: {
    food: 'shuidi',
    harvest: 'guoshi',
    goods: ['shuidi', 'guoshi'],
    worth: 1,
    nothing: '还没有果实，先给果树浇浇水吧',
    nameOf: (count: number) => `${count}颗果实`,
  },
} as const
type Game = (typeof games)[keyof typeof games]

const units = { siliao: 'g', shuidi: 'g', jidan: '枚', guoshi: '颗', jifen: '积分' }

/**
 * The sign is added only for gains, as negative numbers bring their own: 20 of `siliao` becomes
 * "+20g", -1 of `jidan` becomes "-1枚". An amount of 0 gives an empty text, for lines that only
 * report an event.
 */
const gameLogRow = ({ id, goods, action, amount, text, at }: GameTransaction): GameLogRow => ({
  id,
  moldType: goods,
  action,
  content: text,
  num: amount ? `${amount > 0 ? '+' : ''}${amount}${units[goods]}` : '',
  addtime: timeText(at),
})

/**
 * Returns the player's transactions in this game's goods, newest first; lines of the same time are
 * ordered by descending id. Without an action, all of them match.
 */
function gameLogOf({ goods }: Game, { memberId }: Player, action = '') {
  // The wider type is needed because `includes` on the literal tuple would accept only this game's
  // own goods as its argument.
  const wanted: readonly string[] = goods
  // The app's list of eggs requests only the action `chanjidan` (laying eggs), but shows everything that has happened
  // to the eggs. So all transactions with eggs are returned.
  const matchesAction = (line: GameTransaction) =>
    action === 'chanjidan' ? line.goods === 'jidan' : !action || line.action === action
  return gameTransactionsOf(memberId)
    .filter((line) => wanted.includes(line.goods) && matchesAction(line))
    .toSorted((a, b) => b.at - a.at || b.id - a.id)
}

/**
 * The name of the amount field depends on the game: `siliao_num` or `shuidi_num`. `is_jiangli`
 * tells whether this game has already paid the reward.
 */
function invitationRewardRow({ guestId, isPaid }: GameInvitation, { food }: Game) {
  return { id: findOrAddPlayer(guestId).id, [`${food}_num`]: invitationReward, is_jiangli: isPaid[food] ? 1 : 0 }
}

/**
 * An invitation counts only once the guest has become a player.
 */
const acceptedInvitationsFrom = ({ memberId }: Player) =>
  gameInvitations.filter((row) => row.memberId === memberId && isPlayer(row.guestId))

/**
 * Type 1 lists the accepted invitations, whether or not the guests are friends. Any other type
 * lists the friends.
 */
function gameFriendRows(game: Game, player: Player, type: unknown): GameFriend[] {
  const invitations = acceptedInvitationsFrom(player)
  if (Number(type) === 1)
    return invitations.map((row) => ({
      ...playerProfileOf(findOrAddPlayer(row.guestId)),
      ...invitationRewardRow(row, game),
    }))
  return gameFriendIdsOf(player.memberId).map((friendId) => {
    const friend = findOrAddPlayer(friendId)
    // Only the chicken game adds the reward to its friend rows. In the orchard this is `false`,
    // and spreading `false` or `undefined` adds no fields.
    const invitation = game === games.yangji && invitations.find(({ guestId }) => guestId === friendId)
    // `fid` is the friend's id in the games, and `id` the row's. For an invited friend, `invitationRewardRow` replaces
    // `id` by the id with which the reward is collected.
    return {
      id: friendId,
      fid: friend.id,
      ...playerProfileOf(friend),
      ...(invitation && invitationRewardRow(invitation, game)),
    }
  })
}

/**
 * Pays everything still open among the given invitations in one go, so three unpaid guests bring 3
 * × 20 = 60g. An empty list, or one with only paid invitations, is refused.
 */
function payInvitationRewards({ food }: Game, { memberId }: Player, invitations: GameInvitation[]) {
  const unpaid = invitations.filter(({ isPaid }) => !isPaid[food])
  if (!unpaid.length) throw refuseGame('没有可领取的奖励')
  for (const { isPaid, guestId } of unpaid) {
    // `filter` hands on the stored invitation objects themselves, so this mark lasts and prevents
    // a second payment for the same food. The other game's reward stays open.
    isPaid[food] = true
    addGameTransaction(memberId, food, invitationReward, ['yaoqing', '邀请好友奖励', guestId])
  }
  return gameResponse(
    { [`${food}_num`]: gameBalanceOf(memberId, food) },
    `领取成功，获得${unpaid.length * invitationReward}g`,
  )
}

const servicesOfGame = (name: keyof typeof games) => {
  const game = games[name]
  const { harvest, worth, nothing, nameOf } = game
  // `as const` keeps the key's template literal type instead of widening it to `string`.
  const serviceKey = (action: string) => `POST /app?r=${name}/${action}` as const
  return {
    [serviceKey('getZujiList')]: needsPlayer(({ body, player }) =>
      gameResponse(paginate(gameLogOf(game, player, body.action), body).rows.map(gameLogRow)),
    ),
    [serviceKey('getPaihang')]: needsPlayer(({ body, player }) => {
      // Type 1 ranks what was harvested since the start of today. For other types the ranking
      // starts from time 0, thus covers everything.
      const rows = rankPlayersByHarvest(harvest, Number(body.type) === 1 ? startOfDay() : 0)
      // Searches all the rows, not just the 20 shown. The player at index 20 gets rank 21 and
      // `is_bang` 0; a player without a row has index -1, which gives rank 0 and the number 0.
      const index = rows.findIndex((row) => row.player === player)
      const data: GameRanking = {
        list: rows.slice(0, maxRankedPlayers).map((row) => ({ ...playerProfileOf(row.player), num: row.num })),
        oneself: {
          headimg: playerProfileOf(player).headimg,
          num: rows[index]?.num ?? 0,
          is_bang: index >= 0 && index < maxRankedPlayers ? 1 : 0,
          mingci: index + 1,
        },
      }
      return gameResponse(data)
    }),

    [serviceKey('friendList')]: needsPlayer(({ body, player }) =>
      gameResponse(paginate(gameFriendRows(game, player, body.type), body).rows),
    ),
    [serviceKey('addFriend')]: needsPlayer(({ body, player }) => {
      const friend = playerById(body.friend_userid)
      // Players can't befriend themselves.
      if (!friend || friend === player) throw refuseGame('没有找到这位好友')
      addGameFriendship(friend.memberId, player.memberId)
      return gameResponse(null, `你和${playerProfileOf(friend).nickname}是好友啦`)
    }),
    [serviceKey('deleteFriend')]: needsPlayer(({ body, player }) => {
      const friend = playerById(body.fid)
      if (!friend || !endGameFriendship(player.memberId, friend.memberId)) throw refuseGame('对方已不是你的好友')
      return gameResponse(null, '已删除好友')
    }),
    [serviceKey('yaoqingJl')]: needsPlayer(({ body, player }) => {
      // For an unknown id `guest` is undefined, no invitation matches, and `payInvitationRewards`
      // refuses the empty list.
      const guest = playerById(body.yquserid)
      return payInvitationRewards(
        game,
        player,
        acceptedInvitationsFrom(player).filter(({ guestId }) => guestId === guest?.memberId),
      )
    }),
    [serviceKey('yjYaoqingJl')]: needsPlayer(({ player }) =>
      payInvitationRewards(game, player, acceptedInvitationsFrom(player)),
    ),

    [serviceKey('duihuan')]: needsPlayer(({ player: { memberId } }) => {
      // Exchanges the whole balance, never a part: 12 eggs at 5 points each become 60 points. The
      // count is read once, before the deduction, because the points and both texts depend on it.
      const count = gameBalanceOf(memberId, harvest)
      if (!count) throw refuseGame(nothing)
      const points = count * worth
      addGameTransaction(memberId, harvest, -count, ['duihuan', `兑换${points}积分`])
      givePoints(memberId, points, `${nameOf(count)}兑换`)
      return gameResponse(null, `${nameOf(count)}已兑换成${points}积分`)
    }),
  }
}

/** Alternative response: the field `id` contains the player's id in all rows, so it doesn't tell the rows apart. */
const giveAllRowsSameId = ({ data }: { data: GameLogRow[] }) => data.forEach((line) => (line.id = 7))
export const alternatives = defineAlternatives({
  'POST /app?r=yangji/getZujiList': giveAllRowsSameId,
  'POST /app?r=orchard/getZujiList': giveAllRowsSameId,
})

export default defineServices({ ...servicesOfGame('yangji'), ...servicesOfGame('orchard') })
