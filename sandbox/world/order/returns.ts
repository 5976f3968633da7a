import { randomInt } from 'node:crypto'
import { spread, total } from '../../checkout/cents'
import { goodsNamed } from '../goods/goods'
import { book } from '../member/accounts'
import { freePickingCard } from '../member/picking-cards'
import { buyingGroups, groupStatus } from '../promotion/campaigns'
import { day, hour, minute, now, timeText } from '../tools/clock'
import { settingLists } from '../settings/settings'
import { nextId, table } from '../tools/table'
import { isCardLine } from './bought-cards'
import { bookPast, ownMoneyOf, paidFor, paidWith, refillGiftCards, settleOrder, type OwnMoney } from './order-money'
import {
  cancelOrder,
  isBeforeDraw,
  newOrderCode,
  orderLine,
  orderOf,
  orders,
  orderStatus,
  returnToStock,
  type Order,
  type OrderLine,
} from './orders'
import { finishPickup } from './pickup-codes'

/** 1 and 2 give money back, before and after the goods were sent; 3 takes them back for it, 4 for new ones. */
export type ReturnType = 1 | 2 | 3 | 4
export const returnTypeText = { 1: '仅退款', 2: '仅退款', 3: '退货退款', 4: '换货' }

export const returnStatus = {
  applied: 4000,
  accepted: 4010,
  refused: 4020,
  sending: 4030,
  exchanged: 4040,
  turnedBack: 4041,
  refunded: 4099,
  revoked: 9000,
} as const

/** Sums are cents. */
export interface Refund {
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
  num: number
  /** In cents: what these pieces came to, and what the member asks for. */
  worth: number
  asked: number
}

/** Every list of reasons ends with it. */
const otherReason = 4

/** What the member says about a return. */
export interface ReturnReason {
  /** 1 the goods haven't come, 2 they have; 0 not asked. */
  goodsStatus: number
  /** 0 the member sends them, 1 they are picked up. */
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

const returnsFor = 7 * day
export const returnableUntil = ({ doneAt }: Order) => (doneAt ? doneAt + returnsFor : Infinity)

const isGift = ({ addedAs }: OrderLine) => addedAs === 1800

/** Whoever buys with others waits until they are complete. */
const isGathering = ({ groupCode }: Order) =>
  buyingGroups.some((group) => group.code === groupCode && groupStatus(group) === 1)

export function returnTypesOf(order: Order): ReturnType[] {
  const isPaid = order.paidAt || order.status === done
  if (!isPaid || isBeforeDraw(order) || isGathering(order) || now() > returnableUntil(order)) return []
  if (order.status === toShip) return [1]
  return order.status === toReceive || order.status === done ? [2, 3, 4] : []
}

const paidInCash = ({ bill, preSale, lines, deliveryFee }: Order) => {
  if (preSale) return preSale.deposit + preSale.balance
  return bill ? bill.final : total(lines.map(({ price, num }) => Math.round(price * num * 100))) + deliveryFee * 100
}

/** In cents: what a member has paid beside the goods. */
export function paidFreight(order: Order) {
  const { points = 0, commission = 0, wallet = 0, giftCards = 0 } = order.bill ?? {}
  const paid = paidInCash(order) + points + commission + wallet + giftCards
  return Math.max(0, Math.round(paid - total(order.lines.map((line) => paidFor(order, line)))))
}

export interface Returnable {
  line: OrderLine
  isGift: boolean
  num: number
  /** In cents: for all these pieces, and for one of several. */
  amount: number
  onePrice: number
}

/**
 * What of an order can still be returned, and for how much: everybody who wants to know asks here. Open cases hold their
 * pieces, also against a second device; refused and revoked ones let them go, and so does an exchange that is done.
 */
export function returnableOf(order: Order, changed?: ReturnCase): Returnable[] {
  const holds = (one: ReturnCase) => one !== changed && (isReturnOpen(one) || one.status === refunded)
  const held = casesOf(order).filter(holds)
  return order.lines.map((line) => {
    const taken = held.flatMap(({ lines }) => lines.filter(({ lineId }) => lineId === line.id))
    const paid = paidFor(order, line)
    return {
      line,
      isGift: isGift(line),
      num: line.num - total(taken.map(({ num }) => num)),
      amount: paid - total(taken.map(({ worth }) => worth)),
      onePrice: Math.floor(paid / line.num),
    }
  })
}

/** What the member can do with a line now. A gift goes along with the goods that it came for. */
export function returnTypesFor(order: Order, line: OrderLine) {
  const { isGift, num } = returnableOf(order).find((one) => one.line === line)!
  return isGift || isCardLine(line) || !num
    ? []
    : returnTypesOf(order).map((type) => ({ type, availableReturnProductItemNum: num }))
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

/** The lines of a case, or why there is none. Gifts come along with the last of the goods. */
export function judgeReturn(order: Order, type: ReturnType, wanted: Wanted[], changed?: ReturnCase) {
  const open = returnableOf(order, changed)
  const lines: Omit<ReturnedLine, 'id'>[] = []
  for (const { lineId, num: asksFor, asked } of wanted) {
    const found = open.find(({ line }) => String(line.id) === String(lineId))
    if (!found) return '商品不存在'
    if (found.isGift) continue
    // Its password is known by now.
    if (isCardLine(found.line)) return '电子卡售出后不支持退换'
    // Money alone is given for a line as a whole, unless it was asked for a part before the goods were sent.
    const before = changed?.type === 2 && changed.lines.find((line) => line.lineId === found.line.id)
    const num = type === 2 ? (before || found).num : asksFor
    const isTwice = lines.some((line) => line.lineId === found.line.id)
    if (isTwice || !Number.isInteger(num) || num < 1 || num > found.num) return `${found.line.name}的可售后数量不足`
    const worth = worthOf(found, num)
    lines.push({ lineId: found.line.id, num, worth, asked: Math.min(Math.max(asked ?? worth, 0), worth) })
  }
  if (!lines.length) return '暂无售后商品'
  const isTaken = ({ line, num }: Returnable) => !num || lines.some((one) => one.lineId === line.id && one.num === num)
  const [gifts, goods] = [open.filter((one) => one.isGift && one.num), open.filter((one) => !one.isGift)]
  if (type !== 4 && goods.every(isTaken))
    lines.push(...gifts.map(({ line, num, amount }) => ({ lineId: line.id, num, worth: amount, asked: amount })))
  return lines.map((line, place) => ({ id: place + 1, ...line }))
}

export const casesOf = ({ code }: Order) => returnCases.filter(({ orderCode }) => orderCode === code)

/** So many pieces leave the shop: not those that were given up before. */
export const sentNum = (order: Order, { id, num }: OrderLine) =>
  num -
  total(
    casesOf(order)
      .filter((one) => one.type === 1 && (isReturnOpen(one) || one.status === refunded))
      .flatMap(({ lines }) => lines.filter(({ lineId }) => lineId === id))
      .map(({ num }) => num),
  )

const comesBack = ({ type }: Pick<ReturnCase, 'type'>) => type === 3 || type === 4

const stories: Record<number, [title: string, text: string]> = {
  [applied]: ['提交申请', '您的售后申请已提交，请等待商家审核'],
  [refused]: ['审核未通过', '商家未同意本次申请，如有疑问请联系客服'],
  [exchanged]: ['换货完成', '新商品已寄出，请注意查收'],
  [turnedBack]: ['验货未通过', '退回的商品影响二次销售，已为您寄回'],
  [refunded]: ['退款成功', '退款已原路退回，请注意查收'],
  [revoked]: ['撤销申请', '您已撤销本次售后申请'],
}
const agreed = (one: Pick<ReturnCase, 'type'>): [string, string] => [
  '审核通过',
  comesBack(one) ? '商家已同意，请寄回商品并填写物流信息' : '商家已同意退款，正在为您办理',
]
const storyOf = (one: Pick<ReturnCase, 'type'>, status: number) => stories[status] ?? agreed(one)

function enter(one: ReturnCase, status: number, [title, text] = storyOf(one, status)) {
  one.status = status
  one.steps.push({ title, text, time: now() })
  const order = orderOf(one.orderCode)!
  order.isAfterSale = casesOf(order).some(isReturnOpen)
  finishPickup(order)
}

type Given = Pick<ReturnCase, 'type' | 'lines'> & ReturnReason

const newCode = (time = now()) => `SH${timeText(time).slice(2, 10).replaceAll('-', '')}${randomInt(10 ** 9, 10 ** 10)}`

export function openReturn({ code: orderCode, memberId }: Order, given: Given): ReturnCase {
  const base = { id: nextId(returnCases), code: newCode(), orderCode, memberId, createdAt: now(), steps: [] }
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

export function sendBack(one: ReturnCase, carrier: string, number: string) {
  one.isSent = true
  enter(one, sending, ['商品已寄回', `${carrier} ${number}`])
}

/**
 * Whoever keeps nothing of an order gets its freight too, with the case that ends last. As long as several are open, that
 * is the newest: its form has promised so.
 */
const endsOrder = (one: ReturnCase, order: Order) =>
  one.type === 1 &&
  returnableOf(order).every(({ num }) => !num) &&
  !casesOf(order).some((other) => isReturnOpen(other) && (!isReturnOpen(one) || other.id > one.id))

const refundsBefore = (one: ReturnCase, order: Order) => casesOf(order).filter((other) => other !== one && other.refund)

/** What it gives back for the goods, and for the freight as far as that was paid in money: the same before and after. */
export function worthOfCase(one: ReturnCase): Pick<Refund, 'goods' | 'freight'> {
  if (one.refund) return one.refund
  const order = orderOf(one.orderCode)!
  const cash = paidInCash(order) - total(refundsBefore(one, order).map(({ refund }) => refund!.cash + refund!.freight))
  const allFreight = endsOrder(one, order) ? paidFreight(order) : 0
  const freight = Math.min(allFreight, cash)
  return { goods: total(one.lines.map(({ asked }) => asked)) + allFreight - freight, freight }
}

/** Money goes back to where it came from. What the order has taken is less from then on. */
function payBack(one: ReturnCase) {
  const order = orderOf(one.orderCode)!
  const { taken, pointsPrice } = order
  const earlier = refundsBefore(one, order)
  const isLast = endsOrder(one, order)
  const cash = paidInCash(order) - total(earlier.map(({ refund }) => refund!.cash + refund!.freight))
  const { goods, freight } = worthOfCase(one)

  const cards = taken?.giftCards ?? []
  const [inCash, points, commission, wallet, ...onCards] = spread(goods, [
    cash - freight,
    pointsPrice ? 0 : (taken?.points ?? 0),
    taken?.commission ?? 0,
    taken?.wallet ?? 0,
    ...cards.map(({ amount }) => amount),
  ])
  const ofCards = cards.map(({ id }, place) => ({ id, amount: onCards[place] }))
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
  if (taken?.pickingCard && one.type !== 2) {
    freePickingCard(taken.pickingCard, order.memberId)
    taken.pickingCard = undefined
    one.steps.at(-1)!.text = '提货卡已退回，可以重新使用'
  }
  if (fromCards) one.steps.at(-1)!.text = `礼品卡已过期，其中¥${(fromCards / 100).toFixed(2)}已退到钱包，其余原路退回`

  const pieces = ({ lines }: { lines: { num: number }[] }) => total(lines.map(({ num }) => num))
  const left = pieces(order) - total(earlier.map(pieces))
  const pointsBack = taken && pointsPrice ? spread(taken.points, [pieces(one), left - pieces(one)])[0] : points
  bookRefund(order, one, { points: pointsBack, commission, wallet: toWallet })
  if (taken) {
    taken.points -= pointsBack
    taken.commission -= commission
    taken.wallet -= wallet
    onCards.forEach((amount, place) => (cards[place].amount -= amount))
    if (one.type !== 2) for (const line of one.lines) shelve(order, line)
    // What the member didn't ask for stays with the shop.
    if (isLast) Object.assign(taken, { points: 0, commission: 0, wallet: 0, giftCards: [] })
  }
  if (isLast) cancelOrder(order, '商品已全部退款')
}

/** The buyer has own money back, and the order is worth less to everybody. */
function bookRefund(order: Order, { code: returnCode, type, lines, refund }: ReturnCase, own: OwnMoney, time = now()) {
  book(...ownMoneyOf(order, 'restore', own, { time, returnCode }))
  order.refunded = (order.refunded ?? 0) + refund!.cash + refund!.freight
  const inCash = spread(
    refund!.cash + refund!.freight,
    lines.map(({ asked }) => asked),
  )
  for (const [place, { lineId, num, asked }] of lines.entries()) {
    const line = order.lines.find(({ id }) => id === lineId)!
    line.refunded = (line.refunded ?? 0) + asked
    line.refundedCash = (line.refundedCash ?? 0) + inCash[place]
    if (type !== 2) line.returned = (line.returned ?? 0) + num
  }
  settleOrder(order, { time, returnCode })
}

/**
 * The goods leave, unless all of them have been given up. Who has asked for the money of some before can say now what is
 * to become of goods that are on their way.
 */
export function shipOrder(order: Order) {
  const open = casesOf(order).filter(isReturnOpen)
  if (open.length && returnableOf(order).every(({ num }) => !num)) return
  Object.assign(order, { status: toReceive, shippedAt: now() })
  for (const one of open.filter(({ type, status }) => type === 1 && status === applied)) {
    const texts = [settingLists.RETURN_REASON_1[one.reasonId], one.remark]
    for (const said of [one, ...one.lines]) said.reasonId = otherReason
    Object.assign(one, { type: 2, remark: texts.filter(Boolean).join('，') })
    enter(one, applied, ['商品已发货', '商品已发货，您可以修改申请，或撤销后改为退货退款'])
  }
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
}

function agree(one: ReturnCase) {
  const isFetched = comesBack(one) && one.way === 1
  one.isSent = isFetched
  const story: [string, string] | undefined = isFetched ? ['审核通过', '商家已同意，快递员已上门取件'] : undefined
  enter(one, isFetched || one.type === 3 ? sending : accepted, story)
}

interface ReturnStep {
  title: string
  from: number
  types: ReturnType[]
  change: (one: ReturnCase) => void
}

/** What the retailer decides, for the operator page. */
const returnSteps: ReturnStep[] = [
  { title: '同意', from: applied, types: [1, 2, 3, 4], change: agree },
  { title: '拒绝', from: applied, types: [1, 2, 3, 4], change: (one) => enter(one, refused) },
  { title: '退款', from: accepted, types: [1, 2], change: refund },
  { title: '收货并退款', from: sending, types: [3], change: refund },
  { title: '验货不通过', from: sending, types: [3], change: (one) => enter(one, turnedBack) },
  { title: '收货并换新', from: sending, types: [4], change: (one) => enter(one, exchanged) },
]
/** Nothing can be received before it was sent. */
export const returnStepsOf = ({ status, type, isSent }: ReturnCase) =>
  returnSteps.filter(({ from, types }) => from === status && types.includes(type) && (from !== sending || isSent))

const demoReturns: [ReturnType, goods: string, path: number[], own?: Partial<ReturnCase>][] = [
  [3, '直筒牛仔裤', [applied], { remark: '腰围大了一码' }],
  [4, '印花纯棉T恤', [applied, accepted], { reasonId: 2, remark: '想换成浅色的' }],
  [3, '麦饭石不粘平底锅', [applied, sending], { reasonId: 2, remark: '锅底有一处划痕' }],
  [2, '阳山水蜜桃', [applied, accepted, refunded], { goodsStatus: 2, remark: '有两个压坏了', compensation: 500 }],
  [2, '玻璃密封罐', [applied, refused], { goodsStatus: 2, reasonId: 3 }],
  [4, '鸡翅木筷子', [applied, accepted, sending, exchanged], { isSent: true, reasonId: 3 }],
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
    order.isAfterSale = isReturnOpen({ status })
    const isPaidBack = status === refunded
    if (isPaidBack) Object.assign(order, paidWith(order, { points: part, wallet: part }))
    bookPast(order)
    orders.push(order)
    const one: ReturnCase = {
      id: demoReturns.length - place,
      code: newCode(createdAt),
      orderCode: order.code,
      memberId: order.memberId,
      type,
      status,
      lines: [{ id: 1, lineId: line.id, num: 1, worth, asked: worth }],
      createdAt,
      steps: path.map((status, at) => {
        const [title, text] = storyOf({ type }, status)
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
    source: 0,
    storeId: product.storeId,
    lines: [orderLine(lineId, product, product.skus[0], 1)],
    deliveryFee: 0,
    receiver: { name: '小满', mobile: '13800000000', address: '上海市浦东新区世纪大道100号' },
    createdAt,
    paidAt: createdAt + minute,
    shippedAt: createdAt + day,
    doneAt: createdAt + 3 * day,
  }
}

export const returnCases = table<ReturnCase>('returns', demoCases, { isKept: true })
