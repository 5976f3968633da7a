import { goodsReturnTypes, returnTypes } from '@/api/codes/return'
import { returnToStock } from '../goods/departures'
import { freePickingCard } from '../member/picking-cards'
import { settingLists } from '../settings/settings'
import { now } from '../tools/clock'
import { spread, total, totalNum, toYuan } from '../tools/money'
import { nextId } from '../tools/table'
import { recordRefund, paymentCents, refillGiftCards } from './order-money'
import { isPaidBack, linesOfPart } from './order-parts'
import { orderOf, orderStatus, returnCoupons, type Order } from './orders'
import { finishPickup } from './pickup-codes'
import {
  awaitsShipping,
  casesOf,
  comesBack,
  isReturnOpen,
  newReturnCode,
  otherReason,
  partsToShip,
  refundsBefore,
  returnCases,
  returnStatus,
  returnStatusTextsOf,
  sendableUntil,
  waitsForParcel,
  worthOfCase,
  type ReturnCase,
  type ReturnedLine,
  type ReturnReason,
  type ReturnType,
} from './return-cases'

const { applied, accepted, refused, sending, exchanged, turnedBack, refunded, revoked } = returnStatus
const { refundUnsent, refundSent, giveBack, exchange } = returnTypes

function enter(one: ReturnCase, status: number, [title, text] = returnStatusTextsOf(one, status), time = now()) {
  one.status = status
  one.steps.push({ title, text, time })
  const order = orderOf(one.orderCode)!
  const isAfterSale = casesOf(order).some(isReturnOpen)
  const { afterSales = [] } = order
  if (!isAfterSale) Object.assign(afterSales.at(-1) ?? {}, { to: time })
  else if (!order.isAfterSale) afterSales.push({ from: time })
  Object.assign(order, { isAfterSale, afterSales })
  if (status !== refunded) moveOn(order)
}

/**
 * Updates the status of an order after some of its goods were sent, cancelled or returned. They may have been the last
 * that the order was waiting for.
 */
function moveOn(order: Order) {
  if (order.status === orderStatus.toShip && !awaitsShipping(order)) order.status = orderStatus.toReceive
  finishPickup(order)
}

type Given = Pick<ReturnCase, 'type' | 'lines'> & ReturnReason

export function openReturn({ code: orderCode, memberId }: Order, given: Given): ReturnCase {
  const base = { id: nextId(returnCases), code: newReturnCode(), orderCode, memberId, createdAt: now(), steps: [] }
  const one: ReturnCase = { ...base, status: applied, ...given }
  returnCases.push(one)
  enter(one, applied)
  return one
}

export function changeReturn(one: ReturnCase, given: Given) {
  Object.assign(one, given)
  enter(one, applied, ['修改申请', '您已修改售后申请，请等待商家审核'])
}

export const revokeReturn = (one: ReturnCase) => enter(one, revoked)

/** Closes the cases whose goods weren't sent back in time. The buyer keeps the goods and can apply again. */
export function endUnsentReturns() {
  for (const one of returnCases.filter((one) => waitsForParcel(one) && now() > sendableUntil(one)))
    enter(one, revoked, ['已关闭', '您未在7天内寄回商品，如仍需售后，请重新申请'], sendableUntil(one))
}

export function sendBack(one: ReturnCase, carrier: string, number: string) {
  one.isSent = true
  enter(one, sending, ['商品已寄回', `${carrier} ${number}`])
}

/**
 * Refunds a case in the same way as the order was paid. The refunded amounts are subtracted from the order's `taken`,
 * so that they aren't given back twice.
 */
function payBack(one: ReturnCase) {
  const order = orderOf(one.orderCode)!
  const { taken, pointsPrice } = order
  const earlier = refundsBefore(one, order)
  const cash = paymentCents(order) - total(earlier.map(({ refund }) => refund!.cash + refund!.freight))
  const { goods, freight } = worthOfCase(one)

  const cards = taken?.giftCards ?? []
  const [inCash, points, commission, wallet, ...onCards] = spread(goods, [
    cash - freight,
    pointsPrice ? 0 : (taken?.points ?? 0),
    taken?.commission ?? 0,
    taken?.wallet ?? 0,
    ...cards.map(({ amount }) => amount),
  ])
  const ofCards = cards.map(({ id }, index) => ({ id, amount: onCards[index] }))
  const fromCards = refillGiftCards(order.code, ofCards)
  const toWallet = wallet + fromCards
  one.refund = {
    goods,
    freight,
    cash: inCash,
    points,
    commission,
    wallet: toWallet,
    giftCards: total(onCards) - fromCards,
  }
  if (taken?.pickingCard && one.type !== refundSent) {
    freePickingCard(taken.pickingCard, order.memberId)
    taken.pickingCard = undefined
    one.steps.at(-1)!.text = '提货卡已退回，可以重新使用'
  }
  if (fromCards) one.steps.at(-1)!.text = `礼品卡已过期，其中¥${toYuan(fromCards).toFixed(2)}已退到钱包，其余原路退回`

  const num = totalNum(one.lines)
  const left = totalNum(order.lines) - totalNum(earlier.flatMap(({ lines }) => lines))
  const pointsBack = taken && pointsPrice ? spread(taken.points, [num, left - num])[0] : points
  recordRefund(order, one, { points: pointsBack, commission, wallet: toWallet })
  if (taken) {
    taken.points -= pointsBack
    taken.commission -= commission
    taken.wallet -= wallet
    onCards.forEach((amount, index) => (cards[index].amount -= amount))
    if (one.type !== refundSent) for (const line of one.lines) shelve(order, line)
    if (order.parts.every((part) => isPaidBack(order, part))) returnCoupons(taken)
  }
}

/**
 * Sends the goods of these parts, except for those that were cancelled.
 * A refund request for some of the goods may still be undecided. These goods are sent together with the rest of their
 * part. The request then becomes one for sent goods, and the buyer can change it. If such requests cover all goods of a
 * part, the part isn't sent.
 */
export function shipOrder(order: Order, parts = order.parts, sentAt = now()) {
  for (const part of partsToShip(order).filter((part) => parts.includes(part))) {
    part.sentAt = sentAt
    const own = linesOfPart(order, part).map(({ id }) => id)
    const isOvertaken = ({ type, status, lines }: ReturnCase) =>
      type === refundUnsent && status === applied && lines.some(({ lineId }) => own.includes(lineId))
    for (const one of casesOf(order).filter(isOvertaken)) {
      const texts = [settingLists.RETURN_REASON_1[one.reasonId], one.remark]
      for (const said of [one, ...one.lines]) said.reasonId = otherReason
      Object.assign(one, { type: refundSent, remark: texts.filter(Boolean).join('，') })
      enter(one, applied, ['商品已发货', '商品已发货，您可以修改申请，或撤销后改为退货退款'])
    }
  }
  moveOn(order)
}

function shelve({ lines, taken }: Order, { lineId, num }: ReturnedLine) {
  const { skuId } = lines.find(({ id }) => id === lineId)!
  const row = taken!.stock.find((row) => row.skuId === skuId && row.num >= num)
  if (!row) return
  returnToStock({ ...row, num })
  row.num -= num
}

function refund(one: ReturnCase) {
  enter(one, refunded)
  payBack(one)
  moveOn(orderOf(one.orderCode)!)
}

function agree(one: ReturnCase) {
  const isFetched = comesBack(one) && one.way === goodsReturnTypes.pickedUp
  one.isSent = isFetched
  const statusTexts: [string, string] | undefined = isFetched ? ['审核通过', '商家已同意，快递员已上门取件'] : undefined
  enter(one, isFetched || one.type === giveBack ? sending : accepted, statusTexts)
}

interface ReturnStep {
  title: string
  from: number
  types: ReturnType[]
  change: (one: ReturnCase) => void
}

/** Decisions of the retailer about a case, which are made on the operator page. */
const returnSteps: ReturnStep[] = [
  { title: '同意', from: applied, types: [refundUnsent, refundSent, giveBack, exchange], change: agree },
  {
    title: '拒绝',
    from: applied,
    types: [refundUnsent, refundSent, giveBack, exchange],
    change: (one) => enter(one, refused),
  },
  { title: '退款', from: accepted, types: [refundUnsent, refundSent], change: refund },
  { title: '收货并退款', from: sending, types: [giveBack], change: refund },
  { title: '验货不通过', from: sending, types: [giveBack], change: (one) => enter(one, turnedBack) },
  { title: '收货并换新', from: sending, types: [exchange], change: (one) => enter(one, exchanged) },
]
/** Returns the decisions that are possible now. Goods can't be received before the member has sent them. */
export const returnStepsOf = ({ status, type, isSent }: ReturnCase) =>
  returnSteps.filter(({ from, types }) => from === status && types.includes(type) && (from !== sending || isSent))
