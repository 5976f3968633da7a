/** What a verification code, or another proof of who it is, is for. */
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
  /** Given by a friend. */
  receiveCoupon: 14,
  /** Shared by a friend. */
  receiveDiscountCode: 15,
} as const

/** The retailer's agreements and rules, whose text `entryTerms` answers. Nobody can agree to one that has none. */
export const termsTypes = {
  userAgreement: 1,
  membership: 2,
  /** How a mobile number is proved. */
  mobileNumber: 3,
  privacy: 4,
  closingAccount: 8,
  /** Stands in every live room. */
  liveNotice: 11,
  signIn: 12,
  invoices: 13,
  /** That the particulars for a VAT invoice are right. */
  vatTitle: 14,
  points: 15,
  reviews: 23,
  coupons: 25,
  /** The same, as the checkout shows them. */
  couponsAtCheckout: 26,
  givenCoupons: 27,
  couponHelp: 28,
  bankCards: 29,
  returns: 30,
  /** Stands over the cart. */
  cartNotice: 31,
  growth: 32,
  captains: 33,
  commission: 34,
  giftCards: 35,
  /** That a deposit isn't paid back. */
  deposit: 36,
  discountCodes: 37,
  pickup: 38,
  recharge: 39,
  merchants: 40,
  makers: 41,
} as const
