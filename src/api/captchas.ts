import { encryptFields } from '@/utils/encrypt-field'
import { minRequest } from '@/utils/request/min-request'
import { sendProven } from '@/utils/sending'
import { getRecord, requireData, postRecord } from './requests'
import type { Id } from './types'

/**
 * Request for a code by SMS or e-mail. The code is valid only for the number or address that has received it, and only
 * for its `scene`. Numbers and addresses are sent encrypted.
 */
export interface MobileCode {
  /** Mobile number. It can be left out in calls that need a login, since the server knows the member's number. */
  mobile?: string
  /** Purpose of the code: one of `codeScene`. */
  scene: Id
}

export interface EmailCode extends MobileCode {
  /** E-mail address. The member's own address may be masked, since the app may not know it in full. */
  email: string
}

/** Puzzle against automated logins: the shopper drags a piece into the gap of a picture. */
export interface CaptchaPuzzle {
  puzzleId: string
  /**
   * Url of the picture with the gap. The picture can have any size with the proportions 340 × 175. The app shows it up
   * to 340 px wide.
   */
  background: string
  /** Url of the picture of the missing piece, at the same scale as `background`. */
  block: string
  /** Distance of the piece from the top of the background, in px of a background that is 340 px wide. */
  blockTop: number
}

// Requests for a code do no harm if they arrive twice: the server sends another code, and only the latest code is
// valid.
const createSmsCodeRequest = (path: string) => async (data: MobileCode) =>
  minRequest.post(`/membra-web/frontapi/captchas/mobile/${path}`, await encryptFields(data, 'mobile'))
const createEmailCodeRequest = (path: string) => async (data: EmailCode) =>
  minRequest.post(`/membra-web/frontapi/captchas/email/${path}`, await encryptFields(data, 'email', 'mobile'))

/** Sends a code to any mobile number. The request needs no login, but members send it, too. */
export const mobile = createSmsCodeRequest('add')
/** Sends a code to the member's own mobile number. */
export const mobileLogin = createSmsCodeRequest('login/add')
/** Sends a code to another mobile number than the member's own. */
export const mobileLogout = createSmsCodeRequest('logout/add')
/** Sends a code to an e-mail address that the member wants to bind. */
export const email = createEmailCodeRequest('add')
/** Sends a code to the member's own e-mail address. */
export const emailLogin = createEmailCodeRequest('login/add')
/** Sends a code to the e-mail address of the member with this `mobile`, who isn't logged in. */
export const emailLogout = createEmailCodeRequest('logout/add')
export const puzzleGet = () => getRecord<CaptchaPuzzle>('/membra-web/frontapi/captchas/puzzle/get').then(requireData)
/**
 * Checks whether the piece was dropped into the gap. `offset` is the distance between the left edges of the background
 * and the piece, in px of a background that is 340 px wide. A refusal is shown in the puzzle itself.
 */
export const puzzleCheck = (data: { puzzleId: string; offset: number }) =>
  postRecord<{ captchaVerification: string }>('/membra-web/frontapi/captchas/puzzle/check', data).then(requireData)
/**
 * Checks the SMS code (`codeScene.receiveCoupon`) of somebody who receives a coupon from a friend. If no member has the
 * number, the service creates a member. The returned `id` proves this check: `shareReceive` sends it as `bizValue`, and
 * it is valid once.
 */
export const captchasUserGet = (data: { captchas: string; mobile: string }) =>
  sendProven({
    name: 'number',
    proof: data,
    send: async (options) =>
      postRecord<{ id: Id }>(
        '/membra-web/frontapi/captchas/user/get',
        await encryptFields(data, 'mobile'),
        options,
      ).then(requireData),
    unknownOutcomeMessage: '没有收到验证结果，请重新获取验证码',
  })
