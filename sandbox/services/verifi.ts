import { codeScene } from '@/api/codes/member'
import type { VerificationWay } from '@/api/verifi'
import { openField } from '../field-key'
import {
  checkOwn,
  isLoginRight,
  isPayPasswordRight,
  maskEmail,
  maskMobile,
  memberByNumber,
  openMobile,
} from '../identity'
import { needsLogin, refuse, services, type Call } from '../service'
import {
  addTicket,
  checkoutOf,
  latestCheckout,
  memberOf,
  signSubject,
  consumeVerificationCode,
  verificationMethods,
  type Member,
  type VerificationMethod,
} from '../world'

type Body = Call['body']

/**
 * Actions for which the login password is no proof of identity. Members who have forgotten it can't enter it, and the
 * login password alone must not open the wallet.
 */
const scenesWithoutPassword: number[] = [codeScene.forgottenPassword, codeScene.payPassword, codeScene.removeBankCard]

function verificationMethodsOf(member: Member, scene: number): VerificationWay[] {
  const isPasswordEnough = !!member.password && !scenesWithoutPassword.includes(scene)
  return [
    { type: verificationMethods.sms, typeStr: '手机短信认证', value: maskMobile(member.mobile) },
    ...(isPasswordEnough ? [{ type: verificationMethods.password, typeStr: '当前密码认证', value: '' }] : []),
    ...(member.email
      ? [{ type: verificationMethods.email, typeStr: '邮箱验证码认证', value: maskEmail(member.email) }]
      : []),
    ...(member.payPassword ? [{ type: verificationMethods.payPassword, typeStr: '支付密码认证', value: '' }] : []),
  ]
}

/**
 * Returns a one-time proof of identity if the member passes the check. Refuses kinds of checks that this action doesn't
 * allow.
 */
function prove(member: Member, { scene }: Body, method: VerificationMethod, refusal: string, isProven: () => boolean) {
  if (!verificationMethodsOf(member, Number(scene)).some(({ type }) => type === method))
    throw refuse('请使用其他方式认证')
  if (!isProven()) throw refuse(refusal)
  return addTicket(member.id, Number(scene), method)
}

const wrongCode = '验证码错误或已失效'

const proveBySms = (member: Member, body: Body) =>
  prove(member, body, verificationMethods.sms, wrongCode, () =>
    consumeVerificationCode(member.mobile, body.captchas, Number(body.scene)),
  )

const proveByEmail = (member: Member, body: Body) =>
  prove(member, body, verificationMethods.email, wrongCode, () =>
    consumeVerificationCode(member.email, body.captchas, Number(body.scene)),
  )

const proveByPayPassword = (member: Member, body: Body) =>
  prove(member, body, verificationMethods.payPassword, '支付密码错误', () =>
    isPayPasswordRight(member, openField(body.password)),
  )

export default services({
  'GET /membra-web/frontapi/verifi/way/list': needsLogin(({ member, query }) =>
    verificationMethodsOf(member, Number(query.scene)),
  ),
  // The list is empty if the mobile number has no account.
  'GET /membra-web/frontapi/verifi/way/logout/list': ({ query }) => {
    const member = memberOf(openMobile(query.mobile))
    return member ? verificationMethodsOf(member, codeScene.forgottenPassword) : []
  },
  'GET /crm-web/frontapi/member/info/email/logout/get': ({ query }) => ({
    email: maskEmail(memberByNumber(query).email),
  }),

  'POST /membra-web/frontapi/verifi/mobile/login/get': needsLogin((call) => {
    checkOwn(call)
    return proveBySms(call.member, call.body)
  }),
  'POST /membra-web/frontapi/verifi/mobile/logout/get': ({ body }) => proveBySms(memberByNumber(body), body),
  // Proves that the member owns a mobile number, which needn't be that of the account. The proof is valid only for
  // adding a bank card.
  'POST /membra-web/frontapi/verifi/mobile/notlogin/universal/get': needsLogin(({ member, body }) => {
    if (Number(body.scene) !== codeScene.addBankCard) throw refuse('请使用其他方式认证')
    const mobile = openMobile(body.mobile)
    if (!consumeVerificationCode(mobile, body.captchas, Number(body.scene))) throw refuse(wrongCode)
    return addTicket(member.id, codeScene.addBankCard, verificationMethods.anyNumber, mobile)
  }),
  'POST /membra-web/frontapi/verifi/email/login/get': needsLogin(({ member, body }) => proveByEmail(member, body)),
  'POST /membra-web/frontapi/verifi/email/logout/get': ({ body }) => proveByEmail(memberByNumber(body), body),
  'POST /membra-web/frontapi/verifi/password/get': needsLogin(({ member, body }) =>
    prove(member, body, verificationMethods.password, '登录密码错误', () =>
      isLoginRight(member.mobile, openField(body.password)),
    ),
  ),
  'POST /membra-web/frontapi/verifi/password/pay/login/get': needsLogin(({ member, body }) =>
    proveByPayPassword(member, body),
  ),
  'POST /membra-web/frontapi/verifi/password/pay/logout/get': ({ body }) =>
    proveByPayPassword(memberByNumber(body), body),

  // Checks the pay password in the checkout. `validated` is 1 if it is right, 0 if it is wrong and 2 if the member has
  // none. The returned `sign` is valid for one order of this checkout. If the amount that is paid from the member's own
  // balances changes, the password has to be entered again.
  'POST /membra-web/frontapi/verifi/paypassword/validate/get': needsLogin(({ member, body }) => {
    if (!member.payPassword) return { validated: 2 }
    if (!isPayPasswordRight(member, openField(body.password))) return { validated: 0 }
    const checkout = checkoutOf(body.sessionId, member.id) ?? latestCheckout(member.id)
    return {
      validated: 1,
      sign: addTicket(member.id, 0, verificationMethods.payPassword, '', checkout && signSubject(checkout)),
    }
  }),
})
