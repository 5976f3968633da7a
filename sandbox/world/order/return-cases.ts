import { randomInt } from 'node:crypto'
import { orderSource } from '@/api/codes/order'
import { HermesType } from '@/api/codes/promotion'
import { returnStatus, returnTypes } from '@/api/codes/return'
import { sameId } from '@/utils/same-id'
import { productByName } from '../goods/goods'
import { day, hour, minute, now, timeText } from '../tools/clock'
import { total, totalPieces } from '../tools/money'
import { table } from '../tools/table'
import { isCardLine } from './bought-cards'
import {
  addDemoOrderTransactions,
  recordRefund,
  isLineReturnedOrRefunded,
  amountPaidForLine,
  demoPaymentFields,
  paymentCents,
} from './order-money'
import { isNeverSent, isSubOrderReturnedOrRefunded, isServiceLine, linesOfSubOrder, subOrderOfLine } from './sub-orders'
import {
  timeAfterCompletion,
  awaitsTrialDraw,
  needsGroupMembers,
  newOrderCode,
  newOrderLine,
  orderByCode,
  orders,
  orderStatus,
  type Order,
  type OrderLine,
  type SubOrder,
} from './orders'

const { refundUnsent, refundSent, giveBack, exchange } = returnTypes
export type ReturnCaseType = (typeof returnTypes)[keyof typeof returnTypes]
export const returnTypeText = {
  [refundUnsent]: '仅退款',
  [refundSent]: '仅退款',
  [giveBack]: '退货退款',
  [exchange]: '换货',
}

export { returnStatus }

/** Refund for an after-sale case. All amounts are in cents. */
interface Refund {
  /**
   * Refund for the goods, and for the part of the delivery fee that wasn't paid in money. The fields below `freight`
   * divide this amount by payment method.
   */
  goods: number
  /** Refund for the part of the delivery fee that was paid in money. */
  freight: number
  cash: number
  points: number
  commission: number
  wallet: number
  giftCards: number
}

/** Order line in an after-sale case, with the member's reason. */
export interface ReturnedLine extends Partial<ReturnReason> {
  id: number
  /** Id of the order line. */
  lineId: number
  /** Number of pieces. 0 means that the member keeps all pieces and asks only for a part of the price. */
  num: number
  /**
   * Value in cents of what is returned or refunded by this case. Later cases can refund only the rest of the order
   * line's value.
   */
  worth: number
  /** Refund that the member asks for, in cents. */
  asked: number
}

/** Number of the reason "其他" (other), which is the last in every list of reasons. */
export const otherReasonId = 4

/** Member's explanation for an after-sale case. */
export interface ReturnReason {
  /** Whether the goods have arrived. 1: no, 2: yes, 0: the form didn't ask. */
  goodsStatus: number
  /** Method of sending the goods back: one of `returnShippingTypes`. */
  way: number
  reasonId: number
  remark: string
  pictures: string[]
  videos: string[]
}

/** After-sale case: a member's request for a refund, a return or an exchange. */
export interface ReturnCase extends ReturnReason {
  id: number
  code: string
  orderCode: string
  memberId: number
  type: ReturnCaseType
  status: number
  lines: ReturnedLine[]
  createdAt: number
  steps: { title: string; text: string; time: number }[]
  /** Whether the member has sent the goods back, or a courier has picked them up. */
  isSent?: boolean
  refund?: Refund
  /** Compensation in addition to the refund, in cents. */
  compensation?: number
  /** Whether the member has deleted the case from the list. */
  isHidden?: boolean
}

const { toShip, toReceive, done } = orderStatus
const { applied, accepted, refused, sending, exchanged, turnedBack, refunded, revoked } = returnStatus

export const isReturnOpen = ({ status }: Pick<ReturnCase, 'status'>) =>
  status === applied || status === accepted || status === sending

/**
 * Returns the latest time for an after-sale case, or `Infinity` until the order is complete. Without a `type`, this is
 * the time for exchanges, which are possible for longest.
 */
export const returnDeadlineOf = (order: Order, type: ReturnCaseType = exchange) =>
  order.doneAt ? timeAfterCompletion(order, type === exchange ? 15 : 7) : Infinity

const isGift = ({ addedAs }: OrderLine) => addedAs === HermesType.gift

/**
 * Returns the types of after-sale case that are possible for an order line. They depend on whether its store has sent
 * the goods.
 */
export function returnTypesAllowedByStatus(order: Order, line: OrderLine): ReturnCaseType[] {
  const isPaid = order.paidAt || order.status === done
  if (!isPaid || awaitsTrialDraw(order) || needsGroupMembers(order)) return []
  if (order.status === done)
    return ([refundSent, giveBack, exchange] as const).filter((type) => now() <= returnDeadlineOf(order, type))
  if (order.status !== toShip && order.status !== toReceive) return []
  return subOrderOfLine(order, line).sentAt ? [refundSent, giveBack, exchange] : [refundUnsent]
}

/**
 * Returns the delivery fee that was paid for a sub-order, in cents. Demo orders don't store it, so what was paid beyond
 * the price of the goods counts as the fee of their first sub-order.
 */
function paidFreight(order: Order, subOrder: SubOrder) {
  if (subOrder.freight !== undefined) return subOrder.freight
  const { points = 0, commission = 0, wallet = 0, giftCards = 0 } = order.bill ?? {}
  const paid = paymentCents(order) + points + commission + wallet + giftCards
  const rest = Math.max(0, Math.round(paid - total(order.lines.map((line) => amountPaidForLine(order, line)))))
  return subOrder === order.parts[0] ? rest : 0
}

/**
 * Returns the number of pieces that can't be returned, since the buyer has used them in the store. Once the order is
 * complete, only services count.
 */
function usedPieceCount(order: Order, line: OrderLine) {
  if (order.doneAt) return isServiceLine(line) ? line.num : 0
  return isNeverSent(order, line) ? (line.handedOut ?? 0) : 0
}

interface ReturnableLine {
  line: OrderLine
  isGift: boolean
  /** Number of pieces that can still be returned. */
  num: number
  /** Number of pieces that were returned, or for which a case is open. Exchanges don't count. */
  returned: number
  /** Refund for all `num` pieces, in cents. */
  amount: number
  /** Refund for one piece, in cents. */
  onePrice: number
}

/**
 * Returns what can still be returned of each order line, and for how much.
 * - Pieces in an open case are left out, except for those in `editedCase`, which the member is editing.
 * - Pieces of a refused or withdrawn case can be returned again, and so can exchanged pieces.
 * - After a refund for a part of the price, the pieces can still be returned for the rest.
 */
export function returnableLinesOf(order: Order, editedCase?: ReturnCase): ReturnableLine[] {
  const reservesPieces = (one: ReturnCase) => one !== editedCase && (isReturnOpen(one) || one.status === refunded)
  const reservingCases = returnCasesOf(order).filter(reservesPieces)
  return order.lines.map((line) => {
    const linesInCases = (cases: ReturnCase[]) =>
      cases.flatMap(({ lines }) => lines.filter(({ lineId }) => lineId === line.id))
    const taken = linesInCases(reservingCases)
    const paid = amountPaidForLine(order, line)
    const onePrice = Math.floor(paid / line.num)
    const used = usedPieceCount(order, line)
    const amount = Math.max(0, paid - total(taken.map(({ worth }) => worth)) - used * onePrice)
    const hasOpenRefundCase =
      linesInCases(reservingCases.filter((one) => one.type === refundSent && isReturnOpen(one))).length > 0
    return {
      line,
      isGift: isGift(line),
      num:
        hasOpenRefundCase || isLineReturnedOrRefunded(order, { ...line, refunded: paid - amount })
          ? 0
          : Math.max(0, line.num - totalPieces(taken) - used),
      returned: totalPieces(linesInCases(reservingCases.filter(({ type }) => type !== exchange))),
      amount,
      onePrice,
    }
  })
}

/**
 * Returns the types of after-sale case that the member can open for a line now. Cards have none, and neither have
 * gifts, which go back with their goods.
 */
export function availableReturnTypes(order: Order, line: OrderLine) {
  const { isGift, num } = returnableLinesOf(order).find((one) => one.line === line)!
  return isGift || isCardLine(line) || !num
    ? []
    : returnTypesAllowedByStatus(order, line).map((type) => ({ type, availableReturnProductItemNum: num }))
}
export const hasReturnableLines = (order: Order) => order.lines.some((line) => availableReturnTypes(order, line).length)

/**
 * Returns the value of these pieces, in cents. The last piece gets the remainder: three pieces for ¥25.00 are worth
 * 8.33, 8.33 and 8.34.
 */
const valueOfPieces = ({ num, amount, onePrice }: ReturnableLine, wanted: number) =>
  wanted === num ? amount : Math.min(wanted * onePrice, amount)

export interface RequestedReturnLine {
  lineId: unknown
  num: number
  /** Refund that the member asks for, in cents. If missing, the full value of the pieces is meant. */
  asked?: number
}

/**
 * Returns the lines of an after-sale case, or a text that says why the case is refused. Gifts are added when the last
 * goods of their store are returned.
 */
export function returnLinesOrRefusal(
  order: Order,
  type: ReturnCaseType,
  wanted: RequestedReturnLine[],
  editedCase?: ReturnCase,
) {
  const open = returnableLinesOf(order, editedCase)
  const lines: Omit<ReturnedLine, 'id'>[] = []
  for (const { lineId, num: asksFor, asked } of wanted) {
    const found = open.find(({ line }) => sameId(line.id, lineId))
    if (!found) return '商品不存在'
    if (found.isGift) continue
    if (!returnTypesAllowedByStatus(order, found.line).includes(type)) return '订单状态已变化，请返回后重新申请'
    // Cards can't be returned, since the buyer has already seen the password.
    if (isCardLine(found.line)) return '电子卡售出后不支持退换'
    const isRefundOnly = type === refundSent
    const num = isRefundOnly ? found.num : asksFor
    const isDuplicate = lines.some((line) => line.lineId === found.line.id)
    if (isDuplicate || !Number.isInteger(num) || num < 1 || num > found.num) return `${found.line.name}的可售后数量不足`
    const most = valueOfPieces(found, num)
    // Unsent goods are always refunded in full. Otherwise the shop would keep both the goods and the rest of the price.
    const sum = type === refundUnsent ? most : Math.min(Math.max(asked ?? most, 0), most)
    const isPart = isRefundOnly && sum < most
    lines.push({ lineId: found.line.id, num: isPart ? 0 : num, worth: isPart ? sum : most, asked: sum })
  }
  if (!lines.length) return '暂无售后商品'
  const isFullyReturned = ({ line, returned }: ReturnableLine) =>
    returned + (lines.find(({ lineId }) => lineId === line.id)?.num ?? 0) >= line.num
  const isGiftWithoutGoods = (gift: ReturnableLine) =>
    open.every(
      (one) =>
        one.isGift || subOrderOfLine(order, one.line) !== subOrderOfLine(order, gift.line) || isFullyReturned(one),
    )
  const gifts = open.filter((one) => one.isGift && one.num && isGiftWithoutGoods(one))
  lines.push(...gifts.map(({ line, num, amount }) => ({ lineId: line.id, num, worth: amount, asked: amount })))
  return lines.map((line, index) => ({ id: index + 1, ...line }))
}

export const returnCasesOf = ({ code }: Order) => returnCases.filter(({ orderCode }) => orderCode === code)

const pieceCountWithoutRefunds = (order: Order, { id, num }: OrderLine, isGivenUp: (one: ReturnCase) => boolean) =>
  num -
  totalPieces(
    returnCasesOf(order)
      .filter((one) => one.type === refundUnsent && isGivenUp(one))
      .flatMap(({ lines }) => lines.filter(({ lineId }) => lineId === id)),
  )
/**
 * Returns the number of pieces that are sent. Pieces are left out if the buyer has asked for a refund before the
 * shipment, unless the request was refused or withdrawn.
 */
export const pieceCountToSend = (order: Order, line: OrderLine) =>
  pieceCountWithoutRefunds(order, line, (one) => isReturnOpen(one) || one.status === refunded)

const unsentSubOrdersWith = (order: Order, isWanted: (line: OrderLine) => boolean) =>
  order.parts.filter(
    (subOrder) =>
      !subOrder.sentAt && linesOfSubOrder(order, subOrder).some((line) => !isNeverSent(order, line) && isWanted(line)),
  )
/**
 * Returns the sub-orders whose goods are still to be sent. The caller has to check whether the order waits for
 * something, such as its payment or its group.
 */
export const subOrdersToShip = (order: Order) => unsentSubOrdersWith(order, (line) => pieceCountToSend(order, line) > 0)
/**
 * Whether the order still has goods to send. Goods with an open refund request count, since the buyer can withdraw the
 * request and receive them after all.
 */
export const hasGoodsToSend = (order: Order) =>
  unsentSubOrdersWith(order, (line) => pieceCountWithoutRefunds(order, line, ({ status }) => status === refunded) > 0)
    .length > 0

export const needsGoodsBack = ({ type }: Pick<ReturnCase, 'type'>) => type === giveBack || type === exchange

/** Whether the store has agreed to take the goods back, and the member has yet to send them. */
export const awaitsReturnParcel = ({ status, type, isSent }: Pick<ReturnCase, 'status' | 'type' | 'isSent'>) =>
  !isSent && (status === sending || (status === accepted && type === exchange))
export const sendBackDeadlineOf = ({ steps }: ReturnCase) => steps.at(-1)!.time + 7 * day

const statusTexts: Record<number, [title: string, text: string]> = {
  [applied]: ['提交申请', '您的售后申请已提交，请等待商家审核'],
  [refused]: ['审核未通过', '商家未同意本次申请，如有疑问请联系客服'],
  [exchanged]: ['换货完成', '新商品已寄出，请注意查收'],
  [turnedBack]: ['验货未通过', '退回的商品影响二次销售，已为您寄回'],
  [refunded]: ['退款成功', '退款已原路退回，请注意查收'],
  [revoked]: ['已撤销', '您已撤销本次售后申请'],
}
const approvalTextsFor = (returnCase: Pick<ReturnCase, 'type'>): [string, string] =>
  needsGoodsBack(returnCase)
    ? ['请寄回商品', '商家已同意，请在7天内寄回商品并填写物流信息']
    : ['审核通过', '商家已同意退款，正在为您办理']
export const returnStatusTextsOf = (returnCase: Pick<ReturnCase, 'type'>, status: number) =>
  statusTexts[status] ?? approvalTextsFor(returnCase)

const subOrderOfCase = (order: Order, { lines: [{ lineId }] }: ReturnCase) =>
  subOrderOfLine(
    order,
    order.lines.find(({ id }) => id === lineId)!,
  )

const hasNothingLeftToReturn = (order: Order, subOrder: SubOrder) =>
  returnableLinesOf(order).every(({ line, num }) => !num || subOrderOfLine(order, line) !== subOrder)

/**
 * Returns the delivery fee that is refunded with a case, in cents. It is refunded when everything in an unsent
 * sub-order was cancelled, together with the last of the cases.
 */
function freightRefundOf(returnCase: ReturnCase, order: Order) {
  const subOrder = subOrderOfCase(order, returnCase)
  const endsLater = (other: ReturnCase) =>
    isReturnOpen(other) &&
    (!isReturnOpen(returnCase) || other.id > returnCase.id) &&
    subOrderOfCase(order, other) === subOrder
  const isLast =
    returnCase.type === refundUnsent &&
    !subOrder.sentAt &&
    hasNothingLeftToReturn(order, subOrder) &&
    !returnCasesOf(order).some(endsLater)
  return isLast ? paidFreight(order, subOrder) : 0
}

/** Returns the delivery fees that are refunded if the buyer cancels everything that is still unsent, in cents. */
export function refundableFreightOf(order: Order) {
  const unsent = order.parts.filter((subOrder) => !subOrder.sentAt && !isSubOrderReturnedOrRefunded(order, subOrder))
  const open = unsent.filter((subOrder) => !hasNothingLeftToReturn(order, subOrder))
  return total((open.length ? open : unsent).map((subOrder) => paidFreight(order, subOrder)))
}

export const otherRefundedCases = (returnCase: ReturnCase, order: Order) =>
  returnCasesOf(order).filter((other) => other !== returnCase && other.refund)

/**
 * Returns the refund for a case. `freight` is the part of the delivery fee that was paid in money. `goods` includes the
 * rest of the fee.
 */
export function refundAmountsOf(returnCase: ReturnCase): Pick<Refund, 'goods' | 'freight'> {
  if (returnCase.refund) return returnCase.refund
  const order = orderByCode(returnCase.orderCode)!
  const cash =
    paymentCents(order) -
    total(otherRefundedCases(returnCase, order).map(({ refund }) => refund!.cash + refund!.freight))
  const allFreight = freightRefundOf(returnCase, order)
  const freight = Math.min(allFreight, cash)
  return { goods: total(returnCase.lines.map(({ asked }) => asked)) + allFreight - freight, freight }
}

export const newReturnCode = (time = now()) =>
  `SH${timeText(time).slice(2, 10).replaceAll('-', '')}${randomInt(10 ** 9, 10 ** 10)}`

const demoReturns: [ReturnCaseType, goods: string, path: number[], own?: Partial<ReturnCase>][] = [
  [3, '直筒牛仔裤', [applied], { remark: '腰围大了一码' }],
  [4, '印花纯棉T恤', [applied, accepted], { reasonId: 2, remark: '想换成浅色的' }],
  [3, '麦饭石不粘平底锅', [applied, sending], { reasonId: 2, remark: '锅底有一处划痕' }],
  [2, '阳山水蜜桃', [applied, accepted, refunded], { goodsStatus: 2, remark: '有两个压坏了', compensation: 500 }],
  [2, '玻璃密封罐', [applied, refused], { goodsStatus: 2, reasonId: 3 }],
  [4, '鸡翅木筷子', [applied, accepted, exchanged], { isSent: true, reasonId: 3 }],
  [3, '手工拉面', [applied, revoked], { reasonId: 3 }],
]

/** Creates the demo member's after-sale cases, newest first. Each belongs to an order of its own. */
const demoReturnCases = () =>
  demoReturns.map(([type, name, path, fields], index): ReturnCase => {
    const createdAt = now() - (index * 40 + 5) * hour
    const order = demoReturnedOrder(name, createdAt - 4 * day, 1901 + index)
    const [line] = order.lines
    const worth = amountPaidForLine(order, line)
    const part = Math.floor(worth / 10)
    const status = path.at(-1)!
    if (isReturnOpen({ status })) Object.assign(order, { isAfterSale: true, afterSales: [{ from: createdAt }] })
    const isPaidBack = status === refunded
    if (isPaidBack) Object.assign(order, demoPaymentFields(order, { points: part, wallet: part }))
    addDemoOrderTransactions(order)
    orders.push(order)
    const returnCase: ReturnCase = {
      id: demoReturns.length - index,
      code: newReturnCode(createdAt),
      orderCode: order.code,
      memberId: order.memberId,
      type,
      status,
      lines: [{ id: 1, lineId: line.id, num: 1, worth, asked: worth }],
      createdAt,
      steps: path.map((status, index) => {
        const [title, text] = returnStatusTextsOf({ type }, status)
        return { title, text, time: createdAt + index * hour }
      }),
      refund: isPaidBack
        ? {
            goods: worth,
            freight: 0,
            cash: worth - 2 * part,
            points: part,
            commission: 0,
            wallet: part,
            giftCards: 0,
          }
        : undefined,
      goodsStatus: 0,
      way: 0,
      reasonId: 1,
      remark: '',
      pictures: [],
      videos: [],
      ...fields,
    }
    if (isPaidBack) {
      recordRefund(order, returnCase, returnCase.refund!, returnCase.steps.at(-1)!.time)
      order.taken = undefined
    }
    return returnCase
  })

function demoReturnedOrder(name: string, createdAt: number, lineId: number): Order {
  const product = productByName(name)
  return {
    code: newOrderCode(createdAt),
    memberId: 10001,
    status: done,
    source: orderSource.mall,
    storeId: product.storeId,
    lines: [newOrderLine(lineId, product, product.skus[0], 1)],
    parts: [{ storeId: product.storeId, delivery: '普通快递', sentAt: createdAt + day }],
    deliveryFee: 0,
    receiver: { name: '小满', mobile: '13800000000', address: '上海市浦东新区世纪大道100号' },
    createdAt,
    paidAt: createdAt + minute,
    doneAt: createdAt + 3 * day,
  }
}

export const returnCases = table<ReturnCase>('returns', demoReturnCases)
