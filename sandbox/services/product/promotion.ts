import { HermesType } from '@/api/codes/promotion'
import type { ProductHermesBelt, ProductHermesDetail, ProductTags } from '@/api/product'
import { priceScenes } from '@/api/codes/product'
import { calculateBestPrice } from '../checkout/estimate'
import { canBuyWithCoupons } from '../checkout/goods'
import { toList, defineAlternatives, defineServices, type Call } from '../../service'
import {
  campaigns,
  combosOf,
  couponOffersForStore,
  productAndSkuById,
  grouponById,
  participantCountOf,
  promotionOf,
  soldPieceCountIn,
  type Product,
} from '../../world'
import { couponOfferRow, isReceivedOrReceivable, ownCouponRows } from '../coupon'
import { couponText } from '../store/info'

/**
 * Returns the coupons for a product. There are none for cards, nor for goods in a promotion that allows no coupons,
 * such as a pre-sale with a deposit.
 */
const couponsForProduct = (product: Product, hermesId: unknown) =>
  canBuyWithCoupons(product, promotionOf(product, hermesId)) ? couponOffersForStore(product.storeId) : []

/** Returns the best price of the variant that the request names, or of the product's first variant. */
function requestedBestPrice({ query, member }: Call) {
  const { product, sku = product?.skus[0] } = productAndSkuById(query.id) ?? {}
  if (!product || !sku || Number(query.sceneType) === priceScenes.points) return undefined
  const { areaCode, hermesId, chosenIds } = query
  return calculateBestPrice(product, sku, { areaCode, hermesId, chosenIds: toList(chosenIds).map(Number) }, member)
}

/**
 * Returns the promotion for the line beside the price on a product's page. `undefined` if no promotion is running and
 * nothing else lowers the price.
 */
function promotionShownBesidePrice(call: Call): ProductHermesBelt | undefined {
  const best = requestedBestPrice(call)
  if (!best || (!best.running && best.finalPrice === best.sale)) return undefined
  const { running, preSale, coupons, isMembers } = best
  const receivableCouponIds = coupons.filter(({ coupon }) => coupon.id < 0).map(({ offer }) => offer.id)
  return {
    hermesId: running?.id,
    hermesStageId: running?.id,
    singleHermesType: running?.type,
    singleHermesSubType: running?.subType,
    singleHermesTag: isMembers ? '会员价' : running?.tag,
    hermesPrice: best.price < best.sale ? best.price : undefined,
    productSalePrice: best.sale,
    finalPrice: best.finalPrice,
    discountPrice: best.dealsOff,
    coupon: best.couponsOff,
    couponIds: receivableCouponIds.length ? receivableCouponIds : undefined,
    bestHermesNum: 1,
    groupBuyTargetPopulation: running?.groupSize,
    startTime: running?.startTime,
    endTime: running?.endTime,
    presell: preSale,
  }
}

function priceBreakdown(call: Call): ProductHermesDetail {
  const best = requestedBestPrice(call)
  if (!best) return {}
  const { running, isMembers, deals, coupons } = best
  const descriptionRows = <Item>(items: Item[], textOf: (item: Item) => string) =>
    items.length ? items.map((item) => ({ description: textOf(item) })) : undefined
  const couponRows = (isStores: boolean) =>
    descriptionRows(
      coupons.filter(({ offer }) => !!offer.storeIds === isStores),
      ({ offer }) => offer.title,
    )
  const dealRows = (isPlatform: boolean) =>
    descriptionRows(
      deals.filter(({ deal }) => !!deal.isPlatform === isPlatform),
      ({ reached, off }) => `满${reached!.least}减${off}`,
    )
  return {
    finalPrice: best.finalPrice,
    hermesPrice: best.price < best.sale ? best.price : null,
    productSalePrice: best.sale,
    bestHermesNum: 1,
    singleHermesType: running?.type,
    useVipPrice: isMembers,
    discountPrice: best.dealsOff,
    coupon: best.couponsOff,
    platformDiscountItems: dealRows(true),
    merchantDiscountItems: dealRows(false),
    platformCouponItems: couponRows(false),
    merchantCouponItems: couponRows(true),
  }
}

function productTags(product: Product, { query, member }: Call): ProductTags {
  const running = promotionOf(product, query.hermesId)
  // In a group purchase, coupons lower only the price for single buyers. The price for groups, which is shown beside
  // it, stays the same.
  const condition = running?.type === HermesType.groupBuy ? '单买' : ''
  return {
    couponTagList: couponsForProduct(product, query.hermesId)
      .filter((offer) => !offer.receiveType && offer.perMember && isReceivedOrReceivable(couponOfferRow(offer, member)))
      .toSorted((a, b) => a.useLimit - b.useLimit)
      .slice(0, 3)
      .map((offer) => ({ tagDesc: condition + couponText(offer) })),
    optionTagList: combosOf(product)
      .slice(0, 1)
      .map(({ id, subType, name }) => ({
        id,
        type: HermesType.combo,
        subType,
        tagName: '套餐',
        tagDesc: `${name}，一起买更省`,
      })),
    singleTagList: running ? [{ tagName: running.title }] : [],
  }
}

/**
 * Returns how often a group purchase, bargain, trial or neighbours' purchase was joined. For any other promotion,
 * returns how many pieces of the variant were sold in it.
 */
function participantOrSalesCount({ body }: Call) {
  const { product, sku = product?.skus[0] } = productAndSkuById(body.mpId) ?? {}
  const promotion = product && promotionOf(product, body.hermesId)
  const campaign = campaigns.find(({ id }) => id === promotion?.id) ?? grouponById(promotion?.id)
  if (campaign) return { num: participantCountOf(campaign) }
  return { num: promotion && sku ? soldPieceCountIn(promotion, sku.id) : 0 }
}

export const alternatives = defineAlternatives({
  'GET /hermes-web/frontapi/productdetail/mp/hermesbelt/get'({ data }, { query }) {
    delete data?.presell?.depositSwell
    if (data?.presell) data.presell.depositEndTime = 0 // 0 means the end of the pre-sale
    if (data?.singleHermesType === HermesType.discount) delete data.endTime // left out if the end isn't fixed
    // A real service may also list coupons that cost points, need the help of friends or have a random amount, and
    // coupons that the member already has.
    if (data)
      data.couponIds = couponsForProduct(productAndSkuById(query.id)!.product, query.hermesId).map(({ id }) => id)
  },
  // A real service may leave out `canReceive` if it is the opposite of `isReceive`, and for all coupons that the member
  // has.
  'GET /hermes-web/frontapi/productdetail/coupon/get'({ data }) {
    for (const offer of data.couponList) if (offer.canReceive !== offer.isReceive) delete offer.canReceive
    for (const coupon of data.couponUserList) delete coupon.canReceive
  },
})

export default defineServices({
  'GET /hermes-web/frontapi/productdetail/mp/hermesbelt/get': promotionShownBesidePrice,
  'GET /hermes-web/frontapi/productdetail/mp/hermesdetail/get': priceBreakdown,
  'GET /hermes-web/frontapi/common/mp/tag/list': (call) =>
    toList(call.query.ids).flatMap((id) => {
      const product = productAndSkuById(id)?.product
      return product ? productTags(product, call) : []
    }),
  'POST /hermes-web/frontapi/common/stats/mp/num': participantOrSalesCount,

  // Returns the bargains and trials of a product, which are offered beside its ordinary price.
  'GET /hermes-web/frontapi/common/special/info/get': ({ query }) => {
    const product = productAndSkuById(query.mpId)?.product
    return campaigns
      .filter(
        ({ type, productId }) =>
          (type === HermesType.bargain || type === HermesType.trial) && productId === product?.id,
      )
      .map(({ type, id, price }) =>
        type === HermesType.bargain
          ? { type, id, tagName: '去砍价', tagDesc: `好友帮砍，最低${price}元拿走` }
          : { type, id, tagName: '去试用', tagDesc: price ? `${price}元就能试用` : '免费试用，写报告得积分' },
      )
  },

  'GET /hermes-web/frontapi/productdetail/coupon/get': ({ query, member }) => {
    const product = productAndSkuById(query.id)?.product
    const offers = product ? couponsForProduct(product, query.hermesId) : []
    const isForProduct = ({ hermesId }: { hermesId: unknown }) => offers.some(({ id }) => id === hermesId)
    return {
      couponList: offers.map((offer) => couponOfferRow(offer, member)).filter(isReceivedOrReceivable),
      couponUserList: member ? ownCouponRows(member, { canUse: 1 }).filter(isForProduct) : [],
    }
  },
})
