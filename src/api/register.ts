import { minRequest, type ServerReply } from '@/utils/request/min-request'
import type { CaptchasLogin, OperatorToken } from './login'
import type { LoginResult } from './login-info'
import type { Encrypted } from './types'

const ALREADY_REGISTERED = '010124'

/** A number that is registered already is an answer here, not a failure: the page offers to log in. */
export const captchas = (data: CaptchasLogin) =>
  minRequest
    .post<LoginResult>('/membra-web/frontapi/register/captchas/add', data, { ownCodes: [ALREADY_REGISTERED] })
    .catch((reply: ServerReply<LoginResult>) => {
      if (reply.code === ALREADY_REGISTERED) return reply
      throw reply
    })

export interface OperatorsRegistration extends OperatorToken {
  localMobile?: string
  mobile: Encrypted
  /** The query that the login page was opened with goes along. */
  [field: string]: unknown
}

export const operators = (data: OperatorsRegistration) =>
  minRequest.post<LoginResult>('/membra-web/frontapi/register/operators/add', data)
