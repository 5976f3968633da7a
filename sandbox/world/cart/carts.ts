import { businessTypes } from '@/api/codes/cart'
import type { Choice } from '../../choice'
import type { Product } from '../goods/goods'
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

const cartAreas = table<{ memberId: number; areaCode?: number }>('cart-areas', () => [])

/** The area that the member's carts were last asked for: only the list's request names one. */
export const areaOfCarts = (memberId?: number) => cartAreas.find((row) => row.memberId === memberId)?.areaCode

export function askCartsFor(memberId: number, areaCode?: number) {
  dropRows(cartAreas, (row) => row.memberId === memberId)
  cartAreas.push({ memberId, areaCode })
}

/** What is scanned is sold where the store stands, wherever the member has other things sent. */
export const sellingArea = <Area>({ storeId }: Product, businessType: number, area: Area): Area | number =>
  businessType === businessTypes.scan ? storeOf(storeId)!.place.district.code : area
