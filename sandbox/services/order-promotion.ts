/*
 * Serves two kinds of sharing offer through which the buyer of an order invites friends. Two
 * handler factories, bound to an offer type in the route table, cover both kinds. The code in a
 * request leads to the order, its offer of that type and the participants so far; the GET handlers
 * turn this state into texts and a poster, and the POST handlers check it before they add the
 * member.
 */
import { orderSharingOffers } from '@/api/codes/order'
import { orderShareStatuses } from '@/api/codes/promotion'
import type { OrderShare } from '@/api/order-promotion'
import { posterPictureUrl } from '../pictures/picture-urls'
import { needsLogin, refuse, defineServices, type Call } from '../service'
import {
  offerParticipantsOf,
  areSharingOffersOver,
  joinSharingOffer,
  memberById,
  sharingOffersOf,
  orderByShareCode,
  type SharingOffer,
} from '../world'

type OfferType = SharingOffer['type']

/**
 * Takes the code from the query or else from the body, so both handlers can share it. It throws if
 * the order or the offer is missing, so callers can rely on both. Without a login, the member's id
 * is undefined and `hasJoined` is false.
 */
function requestedOfferAndState({ query, body, member }: Call, type: OfferType) {
  const order = orderByShareCode(query.orderCode ?? body.orderCode)
  const offer = order && sharingOffersOf(order).find((offer) => offer.type === type)
  if (!offer) throw refuse('该活动不存在或已结束')
  const friends = offerParticipantsOf(order, offer)
  const isFull = friends.length >= offer.friends
  const hasJoined = friends.some(({ memberId }) => memberId === member?.id)
  return { order, offer, isFull, hasJoined, isOver: isFull || areSharingOffersOver(order) }
}

const { done, open, tooLate } = orderShareStatuses
const lateText = '来晚了一步，活动已经结束'
const thanksText = ({ forFriend }: SharingOffer) => `${forFriend}积分已存入您的账户`

/**
 * Works without a login. If an offer needs 3 friends and 3 have joined, these friends and the
 * buyer get `done`, and anyone else gets `tooLate`.
 */
const makeShareHandler =
  (type: OfferType) =>
  (call: Call): OrderShare => {
    const { order, offer, isFull, hasJoined, isOver } = requestedOfferAndState(call, type)
    const isSelf = order.memberId === call.member?.id
    const sharer = memberById(order.memberId)
    const invitation =
      type === orderSharingOffers.help ? '我刚下了一单，快来帮我助力吧！' : '我买到了好东西，也送你一份好礼！'
    return {
      totalHelping: offer.friends,
      shareImgUrl: posterPictureUrl({
        title: offer.title,
        text:
          type === orderSharingOffers.help
            ? `${offer.friends}人助力 得${offer.forBuyer}积分`
            : `好友领${offer.forFriend}积分`,
        emojis: type === orderSharingOffers.help ? ['🎁', '🎉', '🪙'] : ['🛍️', '🎁', '💝'],
        look: type === orderSharingOffers.help ? 'red' : 'rose',
        scene: 'rays',
        width: 654,
        height: 643,
      }),
      headPicUrl: sharer?.headPicUrl ?? '',
      nickname: sharer?.nickname ?? '',
      isSelf: Number(isSelf),
      status: hasJoined || (isSelf && isFull) ? done : isOver ? tooLate : open,
      tips: hasJoined ? thanksText(offer) : isOver ? lateText : invitation,
    }
  }

const makeJoinHandler = (type: OfferType) =>
  needsLogin((call) => {
    const { order, offer, hasJoined, isOver } = requestedOfferAndState(call, type)
    const { id } = call.member
    if (order.memberId === id) throw refuse('不能参加自己发起的活动')
    // Must come before the check of `isOver`: a friend who took the last place would otherwise be
    // told that they came too late.
    if (hasJoined) throw refuse('您已经参加过了')
    if (isOver) throw refuse(lateText)
    // Nothing is awaited between the checks and this call, so two simultaneous requests can't both
    // take the last place.
    joinSharingOffer(order, offer, id)
    return { tips: thanksText(offer) }
  })

export default defineServices({
  'GET /hermes-web/frontapi/orderhelping/share/get': makeShareHandler(orderSharingOffers.help),
  'POST /hermes-web/frontapi/orderhelping/record/add': makeJoinHandler(orderSharingOffers.help),
  'GET /hermes-web/frontapi/ordershare/share/get': makeShareHandler(orderSharingOffers.gift),
  'POST /hermes-web/frontapi/ordershare/record/add': makeJoinHandler(orderSharingOffers.gift),
})
