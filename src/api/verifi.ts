import { encryptFields } from '@/utils/encrypt-field'
import { sendAgain, sendProven } from '@/utils/sending'
import { getList, orFail, postRecord, postValue } from './ask'
import type { CodeOf, Encrypted, Id } from './types'

/** Numbers and passwords are sent encrypted. */
export interface CodeCheck {
  captchas: string
  /** The member's, also where the code came by e-mail; nothing for who is logged in. */
  mobile: string
  /** One of `codeScene`, the same as when the code was sent. */
  scene: Id
}

interface PasswordCheck {
  password: string
  scene: Id
  mobile?: string
}

export const verificationWays = { sms: 1, password: 2, email: 3, payPassword: 4 } as const

export interface VerificationWay {
  type: CodeOf<typeof verificationWays>
  typeStr?: string
  /** The masked number or address. */
  value?: string
}

/**
 * The proof of a passed check, which the change that follows sends as `identification`: again, if that was refused. It is good
 * for that member, number and `scene` alone.
 */
type Identification = string

const root = '/membra-web/frontapi/verifi'

const byCode = (path: string) => (data: CodeCheck) =>
  sendProven({
    name: path,
    proof: data,
    send: async () => postValue<Identification>(`${root}/${path}`, await encryptFields(data, 'mobile')),
    spent: '没有收到验证结果，请重新获取验证码',
  })
const byPassword = (path: string) => (data: PasswordCheck) =>
  sendAgain(async () => postValue<Identification>(`${root}/${path}`, await encryptFields(data, 'password', 'mobile')))

/** Whoever asks, logged in or not. */
export const universal = byCode('mobile/notlogin/universal/get')
export const mobileLogin = byCode('mobile/login/get')
export const mobileLogout = byCode('mobile/logout/get')
export const emailLogin = byCode('email/login/get')
export const emailLogout = byCode('email/logout/get')
/** By the pay password. */
export const payLogin = byPassword('password/pay/login/get')
export const payLogout = byPassword('password/pay/logout/get')
/** Whether the pay password is right, or `missing`: the member has none yet. */
export const payPasswordAnswers = { wrong: 0, right: 1, missing: 2 } as const
/** A right one answers the `sign` that goes with the order that is paid: once, and for this sum. */
export const payPasswordValidate = (data: { password: string; sessionId?: string }) =>
  sendAgain(async () =>
    postRecord<{ validated: CodeOf<typeof payPasswordAnswers>; sign?: string }>(
      `${root}/paypassword/validate/get`,
      await encryptFields(data, 'password'),
    ),
  ).then(orFail)
export const password = byPassword('password/get')
/** The ways in which the member can prove who they are. */
export const way = (data: { scene: Id }) => getList<VerificationWay>(`${root}/way/list`, data)
/** The same for the member of a number, who isn't logged in. None: the number is nobody's. */
export const wayLogout = (data: { mobile: Encrypted }) => getList<VerificationWay>(`${root}/way/logout/list`, data)
