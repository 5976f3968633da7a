import type { ChickenInfo, ChickenTaskState } from '@/api/game'
import { gameResponse, needsPlayer, refuseGame } from './call'
import { defineAlternatives, services } from '../../service'
import {
  addGameTransaction,
  browseReward,
  claimedBubbles,
  daily,
  doneToday,
  feedHen,
  gameCount,
  hen,
  openBubble,
  profileOf,
  type Player,
} from '../../world'

const henState = ({ memberId, eaten, eatsUntil }: Player) => ({
  siliao: gameCount(memberId, 'siliao'),
  jidan: gameCount(memberId, 'jidan'),
  chandan_jindu: eaten,
  chishi_endtime: Math.ceil(eatsUntil / 1000),
})

export const alternatives = defineAlternatives({
  // The service may confirm a meal without sending the new state.
  'POST /app?r=yangji/weiyang': (response) => void (response.data = null),
})

export default services({
  'POST /app?r=yangji/getGameinfo': needsPlayer(({ player }) => {
    const data: ChickenInfo = {
      ...henState(player),
      chandan_siliao_num: hen.perEgg,
      LingquArr: claimedBubbles(player.memberId, 'adsiliao'),
      chuopaopao_num: daily.bubble,
      headimg: profileOf(player).headimg,
    }
    return gameResponse(data)
  }),
  'POST /app?r=yangji/adsiliao': needsPlayer(({ body, player: { memberId } }) => {
    const bubble = openBubble(memberId, 'adsiliao', body.adid)
    if (!bubble) throw refuseGame('这份粮食已经领过啦')
    if (body.type === 'check') return gameResponse()
    addGameTransaction(memberId, 'siliao', daily.bubble, ['adsiliao', '收集粮食', bubble])
    return gameResponse({ siliao: gameCount(memberId, 'siliao') }, `获得${daily.bubble}g粮食`)
  }),
  'POST /app?r=yangji/weiyang': needsPlayer(({ player }) => {
    const { memberId, eatsUntil } = player
    if (eatsUntil) throw refuseGame('小鸡正在吃饭，等一会儿再喂吧')
    if (gameCount(memberId, 'siliao') < hen.meal) throw refuseGame(`粮食不足${hen.meal}g，先去做任务吧`)
    const isPaid = doneToday(memberId, 'weiyang').length < daily.mealsPaid
    feedHen(player)
    if (isPaid) addGameTransaction(memberId, 'siliao', daily.meal, ['yj_daka', '喂养小鸡奖励'])
    return gameResponse(henState(player), isPaid ? `小鸡吃上饭啦，奖励${daily.meal}g粮食` : '小鸡吃上饭啦')
  }),

  'POST /app?r=yangji/renwuState': needsPlayer(({ player: { memberId } }) => {
    const browsed = doneToday(memberId, 'liulan_shop').length
    const data: ChickenTaskState = {
      is_yjsign: doneToday(memberId, 'yj_sign').length,
      yj_sign_siliao_num: daily.sign,
      yj_daka_siliao_num: daily.meal,
      yj_dakaCishu: doneToday(memberId, 'yj_daka').length,
      yj_daka_cishu: daily.mealsPaid,
      yj_liulan_siliao_num: browseReward.amount,
      is_liulanShop: browsed < browseReward.perDay ? 0 : 1,
      yj_liulan_count: browsed,
      yj_liulan_day_limit: browseReward.perDay,
    }
    return gameResponse(data)
  }),
  'POST /app?r=yangji/sign': needsPlayer(({ player: { memberId } }) => {
    if (doneToday(memberId, 'yj_sign').length) throw refuseGame('今天已经签到过啦')
    addGameTransaction(memberId, 'siliao', daily.sign, ['yj_sign', '每日签到'])
    return gameResponse({ siliao_num: gameCount(memberId, 'siliao') }, `签到成功，获得${daily.sign}g粮食`, 0)
  }),
})
