import type { Choice } from '../../choice'
import type { Address } from '../address/addresses'
import { hour, minute, now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

export interface WantedGoods extends Choice {
  /** The cart's line, or the place in the list that the shopper came with, from 1. */
  itemId: number
  skuId: number
  num: number
  isOfCart: boolean
  /** The group, trial or neighbourhood's offer that it is bought in. */
  campaignId?: number
  hermesOrderCode?: string
  /** What was won in a lottery. */
  prizeId?: number
  /** The live in which it was seen. */
  liveId?: number
}

/** What the shopper has chosen for one store's part. */
export interface StoreChoice {
  /** Code and sub-code. */
  delivery?: string
  date?: string
  from?: string
  pointId?: string
  pickupMobile?: string
  note?: string
  invoice?: Record<string, unknown>
}

/** A checkout holds choices alone: prices, stock and coupons are looked up at every call. */
export interface Checkout {
  /** Known to the app as `sessionId`. */
  id: string
  number: number
  memberId: number
  touchedAt: number
  /** The app's `businessType`. */
  kind: number
  goods: WantedGoods[]
  /** As it was when it was chosen, or when the checkout was last opened. */
  address?: Address
  /** Where the shopper looks around; counts when nothing is sent. */
  areaCode?: number
  /** Where the app says that the goods go: riders charge by the distance. */
  point?: { latitude: number; longitude: number }
  /** Who picks up at a station, and where. */
  receiverId?: number
  stationId?: number
  groupCode?: string
  campaignId?: number
  bargainId?: number
  cardCode?: string
  /** Of a pre-sale whose balance is paid. */
  balanceOf?: string
  stores: Record<number, StoreChoice>
  /** When services are wanted, by `itemId`. */
  times: Record<number, { date: string; from: string }>
  payType: number
  /** Nothing: the shop picks the best. */
  couponIds?: number[]
  codeIds: number[]
  giftCardIds: number[]
  usesPoints: boolean
  usesCommission: boolean
  usesWallet: boolean
  /** Goes on without the stores that don't deliver so little. */
  skipsStores: boolean
  /** The last sum that the shopper saw, in cents. */
  shown?: number
  /** When the goods come, or are fetched, as the shopper saw it last. */
  shownTimes?: string
  /** What of it comes from the member's own accounts. */
  ownMoney?: number
  /** The order that came of it. */
  orderCode?: string
}

export const checkouts = table<Checkout>('checkouts', () => [])

const life = 30 * minute

/** What became an order is remembered longer, so that a repeated submission finds it. */
export const isOutdated = ({ touchedAt, orderCode }: Checkout) => now() - touchedAt > (orderCode ? 24 * hour : life)

export function checkoutOf(id: unknown, memberId: number) {
  dropRows(checkouts, isOutdated)
  return checkouts.find((checkout) => checkout.id === id && checkout.memberId === memberId)
}

/** The one that the member is at. */
export const latestCheckout = (memberId: number) =>
  checkouts
    .filter((checkout) => checkout.memberId === memberId && !checkout.orderCode)
    .toSorted((a, b) => b.touchedAt - a.touchedAt)
    .at(0)

/** What a proof of the pay password is good for: this checkout with just this sum. */
export const signSubject = ({ id, ownMoney }: Checkout) => `${id} ${ownMoney}`
