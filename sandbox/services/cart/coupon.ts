import type { CartCoupon } from '@/api/cart'
import type { Coupon } from '@/api/coupon'
import { businessTypeOf, buyableValues } from './value'
import { services, type Call } from '../../service'
import { couponCut, couponsFor, offerOf, toYuan } from '../../world'
import { countedFor } from '../checkout/estimate'
import { allowsCoupons } from '../checkout/goods'
import { couponRow, ownCoupons } from '../coupon'
import { allowsDiscounts } from './info'

/**
 * Returns the coupons for a store's goods: those to receive, and those that the member already has. Each coupon lists
 * the goods in the cart that count for it, which can be from several stores.
 */
function couponsOfCart({ query, member }: Call) {
  const storeId = Number(query.storeId)
  const businessType = businessTypeOf(query)
  const valid = member ? buyableValues(member, businessType, storeId).filter(allowsDiscounts) : []
  const ticked = valid.filter(({ line }) => line.isChecked)
  const withGoods = (coupon: Coupon): CartCoupon => {
    const offer = offerOf(coupon.hermesId)!
    const { amount, lack } = countedFor(offer, ticked)
    const cut = couponCut(offer, String(coupon.faceValue), amount)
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
  const offers = allowsCoupons(businessType) ? couponsFor(storeId) : []
  const received = member ? ownCoupons(member, { canUse: 1 }) : []
  return {
    canReceiveCoupons: offers
      .map((offer) => couponRow(offer, member))
      .filter(({ canReceive }) => canReceive)
      .map(withGoods),
    receivedCoupons: received.filter(({ hermesId }) => offers.some(({ id }) => id === hermesId)).map(withGoods),
  }
}

export default services({ 'GET /frontier-trade-web/frontapi/cart/coupon/list': couponsOfCart })
