import { HermesType } from '@/api/codes/promotion'
import { deliveryTimeTypes } from '@/api/codes/order'
import type { Offer } from '../goods/price'
import type { PreSale } from '../order/orders'
import { day, hour, now, spanOf, startOfDay } from '../tools/clock'
import { goodsNamed, goodsOf, isOrdinary, products, type Product } from '../goods/goods'
import { luck, luckyNumber } from '../tools/luck'
import { toCents, roundYuan, totalNum } from '../tools/money'
import { table } from '../tools/table'
import { campaigns, runningCampaigns, type Campaign } from './campaigns'
import { grouponOf, grouponSpan, grouponStatus, type Groupon } from './groupons'

export interface Promotion {
  id: number
  /** One of `HermesType`, as its sub-type. */
  type: number
  subType: number
  title: string
  tag: string
  startTime: number
  endTime: number
  /** What is left of the price. */
  factor: number
  productIds: number[]
  /** Pieces of each SKU at this price. */
  stock: number
  /** How many of them one member may have. */
  perMember?: number
  /** Further pieces are sold at the ordinary price. */
  sellsMore?: boolean
  /** Of a pre-sale: who changes their mind gets the deposit back. */
  returnsDeposit?: boolean
  /** Members that a group needs. */
  groupSize?: number
}

const named = (...names: string[]) => names.map((name) => goodsNamed(name).id)

/** Sold before they are there. */
const withDeposit = named('阳澄湖大闸蟹')
const withSafeDeposit = named('65英寸4K电视')
const paidWhole = named('流心奶黄月饼')
/** Everybody knows already what they will cost. */
const announced = named('青春版5G手机')
const cheaperByTwo = named('静音闹钟')
const oneForEach = named('软式排球')
/** Stories count on them: what luck gives changes by the hour. */
const steady = named(
  '长条紫茄子',
  '徐闻凤梨',
  '直筒牛仔裤',
  '印花纯棉T恤',
  '定制手机壳',
  '麦饭石不粘平底锅',
  '手工鱼灯',
  '鲜奶草莓蛋糕',
  '桌面水培绿萝',
)
const withoutOthers = new Set([
  ...withDeposit,
  ...withSafeDeposit,
  ...paidWhole,
  ...announced,
  ...cheaperByTwo,
  ...oneForEach,
  ...steady,
])

const some = (fraction: number, ...keys: string[]) =>
  products
    .filter((product) => isOrdinary(product) && !withoutOthers.has(product.id))
    .filter(({ id }) => luck(...keys, id) < fraction)
    .map(({ id }) => id)

const ofSeason = some(0.15, 'discount')

/** Discounts and pre-sales; each is followed by the next of its kind. */
export const promotions = (): Promotion[] => [
  {
    id: 1400001,
    type: HermesType.discount,
    subType: 1401,
    title: '换季特惠',
    tag: '特惠价',
    ...spanOf(15),
    factor: 0.85,
    productIds: ofSeason,
    stock: 500,
  },
  {
    id: 1400002,
    type: HermesType.discount,
    subType: 1401,
    title: '新品首发',
    tag: '首发价',
    startTime: startOfDay() + 2 * day + 10 * hour,
    endTime: startOfDay() + 9 * day,
    factor: 0.9,
    productIds: announced,
    stock: 300,
  },
  {
    id: 1400003,
    type: HermesType.discount,
    subType: 1401,
    title: '前两件特惠',
    tag: '特惠价',
    ...spanOf(15),
    factor: 0.8,
    productIds: cheaperByTwo,
    stock: 500,
    perMember: 2,
    sellsMore: true,
  },
  {
    id: 1400004,
    type: HermesType.discount,
    subType: 1401,
    title: '每人限购一件',
    tag: '尝鲜价',
    ...spanOf(15),
    factor: 0.5,
    productIds: oneForEach,
    stock: 500,
    perMember: 1,
  },
  {
    id: 1900001,
    type: HermesType.preSale,
    subType: HermesType.preSaleDeposit,
    title: '定金预售',
    tag: '预售价',
    ...spanOf(10),
    factor: 0.88,
    productIds: withDeposit,
    stock: 800,
  },
  {
    id: 1900003,
    type: HermesType.preSale,
    subType: HermesType.preSaleDeposit,
    title: '定金可退预售',
    tag: '预售价',
    ...spanOf(10),
    factor: 0.88,
    productIds: withSafeDeposit,
    stock: 800,
    returnsDeposit: true,
  },
  {
    id: 1900002,
    type: HermesType.preSale,
    subType: HermesType.preSaleWhole,
    title: '全款预售',
    tag: '预售价',
    ...spanOf(12),
    factor: 0.8,
    productIds: paidWhole,
    stock: 800,
  },
]

/** When the seckills of a day start; each lasts until the next one. */
const seckillHours = [0, 8, 10, 14, 18, 20, 22]

const seckillsByStart = new Map<number, Promotion>()

function seckillFrom(startTime: number, endTime: number) {
  const id = 1_500_000_000 + startTime / hour
  const seckill = seckillsByStart.get(startTime) ?? {
    id,
    type: HermesType.seckill,
    subType: 1501,
    title: '限时秒杀',
    tag: '秒杀价',
    startTime,
    endTime,
    factor: 0.7,
    productIds: some(0.08, 'seckill', String(id)),
    stock: 60,
    perMember: 5,
  }
  seckillsByStart.set(startTime, seckill)
  return seckill
}

/** The running seckill, and those that follow it within a day. */
export function seckills(): Promotion[] {
  const starts = [0, 1, 2].flatMap((days) => seckillHours.map((at) => startOfDay() + days * day + at * hour))
  const running = starts.findLastIndex((start) => start <= now())
  return seckillHours.map((_, place) => seckillFrom(starts[running + place], starts[running + place + 1]))
}

const campaignWords = {
  [HermesType.groupBuy]: { title: '天天拼团', tag: '拼团价' },
  [HermesType.bargain]: { title: '砍价拿货', tag: '砍价' },
  [HermesType.trial]: { title: '试用中心', tag: '试用价' },
}

const fromCampaign = ({ id, type, subType, productId, price, days, groupSize }: Campaign): Promotion => ({
  id,
  type,
  subType: subType ?? type + 1,
  ...campaignWords[type],
  ...spanOf(days),
  factor: price / products.find((product) => product.id === productId)!.skus[0].price,
  productIds: [productId],
  stock: 200,
  perMember: type === HermesType.bargain || type === HermesType.trial ? 1 : undefined,
  groupSize,
})

const fromGroupon = (groupon: Groupon): Promotion => ({
  ...groupon,
  type: HermesType.communityGroup,
  title: '社区团购',
  tag: '团购价',
  ...grouponSpan(groupon),
  stock: 200,
})

export const isRunning = ({ startTime, endTime }: { startTime: number; endTime: number }) =>
  startTime <= now() && now() < endTime

/**
 * What is on for a product: a pre-sale before a seckill, group buying and a discount. Bargains, trials, what a
 * neighbourhood buys and seckills to come count only where the shopper has come for one, by its id.
 */
export function promotionOf({ id }: Product, hermesId?: unknown): Promotion | undefined {
  const own = campaigns.filter(({ productId }) => productId === id)
  const asked = own.find((campaign) => campaign.id === Number(hermesId))
  if (asked) return fromCampaign(asked)
  const groupon = grouponOf(hermesId)
  if (groupon?.productIds.includes(id) && grouponStatus(groupon) < 6) return fromGroupon(groupon)
  const [preSales, discounts] = [HermesType.preSale, HermesType.discount].map((type) =>
    promotions().filter((promotion) => promotion.type === type),
  )
  const groups = own.filter(({ type }) => type === HermesType.groupBuy).map(fromCampaign)
  const [running, ...coming] = seckills()
  const askedSeckill = coming.filter((seckill) => seckill.id === Number(hermesId))
  const all = [...preSales, running, ...askedSeckill, ...groups, ...discounts]
  return all.find(({ productIds }) => productIds.includes(id))
}

/** Groups have to wait while a product is sold at another price. */
export const groupOffers = () =>
  runningCampaigns(HermesType.groupBuy).filter(
    ({ id, productId }) => promotionOf(goodsOf(productId)!.product)?.id === id,
  )

/** What members have had of a promotion: pieces bought, bargains begun, trials asked for. */
export const promotionUses = table<{ promotionId: number; skuId: number; memberId: number; num: number }>(
  'promotion-uses',
  () => [],
)

export const soldAt = (promotion: Promotion, skuId: number) =>
  (promotion.startTime > now() ? 0 : luckyNumber(0, promotion.stock - 1, 'promotion-sold', promotion.id, skuId)) +
  totalNum(promotionUses.filter((use) => use.promotionId === promotion.id && use.skuId === skuId))

/** Who has taken part in a campaign, long before and lately. */
export const joinedOf = ({ id, joined }: Campaign | Groupon) =>
  joined + totalNum(promotionUses.filter(({ promotionId }) => promotionId === id))

/** How many pieces the member may still have at this price. */
export function quotaOf({ id, perMember }: Promotion, memberId?: number) {
  if (perMember === undefined) return undefined
  const own = promotionUses.filter((use) => use.promotionId === id && use.memberId === memberId)
  return Math.max(0, perMember - totalNum(own))
}

/** Deposit and balance of a pre-sale at this price. */
export function preSaleTerms({ subType, endTime, returnsDeposit }: Promotion, price: number) {
  const deposit = Math.ceil(price * 0.1)
  const depositSwell = deposit * 2
  const delivery = { deliveryTime: endTime + 5 * day, deliveryTimeType: deliveryTimeTypes.untilDay }
  if (subType === HermesType.preSaleWhole) return { deposit: price, depositEndTime: endTime, ...delivery }
  return {
    deposit,
    depositRefundable: Number(!!returnsDeposit),
    depositSwell,
    depositSwellDiscount: depositSwell - deposit,
    depositEndTime: endTime,
    balanceDue: roundYuan(price - depositSwell),
    balanceDueStartTime: endTime + hour,
    balanceDueEndTime: endTime + 3 * day,
    deliveryTimeType: deliveryTimeTypes.afterPayment,
    deliveryOfAfterPaymentDay: 3,
  }
}

/** What an order keeps of them for so many pieces; nothing where all is paid at once. */
export function heldPreSale(offer: Offer, num: number): PreSale | undefined {
  const terms = preSaleTerms(offer, offer.price)
  if (!('balanceDue' in terms)) return undefined
  const all = (yuan = 0) => toCents(yuan) * num
  return {
    price: all(offer.price),
    deposit: all(terms.deposit),
    swell: all(terms.depositSwell),
    balance: all(terms.balanceDue),
    from: terms.balanceDueStartTime!,
    until: terms.balanceDueEndTime!,
    sentWithin: terms.deliveryOfAfterPaymentDay!,
    returnsDeposit: offer.returnsDeposit,
  }
}

/** Who wants to be told when a seckill starts. */
export const seckillReminders = table<{ memberId: number; seckillId: number; productId: number }>(
  'seckill-reminders',
  () => [],
)
