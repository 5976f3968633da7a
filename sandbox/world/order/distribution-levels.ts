import { productByName, type Product } from '../goods/goods'
import { membersInvitedBy, approvedDistributorOf } from '../member/distributors'
import { totalYuan } from '../tools/money'
import { isLineReturnedOrRefunded, netRevenueOf } from './order-money'
import { orders, ordersOf, type Order } from './orders'

/** Targets for a level of distributors. Reaching one of them is enough. */
interface LevelTargets {
  /** Amount in yuan that the distributor has spent. */
  spent: number
  /** Amount in yuan that others have paid for orders on the distributor's recommendation. */
  promoted: number
  /**
   * Amount in yuan that the distributor's team has spent: the members whom the distributor has invited, and all whom
   * they have invited in turn.
   */
  team: number
  /** Number of members whom the distributor has invited. */
  invited: number
  /**
   * Numbers of distributors whom the distributor has invited, by their level. Reaching one of the numbers is enough.
   */
  levels: Record<number, number>
  /** Products of which buying one is enough to reach the level. */
  goods: Product[]
}

export const distributorLevels: { name: string; targets?: LevelTargets }[] = [
  { name: '铜牌' },
  {
    name: '银牌',
    targets: {
      spent: 5000,
      promoted: 10_000,
      team: 20_000,
      invited: 10,
      levels: { 1: 2 },
      goods: ['云朵布艺沙发', '青春版5G手机'].map(productByName),
    },
  },
  {
    name: '金牌',
    targets: {
      spent: 30_000,
      promoted: 50_000,
      team: 80_000,
      invited: 30,
      levels: { 1: 5, 2: 4 },
      goods: ['Air14轻薄笔记本', '65英寸4K电视'].map(productByName),
    },
  },
  {
    name: '钻石',
    targets: {
      spent: 100_000,
      promoted: 200_000,
      team: 300_000,
      invited: 100,
      levels: { 2: 10, 3: 5 },
      goods: ['家用4K摄像机', '初级双板滑雪套装'].map(productByName),
    },
  },
]

/**
 * Buying one of these products is enough to become a distributor. So is having spent `spendingToBecomeDistributor`
 * yuan, or simply having registered.
 */
export const goodsToBecomeDistributor = [
  '五常稻花香大米',
  '麦饭石不粘平底锅',
  '全棉四件套',
  '主动降噪耳机',
  '明前龙井茶',
].map(productByName)
export const spendingToBecomeDistributor = 500

const isPaidAndNotCancelled = ({ paidAt, cancelledAt }: Order) => !!paidAt && !cancelledAt

/** Returns the amount in yuan that a member has paid for orders in money, minus refunds. */
export const moneySpentBy = (memberId: number) => netRevenueOf(ordersOf(memberId).filter(isPaidAndNotCancelled))

export const hasBoughtOneOf = (memberId: number, goods: Product[]) =>
  ordersOf(memberId)
    .filter(isPaidAndNotCancelled)
    .some((order) =>
      order.lines.some(
        (line) => goods.some(({ id }) => id === line.productId) && !isLineReturnedOrRefunded(order, line),
      ),
    )

const salesPromotedBy = (memberId: number) =>
  netRevenueOf(
    orders.filter(
      (order) =>
        isPaidAndNotCancelled(order) &&
        order.earnings?.some((one) => one.memberId === memberId && one.account === 'commission'),
    ),
  )

/**
 * Returns the amount in yuan that a member's team has spent: the members whom `inviterId` has invited, and all whom
 * they have invited in turn.
 */
const moneySpentByTeamOf = (inviterId: number): number =>
  totalYuan(membersInvitedBy(inviterId).map(({ memberId }) => moneySpentBy(memberId) + moneySpentByTeamOf(memberId)))

/**
 * Returns how far a member has come with the targets for distributors, and the level that follows from that.
 * `distributorCountAtLevel` returns how many distributors of a level the member has invited.
 */
export function distributorProgress(memberId: number) {
  const invited = membersInvitedBy(memberId)
  const levels = invited
    .filter((one) => approvedDistributorOf(one.memberId))
    .map((one): number => distributorProgress(one.memberId).level)
  const reached = {
    spent: moneySpentBy(memberId),
    promoted: salesPromotedBy(memberId),
    team: moneySpentByTeamOf(memberId),
    invited: invited.length,
    distributorCountAtLevel: (level: number) => levels.filter((one) => one === level).length,
  }
  const isAnyTargetReached = ({ spent, promoted, team, invited, levels, goods }: LevelTargets) =>
    reached.spent >= spent ||
    reached.promoted >= promoted ||
    reached.team >= team ||
    reached.invited >= invited ||
    Object.entries(levels).some(([level, count]) => reached.distributorCountAtLevel(Number(level)) >= count) ||
    hasBoughtOneOf(memberId, goods)
  const level = distributorLevels.findLastIndex(({ targets }) => !targets || isAnyTargetReached(targets)) + 1
  return { ...reached, level }
}
