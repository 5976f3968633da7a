/**
 * Codes with which the service refuses a checkout. `docs/services.md` lists the data that come with each code, and the
 * shopper's choices.
 */
export const checkoutRefusals = {
  comboUnavailable: '130210',
  goodsUnavailable: '130211',
  goodsRefused: '130212',
  notSoldThere: '130191',
  tooFewThere: '130193',
  storesApart: '130304',
  extraRunOut: '599',
  pricesChanged: '130213',
  noAddress: '130190',
  unsavedPlace: '130196',
  sessionEnded: '280094',
  /**
   * The session is over. With an `orderCode` in the response, it has become that order. Without one, the shopper
   * returns to the page where the goods were chosen.
   */
  purchaseOver: '130029',
} as const
/**
 * Codes with which the service refuses the submission of an order only. `passwordUnproven`: the buyer has to enter the
 * pay password again.
 */
export const submitRefusals = { passwordUnproven: '280095' } as const
/**
 * Kinds of goods that a promotion adds to the order, and that have run out. Any number other than `gift` means an
 * add-on.
 */
export const promotionGoodsTypes = { gift: 1 } as const
