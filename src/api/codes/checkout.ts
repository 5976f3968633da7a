/** What cart and checkout calls name the kinds of buying by. */
export const businessTypes = {
  /** These have carts: a checkout without `mpList` buys what is checked there and can be bought. */
  mall: 1,
  communityGroup: 2,
  scan: 3,
  store: 5,
  /** The others go past the cart, at the price of the line's `mainHermesId`; without one, at the ordinary price. */
  alone: 10,
  service: 17,
  points: 4,
  trial: 6,
  /** What is paid first of a pre-sale. */
  deposit: 13,
  pickingCard: 16,
  bargain: 18,
  groupBuy: 20,
  /** Won in a lottery. */
  prize: 21,
  /** What is left to pay of a pre-sale. */
  balance: 31,
} as const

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
