import type { CodeTexts } from '../config'

/** States of a return, refund or exchange. */
export const returnStatus = {
  applied: 4000,
  /**
   * The store has accepted the request: the refund is on its way, or an exchange waits for the old goods. Returns for
   * money skip this state, and so do exchanges if a courier picks up the old goods.
   */
  accepted: 4010,
  refused: 4020,
  /** The goods are to be sent back. With a `sendBackStatus` of 0, the member hasn't sent them yet. */
  sending: 4030,
  exchanged: 4040,
  /** The store has received the goods, but has refused to take them back. */
  turnedBack: 4041,
  refunded: 4099,
  /** Withdrawn by the member, or closed since the goods weren't sent back in time. */
  revoked: 9000,
} as const

/**
 * Kinds of requests for goods of an order. Higher numbers come only from the retailer's staff, such as a refund of a
 * price difference, and the buyer keeps the goods.
 */
export const returnTypes = {
  /** Refund for goods that haven't been sent. */
  refundUnsent: 1,
  /** Refund for goods that have been sent. The buyer keeps them. */
  refundSent: 2,
  /** Return of the goods for a refund. */
  giveBack: 3,
  /** Return of the goods in exchange for new ones. */
  exchange: 4,
} as const

/** Ways to send the goods back: by the member, or by a courier who picks them up. */
export const returnShippingTypes = { sentByMember: 0, pickedUp: 1 } as const
export const shipStatuses = { unsent: 1, sent: 2 } as const
export const returnListFilters = { all: 1, open: 2 } as const

/**
 * Numbers (`index`) of two steps in the `roads` of a return. The last step always has the number 5, however many steps
 * there are. While `handled` is reached and the next step isn't, the app shows the last step but one as the current
 * step.
 */
export const returnProgressSteps = { handled: 3, ended: 5 } as const

/** Reasons for a return, used if the service has no list `RETURN_REASON_…` in `CodeLists`. The app sends the number. */
export const defaultReturnReasons: Record<number, CodeTexts> = {
  [returnTypes.refundUnsent]: { 1: '不想要了', 2: '商品缺货', 3: '与商家协商一致', 4: '其他' },
  [returnTypes.refundSent]: { 1: '商品破损', 2: '未收到货或少件', 3: '与描述不符', 4: '其他' },
  [returnTypes.giveBack]: { 1: '尺码不合适', 2: '质量问题或发错货', 3: '七天无理由', 4: '其他' },
  [returnTypes.exchange]: { 1: '尺码换货', 2: '颜色换货', 3: '质量问题或发错货', 4: '其他' },
}
