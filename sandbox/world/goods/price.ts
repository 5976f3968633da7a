import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import { goodsKinds } from '@/api/codes/product'
import type { CodeOf } from '@/api/types'
import { toCents, roundYuan, totalNum } from '../tools/money'
import { arrivals } from './arrivals'
import { departedFrom } from './departures'
import type { Product, Sku } from './goods'
import { luck, luckyNumber } from '../tools/luck'
import { levelOf, type Member } from '../member/members'
import { isRunning, promotionOf, quotaOf, soldAt, type Promotion } from '../promotion/promotions'
import { storeOf } from '../store/stores'

export interface Offer extends Promotion {
  price: number
  left: number
  /** What the member may still have at this price; nothing where all may have what is left. */
  quota?: number
  /** 2 announced, 4 running. */
  status: CodeOf<typeof hermesStatuses>
}

export interface Price {
  /** What this shopper pays for a piece that goes into the cart. */
  pays: number
  /** The ordinary price in the area. */
  sale: number
  /** For members with a level; guests are shown what they could save. */
  member?: number
  /** The price before everything, struck through. */
  market: number
  promotion?: Offer
  stock: number
  /** The area is too far, or the shop delivers only around itself. */
  canDeliver: boolean
}

/** By the first two digits of the area: Tibet, Qinghai, Xinjiang and Inner Mongolia get nothing fresh. */
const farProvinces = new Set([15, 54, 63, 65])
const eastChina = new Set([31, 32, 33, 34])
export const isFresh = ({ tone }: Product) => tone === 'fruit' || tone === 'fresh'

export function canDeliver(product: Product, areaCode?: unknown): boolean {
  const province = Math.floor(Number(areaCode) / 10000)
  const store = storeOf(product.storeId)!
  if (product.notSoldIn?.includes(Number(areaCode))) return false
  if (!store.delivery) return !(isFresh(product) && farProvinces.has(province))
  return !areaCode || Math.floor(Number(areaCode) / 100) * 100 === store.place.city.code
}

/** Goods lie in six warehouses, by the first digit of the area; shops nearby have their own. */
export const warehouseOf = (product: Product, areaCode: unknown) =>
  storeOf(product.storeId)!.delivery ? 0 : Math.floor(Number(areaCode ?? 310000) / 100000)

export function stockOf(product: Product, sku: Sku, areaCode: unknown) {
  const arrived = totalNum(arrivals.filter(({ skuId }) => skuId === sku.id))
  const place = warehouseOf(product, areaCode)
  const isGone = !arrived && (sku.isSoldOut || luck('sold-out', sku.id, place) < 0.03)
  const filled = arrived || (isGone ? 0 : luckyNumber(4, 900, 'stock', sku.id, place))
  return Math.max(0, filled - departedFrom(sku.id, place))
}

/** These prices need friends, luck or a deposit; the cart knows only the ordinary one. */
const pricesApart = new Set<number>([HermesType.groupBuy, HermesType.bargain, HermesType.trial])
/** Pre-sales and group purchases go past the cart, which has another price, and cost members no less than others. */
export const isBoughtAtOnce = (promotion?: Promotion) =>
  promotion?.type === HermesType.preSale || promotion?.type === HermesType.groupBuy

/**
 * The one place where prices are made: lists, cart, checkout and orders all ask here. `hermesId` names the bargain, trial
 * or group that the shopper has come for.
 */
export function priceOf(product: Product, sku: Sku, areaCode?: unknown, shopper?: Member, hermesId?: unknown): Price {
  const promoted = promotionOf(product, hermesId)
  const quota = promoted && quotaOf(promoted, shopper?.id)
  const found = promoted?.sellsMore && !quota ? undefined : promoted
  const isFar = isFresh(product) && areaCode && !eastChina.has(Math.floor(Number(areaCode) / 10000))
  // Fresh goods fly to other parts of the country; promotions have one price everywhere.
  const sale = roundYuan(sku.price * (isFar && !found ? 1.08 : 1))
  const left = found ? Math.max(0, found.stock - soldAt(found, sku.id)) : 0
  const promotion: Offer | undefined =
    found && left > 0
      ? {
          ...found,
          price: roundYuan(sale * found.factor),
          left,
          quota,
          status: isRunning(found) ? hermesStatuses.running : hermesStatuses.announced,
        }
      : undefined
  // What is itself as good as money has one price.
  const isMoney = product.kind === goodsKinds.giftCard
  // Nobody is promised a price that they wouldn't get.
  const isMeant = !isMoney && !isBoughtAtOnce(promotion) && (!shopper || levelOf(shopper).rank > 0)
  const member = isMeant && luck('member-price', product.id) < 0.35 ? roundYuan(sale * 0.95) : undefined
  const offers = [
    sale,
    promotion?.status === hermesStatuses.running && !pricesApart.has(promotion.type) ? promotion.price : undefined,
    shopper && member,
  ]
  return {
    pays: Math.min(...offers.filter((offer) => offer !== undefined)),
    sale,
    member,
    market: isMoney ? sale : roundYuan(Math.ceil(sale * (1.2 + luck('market', product.id) / 3))),
    promotion,
    stock: stockOf(product, sku, areaCode),
    canDeliver: canDeliver(product, areaCode),
  }
}

/** How many of these pieces have the price that one has. */
export const piecesAtPrice = ({ promotion, pays }: Price, num: number) =>
  promotion?.sellsMore && promotion.price === pays ? Math.min(num, promotion.quota!) : num

/** Whoever recommends a product gets so many percent of its price. */
export const commissionPercent = ({ id }: Product) => luckyNumber(2, 8, 'commission', id)
/** In cents, for one piece at this price: what is promised is what is credited. `part`: of the share. */
export function rewardOf(product: Product, price: number, part = 1) {
  const reward = (toCents(price) * commissionPercent(product) * part) / 100
  return reward < 1 ? 0 : Math.round(reward)
}
