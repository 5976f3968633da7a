import type { ProductHermesBelt, ProductHermesDetail, ProductTags } from '@/api/product'
import { listOf, services, type Call } from '../../service'
import {
  bestCoupon,
  campaigns,
  combosOf,
  couponsFor,
  goodsOf,
  joinedOf,
  preSaleTerms,
  priceOf,
  promotionOf,
  soldAt,
  toCents,
  type Product,
} from '../../world'
import { couponRow, ownCoupons } from '../coupon'
import { couponText } from '../store/info'

/** The promotion of a product or SKU, and what a coupon takes off on top: of one piece, as that is always the best. */
function bestPrice({ query, member }: Call) {
  const { product, sku = product?.skus[0] } = goodsOf(query.id) ?? {}
  if (!product || !sku) return undefined
  const { sale, promotion } = priceOf(product, sku, undefined, member, query.hermesId)
  const running = promotion?.status === 4 ? promotion : undefined
  const price = running?.price ?? sale
  const preSale = running?.type === 1900 ? preSaleTerms(running, price) : undefined
  // Coupons don't go with prices that need a deposit, friends or luck.
  const isOrdinary = !running || running.type === 1400 || running.type === 1500
  const coupon = isOrdinary ? bestCoupon(product.storeId, price, member?.id) : undefined
  return {
    product,
    sale,
    running,
    preSale,
    coupon,
    finalPrice: toCents(price - (coupon?.cut ?? 0) - (preSale?.depositSwellDiscount ?? 0)),
  }
}

/** Nothing when the product has neither a promotion nor a coupon that lowers its price. */
function belt(call: Call): ProductHermesBelt | undefined {
  const best = Number(call.query.sceneType) === pointsPage ? undefined : bestPrice(call)
  if (!best?.running && !best?.coupon) return undefined
  const { running, preSale, coupon, sale, finalPrice } = best
  return {
    hermesId: running?.id,
    hermesStageId: running?.id,
    singleHermesType: running?.type,
    singleHermesSubType: running?.subType,
    singleHermesTag: running?.tag,
    hermesPrice: running?.price,
    productSalePrice: sale,
    finalPrice,
    coupon: coupon?.cut,
    couponIds: coupon && [coupon.offer.id],
    bestHermesNum: 1,
    groupBuyTargetPopulation: running?.groupSize,
    startTime: running?.startTime,
    endTime: running?.endTime,
    presell: preSale,
  }
}
const pointsPage = 49

function breakdown(call: Call): ProductHermesDetail {
  const best = bestPrice(call)
  if (!best) return {}
  const { running, coupon, sale, finalPrice } = best
  const couponItems = coupon && [{ description: coupon.offer.title }]
  return {
    finalPrice,
    hermesPrice: running?.price ?? null,
    productSalePrice: sale,
    bestHermesNum: 1,
    singleHermesType: running?.type,
    coupon: coupon?.cut,
    [coupon?.offer.storeIds ? 'merchantCouponItems' : 'platformCouponItems']: couponItems,
  }
}

function tags(product: Product): ProductTags {
  const running = promotionOf(product)
  return {
    couponTagList: couponsFor(product.storeId)
      .filter(({ receiveType, perMember }) => !receiveType && perMember)
      .toSorted((a, b) => a.useLimit - b.useLimit)
      .slice(0, 3)
      .map((offer) => ({ tagDesc: couponText(offer) })),
    optionTagList: combosOf(product)
      .slice(0, 1)
      .map(({ id, subType, name }) => ({ id, type: 1100, subType, tagName: '套餐', tagDesc: `${name}，一起买更省` })),
    singleTagList: running ? [{ tagName: running.title }] : [],
  }
}

/** How many have taken part: what group buying counts are its shoppers, all others count pieces. */
function takenPart({ body }: Call) {
  const { product, sku = product?.skus[0] } = goodsOf(body.mpId) ?? {}
  const promotion = product && promotionOf(product, body.hermesId)
  const campaign = campaigns.find(({ id }) => id === promotion?.id)
  if (campaign) return { num: joinedOf(campaign) }
  return { num: promotion && sku ? soldAt(promotion, sku.id) : 0 }
}

export default services({
  'GET /hermes-web/frontapi/productdetail/mp/hermesbelt/get': belt,
  'GET /hermes-web/frontapi/productdetail/mp/hermesdetail/get': breakdown,
  'GET /hermes-web/frontapi/common/mp/tag/list': ({ query }) =>
    listOf(query.ids).flatMap((id) => {
      const product = goodsOf(id)?.product
      return product ? tags(product) : []
    }),
  'POST /hermes-web/frontapi/common/stats/mp/num': takenPart,

  // Bargains and trials, beside what the product's own price says.
  'GET /hermes-web/frontapi/common/special/info/get': ({ query }) => {
    const product = goodsOf(query.mpId)?.product
    return campaigns
      .filter(({ type, productId }) => (type === 2300 || type === 2500) && productId === product?.id)
      .map(({ type, id, price }) =>
        type === 2300
          ? { type, id, tagName: '去砍价', tagDesc: `好友帮砍，最低${price}元拿走` }
          : { type, id, tagName: '去试用', tagDesc: price ? `${price}元就能试用` : '免费试用，写报告得积分' },
      )
  },

  'GET /hermes-web/frontapi/productdetail/coupon/get': ({ query, member }) => {
    const product = goodsOf(query.id)?.product
    const offers = product ? couponsFor(product.storeId) : []
    const isForIt = ({ hermesId }: { hermesId: unknown }) => offers.some(({ id }) => id === hermesId)
    return {
      couponList: offers.filter(({ perMember }) => perMember).map((offer) => couponRow(offer, member)),
      couponUserList: member ? ownCoupons(member, { canUse: 1 }).filter(isForIt) : [],
    }
  },
})
