/** What is to be paid, as the cashier's address carries it. */
export interface CashierParams {
  /** An equity card's is made of its number, the buyer and a suffix, joined by "_". */
  orderCode: string
  /** Shown until the gateway has answered. */
  orderAmount?: number | string
  /** An equity card's number. */
  no?: string
  discountAmount?: number | string
  /** After a payment page in the browser: which payment to ask for. */
  isH5Pay?: number | string
  opayOrderCode?: string
}

export const isEquityCard = (orderCode = ''): boolean => orderCode.includes('_')
