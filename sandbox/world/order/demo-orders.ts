import { HermesType } from '@/api/codes/promotion'
import { orderSource } from '@/api/codes/order'
import { placeNameOf } from '../address/regions'
import { isOrdinaryProduct, productByName, nearbyProducts, products, type Product } from '../goods/goods'
import { pointsPriceOf } from '../goods/points-mall'
import { priceOf } from '../goods/price'
import { campaigns } from '../promotion/campaigns'
import { demoCaptainId, demoCaptainStation } from '../member/demo-captain'
import { groupons, demoCaptainGroupCodes } from '../promotion/groupons'
import { preSaleTermsForOrder } from '../promotion/promotions'
import { fullAddressOf, stores } from '../store/stores'
import { day, hour, minute, now } from '../tools/clock'
import { seededInteger, seededPick } from '../tools/seeded-random'
import type { makeEarning, OwnMoney } from './order-money'
import type { Order, orderStatus } from './orders'

/** Demo order, from which an `Order` is made at the start. */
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
  earners?: [earner: Parameters<typeof makeEarning>[0], memberId: number][]
}

const ordinary = products.filter(isOrdinaryProduct)

/** Returns one to four products of the same store, with numbers of pieces. */
function pickDemoGoods(key: number): DemoOrderOutline['goods'] {
  const first = seededPick(ordinary, 'basket', key)
  const sameStoreProducts = ordinary.filter(({ storeId }) => storeId === first.storeId)
  const found = [
    first,
    ...Array.from({ length: seededInteger(0, 3, 'more', key) }, (_, index) =>
      seededPick(sameStoreProducts, key, index),
    ),
  ]
  return [...new Set(found)].map((product) => [product, seededInteger(1, 2, 'num', key, product.id)])
}

const completedOrder = (
  age: number,
  goods: DemoOrderOutline['goods'],
  fields: Partial<DemoOrderOutline> = {},
): DemoOrderOutline => {
  const paidAt = now() - age + minute
  return { state: 'done', age, goods, paidAt, sentAt: paidAt + day, doneAt: paidAt + 4 * day, ...fields }
}

/** Returns the demo member's orders of the last year. There are three a month, and some of them were never paid. */
const ordersOfLastYear = () =>
  Array.from({ length: 36 }, (_, index) => {
    const age = (375 - 10 * index) * day + seededInteger(0, 9 * 60, 'hour', index) * minute
    const own = ownMoney[index]
    if (index % 6 !== 4) return completedOrder(age, pickDemoGoods(index), { own })
    return { state: 'cancelled', age, goods: pickDemoGoods(index), own, cancelReason: '不想买了' } as const
  })

/**
 * Amounts that the demo member has paid with points (in points), commission or wallet (in cents). The key is the index
 * of the order in `ordersOfLastYear`.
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

/** Returns an order of another member, by which the demo member or the demo captain earns. */
function orderOfOtherMember(index: number, neighbours: Partial<DemoOrderOutline>): DemoOrderOutline {
  const age = (374 - 8 * index) * day + seededInteger(0, 9 * 60, 'friend', index) * minute
  const account = (['commission', 'maker', 'share', 'captain'] as const)[index % 4]
  const memberId = 10011 + (index % 6)
  if (account !== 'captain')
    return completedOrder(age, pickDemoGoods(200 + index), { memberId, earners: [[account, 10001]] })
  return completedOrder(age, [[productByName('云南水果玉米'), seededInteger(2, 6, 'neighbour', index)]], {
    memberId,
    ...neighbours,
  })
}

/**
 * Returns the demo orders, oldest first. They contain every status and most kinds of orders. Orders with an after-sale
 * case are added in `return-cases.ts`.
 */
export function demoOrderOutlines(): DemoOrderOutline[] {
  const singleProduct = (name: string, num = 1): DemoOrderOutline['goods'] => [[productByName(name), num]]
  const crabs = productByName('阳澄湖大闸蟹')
  const preSale = priceOf(crabs, crabs.skus[0]).promotion!
  const preSaleOrder = (age: number, from: number, until: number, depositPaidAt?: number): DemoOrderOutline => ({
    state: 'toPay',
    age,
    goods: [[crabs, 1]],
    price: preSale.price,
    source: orderSource.presell,
    parts: [{ storeId: crabs.storeId, delivery: '普通快递' }],
    preSale: { ...preSaleTermsForOrder(preSale, 1)!, from: now() + from, until: now() + until, depositPaidAt },
  })
  const group = campaigns.find(({ type }) => type === HermesType.groupBuy)!
  const groupBuyProduct = products.find(({ id }) => id === group.productId)!
  const productForPoints = products.find((product) => pointsPriceOf(product)?.amount === 0)!
  const pointsPrice = pointsPriceOf(productForPoints)!.point
  const nearby = nearbyProducts.find(isOrdinaryProduct)!
  const pickupPointAt = (storeId: number) => {
    const { name, place, street, latitude, longitude } = stores.find(({ id }) => id === storeId)!
    return { name, address: placeNameOf(place) + street, latitude, longitude }
  }
  const shopId = ordinary[40].storeId
  const inShop = { storeId: shopId, delivery: '门店自提', deliveryId: 50, pickupPoint: pickupPointAt(shopId) }
  const salonId = productByName('头皮舒缓护理').storeId
  const inSalon = { storeId: salonId, delivery: '到店服务', deliveryId: 50, pickupPoint: pickupPointAt(salonId) }
  const farmStoreId = productByName('普罗旺斯西红柿').storeId
  const { name, latitude, longitude } = demoCaptainStation
  const pickupPoint = { name, address: fullAddressOf(demoCaptainStation), latitude, longitude }
  const neighbours: Partial<DemoOrderOutline> = {
    source: orderSource.neighbourhood,
    factor: groupons[0].factor,
    parts: [{ storeId: farmStoreId, delivery: '自提点自提', pickupPoint }],
    stationId: demoCaptainStation.id,
    earners: [
      ['captain', demoCaptainId],
      ['station', demoCaptainId],
    ],
  }
  const inReachedGroup = { ...neighbours, hermesOrderCode: demoCaptainGroupCodes.reached }
  const sentOrder = (
    age: number,
    goods: DemoOrderOutline['goods'],
    fields: Partial<DemoOrderOutline> = {},
  ): DemoOrderOutline => ({
    state: 'toReceive',
    age,
    goods,
    paidAt: now() - age + minute,
    sentAt: now() - age + 6 * hour,
    ...fields,
  })
  const paidOrder = (
    age: number,
    goods: DemoOrderOutline['goods'],
    fields: Partial<DemoOrderOutline> = {},
  ): DemoOrderOutline => ({
    state: 'toShip',
    age,
    goods,
    paidAt: now() - age + minute,
    ...fields,
  })
  /** Fields that demo orders share if their goods were sent to the pickup station together, in one parcel. */
  const inSentGroup = { ...inReachedGroup, hermesOrderCode: demoCaptainGroupCodes.sent, sentAt: now() - 24 * hour }
  const inOpenGroup = { ...inReachedGroup, hermesOrderCode: demoCaptainGroupCodes.open }
  const outlines: DemoOrderOutline[] = [
    ...ordersOfLastYear(),
    ...Array.from({ length: 46 }, (_, index) => orderOfOtherMember(index, neighbours)),
    completedOrder(40 * day, singleProduct('家用照片打印机', 2), { memberId: 10002 }),
    completedOrder(9 * day, singleProduct('口腔菌群检测套装', 2)),
    completedOrder(8 * day, singleProduct('云南水果玉米', 3), inReachedGroup),
    completedOrder(8 * day + hour, singleProduct('普罗旺斯西红柿', 7), { ...inReachedGroup, memberId: 10012 }),
    completedOrder(9 * day - hour, singleProduct('云南水果玉米', 5), { ...inReachedGroup, memberId: 10014 }),
    completedOrder(7 * day, pickDemoGoods(101), { source: orderSource.scanAndGo }),
    { state: 'cancelled', age: 6 * day, goods: pickDemoGoods(102), cancelReason: '超时未支付' },
    completedOrder(5 * day, pickDemoGoods(103)),
    completedOrder(5 * day - hour, [[productForPoints, 1]], {
      source: orderSource.points,
      price: 0,
      pointsPrice,
      own: { points: pointsPrice },
    }),
    preSaleOrder(4 * day, -day, 2 * day, now() - 4 * day),
    sentOrder(75 * hour, pickDemoGoods(201), { memberId: 10012, earners: [['commission', 10001]] }),
    sentOrder(74 * hour, pickDemoGoods(202), { memberId: 10013, earners: [['maker', 10001]] }),
    sentOrder(73 * hour, pickDemoGoods(203), { memberId: 10014, earners: [['share', 10001]] }),
    sentOrder(3 * day, pickDemoGoods(104)),
    sentOrder(2 * day, pickDemoGoods(105)),
    sentOrder(30 * hour, singleProduct('普罗旺斯西红柿', 2), inSentGroup),
    sentOrder(29 * hour, singleProduct('云南水果玉米', 4), { ...inSentGroup, memberId: 10012 }),
    sentOrder(28 * hour, singleProduct('普罗旺斯西红柿', 10), { ...inSentGroup, memberId: 10014 }),
    paidOrder(8 * hour, singleProduct('普罗旺斯西红柿', 3), { ...inOpenGroup, memberId: 10012 }),
    paidOrder(7 * hour, singleProduct('云南水果玉米'), { ...inOpenGroup, memberId: 10013 }),
    preSaleOrder(28 * hour, 2 * day, 5 * day, now() - 28 * hour),
    sentOrder(day, [[ordinary[40], 1]], { parts: [inShop] }),
    sentOrder(10 * hour, singleProduct('头皮舒缓护理'), { sentAt: undefined, parts: [inSalon] }),
    paidOrder(9 * hour, pickDemoGoods(106)),
    paidOrder(5 * hour, pickDemoGoods(107)),
    paidOrder(4 * hour, [[groupBuyProduct, 1]], {
      source: orderSource.groupBuy,
      price: group.price,
      campaignId: group.id,
      groupCode: 'T202601',
    }),
    sentOrder(20 * minute, [[nearby, 2]], {
      sentAt: now() - 8 * minute,
      parts: [{ storeId: nearby.storeId, delivery: '同城配送', deliveryId: 22 }],
    }),
    preSaleOrder(12 * minute, 3 * day, 6 * day),
    { state: 'toPay', age: 5 * minute, goods: pickDemoGoods(108) },
  ]
  return outlines.toSorted((a, b) => b.age - a.age)
}
