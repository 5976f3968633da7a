/*
 * Lets approved makers sign the withdrawal agreement and then request payouts. A logged-in request
 * returns a link with a ticket key, and the page behind it needs no login, because the ticket
 * tells who signs. The signature sets signedAt on the maker's papers, without which cashOut
 * refuses.
 */
import { html } from 'hono/html'
import { makerStatuses, papersStatuses } from '@/api/codes/earning'
import { maskAccount } from '../identity'
import { paymentProviderPage } from './provider-page'
import { needsLogin, refuse, defineServices } from '../service'
import {
  addMoneyApplication,
  addVerificationTicket,
  now,
  makerPapersOf,
  consumeVerificationTicket,
  verificationMethods,
  type Member,
} from '../world'
import { readWithdrawalCents } from './withdrawal'

const agreementPath = '/payment-web/agreement'
const signingScene = 900

/**
 * The member's status and that of the papers must both be in order. Callers get the papers for the
 * bank details and signedAt.
 */
function requireApprovedPapers({ id, makerStatus }: Member) {
  const papers = makerPapersOf(id)
  if (makerStatus !== makerStatuses.active || papers?.status !== papersStatuses.approved)
    throw refuse('通过创客认证后才能提现')
  return papers
}

export default defineServices({
  // Returns the URL of the page on which makers sign the agreement for payouts. The signer is the logged-in member,
  // whatever the request says.
  'POST /membra-web/allinpay/signAcctProtocol': needsLogin(({ member, origin }) => {
    requireApprovedPapers(member)
    return `${origin}${agreementPath}?key=${addVerificationTicket(member.id, signingScene, verificationMethods.sms)}`
  }),
  // Simulates the payment provider's page, on which makers sign.
  [`GET ${agreementPath}`]: ({ query }) =>
    paymentProviderPage(
      '账户提现协议',
      html`账户提现协议 · 模拟签约
        <p>您的收入将由支付机构付到认证时填写的银行卡。</p>
        <form method="post">
          <input type="hidden" name="key" value="${query.key}" />
          <button>同意并签约</button>
        </form>`,
    ),
  [`POST ${agreementPath}`]: ({ body }) => {
    const ticket = consumeVerificationTicket(body.key, ({ scene }) => scene === signingScene)
    // Without a valid ticket the lookup uses id 0 and the page reports an expired signature.
    // Signing again keeps the first time.
    const papers = makerPapersOf(ticket?.memberId ?? 0)
    if (papers) papers.signedAt ??= now()
    return paymentProviderPage('账户提现协议', html`${papers ? '签约成功，请返回继续提现' : '签约已失效，请返回重试'}`)
  },

  'POST /agent-web/api/makerApi/cashOut': needsLogin(({ member, body }) => {
    const { signedAt, bankNo, bankName } = requireApprovedPapers(member)
    if (!signedAt) throw refuse('请先签约提现协议')
    const amount = readWithdrawalCents(body.cashOutAmount)
    const receiver = { type: 3, accountNo: maskAccount(bankNo), bankName }
    // The balance check and the booking happen in one synchronous call, so simultaneous requests
    // can't both spend the same money.
    if (!addMoneyApplication({ memberId: member.id, account: 'maker', kind: 'withdrawal', amount, receiver }))
      throw refuse('可提现金额不足')
  }),
})
