// Apart from the questions for prices, which the first script would else carry along.

/** Codes by which goods are priced in yuan, or in points. */
export const priceTypes = { yuan: 7, points: 1 } as const
export const pricingMethods = { yuan: 1, points: 2 } as const
