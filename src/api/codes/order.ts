/** How far an order has come, as all services number it. */
export const orderStatus = {
  /** Also a pre-sale whose balance is open. */
  toPay: 1010,
  /** Shown by its `orderStatusStr` alone. */
  other: 1030,
  toShip: 1050,
  toReceive: 1060,
  /**
   * The buyer has the goods, and can tell of them. No tab of the orders but "全部" shows it, until the service makes it `done`:
   * when is its choice.
   */
  received: 1070,
  done: 1999,
  cancelled: 9000,
} as const

/** Where an order comes from, as the order services number it. */
export const orderSource = {
  mall: 0,
  groupBuy: 1,
  points: 6,
  scanAndGo: 7,
  /** A deposit first, the balance later. */
  presell: 9,
  /** Bought together by a neighbourhood. */
  neighbourhood: 17,
  /** As the mall's, but its page doesn't show the `statusDescribe`. */
  undescribed: 20,
} as const

export const buyTypes = { addOn: 5 } as const
export const productSaleTypes = { gift: 4 } as const
/** Cards of any other kind stand for goods. */
export const vCardTypes = { giftCard: 33 } as const

/** Which address the order's page shows, if not the receiver's. */
export const orderTypes = {
  ofStore: 103,
  none: 104,
  /** The store's, if there is an `orderDeliveryMethodId`. */
  ofStoreByMethod: 105,
} as const
export const orderDeliveryMethods = { byRider: 22, collectedInStore: 50 } as const
/** Of an order and of a parcel. */
export const deliveryStatuses = { signed: 3 } as const

export const orderPaymentTypes = { onDelivery: 2 } as const
export const countDownTypes = { toPay: 0 } as const

/** The friends whom an order is shared with get something, or help its buyer to a gift. */
export const orderOffers = { gift: 3900, help: 3200 } as const

/** Of the first two the member chooses one condition, of `kinds` several. */
export const filterTypes = { months: 1, years: 2, kinds: 3 } as const

/** Whether there is something to collect. Any other: all has been collected. */
export const pickupCodeStates = { ready: 0, notYet: 1 } as const
/** What a code is for. Any other: for some goods. */
export const pickupCodeTypes = { parcel: 4 } as const

/** How far the payment of a pre-sale has come, as the order services number it. */
export const presellStatus = {
  depositDue: 10,
  /** The deposit is paid, and the balance can't be yet. */
  waiting: 20,
  balanceDue: 25,
  /** And all above. */
  paid: 40,
} as const

/** When the goods are sent: until `deliveryTime`, or so many days after the balance. */
export const deliveryTimeTypes = { untilDay: 1, afterPayment: 2 } as const

/** Paid at once, unless it is in two parts: a deposit first. */
export const presellTypes = { inTwoParts: 1 } as const
