/** Why a checkout is refused. What comes with each, and what the shopper can do, tells `docs/services.md`. */
export const checkoutRefusals = {
  comboGone: '130210',
  goodsGone: '130211',
  goodsRefused: '130212',
  notSoldThere: '130191',
  tooFewThere: '130193',
  storesApart: '130304',
  extraRunOut: '599',
  pricesChanged: '130213',
  noAddress: '130190',
  unsavedPlace: '130196',
  sessionEnded: '280094',
  /** With an `orderCode` it has become that order; without one the shopper goes back to where they chose the goods. */
  purchaseOver: '130029',
} as const
/** Of the submission alone: the pay password has to be given anew. */
export const submitRefusals = { passwordUnproven: '280095' } as const
/** What has run out: a gift, else an add-on. */
export const extraTypes = { gift: 1 } as const
