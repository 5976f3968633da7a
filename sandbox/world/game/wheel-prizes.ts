import { emojiPictureUrl } from '../../pictures/picture-urls'
import { table } from '../tools/table'
import type { GameGoods } from './game-transactions'

export interface WheelPrize {
  id: number
  name: string
  icon: string
  /** Kind of goods that the player wins. If missing, this field of the wheel wins nothing. */
  goods?: GameGoods
  amount: number
  /** Probability of the prize, in percent. */
  chance: number
  /** Whether the staff has removed the prize from the wheel. */
  isOff?: boolean
}

const makeWheelPrize = (
  id: number,
  name: string,
  emoji: string,
  chance: number,
  goods?: GameGoods,
  amount = 0,
): WheelPrize => ({
  id,
  name,
  icon: emojiPictureUrl(emoji),
  goods,
  amount,
  chance,
})

export const wheelPrizes = table<WheelPrize>(
  'wheel-prizes',
  () => [
    makeWheelPrize(1, '50g粮食', '🌾', 22, 'siliao', 50),
    makeWheelPrize(2, '5积分', '🪙', 16, 'jifen', 5),
    makeWheelPrize(3, '谢谢参与', '🍀', 14),
    makeWheelPrize(4, '双黄蛋', '🥚', 12, 'jidan', 2),
    makeWheelPrize(5, '100g粮食', '🌽', 14, 'siliao', 100),
    makeWheelPrize(6, '20积分', '💰', 8, 'jifen', 20),
    makeWheelPrize(7, '再接再厉', '🍃', 12),
    makeWheelPrize(8, '66积分', '🎁', 2, 'jifen', 66),
  ],
  { isKept: false },
)
