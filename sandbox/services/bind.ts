/*
 * Links outside accounts and an e-mail address to members, lists these links and removes them. A
 * logged-in member binds directly, whereas a guest first proves a mobile number by SMS code or SIM
 * card, after which bindAndLogIn finds or creates the member, stores the link and logs in. The
 * outside account is known only through unionLoginId, so that login must have been recorded
 * before.
 */
import type { BoundAccount } from '@/api/bind'
import { codeScene } from '@/api/codes/member'
import { consumeIdentityProof, decryptEmail, decryptMobile } from '../identity'
import { needsLogin, refuse, defineServices, type Call, type MemberCall } from '../service'
import {
  bindProviderAccount,
  dropRows,
  endOtherSessions,
  memberByMobile,
  members,
  providerAccounts,
  providerLoginById,
  loginProviderCodes,
  consumeVerificationCode,
  type Member,
  type LoginProvider,
} from '../world'
import { consumeCodeOrRefuse, logIn, verifiedSimCardMobile, providerNames, registerMember } from './login'

function bindEmail({ member, body, token }: MemberCall) {
  const email = decryptEmail(body.email)
  // Members may enter their own current address again. A taken address is refused before the code
  // and the proof are consumed.
  if (members.some((other) => other.email === email && other !== member)) throw refuse('该邮箱已被其他账号绑定')
  if (!consumeVerificationCode(email, body.captchas, codeScene.bindEmail)) throw refuse('验证码错误或已失效')
  consumeIdentityProof(member, body.identification, ({ scene }) => scene === codeScene.bindEmail)
  member.email = email
  // Handing over the current token spares the session that made the change.
  endOtherSessions(member, token)
}

const makeBindingHandler = (provider: LoginProvider) =>
  needsLogin(({ member, body }) => {
    const login = providerLoginById(body.unionLoginId)
    // An unknown login gives undefined, which equals no provider, so one check covers both a stale
    // id and a login from a different provider.
    if (login?.provider !== provider) throw refuse('授权已过期，请重试')
    if (!bindProviderAccount(login, member.id)) throw refuse('该账号已绑定其他会员，或您已绑定其他账号')
  })

/**
 * Must differ from every value in loginProviderCodes, or deleting an outside account of that type
 * would clear the e-mail address instead.
 */
const emailAccountType = -1

const boundAccountsOf = ({ id, email }: Member): BoundAccount[] => [
  ...providerAccounts
    .filter(({ memberId }) => memberId === id)
    .map(({ provider }) => ({ oauthSourceSystem: loginProviderCodes[provider] })),
  ...(email ? [{ oauthSourceSystem: emailAccountType }] : []),
]

/**
 * Links an outside account, such as WeChat, to the member with this proven mobile number, and logs the member in. An
 * unknown number becomes a new member.
 */
function bindAndLogIn(call: Call, mobile: string) {
  const login = providerLoginById(call.body.unionLoginId)
  if (!login) throw refuse('授权已过期，请重新登录')
  const { provider, nickname, headPicUrl } = login
  const existing = memberByMobile(mobile)
  // An empty nickname or picture is left out entirely. The profile is used only for a new member;
  // an existing one keeps their own.
  const profile = { ...(nickname && { nickname }), ...(headPicUrl && { headPicUrl }) }
  const member = existing ?? registerMember(call, mobile, profile)
  if (!bindProviderAccount(login, member.id)) throw refuse(`该手机号已绑定其他${providerNames[provider]}账号`)
  return logIn(call, member, `${providerNames[provider]}登录`, !existing)
}

export default defineServices({
  'GET /membra-web/frontapi/bind/account/list': needsLogin(({ member }) => boundAccountsOf(member)),
  'POST /membra-web/frontapi/bind/account/delete': needsLogin(({ member, body }) => {
    const type = Number(body.unionType)
    // A missing type becomes NaN, matches no account and is refused here.
    if (!boundAccountsOf(member).some(({ oauthSourceSystem }) => oauthSourceSystem === type))
      throw refuse('未绑定该账号')
    if (type === emailAccountType) member.email = ''
    else
      dropRows(
        providerAccounts,
        ({ memberId, provider }) => memberId === member.id && loginProviderCodes[provider] === type,
      )
  }),
  'POST /membra-web/frontapi/bind/wechat/app/update': makeBindingHandler('weixin'),
  'POST /membra-web/frontapi/bind/qq/update': makeBindingHandler('qq'),
  'POST /membra-web/frontapi/bind/weibo/update': makeBindingHandler('weibo'),
  'POST /membra-web/frontapi/bind/email/update': needsLogin(bindEmail),
  'POST /membra-web/frontapi/bind/mobile/captchas/update': (call) => {
    const mobile = decryptMobile(call.body.mobile)
    // This must come first, because bindAndLogIn takes the number as proven and doesn't check it.
    consumeCodeOrRefuse(mobile, call.body.captchas, codeScene.bindMobile)
    return bindAndLogIn(call, mobile)
  },
  'POST /membra-web/frontapi/bind/mobile/operators/update': (call) => bindAndLogIn(call, verifiedSimCardMobile(call)),
})
