import { businessTypes } from '@/api/codes/cart'
import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import { findChosenGoods, type ChosenGoods } from '../../chosen-goods'
import { Refusal } from '../../service'
import {
  toCents,
  discountKinds,
  couponOffersForStore,
  receivableCouponCount,
  findDealsFor,
  ingredientGroupsOf,
  preSaleTerms,
  priceOf,
  total,
  usableCouponsOf,
  toYuan,
  type CouponOffer,
  type Member,
  type MemberCoupon,
  type Product,
  type Sku,
} from '../../world'
import {
  chosenOrBestCoupons,
  evaluateCoupons,
  isUsableNow,
  subtractCoupons,
  makeProportionalSubtractor,
} from './coupons'
import { isCampaignCheckout, checkoutKindFor, allowsCoupons } from './goods'

/**
 * Returns the free coupons for a store's goods that the member can still receive. Coupons with a random amount are left
 * out, since their value isn't known yet.
 */
const receivableCouponsOf = (storeId: number, member?: Member) =>
  couponOffersForStore(storeId).filter(
    (offer) =>
      !offer.receiveType && offer.subType !== discountKinds.luck && receivableCouponCount(offer, member?.id) > 0,
  )
const asReceivedCoupon = ({ id: offerId }: CouponOffer): MemberCoupon => ({
  id: -offerId,
  code: '',
  memberId: 0,
  offerId,
  receivedAt: 0,
})

interface GoodsWithAmount {
  product: Product
  amount: number
  isApart?: boolean
}

/**
 * Subtracts deals from the prices of the goods. Example of a deal: ¥30 off if the goods cost at least ¥199. Coupons are
 * subtracted later, from what remains.
 */
function subtractDeals(goods: GoodsWithAmount[]) {
  const payables = goods.map(({ product, amount }, skuId) => ({
    storeId: product.storeId,
    skuId,
    left: toCents(amount),
  }))
  const subtract = makeProportionalSubtractor(payables)

  const deals = findDealsFor(goods).filter(({ off }) => off > 0)
  for (const { off, lines } of deals)
    subtract(
      toCents(off),
      lines.map((line) => goods.indexOf(line)),
    )
  return { payables, deals, subtract }
}

/**
 * Returns the amount of these goods that counts for a coupon (`amount`), and by how much this falls short of the
 * coupon's minimum (`lack`). Both are in cents.
 */
export const evaluateCouponOffer = (offer: CouponOffer, goods: GoodsWithAmount[]) =>
  evaluateCoupons([asReceivedCoupon(offer)], subtractDeals(goods).payables)[0]

/**
 * Works out the deals and coupons that a checkout of this kind subtracts from the goods. `offered` are coupons that
 * count although the member has yet to receive them.
 */
export function calculateDiscounts(
  kind: number,
  goods: GoodsWithAmount[],
  member?: Member,
  offered: CouponOffer[] = [],
) {
  if (!allowsCoupons(kind, ...goods.map(({ product }) => product)))
    return { deals: [], coupons: [], payables: [], dealsOff: 0, couponsOff: 0 }
  const { payables, deals, subtract } = subtractDeals(goods)
  const ownCoupons = member ? usableCouponsOf(member.id) : []
  const coupons = evaluateCoupons([...ownCoupons, ...offered.map(asReceivedCoupon)], payables)
  const chosen = chosenOrBestCoupons({}, coupons.filter(isUsableNow), payables)
  const cuts = subtractCoupons(chosen, payables, subtract)
  return {
    deals,
    coupons: chosen,
    /** Amounts that remain to be paid, one for each of the `goods`. */
    payables,
    dealsOff: total(deals.map(({ off }) => toCents(off))),
    couponsOff: total(cuts.map(({ amount }) => amount)),
  }
}

interface PriceQuery {
  areaCode?: unknown
  /**
   * Id of the promotion from which the member has opened the product, such as a bargain, a trial or a neighbours'
   * purchase.
   */
  hermesId?: unknown
  /** Ids of the chosen extras, and of the chosen parts of a set. */
  chosenIds?: number[]
}

function findChosenGoodsIfValid(
  product: Product,
  sku: Sku,
  { chosenIds = [], areaCode }: PriceQuery,
): ChosenGoods | undefined {
  const extraIds = new Set(ingredientGroupsOf(product).flatMap(({ items }) => items.map(({ id }) => id)))
  const extras = chosenIds.filter((id) => extraIds.has(id))
  const parts = chosenIds.filter((id) => !extraIds.has(id))
  try {
    return findChosenGoods(product, sku, { extras, parts }, areaCode)
  } catch (error) {
    if (error instanceof Refusal) return undefined // some parts aren't chosen yet
    throw error
  }
}

/**
 * Works out the best price for one piece, without packaging and delivery, and the discounts that lead to it. Coupons
 * that the member can still receive count, and so does an announced promotion.
 */
export function calculateBestPrice(product: Product, sku: Sku, query: PriceQuery, member?: Member) {
  const { sale, pays, promotion } = priceOf(product, sku, query.areaCode, member, query.hermesId)
  const running = promotion?.status === hermesStatuses.running ? promotion : undefined
  /** Promotion that hasn't begun yet. Its price is already shown. */
  const starting = promotion?.status === hermesStatuses.announced ? promotion : undefined
  const extra = toCents(findChosenGoodsIfValid(product, sku, query)?.extraPrice ?? 0)
  const kind = checkoutKindFor(promotion)
  const hasOwnPrice = !!promotion && (!!starting || isCampaignCheckout(kind))
  const basePrice = toCents(hasOwnPrice ? promotion.price : pays)
  const preSale = running?.type === HermesType.preSale ? preSaleTerms(running, running.price) : undefined
  const { deals, dealsOff, coupons, couponsOff } = calculateDiscounts(
    kind,
    [{ product, amount: toYuan(basePrice + extra), isApart: running?.type === HermesType.seckill }],
    member,
    receivableCouponsOf(product.storeId, member),
  )
  const swell = toCents((kind === businessTypes.deposit && preSale?.depositSwellDiscount) || 0)
  return {
    /** Ordinary price in yuan. */
    sale: toYuan(toCents(sale) + extra),
    /** Price in yuan before deals and coupons: the promotion's price, the member price or the ordinary price. */
    price: toYuan(basePrice + extra),
    isMembers: !hasOwnPrice && pays < sale && pays !== running?.price,
    running,
    preSale,
    deals,
    dealsOff: toYuan(dealsOff),
    coupons,
    couponsOff: toYuan(couponsOff),
    finalPrice: toYuan(basePrice + extra - swell - dealsOff - couponsOff),
  }
}
