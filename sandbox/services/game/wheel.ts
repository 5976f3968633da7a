/*
 * Runs the prize wheel, where each turn costs one egg. A turn books the cost and the prize as two
 * transactions with the same action, and the list of prizes won is later read from them by their
 * positive amounts. Prizes that are switched off are neither shown nor drawn.
 */
import { randomInt } from 'node:crypto'
import type { WheelPrize as ShownPrize, WheelPrizeRecord } from '@/api/game'
import { gameResponse, needsPlayer, refuseGame } from './game-service'
import { defineServices } from '../../service'
import {
  addGameTransaction,
  gameBalanceOf,
  gameTransactionsOf,
  givePoints,
  timeText,
  total,
  wheelPrizes,
} from '../../world'

const activePrizes = () => wheelPrizes.filter(({ isOff }) => !isOff)

function drawPrize() {
  const prizes = activePrizes()
  let lot = randomInt(total(prizes.map(({ chance }) => chance)))
  // Subtracts the chances in turn until the lot falls below 0. With chances 50, 30 and 20, a lot
  // of 60 becomes 10, then -20, and wins the second prize. The lot is smaller than the sum, so
  // some prize matches.
  return prizes.find(({ chance }) => (lot -= chance) < 0)!
}

export default defineServices({
  'POST /app?r=zhuanpan/zhuanpanConfig': needsPlayer(() =>
    gameResponse(activePrizes().map(({ id, name, icon, goods }): ShownPrize => ({ id, name, icon, type: goods ?? 0 }))),
  ),
  'POST /app?r=zhuanpan/playReward': needsPlayer(({ player: { memberId } }) => {
    if (gameBalanceOf(memberId, 'jidan') < 1) throw refuseGame('鸡蛋不足，先去喂小鸡吧')
    const { id, name, goods = 'jifen', amount } = drawPrize()
    addGameTransaction(memberId, 'jidan', -1, ['zhuanpan', '拼手气一次'])
    addGameTransaction(memberId, goods, amount, ['zhuanpan', name])
    // A prize without `goods` counts as points. These are also credited through `givePoints`,
    // beside the line in the game's transactions.
    if (goods === 'jifen') givePoints(memberId, amount, '拼手气奖励')
    return gameResponse({ id })
  }),
  'POST /app?r=zhuanpan/myPrizelist': needsPlayer(({ player: { memberId } }) => {
    const won = gameTransactionsOf(memberId).filter((line) => line.action === 'zhuanpan' && line.amount > 0)
    const rows = won.toReversed().map(({ text, at }): WheelPrizeRecord => ({ content: text, addtime: timeText(at) }))
    return gameResponse(rows, '', 0)
  }),
})
