import { encryptFields } from '@/utils/encrypt-field'
import { sendWithRetry, sendProven } from '@/utils/sending'
import { getList, requireData, postRecord, postValue } from './requests'
import type { CodeOf, Encrypted, Id } from './types'

/** `mobile` is sent encrypted. */
export interface CodeCheck {
  captchas: string
  /**
   * Mobile number of the member, even if the code was sent by e-mail. May be empty if the member is logged in. In
   * `universal`, this is the number to which the code was sent.
   */
  mobile: string
  /** Purpose of the code: one of `codeScene`, the same as when the code was sent. */
  scene: Id
}

/** `password` and `mobile` are sent encrypted. */
interface PasswordCheck {
  password: string
  scene: Id
  mobile?: string
}

export const verificationWays = { sms: 1, password: 2, email: 3, payPassword: 4 } as const

export interface VerificationWay {
  type: CodeOf<typeof verificationWays>
  typeStr?: string
  /** Masked mobile number or e-mail address. */
  value?: string
}

/**
 * Proof of a passed identity check, which the following change sends as `identification`. The proof must be valid for
 * one successful change only, and only for this member and this `scene`. A proof from `universal` must also be valid
 * only for the mobile number that received the code. A refused change must not use up the proof, since the next try may
 * send it again.
 */
type Identification = string

const root = '/membra-web/frontapi/verifi'

const createCodeCheck = (path: string) => (data: CodeCheck) =>
  sendProven({
    name: path,
    proof: data,
    send: async (options) => postValue<Identification>(`${root}/${path}`, await encryptFields(data, 'mobile'), options),
    unknownOutcomeMessage: '没有收到验证结果，请重新获取验证码',
  })
const createPasswordCheck = (path: string) => (data: PasswordCheck) =>
  sendWithRetry(async () =>
    postValue<Identification>(`${root}/${path}`, await encryptFields(data, 'password', 'mobile')),
  )

/**
 * Checks an SMS code that was sent to any mobile number, which needn't be the member's own. Used to add a bank card.
 */
export const universal = createCodeCheck('mobile/notlogin/universal/get')
export const mobileLogin = createCodeCheck('mobile/login/get')
export const mobileLogout = createCodeCheck('mobile/logout/get')
export const emailLogin = createCodeCheck('email/login/get')
export const emailLogout = createCodeCheck('email/logout/get')
/** Checks the pay password of a member who is logged in. */
export const payLogin = createPasswordCheck('password/pay/login/get')
/** Checks the pay password of a member who isn't logged in. */
export const payLogout = createPasswordCheck('password/pay/logout/get')
/** Results of a check of the pay password. `missing` means that the member hasn't set one yet. */
export const payPasswordResults = { wrong: 0, right: 1, missing: 2 } as const
/**
 * Checks the pay password. For the right password, returns a `sign` that is sent with the order to be paid. The `sign`
 * must be valid only once, and only for the amount that this checkout takes from the member's points, commission, gift
 * cards and wallet.
 */
export const payPasswordValidate = (data: { password: string; sessionId?: string }) =>
  sendWithRetry(async () =>
    postRecord<{ validated: CodeOf<typeof payPasswordResults>; sign?: string }>(
      `${root}/paypassword/validate/get`,
      await encryptFields(data, 'password'),
    ),
  ).then(requireData)
export const password = createPasswordCheck('password/get')
/** Returns the ways in which the member can prove their identity for this `scene`. */
export const way = (data: { scene: Id }) => getList<VerificationWay>(`${root}/way/list`, data)
/**
 * Returns the ways in which the member with this mobile number can prove their identity. Meant for members who aren't
 * logged in. An empty list means that no member has this number.
 */
export const wayLogout = (data: { mobile: Encrypted }) => getList<VerificationWay>(`${root}/way/logout/list`, data)
