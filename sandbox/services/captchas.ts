import type { CaptchaPuzzle } from '@/api/captchas'
import { codeScene } from '@/api/codes/member'
import { checkOwn, memberByNumber, openEmail, openMobile } from '../identity'
import { drawPuzzle } from '../pictures/puzzle'
import { needsLogin, refuse, services, type Call } from '../service'
import { addPuzzle, addTicket, memberOf, sendCode, solvePuzzle, verificationMethods, type Member } from '../world'
import { checkCode, register } from './login'

function send(to: string, { scene }: Call['body']) {
  if (!sendCode(to, Number(scene))) throw refuse('发送验证码到达上限，请以最后一次验证码为准', '010021')
}

function ownEmail({ email }: Member) {
  if (!email) throw refuse('账号未绑定邮箱')
  return email
}

export default services({
  // Proves the mobile number of somebody who receives a shared coupon without a login. An unknown number becomes a new
  // member. The returned id is valid for one coupon.
  'POST /membra-web/frontapi/captchas/user/get': (call) => {
    const mobile = openMobile(call.body.mobile)
    checkCode(mobile, call.body.captchas, codeScene.receiveCoupon)
    const { id } = memberOf(mobile) ?? register(call, mobile)
    return { id: addTicket(id, codeScene.receiveCoupon, verificationMethods.anyNumber, mobile) }
  },
  'GET /membra-web/frontapi/captchas/puzzle/get': async (): Promise<CaptchaPuzzle> => {
    const puzzle = addPuzzle()
    return { puzzleId: puzzle.id, ...(await drawPuzzle(puzzle)), blockTop: puzzle.top }
  },
  'POST /membra-web/frontapi/captchas/puzzle/check': ({ body }) => {
    const captchaVerification = solvePuzzle(body.puzzleId, body.offset)
    if (!captchaVerification) throw refuse('没有对准，请再试一次')
    return { captchaVerification }
  },

  'POST /membra-web/frontapi/captchas/mobile/add': ({ body }) => send(openMobile(body.mobile), body),
  'POST /membra-web/frontapi/captchas/mobile/logout/add': ({ body }) => send(openMobile(body.mobile), body),
  'POST /membra-web/frontapi/captchas/mobile/login/add': needsLogin((call) => {
    checkOwn(call)
    send(call.member.mobile, call.body)
  }),
  'POST /membra-web/frontapi/captchas/email/add': needsLogin(({ body }) => send(openEmail(body.email), body)),
  'POST /membra-web/frontapi/captchas/email/login/add': needsLogin(({ member, body }) => send(ownEmail(member), body)),
  'POST /membra-web/frontapi/captchas/email/logout/add': ({ body }) => send(ownEmail(memberByNumber(body)), body),
})
