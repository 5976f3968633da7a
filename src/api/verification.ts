import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getRecord, postRecord } from './requests'
import type { Id } from './types'

/** An order line whose goods are collected at a pickup station. */
export interface VerificationLine {
  /** Id of the line. Sent back when the goods are handed out. */
  id: Id
  /** Value that the service chooses, such as the code of the order. Sent back when the goods are handed out. */
  businessId: Id
  productPicPath?: string
  productName?: string
  standard?: string
  /** Price of one piece. */
  productPriceSale: number
  /** Number of pieces that the buyer can collect now. Pieces that are being refunded don't count. */
  canVerifyNum: number
  /** Number of pieces handed out so far. */
  verifiedNum?: number
  /** Number of pieces that haven't arrived yet. */
  unshippedNum?: number
  refundingNum?: number
  refundedNum?: number
}

/**
 * Goods for a buyer's pickup code. The lists contain lines with pieces to collect, pieces handed out and pieces that
 * haven't arrived. A line can be in several lists.
 */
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

/**
 * Returns the goods for a pickup code, including those that can't be collected yet and those that were handed out
 * before.
 */
export const getVerification = (data: { verificationCode: string }) =>
  getRecord<PickupVerification>('/hermes-web/frontapi/communitygrouponverification/code/get', data)
/**
 * Hands out `verifyNum` pieces of each line.
 * If the `verifiedNum` of a line is out of date, another phone has handed out goods in the meantime. The service must
 * then refuse the whole request.
 */
export const updateVerification = (data: HandOut) =>
  sendOnce({
    name: `handOut ${data.verificationCode}`,
    content: data,
    waits: true,
    before: async () => data.verificationCodeList,
    send: (options) =>
      postRecord<PickupVerification>('/hermes-web/frontapi/communitygrouponverification/code/update', data, options),
    async find(linesBefore) {
      const response = await getVerification({ verificationCode: data.verificationCode })
      const { canVerificationList = [], verificationedList = [] } = response.data ?? {}
      const lines = [...canVerificationList, ...verificationedList]
      const isHandedOut = ({ id, verifiedNum = 0, verifyNum }: (typeof linesBefore)[number]) =>
        lines.some((line) => sameId(line.id, id) && (line.verifiedNum ?? 0) >= verifiedNum + verifyNum)
      return linesBefore.every(isHandedOut) && response
    },
  })
