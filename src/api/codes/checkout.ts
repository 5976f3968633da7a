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
   * The checkout's session is over, possibly since it has become an order. If the response has an `orderCode`, or if
   * the app knows the order itself, the app continues with this order. Otherwise, the shopper returns to the page where
   * the goods were chosen.
   */
  purchaseOver: '130029',
} as const
/**
 * Codes with which the service refuses only the submission of an order. `passwordUnproven` means that the buyer has to
 * enter the pay password again.
 */
export const submitRefusals = { passwordUnproven: '280095' } as const
/**
 * Kinds of goods that a promotion adds to an order. If such goods have run out, the refusal names their kind. Any
 * number other than `gift` means an add-on.
 */
export const promotionGoodsTypes = { gift: 1 } as const
