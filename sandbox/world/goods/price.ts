import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import { goodsKinds } from '@/api/codes/product'
import type { CodeOf } from '@/api/types'
import { toCents, roundYuan, totalPieces } from '../tools/money'
import { restockedPieces } from './restocking'
import { soldPieceCountOf } from './sold-pieces'
import type { Product, Sku } from './goods'
import { seededRandom, seededInteger } from '../tools/seeded-random'
import { memberLevelOf, type Member } from '../member/members'
import { isRunning, promotionOf, remainingQuotaOf, soldPieceCountIn, type Promotion } from '../promotion/promotions'
import { storeById } from '../store/stores'

/** Promotion as it applies to one variant and one shopper. */
export interface AppliedPromotion extends Promotion {
  price: number
  left: number
  /** Number of pieces that the member can still buy at this price. If missing, there is no limit for a member. */
  quota?: number
  status: CodeOf<typeof hermesStatuses>
}

export interface Price {
  /** Price in yuan that this shopper pays for a piece in the cart. */
  pays: number
  /** Ordinary price in the area, in yuan. */
  sale: number
  /** Price for members above the lowest level. Guests see this price, too, but can't buy at it. */
  member?: number
  /** List price, which is shown crossed out. */
  market: number
  promotion?: AppliedPromotion
  stock: number
  canDeliver: boolean
}

/**
 * First two digits of the area codes to which no fresh goods are delivered: Inner Mongolia, Tibet, Qinghai and
 * Xinjiang.
 */
const farProvinces = new Set([15, 54, 63, 65])
const eastChina = new Set([31, 32, 33, 34])
export const isFreshProduct = ({ tone }: Product) => tone === 'fruit' || tone === 'fresh'

export function canDeliver(product: Product, areaCode?: unknown): boolean {
  const province = Math.floor(Number(areaCode) / 10000)
  const store = storeById(product.storeId)!
  if (product.notSoldIn?.includes(Number(areaCode))) return false
  if (!store.delivery) return !(isFreshProduct(product) && farProvinces.has(province))
  return !areaCode || Math.floor(Number(areaCode) / 100) * 100 === store.place.city.code
}

/**
 * Returns the number of the warehouse that supplies the area: the first digit of the area's code. Nearby stores have
 * their own stock, which has the number 0.
 */
export const warehouseNumberOf = (product: Product, areaCode: unknown) =>
  storeById(product.storeId)!.delivery ? 0 : Math.floor(Number(areaCode ?? 310000) / 100000)

export function stockOf(product: Product, sku: Sku, areaCode: unknown) {
  const restockedCount = totalPieces(restockedPieces.filter(({ skuId }) => skuId === sku.id))
  const warehouse = warehouseNumberOf(product, areaCode)
  const isSoldOut = !restockedCount && (sku.isSoldOut || seededRandom('sold-out', sku.id, warehouse) < 0.03)
  const stockBeforeSales = restockedCount || (isSoldOut ? 0 : seededInteger(4, 900, 'stock', sku.id, warehouse))
  return Math.max(0, stockBeforeSales - soldPieceCountOf(sku.id, warehouse))
}

/** Types of promotion whose price never applies in the cart, since it depends on friends or luck. */
const typesWithoutCartPrice = new Set<number>([HermesType.groupBuy, HermesType.bargain, HermesType.trial])
/**
 * Whether the promotion is a pre-sale or a group purchase. Its goods are bought without the cart, and have no member
 * price.
 */
export const isBoughtWithoutCart = (promotion?: Promotion) =>
  promotion?.type === HermesType.preSale || promotion?.type === HermesType.groupBuy

/**
 * Returns the price of a variant, for lists, carts, checkouts and orders alike. `hermesId` is the id of the promotion
 * from which the shopper has opened the product, such as a bargain.
 */
export function priceOf(product: Product, sku: Sku, areaCode?: unknown, shopper?: Member, hermesId?: unknown): Price {
  const promoted = promotionOf(product, hermesId)
  const quota = promoted && remainingQuotaOf(promoted, shopper?.id)
  const found = promoted?.sellsMore && !quota ? undefined : promoted
  const isFar = isFreshProduct(product) && areaCode && !eastChina.has(Math.floor(Number(areaCode) / 10000))
  // Fresh goods cost 8 % more outside eastern China, since they are sent by air. Promotions have one price everywhere.
  const sale = roundYuan(sku.price * (isFar && !found ? 1.08 : 1))
  const left = found ? Math.max(0, found.stock - soldPieceCountIn(found, sku.id)) : 0
  const promotion: AppliedPromotion | undefined =
    found && left > 0
      ? {
          ...found,
          price: roundYuan(sale * found.factor),
          left,
          quota,
          status: isRunning(found) ? hermesStatuses.running : hermesStatuses.announced,
        }
      : undefined
  // Gift cards are as good as money, so they have one price for everybody.
  const isMoney = product.kind === goodsKinds.giftCard
  // Members of the lowest level don't get the member price, so it isn't shown to them.
  const canHaveMemberPrice =
    !isMoney && !isBoughtWithoutCart(promotion) && (!shopper || memberLevelOf(shopper).rank > 0)
  const member =
    canHaveMemberPrice && seededRandom('member-price', product.id) < 0.35 ? roundYuan(sale * 0.95) : undefined
  const offers = [
    sale,
    promotion?.status === hermesStatuses.running && !typesWithoutCartPrice.has(promotion.type)
      ? promotion.price
      : undefined,
    shopper && member,
  ]
  return {
    pays: Math.min(...offers.filter((offer) => offer !== undefined)),
    sale,
    member,
    market: isMoney ? sale : roundYuan(Math.ceil(sale * (1.2 + seededRandom('market', product.id) / 3))),
    promotion,
    stock: stockOf(product, sku, areaCode),
    canDeliver: canDeliver(product, areaCode),
  }
}

/**
 * Returns how many of `num` pieces have the price `pays`. Some promotions sell only a few pieces to each member at
 * their price. Further pieces have the ordinary price.
 */
export const pieceCountAtPrice = ({ promotion, pays }: Price, num: number) =>
  promotion?.sellsMore && promotion.price === pays ? Math.min(num, promotion.quota!) : num

export const commissionPercentOf = ({ id }: Product) => seededInteger(2, 8, 'commission', id)
/**
 * Returns the reward in cents for recommending one piece at this price, or a `fraction` of it. Used both to show the
 * reward in advance and to credit it, so that the two agree.
 */
export function sharingRewardOf(product: Product, price: number, fraction = 1) {
  const reward = (toCents(price) * commissionPercentOf(product) * fraction) / 100
  return reward < 1 ? 0 : Math.round(reward)
}
