/*
 * Answers the calls that the chicken game and the orchard have in common: log, ranking, friends,
 * invitation rewards and the exchange of the harvest for points. `callsOf` builds the same set of
 * handlers twice from an entry of `games`, which supplies the names of the goods and the texts.
 * `needsPlayer` finds the player before a handler runs. Balances, friendships and invitations are
 * shared state of the world, and an invitation remembers for each kind of food whether it was
 * paid.
 */
import type { GameFriend, GameLogRow, GameRanking } from '@/api/game'
import { gameResponse, needsPlayer, refuseGame } from './call'
import { defineAlternatives, pageOf, services } from '../../service'
import {
  befriend,
  addGameTransaction,
  endGameFriendship,
  gameCount,
  gameFriendsOf,
  gameInvitations,
  gameLinesOf,
  givePoints,
  isPlayer,
  playerById,
  playerOf,
  profileOf,
  ranking,
  startOfDay,
  timeText,
  type GameInvitation,
  type GameLine,
  type Player,
} from '../../world'

/** Reward for each invited friend, in grams of feed or water. */
const invitationGift = 20
const rankedPlayers = 20

/**
 * The goods' names are also used in response keys, so `siliao` leads to `siliao_num`. Renaming one
 * changes what the app receives.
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
 * A gain gets a plus sign, while a loss brings its own minus: 20 `siliao` reads `+20g` and -3
 * `jidan` reads `-3枚`. An entry with the amount 0 shows no number.
 */
const logRow = ({ id, goods, action, amount, text, at }: GameLine): GameLogRow => ({
  id,
  moldType: goods,
  action,
  content: text,
  num: amount ? `${amount > 0 ? '+' : ''}${amount}${units[goods]}` : '',
  addtime: timeText(at),
})

function logOf({ goods }: Game, { memberId }: Player, action = '') {
  // Widened to strings because `includes` on the exact tuple would accept no goods but the game's
  // own.
  const wanted: readonly string[] = goods
  // The egg box requests `chanjidan`, and shows all that has happened to the eggs.
  const matchesAction = (line: GameLine) =>
    action === 'chanjidan' ? line.goods === 'jidan' : !action || line.action === action
  // The latest entry comes first, and the higher id decides between entries of the same moment.
  return gameLinesOf(memberId)
    .filter((line) => wanted.includes(line.goods) && matchesAction(line))
    .toSorted((a, b) => b.at - a.at || b.id - a.id)
}

/**
 * The key depends on the game: an unpaid invitation in the chicken game gives `siliao_num` 20 and
 * `is_jiangli` 0.
 */
function giftOf({ guestId, isPaid }: GameInvitation, { food }: Game) {
  return { id: playerOf(guestId).id, [`${food}_num`]: invitationGift, is_jiangli: isPaid[food] ? 1 : 0 }
}

/**
 * Invited members who are not players are left out, and so can't be paid for either.
 */
const invitationsOf = ({ memberId }: Player) =>
  gameInvitations.filter((row) => row.memberId === memberId && isPlayer(row.guestId))

function friendsOf(game: Game, player: Player, type: unknown): GameFriend[] {
  const invitations = invitationsOf(player)
  // Type 1 lists the invited guests with their gifts; other types list all friends. The type is
  // converted because forms send it as text.
  if (Number(type) === 1)
    return invitations.map((row) => ({ ...profileOf(playerOf(row.guestId)), ...giftOf(row, game) }))
  return gameFriendsOf(player.memberId).map((friendId) => {
    const friend = playerOf(friendId)
    // In the orchard this is `false`, so its rows of friends carry no gift.
    const invitation = game === games.yangji && invitations.find(({ guestId }) => guestId === friendId)
    // `fid` is the friend's id in the games. `id` identifies the row. For an invited friend, `giftOf` replaces it by
    // the id with which the reward is collected.
    return { id: friendId, fid: friend.id, ...profileOf(friend), ...(invitation && giftOf(invitation, game)) }
  })
}

/**
 * Pays all given invitations that are still open for this game's food, and refuses if there are
 * none. Three open ones add three entries of 20g and report 60g.
 */
function payInvitations({ food }: Game, { memberId }: Player, invitations: GameInvitation[]) {
  const unpaid = invitations.filter(({ isPaid }) => !isPaid[food])
  if (!unpaid.length) throw refuseGame('没有可领取的奖励')
  for (const { isPaid, guestId } of unpaid) {
    // This marks the stored invitation, which prevents a second payment for the same food and
    // leaves the other game's reward open.
    isPaid[food] = true
    addGameTransaction(memberId, food, invitationGift, ['yaoqing', '邀请好友奖励', guestId])
  }
  return gameResponse(
    { [`${food}_num`]: gameCount(memberId, food) },
    `领取成功，获得${unpaid.length * invitationGift}g`,
  )
}

const callsOf = (name: keyof typeof games) => {
  const game = games[name]
  const { harvest, worth, nothing, nameOf } = game
  // `as const` keeps the exact path as the type of the key, instead of widening it to any string.
  const on = (action: string) => `POST /app?r=${name}/${action}` as const
  return {
    [on('getZujiList')]: needsPlayer(({ body, player }) =>
      gameResponse(pageOf(logOf(game, player, body.action), body).rows.map(logRow)),
    ),
    [on('getPaihang')]: needsPlayer(({ body, player }) => {
      // Type 1 ranks what was harvested since midnight, and other types count from time 0.
      const rows = ranking(harvest, Number(body.type) === 1 ? startOfDay() : 0)
      // Compares objects, not ids, so `ranking` must return the same player object that
      // `needsPlayer` passes in.
      const index = rows.findIndex((row) => row.player === player)
      // Ranks start at 1. A player at index 24 is 25th and outside the list of 20, so `is_bang` is
      // 0; one without a row has index -1, which gives rank 0 and number 0.
      const data: GameRanking = {
        list: rows.slice(0, rankedPlayers).map((row) => ({ ...profileOf(row.player), num: row.num })),
        oneself: {
          headimg: profileOf(player).headimg,
          num: rows[index]?.num ?? 0,
          is_bang: index >= 0 && index < rankedPlayers ? 1 : 0,
          mingci: index + 1,
        },
      }
      return gameResponse(data)
    }),

    [on('friendList')]: needsPlayer(({ body, player }) =>
      gameResponse(pageOf(friendsOf(game, player, body.type), body).rows),
    ),
    [on('addFriend')]: needsPlayer(({ body, player }) => {
      const friend = playerById(body.friend_userid)
      if (!friend || friend === player) throw refuseGame('没有找到这位好友')
      // The order of the ids matters: the player named in the request is the inviter, and the
      // caller is the guest.
      befriend(friend.memberId, player.memberId)
      return gameResponse(null, `你和${profileOf(friend).nickname}是好友啦`)
    }),
    [on('deleteFriend')]: needsPlayer(({ body, player }) => {
      const friend = playerById(body.fid)
      // An unknown id and a friendship that has already ended get the same refusal.
      if (!friend || !endGameFriendship(player.memberId, friend.memberId)) throw refuseGame('对方已不是你的好友')
      return gameResponse(null, '已删除好友')
    }),
    [on('yaoqingJl')]: needsPlayer(({ body, player }) => {
      // An unknown id leaves `guest` undefined. No invitation matches then, and `payInvitations`
      // refuses.
      const guest = playerById(body.yquserid)
      return payInvitations(
        game,
        player,
        invitationsOf(player).filter(({ guestId }) => guestId === guest?.memberId),
      )
    }),
    [on('yjYaoqingJl')]: needsPlayer(({ player }) => payInvitations(game, player, invitationsOf(player))),

    [on('duihuan')]: needsPlayer(({ player: { memberId } }) => {
      // The whole harvest is exchanged at once: 3 eggs worth 5 each become 15 points, and the
      // count falls to 0.
      const count = gameCount(memberId, harvest)
      if (!count) throw refuseGame(nothing)
      const points = count * worth
      addGameTransaction(memberId, harvest, -count, ['duihuan', `兑换${points}积分`])
      givePoints(memberId, points, `${nameOf(count)}兑换`)
      return gameResponse(null, `${nameOf(count)}已兑换成${points}积分`)
    }),
  }
}

/** Alternative response: the `id` is the player's, so all rows have the same one. */
const shareNumber = ({ data }: { data: GameLogRow[] }) => data.forEach((line) => (line.id = 7))
export const alternatives = defineAlternatives({
  'POST /app?r=yangji/getZujiList': shareNumber,
  'POST /app?r=orchard/getZujiList': shareNumber,
})

/**
 * The paths contain the game's name, so neither set overwrites the other.
 */
export default services({ ...callsOf('yangji'), ...callsOf('orchard') })
