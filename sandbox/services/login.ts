import { codeScene } from '@/api/codes/member'
import type { LoginLogDay, LoginType } from '@/api/login'
import type { LoginResult } from '@/api/login-info'
import { openField, publicKey } from '../field-key'
import {
  checkMakerNum,
  checkPasswordOpen,
  checkPuzzle,
  isLoginRight,
  needsPuzzle,
  openMobile,
  passwordTries,
} from '../identity'
import { needsLogin, defineAlternatives, pageOf, refuse, services, type Call, type MemberCall } from '../service'
import {
  addMember,
  addOutsideLogin,
  bindCustomer,
  countTry,
  endSession,
  forgetTries,
  giveWelcomeCoupons,
  loginDaysOf,
  loginRecords,
  luckyNumber,
  memberOf,
  memberById,
  minute,
  now,
  outsideAccountOf,
  startSession,
  consumeVerificationCode,
  type Member,
  type Provider,
} from '../world'

export const providerNames: Record<Provider, string> = { weixin: '微信', weibo: '微博', qq: 'QQ', apple: 'Apple' }

export function logIn({ body, ip }: Call, member: Member, loginMethod: string, isNew = false): LoginResult {
  loginRecords.push({ memberId: member.id, way: loginMethod, device: String(body.deviceInfo ?? ''), ip, at: now() })
  return { ut: startSession(member), isNew, needBind: false, mobile: member.mobile }
}

export function register({ body }: Call, mobile: string, given: Partial<Member> = {}) {
  const member = addMember(mobile, { ...given, parentMakerNum: checkMakerNum(body.parentMakerNum, mobile) })
  giveWelcomeCoupons(member.id)
  const inviter = memberById(body.agentUserId)
  if (inviter) bindCustomer(member.id, inviter.id)
  return member
}

export function checkCode(mobile: string, code: unknown, ...scenes: number[]) {
  if (!consumeVerificationCode(mobile, code, ...scenes)) throw refuse('验证码错误或已失效')
}

const firstSeen = new Map<string, number>()

/**
 * Returns the mobile number of the phone's SIM card. A real carrier finds the number by a code that is valid for a few
 * minutes. The sandbox invents a number for each card.
 */
function carrierMobile(accessCode: unknown) {
  const code = String(accessCode ?? '')
  if (!code) throw refuse('本机号码获取失败')
  if (!firstSeen.has(code)) firstSeen.set(code, now())
  if (now() - firstSeen.get(code)! > 5 * minute) throw refuse('本机号码授权已过期，请重试')
  return `198${luckyNumber(0, 99_999_999, 'carrier', code.split('@')[0]).toString().padStart(8, '0')}`
}

export function ownMobile({ body }: Call) {
  const mobile = carrierMobile(body.accessCode)
  if (openMobile(body.mobile) !== mobile) throw refuse('本机号码校验失败')
  return mobile
}

/**
 * Logs in a member by an outside account, such as WeChat. The sandbox trusts the account id that the app sends.
 * `unionLoginId` names this login, so that the account can be linked to a member afterwards.
 */
const outsideLogin = (provider: Provider) => (call: Call) => {
  const { openId, identityToken, nickname, headImgUrl } = call.body
  const id = String(openId ?? identityToken ?? '')
  if (!id) throw refuse('授权失败，请重试')
  const unionLoginId = addOutsideLogin({
    provider,
    openId: id,
    nickname: String(nickname ?? '').slice(0, 20),
    headPicUrl: String(headImgUrl ?? ''),
  })
  const known = memberById(outsideAccountOf(provider, id)?.memberId)
  if (!known) return { ut: '', isNew: false, needBind: true, unionLoginId }
  return { ...logIn(call, known, `${providerNames[provider]}登录`), unionLoginId }
}

const logPage = ({ member, query }: Pick<MemberCall, 'member' | 'query'>): { listObj: LoginLogDay[] } => ({
  listObj: pageOf(loginDaysOf(member.id), query).rows.map(([date, records]) => ({
    loginDate: date,
    memberLoginLogs: records.map(({ way, device, ip }) => ({ loginTypeStr: way, deviceInfo: device, loginIp: ip })),
  })),
})

export const alternatives = defineAlternatives({
  // A request beyond the last page may return the last page again.
  'GET /membra-web/frontapi/login/log/list'(response, { member, query }) {
    const { totalPage } = pageOf(loginDaysOf(member!.id), query)
    if (Number(query.currentPage) > totalPage)
      response.data = logPage({ member: member!, query: { ...query, currentPage: totalPage } })
  },
})

export default services({
  'GET /membra-web/public/fieldkey/get': () => publicKey,

  'GET /membra-web/frontapi/login/type/list': (): LoginType[] => [
    { name: '账号密码登录', type: 1 },
    { name: '验证码登录', type: 2 },
    { name: '微信app联合登录', type: 6 },
    { name: '微博联合登录', type: 7 },
    { name: 'QQ联合登录', type: 8 },
    { name: 'IOS联合登录', type: 9 },
    { name: '本机号码一键登录', type: 10 },
  ],

  'POST /membra-web/api/user/init.do': ({ body }) => ({ needImgCaptcha: needsPuzzle(passwordTries(body.mobile)) }),
  'POST /membra-web/frontapi/login/password/update': (call) => {
    const mobile = openMobile(call.body.mobile)
    checkPasswordOpen(mobile)
    checkPuzzle(passwordTries(mobile), call.body.captchaVerification)
    if (!isLoginRight(mobile, openField(call.body.password))) throw refuse('手机号或密码错误')
    return logIn(call, memberOf(mobile)!, '密码登录')
  },

  'POST /membra-web/frontapi/login/captchas/update': (call) => {
    const mobile = openMobile(call.body.mobile)
    const tries = `code ${mobile}`
    checkPuzzle(tries, call.body.captchaVerification)
    // Accepts both kinds of codes. A registration begins with a code of its own, but further codes on the same page are
    // sent as login codes.
    if (!consumeVerificationCode(mobile, call.body.captchas, codeScene.login, codeScene.register)) {
      countTry(tries)
      throw refuse('验证码错误或已失效')
    }
    forgetTries(tries)
    const known = memberOf(mobile)
    return logIn(call, known ?? register(call, mobile), '验证码登录', !known)
  },

  'GET /membra-web/frontapi/login/operators/mobile/get': ({ query }) => ({ mobile: carrierMobile(query.accessCode) }),
  'POST /membra-web/frontapi/login/operators/update': (call) => {
    const mobile = ownMobile(call)
    const known = memberOf(mobile)
    return logIn(call, known ?? register(call, mobile), '本机号码一键登录', !known)
  },

  'POST /membra-web/frontapi/login/wechat/app/update': outsideLogin('weixin'),
  'POST /membra-web/frontapi/login/qq/update': outsideLogin('qq'),
  'POST /membra-web/frontapi/login/weibo/update': outsideLogin('weibo'),
  'POST /membra-web/frontapi/login/ios/update': outsideLogin('apple'),

  'GET /membra-web/frontapi/login/log/list': needsLogin(logPage),
  'POST /membra-web/frontapi/login/logout/update': ({ token }) => endSession(token),
})
