import type { CheckoutCoupon, CheckoutReferral } from '@/api/checkout'
import { discountCodeSubTypes } from '@/api/codes/card'
import { ownCouponRow } from '../coupon'
import {
  toCents,
  couponDiscountOf,
  discountCodes,
  memberDiscountCodes,
  now,
  couponOfferById,
  divideByWeights,
  timeText,
  total,
  toYuan,
  type Checkout,
  type CouponOffer,
  type Member,
  type MemberCoupon,
} from '../../world'
import { refuseCheckout } from './goods'

/** An amount that coupons can lower: the price of one line of goods, or the delivery fee of one store. */
export interface Payable {
  storeId: number
  /** Variant of the goods. If missing: `left` is a delivery fee. */
  skuId?: number
  /** Amount in cents that remains to be paid. */
  left: number
}

/**
 * Returns a function that takes an amount in cents off the prices and delivery fees with these indexes, in proportion
 * to them.
 */
export const makeProportionalSubtractor = (payables: Payable[]) => (amount: number, indexes: number[]) => {
  const shares = divideByWeights(
    amount,
    indexes.map((index) => payables[index].left),
  )
  indexes.forEach((index, shareIndex) => (payables[index].left -= shares[shareIndex]))
}

interface EvaluatedCoupon {
  coupon: MemberCoupon
  offer: CouponOffer
  /** Indexes of the prices and delivery fees that the coupon can lower. */
  indexes: number[]
  /** Amount in cents of the goods that count towards the coupon's minimum. */
  amount: number
  /** Amount in cents by which the goods fall short of the minimum. */
  lack: number
  /** Kind of the coupon. An order can use only one coupon of each kind. */
  slot: string
}

export function evaluateCoupons(coupons: MemberCoupon[], payables: Payable[]): EvaluatedCoupon[] {
  const isSplit = new Set(payables.map(({ storeId }) => storeId)).size > 1
  return coupons.map((coupon) => {
    const offer = couponOfferById(coupon.offerId)!
    const isForFreight = offer.couponType === 1
    const payableIndexesOf = (isFreight: boolean) =>
      payables.flatMap(({ storeId, skuId }, index) =>
        (skuId === undefined) === isFreight && (!offer.storeIds || offer.storeIds.includes(storeId)) ? [index] : [],
      )
    // Even if a coupon lowers the delivery fee, its minimum applies to the price of the goods.
    const amount = total(payableIndexesOf(false).map((index) => payables[index].left))
    const indexes = payableIndexesOf(isForFreight).filter((index) => payables[index].left > 0)
    // An order can use one coupon of each kind: for goods or for delivery, and each from the whole shop or from a
    // store. In an order from several stores, each store's coupons are kinds of their own.
    const stores = isSplit ? offer.storeIds?.toSorted().join() : offer.storeIds && 'store'
    const slot = `${offer.couponType} ${stores ?? ''}`
    return { coupon, offer, indexes, amount, lack: Math.max(0, toCents(offer.useLimit) - amount), slot }
  })
}

export const isUsableNow = ({ indexes, lack }: EvaluatedCoupon) => !!indexes.length && !lack

const discountOf = ({ coupon, offer, indexes }: EvaluatedCoupon, payables: Payable[]) =>
  couponDiscountOf(offer, coupon.faceValue ?? offer.faceValue, total(indexes.map((index) => payables[index].left)))

/** Returns the coupons that the member has chosen. Without a choice, returns the best coupon of each kind. */
export function chosenOrBestCoupons(
  { couponIds }: Pick<Checkout, 'couponIds'>,
  usable: EvaluatedCoupon[],
  payables: Payable[],
) {
  if (couponIds) return usable.filter(({ coupon }) => couponIds.includes(coupon.id))
  const best = new Map<string, EvaluatedCoupon>()
  for (const evaluated of usable) {
    const other = best.get(evaluated.slot)
    if (!other || discountOf(evaluated, payables) > discountOf(other, payables)) best.set(evaluated.slot, evaluated)
  }
  return [...best.values()]
}

/**
 * Refuses coupons that can't be used now, or not together. The app doesn't offer such coupons, but a request can still
 * name them.
 */
export function assertCouponsUsable(ids: number[], evaluated: EvaluatedCoupon[]) {
  const chosen = ids.map((id) => evaluated.find(({ coupon }) => coupon.id === id))
  if (!chosen.every((one) => one && isUsableNow(one))) throw refuseCheckout('1', '所选优惠券不可用，请重新选择')
  if (new Set(chosen.map((one) => one!.slot)).size < chosen.length) throw refuseCheckout('1', '所选优惠券不能同时使用')
}

/**
 * Subtracts the chosen coupons from the amounts to pay. Stores' coupons come first; the whole shop's coupons are worked
 * out from the rest.
 */
export function subtractCoupons(
  chosen: EvaluatedCoupon[],
  payables: Payable[],
  subtract: (amount: number, indexes: number[]) => void,
) {
  return chosen
    .toSorted((a, b) => Number(!a.offer.storeIds) - Number(!b.offer.storeIds))
    .map((evaluated) => {
      const cut = discountOf(evaluated, payables)
      subtract(cut, evaluated.indexes)
      return { id: evaluated.coupon.id, title: evaluated.offer.title, amount: cut }
    })
}

export function checkoutCouponRow(evaluated: EvaluatedCoupon, isChecked: boolean, payables: Payable[]): CheckoutCoupon {
  const { coupon, offer, lack, indexes } = evaluated
  return {
    ...ownCouponRow(coupon),
    id: coupon.id,
    isAvailable: Number(isUsableNow(evaluated)),
    checked: Number(isChecked),
    storeIdList: offer.storeIds ?? [],
    storeMpIdList: indexes.flatMap((index) => payables[index].skuId ?? []),
    lackAmount: lack && indexes.length ? toYuan(lack) : 0,
  }
}

/**
 * Returns the member's valid, unused discount codes. `cut` is the discount in cents that a code gives on this amount.
 */
export const evaluateDiscountCodes = (member: Member, amount: number) =>
  memberDiscountCodes
    .filter(({ memberId, usedAt }) => memberId === member.id && !usedAt)
    .flatMap(({ id, codeId }) => {
      const code = discountCodes.find((code) => code.id === codeId)!
      if (code.endTime <= now()) return []
      const lack = Math.max(0, toCents(code.least) - amount)
      const { rate = 10, off = 0, mostOff = Infinity } = code
      const cut =
        code.subType === discountCodeSubTypes.rate
          ? Math.min(Math.round((amount * (10 - rate)) / 10), toCents(mostOff))
          : toCents(off)
      return { id, code, lack, cut: lack ? 0 : Math.min(cut, amount) }
    })

export const discountCodeRow = (
  { id, code, lack, cut }: ReturnType<typeof evaluateDiscountCodes>[number],
  isChecked: boolean,
): CheckoutReferral => ({
  id,
  isAvailable: Number(cut > 0),
  checked: Number(isChecked),
  referralCode: code.code,
  referralType: code.rebate ? 1 : 2,
  tips: code.rebate,
  subType: code.subType,
  fullAmount: code.least,
  discount: code.rate,
  reductionAmount: code.off,
  reductionLimit: code.mostOff,
  lackAmount: toYuan(lack),
  startTime: timeText(code.startTime),
  endTime: timeText(code.endTime),
})
