/*
 * Runs the chicken game: collecting feed, feeding the chicken, the daily sign-in and the state of
 * the daily tasks. Feed changes are booked as transactions, and the daily limits are found by
 * counting today's transactions of an action, so no separate counters have to be reset at
 * midnight. `feedChicken` starts a meal, and `chickenState` reports the balances and progress that
 * result.
 */
import type { ChickenInfo, ChickenTaskState } from '@/api/game'
import { gameResponse, needsPlayer, refuseGame } from './game-service'
import { defineAlternatives, defineServices } from '../../service'
import {
  addGameTransaction,
  browseReward,
  bubblesCollectedToday,
  dailyGameRewards,
  gameTransactionsToday,
  feedChicken,
  gameBalanceOf,
  chickenRules,
  findCollectableBubble,
  playerProfileOf,
  type Player,
} from '../../world'

/**
 * The world keeps `eatsUntil` in milliseconds and the app gets whole seconds. Rounding up keeps
 * the meal from ending early for the app: 1500 becomes 2, while 0, for a chicken that isn't
 * eating, stays 0.
 */
const chickenState = ({ memberId, eaten, eatsUntil }: Player) => ({
  siliao: gameBalanceOf(memberId, 'siliao'),
  jidan: gameBalanceOf(memberId, 'jidan'),
  chandan_jindu: eaten,
  chishi_endtime: Math.ceil(eatsUntil / 1000),
})

export const alternatives = defineAlternatives({
  // The real service may confirm a meal without sending the chicken's new state.
  'POST /app?r=yangji/weiyang': (response) => void (response.data = null),
})

export default defineServices({
  'POST /app?r=yangji/getGameinfo': needsPlayer(({ player }) => {
    const data: ChickenInfo = {
      ...chickenState(player),
      chandan_siliao_num: chickenRules.perEgg,
      LingquArr: bubblesCollectedToday(player.memberId, 'adsiliao'),
      chuopaopao_num: dailyGameRewards.bubble,
      headimg: playerProfileOf(player).headimg,
    }
    return gameResponse(data)
  }),
  'POST /app?r=yangji/adsiliao': needsPlayer(({ body, player: { memberId } }) => {
    // The result must be truthy to count, so a bubble numbered 0 would be refused.
    const bubble = findCollectableBubble(memberId, 'adsiliao', body.adid)
    if (!bubble) throw refuseGame('这份粮食已经领过啦')
    // A check tells whether the bubble can be collected. It has to return before the transaction
    // is added, or asking would already collect the feed.
    if (body.type === 'check') return gameResponse()
    addGameTransaction(memberId, 'siliao', dailyGameRewards.bubble, ['adsiliao', '收集粮食', bubble])
    return gameResponse({ siliao: gameBalanceOf(memberId, 'siliao') }, `获得${dailyGameRewards.bubble}g粮食`)
  }),
  'POST /app?r=yangji/weiyang': needsPlayer(({ player }) => {
    const { memberId, eatsUntil } = player
    // Any value but 0 means that a meal is going on. This comes before the feed is compared, so an
    // eating chicken gives this message even when feed is short.
    if (eatsUntil) throw refuseGame('小鸡正在吃饭，等一会儿再喂吧')
    if (gameBalanceOf(memberId, 'siliao') < chickenRules.meal)
      throw refuseGame(`粮食不足${chickenRules.meal}g，先去做任务吧`)
    // Counted before the chicken is fed, so that the limit is compared with earlier meals. Once it
    // is reached, feeding still works but earns nothing.
    const isPaid = gameTransactionsToday(memberId, 'weiyang').length < dailyGameRewards.mealsPaid
    feedChicken(player)
    // Booked before the response is built, so the feed shown there already includes the reward.
    if (isPaid) addGameTransaction(memberId, 'siliao', dailyGameRewards.meal, ['yj_daka', '喂养小鸡奖励'])
    return gameResponse(
      chickenState(player),
      isPaid ? `小鸡吃上饭啦，奖励${dailyGameRewards.meal}g粮食` : '小鸡吃上饭啦',
    )
  }),

  'POST /app?r=yangji/renwuState': needsPlayer(({ player: { memberId } }) => {
    // `is_liulanShop` turns to 1 once this count reaches the daily limit.
    const browsed = gameTransactionsToday(memberId, 'liulan_shop').length
    const data: ChickenTaskState = {
      is_yjsign: gameTransactionsToday(memberId, 'yj_sign').length,
      yj_sign_siliao_num: dailyGameRewards.sign,
      yj_daka_siliao_num: dailyGameRewards.meal,
      yj_dakaCishu: gameTransactionsToday(memberId, 'yj_daka').length,
      yj_daka_cishu: dailyGameRewards.mealsPaid,
      yj_liulan_siliao_num: browseReward.amount,
      is_liulanShop: browsed < browseReward.perDay ? 0 : 1,
      yj_liulan_count: browsed,
      yj_liulan_day_limit: browseReward.perDay,
    }
    return gameResponse(data)
  }),
  'POST /app?r=yangji/sign': needsPlayer(({ player: { memberId } }) => {
    if (gameTransactionsToday(memberId, 'yj_sign').length) throw refuseGame('今天已经签到过啦')
    addGameTransaction(memberId, 'siliao', dailyGameRewards.sign, ['yj_sign', '每日签到'])
    // This call reports success with the code 0 instead of the default 200.
    return gameResponse(
      { siliao_num: gameBalanceOf(memberId, 'siliao') },
      `签到成功，获得${dailyGameRewards.sign}g粮食`,
      0,
    )
  }),
})
