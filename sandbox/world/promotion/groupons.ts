import { randomBytes } from 'node:crypto'
import { groupStatuses, groupTargets } from '@/api/codes/neighbours'
import { HermesType, type HermesTypeOf } from '@/api/codes/promotion'
import { goodsNamed } from '../goods/goods'
import { day, hour, now, spanOf, startOfDay } from '../tools/clock'
import { toCents, total, toYuan } from '../tools/money'
import { nextId, table } from '../tools/table'
import type { Order, OrderLine } from '../order/orders'

/** Several goods that a neighbourhood buys together. */
export interface Groupon {
  id: number
  /** Picked up at a station, or delivered. */
  subType: HermesTypeOf<'communityPickup' | 'communityDelivery'>
  title: string
  productIds: number[]
  /** What is left of the price. */
  factor: number
  /** How long it runs until it starts anew. */
  days: number
  /** Each time it is announced so many days before it starts, the first time from then on. */
  startsIn?: number
  announcedAt?: number
  /** 0: all goods go out together once it is over; else each order by itself. */
  distribution: 0 | 1 | 2
  /** From so many yuan (1) or orders (2) on. */
  target?: { rule: (typeof groupTargets)[keyof typeof groupTargets]; value: number }
  /** Captains' own stations take no part. */
  isForShops?: boolean
  joined: number
  endedAt?: number
}

const named = (names: string) => names.split(' ').map((name) => goodsNamed(name).id)

export const groupons = table<Groupon>('groupons', () => [
  {
    id: 2900001,
    subType: HermesType.communityPickup,
    title: '清晨鲜蔬家庭装，家门口自提',
    productIds: named('普罗旺斯西红柿 云南水果玉米 上海青 有机西蓝花 沙地胡萝卜'),
    factor: 0.75,
    days: 5,
    distribution: 0,
    target: { rule: groupTargets.amount, value: 300 },
    joined: 1286,
  },
  {
    id: 2900002,
    subType: HermesType.communityDelivery,
    title: '产地直发水果箱，邻居们都在拼',
    productIds: named('赣南脐橙 烟台红富士苹果 云南香蕉 海南贵妃芒'),
    factor: 0.78,
    days: 6,
    distribution: 0,
    target: { rule: groupTargets.orders, value: 5 },
    joined: 2410,
  },
  {
    id: 2900003,
    subType: HermesType.communityPickup,
    title: '农家土鸡蛋与黑猪肉，门店自提更新鲜',
    productIds: named('农家散养土鸡蛋 黑猪五花肉 生鲜鸡大腿'),
    factor: 0.8,
    days: 7,
    distribution: 0,
    target: { rule: groupTargets.orders, value: 3 },
    isForShops: true,
    joined: 743,
  },
  {
    id: 2900004,
    subType: HermesType.communityDelivery,
    title: '鲜花到家，满额起送',
    productIds: named('卡罗拉红玫瑰 郁金香鲜花 向日葵花束'),
    factor: 0.72,
    days: 4,
    distribution: 1,
    target: { rule: groupTargets.amount, value: 39 },
    joined: 388,
  },
  {
    id: 2900005,
    subType: HermesType.communityPickup,
    title: '根茎菜囤货团，耐放又实惠',
    productIds: named('云南红皮黄心土豆 六鳌蜜薯 沙地胡萝卜'),
    factor: 0.7,
    days: 8,
    distribution: 2,
    joined: 951,
  },
  {
    id: 2900006,
    subType: HermesType.communityPickup,
    title: '周末火锅食材团',
    productIds: named('鲜香菇 金乡紫皮大蒜 内蒙古羔羊排'),
    factor: 0.75,
    days: 3,
    startsIn: 1,
    announcedAt: startOfDay() + 10 * hour,
    distribution: 0,
    target: { rule: groupTargets.amount, value: 500 },
    joined: 0,
  },
  {
    id: 2900007,
    subType: HermesType.communityDelivery,
    title: '浆果尝鲜季，冷链到家',
    productIds: named('丹东99草莓 云南高原蓝莓 夏黑葡萄'),
    factor: 0.8,
    days: 4,
    startsIn: 2,
    announcedAt: startOfDay() + 10 * hour,
    distribution: 0,
    joined: 0,
  },
])

/** The one that a product is sold in, running or to come. */
export const grouponWith = (productId: number) =>
  groupons.find((groupon) => groupon.productIds.includes(productId) && grouponStatus(groupon) < 6)
export const grouponOf = (id: unknown) => groupons.find((groupon) => groupon.id === Number(id))

function plannedSpan({ days, startsIn = 0, announcedAt = 0 }: Groupon) {
  if (!startsIn) return spanOf(days)
  const length = (startsIn + days) * day
  const rounds = Math.max(0, Math.floor((now() - announcedAt) / length))
  const startTime = announcedAt + rounds * length + startsIn * day
  return { startTime, endTime: startTime + days * day }
}

export function grouponSpan(groupon: Groupon) {
  const span = plannedSpan(groupon)
  const { endedAt = 0 } = groupon
  return endedAt >= span.startTime ? { ...span, endTime: endedAt } : span
}

/** When what goes out together leaves, or can be picked up: from the third day on. */
export function goodsComeAt(groupon: Groupon) {
  if (groupon.distribution) return undefined
  const end = startOfDay(grouponSpan(groupon).endTime)
  return { from: end + day + 9 * hour, until: end + 2 * day + 20 * hour }
}

/** 2 to come, 4 running, 6 over. */
export function grouponStatus(groupon: Groupon) {
  const { startTime, endTime } = grouponSpan(groupon)
  if (now() < startTime) return 2
  return now() < endTime ? 4 : 6
}

/** What neighbours buy of an activity through one captain. */
export interface CaptainGroup {
  id: number
  /** Known to carts and orders as `hermesOrderCode`. */
  code: string
  grouponId: number
  /** The captain; 0: of all who buy without one. */
  memberId: number
  openedAt: number
  endTime: number
  /** How it ended: 1 with enough orders, 2 without. */
  outcome?: 1 | 2
}

/** Of the sample captain; past orders count for them. */
export const pastGroups = { reached: 'G202601', missed: 'G202602', open: 'G202603', sent: 'G202604' } as const

export const captainGroups = table<CaptainGroup>('captain-groups', () => {
  const [first, second] = groupons
  const own = { memberId: 10002, openedAt: now() - 12 * day }
  return [
    { ...own, id: 1, code: pastGroups.reached, grouponId: first.id, endTime: now() - 7 * day, outcome: 1 },
    { ...own, id: 2, code: pastGroups.missed, grouponId: second.id, endTime: now() - 6 * day, outcome: 2 },
    { ...own, id: 3, code: pastGroups.sent, grouponId: first.id, endTime: now() - 28 * hour, outcome: 1 },
    { ...own, id: 4, code: pastGroups.open, grouponId: first.id, endTime: grouponSpan(first).endTime },
  ]
})

export const captainGroupOf = (code: unknown) => captainGroups.find((group) => group.code === code)

/** An invitation counts for its own activity, as long as that runs. */
export const openGroupOf = (code: unknown, grouponId: unknown) =>
  captainGroups.find((group) => group.code === code && group.grouponId === Number(grouponId) && group.endTime > now())

/** A captain has one open group for an activity, however often it is shared; before the start it waits for that. */
export function openCaptainGroup(groupon: Groupon, memberId: number): CaptainGroup {
  const { startTime, endTime } = grouponSpan(groupon)
  const known = captainGroups.find(
    (group) => group.grouponId === groupon.id && group.memberId === memberId && group.endTime === endTime,
  )
  if (known) return known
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

/** The operator's: groups end with their activity, by what they have reached unless the outcome is told. */
export function endGroupon(groupon: Groupon, outcome?: CaptainGroup['outcome']) {
  groupon.endedAt = now()
  for (const group of captainGroups)
    if (group.grouponId === groupon.id && group.endTime > now())
      Object.assign(group, { endTime: groupon.endedAt, outcome })
}

/** What the order has sold for this captain: the buyer may have followed the links of several. */
const linesFor = ({ code }: CaptainGroup, { lines, hermesOrderCode }: Order): OrderLine[] =>
  lines.filter((line) => (line.hermesOrderCode ?? hermesOrderCode) === code)

export const captainGroupsOf = (order: Order) => captainGroups.filter((group) => linesFor(group, order).length)

/** Of all orders, those that are paid and neither cancelled nor given back. */
export const joinedOrders = (group: CaptainGroup, orders: Order[]) =>
  orders.filter((order) => order.paidAt && !order.cancelledAt && linesFor(group, order).length)

/** In cents. */
export const amountIn = (group: CaptainGroup, order: Order) =>
  total(linesFor(group, order).map(({ price, num, refundedCash = 0 }) => toCents(price) * num - refundedCash))

/** 0 open, 1 succeeded, 2 failed; once it is over, that stays. */
export function captainGroupStatus(group: CaptainGroup, orders: Order[]): 0 | 1 | 2 {
  if (group.outcome) return group.outcome
  if (now() < group.endTime) return 0
  const joined = joinedOrders(group, orders)
  const { distribution, target } = grouponOf(group.grouponId)!
  const reached =
    target?.rule === groupTargets.amount ? toYuan(total(joined.map((order) => amountIn(group, order)))) : joined.length
  group.outcome = distribution || reached >= (target?.value ?? 1) ? groupStatuses.succeeded : groupStatuses.failed
  return group.outcome
}

/** What goes out together waits until the group has succeeded. */
export const holdsGoods = (group: CaptainGroup, orders: Order[]) =>
  !grouponOf(group.grouponId)!.distribution && captainGroupStatus(group, orders) !== 1
