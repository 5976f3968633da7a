// Codes of orders. The sandbox uses them too, and can't load the modules that ask.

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
