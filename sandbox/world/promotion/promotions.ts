import { HermesType } from '@/api/codes/promotion'
import { deliveryTimeTypes } from '@/api/codes/order'
import type { AppliedPromotion } from '../goods/price'
import type { PreSale } from '../order/orders'
import { day, hour, now, currentPeriodOfDays, startOfDay } from '../tools/clock'
import { productByName, productAndSkuById, isOrdinaryProduct, products, type Product } from '../goods/goods'
import { seededRandom, seededInteger } from '../tools/seeded-random'
import { toCents, roundYuan, totalPieces } from '../tools/money'
import { table } from '../tools/table'
import { campaigns, campaignsOfType, type Campaign } from './campaigns'
import { grouponById, grouponPeriodOf, grouponStatusOf, type Groupon } from './groupons'

/**
 * Promotion that lowers the price of products, such as a discount, a flash sale or a pre-sale. A `Campaign` and a
 * `Groupon` are converted to this form, too.
 */
export interface Promotion {
  id: number
  /** Type of promotion: one of `HermesType`. */
  type: number
  /**
   * Sub-type of the promotion, such as `HermesType.preSaleDeposit`. `HermesType` contains those that matter to the app.
   */
  subType: number
  title: string
  tag: string
  startTime: number
  endTime: number
  /** Fraction of the ordinary price that remains to be paid. 0.85 means 15 % off. */
  factor: number
  productIds: number[]
  /** Number of pieces of each SKU that can be sold at this price, including those already sold. */
  stock: number
  /**
   * Number of pieces that one member can buy in the promotion, of all its products together. If missing, there is no
   * limit.
   */
  perMember?: number
  /** Whether a member can buy further pieces at the ordinary price. */
  sellsMore?: boolean
  /** Whether the deposit of a pre-sale is refunded if the shopper cancels. */
  returnsDeposit?: boolean
  groupSize?: number
}

const productIdsNamed = (...names: string[]) => names.map((name) => productByName(name).id)

/** Products in a pre-sale whose deposit isn't refunded. */
const withDeposit = productIdsNamed('阳澄湖大闸蟹')
/** Products in a pre-sale whose deposit is refunded if the shopper cancels. */
const withRefundableDeposit = productIdsNamed('65英寸4K电视')
/** Products in a pre-sale that is paid in full at once. */
const paidWhole = productIdsNamed('流心奶黄月饼')
/** Products whose discount is shown before it starts. */
const announced = productIdsNamed('青春版5G手机')
const firstTwoDiscounted = productIdsNamed('静音闹钟')
const onePerMember = productIdsNamed('软式排球')
/**
 * Products without flash sales and discounts, since tests rely on their prices. Flash sales change the prices of other
 * products during the day.
 */
const steadilyPriced = productIdsNamed(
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
const excludedProductIds = new Set([
  ...withDeposit,
  ...withRefundableDeposit,
  ...paidWhole,
  ...announced,
  ...firstTwoDiscounted,
  ...onePerMember,
  ...steadilyPriced,
])

const pickProductIds = (fraction: number, ...keys: string[]) =>
  products
    .filter((product) => isOrdinaryProduct(product) && !excludedProductIds.has(product.id))
    .filter(({ id }) => seededRandom(...keys, id) < fraction)
    .map(({ id }) => id)

const seasonalProductIds = pickProductIds(0.15, 'discount')

/** Returns the discounts and pre-sales, running or announced. Those that are running start anew when they end. */
export const discountsAndPreSales = (): Promotion[] => [
  {
    id: 1400001,
    type: HermesType.discount,
    subType: 1401,
    title: '换季特惠',
    tag: '特惠价',
    ...currentPeriodOfDays(15),
    factor: 0.85,
    productIds: seasonalProductIds,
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
    ...currentPeriodOfDays(15),
    factor: 0.8,
    productIds: firstTwoDiscounted,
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
    ...currentPeriodOfDays(15),
    factor: 0.5,
    productIds: onePerMember,
    stock: 500,
    perMember: 1,
  },
  {
    id: 1900001,
    type: HermesType.preSale,
    subType: HermesType.preSaleDeposit,
    title: '定金预售',
    tag: '预售价',
    ...currentPeriodOfDays(10),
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
    ...currentPeriodOfDays(10),
    factor: 0.88,
    productIds: withRefundableDeposit,
    stock: 800,
    returnsDeposit: true,
  },
  {
    id: 1900002,
    type: HermesType.preSale,
    subType: HermesType.preSaleWhole,
    title: '全款预售',
    tag: '预售价',
    ...currentPeriodOfDays(12),
    factor: 0.8,
    productIds: paidWhole,
    stock: 800,
  },
]

/** Hours at which the flash sales of a day start. Each lasts until the next one starts. */
const seckillHours = [0, 8, 10, 14, 18, 20, 22]

const seckillsByStart = new Map<number, Promotion>()

function findOrMakeSeckill(startTime: number, endTime: number) {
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
    productIds: pickProductIds(0.08, 'seckill', String(id)),
    stock: 60,
    perMember: 5,
  }
  seckillsByStart.set(startTime, seckill)
  return seckill
}

/** Returns the running flash sale and the six after it, which start within a day. */
export function currentAndNextSeckills(): Promotion[] {
  const starts = [0, 1, 2].flatMap((days) =>
    seckillHours.map((startHour) => startOfDay() + days * day + startHour * hour),
  )
  const running = starts.findLastIndex((start) => start <= now())
  return seckillHours.map((_, index) => findOrMakeSeckill(starts[running + index], starts[running + index + 1]))
}

const campaignWords = {
  [HermesType.groupBuy]: { title: '天天拼团', tag: '拼团价' },
  [HermesType.bargain]: { title: '砍价拿货', tag: '砍价' },
  [HermesType.trial]: { title: '试用中心', tag: '试用价' },
}

const promotionFromCampaign = ({ id, type, subType, productId, price, days, groupSize }: Campaign): Promotion => ({
  id,
  type,
  subType: subType ?? type + 1,
  ...campaignWords[type],
  ...currentPeriodOfDays(days),
  factor: price / products.find((product) => product.id === productId)!.skus[0].price,
  productIds: [productId],
  stock: 200,
  perMember: type === HermesType.bargain || type === HermesType.trial ? 1 : undefined,
  groupSize,
})

const promotionFromGroupon = (groupon: Groupon): Promotion => ({
  ...groupon,
  type: HermesType.communityGroup,
  title: '社区团购',
  tag: '团购价',
  ...grouponPeriodOf(groupon),
  stock: 200,
})

export const isRunning = ({ startTime, endTime }: { startTime: number; endTime: number }) =>
  startTime <= now() && now() < endTime

/**
 * Returns the promotion that applies to a product. If several could apply, the first of this list does:
 * - the campaign or neighbours' purchase with the id `hermesId`, from which the shopper has opened the product
 * - pre-sale
 * - flash sale
 * - group purchase
 * - discount
 *
 * Bargains, trials, neighbours' purchases and coming flash sales never apply without their id.
 */
export function promotionOf({ id }: Product, hermesId?: unknown): Promotion | undefined {
  const campaignsForProduct = campaigns.filter(({ productId }) => productId === id)
  const requestedCampaign = campaignsForProduct.find((campaign) => campaign.id === Number(hermesId))
  if (requestedCampaign) return promotionFromCampaign(requestedCampaign)
  const groupon = grouponById(hermesId)
  if (groupon?.productIds.includes(id) && grouponStatusOf(groupon) < 6) return promotionFromGroupon(groupon)
  const [preSales, discounts] = [HermesType.preSale, HermesType.discount].map((type) =>
    discountsAndPreSales().filter((promotion) => promotion.type === type),
  )
  const groups = campaignsForProduct.filter(({ type }) => type === HermesType.groupBuy).map(promotionFromCampaign)
  const [running, ...coming] = currentAndNextSeckills()
  const requestedSeckill = coming.filter((seckill) => seckill.id === Number(hermesId))
  const all = [...preSales, running, ...requestedSeckill, ...groups, ...discounts]
  return all.find(({ productIds }) => productIds.includes(id))
}

/**
 * Returns the group purchases that are open now. A group purchase is left out while another promotion applies to its
 * product.
 */
export const runningGroupPurchases = () =>
  campaignsOfType(HermesType.groupBuy).filter(
    ({ id, productId }) => promotionOf(productAndSkuById(productId)!.product)?.id === id,
  )

/**
 * Pieces that members have bought in promotions. For bargains and trials, there is a row for each bargain that was
 * begun and each trial that was requested.
 */
export const promotionUses = table<{ promotionId: number; skuId: number; memberId: number; num: number }>(
  'promotion-uses',
  () => [],
)

export const soldPieceCountIn = (promotion: Promotion, skuId: number) =>
  (promotion.startTime > now() ? 0 : seededInteger(0, promotion.stock - 1, 'promotion-sold', promotion.id, skuId)) +
  totalPieces(promotionUses.filter((use) => use.promotionId === promotion.id && use.skuId === skuId))

/**
 * Returns the number of participants that a promotion shows: the invented ones, plus the pieces that members have
 * bought in this promotion.
 */
export const participantCountOf = ({ id, joined }: Campaign | Groupon) =>
  joined + totalPieces(promotionUses.filter(({ promotionId }) => promotionId === id))

/** Returns how many pieces the member can still buy in the promotion, or `undefined` if there is no limit. */
export function remainingQuotaOf({ id, perMember }: Promotion, memberId?: number) {
  if (perMember === undefined) return undefined
  const purchases = promotionUses.filter((use) => use.promotionId === id && use.memberId === memberId)
  return Math.max(0, perMember - totalPieces(purchases))
}

/** Returns the deposit, the balance and the dates of a pre-sale, for one piece at this price in yuan. */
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

/**
 * Returns the terms of a pre-sale as an order keeps them: in cents, for all pieces. `undefined` if everything is paid
 * at once.
 */
export function preSaleTermsForOrder(offer: AppliedPromotion, num: number): PreSale | undefined {
  const terms = preSaleTerms(offer, offer.price)
  if (!('balanceDue' in terms)) return undefined
  const centsForAllPieces = (yuan = 0) => toCents(yuan) * num
  return {
    price: centsForAllPieces(offer.price),
    deposit: centsForAllPieces(terms.deposit),
    swell: centsForAllPieces(terms.depositSwell),
    balance: centsForAllPieces(terms.balanceDue),
    from: terms.balanceDueStartTime!,
    until: terms.balanceDueEndTime!,
    sentWithin: terms.deliveryOfAfterPaymentDay!,
    returnsDeposit: offer.returnsDeposit,
  }
}

export const seckillReminders = table<{ memberId: number; seckillId: number; productId: number }>(
  'seckill-reminders',
  () => [],
)
