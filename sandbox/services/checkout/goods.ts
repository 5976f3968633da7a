import { businessTypes } from '@/api/codes/cart'
import { checkoutRefusals } from '@/api/codes/checkout'
import type { OrderLine } from '@/api/checkout'
import { bargainStatuses, collageStatuses, hermesStatuses, HermesType } from '@/api/codes/promotion'
import { presellStatus } from '@/api/codes/order'
import { tickedValues } from '../cart/value'
import { chosenGoods, type Choice, type ChosenGoods } from '../../choice'
import { Refusal } from '../../service'
import {
  awardOf,
  bargainRange,
  bargains,
  bargainStatus,
  buyingGroups,
  combos,
  exchangesLeft,
  goodsOf,
  groupStatus,
  openGroupOf,
  isCard,
  liveWith,
  openPrize,
  orderOf,
  piecesAtPrice,
  pointsPriceOf,
  preSaleStatus,
  preSaleTerms,
  priceOf,
  toCents,
  total,
  totalNum,
  type Checkout,
  type Member,
  type Offer,
  type Price,
  type Product,
  type Promotion,
  type Sku,
  type WantedGoods,
} from '../../world'

/**
 * Types of promotions whose price counts only in a checkout of their own kind. The keys are these kinds. For an
 * exception, see `kindFor`.
 */
const campaignTypes: Record<number, number> = {
  [businessTypes.communityGroup]: HermesType.communityGroup,
  [businessTypes.trial]: HermesType.trial,
  [businessTypes.deposit]: HermesType.preSale,
  [businessTypes.bargain]: HermesType.bargain,
  [businessTypes.groupBuy]: HermesType.groupBuy,
}

export const isOfCampaign = (kind: number) => kind in campaignTypes

/** Returns the kind of checkout that charges a promotion's price. */
export function kindFor({ type, subType }: Partial<Promotion> = {}) {
  // Pre-sales that are paid in full at once are bought in an ordinary checkout.
  const found =
    subType !== HermesType.preSaleWhole && Object.keys(campaignTypes).find((kind) => campaignTypes[+kind] === type)
  return found ? Number(found) : businessTypes.alone
}

const withoutCoupons = new Set<number>([businessTypes.points, businessTypes.balance, businessTypes.pickingCard])

/**
 * Whether coupons, discount codes, deals and the member's own balances can lower the price. They can't for cards, which
 * can be spent like money, nor in checkouts with prices of their own: campaigns, purchases with points or a picking
 * card, and the balance of a pre-sale. Lists, carts and checkouts all follow this rule.
 */
export const allowsCoupons = (kind: number, ...products: Product[]) =>
  !isOfCampaign(kind) && !withoutCoupons.has(kind) && !products.some(isCard)

/**
 * Whether coupons can lower the price of a product in a promotion. Always possible for group purchases, since the same
 * goods are also sold to single buyers at the ordinary price.
 */
export const canBuyWithCoupons = (product: Product, promotion?: Promotion) =>
  allowsCoupons(promotion?.type === HermesType.groupBuy ? businessTypes.alone : kindFor(promotion), product)

/** Goods of a checkout, with their product in the shop and their current price. */
export interface Goods {
  wanted: WantedGoods
  product: Product
  sku: Sku
  price: Price
  contents: ChosenGoods
  promotion?: Offer
  /** Price in cents of one piece, without extras and other chosen goods. */
  own: number
  /** Price in cents of one piece, with all that was chosen for it. */
  each: number
  amount: number
  points: number
  preSale?: ReturnType<typeof preSaleTerms>
  /**
   * Whether these pieces exceed the limit of a promotion. The pieces within the limit are on another line, at a lower
   * price.
   */
  isBeyond?: boolean
}

/** Makes a refusal that stops the checkout. The message is in two fields, since the app reads either of them. */
export const stop = (code: string, message: string, data?: unknown) =>
  new Refusal({ code, message, errorMessage: message, data })

const row = ({ product, sku }: Pick<Goods, 'product' | 'sku'>) => ({
  mpId: sku.id,
  mpName: product.name,
  mainPictureUrl: sku.picture,
})

const numbers = (list: { storeMpId?: unknown; refMpId?: unknown }[] = []) =>
  list.map(({ refMpId, storeMpId }) => Number(refMpId ?? storeMpId))

function choiceOf({ mainHermesId, ingredientList, children }: OrderLine): Choice {
  const extras = numbers(ingredientList)
  const combo = combos.find(({ id }) => id === Number(mainHermesId))
  if (combo) {
    const parts = (children ?? []).map(({ storeMpId, num }) => ({ skuId: Number(storeMpId), num: Number(num) }))
    return { combo: { id: combo.id, parts } }
  }
  return {
    extras: extras.length ? extras.toSorted() : undefined,
    parts: children?.length ? numbers(children).toSorted() : undefined,
  }
}

/** Returns the pre-sale order whose balance can be paid now. Throws a refusal if it can't. */
export function balanceOrder(code: unknown, { id }: Member) {
  const order = orderOf(code)
  if (order?.memberId !== id || preSaleStatus(order) !== presellStatus.balanceDue)
    throw stop(checkoutRefusals.purchaseOver, '尾款暂不能支付，请在“我的订单”中查看')
  return order
}

/**
 * Returns the goods that the request names. If it names none, returns the checked lines of the cart. For the balance of
 * a pre-sale, returns the goods of its order.
 */
export function wantedGoods(body: Record<string, any>, kind: number, member: Member): WantedGoods[] {
  if (kind === businessTypes.balance)
    return balanceOrder(body.orderCode, member).lines.map((line) => ({
      ...line,
      itemId: line.id,
      isOfCart: false,
    }))
  if (!body.mpList) {
    return tickedValues(member, kind, body.storeId)
      .filter(
        ({ line }) => kind !== businessTypes.communityGroup || line.campaignId === Number(body.communityGroupHermesId),
      )
      .map(({ line }) => ({ ...line, itemId: line.id, isOfCart: true }))
  }
  return [body.mpList].flat().map((line: OrderLine, index) => {
    const { product, sku = product?.skus[0] } = goodsOf(line.storeMpId ?? line.mpId) ?? {}
    const num = Number(line.num)
    if (!sku) throw stop(checkoutRefusals.goodsGone, '您购买的商品已失效')
    if (!(Number.isInteger(num) && num > 0)) throw stop(checkoutRefusals.goodsRefused, '请选择购买数量')
    const campaignId = Number(line.mainHermesId ?? body.communityGroupHermesId) || undefined
    const hermesOrderCode = openGroupOf(body.hermesOrderCode, campaignId)?.code
    const prizeId = kind === businessTypes.prize ? Number(line.refId) : undefined
    return {
      ...choiceOf(line),
      itemId: index + 1,
      skuId: sku.id,
      num,
      campaignId,
      hermesOrderCode,
      prizeId,
      liveId: liveWith(product!, line.liveId)?.id,
      isOfCart: false,
    }
  })
}

/** Returns the price of one piece without extras. It depends on the kind of checkout. */
function ownPrice(
  checkout: Checkout,
  { wanted, product, sku, price }: { wanted: WantedGoods; product: Product; sku: Sku; price: Price },
): Pick<Goods, 'own' | 'points' | 'promotion'> {
  const { promotion, pays } = price
  if (checkout.kind === businessTypes.balance) {
    const line = orderOf(checkout.balanceOf)!.lines.find(({ skuId }) => skuId === sku.id)!
    return { own: toCents(line.price), points: 0 }
  }
  if (checkout.kind === businessTypes.points) {
    const inPoints = pointsPriceOf(product)
    if (!inPoints) throw stop(checkoutRefusals.purchaseOver, '该商品不能用积分兑换')
    return { own: toCents(inPoints.amount), points: inPoints.point }
  }
  if (checkout.kind === businessTypes.prize) {
    const draw = openPrize(wanted.prizeId, checkout.memberId)
    if (!draw || totalNum(checkout.goods) !== 1 || awardOf(draw).productId !== product.id)
      throw stop(checkoutRefusals.purchaseOver, '该奖品已领取或已失效')
    return { own: 0, points: 0 }
  }
  const type = campaignTypes[checkout.kind]
  if (type === undefined && promotion?.subType === HermesType.preSaleDeposit)
    throw stop(checkoutRefusals.purchaseOver, '预售商品请先支付定金')
  if (type === undefined)
    return { own: toCents(pays), points: 0, promotion: promotion?.price === pays ? promotion : undefined }
  if (checkout.kind === businessTypes.bargain) return { own: toCents(bargainPrice(checkout, wanted)), points: 0 }
  if (promotion?.type !== type || promotion.status !== hermesStatuses.running)
    throw stop(checkoutRefusals.purchaseOver, '活动已结束，请重新选择商品')
  if (checkout.groupCode) checkGroup(checkout, promotion)
  return { own: toCents(promotion.price), points: 0, promotion }
}

/** Returns the price that a member's friends have bargained for. It is valid for one piece and for one order. */
function bargainPrice({ bargainId, memberId, goods }: Checkout, { skuId }: WantedGoods) {
  const bargain = bargains.find((bargain) => bargain.id === bargainId && bargain.memberId === memberId)
  if (!bargain || bargainStatus(bargain) !== bargainStatuses.succeeded)
    throw stop(checkoutRefusals.purchaseOver, '还没有砍到底价，暂不能下单')
  if (bargain.orderCode) throw stop(checkoutRefusals.purchaseOver, '该砍价商品已下单，请在“我的订单”中查看')
  const range = bargainRange(bargain)
  if (totalNum(goods) !== 1 || skuId !== range.skuId)
    throw stop(checkoutRefusals.purchaseOver, '只能购买砍价时选择的商品')
  return range.lowest
}

/** Refuses a member who joins a buying group that is complete or over, or that they have joined before. */
function checkGroup({ groupCode, memberId }: Checkout, { id }: Offer) {
  const group = buyingGroups.find(({ code, campaignId }) => code === groupCode && campaignId === id)
  if (!group || groupStatus(group) !== collageStatuses.forming)
    throw stop(checkoutRefusals.purchaseOver, '该团已满员或已结束，您可以重新开团')
  if (group.memberIds.includes(memberId)) throw stop(checkoutRefusals.purchaseOver, '您已在该团中，快邀请好友参团吧')
}

function find(checkout: Checkout, wanted: WantedGoods, areaCode: unknown, member: Member): Goods {
  const { product, sku } = goodsOf(wanted.skuId)!
  const price = priceOf(product, sku!, areaCode, member, isOfCampaign(checkout.kind) ? wanted.campaignId : undefined)
  const found = { wanted, product, sku: sku!, price }
  if (product.isOffSale) throw stop(checkoutRefusals.goodsGone, '您购买的商品已失效', [row(found)])
  try {
    const contents = chosenGoods(product, sku!, wanted, areaCode)
    const { own, ...terms } = ownPrice(checkout, found)
    const { extras, parts, comboParts, combo } = contents
    const each = combo
      ? total(comboParts.map(({ price, num }) => toCents(price) * num))
      : own + total([...extras.map(({ price }) => toCents(price)), ...parts.map(({ extra }) => toCents(extra))])
    const preSale =
      terms.promotion?.type === HermesType.preSale ? preSaleTerms(terms.promotion, terms.promotion.price) : undefined
    return {
      ...found,
      ...terms,
      contents,
      promotion: combo ? undefined : terms.promotion,
      own: combo ? toCents(comboParts[0].price) : own,
      each,
      amount: each * wanted.num,
      preSale,
    }
  } catch (error) {
    // Code 1: the chosen extras, parts or combo goods can't be bought like this, for example since some are no longer
    // sold. All other errors are passed on.
    if (!(error instanceof Refusal) || error.response.code !== '1') throw error
    throw stop(wanted.combo ? checkoutRefusals.comboGone : checkoutRefusals.goodsRefused, error.message, [row(found)])
  }
}

/**
 * Splits a line with more pieces than a promotion allows. The pieces beyond the limit get a line of their own, at the
 * ordinary price.
 */
function splitByPrice(one: Goods): Goods[] {
  const { wanted, price, promotion, own, each } = one
  const num = promotion ? piecesAtPrice(price, wanted.num) : wanted.num
  const rest = wanted.num - num
  if (!rest) return [one]
  const dearer = toCents(price.sale) - own
  return [
    { ...one, wanted: { ...wanted, num }, amount: each * num },
    {
      ...one,
      wanted: { ...wanted, num: rest },
      promotion: undefined,
      own: own + dearer,
      each: each + dearer,
      amount: (each + dearer) * rest,
      isBeyond: true,
    },
  ]
}

/** Returns the number of pieces on all lines that `isAlike` accepts. */
const piecesBy = (goods: Goods[], isAlike: (one: Goods) => boolean) =>
  totalNum(goods.filter(isAlike).map(({ wanted }) => wanted))

/** Finds the goods of a checkout with their current prices. Throws a refusal if some of them can't be bought. */
export function findGoods(checkout: Checkout, areaCode: unknown, member: Member): Goods[] {
  const goods = checkout.goods.flatMap((wanted) => splitByPrice(find(checkout, wanted, areaCode, member)))
  if (!goods.length) throw stop(checkoutRefusals.purchaseOver, '请先选择要购买的商品')
  const [{ product: first }] = goods
  if (goods.some(({ product }) => (isCard(product) || isCard(first)) && product.kind !== first.kind))
    throw stop(checkoutRefusals.purchaseOver, '电子卡需要单独购买，请分开结算')
  // The goods of a pre-sale were reserved with its deposit, so stock and limits needn't be checked.
  if (checkout.kind === businessTypes.balance) return goods
  const check = (code: string, message: string, isRefused: (one: Goods) => boolean) => {
    const refused = goods.filter(isRefused)
    if (refused.length) throw stop(code, message, refused.map(row))
  }
  check(checkoutRefusals.notSoldThere, '您购买的商品在当前区域不可售', ({ price }) => !price.canDeliver)
  check(
    checkoutRefusals.tooFewThere,
    '您购买的商品在当前区域库存不足',
    ({ sku, price, contents, promotion, wanted }) => {
      const pieces = piecesBy(goods, (other) => other.sku === sku)
      return pieces > Math.min(price.stock, promotion?.left ?? Infinity) || wanted.num > contents.stock
    },
  )
  // A bargain was counted towards the purchase limit when it began.
  if (checkout.kind !== businessTypes.bargain)
    check(checkoutRefusals.goodsRefused, '您购买的商品超出限购数量', ({ promotion }) => {
      const pieces = piecesBy(goods, (other) => other.promotion?.id === promotion?.id)
      return pieces > (promotion?.quota ?? Infinity)
    })
  if (checkout.kind === businessTypes.points)
    check(checkoutRefusals.goodsRefused, '您兑换的商品超出限兑数量', ({ product }) => {
      const pieces = piecesBy(goods, (other) => other.product === product)
      return pieces > (exchangesLeft(product, member.id) ?? Infinity)
    })
  return goods
}
