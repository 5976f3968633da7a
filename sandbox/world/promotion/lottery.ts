import { awardTypes, prizeStatuses } from '@/api/codes/promotion'
import type { CodeOf } from '@/api/types'
import { emojiPicture } from '../../pictures/addresses'
import { goodsNamed } from '../goods/goods'
import { day, now, startOfDay } from '../tools/clock'
import { table } from '../tools/table'

export interface Award {
  id: number
  type: CodeOf<typeof awardTypes>
  name: string
  points?: number
  /** Id of the product that is won. It is sent free of charge. */
  productId?: number
  picture: string
  /** Probability in percent. */
  chance: number
  /** Number of prizes. If missing, there is no limit. */
  stock?: number
}

export interface Lottery {
  id: number
  /** Whether shoppers can open the lottery before it begins. */
  isAnnounced?: boolean
  startTime: number
  endTime: number
  rules: string
  awards: Award[]
  /** Number of free draws per day. */
  freeDraws: number
  /** Price of a draw in points, once the day's free draws are used up. */
  cost: number
  drawsPerDay: number
  drawsInAll: number
  /** Points for a draw that wins nothing. */
  consolation: number
}

const award = (
  id: number,
  type: Award['type'],
  name: string,
  emoji: string,
  chance: number,
  own: Partial<Award> = {},
) => ({
  id,
  type,
  name,
  picture: emojiPicture(emoji),
  chance,
  ...own,
})

const goods = (id: number, name: string, emoji: string, chance: number, stock: number) =>
  award(id, awardTypes.goods, name, emoji, chance, { stock, productId: goodsNamed(name).id })
const points = (id: number, amount: number, emoji: string, chance: number) =>
  award(id, awardTypes.points, `${amount}积分`, emoji, chance, { points: amount })

const prizes = () => [
  goods(1, '主动降噪耳机', '🎧', 1, 3),
  points(2, 10, '🪙', 30),
  award(3, awardTypes.posted, '香薰蜡烛', '🕯️', 4, { stock: 50 }),
  award(4, awardTypes.none, '谢谢参与', '🍀', 25),
  points(5, 100, '💰', 8),
  goods(6, '抱抱小熊公仔', '🧸', 2, 20),
  points(7, 50, '⭐', 18),
  award(8, awardTypes.posted, '鲜花一束', '💐', 12, { stock: 100 }),
]

const lottery = (number: number, own: Partial<Lottery> = {}): Lottery => ({
  id: 1700000 + number,
  startTime: startOfDay() - day,
  endTime: startOfDay() + 30 * day,
  rules: '<p>每天有1次免费抽奖机会，之后每次消耗50积分。</p><p>实物奖品请在中奖后30天内领取。</p>',
  awards: prizes(),
  freeDraws: 1,
  cost: 50,
  drawsPerDay: 10,
  drawsInAll: 100,
  consolation: 5,
  ...own,
})

/** Lotteries. The first is used if a request names none. */
export const lotteries = table<Lottery>(
  'lotteries',
  () => [
    lottery(1),
    lottery(2),
    lottery(3),
    lottery(4),
    // Lotteries 5 and 6 have wheels with 6 and 10 fields. All others have 8.
    lottery(5, { awards: prizes().slice(0, 6) }),
    lottery(6, {
      awards: [...prizes(), points(9, 20, '🎈', 0), award(10, awardTypes.posted, '电影票两张', '🎬', 0, { stock: 10 })],
    }),
    lottery(7, { startTime: startOfDay() + day, isAnnounced: true }),
    lottery(8, { startTime: startOfDay() + day }),
    lottery(9, { endTime: startOfDay() }),
  ],
  { isKept: false },
)

export interface Draw {
  id: number
  lotteryId: number
  memberId: number
  awardId: number
  drawnAt: number
  isFree: boolean
  /** Time at which the member has claimed the prize. */
  claimedAt?: number
  /** Address to which the prize is sent. Missing for products, which are sent with an order. */
  receiver?: { name: string; mobile: string; address: string }
}

export const draws = table<Draw>('draws', () => [])

export const claimWithin = 30 * day

export function awardOf({ lotteryId, awardId }: Draw) {
  return lotteries.find(({ id }) => id === lotteryId)!.awards.find(({ id }) => id === awardId)!
}

export function claimStatus({ claimedAt, drawnAt }: Draw) {
  if (claimedAt) return prizeStatuses.claimed
  return now() > drawnAt + claimWithin ? prizeStatuses.tooLate : prizeStatuses.toClaim
}

/** Returns the member's prize with this id, if it can still be claimed. */
export const openPrize = (id: unknown, memberId: number) =>
  draws.find(
    (draw) => draw.id === Number(id) && draw.memberId === memberId && claimStatus(draw) === prizeStatuses.toClaim,
  )
