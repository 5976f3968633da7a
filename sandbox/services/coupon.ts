import { randomInt } from 'node:crypto'
import type { Coupon } from '@/api/coupon'
import { needsLogin, paged, refuse, services } from '../service'
import {
  book,
  couponOffers,
  couponsLeft,
  couponsOf,
  day,
  isUsable,
  memberCoupons,
  nextId,
  now,
  offerOf,
  storeOf,
  timeText,
  toCents,
  type CouponOffer,
  type Member,
  type MemberCoupon,
} from '../world'

const isOver = ({ endTime }: CouponOffer) => endTime <= now()
const isAhead = ({ startTime }: CouponOffer) => startTime > now()

/** A coupon on offer. The blocks of CMS pages receive it by its `id`, all other pages by its `hermesId`. */
export function couponRow(offer: CouponOffer, member?: Member): Coupon {
  const left = couponsLeft(offer, member?.id)
  return {
    id: offer.id,
    hermesId: offer.id,
    title: offer.title,
    couponType: offer.couponType,
    scope: offer.scope,
    subType: offer.subType,
    faceValue: offer.faceValue,
    useLimit: offer.useLimit,
    startTime: timeText(offer.startTime),
    endTime: timeText(offer.endTime),
    receiveType: offer.receiveType,
    spentPoints: offer.spentPoints,
    isReceive: left < offer.perMember ? 1 : 0,
    canReceive: left > 0 && !isOver(offer) ? 1 : 0,
    status: isAhead(offer) ? 2 : undefined,
    desc: descriptionOf(offer),
    descZh: descriptionOf(offer),
  }
}

const descriptionOf = ({ storeIds }: CouponOffer) =>
  storeIds ? `仅限${storeIds.map((id) => storeOf(id)!.name).join('、')}的商品使用` : '全平台商品可用，部分特价商品除外'

/** A coupon that the member has. */
export function ownCoupon(coupon: MemberCoupon): Coupon {
  const offer = offerOf(coupon.offerId)!
  return {
    ...couponRow(offer),
    id: coupon.id,
    faceValue: coupon.faceValue ?? offer.faceValue,
    couponCode: `LM${String(coupon.id).padStart(8, '0')}`,
    receiveStatus: receiveStatus(coupon),
    channelNames: ['Lumeno商城'],
    platformTypeNames: ['APP'],
    status: coupon.usedAt ? 2 : isOver(offer) ? 3 : undefined,
  }
}

/** 1 newly received, 2 about to expire. */
function receiveStatus({ receivedAt, offerId }: MemberCoupon) {
  if (offerOf(offerId)!.endTime < now() + 3 * day) return 2
  return receivedAt > now() - day ? 1 : undefined
}

export function ownCoupons(member: Member, { canUse, couponType, receiveStatus, scope }: Record<string, any>) {
  const isWanted = (wanted: unknown, value: unknown) => wanted === undefined || Number(wanted) === value
  return couponsOf(member.id)
    .filter((coupon) => canUse === undefined || isUsable(coupon) === !!Number(canUse))
    .map(ownCoupon)
    .filter((coupon) => isWanted(couponType, coupon.couponType) && isWanted(scope, coupon.scope))
    .filter((coupon) => isWanted(receiveStatus, coupon.receiveStatus))
}

/** "1~20" gives something between the two. */
function draw(faceValue: string) {
  const [low, high] = faceValue.split('~').map(Number)
  return high ? String(toCents(randomInt(low * 100, high * 100 + 1) / 100)) : undefined
}

function receive(offer: CouponOffer | undefined, member: Member) {
  if (!offer || isOver(offer)) throw refuse('优惠券活动已结束')
  if (isAhead(offer)) throw refuse('活动还未开始')
  if (offer.receiveType === 2) throw refuse('请先邀请好友助力')
  if (couponsLeft(offer, member.id) <= 0) throw refuse('您已经领取过了')
  // A double tap, for a coupon that a member may have several of.
  const isRepeat = ({ offerId, receivedAt }: MemberCoupon) => offerId === offer.id && receivedAt > now() - 1000
  if (couponsOf(member.id).some(isRepeat)) throw refuse('刚刚已经领取过了，请稍后再试')
  const cost = { account: 'points', move: 'spend', amount: offer.spentPoints ?? 0, reason: '兑换优惠券' } as const
  if (!book({ memberId: member.id, ...cost })) throw refuse('您的积分不足', '010118')
  const faceValue = draw(offer.faceValue)
  memberCoupons.push({
    id: nextId(memberCoupons),
    memberId: member.id,
    offerId: offer.id,
    receivedAt: now(),
    faceValue,
  })
  const { isReceive, canReceive } = couponRow(offer, member)
  return { faceValue: faceValue ?? offer.faceValue, isReceive, canReceive }
}

export default services({
  'POST /hermes-web/frontapi/common/user/coupon/receive': needsLogin(({ body, member }) =>
    receive(offerOf(body.id), member),
  ),

  'GET /hermes-web/frontapi/couponcenter/coupon/list': ({ query, member }) => {
    const wanted = query.receiveType === undefined ? undefined : Number(query.receiveType)
    const found = couponOffers.filter(
      (offer) => offer.perMember && !isOver(offer) && (wanted ?? offer.receiveType) === offer.receiveType,
    )
    return paged(
      found.map((offer) => couponRow(offer, member)),
      query,
    )
  },
  'GET /hermes-web/frontapi/couponcenter/coupon/get': ({ query, member }) => {
    const offer = offerOf(query.hermesId)
    if (!offer) throw refuse('优惠券活动已结束')
    return couponRow(offer, member)
  },

  'GET /hermes-web/frontapi/mycoupon/count/get': needsLogin(({ query, member }) => {
    const own = ownCoupons(member, query)
    const freightNum = own.filter(({ couponType }) => couponType === 1).length
    return { productNum: own.length - freightNum, freightNum }
  }),
  'GET /hermes-web/frontapi/mycoupon/coupon/list': needsLogin(({ query, member }) =>
    paged(ownCoupons(member, query), query),
  ),
  'GET /hermes-web/frontapi/mycoupon/coupon/get': needsLogin(({ query, member }) => {
    const coupon = couponsOf(member.id).find(({ id }) => id === Number(query.id))
    if (!coupon) throw refuse('优惠券不存在')
    return ownCoupon(coupon)
  }),
  'GET /hermes-web/frontapi/mycoupon/userecord/list': needsLogin(({ query, member }) =>
    paged(
      ownCoupons(member, {}).filter(({ status }) => status === Number(query.status)),
      query,
    ),
  ),
})
