import type { BoundAccount } from '@/api/bind'
import type { NotifySetting } from '@/api/member'
import { checkTicket, openEmail, openMobile, openRepeated } from '../identity'
import { needsLogin, refuse, services, type Call } from '../service'
import {
  appeals,
  bindOutsideLogin,
  closeAccount,
  day,
  dropRows,
  endOtherSessions,
  isActive,
  memberOf,
  members,
  now,
  ordersOf,
  outsideAccounts,
  outsideLoginOf,
  providers,
  setPassword,
  setPayPassword,
  takeCode,
  type Member,
  type Provider,
} from '../world'

type MemberCall = Call & { member: Member }

function newPassword({ password, confirmPassword }: Call['body']) {
  const text = openRepeated(password, confirmPassword)
  const kinds = [/\d/, /[a-z]/i, /[^\da-z]/i].filter((kind) => kind.test(text))
  if (!/^[!-~]{8,20}$/.test(text) || kinds.length < 2)
    throw refuse('请将密码设置为8-20位，且由数字、字母、符号两种以上组合')
  return text
}

function changePassword(member: Member, { body, token }: Call, scene: number) {
  const password = newPassword(body)
  checkTicket(member, body.identification, (ticket) => ticket.scene === scene)
  setPassword(member, password)
  endOtherSessions(member, token)
}

function changePayPassword({ member, body }: MemberCall) {
  const digits = openRepeated(body.payPassword, body.confirmPayPassword)
  if (!/^\d{6}$/.test(digits)) throw refuse('支付密码为6位数字')
  // Who wants to unbind a bank card and has no pay password yet sets one on the way.
  const isFirst = (scene: number) => scene === 13 && !member.payPassword
  checkTicket(member, body.identification, ({ scene }) => scene === 4 || isFirst(scene))
  setPayPassword(member, digits)
}

function changeMobile({ member, body, token }: MemberCall) {
  const mobile = openMobile(body.mobile)
  if (mobile === member.mobile) throw refuse('新手机号不能与当前手机号相同')
  if (memberOf(mobile)) throw refuse('该手机号已被其他账号使用')
  const changes = member.mobileChangedAt.filter((at) => now() - at < 365 * day)
  if (changes.length >= 2) throw refuse('手机号一年只能修改两次')
  if (!takeCode(mobile, body.captchas, 5, 9)) throw refuse('验证码错误或已失效')
  checkTicket(member, body.identification, ({ scene }) => scene === 5)
  Object.assign(member, { mobile, mobileChangedAt: [...changes, now()] })
  endOtherSessions(member, token)
}

function bindEmail({ member, body }: MemberCall) {
  const email = openEmail(body.email)
  if (members.some((other) => other.email === email && other !== member)) throw refuse('该邮箱已被其他账号绑定')
  if (!takeCode(email, body.captchas, 7)) throw refuse('验证码错误或已失效')
  checkTicket(member, body.identification, ({ scene }) => scene === 7)
  member.email = email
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

/** Why an account can't be closed, by the code that the app explains further. */
const hurdles: Record<number, string> = {
  1: '账户15天内有过交易记录',
  2: '存在未完成的订单或售后服务',
  3: '存在未解除的第三方绑定关系',
  4: '账户相关财产权益未结清',
}

/** What the member can settle comes before what only takes time. */
function hurdleOf(member: Member) {
  const orders = ordersOf(member.id)
  if (orders.some(isActive)) return 2
  // The app has no page on which an Apple account could be unbound.
  if (outsideAccounts.some(({ memberId, provider }) => memberId === member.id && provider !== 'apple')) return 3
  if (member.wallet > 0) return 4
  return orders.some(({ paidAt }) => paidAt && now() - paidAt < 15 * day) ? 1 : undefined
}

const notices = [
  { type: 1, name: '交易物流', desc: '订单支付、发货、签收和退款进度' },
  { type: 2, name: '优惠活动', desc: '优惠券到账与到期、降价和限时活动' },
  { type: 3, name: '互动消息', desc: '社区里的点赞、评论和关注' },
  { type: 4, name: '服务通知', desc: '账户安全、会员等级和客服回复' },
]

export default services({
  'POST /membra-web/frontapi/member/password/update': needsLogin((call) => changePassword(call.member, call, 1)),
  'POST /membra-web/frontapi/member/password/logout/update': (call) => {
    const member = memberOf(openMobile(call.body.mobile))
    if (!member) throw refuse('该手机号尚未注册')
    changePassword(member, call, 2)
  },
  'GET /crm-web/frontapi/member/password/pay/get': needsLogin(({ member }) => ({ hasSet: member.payPassword ? 1 : 0 })),
  'POST /membra-web/frontapi/member/password/pay/update': needsLogin(changePayPassword),
  'POST /membra-web/frontapi/member/modile/update': needsLogin(changeMobile),

  'GET /membra-web/frontapi/bind/account/list': needsLogin(({ member }) => accountsOf(member)),
  'POST /membra-web/frontapi/bind/account/delete': needsLogin(({ member, body }) => {
    const type = Number(body.unionType)
    if (type === emailAccount) member.email = ''
    else dropRows(outsideAccounts, ({ memberId, provider }) => memberId === member.id && providers[provider] === type)
  }),
  'POST /membra-web/frontapi/bind/wechat/app/update': bindOutside('weixin'),
  'POST /membra-web/frontapi/bind/qq/update': bindOutside('qq'),
  'POST /membra-web/frontapi/bind/weibo/update': bindOutside('weibo'),
  'POST /membra-web/frontapi/bind/email/update': needsLogin(bindEmail),

  'GET /crm-web/frontapi/member/config/notify/list': needsLogin(({ member }): NotifySetting[] =>
    notices.map((notice) => ({ ...notice, isOn: member.mutedNotices.includes(notice.type) ? 0 : 1 })),
  ),
  'POST /crm-web/frontapi/member/config/notify/update': needsLogin(({ member, body }) => {
    const others = member.mutedNotices.filter((type) => type !== Number(body.type))
    member.mutedNotices = Number(body.isOn) ? others : [...others, Number(body.type)]
  }),

  'POST /membra-web/frontapi/logoff/apply/add': needsLogin(({ member }) => ({ errorCode: hurdleOf(member) })),
  'POST /membra-web/frontapi/logoff/account/update': needsLogin(({ member, body }) => {
    const errorCode = hurdleOf(member)
    if (errorCode) throw refuse(hurdles[errorCode], '1', { errorCode })
    checkTicket(member, body.identification, ({ scene }) => scene === 3)
    closeAccount(member)
  }),

  'POST /membra-web/frontapi/member/appeal/add': ({ body }) => {
    const phone = openMobile(body.phone)
    const { weixin = '', qq = '', remarks = '' } = body
    const mobile = body.mobile ? openMobile(body.mobile) : ''
    const email = body.email ? openEmail(body.email) : ''
    if (!mobile && !email && !weixin && !qq) throw refuse('手机号,邮箱,微信号,QQ号必填一项')
    // Sent again, it replaces the one that still waits.
    dropRows(appeals, (appeal) => appeal.phone === phone && !appeal.isDone)
    appeals.unshift({ phone, mobile, email, weixin, qq, remarks, sentAt: now(), isDone: false })
  },
})
