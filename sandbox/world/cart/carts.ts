import { businessTypes } from '@/api/codes/cart'
import type { GoodsChoice } from '../../chosen-goods'
import { regionByCode } from '../address/regions'
import { productAndSkuById } from '../goods/goods'
import { pickupStationFor } from '../position/stations'
import { grouponById } from '../promotion/groupons'
import { storeById } from '../store/stores'
import { dropRows, table } from '../tools/table'

export interface CartLine extends GoodsChoice {
  id: number
  memberId: number
  skuId: number
  num: number
  isChecked: boolean
  /** Kind of cart: one of `businessTypes`. A member has a cart of each kind. */
  businessType: number
  /** Id of the neighbours' purchase in which the goods are bought. */
  campaignId?: number
  /** Code of the captain's group for which the goods count. */
  hermesOrderCode?: string
  /** Id of the live show in which the shopper saw the goods. */
  liveId?: number
}

export const cartLines = table<CartLine>('cart-lines', () => [])

export const cartLinesOf = (memberId: number, businessType: number = businessTypes.mall) =>
  cartLines.filter((line) => line.memberId === memberId && line.businessType === businessType)

/** Whether this kind of cart is divided by store, so that the shopper buys from one store at a time. */
export const isCartDividedByStore = (businessType: number) =>
  businessType === businessTypes.scan || businessType === businessTypes.store

type CartKey = Pick<CartLine, 'memberId' | 'businessType'>
const cartAreas = table<CartKey & { areaCode?: number }>('cart-areas', () => [])
const isSameCart = (one: CartKey) => (other: CartKey) =>
  one.memberId === other.memberId && one.businessType === other.businessType

/**
 * Returns the area for which the member last loaded the cart. Most other requests about the cart don't name an area.
 */
export const areaCodeOfCart = (cart: CartKey) => cartAreas.find(isSameCart(cart))?.areaCode

export function saveAreaCodeOfCart(cart: CartKey, regionCode: unknown) {
  dropRows(cartAreas, isSameCart(cart))
  cartAreas.push({ ...cart, areaCode: Number(regionCode) || undefined })
}

/**
 * Returns the code of the area in which a cart line is sold. Price and stock depend on it.
 * - Scanned goods: the district of their store.
 * - Goods that neighbours pick up: the district of the pickup station.
 * - All other goods: `areaCode`, to which they are delivered.
 */
export function sellingAreaCodeOf(
  line: CartKey & Pick<CartLine, 'skuId' | 'campaignId'>,
  areaCode = areaCodeOfCart(line),
): number | undefined {
  const { memberId, businessType, skuId, campaignId } = line
  if (businessType === businessTypes.scan)
    return storeById(productAndSkuById(skuId)!.product.storeId)!.place.district.code
  const groupon = grouponById(campaignId)
  const [deliveryPoint] = (regionByCode(areaCode)?.points ?? []).map(([latitude, longitude]) => ({
    latitude,
    longitude,
  }))
  return (groupon && pickupStationFor(groupon, memberId, deliveryPoint)?.place.district.code) ?? areaCode
}
