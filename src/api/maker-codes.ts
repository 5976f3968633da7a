// Codes of the makers. The sandbox uses them too, and can't load the modules that ask.

/** Whoever has another one works already, as with `active`. */
export const makerStatuses = {
  none: 0,
  papersMissing: 1,
  underReview: 2,
  active: 3,
  refused: 4,
  mobileUnverified: 5,
} as const

/** What they have to do comes first: until then they earn nothing. */
export const idleMakers: number[] = [
  makerStatuses.papersMissing,
  makerStatuses.underReview,
  makerStatuses.refused,
  makerStatuses.mobileUnverified,
]

export const makerKinds = { person: 1, soleTrader: 2, company: 3 } as const
/** Who is paid, and so signs the agreement: a company, a sole trader to the owner's account, or a person. */
export const payeeTypes = { company: 1, owner: 2, person: 3 } as const
export const papersStatuses = { underReview: 1, approved: 2, refused: 3 } as const
/** The front of an identity card, a business licence, a bank card. */
export const cardTypes = { identity: 1, licence: 2, bank: 3 } as const

/** Withdrawals need a signed agreement with the payment provider; any other code asks for it. */
export const agreementStatuses = { signed: 9 } as const
export const cashOutStatuses = { running: 11, succeeded: 12, failed: 13 } as const

/** Whom a maker has invited. */
export const invitedTypes = { members: 0, makers: 1, merchants: 2 } as const
export const bindingStatuses = { lapsed: 2 } as const
/** Who looks at a maker's shop: those whom the maker has invited, and all others. */
export const visitorTypes = { members: 1, makers: 2, others: 3 } as const
