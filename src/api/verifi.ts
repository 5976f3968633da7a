import { minRequest } from '@/utils/request/min-request'
import type { Encrypted, Id } from './types'

export interface CodeCheck {
  captchas: string
  mobile: Encrypted
  /** What the check is for; the same number as when the code was sent. */
  scene: Id
}

export interface PasswordCheck {
  password: Encrypted
  scene: Id
  mobile?: Encrypted
}

export interface VerificationWay {
  /** 1 SMS, 2 login password, 3 e-mail, 4 pay password. */
  type: number
  typeStr: string
  /** The masked number or address. */
  value: string
}

/** The proof of a passed check, which the change that follows sends as `identification`. */
type Identification = string

/** Whoever asks, logged in or not. */
export const universal = (data: CodeCheck) =>
  minRequest.post<Identification>('/membra-web/frontapi/verifi/mobile/notlogin/universal/get', data)
export const mobileLogin = (data: CodeCheck) =>
  minRequest.post<Identification>('/membra-web/frontapi/verifi/mobile/login/get', data)
export const mobileLogout = (data: CodeCheck) =>
  minRequest.post<Identification>('/membra-web/frontapi/verifi/mobile/logout/get', data)
export const emailLogin = (data: CodeCheck) =>
  minRequest.post<Identification>('/membra-web/frontapi/verifi/email/login/get', data)
export const emailLogout = (data: CodeCheck) =>
  minRequest.post<Identification>('/membra-web/frontapi/verifi/email/logout/get', data)
/** By the pay password. */
export const payLogin = (data: PasswordCheck) =>
  minRequest.post<Identification>('/membra-web/frontapi/verifi/password/pay/login/get', data)
export const payLogout = (data: PasswordCheck) =>
  minRequest.post<Identification>('/membra-web/frontapi/verifi/password/pay/logout/get', data)
/** `validated`: 1 right, 0 wrong, 2 no pay password yet. `sign` goes with the order that is paid: once, and for this sum. */
export const payPasswordValidate = (data: { password: Encrypted; sessionId?: string }) =>
  minRequest.post<{ validated: number; sign?: string }>('/membra-web/frontapi/verifi/paypassword/validate/get', data)
export const password = (data: PasswordCheck) =>
  minRequest.post<Identification>('/membra-web/frontapi/verifi/password/get', data)
/** The ways in which the member can prove who they are. */
export const way = (data: { scene: Id }) =>
  minRequest.get<VerificationWay[]>('/membra-web/frontapi/verifi/way/list', data)
/** The same for the member of a number, who isn't logged in. */
export const wayLogout = (data: { mobile: Encrypted }) =>
  minRequest.get<VerificationWay[]>('/membra-web/frontapi/verifi/way/logout/list', data)
