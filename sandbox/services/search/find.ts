import { HermesType } from '@/api/codes/promotion'
import { salesChannels } from '@/api/codes/store'
import { goodsSorts } from '@/api/codes/search'
import { canBuyWithCoupons } from '../checkout/goods'
import { toList } from '../../service'
import {
  categories,
  commissionPercentOf,
  couponOffers,
  dealById,
  distanceInKm,
  countsForDeal,
  isOrdinaryProduct,
  nearbyStores,
  pointsPriceOf,
  priceOf,
  products,
  promotionOf,
  storeById,
  storeProducts,
  type Member,
  type Product,
  type Store,
} from '../../world'
import { barcodeOf } from '../product/info'

export type SearchQuery = Record<string, any>

/**
 * Returns the price that lists show for a product in this area. Lists are also sorted and filtered by it, except in the
 * points mall, where the points count.
 */
export function priceShownInLists(product: Product, { areaCode }: SearchQuery, member?: Member): number {
  const { sale, promotion } = priceOf(product, product.skus[0], areaCode, member)
  return promotion?.price ?? sale
}

/** Sorts the goods as the request wants. By default, they keep their order. */
export function sortGoods(goods: Product[], query: SearchQuery, member?: Member): Product[] {
  const sortType = String(query.sortType)
  if (sortType === goodsSorts.bySales || sortType === goodsSorts.mostSold)
    return goods.toSorted((a, b) => b.monthlySales - a.monthlySales)
  if (sortType === goodsSorts.newest) return goods.toSorted((a, b) => b.id - a.id)
  const isByCommission = sortType === goodsSorts.leastIncome || sortType === goodsSorts.mostIncome
  if (sortType !== goodsSorts.cheapest && sortType !== goodsSorts.dearest && !isByCommission) return goods
  const sortValueOf = (product: Product) => {
    if (Number(query.is_point_mp)) return pointsPriceOf(product)!.point
    return priceShownInLists(product, query, member) * (isByCommission ? commissionPercentOf(product) : 1)
  }
  const amounts = new Map(goods.map((product) => [product, sortValueOf(product)]))
  const direction = sortType === goodsSorts.cheapest || sortType === goodsSorts.leastIncome ? 1 : -1
  return goods.toSorted((a, b) => direction * (amounts.get(a)! - amounts.get(b)!))
}

const categoryNames = new Map(categories.map(({ id, name }) => [id, name]))
const searchTexts = new Map<Product, string>()
function searchTextOf(product: Product) {
  const { name, sellingPoints, categoryIds, options } = product
  const categories = categoryIds.map((id) => categoryNames.get(id))
  const values = options.flatMap(({ values }) => values)
  const text = searchTexts.get(product) ?? [name, ...sellingPoints, ...categories, ...values].join().toLowerCase()
  searchTexts.set(product, text)
  return text
}

export const matchAllKeyword = '*****'

/** Splits a keyword into words, at spaces and commas. */
export const searchWordsOf = (keyword: unknown): string[] =>
  keyword === matchAllKeyword
    ? []
    : String(keyword ?? '')
        .normalize('NFKC') // phones also type full-width letters
        .toLowerCase()
        .split(/[\s,，]+/)
        .filter(Boolean)

/** Whether a store delivers to the place in the request. Only nearby stores have a limited range. */
function deliversToShopper({ delivery, ...store }: Store, { latitude, longitude }: SearchQuery) {
  const position = { latitude: Number(latitude), longitude: Number(longitude) }
  return !delivery || distanceInKm(store, position) <= delivery.range
}

/** Code for deliveries by the store itself, among the delivery modes of the filter. */
export const storeDeliveryCode = '20'

/**
 * Returns the goods among which to search:
 * - With a `storeId`: the goods of this store.
 * - With a `channelCode`: the goods of this sales channel, such as the nearby stores.
 * - Otherwise: the goods that are delivered to the shopper.
 *
 * Searches for a barcode, or for goods that stores deliver themselves, also include the nearby stores, unless there is
 * a `storeId`.
 */
function searchableGoods(query: SearchQuery) {
  const { storeId, channelCode, eanNos } = query
  if (storeId) return storeProducts(Number(storeId))
  const nearbyStoreGoods = () =>
    nearbyStores.filter((store) => deliversToShopper(store, query)).flatMap(({ id }) => storeProducts(id))
  if (channelCode === salesChannels.nearby) return nearbyStoreGoods()
  const offered = products.filter((product) => {
    const store = storeById(product.storeId)!
    return channelCode ? store.channelCode === channelCode : !query.latitude || deliversToShopper(store, query)
  })
  const includesNearbyStores = eanNos || toList(query.distributionCodes).includes(storeDeliveryCode)
  return includesNearbyStores ? [...new Set([...offered, ...nearbyStoreGoods()])] : offered
}

export function isInPromotion(product: Product, id: number) {
  const [coupon, deal] = [couponOffers.find((offer) => offer.id === id), dealById(id)]
  if (!coupon && !deal) return promotionOf(product, id)?.id === id
  const { promotion } = priceOf(product, product.skus[0])
  if (!canBuyWithCoupons(product, promotion)) return false
  // Deals exclude goods in a flash sale, coupons don't.
  if (deal) return countsForDeal(deal, { product, amount: 0, isApart: promotion?.type === HermesType.seckill })
  return !coupon!.storeIds || coupon!.storeIds.includes(product.storeId)
}

/**
 * Returns the goods that match a search. Each word of the keyword must be in the product's texts. The choices of the
 * filter are applied later, by `filterGoods`.
 */
export function findGoods(query: SearchQuery, member?: Member): Product[] {
  const { navCategoryIds, mpIds, promotionIds, eanNos, is_point_mp: forPoints } = query
  const words = searchWordsOf(query.keyword)
  const inCategories = toList(navCategoryIds ?? query.categoryIds).map(Number)
  const wanted = toList(mpIds).map(Number)
  const codes = toList(eanNos)
  const ids = toList(promotionIds).map(Number)
  const found = searchableGoods(query).filter((product) => {
    // `enterPool` asks for goods that makers can add to their own shop: only ordinary products.
    if (Number(query.enterPool) && !isOrdinaryProduct(product)) return false
    if (inCategories.length && !product.categoryIds.some((id) => inCategories.includes(id))) return false
    if (wanted.length && !wanted.includes(product.id)) return false
    if (codes.length && ![product, ...product.skus].some((one) => codes.includes(barcodeOf(one)))) return false
    if (Number(forPoints) && !pointsPriceOf(product)) return false
    if (ids.length && !ids.some((id) => isInPromotion(product, id))) return false
    return words.every((word) => searchTextOf(product).includes(word))
  })
  // Products with all the words in their name come first.
  const hasAllWordsInName = ({ name }: Product) => words.every((word) => name.toLowerCase().includes(word))
  const ranked = words.length
    ? found.toSorted((a, b) => Number(hasAllWordsInName(b)) - Number(hasAllWordsInName(a)))
    : found
  return sortGoods(ranked, query, member)
}
