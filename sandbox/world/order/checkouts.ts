import type { GoodsChoice } from '../../chosen-goods'
import type { Address } from '../address/addresses'
import { hour, minute, now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

export interface CheckoutLine extends GoodsChoice {
  /**
   * Id of the cart line. For goods that are bought without the cart: their position in the request, from 1. For the
   * balance of a pre-sale: the id of the order line.
   */
  itemId: number
  skuId: number
  num: number
  isOfCart: boolean
  /** Id of the promotion in which the goods are bought, such as a group purchase or a trial. */
  campaignId?: number
  /** Code of the captain's group through which the goods are bought. */
  hermesOrderCode?: string
  /** Id of the lottery draw that has won the goods. */
  prizeId?: number
  /** Id of the live show in which the shopper saw the goods. */
  liveId?: number
}

/** Shopper's choices for the goods of one store. */
export interface StoreChoice {
  /** Code and sub-code of the delivery method. */
  delivery?: string
  date?: string
  from?: string
  pointId?: string
  pickupMobile?: string
  note?: string
  invoice?: Record<string, unknown>
}

/** Checkout of a member, with the shopper's choices. Prices, stock and coupons are looked up again at each request. */
export interface Checkout {
  /** Id of the checkout, which the app calls `sessionId`. */
  id: string
  number: number
  memberId: number
  touchedAt: number
  /** Kind of purchase: one of `businessTypes`. */
  kind: number
  goods: CheckoutLine[]
  /** Copy of the delivery address, made whenever the app loads the checkout or the shopper chooses another address. */
  address?: Address
  /** Code of the area that decides about price and stock while the checkout has neither an address nor a station. */
  areaCode?: number
  /** Coordinates of the delivery address as the app has sent them. Riders charge by the distance. */
  point?: { latitude: number; longitude: number }
  /** Id of the contact who collects the goods at a station. */
  receiverId?: number
  stationId?: number
  groupCode?: string
  campaignId?: number
  bargainId?: number
  cardCode?: string
  /** Code of the pre-sale order whose balance (the rest after the deposit) is being paid. */
  balanceOf?: string
  stores: Record<number, StoreChoice>
  /** Dates and times that the shopper wants for services, by `itemId`. */
  times: Record<number, { date: string; from: string }>
  payType: number
  /** Ids of the chosen coupons. If missing, the shop picks the best ones. */
  couponIds?: number[]
  codeIds: number[]
  giftCardIds: number[]
  usesPoints: boolean
  usesCommission: boolean
  usesWallet: boolean
  /** Whether to leave out the stores whose smallest order amount isn't reached. */
  skipsStores: boolean
  /** Amount to pay that the shopper saw last, in cents. If it has changed since, the order isn't placed. */
  shown?: number
  /** Delivery and pickup times that the shopper saw last. If they have changed since, the order isn't placed. */
  shownTimes?: string
  /** Amount that the shopper pays with points, commission, wallet and gift cards, in cents. */
  ownMoney?: number
  /** Code of the order that was placed. If missing: the checkout is still open. */
  orderCode?: string
}

export const checkouts = table<Checkout>('checkouts', () => [])

const checkoutLifetime = 30 * minute

/**
 * Whether the checkout can be deleted: 30 minutes after its last change or reload. A checkout that has become an order
 * is kept for 24 hours, since the app may send the request for the order again.
 */
export const isCheckoutOutdated = ({ touchedAt, orderCode }: Checkout) =>
  now() - touchedAt > (orderCode ? 24 * hour : checkoutLifetime)

export function findCheckout(id: unknown, memberId: number) {
  dropRows(checkouts, isCheckoutOutdated)
  return checkouts.find((checkout) => checkout.id === id && checkout.memberId === memberId)
}

export const latestOpenCheckoutOf = (memberId: number) =>
  checkouts
    .filter((checkout) => checkout.memberId === memberId && !checkout.orderCode)
    .toSorted((a, b) => b.touchedAt - a.touchedAt)
    .at(0)

/**
 * Returns a text with the checkout's id and amount, for which the proof of the payment password is valid. If the amount
 * changes, the password has to be entered again.
 */
export const ticketSubjectOfCheckout = ({ id, ownMoney }: Checkout) => `${id} ${ownMoney}`
