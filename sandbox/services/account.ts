import type { LoginResult } from '@/api/login-info'
import { openField, publicKey } from '../field-key'
import { needsLogin, refuse, services } from '../service'
import { addMember, endSession, isCode, isPassword, memberOf, sendCode, startSession, type Member } from '../world'

const openMobile = (text: unknown) => {
  const mobile = openField(text)
  if (!/^1[3-9]\d{9}$/.test(mobile)) throw refuse('请输入正确的手机号')
  return mobile
}

const sendTo = ({ body }: { body: Record<string, unknown> }) => sendCode(openMobile(body.mobile))

const logIn = (member: Member, isNew = false): LoginResult => ({
  ut: startSession(member),
  isNew,
  needBind: false,
  mobile: member.mobile,
})

export default services({
  'GET /membra-web/public/fieldkey/get': () => publicKey,

  'POST /membra-web/api/user/init.do': () => ({ needImgCaptcha: false }),
  'POST /membra-web/frontapi/login/password/update': ({ body }) => {
    const member = memberOf(openMobile(body.mobile))
    const password = openField(body.password)
    if (!member || !isPassword(member, password)) throw refuse('手机号或密码错误')
    return logIn(member)
  },

  'POST /membra-web/frontapi/captchas/mobile/add': sendTo,
  'POST /membra-web/frontapi/captchas/mobile/login/add': needsLogin(sendTo),
  'POST /membra-web/frontapi/captchas/mobile/logout/add': sendTo,
  'POST /membra-web/frontapi/login/captchas/update': ({ body }) => {
    const mobile = openMobile(body.mobile)
    if (!isCode(mobile, body.captchas)) throw refuse('验证码错误或已失效')
    const known = memberOf(mobile)
    return logIn(known ?? addMember(mobile), !known)
  },

  'POST /membra-web/frontapi/login/logout/update': ({ token }) => endSession(token),
})
