/*
 * Matches a store's coupon offers with the cart lines that may be discounted. The amount, what is
 * still lacking and the saving are worked out from the checked lines only, whereas the goods
 * listed under a coupon include unchecked ones. Both lists in the response pass through the same
 * helper.
 */
import type { CartCoupon } from '@/api/cart'
import type { Coupon } from '@/api/coupon'
import { businessTypeOf, buyableLinesOf } from './priced-lines'
import { defineServices, type Call } from '../../service'
import { couponDiscountOf, couponOffersForStore, couponOfferById, toYuan } from '../../world'
import { evaluateCouponOffer } from '../checkout/estimate'
import { allowsCoupons } from '../checkout/goods'
import { couponOfferRow, ownCouponRows } from '../coupon'
import { allowsDiscounts } from './info'

/**
 * Returns the coupons for a store's goods: those that the member can receive, and those that the member already has.
 * Each lists the goods in the cart to which it applies.
 */
function couponsForStoreInCart({ query, member }: Call) {
  const storeId = Number(query.storeId)
  const businessType = businessTypeOf(query)
  // Unless each store has its own cart, `storeId` is ignored here and lines of other stores stay
  // in. The `storeIds` test under `products` narrows them for each coupon.
  const valid = member ? buyableLinesOf(member, businessType, storeId).filter(allowsDiscounts) : []
  const checked = valid.filter(({ line }) => line.isChecked)
  const withCartGoods = (coupon: Coupon): CartCoupon => {
    // The `!` relies on received coupons being kept only if their `hermesId` matches one of
    // `offers`.
    const offer = couponOfferById(coupon.hermesId)!
    const { amount, lack } = evaluateCouponOffer(offer, checked)
    const cut = couponDiscountOf(offer, String(coupon.faceValue), amount)
    // `lack` is in cents: 1250 gives 再买12.50元可用. With nothing checked, `amount` is 0 and `canUse`
    // stays 0.
    return {
      ...coupon,
      canUse: Number(!!amount && !lack),
      useTips: lack
        ? `再买${toYuan(lack).toFixed(2)}元可用`
        : `已满足使用条件${cut ? `，可减${toYuan(cut).toFixed(2)}元` : ''}`,
      products: valid
        .filter(({ product }) => !offer.storeIds || offer.storeIds.includes(product.storeId))
        .map(({ line, sku, each }) => ({
          itemId: line.id,
          productPicUrl: sku.picture,
          price: each,
          num: line.num,
          checkStatus: Number(line.isChecked),
        })),
    }
  }
  // An empty list here empties `receivedCoupons` too.
  const offers = allowsCoupons(businessType) ? couponOffersForStore(storeId) : []
  const received = member ? ownCouponRows(member, { canUse: 1 }) : []
  return {
    canReceiveCoupons: offers
      .map((offer) => couponOfferRow(offer, member))
      .filter(({ canReceive }) => canReceive)
      .map(withCartGoods),
    receivedCoupons: received.filter(({ hermesId }) => offers.some(({ id }) => id === hermesId)).map(withCartGoods),
  }
}

export default defineServices({ 'GET /frontier-trade-web/frontapi/cart/coupon/list': couponsForStoreInCart })
