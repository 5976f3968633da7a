import { businessTypes } from '@/api/codes/cart'
import type { Choice } from '../../choice'
import { regionOf } from '../address/regions'
import { goodsOf } from '../goods/goods'
import { stationFor } from '../position/stations'
import { grouponOf } from '../promotion/groupons'
import { storeOf } from '../store/stores'
import { dropRows, table } from '../tools/table'

export interface CartLine extends Choice {
  id: number
  memberId: number
  skuId: number
  num: number
  isChecked: boolean
  /** One of `businessTypes`. */
  businessType: number
  /** What a neighbourhood buys together. */
  campaignId?: number
  /** The captain's group that it counts for. */
  hermesOrderCode?: string
  /** The live in which it was seen. */
  liveId?: number
}

export const cartLines = table<CartLine>('cart-lines', () => [])

export const cartOf = (memberId: number, businessType: number = businessTypes.mall) =>
  cartLines.filter((line) => line.memberId === memberId && line.businessType === businessType)

/** These carts are kept apart by their stores. */
export const isOfOneStore = (businessType: number) =>
  businessType === businessTypes.scan || businessType === businessTypes.store

type CartName = Pick<CartLine, 'memberId' | 'businessType'>
const cartAreas = table<CartName & { areaCode?: number }>('cart-areas', () => [])
const isSameCart = (one: CartName) => (other: CartName) =>
  one.memberId === other.memberId && one.businessType === other.businessType

/** The area that a cart was last asked for: only the list's request names one. */
export const areaOfCart = (cart: CartName) => cartAreas.find(isSameCart(cart))?.areaCode

export function askCartFor(cart: CartName, regionCode: unknown) {
  dropRows(cartAreas, isSameCart(cart))
  cartAreas.push({ ...cart, areaCode: Number(regionCode) || undefined })
}

/**
 * What is scanned is sold where the store stands, and what neighbours pick up where their station does, wherever the member
 * has other things sent.
 */
export function sellingArea(
  line: CartName & Pick<CartLine, 'skuId' | 'campaignId'>,
  area = areaOfCart(line),
): number | undefined {
  const { memberId, businessType, skuId, campaignId } = line
  if (businessType === businessTypes.scan) return storeOf(goodsOf(skuId)!.product.storeId)!.place.district.code
  const groupon = grouponOf(campaignId)
  const [here] = (regionOf(area)?.points ?? []).map(([latitude, longitude]) => ({ latitude, longitude }))
  return (groupon && stationFor(groupon, memberId, here)?.place.district.code) ?? area
}
