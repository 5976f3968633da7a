import { minRequest } from '@/utils/request/min-request'
import type { Id } from './types'

export interface VerificationLine {
  id: Id
  businessId: Id
  productPicPath: string
  productName: string
  standard?: string
  productPriceSale: number
  canVerifyNum: number
  verifiedNum: number
  unshippedNum?: number
  refundingNum?: number
  refundedNum?: number
}

/** What a buyer's pickup code stands for. */
export interface PickupVerification {
  orderCode: string
  storeName: string
  goodReceiverName: string
  goodReceiverMobile: string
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
  minRequest.get<PickupVerification>('/hermes-web/frontapi/communitygrouponverification/code/get', data)
/** Hands it out. */
export const updateVerification = (data: HandOut) =>
  minRequest.post<PickupVerification>('/hermes-web/frontapi/communitygrouponverification/code/update', data)
