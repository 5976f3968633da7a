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
