import { HermesType } from '@/api/codes/promotion'
import { orderSource } from '@/api/codes/order'
import { placeText } from '../address/regions'
import { isOrdinary, goodsNamed, nearbyProducts, products, type Product } from '../goods/goods'
import { pointsPriceOf } from '../goods/points'
import { priceOf } from '../goods/price'
import { campaigns } from '../promotion/campaigns'
import { firstCaptainId, firstStation } from '../member/first-captain'
import { groupons, demoCaptainGroupCodes } from '../promotion/groupons'
import { preSaleTermsForOrder } from '../promotion/promotions'
import { addressOf, stores } from '../store/stores'
import { day, hour, minute, now } from '../tools/clock'
import { luckyNumber, luckyOf } from '../tools/luck'
import type { earningOf, OwnMoney } from './order-money'
import type { Order, orderStatus } from './orders'

/** Sample order from the past. */
interface DemoOrderOutline extends Partial<Omit<Order, 'status'>> {
  /** Time at which all goods of the order were sent. */
  sentAt?: number
  state: keyof typeof orderStatus
  /** Time since the order was placed, in ms. */
  age: number
  goods: [Product, num: number][]
  /** Price of each piece in yuan, if it isn't the ordinary one. */
  price?: number
  /** Fraction of the ordinary price that was paid. */
  factor?: number
  /** Points, commission and wallet money with which the buyer has paid. */
  own?: Partial<OwnMoney>
  /** Members who earn by the order, each with the type of the earning. */
  earners?: [earner: Parameters<typeof earningOf>[0], memberId: number][]
}

const ordinary = products.filter(isOrdinary)

/** Returns one to four products of the same store, with numbers of pieces. */
function basket(key: number): DemoOrderOutline['goods'] {
  const first = luckyOf(ordinary, 'basket', key)
  const shelf = ordinary.filter(({ storeId }) => storeId === first.storeId)
  const found = [
    first,
    ...Array.from({ length: luckyNumber(0, 3, 'more', key) }, (_, index) => luckyOf(shelf, key, index)),
  ]
  return [...new Set(found)].map((product) => [product, luckyNumber(1, 2, 'num', key, product.id)])
}

const done = (age: number, goods: DemoOrderOutline['goods'], own: Partial<DemoOrderOutline> = {}): DemoOrderOutline => {
  const paidAt = now() - age + minute
  return { state: 'done', age, goods, paidAt, sentAt: paidAt + day, doneAt: paidAt + 4 * day, ...own }
}

/** Returns the demo member's orders of the last year. There are three a month, and some of them were never paid. */
const lastYear = () =>
  Array.from({ length: 36 }, (_, index) => {
    const age = (375 - 10 * index) * day + luckyNumber(0, 9 * 60, 'hour', index) * minute
    const own = ownMoney[index]
    if (index % 6 !== 4) return done(age, basket(index), { own })
    return { state: 'cancelled', age, goods: basket(index), own, cancelReason: '不想买了' } as const
  })

/**
 * Amounts that the demo member has paid with points (in points), commission or wallet (in cents). The key is the index
 * of the order in `lastYear`.
 */
const ownMoney: Record<number, Partial<OwnMoney>> = {
  6: { wallet: 18_000 },
  13: { wallet: 9000 },
  18: { wallet: 20_000 },
  22: { commission: 2000 },
  25: { points: 1200 },
  27: { wallet: 10_150 },
  29: { points: 2000 },
  33: { commission: 3000 },
  35: { wallet: 5000 },
}

/**
 * Returns an order of another member. Either the demo member earns by it, for recommending the goods, or the sample
 * captain does, for a neighbours' purchase.
 */
function friendsOrder(index: number, neighbours: Partial<DemoOrderOutline>): DemoOrderOutline {
  const age = (374 - 8 * index) * day + luckyNumber(0, 9 * 60, 'friend', index) * minute
  const account = (['commission', 'maker', 'share', 'captain'] as const)[index % 4]
  const memberId = 10011 + (index % 6)
  if (account !== 'captain') return done(age, basket(200 + index), { memberId, earners: [[account, 10001]] })
  return done(age, [[goodsNamed('云南水果玉米'), luckyNumber(2, 6, 'neighbour', index)]], { memberId, ...neighbours })
}

/**
 * Returns the sample orders, oldest first. They contain every status and most kinds of orders. Orders with an
 * after-sale case are added in `return-cases.ts`.
 */
export function demoOrderOutlines(): DemoOrderOutline[] {
  const one = (name: string, num = 1): DemoOrderOutline['goods'] => [[goodsNamed(name), num]]
  const crabs = goodsNamed('阳澄湖大闸蟹')
  const preSale = priceOf(crabs, crabs.skus[0]).promotion!
  const reserved = (age: number, from: number, until: number, depositPaidAt?: number): DemoOrderOutline => ({
    state: 'toPay',
    age,
    goods: [[crabs, 1]],
    price: preSale.price,
    source: orderSource.presell,
    parts: [{ storeId: crabs.storeId, delivery: '普通快递' }],
    preSale: { ...preSaleTermsForOrder(preSale, 1)!, from: now() + from, until: now() + until, depositPaidAt },
  })
  const group = campaigns.find(({ type }) => type === HermesType.groupBuy)!
  const together = products.find(({ id }) => id === group.productId)!
  const forPoints = products.find((product) => pointsPriceOf(product)?.amount === 0)!
  const pointsPrice = pointsPriceOf(forPoints)!.point
  const nearby = nearbyProducts.find(isOrdinary)!
  const pointAt = (storeId: number) => {
    const { name, place, street, latitude, longitude } = stores.find(({ id }) => id === storeId)!
    return { name, address: placeText(place) + street, latitude, longitude }
  }
  const shopId = ordinary[40].storeId
  const inShop = { storeId: shopId, delivery: '门店自提', deliveryId: 50, pickupPoint: pointAt(shopId) }
  const salonId = goodsNamed('头皮舒缓护理').storeId
  const inSalon = { storeId: salonId, delivery: '到店服务', deliveryId: 50, pickupPoint: pointAt(salonId) }
  const farm = goodsNamed('普罗旺斯西红柿').storeId
  const { name, latitude, longitude } = firstStation
  const pickupPoint = { name, address: addressOf(firstStation), latitude, longitude }
  const neighbours: Partial<DemoOrderOutline> = {
    source: orderSource.neighbourhood,
    factor: groupons[0].factor,
    parts: [{ storeId: farm, delivery: '自提点自提', pickupPoint }],
    stationId: firstStation.id,
    earners: [
      ['captain', firstCaptainId],
      ['station', firstCaptainId],
    ],
  }
  const reached = { ...neighbours, hermesOrderCode: demoCaptainGroupCodes.reached }
  const sent = (
    age: number,
    goods: DemoOrderOutline['goods'],
    own: Partial<DemoOrderOutline> = {},
  ): DemoOrderOutline => ({
    state: 'toReceive',
    age,
    goods,
    paidAt: now() - age + minute,
    sentAt: now() - age + 6 * hour,
    ...own,
  })
  const paid = (
    age: number,
    goods: DemoOrderOutline['goods'],
    own: Partial<DemoOrderOutline> = {},
  ): DemoOrderOutline => ({
    state: 'toShip',
    age,
    goods,
    paidAt: now() - age + minute,
    ...own,
  })
  /** Fields of orders that were sent to the station together, in one parcel. */
  const sentTogether = { ...reached, hermesOrderCode: demoCaptainGroupCodes.sent, sentAt: now() - 24 * hour }
  const gathering = { ...reached, hermesOrderCode: demoCaptainGroupCodes.open }
  const outlines: DemoOrderOutline[] = [
    ...lastYear(),
    ...Array.from({ length: 46 }, (_, index) => friendsOrder(index, neighbours)),
    done(40 * day, one('家用照片打印机', 2), { memberId: 10002 }),
    done(9 * day, one('口腔菌群检测套装', 2)),
    done(8 * day, one('云南水果玉米', 3), reached),
    done(8 * day + hour, one('普罗旺斯西红柿', 7), { ...reached, memberId: 10012 }),
    done(9 * day - hour, one('云南水果玉米', 5), { ...reached, memberId: 10014 }),
    done(7 * day, basket(101), { source: orderSource.scanAndGo }),
    { state: 'cancelled', age: 6 * day, goods: basket(102), cancelReason: '超时未支付' },
    done(5 * day, basket(103)),
    done(5 * day - hour, [[forPoints, 1]], {
      source: orderSource.points,
      price: 0,
      pointsPrice,
      own: { points: pointsPrice },
    }),
    reserved(4 * day, -day, 2 * day, now() - 4 * day),
    sent(75 * hour, basket(201), { memberId: 10012, earners: [['commission', 10001]] }),
    sent(74 * hour, basket(202), { memberId: 10013, earners: [['maker', 10001]] }),
    sent(73 * hour, basket(203), { memberId: 10014, earners: [['share', 10001]] }),
    sent(3 * day, basket(104)),
    sent(2 * day, basket(105)),
    sent(30 * hour, one('普罗旺斯西红柿', 2), sentTogether),
    sent(29 * hour, one('云南水果玉米', 4), { ...sentTogether, memberId: 10012 }),
    sent(28 * hour, one('普罗旺斯西红柿', 10), { ...sentTogether, memberId: 10014 }),
    paid(8 * hour, one('普罗旺斯西红柿', 3), { ...gathering, memberId: 10012 }),
    paid(7 * hour, one('云南水果玉米'), { ...gathering, memberId: 10013 }),
    reserved(28 * hour, 2 * day, 5 * day, now() - 28 * hour),
    sent(day, [[ordinary[40], 1]], { parts: [inShop] }),
    sent(10 * hour, one('头皮舒缓护理'), { sentAt: undefined, parts: [inSalon] }),
    paid(9 * hour, basket(106)),
    paid(5 * hour, basket(107)),
    paid(4 * hour, [[together, 1]], {
      source: orderSource.groupBuy,
      price: group.price,
      campaignId: group.id,
      groupCode: 'T202601',
    }),
    sent(20 * minute, [[nearby, 2]], {
      sentAt: now() - 8 * minute,
      parts: [{ storeId: nearby.storeId, delivery: '同城配送', deliveryId: 22 }],
    }),
    reserved(12 * minute, 3 * day, 6 * day),
    { state: 'toPay', age: 5 * minute, goods: basket(108) },
  ]
  return outlines.toSorted((a, b) => b.age - a.age)
}
