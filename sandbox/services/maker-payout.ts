import { html } from 'hono/html'
import { makerStatuses, papersStatuses } from '@/api/codes/earning'
import { maskAccount } from '../identity'
import { providerPage } from './provider-page'
import { needsLogin, refuse, services } from '../service'
import {
  addApplication,
  addTicket,
  now,
  papersOf,
  consumeVerificationTicket,
  verificationMethods,
  type Member,
} from '../world'
import { withdrawnCents } from './withdrawal'

const signing = '/payment-web/agreement'
const signingScene = 900

function approvedPapers({ id, makerStatus }: Member) {
  const papers = papersOf(id)
  if (makerStatus !== makerStatuses.active || papers?.status !== papersStatuses.approved)
    throw refuse('通过创客认证后才能提现')
  return papers
}

export default services({
  // Returns the address at which makers sign the agreement for payouts. The signer comes from the session, never from
  // the request.
  'POST /membra-web/allinpay/signAcctProtocol': needsLogin(({ member, origin }) => {
    approvedPapers(member)
    return `${origin}${signing}?key=${addTicket(member.id, signingScene, verificationMethods.sms)}`
  }),
  // Plays the payment provider's page for signing.
  [`GET ${signing}`]: ({ query }) =>
    providerPage(
      '账户提现协议',
      html`账户提现协议 · 模拟签约
        <p>您的收入将由支付机构付到认证时填写的银行卡。</p>
        <form method="post">
          <input type="hidden" name="key" value="${query.key}" />
          <button>同意并签约</button>
        </form>`,
    ),
  [`POST ${signing}`]: ({ body }) => {
    const ticket = consumeVerificationTicket(body.key, ({ scene }) => scene === signingScene)
    const papers = papersOf(ticket?.memberId ?? 0)
    if (papers) papers.signedAt ??= now()
    return providerPage('账户提现协议', html`${papers ? '签约成功，请返回继续提现' : '签约已失效，请返回重试'}`)
  },

  'POST /agent-web/api/makerApi/cashOut': needsLogin(({ member, body }) => {
    const { signedAt, bankNo, bankName } = approvedPapers(member)
    if (!signedAt) throw refuse('请先签约提现协议')
    const amount = withdrawnCents(body.cashOutAmount)
    const receiver = { type: 3, accountNo: maskAccount(bankNo), bankName }
    if (!addApplication({ memberId: member.id, account: 'maker', kind: 'withdrawal', amount, receiver }))
      throw refuse('可提现金额不足')
  }),
})
