import { lotteryAwardTypes, prizeStatuses } from '@/api/codes/promotion'
import type { CodeOf } from '@/api/types'
import { emojiPictureUrl } from '../../pictures/picture-urls'
import { productByName } from '../goods/goods'
import { day, now, startOfDay } from '../tools/clock'
import { table } from '../tools/table'

export interface Award {
  id: number
  type: CodeOf<typeof lotteryAwardTypes>
  name: string
  points?: number
  /** Id of the product that is won. It is sent free of charge. */
  productId?: number
  picture: string
  /** Probability in percent that a draw wins this prize. */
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

const makeAward = (
  id: number,
  type: Award['type'],
  name: string,
  emoji: string,
  chance: number,
  fields: Partial<Award> = {},
) => ({
  id,
  type,
  name,
  picture: emojiPictureUrl(emoji),
  chance,
  ...fields,
})

const makeGoodsAward = (id: number, name: string, emoji: string, chance: number, stock: number) =>
  makeAward(id, lotteryAwardTypes.goods, name, emoji, chance, { stock, productId: productByName(name).id })
const makePointsAward = (id: number, amount: number, emoji: string, chance: number) =>
  makeAward(id, lotteryAwardTypes.points, `${amount}积分`, emoji, chance, { points: amount })

const makeAwards = () => [
  makeGoodsAward(1, '主动降噪耳机', '🎧', 1, 3),
  makePointsAward(2, 10, '🪙', 30),
  makeAward(3, lotteryAwardTypes.posted, '香薰蜡烛', '🕯️', 4, { stock: 50 }),
  makeAward(4, lotteryAwardTypes.none, '谢谢参与', '🍀', 25),
  makePointsAward(5, 100, '💰', 8),
  makeGoodsAward(6, '抱抱小熊公仔', '🧸', 2, 20),
  makePointsAward(7, 50, '⭐', 18),
  makeAward(8, lotteryAwardTypes.posted, '鲜花一束', '💐', 12, { stock: 100 }),
]

const makeLottery = (number: number, fields: Partial<Lottery> = {}): Lottery => ({
  id: 1700000 + number,
  startTime: startOfDay() - day,
  endTime: startOfDay() + 30 * day,
  rules: '<p>每天有1次免费抽奖机会，之后每次消耗50积分。</p><p>实物奖品请在中奖后30天内领取。</p>',
  awards: makeAwards(),
  freeDraws: 1,
  cost: 50,
  drawsPerDay: 10,
  drawsInAll: 100,
  consolation: 5,
  ...fields,
})

/** Lotteries of the shop. If a request names none, the first lottery is used. */
export const lotteries = table<Lottery>(
  'lotteries',
  () => [
    makeLottery(1),
    makeLottery(2),
    makeLottery(3),
    makeLottery(4),
    // Lotteries 5 and 6 have wheels with 6 and 10 fields. All others have 8.
    makeLottery(5, { awards: makeAwards().slice(0, 6) }),
    makeLottery(6, {
      awards: [
        ...makeAwards(),
        makePointsAward(9, 20, '🎈', 0),
        makeAward(10, lotteryAwardTypes.posted, '电影票两张', '🎬', 0, { stock: 10 }),
      ],
    }),
    makeLottery(7, { startTime: startOfDay() + day, isAnnounced: true }),
    makeLottery(8, { startTime: startOfDay() + day }),
    makeLottery(9, { endTime: startOfDay() }),
  ],
  { isKept: false },
)

export interface LotteryDraw {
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

export const lotteryDraws = table<LotteryDraw>('draws', () => [])

export const prizeClaimPeriod = 30 * day

export function awardOfDraw({ lotteryId, awardId }: LotteryDraw) {
  return lotteries.find(({ id }) => id === lotteryId)!.awards.find(({ id }) => id === awardId)!
}

export function prizeClaimStatusOf({ claimedAt, drawnAt }: LotteryDraw) {
  if (claimedAt) return prizeStatuses.claimed
  return now() > drawnAt + prizeClaimPeriod ? prizeStatuses.tooLate : prizeStatuses.toClaim
}

export const findClaimablePrize = (id: unknown, memberId: number) =>
  lotteryDraws.find(
    (draw) =>
      draw.id === Number(id) && draw.memberId === memberId && prizeClaimStatusOf(draw) === prizeStatuses.toClaim,
  )
