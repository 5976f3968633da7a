import { businessTypes } from '@/api/codes/cart'
import { checkoutRefusals } from '@/api/codes/checkout'
import type { OrderLine } from '@/api/checkout'
import { bargainStatuses, collageStatuses, hermesStatuses, HermesType } from '@/api/codes/promotion'
import { presellStatus } from '@/api/codes/order'
import { checkedBuyableLinesOf } from '../cart/priced-lines'
import { findChosenGoods, type GoodsChoice, type ChosenGoods } from '../../chosen-goods'
import { Refusal } from '../../service'
import {
  awardOfDraw,
  bargainPricesOf,
  bargains,
  bargainStatusOf,
  buyingGroups,
  combos,
  pointsPurchasesLeft,
  productAndSkuById,
  buyingGroupStatusOf,
  findOpenCaptainGroup,
  isPrepaidCard,
  findLiveRoomSelling,
  findClaimablePrize,
  orderByCode,
  pieceCountAtPrice,
  pointsPriceOf,
  preSaleStatus,
  preSaleTerms,
  priceOf,
  toCents,
  total,
  totalPieces,
  type Checkout,
  type Member,
  type AppliedPromotion,
  type Price,
  type Product,
  type Promotion,
  type Sku,
  type CheckoutLine,
} from '../../world'

/**
 * Types of promotion that need a kind of checkout of their own, by this kind. In other kinds of checkout, the goods
 * don't have the promotion's price. For an exception, see `checkoutKindFor`.
 */
const campaignTypes: Record<number, number> = {
  [businessTypes.communityGroup]: HermesType.communityGroup,
  [businessTypes.trial]: HermesType.trial,
  [businessTypes.deposit]: HermesType.preSale,
  [businessTypes.bargain]: HermesType.bargain,
  [businessTypes.groupBuy]: HermesType.groupBuy,
}

export const isCampaignCheckout = (kind: number) => kind in campaignTypes

/** Returns the kind of checkout in which goods have this promotion's price: one of its own, or the ordinary one. */
export function checkoutKindFor({ type, subType }: Partial<Promotion> = {}) {
  // Pre-sales that are paid in full at once are bought in an ordinary checkout.
  const found =
    subType !== HermesType.preSaleWhole && Object.keys(campaignTypes).find((kind) => campaignTypes[+kind] === type)
  return found ? Number(found) : businessTypes.alone
}

const kindsWithoutCoupons = new Set<number>([businessTypes.points, businessTypes.balance, businessTypes.pickingCard])

/**
 * Whether coupons, discount codes, deals and the member's own balances can lower the price. Lists, carts and checkouts
 * all follow this rule. The price can't be lowered:
 * - for gift cards and picking cards, which can be spent like money
 * - in checkouts with prices of their own: campaigns, purchases with points or a picking card, and the balance of a
 *   pre-sale
 */
export const allowsCoupons = (kind: number, ...products: Product[]) =>
  !isCampaignCheckout(kind) && !kindsWithoutCoupons.has(kind) && !products.some(isPrepaidCard)

/**
 * Whether coupons can lower the price of a product in a promotion. Always possible for group purchases, since the same
 * goods are also sold to single buyers at the ordinary price.
 */
export const canBuyWithCoupons = (product: Product, promotion?: Promotion) =>
  allowsCoupons(promotion?.type === HermesType.groupBuy ? businessTypes.alone : checkoutKindFor(promotion), product)

/** Goods of a checkout, with their product in the shop and their current price. */
export interface PricedCheckoutGoods {
  wanted: CheckoutLine
  product: Product
  sku: Sku
  price: Price
  contents: ChosenGoods
  promotion?: AppliedPromotion
  /** Price in cents of one piece, without extras and other chosen goods. */
  own: number
  /** Price in cents of one piece, including its chosen extras, parts and combo goods. */
  each: number
  amount: number
  points: number
  preSale?: ReturnType<typeof preSaleTerms>
  /**
   * Whether these pieces exceed the number that a promotion sells to each member. They are on a line of their own, at
   * the ordinary price.
   */
  isBeyond?: boolean
}

/** Makes a refusal that stops the checkout. The message is in two fields, since the app reads either of them. */
export const refuseCheckout = (code: string, message: string, data?: unknown) =>
  new Refusal({ code, message, errorMessage: message, data })

const refusedGoodsRow = ({ product, sku }: Pick<PricedCheckoutGoods, 'product' | 'sku'>) => ({
  mpId: sku.id,
  mpName: product.name,
  mainPictureUrl: sku.picture,
})

const skuIdsOf = (list: { storeMpId?: unknown; refMpId?: unknown }[] = []) =>
  list.map(({ refMpId, storeMpId }) => Number(refMpId ?? storeMpId))

function goodsChoiceOf({ mainHermesId, ingredientList, children }: OrderLine): GoodsChoice {
  const extras = skuIdsOf(ingredientList)
  const combo = combos.find(({ id }) => id === Number(mainHermesId))
  if (combo) {
    const parts = (children ?? []).map(({ storeMpId, num }) => ({ skuId: Number(storeMpId), num: Number(num) }))
    return { combo: { id: combo.id, parts } }
  }
  return {
    extras: extras.length ? extras.toSorted() : undefined,
    parts: children?.length ? skuIdsOf(children).toSorted() : undefined,
  }
}

/** Returns the pre-sale order whose balance can be paid now. Throws a refusal if it can't. */
export function orderWithBalanceDue(code: unknown, { id }: Member) {
  const order = orderByCode(code)
  if (order?.memberId !== id || preSaleStatus(order) !== presellStatus.balanceDue)
    throw refuseCheckout(checkoutRefusals.purchaseOver, '尾款暂不能支付，请在“我的订单”中查看')
  return order
}

/**
 * Returns the goods that the request names. If it names none, returns the checked lines of the cart. For the balance of
 * a pre-sale, returns the goods of its order.
 */
export function requestedGoods(body: Record<string, any>, kind: number, member: Member): CheckoutLine[] {
  if (kind === businessTypes.balance)
    return orderWithBalanceDue(body.orderCode, member).lines.map((line) => ({
      ...line,
      itemId: line.id,
      isOfCart: false,
    }))
  if (!body.mpList) {
    return checkedBuyableLinesOf(member, kind, body.storeId)
      .filter(
        ({ line }) => kind !== businessTypes.communityGroup || line.campaignId === Number(body.communityGroupHermesId),
      )
      .map(({ line }) => ({ ...line, itemId: line.id, isOfCart: true }))
  }
  return [body.mpList].flat().map((line: OrderLine, index) => {
    const { product, sku = product?.skus[0] } = productAndSkuById(line.storeMpId ?? line.mpId) ?? {}
    const num = Number(line.num)
    if (!sku) throw refuseCheckout(checkoutRefusals.goodsUnavailable, '您购买的商品已失效')
    if (!(Number.isInteger(num) && num > 0)) throw refuseCheckout(checkoutRefusals.goodsRefused, '请选择购买数量')
    const campaignId = Number(line.mainHermesId ?? body.communityGroupHermesId) || undefined
    const hermesOrderCode = findOpenCaptainGroup(body.hermesOrderCode, campaignId)?.code
    const prizeId = kind === businessTypes.prize ? Number(line.refId) : undefined
    return {
      ...goodsChoiceOf(line),
      itemId: index + 1,
      skuId: sku.id,
      num,
      campaignId,
      hermesOrderCode,
      prizeId,
      liveId: findLiveRoomSelling(product!, line.liveId)?.id,
      isOfCart: false,
    }
  })
}

/** Returns the price of one piece without extras. It depends on the kind of checkout. */
function basePriceOf(
  checkout: Checkout,
  { wanted, product, sku, price }: { wanted: CheckoutLine; product: Product; sku: Sku; price: Price },
): Pick<PricedCheckoutGoods, 'own' | 'points' | 'promotion'> {
  const { promotion, pays } = price
  if (checkout.kind === businessTypes.balance) {
    const line = orderByCode(checkout.balanceOf)!.lines.find(({ skuId }) => skuId === sku.id)!
    return { own: toCents(line.price), points: 0 }
  }
  if (checkout.kind === businessTypes.points) {
    const inPoints = pointsPriceOf(product)
    if (!inPoints) throw refuseCheckout(checkoutRefusals.purchaseOver, '该商品不能用积分兑换')
    return { own: toCents(inPoints.amount), points: inPoints.point }
  }
  if (checkout.kind === businessTypes.prize) {
    const draw = findClaimablePrize(wanted.prizeId, checkout.memberId)
    if (!draw || totalPieces(checkout.goods) !== 1 || awardOfDraw(draw).productId !== product.id)
      throw refuseCheckout(checkoutRefusals.purchaseOver, '该奖品已领取或已失效')
    return { own: 0, points: 0 }
  }
  const type = campaignTypes[checkout.kind]
  if (type === undefined && promotion?.subType === HermesType.preSaleDeposit)
    throw refuseCheckout(checkoutRefusals.purchaseOver, '预售商品请先支付定金')
  if (type === undefined)
    return { own: toCents(pays), points: 0, promotion: promotion?.price === pays ? promotion : undefined }
  if (checkout.kind === businessTypes.bargain) return { own: toCents(bargainedPriceOf(checkout, wanted)), points: 0 }
  if (promotion?.type !== type || promotion.status !== hermesStatuses.running)
    throw refuseCheckout(checkoutRefusals.purchaseOver, '活动已结束，请重新选择商品')
  if (checkout.groupCode) assertCanJoinGroup(checkout, promotion)
  return { own: toCents(promotion.price), points: 0, promotion }
}

/** Returns the price that a member's friends have bargained for. It is valid for one piece and for one order. */
function bargainedPriceOf({ bargainId, memberId, goods }: Checkout, { skuId }: CheckoutLine) {
  const bargain = bargains.find((bargain) => bargain.id === bargainId && bargain.memberId === memberId)
  if (!bargain || bargainStatusOf(bargain) !== bargainStatuses.succeeded)
    throw refuseCheckout(checkoutRefusals.purchaseOver, '还没有砍到底价，暂不能下单')
  if (bargain.orderCode) throw refuseCheckout(checkoutRefusals.purchaseOver, '该砍价商品已下单，请在“我的订单”中查看')
  const range = bargainPricesOf(bargain)
  if (totalPieces(goods) !== 1 || skuId !== range.skuId)
    throw refuseCheckout(checkoutRefusals.purchaseOver, '只能购买砍价时选择的商品')
  return range.lowest
}

/** Refuses a member who joins a buying group that is complete or over, or that they have joined before. */
function assertCanJoinGroup({ groupCode, memberId }: Checkout, { id }: AppliedPromotion) {
  const group = buyingGroups.find(({ code, campaignId }) => code === groupCode && campaignId === id)
  if (!group || buyingGroupStatusOf(group) !== collageStatuses.forming)
    throw refuseCheckout(checkoutRefusals.purchaseOver, '该团已满员或已结束，您可以重新开团')
  if (group.memberIds.includes(memberId))
    throw refuseCheckout(checkoutRefusals.purchaseOver, '您已在该团中，快邀请好友参团吧')
}

function priceGoods(checkout: Checkout, wanted: CheckoutLine, areaCode: unknown, member: Member): PricedCheckoutGoods {
  const { product, sku } = productAndSkuById(wanted.skuId)!
  const price = priceOf(
    product,
    sku!,
    areaCode,
    member,
    isCampaignCheckout(checkout.kind) ? wanted.campaignId : undefined,
  )
  const found = { wanted, product, sku: sku!, price }
  if (product.isOffSale)
    throw refuseCheckout(checkoutRefusals.goodsUnavailable, '您购买的商品已失效', [refusedGoodsRow(found)])
  try {
    const contents = findChosenGoods(product, sku!, wanted, areaCode)
    const { own, ...terms } = basePriceOf(checkout, found)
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
    // Code 1 means that the chosen extras, parts or combo goods can't be bought like this. All other errors are passed
    // on.
    if (!(error instanceof Refusal) || error.response.code !== '1') throw error
    throw refuseCheckout(
      wanted.combo ? checkoutRefusals.comboUnavailable : checkoutRefusals.goodsRefused,
      error.message,
      [refusedGoodsRow(found)],
    )
  }
}

/**
 * Splits a line with more pieces than a promotion allows. The pieces beyond the limit get a line of their own, at the
 * ordinary price.
 */
function splitByPrice(one: PricedCheckoutGoods): PricedCheckoutGoods[] {
  const { wanted, price, promotion, own, each } = one
  const num = promotion ? pieceCountAtPrice(price, wanted.num) : wanted.num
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
const countPieces = (goods: PricedCheckoutGoods[], isAlike: (one: PricedCheckoutGoods) => boolean) =>
  totalPieces(goods.filter(isAlike).map(({ wanted }) => wanted))

/** Finds the goods of a checkout with their current prices. Throws a refusal if some of them can't be bought. */
export function priceAndCheckGoods(checkout: Checkout, areaCode: unknown, member: Member): PricedCheckoutGoods[] {
  const goods = checkout.goods.flatMap((wanted) => splitByPrice(priceGoods(checkout, wanted, areaCode, member)))
  if (!goods.length) throw refuseCheckout(checkoutRefusals.purchaseOver, '请先选择要购买的商品')
  const [{ product: first }] = goods
  if (goods.some(({ product }) => (isPrepaidCard(product) || isPrepaidCard(first)) && product.kind !== first.kind))
    throw refuseCheckout(checkoutRefusals.purchaseOver, '电子卡需要单独购买，请分开结算')
  // The goods of a pre-sale were reserved with its deposit, so stock and limits needn't be checked.
  if (checkout.kind === businessTypes.balance) return goods
  const refuseIfAny = (code: string, message: string, isRefused: (one: PricedCheckoutGoods) => boolean) => {
    const refused = goods.filter(isRefused)
    if (refused.length) throw refuseCheckout(code, message, refused.map(refusedGoodsRow))
  }
  refuseIfAny(checkoutRefusals.notSoldThere, '您购买的商品在当前区域不可售', ({ price }) => !price.canDeliver)
  refuseIfAny(
    checkoutRefusals.tooFewThere,
    '您购买的商品在当前区域库存不足',
    ({ sku, price, contents, promotion, wanted }) => {
      const pieces = countPieces(goods, (other) => other.sku === sku)
      return pieces > Math.min(price.stock, promotion?.left ?? Infinity) || wanted.num > contents.stock
    },
  )
  // The goods of a bargain, whose price friends have lowered, were counted towards the purchase limit when the bargain
  // began.
  if (checkout.kind !== businessTypes.bargain)
    refuseIfAny(checkoutRefusals.goodsRefused, '您购买的商品超出限购数量', ({ promotion }) => {
      const pieces = countPieces(goods, (other) => other.promotion?.id === promotion?.id)
      return pieces > (promotion?.quota ?? Infinity)
    })
  if (checkout.kind === businessTypes.points)
    refuseIfAny(checkoutRefusals.goodsRefused, '您兑换的商品超出限兑数量', ({ product }) => {
      const pieces = countPieces(goods, (other) => other.product === product)
      return pieces > (pointsPurchasesLeft(product, member.id) ?? Infinity)
    })
  return goods
}
