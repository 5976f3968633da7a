import { encryptFields } from '@/utils/encrypt-field'
import { minRequest } from '@/utils/request/min-request'
import { sendAgain } from '@/utils/sending'

/**
 * Appeal of a shopper who can't log in or prove their identity. At least one of the first four fields names something
 * that was once bound to the account. Both numbers and the e-mail address are sent encrypted.
 */
export interface Appeal {
  mobile?: string
  email?: string
  weixin?: string
  qq?: string
  /** Number at which the shopper can be reached now. */
  phone: string
  remarks?: string
}

/** Sends the appeal. A new appeal from the same `phone` replaces an earlier one that hasn't been decided yet. */
export const appealAdd = (data: Appeal) =>
  sendAgain(async () =>
    minRequest.post('/membra-web/frontapi/member/appeal/add', await encryptFields(data, 'mobile', 'email', 'phone')),
  )
