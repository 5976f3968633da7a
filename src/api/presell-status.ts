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
