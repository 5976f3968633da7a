import { encryptFields } from '@/utils/encrypt-field'
import { minRequest, type ServerReply } from '@/utils/request/min-request'
import { sendProven } from '@/utils/sending'
import type { CaptchasLogin, OperatorToken } from './login'
import { postLogin, type LoginApiInfo, type LoginResult } from './login-info'

/** As a code, this is an answer here, not a failure: the page offers to log in. */
export const alreadyRegistered = '010124'

const root = '/membra-web/frontapi/register'

const isRegistered = (reply: ServerReply<LoginResult>) => {
  if (reply.code === alreadyRegistered) return reply
  throw reply
}

interface Account {
  /** Is sent encrypted. */
  mobile: string
  parentMakerNum?: string
}

/** Refused when the number can't be registered with this maker. The page then asks how to go on. */
export const getRegisterCheckAccount = async (data: Account) =>
  minRequest.post(`${root}/check/account/get`, await encryptFields(data, 'mobile'))

const register = (path: string, data: Account, proof: string) =>
  sendProven<ServerReply<LoginResult>>({
    name: 'register',
    proof: [data.mobile, proof],
    send: async () => postLogin(`${root}/${path}`, await encryptFields(data, 'mobile')).catch(isRegistered),
    find: () => getRegisterCheckAccount({ mobile: data.mobile }).then(() => undefined, isRegistered),
    spent: '没有收到注册结果，请重新获取验证码',
  })

/** The code may have been sent for `codeScene.login`, as each further one is. */
export const captchas = (data: CaptchasLogin) => register('captchas/add', data, data.captchas)

interface OperatorsRegistration extends OperatorToken, LoginApiInfo {
  /** Is sent encrypted. */
  mobile: string
  /** Of the maker who brought them: what is `parentMakerNum` elsewhere. */
  makerNum?: string
  /** The query that the login page was opened with goes along, and may be ignored. */
  [field: string]: unknown
}

export const operators = (data: OperatorsRegistration) => register('operators/add', data, data.accessCode)
