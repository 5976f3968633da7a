import { toCents, type Product, type Sku } from './goods'
import { luck, luckyNumber } from '../tools/luck'
import { levelOf, type Member } from '../member/members'
import { promotionOf, soldAt, type Promotion } from '../promotion/promotions'
import { storeOf } from '../store/stores'

export interface Price {
  /** What this shopper pays. */
  pays: number
  /** The ordinary price in the area. */
  sale: number
  /** For members with a level. */
  member?: number
  /** The price before everything, struck through. */
  market: number
  promotion?: Promotion & { price: number; left: number }
  stock: number
  /** The area is too far, or the shop delivers only around itself. */
  canDeliver: boolean
}

/** By the first two digits of the area: Tibet, Qinghai, Xinjiang and Inner Mongolia get nothing fresh. */
const farProvinces = new Set([15, 54, 63, 65])
const eastChina = new Set([31, 32, 33, 34])
const isFresh = ({ tone }: Product) => tone === 'fruit' || tone === 'fresh'

export function canDeliver(product: Product, areaCode?: unknown): boolean {
  const province = Math.floor(Number(areaCode) / 10000)
  const store = storeOf(product.storeId)!
  if (!store.delivery) return !(isFresh(product) && farProvinces.has(province))
  return !areaCode || Math.floor(Number(areaCode) / 100) * 100 === store.place.city.code
}

/** Goods lie in six warehouses, by the first digit of the area; shops nearby have their own. */
function stockOf(product: Product, sku: Sku, areaCode: unknown) {
  const place = storeOf(product.storeId)!.delivery ? 0 : Math.floor(Number(areaCode ?? 310000) / 100000)
  return luck('sold-out', sku.id, place) < 0.03 ? 0 : luckyNumber(4, 900, 'stock', sku.id, place)
}

/** The one place where prices are made: lists, cart, checkout and orders all ask here. */
export function priceOf(product: Product, sku: Sku, areaCode?: unknown, shopper?: Member): Price {
  const isFar = isFresh(product) && areaCode && !eastChina.has(Math.floor(Number(areaCode) / 10000))
  // Fresh goods fly to other parts of the country.
  const sale = toCents(sku.price * (isFar ? 1.08 : 1))
  const member = luck('member-price', product.id) < 0.35 ? toCents(sale * 0.95) : undefined
  const running = promotionOf(product)
  const left = running ? running.stock - soldAt(running, sku.id) : 0
  const promotion = running && left > 0 ? { ...running, price: toCents(sale * running.factor), left } : undefined
  const offers = [sale, promotion?.price, shopper && levelOf(shopper).rank > 0 ? member : undefined]
  return {
    pays: Math.min(...offers.filter((offer) => offer !== undefined)),
    sale,
    member,
    market: toCents(Math.ceil(sale * (1.2 + luck('market', product.id) / 3))),
    promotion,
    stock: stockOf(product, sku, areaCode),
    canDeliver: canDeliver(product, areaCode),
  }
}
