import { day, hour, minute, now, timeText } from '../tools/clock'
import { optionText, products, toCents, type Product, type Sku } from '../goods/goods'
import { priceOf } from '../goods/price'
import { table } from '../tools/table'

export const orderStatus = { toPay: 1010, toShip: 1050, toReceive: 1060, done: 1999, cancelled: 9000 } as const

export const orderStatusText: Record<number, string> = {
  1010: '待付款',
  1050: '待发货',
  1060: '待收货',
  1999: '已完成',
  9000: '已取消',
}

export interface OrderLine {
  id: number
  skuId: number
  productId: number
  name: string
  picture: string
  options: string
  price: number
  num: number
}

/** Goods keep the name, picture and price that they were bought at. */
export interface Order {
  code: string
  memberId: number
  status: number
  /** 0 the mall; 1 group buying, 6 points, 7 scan and go, 17 community group buying. */
  source: number
  storeId: number
  lines: OrderLine[]
  deliveryFee: number
  receiver: { name: string; mobile: string; address: string }
  createdAt: number
  paidAt?: number
  shippedAt?: number
  doneAt?: number
  cancelledAt?: number
  isReviewed?: boolean
  /** An after-sale case is open. */
  isAfterSale?: boolean
}

export const payWithin = 30 * minute

export const goodsAmount = ({ lines }: Order) => toCents(lines.reduce((sum, { price, num }) => sum + price * num, 0))
export const paymentAmount = (order: Order) => toCents(goodsAmount(order) + order.deliveryFee)

let lastCode = 0

/** The day and time of the order, and never the same twice. */
export function newOrderCode(time = now()) {
  lastCode = Math.max(lastCode + 1, Number(timeText(time).slice(2).replace(/\D/g, '')) * 1000)
  return String(lastCode)
}

export function orderLine(id: number, product: Product, sku: Sku, num: number): OrderLine {
  const { pays } = priceOf(product, sku)
  return {
    id,
    skuId: sku.id,
    productId: product.id,
    name: product.name,
    picture: sku.picture,
    options: optionText(sku),
    price: pays,
    num,
  }
}

/** Orders of the demo member, one in each state. */
function demoOrders(): Order[] {
  const receiver = { name: '小满', mobile: '13800000000', address: '上海市浦东新区世纪大道100号' }
  const order = (place: number, status: number, age: number, own: Partial<Order> = {}): Order => {
    const product = products[place]
    const createdAt = now() - age
    const lines = [orderLine(place * 10 + 1, product, product.skus[0], 1 + (place % 2))]
    const code = newOrderCode(createdAt)
    const base = { code, memberId: 10001, status, source: 0, storeId: product.storeId, lines, deliveryFee: 0, receiver }
    return { ...base, createdAt, ...own }
  }
  const { toPay, toShip, toReceive, done, cancelled } = orderStatus
  return [
    order(3, cancelled, 20 * day, { cancelledAt: now() - 20 * day + hour }),
    order(88, done, 9 * day, { paidAt: now() - 9 * day, shippedAt: now() - 8 * day, doneAt: now() - 5 * day }),
    order(118, toReceive, 2 * day, { paidAt: now() - 2 * day, shippedAt: now() - day }),
    order(60, toShip, 5 * hour, { paidAt: now() - 5 * hour + minute }),
    order(12, toPay, 5 * minute),
  ]
}

export const orders = table<Order>('orders', demoOrders, { isKept: true })

/** An unpaid order ends by itself; whoever looks finds it so. */
export function upToDate(order: Order) {
  if (order.status === orderStatus.toPay && now() > order.createdAt + payWithin) {
    order.status = orderStatus.cancelled
    order.cancelledAt = order.createdAt + payWithin
  }
  return order
}

/** Something is still to be done for it. */
export const isActive = ({ status, isAfterSale }: Order) =>
  isAfterSale || [orderStatus.toPay, orderStatus.toShip, orderStatus.toReceive].some((active) => active === status)

export const ordersOf = (memberId: number) => orders.filter((order) => order.memberId === memberId).map(upToDate)
export const orderOf = (code: unknown) => {
  const order = orders.find((order) => order.code === String(code))
  return order && upToDate(order)
}

/** What the retailer and time do to an order, for the operator page. */
export const orderSteps: { title: string; from: number; change: () => Partial<Order> }[] = [
  { title: '付款', from: orderStatus.toPay, change: () => ({ status: orderStatus.toShip, paidAt: now() }) },
  { title: '发货', from: orderStatus.toShip, change: () => ({ status: orderStatus.toReceive, shippedAt: now() }) },
  { title: '签收', from: orderStatus.toReceive, change: () => ({ status: orderStatus.done, doneAt: now() }) },
]
