export const captainStatus = { applied: 0, approved: 1, refused: 2, suspended: 3 } as const
export const selfStationTypes = { own: 2, none: 3 } as const
/** What is given up: the captain's part with all that belongs to it, or the station alone. */
export const exitTypes = { captain: 1, station: 2 } as const

export const groupStatuses = { running: 0, succeeded: 1, failed: 2 } as const
/** What has to be reached: so many yuan, or so many orders. */
export const groupTargets = { amount: 1, orders: 2 } as const

/** What captains earn by. With `paid`, commission has paid for an order. */
export const flowTypes = {
  captain: 1,
  station: 2,
  /** By inviting somebody, and by whom they invite. */
  invitation: 3,
  secondInvitation: 4,
  /** By an order of somebody who was invited, and of those whom they invite. */
  sharing: 5,
  secondSharing: 6,
  guide: 7,
  referralCode: 8,
  paid: 9,
  upgrade: 10,
  secondUpgrade: 11,
} as const
/** `paidOut` comes at once; `frozen` waits for the order, to be `released` or `returned` with it. */
export const flowStates = {
  paidOut: 1,
  frozen: 3,
  spent: 4,
  released: 5,
  returned: 6,
  /** Spent for an order that was cancelled. */
  givenBack: 7,
} as const
