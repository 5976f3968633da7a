// Codes of single promotions. The sandbox uses them too, and can't load the modules that ask.

/** Whoever opened a group. Any other code: has joined it. */
export const collageRoles = { founder: 1 } as const
export const collageStatuses = { forming: 1, succeeded: 2, failed: 3 } as const

/** Friends can still help; it is too late; the lowest price is reached. */
export const bargainStatuses = { running: 1, failed: 2, succeeded: 3 } as const

/** What has become of an application. */
export const trialDraws = { notDrawn: 0, lost: 1, won: 2, cancelled: 3 } as const
export const trialReportStatuses = { underReview: 0, refused: 1, approved: 2 } as const

/** Goods are on sale unless they are to come. A slot of status 0 has no tab. */
export const seckillStatuses = { running: 1, toCome: 2 } as const

/** `posted` is sent to an address that the winner names, `goods` by an order. */
export const awardTypes = { goods: 1, points: 2, posted: 3, none: 4 } as const
export const prizeStatuses = { toClaim: 0, claimed: 1, tooLate: 2 } as const

/** Of an order that friends help with. `done`: the friend has helped, or it needs no more help. The last two look alike. */
export const orderShareStatuses = { open: 0, done: 1, tooLate: 2, failed: 3 } as const
