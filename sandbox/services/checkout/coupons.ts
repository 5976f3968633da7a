import type { CheckoutCoupon, CheckoutReferral } from '@/api/checkout'
import { ownCoupon } from '../coupon'
import {
  toCents,
  couponCut,
  discountCodes,
  memberCodes,
  now,
  offerOf,
  spread,
  timeText,
  total,
  toYuan,
  type Checkout,
  type CouponOffer,
  type Member,
  type MemberCoupon,
} from '../../world'
import { stop } from './goods'

/** What coupons take something off: the goods of one line, or the freight of one store. In cents, as far as it is left. */
export interface Payable {
  storeId: number
  /** Nothing for freight. */
  skuId?: number
  left: number
}

/** Takes an amount off what is left to pay at some of these places. */
export const takeFrom = (payables: Payable[]) => (amount: number, places: number[]) => {
  const shares = spread(
    amount,
    places.map((place) => payables[place].left),
  )
  places.forEach((place, at) => (payables[place].left -= shares[at]))
}

interface HeldCoupon {
  coupon: MemberCoupon
  offer: CouponOffer
  /** The places of what it applies to. */
  places: number[]
  /** In cents: the goods that count for its threshold, and what is missing to it. */
  amount: number
  lack: number
  /** Of coupons with the same one only one can be used. */
  slot: string
}

export function heldCoupons(coupons: MemberCoupon[], payables: Payable[]): HeldCoupon[] {
  const isSplit = new Set(payables.map(({ storeId }) => storeId)).size > 1
  return coupons.map((coupon) => {
    const offer = offerOf(coupon.offerId)!
    const isForFreight = offer.couponType === 1
    const placesOf = (isFreight: boolean) =>
      payables.flatMap(({ storeId, skuId }, place) =>
        (skuId === undefined) === isFreight && (!offer.storeIds || offer.storeIds.includes(storeId)) ? [place] : [],
      )
    // A freight coupon looks at the goods for its threshold.
    const amount = total(placesOf(false).map((place) => payables[place].left))
    const places = placesOf(isForFreight).filter((place) => payables[place].left > 0)
    // One for goods and one for freight, of the whole shop and of stores; where several stores sell, of each set of them.
    const stores = isSplit ? offer.storeIds?.toSorted().join() : offer.storeIds && 'store'
    const slot = `${offer.couponType} ${stores ?? ''}`
    return { coupon, offer, places, amount, lack: Math.max(0, toCents(offer.useLimit) - amount), slot }
  })
}

export const isUsableNow = ({ places, lack }: HeldCoupon) => !!places.length && !lack

const cutOf = ({ coupon, offer, places }: HeldCoupon, payables: Payable[]) =>
  couponCut(offer, coupon.faceValue ?? offer.faceValue, total(places.map((place) => payables[place].left)))

/** Those that the shopper has chosen, or else the best of each kind. */
export function chosenCoupons({ couponIds }: Pick<Checkout, 'couponIds'>, usable: HeldCoupon[], payables: Payable[]) {
  if (couponIds) return usable.filter(({ coupon }) => couponIds.includes(coupon.id))
  const best = new Map<string, HeldCoupon>()
  for (const held of usable) {
    const other = best.get(held.slot)
    if (!other || cutOf(held, payables) > cutOf(other, payables)) best.set(held.slot, held)
  }
  return [...best.values()]
}

/** What was sent by hand is judged like a choice on the page. */
export function checkCoupons(ids: number[], held: HeldCoupon[]) {
  const chosen = ids.map((id) => held.find(({ coupon }) => coupon.id === id))
  if (!chosen.every((one) => one && isUsableNow(one))) throw stop('1', '所选优惠券不可用，请重新选择')
  if (new Set(chosen.map((one) => one!.slot)).size < chosen.length) throw stop('1', '所选优惠券不能同时使用')
}

/** Stores' coupons come first, so that the platform's look at what is left. */
export function takeCoupons(
  chosen: HeldCoupon[],
  payables: Payable[],
  take: (amount: number, places: number[]) => void,
) {
  return chosen
    .toSorted((a, b) => Number(!a.offer.storeIds) - Number(!b.offer.storeIds))
    .map((held) => {
      const cut = cutOf(held, payables)
      take(cut, held.places)
      return { id: held.coupon.id, title: held.offer.title, amount: cut }
    })
}

export function couponRow(held: HeldCoupon, isChecked: boolean, payables: Payable[]): CheckoutCoupon {
  const { coupon, offer, lack, places } = held
  return {
    ...ownCoupon(coupon),
    id: coupon.id,
    isAvailable: Number(isUsableNow(held)),
    checked: Number(isChecked),
    storeIdList: offer.storeIds ?? [],
    storeMpIdList: places.flatMap((place) => payables[place].skuId ?? []),
    lackAmount: lack && places.length ? toYuan(lack) : 0,
  }
}

/** The member's discount codes, with what each takes off an amount in cents. */
export const heldCodes = (member: Member, amount: number) =>
  memberCodes
    .filter(({ memberId, usedAt }) => memberId === member.id && !usedAt)
    .flatMap(({ id, codeId }) => {
      const code = discountCodes.find((code) => code.id === codeId)!
      if (code.endTime <= now()) return []
      const lack = Math.max(0, toCents(code.least) - amount)
      const { rate = 10, off = 0, mostOff = Infinity } = code
      const cut =
        code.subType === 4202 ? Math.min(Math.round((amount * (10 - rate)) / 10), toCents(mostOff)) : toCents(off)
      return { id, code, lack, cut: lack ? 0 : Math.min(cut, amount) }
    })

export const codeRow = (
  { id, code, lack, cut }: ReturnType<typeof heldCodes>[number],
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
