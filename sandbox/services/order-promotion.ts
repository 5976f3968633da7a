import { orderOffers } from '@/api/codes/order'
import { orderShareStatuses } from '@/api/codes/promotion'
import type { OrderShare } from '@/api/order-promotion'
import { posterPicture } from '../pictures/addresses'
import { needsLogin, refuse, services, type Call } from '../service'
import { friendsOf, isOfferOver, joinOffer, memberById, offersOf, sharedOrder, type OrderOffer } from '../world'

type Type = OrderOffer['type']

function offerOf({ query, body, member }: Call, type: Type) {
  const order = sharedOrder(query.orderCode ?? body.orderCode)
  const offer = order && offersOf(order).find((offer) => offer.type === type)
  if (!offer) throw refuse('该活动不存在或已结束')
  const friends = friendsOf(order, offer)
  const isFull = friends.length >= offer.friends
  const hasJoined = friends.some(({ memberId }) => memberId === member?.id)
  return { order, offer, isFull, hasJoined, isOver: isFull || isOfferOver(order) }
}

const { done, open, tooLate } = orderShareStatuses
const lateText = '来晚了一步，活动已经结束'
const thanks = ({ forFriend }: OrderOffer) => `${forFriend}积分已存入您的账户`

const share =
  (type: Type) =>
  (call: Call): OrderShare => {
    const { order, offer, isFull, hasJoined, isOver } = offerOf(call, type)
    const isSelf = order.memberId === call.member?.id
    const sharer = memberById(order.memberId)
    const invitation = type === orderOffers.help ? '我刚下了一单，快来帮我助力吧！' : '我买到了好东西，也送你一份好礼！'
    return {
      totalHelping: offer.friends,
      shareImgUrl: posterPicture({
        title: offer.title,
        text:
          type === orderOffers.help ? `${offer.friends}人助力 得${offer.forBuyer}积分` : `好友领${offer.forFriend}积分`,
        emojis: type === orderOffers.help ? ['🎁', '🎉', '🪙'] : ['🛍️', '🎁', '💝'],
        look: type === orderOffers.help ? 'red' : 'rose',
        scene: 'rays',
        width: 654,
        height: 643,
      }),
      headPicUrl: sharer?.headPicUrl ?? '',
      nickname: sharer?.nickname ?? '',
      isSelf: Number(isSelf),
      status: hasJoined || (isSelf && isFull) ? done : isOver ? tooLate : open,
      tips: hasJoined ? thanks(offer) : isOver ? lateText : invitation,
    }
  }

const join = (type: Type) =>
  needsLogin((call) => {
    const { order, offer, hasJoined, isOver } = offerOf(call, type)
    const { id } = call.member
    if (order.memberId === id) throw refuse('不能参加自己发起的活动')
    if (hasJoined) throw refuse('您已经参加过了')
    if (isOver) throw refuse(lateText)
    joinOffer(order, offer, id)
    return { tips: thanks(offer) }
  })

export default services({
  'GET /hermes-web/frontapi/orderhelping/share/get': share(orderOffers.help),
  'POST /hermes-web/frontapi/orderhelping/record/add': join(orderOffers.help),
  'GET /hermes-web/frontapi/ordershare/share/get': share(orderOffers.gift),
  'POST /hermes-web/frontapi/ordershare/record/add': join(orderOffers.gift),
})
