import type { BoundAccount } from '@/api/bind'
import { codeScene } from '@/api/codes/member'
import { checkTicket, openEmail, openMobile } from '../identity'
import { needsLogin, refuse, services, type Call, type MemberCall } from '../service'
import {
  bindOutsideLogin,
  dropRows,
  endOtherSessions,
  memberOf,
  members,
  outsideAccounts,
  outsideLoginOf,
  providers,
  consumeVerificationCode,
  type Member,
  type Provider,
} from '../world'
import { checkCode, logIn, ownMobile, providerNames, register } from './login'

function bindEmail({ member, body, token }: MemberCall) {
  const email = openEmail(body.email)
  if (members.some((other) => other.email === email && other !== member)) throw refuse('该邮箱已被其他账号绑定')
  if (!consumeVerificationCode(email, body.captchas, codeScene.bindEmail)) throw refuse('验证码错误或已失效')
  checkTicket(member, body.identification, ({ scene }) => scene === codeScene.bindEmail)
  member.email = email
  endOtherSessions(member, token)
}

const bindOutside = (provider: Provider) =>
  needsLogin(({ member, body }) => {
    const login = outsideLoginOf(body.unionLoginId)
    if (login?.provider !== provider) throw refuse('授权已过期，请重试')
    if (!bindOutsideLogin(login, member.id)) throw refuse('该账号已绑定其他会员，或您已绑定其他账号')
  })

const emailAccount = -1

const accountsOf = ({ id, email }: Member): BoundAccount[] => [
  ...outsideAccounts
    .filter(({ memberId }) => memberId === id)
    .map(({ provider }) => ({ oauthSourceSystem: providers[provider] })),
  ...(email ? [{ oauthSourceSystem: emailAccount }] : []),
]

/**
 * Links an outside account, such as WeChat, to the member with this proven mobile number, and logs the member in. An
 * unknown number becomes a new member.
 */
function bindAndLogIn(call: Call, mobile: string) {
  const login = outsideLoginOf(call.body.unionLoginId)
  if (!login) throw refuse('授权已过期，请重新登录')
  const { provider, nickname, headPicUrl } = login
  const known = memberOf(mobile)
  const given = { ...(nickname && { nickname }), ...(headPicUrl && { headPicUrl }) }
  const member = known ?? register(call, mobile, given)
  if (!bindOutsideLogin(login, member.id)) throw refuse(`该手机号已绑定其他${providerNames[provider]}账号`)
  return logIn(call, member, `${providerNames[provider]}登录`, !known)
}

export default services({
  'GET /membra-web/frontapi/bind/account/list': needsLogin(({ member }) => accountsOf(member)),
  'POST /membra-web/frontapi/bind/account/delete': needsLogin(({ member, body }) => {
    const type = Number(body.unionType)
    if (!accountsOf(member).some(({ oauthSourceSystem }) => oauthSourceSystem === type)) throw refuse('未绑定该账号')
    if (type === emailAccount) member.email = ''
    else dropRows(outsideAccounts, ({ memberId, provider }) => memberId === member.id && providers[provider] === type)
  }),
  'POST /membra-web/frontapi/bind/wechat/app/update': bindOutside('weixin'),
  'POST /membra-web/frontapi/bind/qq/update': bindOutside('qq'),
  'POST /membra-web/frontapi/bind/weibo/update': bindOutside('weibo'),
  'POST /membra-web/frontapi/bind/email/update': needsLogin(bindEmail),
  'POST /membra-web/frontapi/bind/mobile/captchas/update': (call) => {
    const mobile = openMobile(call.body.mobile)
    checkCode(mobile, call.body.captchas, codeScene.bindMobile)
    return bindAndLogIn(call, mobile)
  },
  'POST /membra-web/frontapi/bind/mobile/operators/update': (call) => bindAndLogIn(call, ownMobile(call)),
})
