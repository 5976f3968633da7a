/*
 * Logs members in by password, verification code, SIM card or an outside account. Each way first
 * establishes who is calling and then ends in `logIn`, which records the login and starts the
 * session. Codes and SIM cards also register a mobile number that isn't known yet, while a
 * password login needs an existing member and an unlinked outside account gets no session.
 * Sessions, records and failed tries live in the shared world, and only the first use of SIM
 * access codes is remembered here.
 */
import { codeScene } from '@/api/codes/member'
import type { LoginLogDay, LoginType } from '@/api/login'
import type { LoginResult } from '@/api/login-info'
import { decryptField, publicKey } from '../field-key'
import {
  validMakerNum,
  assertPasswordTriesLeft,
  assertPuzzleSolved,
  isLoginPasswordRight,
  needsPuzzle,
  decryptMobile,
  passwordTriesKey,
} from '../identity'
import {
  needsLogin,
  defineAlternatives,
  paginate,
  refuse,
  defineServices,
  type Call,
  type MemberCall,
} from '../service'
import {
  addMember,
  addProviderLogin,
  saveInviter,
  countFailedAttempt,
  endSession,
  forgetFailedAttempts,
  giveWelcomeCoupons,
  loginRecordsByDay,
  loginRecords,
  seededInteger,
  memberByMobile,
  memberById,
  minute,
  now,
  findProviderAccount,
  startSession,
  consumeVerificationCode,
  type Member,
  type LoginProvider,
} from '../world'

/**
 * Goes in front of `登录` in the login log, as in `微信登录`.
 */
export const providerNames: Record<LoginProvider, string> = { weixin: '微信', weibo: '微博', qq: 'QQ', apple: 'Apple' }

/**
 * Checks nothing itself, so callers must have verified the member before. `ut` is the token of the
 * new session.
 */
export function logIn({ body, ip }: Call, member: Member, loginMethod: string, isNew = false): LoginResult {
  loginRecords.push({ memberId: member.id, way: loginMethod, device: String(body.deviceInfo ?? ''), ip, at: now() })
  return { ut: startSession(member), isNew, needBind: false, mobile: member.mobile }
}

/**
 * Doesn't check whether the mobile number is taken, so callers look for an existing member first.
 * `parentMakerNum` comes after the spread, so a value in `profile` can't replace the validated
 * one.
 */
export function registerMember({ body }: Call, mobile: string, profile: Partial<Member> = {}) {
  const member = addMember(mobile, { ...profile, parentMakerNum: validMakerNum(body.parentMakerNum, mobile) })
  giveWelcomeCoupons(member.id)
  const inviter = memberById(body.agentUserId)
  // An unknown or missing inviter is ignored and doesn't stop the registration.
  if (inviter) saveInviter(member.id, inviter.id)
  return member
}

/**
 * Accepts a code that was sent for any of the given scenes. It counts no failed try, unlike the
 * login by code, which therefore does its own check.
 */
export function consumeCodeOrRefuse(mobile: string, code: unknown, ...scenes: number[]) {
  if (!consumeVerificationCode(mobile, code, ...scenes)) throw refuse('验证码错误或已失效')
}

const firstSeenAt = new Map<string, number>()

/** Returns the mobile number of the phone's SIM card. The sandbox invents a number for each card. */
function mobileOfSimCard(accessCode: unknown) {
  const code = String(accessCode ?? '')
  if (!code) throw refuse('本机号码获取失败')
  // Only the first use sets the time. Setting it again on each use would keep a code valid for as
  // long as it is used.
  if (!firstSeenAt.has(code)) firstSeenAt.set(code, now())
  if (now() - firstSeenAt.get(code)! > 5 * minute) throw refuse('本机号码授权已过期，请重试')
  // Only the part before `@` is used as seed, so codes that differ after it belong to the same
  // card. The padding keeps the number at 11 digits: 4207 becomes 19800004207.
  return `198${seededInteger(0, 99_999_999, 'carrier', code.split('@')[0]).toString().padStart(8, '0')}`
}

/**
 * The app also sends the number that it believes to be its own. Both have to agree, and the one
 * derived from the card is returned.
 */
export function verifiedSimCardMobile({ body }: Call) {
  const mobile = mobileOfSimCard(body.accessCode)
  if (decryptMobile(body.mobile) !== mobile) throw refuse('本机号码校验失败')
  return mobile
}

/**
 * Logs in a member by an outside account, such as WeChat. `unionLoginId` names this login, so that the account can be
 * linked to a member afterwards.
 */
const makeProviderLoginHandler = (provider: LoginProvider) => (call: Call) => {
  const { openId, identityToken, nickname, headImgUrl } = call.body
  const id = String(openId ?? identityToken ?? '')
  if (!id) throw refuse('授权失败，请重试')
  // Saved before the search for a member, since an account without one needs `unionLoginId` to be
  // linked later.
  const unionLoginId = addProviderLogin({
    provider,
    openId: id,
    nickname: String(nickname ?? '').slice(0, 20),
    headPicUrl: String(headImgUrl ?? ''),
  })
  const existing = memberById(findProviderAccount(provider, id)?.memberId)
  // The empty `ut` and `needBind` tell the app that nobody is logged in yet and that the account
  // has to be linked first.
  if (!existing) return { ut: '', isNew: false, needBind: true, unionLoginId }
  return { ...logIn(call, existing, `${providerNames[provider]}登录`), unionLoginId }
}

/**
 * Pages count days, not logins, so all logins of a day stay together on one page.
 */
const loginLogPage = ({ member, query }: Pick<MemberCall, 'member' | 'query'>): { listObj: LoginLogDay[] } => ({
  listObj: paginate(loginRecordsByDay(member.id), query).rows.map(([date, records]) => ({
    loginDate: date,
    memberLoginLogs: records.map(({ way, device, ip }) => ({ loginTypeStr: way, deviceInfo: device, loginIp: ip })),
  })),
})

export const alternatives = defineAlternatives({
  // For a request beyond the last page, a real service may send the last page again.
  'GET /membra-web/frontapi/login/log/list'(response, { member, query }) {
    const { totalPage } = paginate(loginRecordsByDay(member!.id), query)
    // With three pages, a request for page 5 gets the rows of page 3 again, so an app that waits
    // for an empty page would never stop loading.
    if (Number(query.currentPage) > totalPage)
      response.data = loginLogPage({ member: member!, query: { ...query, currentPage: totalPage } })
  },
})

export default defineServices({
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

  'POST /membra-web/api/user/init.do': ({ body }) => ({ needImgCaptcha: needsPuzzle(passwordTriesKey(body.mobile)) }),
  'POST /membra-web/frontapi/login/password/update': (call) => {
    const mobile = decryptMobile(call.body.mobile)
    // The order matters: a blocked number is refused before its puzzle proof is looked at, and the
    // proof is checked before the password, so that nobody can try passwords without solving
    // puzzles.
    assertPasswordTriesLeft(mobile)
    assertPuzzleSolved(passwordTriesKey(mobile), call.body.captchaVerification)
    // An unknown number gets the same message as a wrong password, so the answer doesn't reveal
    // who is a member. The lookup below relies on this check failing for unknown numbers.
    if (!isLoginPasswordRight(mobile, decryptField(call.body.password))) throw refuse('手机号或密码错误')
    return logIn(call, memberByMobile(mobile)!, '密码登录')
  },

  'POST /membra-web/frontapi/login/captchas/update': (call) => {
    const mobile = decryptMobile(call.body.mobile)
    // Wrong codes are counted under a key of their own, and a successful login by code clears only
    // this count.
    const triesKey = `code ${mobile}`
    assertPuzzleSolved(triesKey, call.body.captchaVerification)
    // Accepts login codes for a registration, too, since the registration page requests all codes after the first as
    // login codes.
    if (!consumeVerificationCode(mobile, call.body.captchas, codeScene.login, codeScene.register)) {
      countFailedAttempt(triesKey)
      throw refuse('验证码错误或已失效')
    }
    forgetFailedAttempts(triesKey)
    // Looked up before registering, since `isNew` has to tell whether this request created the
    // member.
    const existing = memberByMobile(mobile)
    return logIn(call, existing ?? registerMember(call, mobile), '验证码登录', !existing)
  },

  'GET /membra-web/frontapi/login/operators/mobile/get': ({ query }) => ({ mobile: mobileOfSimCard(query.accessCode) }),
  'POST /membra-web/frontapi/login/operators/update': (call) => {
    // Throws unless the card confirms the number, so no member is registered for an unconfirmed
    // one.
    const mobile = verifiedSimCardMobile(call)
    const existing = memberByMobile(mobile)
    return logIn(call, existing ?? registerMember(call, mobile), '本机号码一键登录', !existing)
  },

  'POST /membra-web/frontapi/login/wechat/app/update': makeProviderLoginHandler('weixin'),
  'POST /membra-web/frontapi/login/qq/update': makeProviderLoginHandler('qq'),
  'POST /membra-web/frontapi/login/weibo/update': makeProviderLoginHandler('weibo'),
  'POST /membra-web/frontapi/login/ios/update': makeProviderLoginHandler('apple'),

  'GET /membra-web/frontapi/login/log/list': needsLogin(loginLogPage),
  'POST /membra-web/frontapi/login/logout/update': ({ token }) => endSession(token),
})
