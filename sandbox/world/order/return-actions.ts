/*
 * Moves after-sale cases from one status to the next and carries the effects over to the order,
 * its refund and its stock. Member actions, the retailer's decisions, shipping and missed
 * deadlines all pass through one function, which logs a step on the case and recomputes whether
 * the order has an open case. A decision is offered only if it fits the case's status and type,
 * and its `change` then does the work. Refunds take a longer path: status first, then the money,
 * then the order.
 */
import { returnShippingTypes, returnTypes } from '@/api/codes/return'
import { returnToStock } from '../goods/sold-pieces'
import { makePickingCardUsableAgain } from '../member/picking-cards'
import { settingLists } from '../settings/settings'
import { now } from '../tools/clock'
import { divideByWeights, total, totalPieces, toYuan } from '../tools/money'
import { nextId } from '../tools/table'
import { recordRefund, paymentCents, refundToGiftCards } from './order-money'
import { isSubOrderReturnedOrRefunded, linesOfSubOrder } from './sub-orders'
import { orderByCode, orderStatus, makeCouponsUsableAgain, type Order } from './orders'
import { updatePickupStatus } from './pickup-codes'
import {
  hasGoodsToSend,
  returnCasesOf,
  needsGoodsBack,
  isReturnOpen,
  newReturnCode,
  otherReasonId,
  subOrdersToShip,
  otherRefundedCases,
  returnCases,
  returnStatus,
  returnStatusTextsOf,
  sendBackDeadlineOf,
  awaitsReturnParcel,
  refundAmountsOf,
  type ReturnCase,
  type ReturnedLine,
  type ReturnReason,
  type ReturnCaseType,
} from './return-cases'

const { applied, accepted, refused, sending, exchanged, turnedBack, refunded, revoked } = returnStatus
const { refundUnsent, refundSent, giveBack, exchange } = returnTypes

/**
 * Default texts are computed at the call, while the case still has its old status. Callers pass
 * their own texts or an earlier time where the defaults don't fit.
 */
function setReturnStatus(
  returnCase: ReturnCase,
  status: number,
  [title, text] = returnStatusTextsOf(returnCase, status),
  time = now(),
) {
  returnCase.status = status
  returnCase.steps.push({ title, text, time })
  const order = orderByCode(returnCase.orderCode)!
  // `order.isAfterSale` still holds the previous value here, so comparing the two shows whether an
  // after-sale period starts. With two open cases, closing one changes nothing. Closing the second
  // ends the period.
  const isAfterSale = returnCasesOf(order).some(isReturnOpen)
  const { afterSales = [] } = order
  if (!isAfterSale) Object.assign(afterSales.at(-1) ?? {}, { to: time })
  else if (!order.isAfterSale) afterSales.push({ from: time })
  // Has to precede the status update, since `updatePickupStatus` does nothing while the order is
  // marked as being in after-sale.
  Object.assign(order, { isAfterSale, afterSales })
  // A refund isn't paid yet at this point, so `refundReturn` updates the order itself after the
  // payment.
  if (status !== refunded) updateOrderStatus(order)
}

/**
 * Updates the status of an order after some of its goods were sent, cancelled or returned. They may have been the last
 * that the order was waiting for.
 */
function updateOrderStatus(order: Order) {
  if (order.status === orderStatus.toShip && !hasGoodsToSend(order)) order.status = orderStatus.toReceive
  updatePickupStatus(order)
}

type ReturnForm = Pick<ReturnCase, 'type' | 'lines'> & ReturnReason

export function addReturnCase({ code: orderCode, memberId }: Order, given: ReturnForm): ReturnCase {
  const base = { id: nextId(returnCases), code: newReturnCode(), orderCode, memberId, createdAt: now(), steps: [] }
  const returnCase: ReturnCase = { ...base, status: applied, ...given }
  // The case joins the table before its first status is set, because that step looks through the
  // order's cases for open ones.
  returnCases.push(returnCase)
  setReturnStatus(returnCase, applied)
  return returnCase
}

export function changeReturn(returnCase: ReturnCase, given: ReturnForm) {
  // Type, lines and reason are replaced, while the code and the earlier steps stay. The case then
  // waits for a decision again.
  Object.assign(returnCase, given)
  setReturnStatus(returnCase, applied, ['修改申请', '您已修改售后申请，请等待商家审核'])
}

export const revokeReturn = (returnCase: ReturnCase) => setReturnStatus(returnCase, revoked)

/** Closes the after-sale cases whose goods weren't sent back in time. The buyer keeps the goods and can apply again. */
export function closeOverdueReturns() {
  for (const returnCase of returnCases.filter((one) => awaitsReturnParcel(one) && now() > sendBackDeadlineOf(one)))
    setReturnStatus(
      returnCase,
      revoked,
      ['已关闭', '您未在7天内寄回商品，如仍需售后，请重新申请'],
      sendBackDeadlineOf(returnCase),
    )
}

export function markReturnAsSentBack(returnCase: ReturnCase, carrier: string, number: string) {
  // A case in status `sending` can be received only once this flag is set.
  returnCase.isSent = true
  setReturnStatus(returnCase, sending, ['商品已寄回', `${carrier} ${number}`])
}

/**
 * Pays the refund for an after-sale case, in the same way as the order was paid. The order's `taken` is lowered by the
 * same amounts, so that a later cancellation doesn't give them back again.
 */
function payRefund(returnCase: ReturnCase) {
  const order = orderByCode(returnCase.orderCode)!
  const { taken, pointsPrice } = order
  const earlier = otherRefundedCases(returnCase, order)
  // `taken` doesn't hold the cash part, so what earlier cases paid back in cash and freight is
  // subtracted here instead.
  const cash = paymentCents(order) - total(earlier.map(({ refund }) => refund!.cash + refund!.freight))
  const { goods, freight } = refundAmountsOf(returnCase)

  const cards = taken?.giftCards ?? []
  // The goods amount is spread in proportion to what is left of each means of payment. For goods
  // of 3000 with 5000 left in cash after freight, 2500 in the wallet and 2500 on a card, the
  // shares are 1500, 750 and 750. Points get no share if the order had a points price, as they are
  // then returned by piece.
  const [inCash, points, commission, wallet, ...onCards] = divideByWeights(goods, [
    cash - freight,
    pointsPrice ? 0 : (taken?.points ?? 0),
    taken?.commission ?? 0,
    taken?.wallet ?? 0,
    ...cards.map(({ amount }) => amount),
  ])
  const ofCards = cards.map(({ id }, index) => ({ id, amount: onCards[index] }))
  const fromCards = refundToGiftCards(order.code, ofCards)
  // The part that can't go back to the gift cards is credited to the wallet.
  const toWallet = wallet + fromCards
  returnCase.refund = {
    goods,
    freight,
    cash: inCash,
    points,
    commission,
    wallet: toWallet,
    giftCards: total(onCards) - fromCards,
  }
  if (taken?.pickingCard && returnCase.type !== refundSent) {
    makePickingCardUsableAgain(taken.pickingCard, order.memberId)
    // Cleared so that a second refund on the order doesn't release the same card again.
    taken.pickingCard = undefined
    returnCase.steps.at(-1)!.text = '提货卡已退回，可以重新使用'
  }
  if (fromCards)
    returnCase.steps.at(-1)!.text = `礼品卡已过期，其中¥${toYuan(fromCards).toFixed(2)}已退到钱包，其余原路退回`

  const num = totalPieces(returnCase.lines)
  const left = totalPieces(order.lines) - totalPieces(earlier.flatMap(({ lines }) => lines))
  // Points of a points price follow the pieces not yet refunded. With 900 points for 3 pieces,
  // refunding one piece gives 300 and leaves 600. The next gives half of 600, and the last gives
  // all that remains.
  const pointsBack = taken && pointsPrice ? divideByWeights(taken.points, [num, left - num])[0] : points
  recordRefund(order, returnCase, { points: pointsBack, commission, wallet: toWallet })
  if (taken) {
    taken.points -= pointsBack
    taken.commission -= commission
    // Lowered by `wallet` and not by `toWallet`, because the gift card part is taken off the
    // cards' own amounts below.
    taken.wallet -= wallet
    onCards.forEach((amount, index) => (cards[index].amount -= amount))
    // In a refund without return of sent goods, the pieces stay with the buyer.
    if (returnCase.type !== refundSent) for (const line of returnCase.lines) returnLineToStock(order, line)
    if (order.parts.every((subOrder) => isSubOrderReturnedOrRefunded(order, subOrder))) makeCouponsUsableAgain(taken)
  }
}

/**
 * Sends the goods of these sub-orders, except for those that were cancelled.
 *
 * Goods with an undecided refund request are sent, too, and the request becomes one for sent goods. If such requests
 * cover all goods of a sub-order, nothing is sent.
 */
export function shipOrder(order: Order, parts = order.parts, sentAt = now()) {
  for (const subOrder of subOrdersToShip(order).filter((subOrder) => parts.includes(subOrder))) {
    subOrder.sentAt = sentAt
    const lineIds = linesOfSubOrder(order, subOrder).map(({ id }) => id)
    const isOvertakenByShipping = ({ type, status, lines }: ReturnCase) =>
      type === refundUnsent && status === applied && lines.some(({ lineId }) => lineIds.includes(lineId))
    for (const returnCase of returnCasesOf(order).filter(isOvertakenByShipping)) {
      // Read before the reason is overwritten below. The old reason survives as text in the
      // remark, joined with what the member wrote.
      const texts = [settingLists.RETURN_REASON_1[returnCase.reasonId], returnCase.remark]
      for (const explanation of [returnCase, ...returnCase.lines]) explanation.reasonId = otherReasonId
      Object.assign(returnCase, { type: refundSent, remark: texts.filter(Boolean).join('，') })
      setReturnStatus(returnCase, applied, ['商品已发货', '商品已发货，您可以修改申请，或撤销后改为退货退款'])
    }
  }
  updateOrderStatus(order)
}

function returnLineToStock({ lines, taken }: Order, { lineId, num }: ReturnedLine) {
  const { skuId } = lines.find(({ id }) => id === lineId)!
  // One stock row has to cover the whole number, otherwise nothing is put back. Returning 2 pieces
  // from a row of 5 leaves 3, so the same pieces can't go back twice.
  const row = taken!.stock.find((row) => row.skuId === skuId && row.num >= num)
  if (!row) return
  returnToStock({ ...row, num })
  row.num -= num
}

function refundReturn(returnCase: ReturnCase) {
  // Comes first because `payRefund` may rewrite the text of the step that is added here.
  setReturnStatus(returnCase, refunded)
  payRefund(returnCase)
  updateOrderStatus(orderByCode(returnCase.orderCode)!)
}

function approveReturn(returnCase: ReturnCase) {
  const isPickedUp = needsGoodsBack(returnCase) && returnCase.way === returnShippingTypes.pickedUp
  returnCase.isSent = isPickedUp
  const statusTexts: [string, string] | undefined = isPickedUp
    ? ['审核通过', '商家已同意，快递员已上门取件']
    : undefined
  // With a pickup, the goods count as sent at once. A `giveBack` case without one also moves to
  // `sending`, but with `isSent` false, so it can't be received yet. Other cases become
  // `accepted`.
  setReturnStatus(returnCase, isPickedUp || returnCase.type === giveBack ? sending : accepted, statusTexts)
}

interface ReturnDecision {
  title: string
  from: number
  types: ReturnCaseType[]
  change: (returnCase: ReturnCase) => void
}

/** Decisions of the retailer about an after-sale case. They are made on the operator page (`/sandbox/`). */
const returnDecisions: ReturnDecision[] = [
  { title: '同意', from: applied, types: [refundUnsent, refundSent, giveBack, exchange], change: approveReturn },
  {
    title: '拒绝',
    from: applied,
    types: [refundUnsent, refundSent, giveBack, exchange],
    change: (returnCase) => setReturnStatus(returnCase, refused),
  },
  { title: '退款', from: accepted, types: [refundUnsent, refundSent], change: refundReturn },
  { title: '收货并退款', from: sending, types: [giveBack], change: refundReturn },
  {
    title: '验货不通过',
    from: sending,
    types: [giveBack],
    change: (returnCase) => setReturnStatus(returnCase, turnedBack),
  },
  {
    title: '收货并换新',
    from: sending,
    types: [exchange],
    change: (returnCase) => setReturnStatus(returnCase, exchanged),
  },
]
/**
 * Returns the retailer's decisions that are possible now for an after-sale case. Goods can't be received before the
 * member has sent them.
 */
export const possibleReturnDecisions = ({ status, type, isSent }: ReturnCase) =>
  returnDecisions.filter(({ from, types }) => from === status && types.includes(type) && (from !== sending || isSent))
