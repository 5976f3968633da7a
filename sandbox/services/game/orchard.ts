import type { FriendOrchardInfo, OrchardInfo, OrchardTaskState, TreeInfo } from '@/api/game'
import { gameResponse, needsPlayer, refuseGame } from './call'
import { defineAlternatives, services } from '../../service'
import {
  addGameTransaction,
  browseReward,
  claimedBubbles,
  daily,
  doneToday,
  gameCount,
  growTree,
  isGameFriend,
  openBubble,
  playerById,
  profileOf,
  treeOf,
  watering,
  type Player,
} from '../../world'

const friendWaterings = 3
/** Grams of water that a visitor may take from a friend. At least as much must remain for the friend. */
const taken = 5

function treeState(player: Player): TreeInfo {
  const { level, grown, needed } = treeOf(player)
  return {
    guoshi: gameCount(player.memberId, 'guoshi'),
    shu_level: level,
    changuoshi_jindu: grown,
    msg: `再浇水${needed - grown}次，就能收获果实`,
  }
}

/** Returns the friend whose orchard the player visits. Refuses players who aren't friends. */
function hostOf(id: unknown, player: Player) {
  const host = playerById(id)
  if (!host || !isGameFriend(player.memberId, host.memberId)) throw refuseGame('对方还不是你的好友')
  return host
}

/** Returns the number of times that the player has done something in this friend's orchard today. */
const doneWith = (player: Player, action: string, host: Player) =>
  doneToday(player.memberId, action).filter(({ about }) => about === host.memberId).length

function spendDrops({ memberId }: Player, text: string, about?: number) {
  if (gameCount(memberId, 'shuidi') < watering) throw refuseGame(`水滴不足${watering}g，先去收集水滴吧`)
  addGameTransaction(memberId, 'shuidi', -watering, ['jiaoshui', text, about])
}

export const alternatives = defineAlternatives({
  // The service may confirm the watering without sending the new state.
  'POST /app?r=orchard/jiaoshui': (response) => void (response.data = null),
  'POST /app?r=orchard/haoyoujiaoshui': (response) => void (response.data = null),
})

export default services({
  'POST /app?r=orchard/getGameinfo': needsPlayer(({ player }) => {
    const data: OrchardInfo = {
      ...treeState(player),
      jindu_maximum: treeOf(player).needed,
      shuidi: gameCount(player.memberId, 'shuidi'),
      LingquArr: claimedBubbles(player.memberId, 'adshuidi'),
      chuopaopao_num: daily.bubble,
      headimg: profileOf(player).headimg,
    }
    return gameResponse(data)
  }),
  'POST /app?r=orchard/adshuidi': needsPlayer(({ body, player: { memberId } }) => {
    const bubble = openBubble(memberId, 'adshuidi', body.adid)
    if (!bubble) throw refuseGame('这份水滴已经领过啦')
    addGameTransaction(memberId, 'shuidi', daily.bubble, ['adshuidi', '收集水滴', bubble])
    return gameResponse({ shuidi: gameCount(memberId, 'shuidi') }, `获得${daily.bubble}g水滴`)
  }),
  'POST /app?r=orchard/jiaoshui': needsPlayer(({ player }) => {
    spendDrops(player, '给果树浇水')
    const { level } = treeOf(player)
    const hasFruit = growTree(player)
    const news = hasFruit ? '果树结果啦，收获1颗果实' : treeOf(player).level > level ? '果树长高啦' : '浇水成功'
    const shuidi = gameCount(player.memberId, 'shuidi')
    return gameResponse({ ...treeState(player), jindu_maximum: treeOf(player).needed, shuidi }, news)
  }),

  'POST /app?r=orchard/renwuState': needsPlayer(({ player: { memberId } }) => {
    const browsed = doneToday(memberId, 'liulan_watershop').length
    const data: OrchardTaskState = {
      is_orchard_sign: doneToday(memberId, 'orchard_sign').length,
      orchard_sign_shuidi_num: daily.sign,
      is_liulanShop: browsed < browseReward.perDay ? 0 : 1,
      orchard_liulan_shuidi_num: browseReward.amount,
      orchard_liulan_count: browsed,
      orchard_liulan_day_limit: browseReward.perDay,
    }
    return gameResponse(data)
  }),
  'POST /app?r=orchard/sign': needsPlayer(({ player: { memberId } }) => {
    if (doneToday(memberId, 'orchard_sign').length) throw refuseGame('今天已经签到过啦')
    addGameTransaction(memberId, 'shuidi', daily.sign, ['orchard_sign', '每日签到'])
    return gameResponse({ shuidi_num: gameCount(memberId, 'shuidi') }, `签到成功，获得${daily.sign}g水滴`)
  }),

  'POST /app?r=orchard/getOtherGameinfo': needsPlayer(({ body, player }) => {
    const host = hostOf(body.otherId, player)
    const data: FriendOrchardInfo = {
      ...treeState(host),
      chandan_jiaoshui_cishu: treeOf(host).needed,
      headimg: profileOf(host).headimg,
    }
    return gameResponse(data)
  }),
  'POST /app?r=orchard/haoyoujiaoshui': needsPlayer(({ body, player }) => {
    const host = hostOf(body.otherId, player)
    if (doneWith(player, 'jiaoshui', host) >= friendWaterings) throw refuseGame('今天已经帮TA浇够水啦，明天再来吧')
    spendDrops(player, `帮${profileOf(host).nickname}浇水`, host.memberId)
    addGameTransaction(host.memberId, 'shuidi', 0, ['jiaoshui', `${profileOf(player).nickname}来帮你浇水`])
    const hasFruit = growTree(host)
    const shuidi = gameCount(player.memberId, 'shuidi')
    return gameResponse({ ...treeState(host), shuidi }, hasFruit ? 'TA的果树结果啦' : '浇水成功，果树谢谢你')
  }),
  'POST /app?r=orchard/toushuidi': needsPlayer(({ body, player }) => {
    const host = hostOf(body.otherId, player)
    if (doneWith(player, 'toushuidi', host)) throw refuseGame('今天已经收过TA的水滴啦')
    if (gameCount(host.memberId, 'shuidi') < 2 * taken) throw refuseGame('TA的水滴不多了，改天再来吧')
    const [guestName, hostName] = [player, host].map((one) => profileOf(one).nickname)
    addGameTransaction(host.memberId, 'shuidi', -taken, ['toushuidi', `${guestName}收走了水滴`])
    addGameTransaction(player.memberId, 'shuidi', taken, ['toushuidi', `从${hostName}的果园收水滴`, host.memberId])
    return gameResponse(null, `收到${taken}g水滴`)
  }),
})
