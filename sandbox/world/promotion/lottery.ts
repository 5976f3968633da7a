import { emojiPicture } from '../../pictures/addresses'
import { day, startOfDay } from '../tools/clock'
import { table } from '../tools/table'

export interface Award {
  id: number
  /** 1 goods, 2 points, 3 another prize, 4 none. */
  type: number
  name: string
  points?: number
  picture: string
  /** Of all draws, in percent. */
  chance: number
  /** How many are there; nothing for as many as are won. */
  stock?: number
}

export interface Lottery {
  id: number
  startTime: number
  endTime: number
  rules: string
  awards: Award[]
  freeDraws: number
  /** Points for a draw after the free ones. */
  cost: number
  drawsPerDay: number
  drawsInAll: number
  /** For whoever wins nothing. */
  consolation: number
}

const award = (id: number, type: number, name: string, emoji: string, chance: number, own: Partial<Award> = {}) => ({
  id,
  type,
  name,
  picture: emojiPicture(emoji),
  chance,
  ...own,
})

export const lotteries = table<Lottery>('lotteries', () => [
  {
    id: 1700001,
    startTime: startOfDay() - day,
    endTime: startOfDay() + 30 * day,
    rules: '<p>每天有1次免费抽奖机会，之后每次消耗50积分。</p><p>实物奖品将在活动结束后7天内寄出。</p>',
    awards: [
      award(1, 1, '主动降噪耳机', '🎧', 1, { stock: 3 }),
      award(2, 2, '10积分', '🪙', 30, { points: 10 }),
      award(3, 3, '香薰蜡烛', '🕯️', 4, { stock: 50 }),
      award(4, 4, '谢谢参与', '🍀', 25),
      award(5, 2, '100积分', '💰', 8, { points: 100 }),
      award(6, 1, '抱抱小熊公仔', '🧸', 2, { stock: 20 }),
      award(7, 2, '50积分', '⭐', 18, { points: 50 }),
      award(8, 3, '鲜花一束', '💐', 12, { stock: 100 }),
    ],
    freeDraws: 1,
    cost: 50,
    drawsPerDay: 10,
    drawsInAll: 100,
    consolation: 5,
  },
])

export interface Draw {
  lotteryId: number
  memberId: number
  awardId: number
  drawnAt: number
  isFree: boolean
}

export const draws = table<Draw>('draws', () => [], { isKept: true })
