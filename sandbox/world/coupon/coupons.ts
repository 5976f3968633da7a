import { day, now, startOfDay } from '../tools/clock'
import { nextId, table } from '../tools/table'

/** A promotion that gives coupons. */
export interface CouponOffer {
  id: number
  title: string
  /** 0 for goods, 1 for freight. */
  couponType: number
  /** 1 the whole platform, 2 stores. */
  scope: number
  storeIds?: number[]
  /** 4601 an amount, 4602 a discount rate, 4603 an amount by luck. */
  subType: number
  /** "1~20" for an amount by luck. */
  faceValue: string
  useLimit: number
  startTime: number
  endTime: number
  /** 0 free, 1 for points, 2 by sharing. */
  receiveType: number
  spentPoints?: number
  /** How many a member may receive in all; 0 for what only comes as a gift. */
  perMember: number
}

export interface MemberCoupon {
  id: number
  memberId: number
  offerId: number
  receivedAt: number
  usedAt?: number
  /** What luck gave; else the offer says it. */
  faceValue?: string
}

const offer = (
  id: number,
  title: string,
  faceValue: number | string,
  useLimit: number,
  own: Partial<CouponOffer> = {},
): CouponOffer => ({
  id,
  title,
  couponType: 0,
  scope: 1,
  subType: 4601,
  faceValue: String(faceValue),
  useLimit,
  startTime: startOfDay() - day,
  endTime: startOfDay() + 30 * day,
  receiveType: 0,
  perMember: 1,
  ...own,
})

/** Together the 88 yuan that adverts promise to new members. */
const welcomeGifts = [
  offer(3500019, '新人首单券', 8, 49, { perMember: 0 }),
  offer(3500020, '新人满减券', 20, 129, { perMember: 0 }),
  offer(3500021, '新人满减券', 25, 169, { perMember: 0 }),
  offer(3500022, '新人大额券', 35, 259, { perMember: 0 }),
]

export const couponOffers = table<CouponOffer>('coupon-offers', () => [
  offer(3500001, '新人见面礼', 15, 99),
  offer(3500002, '全场满减券', 30, 199),
  offer(3500003, '大额满减券', 80, 599),
  offer(3500004, '全场九折券', 9, 100, { subType: 4602 }),
  offer(3500005, '免运费券', 8, 0, { couponType: 1 }),
  offer(3500006, '鲜果专享券', 10, 59, { scope: 2, storeIds: [1002] }),
  offer(3500007, '数码立减券', 200, 2999, { scope: 2, storeIds: [1007] }),
  offer(3500008, '积分兑换券', 20, 100, { receiveType: 1, spentPoints: 500, perMember: 3 }),
  offer(3500009, '好友助力券', 50, 300, { receiveType: 2 }),
  offer(3500010, '手气红包', '1~20', 59, { subType: 4603 }),
  offer(3500011, '周末狂欢券', 100, 699, { startTime: startOfDay() + 2 * day }),
  offer(3500012, '美妆满减券', 25, 169, { scope: 2, storeIds: [1001] }),
  offer(3500013, '服饰焕新券', 40, 269, { scope: 2, storeIds: [1005] }),
  offer(3500014, '居家好物券', 30, 239, { scope: 2, storeIds: [1008] }),
  offer(3500015, '零食畅吃券', 8, 49, { scope: 2, storeIds: [1004] }),
  offer(3500016, '运动出发券', 35, 259, { scope: 2, storeIds: [1006] }),
  offer(3500017, '鲜肉时蔬券', 12, 79, { scope: 2, storeIds: [1003] }),
  offer(3500018, '积分运费券', 10, 0, { couponType: 1, receiveType: 1, spentPoints: 200, perMember: 5 }),
  offer(3500023, '居家出行联合券', 45, 299, { scope: 2, storeIds: [1008, 1006] }),
  ...welcomeGifts,
])

export const offerOf = (id: unknown) => couponOffers.find((offer) => offer.id === Number(id))

export const memberCoupons = table<MemberCoupon>(
  'member-coupons',
  () => [1, 2, 4, 5].map((id) => ({ id, memberId: 10001, offerId: 3500000 + id, receivedAt: now() - day })),
  { isKept: true },
)

export const couponsOf = (memberId: number) => memberCoupons.filter((coupon) => coupon.memberId === memberId)

export function giveWelcomeCoupons(memberId: number) {
  for (const { id } of welcomeGifts)
    memberCoupons.push({ id: nextId(memberCoupons), memberId, offerId: id, receivedAt: now() })
}

/** Received, not used and still valid. */
export const isUsable = ({ usedAt, offerId }: MemberCoupon) => !usedAt && offerOf(offerId)!.endTime > now()
export const usableCoupons = (memberId: number) => couponsOf(memberId).filter(isUsable)

/** How many of this offer the member may still receive. */
export const couponsLeft = ({ id, perMember }: CouponOffer, memberId?: number) =>
  memberId ? perMember - couponsOf(memberId).filter(({ offerId }) => offerId === id).length : perMember

/** What it takes off an amount; nothing when luck decides. */
export function couponCut({ subType, faceValue, useLimit }: CouponOffer, amount: number) {
  if (amount < useLimit || subType === 4603) return 0
  const cut = subType === 4602 ? amount * (1 - Number(faceValue) / 10) : Number(faceValue)
  return Math.round(Math.min(cut, amount) * 100) / 100
}

/** For goods of this store, free or for points, now. */
export const couponsFor = (storeId: number) =>
  couponOffers.filter(
    (offer) =>
      offer.couponType === 0 &&
      (!offer.storeIds || offer.storeIds.includes(storeId)) &&
      offer.startTime <= now() &&
      offer.endTime > now(),
  )

/** The best that the member has, or could have for nothing, for one piece. */
export function bestCoupon(storeId: number, amount: number, memberId?: number) {
  const held = new Set((memberId ? usableCoupons(memberId) : []).map(({ offerId }) => offerId))
  return couponsFor(storeId)
    .filter((offer) => held.has(offer.id) || (!offer.receiveType && couponsLeft(offer, memberId) > 0))
    .map((offer) => ({ offer, cut: couponCut(offer, amount) }))
    .filter(({ cut }) => cut > 0)
    .toSorted((a, b) => b.cut - a.cut)
    .at(0)
}
