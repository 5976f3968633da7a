import { encryptFields } from '@/utils/encrypt-field'
import type { RequestOptions } from '@/utils/request/min-request'
import { sendAgain, sendProven } from '@/utils/sending'
import { getList, orFail, postRecord, postValue } from './ask'
import type { Encrypted, Id } from './types'

/** Numbers and passwords are sent encrypted. */
export interface CodeCheck {
  captchas: string
  mobile: string
  /** What the check is for; the same number as when the code was sent. */
  scene: Id
}

interface PasswordCheck {
  password: string
  scene: Id
  mobile?: string
}

export interface VerificationWay {
  /** 1 SMS, 2 login password, 3 e-mail, 4 pay password. */
  type: number
  typeStr?: string
  /** The masked number or address. */
  value?: string
}

/** The proof of a passed check, which the change that follows sends as `identification`. */
type Identification = string

const root = '/membra-web/frontapi/verifi'

const byCode = (path: string) => (data: CodeCheck) =>
  sendProven({
    name: path,
    proof: data,
    send: async () => postValue<Identification>(`${root}/${path}`, await encryptFields(data, 'mobile')),
    spent: '没有收到验证结果，请重新获取验证码',
  })
const byPassword = (path: string) => (data: PasswordCheck, options?: RequestOptions) =>
  sendAgain(async () =>
    postValue<Identification>(`${root}/${path}`, await encryptFields(data, 'password', 'mobile'), options),
  )

/** Whoever asks, logged in or not. */
export const universal = byCode('mobile/notlogin/universal/get')
export const mobileLogin = byCode('mobile/login/get')
export const mobileLogout = byCode('mobile/logout/get')
export const emailLogin = byCode('email/login/get')
export const emailLogout = byCode('email/logout/get')
/** By the pay password. */
export const payLogin = byPassword('password/pay/login/get')
export const payLogout = byPassword('password/pay/logout/get')
/** `validated`: 1 right, 0 wrong, 2 no pay password yet. `sign` goes with the order that is paid: once, and for this sum. */
export const payPasswordValidate = (data: { password: string; sessionId?: string }) =>
  sendAgain(async () =>
    postRecord<{ validated: number; sign?: string }>(
      `${root}/paypassword/validate/get`,
      await encryptFields(data, 'password'),
    ),
  ).then(orFail)
export const password = byPassword('password/get')
/** The ways in which the member can prove who they are. */
export const way = (data: { scene: Id }) => getList<VerificationWay>(`${root}/way/list`, data)
/** The same for the member of a number, who isn't logged in. */
export const wayLogout = (data: { mobile: Encrypted }) => getList<VerificationWay>(`${root}/way/logout/list`, data)
