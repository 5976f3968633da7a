import type { CodeTexts } from '../config'

/** How far an after-sale case has come. */
export const returnStatus = {
  applied: 4000,
  /** The money is on its way, or an exchange waits for the old goods. Goods that come back for money are at once `sending`. */
  accepted: 4010,
  refused: 4020,
  /** The goods come back. With a `sendBackStatus` of 0 the member has yet to send them. */
  sending: 4030,
  exchanged: 4040,
  /** They came back, and weren't accepted. */
  turnedBack: 4041,
  refunded: 4099,
  /** By the member, or since the goods weren't sent back in time. */
  revoked: 9000,
} as const

/**
 * What is asked for goods of an order. Higher numbers are the staff's own, such as a price difference: there the goods stay,
 * and the shopper has no form for them.
 */
export const returnTypes = {
  /** Money alone, for goods that haven't been sent, and for those that have: these stay with the buyer. */
  refundUnsent: 1,
  refundSent: 2,
  /** The goods come back, for money or for new ones. */
  giveBack: 3,
  exchange: 4,
} as const

/** Who brings the goods back. */
export const goodsReturnTypes = { sentByMember: 0, pickedUp: 1 } as const
export const shipStatuses = { unsent: 1, sent: 2 } as const
export const soReturnStatuses = { all: 1, open: 2 } as const

/**
 * The `index` of two steps of a road, which has any number of them: `ended` is the last. Once `handled` is lit and the next
 * isn't, the return stands at the last step but one.
 */
export const roadSteps = { handled: 3, ended: 5 } as const

/** Why goods go back, where no `RETURN_REASON_` of `CodeLists` is answered. What is sent is the number. */
export const returnReasons: Record<number, CodeTexts> = {
  [returnTypes.refundUnsent]: { 1: '不想要了', 2: '商品缺货', 3: '与商家协商一致', 4: '其他' },
  [returnTypes.refundSent]: { 1: '商品破损', 2: '未收到货或少件', 3: '与描述不符', 4: '其他' },
  [returnTypes.giveBack]: { 1: '尺码不合适', 2: '质量问题或发错货', 3: '七天无理由', 4: '其他' },
  [returnTypes.exchange]: { 1: '尺码换货', 2: '颜色换货', 3: '质量问题或发错货', 4: '其他' },
}
