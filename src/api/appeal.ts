import { minRequest } from '@/utils/request/min-request'
import type { Encrypted } from './types'

/** A shopper who can't prove who they are names what the account was once bound to: at least one of the first four. */
export interface Appeal {
  mobile?: Encrypted
  email?: Encrypted
  weixin?: string
  qq?: string
  /** Where the shopper can be reached now. */
  phone: Encrypted
  remarks?: string
}

export const appealAdd = (data: Appeal) => minRequest.post('/membra-web/frontapi/member/appeal/add', data)
