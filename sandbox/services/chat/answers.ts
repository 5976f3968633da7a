/*
 * Writes the chat's automatic replies. A message with the code of the shopper's own order gets
 * that order's status; other messages go through a list of subjects, where a reply is fixed text
 * or is computed from the chat's member and store.
 */
import {
  chatPartnerNameOf,
  isOrderActive,
  members,
  orderByCode,
  orderStatus,
  ordersOf,
  orderStateOf,
  usableCouponsOf,
  type Chat,
  type Order,
} from '../../world'

function orderStatusTextOf(order: Order) {
  const { text, description } = orderStateOf(order)
  return `订单${order.code}（${order.lines[0].name}）目前${[text, description].filter(Boolean).join('，')}`
}

function deliveryAnswer({ memberId, storeId }: Chat) {
  const hasGoodsFromStore = ({ parts }: Order) => !storeId || parts.some((part) => part.storeId === storeId)
  const active = memberId ? ordersOf(memberId).filter((order) => isOrderActive(order) && hasGoodsFromStore(order)) : []
  // Prefers the last order on its way; failing that, takes the last active one.
  const latest = active.findLast(({ status }) => status === orderStatus.toReceive) ?? active.at(-1)
  return latest
    ? `帮您查到了：${orderStatusTextOf(latest)}。可以在“我的订单”里查看进度。`
    : '现货商品当天发出，一般3天内送达；附近门店的订单最快30分钟送到。'
}

function couponAnswer({ memberId }: Chat) {
  const count = memberId ? usableCouponsOf(memberId).length : 0
  return count
    ? `您的卡包里还有${count}张可用的优惠券，结算时会自动选最划算的一张。`
    : '领券中心每天都有新券，结算时会自动抵扣。'
}

type Answer = string | ((chat: Chat) => string)

/** Replies of the chat by subject. The chat uses the first subject that fits the shopper's question. */
const answers: [about: RegExp, answer: Answer][] = [
  [/人工|投诉|经理/, '已为您登记，专员会在10分钟内接入。您也可以先把订单号和问题发给我。'],
  [
    /退|换货|售后|坏|破/,
    '签收后七天内可以退货，十五天内可以换货：打开“我的订单”，选择订单，再点“申请售后”。生鲜有问题拍张照片，24小时内包赔。',
  ],
  [/发票/, '订单完成后，在订单详情里点“申请开票”，电子发票通常24小时内开出。'],
  [/券|优惠|便宜|折扣|积分/, couponAnswer],
  [/发货|物流|快递|配送|到哪|多久|送到|订单/, deliveryAnswer],
  [/商品|有货|尺码|质量/, '这件商品现货在售，支持七天无理由退换，可以放心下单～'],
  [/几点|营业|时间/, '在线客服每天8:00至24:00都在，其他时间留言，第二天一早回复您。'],
  [/谢/, '不客气，祝您购物愉快～'],
  [/^(你好|您好|在吗|在么|hi|hello)/i, (chat) => `您好，这里是${chatPartnerNameOf(chat)}，请问有什么可以帮您？`],
]

export function answerTo(chat: Chat, text: string) {
  const order = orderByCode(/\d{12,}/.exec(text)?.[0])
  // A chat without a member matches no order here, so a stranger's order code falls through to the
  // subjects.
  if (order && members.some(({ id }) => id === order.memberId && id === chat.memberId))
    return `${orderStatusTextOf(order)}。还有什么可以帮您？`
  // Order in the list decides: “订单的发票” gets the invoice reply, since 发票 comes before 订单.
  const found =
    answers.find(([about]) => about.test(text))?.[1] ?? '收到，我记下了。方便说得再具体一些吗？比如订单号或商品名称。'
  return typeof found === 'string' ? found : found(chat)
}
