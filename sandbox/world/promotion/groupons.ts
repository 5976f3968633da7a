import { randomBytes } from 'node:crypto'
import { captainGroupStatuses, captainGroupTargets } from '@/api/codes/neighbours'
import { HermesType, type HermesTypeOf } from '@/api/codes/promotion'
import { productByName } from '../goods/goods'
import { day, hour, now, currentPeriodOfDays, startOfDay } from '../tools/clock'
import { toCents, total, toYuan } from '../tools/money'
import { nextId, table } from '../tools/table'
import type { Order, OrderLine } from '../order/orders'

/**
 * Neighbours' purchase. All orders through the same captain's link form a `CaptainGroup`. Example: if the group orders
 * for ¥300 in all, the goods are sent together, or else the orders are cancelled.
 */
export interface Groupon {
  id: number
  /** `communityPickup`: buyers collect the goods at a station. `communityDelivery`: the goods are delivered. */
  subType: HermesTypeOf<'communityPickup' | 'communityDelivery'>
  title: string
  productIds: number[]
  /** Fraction of the ordinary price that remains to be paid. 0.75 means 25 % off. */
  factor: number
  /** Length of the neighbours' purchase in days. When it ends, it starts anew. */
  days: number
  /**
   * Number of days between each announcement and the start. If missing, the next round starts without an announcement.
   */
  startsIn?: number
  /** Time at which the neighbours' purchase was first announced. */
  announcedAt?: number
  /** Way of sending the goods. 0: all together after the end of the purchase, 1 or 2: each order by itself. */
  distribution: 0 | 1 | 2
  /**
   * Target in yuan (`rule` 1) or in orders (`rule` 2) that a captain's group has to reach. If each order is sent by
   * itself, each order has to reach the target.
   */
  target?: { rule: (typeof captainGroupTargets)[keyof typeof captainGroupTargets]; value: number }
  /** Whether captains' own stations are excluded, so that goods are picked up at the retailer's stations only. */
  isForShops?: boolean
  joined: number
  endedAt?: number
}

const productIdsNamed = (names: string) => names.split(' ').map((name) => productByName(name).id)

export const groupons = table<Groupon>('groupons', () => [
  {
    id: 2900001,
    subType: HermesType.communityPickup,
    title: '清晨鲜蔬家庭装，家门口自提',
    productIds: productIdsNamed('普罗旺斯西红柿 云南水果玉米 上海青 有机西蓝花 沙地胡萝卜'),
    factor: 0.75,
    days: 5,
    distribution: 0,
    target: { rule: captainGroupTargets.amount, value: 300 },
    joined: 1286,
  },
  {
    id: 2900002,
    subType: HermesType.communityDelivery,
    title: '产地直发水果箱，邻居们都在拼',
    productIds: productIdsNamed('赣南脐橙 烟台红富士苹果 云南香蕉 海南贵妃芒'),
    factor: 0.78,
    days: 6,
    distribution: 0,
    target: { rule: captainGroupTargets.orders, value: 5 },
    joined: 2410,
  },
  {
    id: 2900003,
    subType: HermesType.communityPickup,
    title: '农家土鸡蛋与黑猪肉，门店自提更新鲜',
    productIds: productIdsNamed('农家散养土鸡蛋 黑猪五花肉 生鲜鸡大腿'),
    factor: 0.8,
    days: 7,
    distribution: 0,
    target: { rule: captainGroupTargets.orders, value: 3 },
    isForShops: true,
    joined: 743,
  },
  {
    id: 2900004,
    subType: HermesType.communityDelivery,
    title: '鲜花到家，满额起送',
    productIds: productIdsNamed('卡罗拉红玫瑰 郁金香鲜花 向日葵花束'),
    factor: 0.72,
    days: 4,
    distribution: 1,
    target: { rule: captainGroupTargets.amount, value: 39 },
    joined: 388,
  },
  {
    id: 2900005,
    subType: HermesType.communityPickup,
    title: '根茎菜囤货团，耐放又实惠',
    productIds: productIdsNamed('云南红皮黄心土豆 六鳌蜜薯 沙地胡萝卜'),
    factor: 0.7,
    days: 8,
    distribution: 2,
    joined: 951,
  },
  {
    id: 2900006,
    subType: HermesType.communityPickup,
    title: '周末火锅食材团',
    productIds: productIdsNamed('鲜香菇 金乡紫皮大蒜 内蒙古羔羊排'),
    factor: 0.75,
    days: 3,
    startsIn: 1,
    announcedAt: startOfDay() + 10 * hour,
    distribution: 0,
    target: { rule: captainGroupTargets.amount, value: 500 },
    joined: 0,
  },
  {
    id: 2900007,
    subType: HermesType.communityDelivery,
    title: '浆果尝鲜季，冷链到家',
    productIds: productIdsNamed('丹东99草莓 云南高原蓝莓 夏黑葡萄'),
    factor: 0.8,
    days: 4,
    startsIn: 2,
    announcedAt: startOfDay() + 10 * hour,
    distribution: 0,
    joined: 0,
  },
])

/** Returns the neighbours' purchase, running or announced, in which a product is sold. */
export const findGrouponSelling = (productId: number) =>
  groupons.find((groupon) => groupon.productIds.includes(productId) && grouponStatusOf(groupon) < 6)
export const grouponById = (id: unknown) => groupons.find((groupon) => groupon.id === Number(id))

function plannedPeriodOf({ days, startsIn = 0, announcedAt = 0 }: Groupon) {
  if (!startsIn) return currentPeriodOfDays(days)
  const length = (startsIn + days) * day
  const rounds = Math.max(0, Math.floor((now() - announcedAt) / length))
  const startTime = announcedAt + rounds * length + startsIn * day
  return { startTime, endTime: startTime + days * day }
}

export function grouponPeriodOf(groupon: Groupon) {
  const span = plannedPeriodOf(groupon)
  const { endedAt = 0 } = groupon
  return endedAt >= span.startTime ? { ...span, endTime: endedAt } : span
}

/**
 * Returns the period in which the goods arrive if they are sent together, or `undefined` if each order is sent by
 * itself. For the goods of an order, pass its captain's group, since the next round of the purchase may have begun.
 */
export function grouponArrivalPeriodOf(groupon: Groupon, { endTime }: { endTime: number } = grouponPeriodOf(groupon)) {
  if (groupon.distribution) return undefined
  const end = startOfDay(endTime)
  return { from: end + day + 9 * hour, until: end + 2 * day + 20 * hour }
}

/** Returns the status of the neighbours' purchase: 2 (announced), 4 (started) or 6 (ended). */
export function grouponStatusOf(groupon: Groupon) {
  const { startTime, endTime } = grouponPeriodOf(groupon)
  if (now() < startTime) return 2
  return now() < endTime ? 4 : 6
}

/**
 * All orders of a neighbours' purchase that came through the same captain. When the purchase starts anew, new groups
 * are formed.
 */
export interface CaptainGroup {
  id: number
  /** Code of the captain's group. Carts and orders call it `hermesOrderCode`. */
  code: string
  grouponId: number
  /** Member id of the captain. 0 means that the group consists of all buyers without a captain. */
  memberId: number
  openedAt: number
  endTime: number
  /** Result of the captain's group. 1: succeeded, 2: failed. Missing until this is decided. */
  outcome?: 1 | 2
}

/** Codes of the demo captain's groups. There are demo orders for all of them except `missed`. */
export const demoCaptainGroupCodes = {
  reached: 'G202601',
  missed: 'G202602',
  open: 'G202603',
  sent: 'G202604',
} as const

export const captainGroups = table<CaptainGroup>('captain-groups', () => {
  const [first, second] = groupons
  const fields = { memberId: 10002, openedAt: now() - 12 * day }
  return [
    {
      ...fields,
      id: 1,
      code: demoCaptainGroupCodes.reached,
      grouponId: first.id,
      endTime: now() - 7 * day,
      outcome: 1,
    },
    {
      ...fields,
      id: 2,
      code: demoCaptainGroupCodes.missed,
      grouponId: second.id,
      endTime: now() - 6 * day,
      outcome: 2,
    },
    { ...fields, id: 3, code: demoCaptainGroupCodes.sent, grouponId: first.id, endTime: now() - 28 * hour, outcome: 1 },
    {
      ...fields,
      id: 4,
      code: demoCaptainGroupCodes.open,
      grouponId: first.id,
      endTime: grouponPeriodOf(first).endTime,
    },
  ]
})

export const captainGroupByCode = (code: unknown) => captainGroups.find((group) => group.code === code)

/**
 * Returns the captain's group with this code. `undefined` if it belongs to another neighbours' purchase or has ended.
 */
export const findOpenCaptainGroup = (code: unknown, grouponId: unknown) =>
  captainGroups.find((group) => group.code === code && group.grouponId === Number(grouponId) && group.endTime > now())

/**
 * Returns the captain's open group for a neighbours' purchase, or creates it. If the purchase hasn't started yet, the
 * group opens with it.
 */
export function findOrOpenCaptainGroup(groupon: Groupon, memberId: number): CaptainGroup {
  const { startTime, endTime } = grouponPeriodOf(groupon)
  const earlier = captainGroups.find(
    (group) => group.grouponId === groupon.id && group.memberId === memberId && group.endTime === endTime,
  )
  if (earlier) return earlier
  const group = {
    id: nextId(captainGroups),
    code: `G${randomBytes(8).toString('hex')}`,
    grouponId: groupon.id,
    memberId,
    openedAt: Math.max(now(), startTime),
    endTime,
  }
  captainGroups.push(group)
  return group
}

/**
 * Ends a neighbours' purchase early. Without an `outcome`, each captain's group succeeds or fails as it would at the
 * planned end.
 */
export function endGroupon(groupon: Groupon, outcome?: CaptainGroup['outcome']) {
  groupon.endedAt = now()
  for (const group of captainGroups)
    if (group.grouponId === groupon.id && group.endTime > now())
      Object.assign(group, { endTime: groupon.endedAt, outcome })
}

/**
 * Returns the order lines that count for this captain's group. Other lines may count for other captains, if the buyer
 * has followed their links, too.
 */
const linesForCaptainGroup = ({ code }: CaptainGroup, { lines, hermesOrderCode }: Order): OrderLine[] =>
  lines.filter((line) => (line.hermesOrderCode ?? hermesOrderCode) === code)

export const captainGroupsOf = (order: Order) =>
  captainGroups.filter((group) => linesForCaptainGroup(group, order).length)

/** Returns the orders that count for the group: those that are paid and not cancelled. */
export const paidOrdersOfCaptainGroup = (group: CaptainGroup, orders: Order[]) =>
  orders.filter((order) => order.paidAt && !order.cancelledAt && linesForCaptainGroup(group, order).length)

/** Returns the amount that the order adds to the group, in cents. Refunds are subtracted. */
export const amountForCaptainGroup = (group: CaptainGroup, order: Order) =>
  total(linesForCaptainGroup(group, order).map(({ price, num, refunded = 0 }) => toCents(price) * num - refunded))

/**
 * Returns the status of a captain's group: 0 (open), 1 (succeeded) or 2 (failed). The result is saved after the end and
 * doesn't change any more.
 */
export function captainGroupStatusOf(group: CaptainGroup, orders: Order[]): 0 | 1 | 2 {
  if (group.outcome) return group.outcome
  if (now() < group.endTime) return 0
  const joined = paidOrdersOfCaptainGroup(group, orders)
  const { distribution, target } = grouponById(group.grouponId)!
  const reached =
    target?.rule === captainGroupTargets.amount
      ? toYuan(total(joined.map((order) => amountForCaptainGroup(group, order))))
      : joined.length
  group.outcome =
    distribution || reached >= (target?.value ?? 1) ? captainGroupStatuses.succeeded : captainGroupStatuses.failed
  return group.outcome
}

/**
 * Whether the goods still have to wait for the group's success, since the neighbours' purchase sends them all together.
 */
export const doesGroupBlockShipping = (group: CaptainGroup, orders: Order[]) =>
  !grouponById(group.grouponId)!.distribution && captainGroupStatusOf(group, orders) !== captainGroupStatuses.succeeded
