/** Purposes of verification codes and other proofs of identity. */
export const codeScene = {
  changePassword: 1,
  forgottenPassword: 2,
  closeAccount: 3,
  payPassword: 4,
  changeMobile: 5,
  login: 6,
  bindEmail: 7,
  register: 8,
  bindMobile: 9,
  addBankCard: 12,
  removeBankCard: 13,
  /** Needed to receive a coupon from a friend. */
  receiveCoupon: 14,
  /** Needed to receive a discount code from a friend. */
  receiveDiscountCode: 15,
} as const

/**
 * The retailer's agreements and rules. `entryTerms` returns their texts. If an agreement has no text, shoppers can
 * continue without having read it.
 */
export const termsTypes = {
  userAgreement: 1,
  membership: 2,
  /** Terms for the verification of a mobile number. */
  mobileNumber: 3,
  privacy: 4,
  closingAccount: 8,
  /** Notice that is shown in live rooms and replays. */
  liveNotice: 11,
  signIn: 12,
  invoices: 13,
  /** Declaration that the data for a VAT invoice are correct. */
  vatTitle: 14,
  points: 15,
  reviews: 23,
  coupons: 25,
  /** Rules for coupons, as the checkout shows them. */
  couponsAtCheckout: 26,
  givenCoupons: 27,
  couponHelp: 28,
  bankCards: 29,
  returns: 30,
  cartNotice: 31,
  growth: 32,
  captains: 33,
  commission: 34,
  giftCards: 35,
  /** Declaration that the deposit for a pre-sale isn't refunded. */
  deposit: 36,
  discountCodes: 37,
  pickup: 38,
  recharge: 39,
  merchants: 40,
  makers: 41,
} as const
