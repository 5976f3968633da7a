/*
 * Answers two questions about a promotion that is known only by its id: what its name, text and
 * times are, and how far the member's cart is from its benefit. The id can belong to any of
 * several kinds, so both services look it up kind by kind. The first reads only the promotion,
 * while the second also reads the checked cart lines and treats coupons, deals and the rest
 * differently. Neither changes any state.
 */
import type { HermesActivity } from '@/api/common'
import { HermesType } from '@/api/codes/promotion'
import { allowsDiscounts } from './cart/info'
import { businessTypeOf, checkedBuyableLinesOf } from './cart/priced-lines'
import { evaluateCouponOffer } from './checkout/estimate'
import { isInPromotion } from './search/find'
import { refuse, defineServices } from '../service'
import {
  campaignById,
  dealById,
  findDealsFor,
  grouponById,
  grouponPeriodOf,
  couponOfferById,
  discountsAndPreSales,
  roundYuan,
  currentAndNextSeckills,
  currentPeriodOfDays,
  timeText,
  totalYuan,
  toYuan,
  type Deal,
} from '../world'
import { couponText } from './store/info'

/**
 * Add-on and gift deals name only their first step. Money-off deals list all: steps of 100 less 10
 * and 200 less 30 give 满100元减10元，满200元减30元.
 */
const dealTexts = {
  [HermesType.addOn]: ({ steps: [{ least }] }: Deal) => `满${least}元可加价换购商品`,
  [HermesType.moneyOff]: ({ steps }: Deal) => steps.map(({ least, off }) => `满${least}元减${off}元`).join('，'),
  [HermesType.gift]: ({ steps: [{ least }] }: Deal) => `满${least}元可得赠品`,
}

/**
 * Returns the texts and times of a promotion, whatever its kind: a deal, a coupon, a campaign, a neighbours' purchase
 * or a reduced price.
 */
function promotionInfoOf(id: unknown) {
  // The lookups run in a fixed order and the first match wins, so an id shared by two kinds would
  // resolve to the earlier one. Each branch must supply `startTime` and `endTime`, since the
  // caller formats both.
  const deal = dealById(id)
  if (deal) return { tagName: deal.tag, tagDesc: dealTexts[deal.type](deal), ...currentPeriodOfDays(30) }
  const coupon = couponOfferById(id)
  if (coupon) return { ...coupon, tagName: '优惠券', tagDesc: `${coupon.title}：${couponText(coupon)}` }
  const campaign = campaignById(id)
  if (campaign) return { tagName: '活动价', tagDesc: '活动商品，数量有限', ...currentPeriodOfDays(campaign.days) }
  const groupon = grouponById(id)
  if (groupon) return { tagName: '团购价', tagDesc: groupon.title, ...grouponPeriodOf(groupon) }
  const promotion = [...discountsAndPreSales(), ...currentAndNextSeckills()].find(
    (promotion) => promotion.id === Number(id),
  )
  if (promotion) return { ...promotion, tagName: promotion.tag, tagDesc: promotion.title }
  throw refuse('活动不存在或已结束')
}

export default defineServices({
  'GET /hermes-web/frontapi/common/activity/info/get': ({ query }): HermesActivity => {
    const { tagName, tagDesc, startTime, endTime } = promotionInfoOf(query.id)
    return {
      tagName,
      tagDesc,
      startTime: timeText(startTime),
      endTime: timeText(endTime),
    }
  },
  /**
   * Returns the amount of the checked goods in the cart that counts for a promotion, and a text about the amount that
   * is missing.
   */
  'GET /frontier-trade-web/frontapi/cart/hermes/amount/get': ({ query, member }) => {
    // Guests have no lines, so their amounts come out as for an empty cart.
    const values = member ? checkedBuyableLinesOf(member, businessTypeOf(query), query.storeId) : []
    const deal = dealById(query.hermesId)
    const reached = findDealsFor(values).find((found) => found.deal === deal)
    const offer = couponOfferById(query.hermesId)
    // Lines that don't allow discounts are left out before the coupon is evaluated. If the id is a
    // coupon's, this result decides both the amount and the tip.
    const couponProgress = offer && evaluateCouponOffer(offer, values.filter(allowsDiscounts))
    const counted = values.filter(({ product }) => isInPromotion(product, Number(query.hermesId)))
    const amount = deal ? (reached?.amount ?? 0) : totalYuan(counted.map((value) => value.amount))
    // The target is the next step if the deal was found for the cart, otherwise the first step.
    // With steps of 100 and 200 and a reached amount of 150, it is 200, so 50 is missing and the
    // tip says 再买50.00元可享优惠. After the last step there is no target, hence no tip.
    const least = deal && (reached ? reached.next?.least : deal.steps[0].least)
    const missingAmount = couponProgress ? toYuan(couponProgress.lack) : least ? roundYuan(least - amount) : 0
    return {
      paymentAmount: couponProgress ? toYuan(couponProgress.amount) : amount,
      tips: missingAmount > 0 ? `再买${missingAmount.toFixed(2)}元可享优惠` : '',
    }
  },
})
