/** Kinds of promotions. All services use the same numbers. */
export const HermesType = {
  /** Combo: several products at a joint price. */
  combo: 1100,
  /** Subtype of `combo` whose parts are fixed. */
  fixedCombo: 1101,
  /** Subtype of `combo` whose parts the buyer chooses. */
  chosenCombo: 1102,
  discount: 1400,
  /** Flash sale: a low price for a short time. */
  seckill: 1500,
  /** Lets the buyer add more goods at a reduced price, if enough goods of the promotion are bought together. */
  addOn: 1600,
  /** Takes off an amount, if enough goods of the promotion are bought together. */
  moneyOff: 1700,
  /** Adds gifts, if enough goods of the promotion are bought together. */
  gift: 1800,
  preSale: 1900,
  /** Subtype of `preSale` in which the buyer pays a deposit first and the rest later. */
  preSaleDeposit: 1901,
  /** Subtype of `preSale` in which everything is paid in advance. */
  preSaleWhole: 1902,
  plainPreSale: 2000,
  /** Group purchase: a lower price if enough buyers join a group in time. */
  groupBuy: 2100,
  otherGroupBuy: 2200,
  /** Bargain: the member's friends lower the price. */
  bargain: 2300,
  /** Trial: members apply, and some of them win a product to test. */
  trial: 2500,
  /** Subtype of `trial` in which the product is free. */
  freeTrial: 2501,
  /** Subtype of `trial` in which the product has a low price. */
  paidTrial: 2502,
  /** Neighbours' purchase. */
  communityGroup: 2900,
  /** Subtype of `communityGroup` in which the goods are picked up at a station. */
  communityPickup: 2901,
  /** Subtype of `communityGroup` in which the goods are delivered. */
  communityDelivery: 2902,
} as const

export type HermesTypeOf<Name extends keyof typeof HermesType> = (typeof HermesType)[Name]

/** States of a promotion. All services use the same numbers. */
export const hermesStatuses = { announced: 2, running: 4 } as const

/**
 * Roles in a group purchase. The `founder` has opened the group. Any other number means that the member has joined it.
 */
export const collageRoles = { founder: 1 } as const
export const collageStatuses = { forming: 1, succeeded: 2, failed: 3 } as const

/**
 * States of a bargain. `running` means that friends can still lower the price, `failed` that the time is over, and
 * `succeeded` that the lowest price is reached.
 */
export const bargainStatuses = { running: 1, failed: 2, succeeded: 3 } as const

/** Results of an application for a product trial. */
export const trialResults = { notDrawn: 0, lost: 1, won: 2, cancelled: 3 } as const
export const trialReportStatuses = { underReview: 0, refused: 1, approved: 2 } as const

/**
 * States of a flash sale. Its goods can be bought unless the state is `toCome`. A sale with the state 0 has no tab on
 * the page.
 */
export const seckillStatuses = { running: 1, toCome: 2 } as const

/**
 * Kinds of prizes in a lottery. The winner orders `goods` in the checkout. `posted` prizes are sent to an address that
 * the winner enters.
 */
export const lotteryAwardTypes = { goods: 1, points: 2, posted: 3, none: 4 } as const
export const prizeStatuses = { toClaim: 0, claimed: 1, tooLate: 2 } as const

/**
 * States of an order that its buyer has shared, as the current user sees it. To a friend, `done` means that this friend
 * has taken part. To the buyer, `done` means that enough friends have taken part.
 */
export const orderShareStatuses = { open: 0, done: 1, tooLate: 2, failed: 3 } as const
