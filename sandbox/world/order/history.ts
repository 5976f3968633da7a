import { placeText } from '../address/regions'
import { isOrdinary, goodsNamed, nearbyProducts, products, type Product } from '../goods/goods'
import { pointsPriceOf } from '../goods/points'
import { campaigns } from '../promotion/campaigns'
import { stores } from '../store/stores'
import { day, hour, minute, now } from '../tools/clock'
import { luckyNumber, luckyOf } from '../tools/luck'
import type { Order, orderStatus, PreSale } from './orders'

/** An order that was made before the world began. Goods come as [product, pieces]. */
interface PastOrder extends Partial<Omit<Order, 'status'>> {
  state: keyof typeof orderStatus
  /** How long ago it was made. */
  age: number
  goods: [Product, num: number][]
  /** Of each piece, where it wasn't the usual one. */
  price?: number
}

const ordinary = products.filter(isOrdinary)

/** One to four kinds of goods of one store. */
function basket(key: number): PastOrder['goods'] {
  const first = luckyOf(ordinary, 'basket', key)
  const shelf = ordinary.filter(({ storeId }) => storeId === first.storeId)
  const found = [first, ...Array.from({ length: luckyNumber(0, 3, 'more', key) }, (_, at) => luckyOf(shelf, key, at))]
  return [...new Set(found)].map((product) => [product, luckyNumber(1, 2, 'num', key, product.id)])
}

const done = (age: number, goods: PastOrder['goods'], own: Partial<PastOrder> = {}): PastOrder => {
  const paidAt = now() - age + minute
  return { state: 'done', age, goods, paidAt, shippedAt: paidAt + day, doneAt: paidAt + 4 * day, ...own }
}

/** Three orders a month, and now and then one that was never paid. */
const lastYear = () =>
  Array.from({ length: 36 }, (_, at) => {
    const age = (375 - 10 * at) * day + luckyNumber(0, 9 * 60, 'hour', at) * minute
    if (at % 6 !== 4) return done(age, basket(at))
    return { state: 'cancelled', age, goods: basket(at), cancelReason: '不想买了' } as const
  })

type Dates = Pick<PreSale, 'from' | 'until' | 'depositPaidAt'>
/** Sums are cents. */
function preSale(product: Product, dates: Dates): PreSale {
  const price = Math.round(product.skus[0].price * 100)
  const deposit = Math.ceil(price / 10)
  return { price, deposit, swell: 2 * deposit, balance: price - 2 * deposit, sentWithin: 3, ...dates }
}

/** What the demo member has ordered so far, the oldest first: something in every state, and of every kind. */
export function pastOrders(): PastOrder[] {
  const one = (name: string, num = 1): PastOrder['goods'] => [[goodsNamed(name), num]]
  const crabs = goodsNamed('阳澄湖大闸蟹')
  const reserved = (age: number, from: number, until: number, depositPaidAt?: number): PastOrder => ({
    state: 'toPay',
    age,
    goods: [[crabs, 1]],
    price: crabs.skus[0].price,
    source: 9,
    preSale: preSale(crabs, { from: now() + from, until: now() + until, depositPaidAt }),
  })
  const group = campaigns.find(({ type }) => type === 2100)!
  const together = products.find(({ id }) => id === group.productId)!
  const forPoints = products.find((product) => pointsPriceOf(product)?.amount === 0)!
  const nearby = nearbyProducts.find(isOrdinary)!
  const pointAt = (storeId: number) => {
    const { name, place, street, latitude, longitude } = stores.find(({ id }) => id === storeId)!
    return { name, address: placeText(place) + street, latitude, longitude }
  }
  const shopId = ordinary[40].storeId
  const inShop = { storeId: shopId, delivery: '门店自提', deliveryId: 50, pickupPoint: pointAt(shopId) }
  const farm = goodsNamed('普罗旺斯西红柿').storeId
  const atStation = { storeId: farm, delivery: '自提点自提', pickupPoint: pointAt(nearby.storeId) }
  const neighbours = { source: 17, parts: [atStation] }
  const sent = (age: number, goods: PastOrder['goods'], own: Partial<PastOrder> = {}): PastOrder => ({
    state: 'toReceive',
    age,
    goods,
    paidAt: now() - age + minute,
    shippedAt: now() - age + 6 * hour,
    ...own,
  })
  const paid = (age: number, goods: PastOrder['goods'], own: Partial<PastOrder> = {}): PastOrder => ({
    state: 'toShip',
    age,
    goods,
    paidAt: now() - age + minute,
    ...own,
  })
  return [
    ...lastYear(),
    done(9 * day, one('口腔菌群检测套装', 2)),
    done(8 * day, one('云南水果玉米', 3), neighbours),
    done(7 * day, basket(101), { source: 7 }),
    { state: 'cancelled', age: 6 * day, goods: basket(102), cancelReason: '超时未支付' },
    done(5 * day, basket(103)),
    done(5 * day - hour, [[forPoints, 1]], { source: 6, price: 0, pointsPrice: pointsPriceOf(forPoints)!.point }),
    reserved(4 * day, -day, 2 * day, now() - 4 * day),
    sent(3 * day, basket(104)),
    sent(2 * day, basket(105)),
    sent(30 * hour, one('普罗旺斯西红柿', 2), neighbours),
    reserved(28 * hour, 2 * day, 5 * day, now() - 28 * hour),
    sent(day, [[ordinary[40], 1]], { shippedAt: undefined, parts: [inShop] }),
    sent(10 * hour, one('头皮舒缓护理'), { shippedAt: undefined }),
    paid(9 * hour, basket(106)),
    paid(5 * hour, basket(107)),
    paid(4 * hour, [[together, 1]], { source: 1, price: group.price, campaignId: group.id, groupCode: 'T202601' }),
    sent(20 * minute, [[nearby, 2]], {
      shippedAt: now() - 8 * minute,
      parts: [{ storeId: nearby.storeId, delivery: '同城配送', deliveryId: 22 }],
    }),
    reserved(12 * minute, 3 * day, 6 * day),
    { state: 'toPay', age: 5 * minute, goods: basket(108) },
  ]
}
