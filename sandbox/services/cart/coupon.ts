import type { CartCoupon } from '@/api/cart'
import type { Coupon } from '@/api/coupon'
import { valuesOf } from '../../cart-value'
import { services, type Call } from '../../service'
import { areaOfCarts, cartOf, couponCut, couponsFor, offerOf, toCents } from '../../world'
import { couponRow, ownCoupons } from '../coupon'

/** The coupons for one store's goods, each with the lines of the cart that it counts. */
function couponsOfCart({ query, member }: Call) {
  const storeId = Number(query.storeId)
  const lines = member ? cartOf(member.id, Number(query.businessType ?? 1)) : []
  const values = valuesOf(lines, areaOfCarts(member?.id), member)
  const ofStore = values.filter(({ product, stock, price }) => product.storeId === storeId && stock && price.canDeliver)
  const checked = ofStore.filter(({ line }) => line.isChecked)
  const amount = toCents(checked.reduce((total, { amount }) => total + amount, 0))
  const withGoods = (coupon: Coupon): CartCoupon => {
    const offer = offerOf(coupon.hermesId)!
    const missing = toCents(offer.useLimit - amount)
    return {
      ...coupon,
      canUse: Number(!!amount && missing <= 0),
      useTips: missing > 0 ? `再买${missing.toFixed(2)}元可用` : `已满足使用条件，可减${couponCut(offer, amount)}元`,
      products: ofStore.map(({ line, sku, each }) => ({
        itemId: line.id,
        productPicUrl: sku.picture,
        price: each,
        num: line.num,
        checkStatus: Number(line.isChecked),
      })),
    }
  }
  const offers = couponsFor(storeId)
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
