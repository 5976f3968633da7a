import type { Coupon } from '@/api/coupon'
import { randomInt } from 'node:crypto'
import { day, endOfDay, now, startOfDay } from '../tools/clock'
import { toCents, toYuan } from '../tools/money'
import { nextId, table } from '../tools/table'

/**
 * Kinds of discount:
 * - `amount`: an amount in yuan
 * - `rate`: tenths of the price that remain to be paid, so 9 means 10 % off
 * - `luck`: an amount that is drawn at random
 */
export const discountKinds = { amount: 4601, rate: 4602, luck: 4603 } as const

/** Coupon as the shop offers it. `MemberCoupon` is one that a member has received. */
export interface CouponOffer {
  id: number
  title: string
  couponType: Coupon['couponType']
  scope: NonNullable<Coupon['scope']>
  storeIds?: number[]
  /** Kind of discount: one of `discountKinds`. */
  subType: number
  /** Amount or rate as text. A range such as "1~20" means that the amount is drawn at random. */
  faceValue: string
  /** Amount in yuan from which the coupon can be used. */
  useLimit: number
  startTime: number
  endTime: number
  receiveType: NonNullable<Coupon['receiveType']>
  spentPoints?: number
  /**
   * Number of these coupons that a member can receive in all. 0 means that only the shop can give the coupon to
   * members.
   */
  perMember: number
  /** Id of the lowest member level that can receive the coupon. Only the page of this level offers it. */
  levelId?: number
  /** Id of the equity card that a member needs to receive the coupon. Only the page of this card offers it. */
  equityCardId?: number
  /** Number of friends who have to help before the member receives the coupon. */
  helpers?: number
  /** Platforms on which the coupon can be used. 1: the app, 2: the website, 3: the mini-program. */
  platformTypes: number[]
  /** Whether a member can give the coupon to a friend. */
  isGivable: boolean
}

export interface MemberCoupon {
  id: number
  memberId: number
  offerId: number
  receivedAt: number
  usedAt?: number
  /** Amount in yuan that was drawn at random. If missing, the `faceValue` of the offer applies. */
  faceValue?: string
  /** Code that the staff of a store scans. */
  code: string
  /** Time at which this coupon expires. If missing, the `endTime` of the offer applies. */
  endTime?: number
  /** Latest time at which a friend can accept the coupon. Until then, the member can't use it. */
  givingUntil?: number
  /**
   * Id of the `VerificationTicket` with which a friend has accepted the coupon. The friend has received a new coupon in
   * its place.
   */
  takenBy?: string
  /** Whether the coupon came from a friend. */
  isGift?: boolean
}

const makeCouponOffer = (
  id: number,
  title: string,
  faceValue: number | string,
  useLimit: number,
  fields: Partial<CouponOffer> = {},
): CouponOffer => ({
  id,
  title,
  couponType: 0,
  scope: 1,
  subType: discountKinds.amount,
  faceValue: String(faceValue),
  useLimit,
  startTime: startOfDay() - day,
  endTime: endOfDay(30),
  receiveType: 0,
  perMember: 1,
  platformTypes: [1, 2, 3],
  isGivable: true,
  ...fields,
})

/** Coupons for new members. Together they are worth the 88 yuan that adverts promise. */
const welcomeGifts = [
  makeCouponOffer(3500019, '新人首单券', 8, 49, { perMember: 0, isGivable: false }),
  makeCouponOffer(3500020, '新人满减券', 20, 129, { perMember: 0, isGivable: false }),
  makeCouponOffer(3500021, '新人满减券', 25, 169, { perMember: 0, isGivable: false }),
  makeCouponOffer(3500022, '新人大额券', 35, 259, { perMember: 0, isGivable: false }),
]

const levelCoupons = [
  makeCouponOffer(3500031, '会员见面券', 5, 39, { levelId: 1, isGivable: false }),
  makeCouponOffer(3500032, '银卡专享券', 12, 89, { levelId: 2, isGivable: false }),
  makeCouponOffer(3500033, '银卡运费券', 8, 0, { levelId: 2, couponType: 1, isGivable: false }),
  makeCouponOffer(3500034, '金卡专享券', 30, 199, { levelId: 3, isGivable: false }),
  makeCouponOffer(3500035, '金卡九折券', 9, 99, { levelId: 3, subType: discountKinds.rate, isGivable: false }),
  makeCouponOffer(3500036, '金卡运费券', 12, 0, { levelId: 3, couponType: 1, isGivable: false }),
  makeCouponOffer(3500037, '铂金专享券', 80, 499, { levelId: 4, isGivable: false }),
  makeCouponOffer(3500038, '铂金手气券', '10~50', 99, { levelId: 4, subType: discountKinds.luck, isGivable: false }),
  makeCouponOffer(3500039, '钻石专享券', 200, 999, { levelId: 5, isGivable: false }),
  makeCouponOffer(3500040, '钻石八五折券', 8.5, 199, { levelId: 5, subType: discountKinds.rate, isGivable: false }),
]

const cardCoupons = [
  makeCouponOffer(3500041, '见面卡专享券', 6, 49, { equityCardId: 1, isGivable: false }),
  makeCouponOffer(3500042, '月卡专享券', 15, 99, { equityCardId: 2, isGivable: false }),
  makeCouponOffer(3500043, '月卡运费券', 8, 0, { equityCardId: 2, couponType: 1, isGivable: false }),
  makeCouponOffer(3500044, '终身卡专享券', 60, 299, { equityCardId: 3, isGivable: false }),
  makeCouponOffer(3500045, '终身卡九折券', 9, 99, { equityCardId: 3, subType: discountKinds.rate, isGivable: false }),
  makeCouponOffer(3500046, '达人专享券', 25, 169, { equityCardId: 4, isGivable: false }),
  makeCouponOffer(3500047, '达人手气券', '5~30', 99, {
    equityCardId: 5,
    subType: discountKinds.luck,
    isGivable: false,
  }),
]

export const isForLevelOrCard = ({ levelId, equityCardId }: CouponOffer) => !!(levelId || equityCardId)

export const couponOffers = table<CouponOffer>(
  'coupon-offers',
  () => [
    makeCouponOffer(3500001, '新人见面礼', 15, 99),
    makeCouponOffer(3500002, '全场满减券', 30, 199),
    makeCouponOffer(3500003, '大额满减券', 80, 599),
    makeCouponOffer(3500004, '全场九折券', 9, 100, { subType: discountKinds.rate }),
    makeCouponOffer(3500005, '免运费券', 8, 0, { couponType: 1 }),
    makeCouponOffer(3500006, '鲜果专享券', 10, 59, { scope: 2, storeIds: [1002] }),
    makeCouponOffer(3500007, '数码立减券', 200, 2999, { scope: 2, storeIds: [1007] }),
    makeCouponOffer(3500008, '积分兑换券', 20, 100, { receiveType: 1, spentPoints: 500, perMember: 3 }),
    makeCouponOffer(3500009, '好友助力券', 50, 300, { receiveType: 2, helpers: 3 }),
    makeCouponOffer(3500010, '手气红包', '1~20', 59, { subType: discountKinds.luck }),
    makeCouponOffer(3500011, '周末狂欢券', 100, 699, { startTime: startOfDay() + 2 * day }),
    makeCouponOffer(3500012, '美妆满减券', 25, 169, { scope: 2, storeIds: [1001] }),
    makeCouponOffer(3500013, '服饰焕新券', 40, 269, { scope: 2, storeIds: [1005] }),
    makeCouponOffer(3500014, '居家好物券', 30, 239, { scope: 2, storeIds: [1008] }),
    makeCouponOffer(3500015, '零食畅吃券', 8, 49, { scope: 2, storeIds: [1004] }),
    makeCouponOffer(3500016, '运动出发券', 35, 259, { scope: 2, storeIds: [1006] }),
    makeCouponOffer(3500017, '鲜肉时蔬券', 12, 79, { scope: 2, storeIds: [1003] }),
    makeCouponOffer(3500018, '积分运费券', 10, 0, { couponType: 1, receiveType: 1, spentPoints: 200, perMember: 5 }),
    makeCouponOffer(3500023, '居家出行联合券', 45, 299, { scope: 2, storeIds: [1008, 1006] }),
    makeCouponOffer(3500024, '助力运费券', 12, 0, { couponType: 1, receiveType: 2, helpers: 2 }),
    makeCouponOffer(3500025, '小程序专享券', 18, 99, { perMember: 0, platformTypes: [3], isGivable: false }),
    ...welcomeGifts,
    ...levelCoupons,
    ...cardCoupons,
  ],
  { isKept: false },
)

export const couponOfferById = (id: unknown) => couponOffers.find((offer) => offer.id === Number(id))

const demoPastCoupons = () => [
  { id: 15, receivedAt: now() - 9 * day, usedAt: now() - 6 * day },
  { id: 12, receivedAt: now() - 20 * day, endTime: endOfDay(-3) },
]
const newCouponCode = () => `LM${randomInt(10 ** 11, 10 ** 12)}`

export const memberCoupons = table<MemberCoupon>('member-coupons', () =>
  [{ id: 1 }, { id: 2 }, { id: 4 }, { id: 5 }, { id: 25 }, ...demoPastCoupons()].map((fields) => ({
    memberId: 10001,
    offerId: 3500000 + fields.id,
    receivedAt: now() - day,
    code: newCouponCode(),
    ...fields,
  })),
)

/** Draws a random amount from a range such as "1~20". Returns `undefined` for any other value. */
function drawRandomAmount(faceValue: string) {
  const [low, high] = faceValue.split('~').map(Number)
  return high ? String(toYuan(randomInt(toCents(low), toCents(high) + 1))) : undefined
}

export function addMemberCoupon(memberId: number, offerId: number, fields: Partial<MemberCoupon> = {}) {
  const id = nextId(memberCoupons)
  const faceValue = drawRandomAmount(couponOfferById(offerId)!.faceValue)
  const coupon: MemberCoupon = { id, memberId, offerId, receivedAt: now(), code: newCouponCode(), faceValue, ...fields }
  memberCoupons.push(coupon)
  return coupon
}

export const couponsOf = (memberId: number) => memberCoupons.filter((coupon) => coupon.memberId === memberId)

export function giveWelcomeCoupons(memberId: number) {
  for (const { id } of welcomeGifts) addMemberCoupon(memberId, id)
}

export const couponEndTimeOf = ({ endTime, offerId }: MemberCoupon) => endTime ?? couponOfferById(offerId)!.endTime
const isNotExpired = (coupon: MemberCoupon) => couponEndTimeOf(coupon) > now()

/** Whether the member is giving the coupon to a friend, and the friend hasn't accepted it yet. */
export const isBeingGivenAway = (coupon: MemberCoupon) =>
  !coupon.takenBy && (coupon.givingUntil ?? 0) > now() && isNotExpired(coupon)
/** Whether the member still has the coupon: it is neither used, nor given away, nor being given. */
export const isUnusedAndNotGivenAway = (coupon: MemberCoupon) =>
  !coupon.usedAt && !coupon.takenBy && !isBeingGivenAway(coupon)

/**
 * Returns why the coupon can't be used in the app now: it has expired (过期), isn't valid yet (日期) or is for other
 * platforms (平台). Returns `undefined` if it can be used.
 */
export function unusableReasonOf(coupon: MemberCoupon) {
  const { startTime, platformTypes } = couponOfferById(coupon.offerId)!
  if (!isNotExpired(coupon)) return '过期'
  if (startTime > now()) return '日期'
  return platformTypes.includes(1) ? undefined : '平台'
}

export const isCouponUsable = (coupon: MemberCoupon) => isUnusedAndNotGivenAway(coupon) && !unusableReasonOf(coupon)
export const usableCouponsOf = (memberId: number) => couponsOf(memberId).filter(isCouponUsable)

/** Returns how many coupons of this offer the member can still receive. Coupons from friends don't count. */
export function receivableCouponCount({ id, perMember }: CouponOffer, memberId?: number) {
  const received = memberId ? couponsOf(memberId).filter(({ offerId, isGift }) => offerId === id && !isGift) : []
  return Math.max(0, perMember - received.length)
}

/**
 * Returns the discount in cents on goods that cost `amount` cents. A random coupon counts as 0 until its value is
 * drawn.
 */
export function couponDiscountOf({ subType }: CouponOffer, faceValue: string, amount: number) {
  if (faceValue.includes('~')) return 0
  const value = Number(faceValue)
  return Math.min(amount, subType === discountKinds.rate ? Math.round((amount * (10 - value)) / 10) : toCents(value))
}

/**
 * Returns the coupons that are on offer now for goods of this store. Coupons for delivery fees are left out, and so are
 * coupons for a member level or an equity card.
 */
export const couponOffersForStore = (storeId: number) =>
  couponOffers.filter(
    (offer) =>
      offer.couponType === 0 &&
      !isForLevelOrCard(offer) &&
      (!offer.storeIds || offer.storeIds.includes(storeId)) &&
      offer.startTime <= now() &&
      offer.endTime > now(),
  )
