import { salesChannels } from '@/api/codes/store'
import type { Coupon, CouponHelp as CouponHelpInfo, CouponHelpRecord } from '@/api/coupon'
import { needsLogin, pageResponse, refuse, defineServices, type MemberCall } from '../service'
import {
  addMemberCoupon,
  addTransactionsIfCovered,
  canGiveCoupon,
  couponEndTimeOf,
  couponHelpRequests,
  couponOffers,
  receivableCouponCount,
  couponsOf,
  day,
  equityCardById,
  missingHelperCount,
  latestEquityCardGrant,
  findOrAddCouponHelpRequest,
  couponHelpRequestsOf,
  couponHelpStatusOf,
  isBeingGivenAway,
  isForLevelOrCard,
  isUnusedAndNotGivenAway,
  isGrantValid,
  isCouponUsable,
  memberLevelOf,
  memberLevels,
  now,
  unusableReasonOf,
  couponOfferById,
  nameAndPictureOf,
  runningCouponHelpRequestsOf,
  endGivingCoupon,
  storeById,
  timeText,
  usableCouponsOf,
  type CouponHelpRequest,
  type CouponOffer,
  type Member,
  type MemberCoupon,
} from '../world'

const hasEnded = ({ endTime }: CouponOffer) => endTime <= now()
const hasNotStarted = ({ startTime }: CouponOffer) => startTime > now()

const channels: Record<string, string> = { [salesChannels.shipping]: 'Lumeno商城', [salesChannels.nearby]: '附近门店' }
const platforms: Record<number, string> = { 1: 'APP', 2: 'H5', 3: '小程序' }

/** Returns the fields that describe a coupon. Everybody may see them, whether or not they have the coupon. */
const offerSummary = (offer: CouponOffer) => ({
  hermesId: offer.id,
  title: offer.title,
  couponType: offer.couponType,
  scope: offer.scope,
  subType: offer.subType,
  faceValue: offer.faceValue,
  useLimit: offer.useLimit,
  startTime: timeText(offer.startTime),
  endTime: timeText(offer.endTime),
})

function usageRulesOf({ storeIds, platformTypes }: CouponOffer) {
  const channelCodes = storeIds ? [...new Set(storeIds.map((id) => storeById(id)!.channelCode))] : Object.keys(channels)
  const description = storeIds
    ? `仅限${storeIds.map((id) => storeById(id)!.name).join('、')}的商品使用`
    : '全平台商品可用，部分特价商品除外'
  return {
    desc: description,
    descZh: description,
    channelCodes,
    channelNames: channelCodes.map((code) => channels[code]),
    platformTypes,
    platformTypeNames: platformTypes.map((type) => platforms[type]),
  }
}

/** Returns a coupon on offer. Retailer-made pages name it by its `id`, all other pages by its `hermesId`. */
export function couponOfferRow(offer: CouponOffer, member?: Member): Coupon {
  // Coupons of a membership level or a card can be received only once, so used ones count as received, too.
  const own = member ? (isForLevelOrCard(offer) ? couponsOf : usableCouponsOf)(member.id) : []
  const isHolder = own.some(({ offerId }) => offerId === offer.id)
  return {
    id: offer.id,
    ...offerSummary(offer),
    ...usageRulesOf(offer),
    receiveType: offer.receiveType,
    spentPoints: offer.spentPoints,
    isReceive: Number(isHolder),
    canReceive: Number(receivableCouponCount(offer, member?.id) > 0 && !hasEnded(offer)),
    status: hasNotStarted(offer) ? 2 : undefined,
  }
}

export const isReceivedOrReceivable = ({ isReceive, canReceive }: Coupon) => !!(isReceive || canReceive)

/**
 * Returns the coupons of the coupon centre. Coupons for a member level or a card are left out: only the page of that
 * level or card shows them.
 */
export function couponCentreRows({ receiveType, platformType = 1 }: Record<string, any>, member?: Member) {
  const found = couponOffers.filter(
    (offer) =>
      offer.perMember &&
      !isForLevelOrCard(offer) &&
      !hasEnded(offer) &&
      !hasNotStarted(offer) &&
      offer.platformTypes.includes(Number(platformType)) &&
      (receiveType === undefined || Number(receiveType) === offer.receiveType),
  )
  return found.map((offer) => couponOfferRow(offer, member)).filter(isReceivedOrReceivable)
}

export function couponSummary(coupon: MemberCoupon) {
  const offer = couponOfferById(coupon.offerId)!
  return {
    ...offerSummary(offer),
    faceValue: coupon.faceValue ?? offer.faceValue,
    startTime: timeText(Math.min(offer.startTime, coupon.receivedAt)),
    endTime: timeText(couponEndTimeOf(coupon)),
  }
}

/** Returns a coupon that the member has received, even if it was used or given away since. */
export function ownCouponRow(coupon: MemberCoupon): Coupon {
  const obstacle = isUnusedAndNotGivenAway(coupon) ? unusableReasonOf(coupon) : undefined
  return {
    id: coupon.id,
    ...couponSummary(coupon),
    ...usageRulesOf(couponOfferById(coupon.offerId)!),
    isReceive: 1,
    canReceive: 1, // makes the app show the button that opens the coupon's goods
    isSupportGive: Number(canGiveCoupon(coupon) && !isBeingGivenAway(coupon)),
    couponCode: isCouponUsable(coupon) ? coupon.code : undefined,
    receiveStatus: isCouponUsable(coupon) ? newOrExpiringStatusOf(coupon) : undefined,
    unusableReasons: obstacle && obstacle !== '过期' ? [obstacle] : undefined,
    status: usedOrExpiredStatusOf(coupon),
    giveStatus: coupon.takenBy ? 2 : isBeingGivenAway(coupon) ? 1 : undefined,
  }
}

/** Returns 2 for a coupon that expires within 3 days. Otherwise returns 1 if it was received within the last day. */
function newOrExpiringStatusOf(coupon: MemberCoupon) {
  if (couponEndTimeOf(coupon) < now() + 3 * day) return 2
  return coupon.receivedAt > now() - day ? 1 : undefined
}

/**
 * Returns 2 for a coupon that was used or given away, or that is being given to a friend, and 3 for one that has
 * expired.
 */
function usedOrExpiredStatusOf(coupon: MemberCoupon) {
  if (!isUnusedAndNotGivenAway(coupon)) return 2
  return couponEndTimeOf(coupon) <= now() ? 3 : undefined
}

/**
 * Returns the member's coupons, newest first. With a `canUse` of 1, only those that can be used now; with 0, only
 * unused ones that can't, such as expired coupons.
 */
export function ownCouponRows(member: Member, { canUse, ...wanted }: Record<string, any>) {
  const fields = ['couponType', 'scope', 'useLimit', 'receiveStatus'] as const
  return couponsOf(member.id)
    .filter(
      (coupon) =>
        canUse === undefined ||
        (Number(canUse) ? isCouponUsable(coupon) : isUnusedAndNotGivenAway(coupon) && !isCouponUsable(coupon)),
    )
    .toSorted((a, b) => b.receivedAt - a.receivedAt)
    .map(ownCouponRow)
    .filter((coupon) => fields.every((field) => wanted[field] === undefined || Number(wanted[field]) === coupon[field]))
}

function receiveCoupon(offer: CouponOffer | undefined, member: Member) {
  if (!offer || hasEnded(offer)) throw refuse('优惠券活动已结束')
  if (hasNotStarted(offer)) throw refuse('活动还未开始')
  if (offer.receiveType === 2) throw refuse('请先邀请好友助力')
  const level = memberLevels.find(({ id }) => id === offer.levelId)
  if (level && memberLevelOf(member).rank < level.rank) throw refuse(`升级到${level.name}后可领取`)
  const card = equityCardById(offer.equityCardId)
  const latestGrant = card && latestEquityCardGrant(member.id, card.id)
  if (card && !(latestGrant && isGrantValid(latestGrant))) throw refuse(`持有${card.name}后可领取`)
  if (receivableCouponCount(offer, member.id) <= 0) throw refuse('您已经领取过了')
  // After a double tap, the second request is refused. Otherwise, the member would receive two coupons of an offer that
  // allows several.
  const isRepeat = ({ offerId, receivedAt }: MemberCoupon) => offerId === offer.id && receivedAt > now() - 1000
  if (couponsOf(member.id).some(isRepeat)) throw refuse('刚刚已经领取过了，请稍后再试')
  const cost = { account: 'points', move: 'spend', amount: offer.spentPoints ?? 0, reason: '兑换优惠券' } as const
  if (!addTransactionsIfCovered({ memberId: member.id, ...cost })) throw refuse('您的积分不足', '010118')
  const { faceValue = offer.faceValue } = addMemberCoupon(member.id, offer.id)
  const { isReceive, canReceive } = couponOfferRow(offer, member)
  return { faceValue, isReceive, canReceive }
}

function requestedOwnCoupon({ query, body, member }: MemberCall) {
  const coupon = couponsOf(member.id).find(({ id }) => id === Number(query.id ?? body.id))
  if (!coupon) throw refuse('优惠券不存在')
  return coupon
}

function runningCouponHelpOffer(hermesId: unknown) {
  const offer = couponOfferById(hermesId)
  if (!offer?.helpers || hasEnded(offer)) throw refuse('助力活动已结束')
  return offer
}

const couponHelpRow = (help: CouponHelpRequest): CouponHelpRecord => ({
  ...couponOfferRow(couponOfferById(help.offerId)!),
  id: help.id,
  status: couponHelpStatusOf(help),
  leftNum: missingHelperCount(help),
  expireTime: timeText(help.endsAt),
})

export default defineServices({
  'POST /hermes-web/frontapi/common/user/coupon/receive': needsLogin(({ body, member }) =>
    receiveCoupon(couponOfferById(body.id), member),
  ),

  'GET /hermes-web/frontapi/couponcenter/coupon/list': ({ query, member }) =>
    pageResponse(couponCentreRows(query, member), query),
  'GET /hermes-web/frontapi/couponcenter/coupon/get': ({ query, member }) => {
    const offer = couponOfferById(query.hermesId)
    if (!offer) throw refuse('优惠券活动已结束')
    return couponOfferRow(offer, member)
  },

  'GET /hermes-web/frontapi/couponhelp/info/get': needsLogin(({ query, member }): CouponHelpInfo => {
    const help = query.id
      ? couponHelpRequests.find(({ id, memberId }) => id === Number(query.id) && memberId === member.id)
      : findOrAddCouponHelpRequest(member.id, runningCouponHelpOffer(query.hermesId))
    if (!help) throw refuse('助力记录不存在')
    const items = help.friendIds.map((id) => {
      const { name: userName, picture: userHeaderImg } = nameAndPictureOf(id)
      return { userHeaderImg, userName }
    })
    return { id: help.id, helpers: couponOfferById(help.offerId)!.helpers!, items }
  }),
  'GET /hermes-web/frontapi/couponhelp/record/list': needsLogin(({ query, member }) =>
    pageResponse(couponHelpRequestsOf(member.id), query, couponHelpRow),
  ),
  'GET /hermes-web/frontapi/couponhelp/record/count/get': ({ member }) =>
    member ? runningCouponHelpRequestsOf(member.id).length : 0,
  'GET /hermes-web/frontapi/couponhelp/share/check/get': needsLogin(({ query, member }) => {
    if (!receivableCouponCount(runningCouponHelpOffer(query.hermesId), member.id))
      throw refuse('您已经获得过这张优惠券')
  }),

  'GET /hermes-web/frontapi/mycoupon/count/get': needsLogin(({ query, member }) => {
    const own = ownCouponRows(member, query)
    const freightNum = own.filter(({ couponType }) => couponType === 1).length
    return { productNum: own.length - freightNum, freightNum }
  }),
  'GET /hermes-web/frontapi/mycoupon/coupon/list': needsLogin(({ query, member }) =>
    pageResponse(ownCouponRows(member, query), query),
  ),
  'GET /hermes-web/frontapi/mycoupon/coupon/get': needsLogin((call) => ownCouponRow(requestedOwnCoupon(call))),
  'GET /hermes-web/frontapi/mycoupon/userecord/list': needsLogin(({ query, member }) =>
    pageResponse(
      ownCouponRows(member, {}).filter(({ status }) => status === Number(query.status)),
      query,
    ),
  ),
  'POST /hermes-web/frontapi/mycoupon/give/cancel/update': needsLogin((call) => {
    const coupon = requestedOwnCoupon(call)
    if (coupon.takenBy) throw refuse('好友已经领取，不能撤销了')
    endGivingCoupon(coupon)
  }),
})
