import { codeScene } from '@/api/codes/member'
import type { VerificationWay } from '@/api/verifi'
import { decryptField } from '../field-key'
import {
  assertOwnMobile,
  isLoginPasswordRight,
  isPayPasswordRight,
  maskEmail,
  maskMobile,
  memberByRequestedMobile,
  decryptMobile,
} from '../identity'
import { needsLogin, refuse, defineServices, type Call } from '../service'
import {
  addVerificationTicket,
  findCheckout,
  latestOpenCheckoutOf,
  memberByMobile,
  ticketSubjectOfCheckout,
  consumeVerificationCode,
  verificationMethods,
  type Member,
  type VerificationMethod,
} from '../world'

type Body = Call['body']

/**
 * Actions for which the login password is no proof of identity: members may have forgotten it, and a stolen login
 * password alone must not open the wallet.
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
function proveIdentity(
  member: Member,
  { scene }: Body,
  method: VerificationMethod,
  refusal: string,
  isProven: () => boolean,
) {
  if (!verificationMethodsOf(member, Number(scene)).some(({ type }) => type === method))
    throw refuse('请使用其他方式认证')
  if (!isProven()) throw refuse(refusal)
  return addVerificationTicket(member.id, Number(scene), method)
}

const wrongCode = '验证码错误或已失效'

const proveBySms = (member: Member, body: Body) =>
  proveIdentity(member, body, verificationMethods.sms, wrongCode, () =>
    consumeVerificationCode(member.mobile, body.captchas, Number(body.scene)),
  )

const proveByEmail = (member: Member, body: Body) =>
  proveIdentity(member, body, verificationMethods.email, wrongCode, () =>
    consumeVerificationCode(member.email, body.captchas, Number(body.scene)),
  )

const proveByPayPassword = (member: Member, body: Body) =>
  proveIdentity(member, body, verificationMethods.payPassword, '支付密码错误', () =>
    isPayPasswordRight(member, decryptField(body.password)),
  )

export default defineServices({
  'GET /membra-web/frontapi/verifi/way/list': needsLogin(({ member, query }) =>
    verificationMethodsOf(member, Number(query.scene)),
  ),
  // Returns the ways to prove one's identity after a forgotten password. The list is empty if the mobile number has no
  // account.
  'GET /membra-web/frontapi/verifi/way/logout/list': ({ query }) => {
    const member = memberByMobile(decryptMobile(query.mobile))
    return member ? verificationMethodsOf(member, codeScene.forgottenPassword) : []
  },
  'GET /crm-web/frontapi/member/info/email/logout/get': ({ query }) => ({
    email: maskEmail(memberByRequestedMobile(query).email),
  }),

  'POST /membra-web/frontapi/verifi/mobile/login/get': needsLogin((call) => {
    assertOwnMobile(call)
    return proveBySms(call.member, call.body)
  }),
  'POST /membra-web/frontapi/verifi/mobile/logout/get': ({ body }) => proveBySms(memberByRequestedMobile(body), body),
  // Proves that the member owns a mobile number, which can be another than the account's. The proof is valid only for
  // adding a bank card.
  'POST /membra-web/frontapi/verifi/mobile/notlogin/universal/get': needsLogin(({ member, body }) => {
    if (Number(body.scene) !== codeScene.addBankCard) throw refuse('请使用其他方式认证')
    const mobile = decryptMobile(body.mobile)
    if (!consumeVerificationCode(mobile, body.captchas, Number(body.scene))) throw refuse(wrongCode)
    return addVerificationTicket(member.id, codeScene.addBankCard, verificationMethods.anyNumber, mobile)
  }),
  'POST /membra-web/frontapi/verifi/email/login/get': needsLogin(({ member, body }) => proveByEmail(member, body)),
  'POST /membra-web/frontapi/verifi/email/logout/get': ({ body }) => proveByEmail(memberByRequestedMobile(body), body),
  'POST /membra-web/frontapi/verifi/password/get': needsLogin(({ member, body }) =>
    proveIdentity(member, body, verificationMethods.password, '登录密码错误', () =>
      isLoginPasswordRight(member.mobile, decryptField(body.password)),
    ),
  ),
  'POST /membra-web/frontapi/verifi/password/pay/login/get': needsLogin(({ member, body }) =>
    proveByPayPassword(member, body),
  ),
  'POST /membra-web/frontapi/verifi/password/pay/logout/get': ({ body }) =>
    proveByPayPassword(memberByRequestedMobile(body), body),

  // Checks the pay password in the checkout. `validated` is 1 if it is right, 0 if it is wrong and 2 if the member has
  // none. `sign` is valid for one order and one amount.
  'POST /membra-web/frontapi/verifi/paypassword/validate/get': needsLogin(({ member, body }) => {
    if (!member.payPassword) return { validated: 2 }
    if (!isPayPasswordRight(member, decryptField(body.password))) return { validated: 0 }
    const checkout = findCheckout(body.sessionId, member.id) ?? latestOpenCheckoutOf(member.id)
    return {
      validated: 1,
      sign: addVerificationTicket(
        member.id,
        0,
        verificationMethods.payPassword,
        '',
        checkout && ticketSubjectOfCheckout(checkout),
      ),
    }
  }),
})
