import { randomInt } from 'node:crypto'
import { orderSource } from '@/api/codes/order'
import { HermesType } from '@/api/codes/promotion'
import { returnStatus, returnTypes } from '@/api/codes/return'
import { sameId } from '@/utils/same-id'
import { goodsNamed } from '../goods/goods'
import { day, hour, minute, now, timeText } from '../tools/clock'
import { total, totalNum } from '../tools/money'
import { table } from '../tools/table'
import { isCardLine } from './bought-cards'
import { bookPast, bookRefund, isGivenBack, paidFor, paidWith, paymentCents } from './order-money'
import { isNeverSent, isPaidBack, isServiceLine, linesOfPart, partOfLine } from './order-parts'
import {
  daysLater,
  isBeforeDraw,
  isGathering,
  newOrderCode,
  orderLine,
  orderOf,
  orders,
  orderStatus,
  type Order,
  type OrderLine,
  type OrderPart,
} from './orders'

const { refundUnsent, refundSent, giveBack, exchange } = returnTypes
export type ReturnType = (typeof returnTypes)[keyof typeof returnTypes]
export const returnTypeText = {
  [refundUnsent]: '仅退款',
  [refundSent]: '仅退款',
  [giveBack]: '退货退款',
  [exchange]: '换货',
}

export { returnStatus }

/** Sums are cents. */
interface Refund {
  /** What was paid for the goods, however it was paid. */
  goods: number
  /** As far as it was paid in money. */
  freight: number
  cash: number
  points: number
  commission: number
  wallet: number
  giftCards: number
}

/** With what the member says about it. */
export interface ReturnedLine extends Partial<ReturnReason> {
  id: number
  /** The order's. */
  lineId: number
  /** 0 where a part of the money is asked for, and nothing else. */
  num: number
  /** In cents: what these pieces came to, and what the member asks for. */
  worth: number
  asked: number
}

/** Every list of reasons ends with it. */
export const otherReason = 4

/** What the member says about a return. */
export interface ReturnReason {
  /** 1 the goods haven't come, 2 they have; 0 not asked. */
  goodsStatus: number
  /** One of `goodsReturnTypes`. */
  way: number
  reasonId: number
  remark: string
  pictures: string[]
  videos: string[]
}

export interface ReturnCase extends ReturnReason {
  id: number
  code: string
  orderCode: string
  memberId: number
  type: ReturnType
  status: number
  lines: ReturnedLine[]
  createdAt: number
  steps: { title: string; text: string; time: number }[]
  /** The goods are on their way back. */
  isSent?: boolean
  refund?: Refund
  /** In cents, on top. */
  compensation?: number
  /** The member doesn't want to see it any more. */
  isHidden?: boolean
}

const { toShip, toReceive, done } = orderStatus
const { applied, accepted, refused, sending, exchanged, turnedBack, refunded, revoked } = returnStatus

export const isReturnOpen = ({ status }: Pick<ReturnCase, 'status'>) =>
  status === applied || status === accepted || status === sending

/** Goods can be exchanged for longest. */
export const returnableUntil = (order: Order, type: ReturnType = exchange) =>
  order.doneAt ? daysLater(order, type === exchange ? 15 : 7) : Infinity

const isGift = ({ addedAs }: OrderLine) => addedAs === HermesType.gift

/** By what has become of the line's own store's part. */
export function returnTypesOf(order: Order, line: OrderLine): ReturnType[] {
  const isPaid = order.paidAt || order.status === done
  if (!isPaid || isBeforeDraw(order) || isGathering(order)) return []
  if (order.status === done)
    return ([refundSent, giveBack, exchange] as const).filter((type) => now() <= returnableUntil(order, type))
  if (order.status !== toShip && order.status !== toReceive) return []
  return partOfLine(order, line).sentAt ? [refundSent, giveBack, exchange] : [refundUnsent]
}

/** In cents: what a member has paid for a part beside its goods. Older orders don't know for which. */
function paidFreight(order: Order, part: OrderPart) {
  if (part.freight !== undefined) return part.freight
  const { points = 0, commission = 0, wallet = 0, giftCards = 0 } = order.bill ?? {}
  const paid = paymentCents(order) + points + commission + wallet + giftCards
  const rest = Math.max(0, Math.round(paid - total(order.lines.map((line) => paidFor(order, line)))))
  return part === order.parts[0] ? rest : 0
}

/** A service that was had can't come back, nor can what was handed over with it as long as the rest is awaited. */
function usedNum(order: Order, line: OrderLine) {
  if (order.doneAt) return isServiceLine(line) ? line.num : 0
  return isNeverSent(order, line) ? (line.handedOut ?? 0) : 0
}

interface Returnable {
  line: OrderLine
  isGift: boolean
  num: number
  /** Pieces that were given back. */
  returned: number
  /** In cents: for all these pieces, and for one of several. */
  amount: number
  onePrice: number
}

/**
 * What of an order can still be returned, and for how much: everybody who wants to know asks here. Open cases hold their
 * pieces, also against a second device; refused and revoked ones let them go, and so does an exchange that is done. Money
 * alone leaves the pieces with the buyer, who can return them for the rest of it.
 */
export function returnableOf(order: Order, changed?: ReturnCase): Returnable[] {
  const holds = (one: ReturnCase) => one !== changed && (isReturnOpen(one) || one.status === refunded)
  const held = casesOf(order).filter(holds)
  return order.lines.map((line) => {
    const linesOf = (cases: ReturnCase[]) =>
      cases.flatMap(({ lines }) => lines.filter(({ lineId }) => lineId === line.id))
    const taken = linesOf(held)
    const paid = paidFor(order, line)
    const onePrice = Math.floor(paid / line.num)
    const used = usedNum(order, line)
    const amount = Math.max(0, paid - total(taken.map(({ worth }) => worth)) - used * onePrice)
    const isAsked = linesOf(held.filter((one) => one.type === refundSent && isReturnOpen(one))).length > 0
    return {
      line,
      isGift: isGift(line),
      num:
        isAsked || isGivenBack(order, { ...line, refunded: paid - amount })
          ? 0
          : Math.max(0, line.num - totalNum(taken) - used),
      returned: totalNum(linesOf(held.filter(({ type }) => type !== 4))),
      amount,
      onePrice,
    }
  })
}

/** What the member can do with a line now. A gift goes along with the goods that it came for. */
export function returnTypesFor(order: Order, line: OrderLine) {
  const { isGift, num } = returnableOf(order).find((one) => one.line === line)!
  return isGift || isCardLine(line) || !num
    ? []
    : returnTypesOf(order, line).map((type) => ({ type, availableReturnProductItemNum: num }))
}
export const canReturn = (order: Order) => order.lines.some((line) => returnTypesFor(order, line).length)

/** The last pieces take the rest: three for 25.00 are worth 8.33, 8.33 and 8.34. */
const worthOf = ({ num, amount, onePrice }: Returnable, wanted: number) =>
  wanted === num ? amount : Math.min(wanted * onePrice, amount)

export interface Wanted {
  lineId: unknown
  num: number
  /** In cents; not told: all that the pieces are worth. */
  asked?: number
}

/** The lines of a case, or why there is none. Gifts come along with the last of their store's goods. */
export function judgeReturn(order: Order, type: ReturnType, wanted: Wanted[], changed?: ReturnCase) {
  const open = returnableOf(order, changed)
  const lines: Omit<ReturnedLine, 'id'>[] = []
  for (const { lineId, num: asksFor, asked } of wanted) {
    const found = open.find(({ line }) => sameId(line.id, lineId))
    if (!found) return '商品不存在'
    if (found.isGift) continue
    if (!returnTypesOf(order, found.line).includes(type)) return '订单状态已变化，请返回后重新申请'
    // Its password is known by now.
    if (isCardLine(found.line)) return '电子卡售出后不支持退换'
    const isMoneyAlone = type === refundSent
    const num = isMoneyAlone ? found.num : asksFor
    const isTwice = lines.some((line) => line.lineId === found.line.id)
    if (isTwice || !Number.isInteger(num) || num < 1 || num > found.num) return `${found.line.name}的可售后数量不足`
    const most = worthOf(found, num)
    // Of what isn't sent the rest would be the shop's.
    const sum = type === refundUnsent ? most : Math.min(Math.max(asked ?? most, 0), most)
    const isPart = isMoneyAlone && sum < most
    lines.push({ lineId: found.line.id, num: isPart ? 0 : num, worth: isPart ? sum : most, asked: sum })
  }
  if (!lines.length) return '暂无售后商品'
  const isTaken = ({ line, returned }: Returnable) =>
    returned + (lines.find(({ lineId }) => lineId === line.id)?.num ?? 0) >= line.num
  const isLonely = (gift: Returnable) =>
    open.every((one) => one.isGift || partOfLine(order, one.line) !== partOfLine(order, gift.line) || isTaken(one))
  const gifts = open.filter((one) => one.isGift && one.num && isLonely(one))
  lines.push(...gifts.map(({ line, num, amount }) => ({ lineId: line.id, num, worth: amount, asked: amount })))
  return lines.map((line, place) => ({ id: place + 1, ...line }))
}

export const casesOf = ({ code }: Order) => returnCases.filter(({ orderCode }) => orderCode === code)

const numWithout = (order: Order, { id, num }: OrderLine, isGivenUp: (one: ReturnCase) => boolean) =>
  num -
  totalNum(
    casesOf(order)
      .filter((one) => one.type === refundUnsent && isGivenUp(one))
      .flatMap(({ lines }) => lines.filter(({ lineId }) => lineId === id)),
  )
/** So many pieces leave the shop: not those that were given up before. */
export const sentNum = (order: Order, line: OrderLine) =>
  numWithout(order, line, (one) => isReturnOpen(one) || one.status === refunded)

const partsWith = (order: Order, isWanted: (line: OrderLine) => boolean) =>
  order.parts.filter(
    (part) => !part.sentAt && linesOfPart(order, part).some((line) => !isNeverSent(order, line) && isWanted(line)),
  )
/** Which stores have goods to send now. */
export const partsToShip = (order: Order) => partsWith(order, (line) => sentNum(order, line) > 0)
/** Who asks for their money back may think better of it, and gets the goods then. */
export const awaitsShipping = (order: Order) =>
  partsWith(order, (line) => numWithout(order, line, ({ status }) => status === refunded) > 0).length > 0

export const comesBack = ({ type }: Pick<ReturnCase, 'type'>) => type === giveBack || type === exchange

/** The member has yet to send the goods. */
export const waitsForParcel = ({ status, type, isSent }: Pick<ReturnCase, 'status' | 'type' | 'isSent'>) =>
  !isSent && (status === sending || (status === accepted && type === exchange))
/** Until when they can. */
export const sendableUntil = ({ steps }: ReturnCase) => steps.at(-1)!.time + 7 * day

const stories: Record<number, [title: string, text: string]> = {
  [applied]: ['提交申请', '您的售后申请已提交，请等待商家审核'],
  [refused]: ['审核未通过', '商家未同意本次申请，如有疑问请联系客服'],
  [exchanged]: ['换货完成', '新商品已寄出，请注意查收'],
  [turnedBack]: ['验货未通过', '退回的商品影响二次销售，已为您寄回'],
  [refunded]: ['退款成功', '退款已原路退回，请注意查收'],
  [revoked]: ['已撤销', '您已撤销本次售后申请'],
}
const agreed = (one: Pick<ReturnCase, 'type'>): [string, string] =>
  comesBack(one)
    ? ['请寄回商品', '商家已同意，请在7天内寄回商品并填写物流信息']
    : ['审核通过', '商家已同意退款，正在为您办理']
export const returnStoryOf = (one: Pick<ReturnCase, 'type'>, status: number) => stories[status] ?? agreed(one)

const partOfCase = (order: Order, { lines: [{ lineId }] }: ReturnCase) =>
  partOfLine(
    order,
    order.lines.find(({ id }) => id === lineId)!,
  )

const isAllGivenUp = (order: Order, part: OrderPart) =>
  returnableOf(order).every(({ line, num }) => !num || partOfLine(order, line) !== part)

/**
 * Whoever keeps nothing of a store's part gets its freight too, with the case that ends last. As long as several are open,
 * that is the newest: its form has promised so.
 */
function freightOfCase(one: ReturnCase, order: Order) {
  const part = partOfCase(order, one)
  const isLater = (other: ReturnCase) =>
    isReturnOpen(other) && (!isReturnOpen(one) || other.id > one.id) && partOfCase(order, other) === part
  const isLast = one.type === refundUnsent && !part.sentAt && isAllGivenUp(order, part) && !casesOf(order).some(isLater)
  return isLast ? paidFreight(order, part) : 0
}

/** In cents: what comes back beside the goods, if all that can still be given up is. */
export function freightToReturn(order: Order) {
  const unsent = order.parts.filter((part) => !part.sentAt && !isPaidBack(order, part))
  const open = unsent.filter((part) => !isAllGivenUp(order, part))
  return total((open.length ? open : unsent).map((part) => paidFreight(order, part)))
}

export const refundsBefore = (one: ReturnCase, order: Order) =>
  casesOf(order).filter((other) => other !== one && other.refund)

/** What it gives back for the goods, and for the freight as far as that was paid in money: the same before and after. */
export function worthOfCase(one: ReturnCase): Pick<Refund, 'goods' | 'freight'> {
  if (one.refund) return one.refund
  const order = orderOf(one.orderCode)!
  const cash =
    paymentCents(order) - total(refundsBefore(one, order).map(({ refund }) => refund!.cash + refund!.freight))
  const allFreight = freightOfCase(one, order)
  const freight = Math.min(allFreight, cash)
  return { goods: total(one.lines.map(({ asked }) => asked)) + allFreight - freight, freight }
}

export const newReturnCode = (time = now()) =>
  `SH${timeText(time).slice(2, 10).replaceAll('-', '')}${randomInt(10 ** 9, 10 ** 10)}`

const demoReturns: [ReturnType, goods: string, path: number[], own?: Partial<ReturnCase>][] = [
  [3, '直筒牛仔裤', [applied], { remark: '腰围大了一码' }],
  [4, '印花纯棉T恤', [applied, accepted], { reasonId: 2, remark: '想换成浅色的' }],
  [3, '麦饭石不粘平底锅', [applied, sending], { reasonId: 2, remark: '锅底有一处划痕' }],
  [2, '阳山水蜜桃', [applied, accepted, refunded], { goodsStatus: 2, remark: '有两个压坏了', compensation: 500 }],
  [2, '玻璃密封罐', [applied, refused], { goodsStatus: 2, reasonId: 3 }],
  [4, '鸡翅木筷子', [applied, accepted, exchanged], { isSent: true, reasonId: 3 }],
  [3, '手工拉面', [applied, revoked], { reasonId: 3 }],
]

/** What the demo member has returned so far, the latest first, each of an order of its own. */
const demoCases = () =>
  demoReturns.map(([type, name, path, own], place): ReturnCase => {
    const createdAt = now() - (place * 40 + 5) * hour
    const order = demoOrder(name, createdAt - 4 * day, 1901 + place)
    const [line] = order.lines
    const worth = paidFor(order, line)
    const part = Math.floor(worth / 10)
    const status = path.at(-1)!
    if (isReturnOpen({ status })) Object.assign(order, { isAfterSale: true, afterSales: [{ from: createdAt }] })
    const isPaidBack = status === refunded
    if (isPaidBack) Object.assign(order, paidWith(order, { points: part, wallet: part }))
    bookPast(order)
    orders.push(order)
    const one: ReturnCase = {
      id: demoReturns.length - place,
      code: newReturnCode(createdAt),
      orderCode: order.code,
      memberId: order.memberId,
      type,
      status,
      lines: [{ id: 1, lineId: line.id, num: 1, worth, asked: worth }],
      createdAt,
      steps: path.map((status, at) => {
        const [title, text] = returnStoryOf({ type }, status)
        return { title, text, time: createdAt + at * hour }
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
      ...own,
    }
    if (isPaidBack) {
      bookRefund(order, one, one.refund!, one.steps.at(-1)!.time)
      order.taken = undefined
    }
    return one
  })

function demoOrder(name: string, createdAt: number, lineId: number): Order {
  const product = goodsNamed(name)
  return {
    code: newOrderCode(createdAt),
    memberId: 10001,
    status: done,
    source: orderSource.mall,
    storeId: product.storeId,
    lines: [orderLine(lineId, product, product.skus[0], 1)],
    parts: [{ storeId: product.storeId, delivery: '普通快递', sentAt: createdAt + day }],
    deliveryFee: 0,
    receiver: { name: '小满', mobile: '13800000000', address: '上海市浦东新区世纪大道100号' },
    createdAt,
    paidAt: createdAt + minute,
    doneAt: createdAt + 3 * day,
  }
}

export const returnCases = table<ReturnCase>('returns', demoCases)
