import { encryptFields } from '@/utils/encrypt-field'
import { minRequest } from '@/utils/request/min-request'
import { sendProven } from '@/utils/sending'
import { getRecord, orFail, postRecord } from './ask'
import type { Id } from './types'

/**
 * Numbers and addresses are sent encrypted. A code belongs to the one that it went to, and to its scene, whichever call brings
 * it back.
 */
export interface MobileCode {
  /** Only the members' own calls need none. */
  mobile?: string
  /** One of `codeScene`. */
  scene: Id
}

export interface EmailCode extends MobileCode {
  /** Masked, where the app knows no more of the member's own. */
  email: string
}

export interface CaptchaPuzzle {
  puzzleId: string
  /** Picture addresses: the scene of 340 x 175 px with its gap, and the piece that fits, both to be shown at their own size. */
  background: string
  block: string
  /** Where the piece lies in the scene, in its px. */
  blockTop: number
}

// Nothing lists what was sent. Asked for again, another code comes, and the last one counts.
const bySms = (path: string) => async (data: MobileCode) =>
  minRequest.post(`/membra-web/frontapi/captchas/mobile/${path}`, await encryptFields(data, 'mobile'))
const byEmail = (path: string) => async (data: EmailCode) =>
  minRequest.post(`/membra-web/frontapi/captchas/email/${path}`, await encryptFields(data, 'email', 'mobile'))

/** To any number. */
export const mobile = bySms('add')
/** To the member's own. */
export const mobileLogin = bySms('login/add')
/** To another one that a member has typed. */
export const mobileLogout = bySms('logout/add')
/** To an address that a member wants to bind. */
export const email = byEmail('add')
/** To the member's own. */
export const emailLogin = byEmail('login/add')
/** To that of the member with this `mobile`, who isn't logged in. */
export const emailLogout = byEmail('logout/add')
export const puzzleGet = () => getRecord<CaptchaPuzzle>('/membra-web/frontapi/captchas/puzzle/get').then(orFail)
/** `offset` is where the piece was let go, from the scene's left edge to its own. The puzzle says what went wrong. */
export const puzzleCheck = (data: { puzzleId: string; offset: number }) =>
  postRecord<{ captchaVerification: string }>('/membra-web/frontapi/captchas/puzzle/check', data).then(orFail)
/**
 * Proves a number by a code for `codeScene.receiveCoupon`, and makes its member when there is none. `id` isn't the member's:
 * it lets them receive one given coupon, as the `bizValue` of `shareReceive`.
 */
export const captchasUserGet = (data: { captchas: string; mobile: string }) =>
  sendProven({
    name: 'number',
    proof: data,
    send: async () =>
      postRecord<{ id: Id }>('/membra-web/frontapi/captchas/user/get', await encryptFields(data, 'mobile')).then(
        orFail,
      ),
    spent: '没有收到验证结果，请重新获取验证码',
  })
