/*
 * Sends verification codes by SMS or email and runs the sliding puzzle. The calls that send a code
 * differ mainly in where they get the address: from the request, from the logged-in member, or
 * from the account that belongs to a requested mobile number. They all end in sendCodeTo, which
 * applies the limit. The call for shared coupons goes the other way: it spends a code and returns
 * a ticket.
 */
import type { CaptchaPuzzle } from '@/api/captchas'
import { codeScene } from '@/api/codes/member'
import { assertOwnMobile, memberByRequestedMobile, decryptEmail, decryptMobile } from '../identity'
import { drawPuzzle } from '../pictures/puzzle'
import { needsLogin, refuse, defineServices, type Call } from '../service'
import {
  addPuzzle,
  addVerificationTicket,
  memberByMobile,
  sendVerificationCode,
  checkPuzzleSolution,
  verificationMethods,
  type Member,
} from '../world'
import { consumeCodeOrRefuse, registerMember } from './login'

/**
 * Turns a false result of sendVerificationCode into a refusal. It returns nothing, so the code
 * itself never gets into the response.
 */
function sendCodeTo(to: string, { scene }: Call['body']) {
  if (!sendVerificationCode(to, Number(scene))) throw refuse('发送验证码到达上限，请以最后一次验证码为准', '010021')
}

/**
 * Throws for a member without an email address, so that no code is requested for an undefined one.
 */
function boundEmailOf({ email }: Member) {
  if (!email) throw refuse('账号未绑定邮箱')
  return email
}

export default defineServices({
  // Proves the mobile number of somebody who receives a shared coupon without a login. An unknown number becomes a new
  // member. The returned id is valid for one coupon.
  'POST /membra-web/frontapi/captchas/user/get': (call) => {
    const mobile = decryptMobile(call.body.mobile)
    // Must come before the member is looked up: a wrong code throws here, and nobody is registered
    // for a number that wasn't proved.
    consumeCodeOrRefuse(mobile, call.body.captchas, codeScene.receiveCoupon)
    const { id } = memberByMobile(mobile) ?? registerMember(call, mobile)
    return { id: addVerificationTicket(id, codeScene.receiveCoupon, verificationMethods.anyNumber, mobile) }
  },
  'GET /membra-web/frontapi/captchas/puzzle/get': async (): Promise<CaptchaPuzzle> => {
    const puzzle = addPuzzle()
    // The id has to come back with the shopper's offset, because the check finds the puzzle by it.
    return { puzzleId: puzzle.id, ...(await drawPuzzle(puzzle)), blockTop: puzzle.top }
  },
  'POST /membra-web/frontapi/captchas/puzzle/check': ({ body }) => {
    // A solved puzzle yields a value that the app can hand on as proof; a falsy result means that
    // the offset missed.
    const captchaVerification = checkPuzzleSolution(body.puzzleId, body.offset)
    if (!captchaVerification) throw refuse('没有对准，请再试一次')
    return { captchaVerification }
  },

  'POST /membra-web/frontapi/captchas/mobile/add': ({ body }) => sendCodeTo(decryptMobile(body.mobile), body),
  'POST /membra-web/frontapi/captchas/mobile/logout/add': ({ body }) => sendCodeTo(decryptMobile(body.mobile), body),
  'POST /membra-web/frontapi/captchas/mobile/login/add': needsLogin((call) => {
    // The number in the request must be the member's own. The code then goes to the number stored
    // for the member.
    assertOwnMobile(call)
    sendCodeTo(call.member.mobile, call.body)
  }),
  'POST /membra-web/frontapi/captchas/email/add': needsLogin(({ body }) => sendCodeTo(decryptEmail(body.email), body)),
  'POST /membra-web/frontapi/captchas/email/login/add': needsLogin(({ member, body }) =>
    sendCodeTo(boundEmailOf(member), body),
  ),
  'POST /membra-web/frontapi/captchas/email/logout/add': ({ body }) =>
    sendCodeTo(boundEmailOf(memberByRequestedMobile(body)), body),
})
