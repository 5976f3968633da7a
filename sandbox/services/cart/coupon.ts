import type { CartCoupon } from '@/api/cart'
import type { Coupon } from '@/api/coupon'
import { businessTypeOf, canBuy, valuesOf } from './value'
import { services, type Call } from '../../service'
import { areaOfCarts, cartOf, toCents, couponCut, couponsFor, dealsOn, offerOf, totalYuan, toYuan } from '../../world'
import { couponRow, ownCoupons } from '../coupon'
import { takesOffers } from './info'

/** The coupons for one store's goods, each with the lines that it counts: the whole shop's count those of all stores. */
function couponsOfCart({ query, member }: Call) {
  const storeId = Number(query.storeId)
  const lines = member ? cartOf(member.id, businessTypeOf(query)) : []
  const values = valuesOf(lines, areaOfCarts(member?.id), member)
  const valid = values.filter((value) => canBuy(value) && takesOffers(value))
  const withGoods = (coupon: Coupon): CartCoupon => {
    const offer = offerOf(coupon.hermesId)!
    const counted = valid.filter(({ product }) => !offer.storeIds || offer.storeIds.includes(product.storeId))
    const checked = counted.filter(({ line }) => line.isChecked)
    const dealsOff = dealsOn(checked).map(({ off }) => Math.max(off, 0))
    const amount = toCents(totalYuan(checked.map(({ amount }) => amount)) - totalYuan(dealsOff))
    const missing = toCents(offer.useLimit) - amount
    const cut = couponCut(offer, String(coupon.faceValue), amount)
    return {
      ...coupon,
      canUse: Number(!!amount && missing <= 0),
      useTips:
        missing > 0
          ? `再买${toYuan(missing).toFixed(2)}元可用`
          : `已满足使用条件${cut ? `，可减${toYuan(cut).toFixed(2)}元` : ''}`,
      products: counted.map(({ line, sku, each }) => ({
        itemId: line.id,
        productPicUrl: sku.picture,
        price: each,
        num: line.num,
        checkStatus: Number(line.isChecked),
      })),
    }
  }
  const offers = values.some(takesOffers) ? couponsFor(storeId) : []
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
