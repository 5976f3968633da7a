import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getRecord, postRecord } from './ask'
import type { Id } from './types'

/** Pieces of an order's goods at a pickup station. */
export interface VerificationLine {
  /** Both come back when they are handed out. */
  id: Id
  businessId: Id
  productPicPath?: string
  productName?: string
  standard?: string
  /** Of one piece. */
  productPriceSale: number
  /** Lie there for the buyer now: without those that are being refunded. */
  canVerifyNum: number
  /** Have been handed out so far. */
  verifiedNum?: number
  /** Have yet to come. */
  unshippedNum?: number
  refundingNum?: number
  refundedNum?: number
}

/** What a buyer's pickup code stands for. A line is in each of the lists that has pieces of it. */
export interface PickupVerification {
  orderCode: string
  storeName?: string
  goodReceiverName?: string
  goodReceiverMobile?: string
  canVerificationList?: VerificationLine[]
  verificationedList?: VerificationLine[]
  unshippedVerificationList?: VerificationLine[]
}

export interface HandOut {
  verificationCode: string
  verificationCodeList: (Pick<VerificationLine, 'id' | 'businessId' | 'canVerifyNum' | 'verifiedNum'> & {
    verifyNum: number
  })[]
}

/** What a pickup code entitles to. */
export const getVerification = (data: { verificationCode: string }) =>
  getRecord<PickupVerification>('/hermes-web/frontapi/communitygrouponverification/code/get', data)
/**
 * Hands out `verifyNum` pieces of each line. Where its other numbers aren't true any more, another phone was quicker:
 * then nothing may be handed out.
 */
export const updateVerification = (data: HandOut) =>
  sendOnce({
    name: `handOut ${data.verificationCode}`,
    content: data,
    waits: true,
    before: async () => data.verificationCodeList,
    send: () => postRecord<PickupVerification>('/hermes-web/frontapi/communitygrouponverification/code/update', data),
    async find(wanted) {
      const reply = await getVerification({ verificationCode: data.verificationCode })
      const { canVerificationList = [], verificationedList = [] } = reply.data ?? {}
      const lines = [...canVerificationList, ...verificationedList]
      const hasArrived = ({ id, verifiedNum = 0, verifyNum }: (typeof wanted)[number]) =>
        lines.some((line) => sameId(line.id, id) && (line.verifiedNum ?? 0) >= verifiedNum + verifyNum)
      return wanted.every(hasArrived) && reply
    },
  })
