import { minRequest, type ServerReply } from '@/utils/request/min-request'
import type { CaptchasLogin, OperatorToken } from './login'
import type { LoginResult } from './login-info'
import type { Encrypted } from './types'

/** As a code, this is an answer here, not a failure: the page offers to log in. */
export const alreadyRegistered = '010124'

const register = (path: string, data: object) =>
  minRequest
    .post<LoginResult>(path, data, { ownCodes: [alreadyRegistered] })
    .catch((reply: ServerReply<LoginResult>) => {
      if (reply.code === alreadyRegistered) return reply
      throw reply
    })

export const captchas = (data: CaptchasLogin) => register('/membra-web/frontapi/register/captchas/add', data)

export interface OperatorsRegistration extends OperatorToken {
  mobile: Encrypted
  /** The query that the login page was opened with goes along. */
  [field: string]: unknown
}

export const operators = (data: OperatorsRegistration) => register('/membra-web/frontapi/register/operators/add', data)
