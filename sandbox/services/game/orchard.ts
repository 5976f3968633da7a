/*
 * Runs the orchard game: collecting water, watering one's own tree or a friend's, and taking water
 * from a friend. Balances change through game transactions, and the daily limits are counted from
 * the same transactions, so the action names and the `about` value written here decide what later
 * requests may do. The services check first, then book the water, then let the tree grow, and
 * build the response last so that it shows the new state.
 */
import type { FriendOrchardInfo, OrchardInfo, OrchardTaskState, TreeInfo } from '@/api/game'
import { gameResponse, needsPlayer, refuseGame } from './game-service'
import { defineAlternatives, defineServices } from '../../service'
import {
  addGameTransaction,
  browseReward,
  bubblesCollectedToday,
  dailyGameRewards,
  gameTransactionsToday,
  gameBalanceOf,
  waterTree,
  isGameFriend,
  findCollectableBubble,
  playerById,
  playerProfileOf,
  treeProgressOf,
  waterPerWatering,
  type Player,
} from '../../world'

const maxFriendWaterings = 3
/** Grams of water that a visitor may take from a friend's orchard. The friend must keep at least the same amount. */
const waterTakenPerVisit = 5

/**
 * `grown` counts the waterings towards the next step, so with 10 needed and 7 grown the message
 * asks for 3 more. The balance of fruit is the given player's, which in a friend's orchard means
 * the friend's.
 */
function treeState(player: Player): TreeInfo {
  const { level, grown, needed } = treeProgressOf(player)
  return {
    guoshi: gameBalanceOf(player.memberId, 'guoshi'),
    shu_level: level,
    changuoshi_jindu: grown,
    msg: `再浇水${needed - grown}次，就能收获果实`,
  }
}

/** Returns the friend whose orchard the player visits. Refuses players who aren't friends. */
function friendToVisit(id: unknown, player: Player) {
  // An unknown id and a player who isn't a friend get the same refusal, so callers can rely on an
  // existing friend.
  const host = playerById(id)
  if (!host || !isGameFriend(player.memberId, host.memberId)) throw refuseGame('对方还不是你的好友')
  return host
}

/** Returns how often the player has done this action in the friend's orchard today. */
const timesDoneInOrchardToday = (player: Player, action: string, host: Player) =>
  gameTransactionsToday(player.memberId, action).filter(({ about }) => about === host.memberId).length

/**
 * Throws before anything is booked if the balance is too low, so callers must call this before
 * `waterTree`. `about` is the friend's member id when a friend's tree is watered. It stays
 * undefined for one's own tree, which keeps those waterings out of `timesDoneInOrchardToday`.
 */
function spendWaterOnWatering({ memberId }: Player, text: string, about?: number) {
  if (gameBalanceOf(memberId, 'shuidi') < waterPerWatering)
    throw refuseGame(`水滴不足${waterPerWatering}g，先去收集水滴吧`)
  addGameTransaction(memberId, 'shuidi', -waterPerWatering, ['jiaoshui', text, about])
}

export const alternatives = defineAlternatives({
  // The real service may confirm the watering without sending the new state.
  'POST /app?r=orchard/jiaoshui': (response) => void (response.data = null),
  'POST /app?r=orchard/haoyoujiaoshui': (response) => void (response.data = null),
})

export default defineServices({
  'POST /app?r=orchard/getGameinfo': needsPlayer(({ player }) => {
    const data: OrchardInfo = {
      ...treeState(player),
      jindu_maximum: treeProgressOf(player).needed,
      shuidi: gameBalanceOf(player.memberId, 'shuidi'),
      LingquArr: bubblesCollectedToday(player.memberId, 'adshuidi'),
      chuopaopao_num: dailyGameRewards.bubble,
      headimg: playerProfileOf(player).headimg,
    }
    return gameResponse(data)
  }),
  'POST /app?r=orchard/adshuidi': needsPlayer(({ body, player: { memberId } }) => {
    // The bubble found here is stored with the transaction below, which ties the collected water
    // to that bubble.
    const bubble = findCollectableBubble(memberId, 'adshuidi', body.adid)
    if (!bubble) throw refuseGame('这份水滴已经领过啦')
    addGameTransaction(memberId, 'shuidi', dailyGameRewards.bubble, ['adshuidi', '收集水滴', bubble])
    return gameResponse({ shuidi: gameBalanceOf(memberId, 'shuidi') }, `获得${dailyGameRewards.bubble}g水滴`)
  }),
  'POST /app?r=orchard/jiaoshui': needsPlayer(({ player }) => {
    spendWaterOnWatering(player, '给果树浇水')
    // The level has to be read before `waterTree` changes the tree, because the message compares
    // it with the level afterwards. A harvest takes precedence over a higher level.
    const { level } = treeProgressOf(player)
    const hasFruit = waterTree(player)
    const message = hasFruit
      ? '果树结果啦，收获1颗果实'
      : treeProgressOf(player).level > level
        ? '果树长高啦'
        : '浇水成功'
    const shuidi = gameBalanceOf(player.memberId, 'shuidi')
    return gameResponse({ ...treeState(player), jindu_maximum: treeProgressOf(player).needed, shuidi }, message)
  }),

  'POST /app?r=orchard/renwuState': needsPlayer(({ player: { memberId } }) => {
    // Browsing counts as done once the number of today's transactions reaches the daily limit:
    // with a limit of 3, two visits give 0 and the third gives 1.
    const browsed = gameTransactionsToday(memberId, 'liulan_watershop').length
    const data: OrchardTaskState = {
      is_orchard_sign: gameTransactionsToday(memberId, 'orchard_sign').length,
      orchard_sign_shuidi_num: dailyGameRewards.sign,
      is_liulanShop: browsed < browseReward.perDay ? 0 : 1,
      orchard_liulan_shuidi_num: browseReward.amount,
      orchard_liulan_count: browsed,
      orchard_liulan_day_limit: browseReward.perDay,
    }
    return gameResponse(data)
  }),
  'POST /app?r=orchard/sign': needsPlayer(({ player: { memberId } }) => {
    // Today's sign-in transaction is itself the mark that the player has signed in, so the action
    // name here must equal the one booked below.
    if (gameTransactionsToday(memberId, 'orchard_sign').length) throw refuseGame('今天已经签到过啦')
    addGameTransaction(memberId, 'shuidi', dailyGameRewards.sign, ['orchard_sign', '每日签到'])
    return gameResponse(
      { shuidi_num: gameBalanceOf(memberId, 'shuidi') },
      `签到成功，获得${dailyGameRewards.sign}g水滴`,
    )
  }),

  'POST /app?r=orchard/getOtherGameinfo': needsPlayer(({ body, player }) => {
    const host = friendToVisit(body.otherId, player)
    const data: FriendOrchardInfo = {
      ...treeState(host),
      chandan_jiaoshui_cishu: treeProgressOf(host).needed,
      headimg: playerProfileOf(host).headimg,
    }
    return gameResponse(data)
  }),
  'POST /app?r=orchard/haoyoujiaoshui': needsPlayer(({ body, player }) => {
    const host = friendToVisit(body.otherId, player)
    // The limit holds for each friend separately. With 3 allowed, the counts 0, 1 and 2 pass, and
    // the fourth attempt is refused before any water is spent.
    if (timesDoneInOrchardToday(player, 'jiaoshui', host) >= maxFriendWaterings)
      throw refuseGame('今天已经帮TA浇够水啦，明天再来吧')
    spendWaterOnWatering(player, `帮${playerProfileOf(host).nickname}浇水`, host.memberId)
    // An amount of 0 leaves a line in the friend's log without changing the balance. It has no
    // `about`, so it doesn't count as a watering that the friend did for someone else.
    addGameTransaction(host.memberId, 'shuidi', 0, ['jiaoshui', `${playerProfileOf(player).nickname}来帮你浇水`])
    const hasFruit = waterTree(host)
    // The tree in the response is the friend's, but the water is what the player has left.
    const shuidi = gameBalanceOf(player.memberId, 'shuidi')
    return gameResponse({ ...treeState(host), shuidi }, hasFruit ? 'TA的果树结果啦' : '浇水成功，果树谢谢你')
  }),
  'POST /app?r=orchard/toushuidi': needsPlayer(({ body, player }) => {
    const host = friendToVisit(body.otherId, player)
    if (timesDoneInOrchardToday(player, 'toushuidi', host)) throw refuseGame('今天已经收过TA的水滴啦')
    // The friend needs twice the amount taken: with 10g the visit takes 5g and leaves 5g, with 9g
    // it is refused.
    if (gameBalanceOf(host.memberId, 'shuidi') < 2 * waterTakenPerVisit) throw refuseGame('TA的水滴不多了，改天再来吧')
    const [guestName, hostName] = [player, host].map((one) => playerProfileOf(one).nickname)
    addGameTransaction(host.memberId, 'shuidi', -waterTakenPerVisit, ['toushuidi', `${guestName}收走了水滴`])
    // Only the player's transaction names the friend in `about`. The check for an earlier visit
    // today finds it by that id, so without it the player could take water repeatedly.
    addGameTransaction(player.memberId, 'shuidi', waterTakenPerVisit, [
      'toushuidi',
      `从${hostName}的果园收水滴`,
      host.memberId,
    ])
    return gameResponse(null, `收到${waterTakenPerVisit}g水滴`)
  }),
})
