/*
 * Lets members change their password, pay password, mobile number and muted notices. The three
 * credential changes follow one order: the new value is read and checked, then
 * `consumeIdentityProof` must accept a proof for the matching scene, and only then is the member
 * written to. Changing the password or mobile number also ends the member's other sessions.
 */
import type { NotifySetting } from '@/api/account'
import { codeScene } from '@/api/codes/member'
import { consumeIdentityProof, decryptMobile, decryptRepeatedPassword } from '../identity'
import { needsLogin, refuse, defineServices, type Call, type MemberCall } from '../service'
import {
  day,
  endOtherSessions,
  memberByMobile,
  now,
  setPassword,
  setPayPassword,
  consumeVerificationCode,
  type Member,
} from '../world'

function readNewPassword({ password, confirmPassword }: Call['body']) {
  const text = decryptRepeatedPassword(password, confirmPassword)
  // Counts the kinds of character present: digits, letters, anything else. `abc12345` has 2 and
  // passes, `12345678` has 1 and is refused.
  const kinds = [/\d/, /[a-z]/i, /[^\da-z]/i].filter((kind) => kind.test(text))
  // The range `!` to `~` is printable ASCII without the space, so a space or a Chinese character
  // is refused even though it counts as a symbol above.
  if (!/^[!-~]{8,20}$/.test(text) || kinds.length < 2)
    throw refuse('请将密码设置为8-20位，且由数字、字母、符号两种以上组合')
  return text
}

/**
 * Takes the member separately from the call because a forgotten password is changed without a
 * login.
 */
function changePassword(member: Member, { body, token }: Call, scene: number) {
  const password = readNewPassword(body)
  // Runs after the password check, so a refused password throws before the proof is touched.
  consumeIdentityProof(member, body.identification, (ticket) => ticket.scene === scene)
  setPassword(member, password)
  endOtherSessions(member, token)
}

function changePayPassword({ member, body }: MemberCall) {
  const digits = decryptRepeatedPassword(body.payPassword, body.confirmPayPassword)
  if (!/^\d{6}$/.test(digits)) throw refuse('支付密码为6位数字')
  // Members need a pay password to unbind a bank card. If they have none yet, their proof of identity for unbinding the
  // card is accepted for setting it, too.
  const isUnbindingWithoutPayPassword = (scene: number) => scene === codeScene.removeBankCard && !member.payPassword
  consumeIdentityProof(
    member,
    body.identification,
    ({ scene }) => scene === codeScene.payPassword || isUnbindingWithoutPayPassword(scene),
  )
  setPayPassword(member, digits)
}

function changeMobile({ member, body, token }: MemberCall) {
  const mobile = decryptMobile(body.mobile)
  // Must precede the next check, whose lookup would find the member's own account and give a
  // misleading message.
  if (mobile === member.mobile) throw refuse('新手机号不能与当前手机号相同')
  if (memberByMobile(mobile)) throw refuse('该手机号已被其他账号使用')
  // With changes 400 and 100 days ago, one is left and another is allowed. The shortened list is
  // what gets saved below, so older times drop out.
  const changes = member.mobileChangedAt.filter((time) => now() - time < 365 * day)
  if (changes.length >= 2) throw refuse('手机号一年只能修改两次')
  if (!consumeVerificationCode(mobile, body.captchas, codeScene.changeMobile, codeScene.bindMobile))
    throw refuse('验证码错误或已失效')
  consumeIdentityProof(member, body.identification, ({ scene }) => scene === codeScene.changeMobile)
  Object.assign(member, { mobile, mobileChangedAt: [...changes, now()] })
  endOtherSessions(member, token)
}

const notificationTypes = [
  { type: 1, name: '交易物流', desc: '订单支付、发货、签收和退款进度' },
  { type: 2, name: '优惠活动', desc: '优惠券到账与到期、降价和限时活动' },
  { type: 3, name: '互动消息', desc: '社区里的点赞、评论和关注' },
  { type: 4, name: '服务通知', desc: '账户安全、会员等级和客服回复' },
]

export default defineServices({
  'POST /membra-web/frontapi/member/password/update': needsLogin((call) =>
    changePassword(call.member, call, codeScene.changePassword),
  ),
  'POST /membra-web/frontapi/member/password/logout/update': (call) => {
    const member = memberByMobile(decryptMobile(call.body.mobile))
    if (!member) throw refuse('该手机号尚未注册')
    changePassword(member, call, codeScene.forgottenPassword)
  },
  'GET /crm-web/frontapi/member/password/pay/get': needsLogin(({ member }) => ({ hasSet: member.payPassword ? 1 : 0 })),
  'POST /membra-web/frontapi/member/password/pay/update': needsLogin(changePayPassword),
  'POST /membra-web/frontapi/member/modile/update': needsLogin(changeMobile),

  'GET /crm-web/frontapi/member/config/notify/list': needsLogin(({ member }): NotifySetting[] =>
    notificationTypes.map((notice) => ({ ...notice, isOn: member.mutedNotices.includes(notice.type) ? 0 : 1 })),
  ),
  'POST /crm-web/frontapi/member/config/notify/update': needsLogin(({ member, body }) => {
    // Only muted types are stored. Removing the type first prevents duplicates: muting 2 in `[2,
    // 3]` gives `[3, 2]`.
    const others = member.mutedNotices.filter((type) => type !== Number(body.type))
    member.mutedNotices = Number(body.isOn) ? others : [...others, Number(body.type)]
  }),
})
