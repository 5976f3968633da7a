import { encryptFields } from '@/utils/encrypt-field'
import { minRequest } from '@/utils/request/min-request'
import { sendAgain } from '@/utils/sending'

/**
 * A shopper who can't prove who they are names what the account was once bound to: at least one of the first four.
 * Numbers and the e-mail address are sent encrypted.
 */
export interface Appeal {
  mobile?: string
  email?: string
  weixin?: string
  qq?: string
  /** Where the shopper can be reached now. */
  phone: string
  remarks?: string
}

/** Sent again from the same `phone`, it replaces the one that still waits. */
export const appealAdd = (data: Appeal) =>
  sendAgain(async () =>
    minRequest.post('/membra-web/frontapi/member/appeal/add', await encryptFields(data, 'mobile', 'email', 'phone')),
  )
