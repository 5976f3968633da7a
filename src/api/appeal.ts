import { encryptFields } from '@/utils/encrypt-field'
import { minRequest } from '@/utils/request/min-request'
import { sendWithRetry } from '@/utils/sending'

/**
 * Appeal of a shopper who can't change the password or the mobile number of an account. At least one of `mobile`,
 * `email`, `weixin` and `qq` is filled in, and was once bound to the account. `mobile`, `email` and `phone` are sent
 * encrypted.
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

/**
 * Sends the appeal. A new appeal with the same contact number (`phone`) replaces an earlier one that hasn't been
 * decided yet.
 */
export const appealAdd = (data: Appeal) =>
  sendWithRetry(async () =>
    minRequest.post('/membra-web/frontapi/member/appeal/add', await encryptFields(data, 'mobile', 'email', 'phone')),
  )
