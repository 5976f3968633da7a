/** States of an order. All services use the same numbers. */
export const orderStatus = {
  /**
   * Waits for payment. A pre-sale with a deposit keeps this state until its second payment, even while it is too early
   * for that payment.
   */
  toPay: 1010,
  /** Any state that isn't listed here. The app shows the order's `orderStatusStr`. */
  other: 1030,
  toShip: 1050,
  toReceive: 1060,
  /**
   * The buyer has received the goods and can review them. In this state, only the tab "全部" (all) lists the order. The
   * service decides when the state changes to `done`.
   */
  received: 1070,
  done: 1999,
  cancelled: 9000,
} as const

/** Origins of an order. All order services use the same numbers. */
export const orderSource = {
  mall: 0,
  groupBuy: 1,
  points: 6,
  scanAndGo: 7,
  /** Pre-sale: the buyer pays a deposit first, and the rest later. */
  presell: 9,
  /** Neighbours' purchase. */
  neighbourhood: 17,
  /** Treated like `mall`, except that the order's page doesn't show the text `statusDescribe`. */
  undescribed: 20,
} as const

export const buyTypes = { addOn: 5 } as const
export const productSaleTypes = { gift: 4 } as const
/** Kinds of cards that an order can contain. Cards with any other number can be exchanged for goods. */
export const orderCardTypes = { giftCard: 33 } as const

/**
 * Types of orders whose page doesn't show the recipient's address. `ofStore` shows the store's address, `none` shows no
 * address.
 */
export const orderTypes = {
  ofStore: 103,
  none: 104,
  /** The order's page shows the store's address if the order has an `orderDeliveryMethodId`. */
  ofStoreByMethod: 105,
} as const
export const orderDeliveryMethods = { byRider: 22, collectedInStore: 50 } as const
/** States of the delivery of an order or a parcel. */
export const deliveryStatuses = { signed: 3 } as const

export const orderPaymentTypes = { onDelivery: 2 } as const
export const countDownTypes = { toPay: 0 } as const

/**
 * Offers to buyers who share an order with friends. With `gift`, the friends get something. With `help`, the friends
 * help the buyer to get a gift.
 */
export const orderSharingOffers = { gift: 3900, help: 3200 } as const

/**
 * Types of filters for orders. The member can choose one period, from `months` or `years`, and any number of values
 * from `kinds`.
 */
export const orderFilterTypes = { months: 1, years: 2, kinds: 3 } as const

/** States of a pickup code. With any other number, all goods have been picked up. */
export const pickupCodeStates = { ready: 0, notYet: 1 } as const
/**
 * Things that the pickup codes of an order stand for. `parcel`: each code is for one parcel. With any other number,
 * each code is for one product.
 */
export const pickupCodeTypes = { parcel: 4 } as const

/** States of the payment for a pre-sale. All order services use the same numbers. */
export const presellStatus = {
  depositDue: 10,
  /** The deposit is paid. The time for the second payment hasn't come yet. */
  waiting: 20,
  balanceDue: 25,
  /** Everything is paid. Higher numbers mean the same. */
  paid: 40,
} as const

/**
 * Delivery times of a pre-sale. `untilDay` means no later than the day in `deliveryTime`. `afterPayment` means within
 * `deliveryOfAfterPaymentDay` days after the second payment.
 */
export const deliveryTimeTypes = { untilDay: 1, afterPayment: 2 } as const

/**
 * Kinds of pre-sales. With `inTwoParts`, the buyer pays a deposit first and the rest later. With any other number,
 * everything is paid at once.
 */
export const presellTypes = { inTwoParts: 1 } as const
