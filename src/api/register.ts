import { encryptFields } from '@/utils/encrypt-field'
import { minRequest, type ServerReply } from '@/utils/request/min-request'
import { sendProven } from '@/utils/sending'
import type { CaptchasLogin, OperatorToken } from './login'
import { postLogin, type LoginApiInfo, type LoginResult } from './login-info'

/**
 * Error code for a mobile number that is already registered. Treated as a result, not as a failure: the page offers to
 * log in.
 */
export const alreadyRegisteredCode = '010124'

const root = '/membra-web/frontapi/register'

const responseIfRegistered = (response: ServerReply<LoginResult>) => {
  if (response.code === alreadyRegisteredCode) return response
  throw response
}

interface Account {
  /** Mobile number. Sent encrypted. */
  mobile: string
  parentMakerNum?: string
}

/**
 * Checks a mobile number before the registration. The server refuses if the number is already registered, or if the
 * `parentMakerNum` isn't valid. The page then shows the reason and offers to log in.
 */
export const getRegisterCheckAccount = async (data: Account) =>
  minRequest.post(`${root}/check/account/get`, await encryptFields(data, 'mobile'))

const sendRegistration = (path: string, data: Account, proof: string) =>
  sendProven<ServerReply<LoginResult>>({
    name: 'register',
    proof: [data.mobile, proof],
    send: async (options) =>
      postLogin(`${root}/${path}`, await encryptFields(data, 'mobile'), options).catch(responseIfRegistered),
    find: () => getRegisterCheckAccount({ mobile: data.mobile }).then(() => undefined, responseIfRegistered),
    unknownOutcomeMessage: '没有收到注册结果，请重新获取验证码',
  })

/**
 * Registers a member with an SMS code. The service must accept codes for `codeScene.register` and for
 * `codeScene.login`, since the app requests a code for a login after a printed invitation, or if the code is sent
 * again.
 */
export const captchas = (data: CaptchasLogin) => sendRegistration('captchas/add', data, data.captchas)

interface OperatorsRegistration extends OperatorToken, LoginApiInfo {
  /** Mobile number. Sent encrypted. */
  mobile: string
  /** The `makerNum` of the maker who has invited the shopper. Other requests call it `parentMakerNum`. */
  makerNum?: string
  /** Other parameters of the registration page's url. The service may ignore these fields. */
  [field: string]: unknown
}

export const operators = (data: OperatorsRegistration) => sendRegistration('operators/add', data, data.accessCode)
