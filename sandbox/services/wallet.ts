/*
 * Answers a member's wallet requests: the summary, the balance, the lists of transactions and
 * applications, and the filing of a recharge. A recharge passes through `readRemittance`, which
 * either refuses the input or returns cents and tidied fields, and is then recorded as an
 * application for the staff to decide on. The two lists select records by period, turn them into
 * rows, filter these by type and cut out the page last. Amounts are checked and filed in cents,
 * and turned into yuan for the app.
 */
import type { RechargeApplication, Remitter, WalletBalance, WalletRecord } from '@/api/recharge'
import type { WalletSummary } from '@/api/wallet'
import { walletApprovalResults, walletTransactionTypes, walletApplicationTypes } from '@/api/codes/account'
import { parseServerTime } from '@/utils/server-time'
import { transactionFields, isInPeriod, transactionsInPeriod } from './account-transactions'
import {
  needsLogin,
  defineAlternatives,
  pageResponse,
  paginate,
  refuse,
  defineServices,
  type MemberCall,
} from '../service'
import { isPublicUpload } from '../uploads'
import {
  accountOf,
  addMoneyApplication,
  moneyApplicationsOf,
  balanceOf,
  now,
  shopBankAccounts,
  bankCardsOf,
  timeText,
  giftCardsOf,
  latestEquityCardGrantsOf,
  isGrantValid,
  isPickingCardUsable,
  isGiftCardSpendable,
  pickingCardsOf,
  usableCouponsOf,
  toCents,
  toYuan,
  type MoneyApplication,
  type Transaction,
  type Member,
  type TransactionKind,
} from '../world'
import { couponCentreRows } from './coupon'

/**
 * Type and process number of each kind of transaction that the wallet lists. The app takes the sign of the amount from
 * the process number.
 */
const flowTypesByTransactionKind: Partial<Record<TransactionKind, [type: number, processType: number]>> = {
  earn: [walletTransactionTypes.recharge, 5001],
  takeBack: [walletTransactionTypes.deduction, 5007],
  withdraw: [walletTransactionTypes.deduction, 5007],
  refuse: [walletTransactionTypes.deduction, 5006],
  spend: [walletTransactionTypes.order, 5003],
  restore: [walletTransactionTypes.order, 5004],
}

/**
 * Returns one row or none, so that `flatMap` can drop unlisted transactions while it converts the
 * others.
 */
function walletFlowRows(transaction: Transaction): WalletRecord[] {
  const [type, processType] = flowTypesByTransactionKind[transaction.move] ?? []
  // Transactions without a type in `flowTypesByTransactionKind` aren't listed. When a withdrawal is paid out, for
  // example, its amount has already left the wallet.
  if (!type || !processType) return []
  const { changeAmount, createTime } = transactionFields(transaction)
  return [{ id: transaction.id, type, processType, changeAmount, createTime }]
}

/**
 * Adds the text for undecided applications to those for the decisions, so that any status of an
 * application can be looked up here.
 */
const decisionTexts = { open: '待审核', ...walletApprovalResults }

/**
 * An application has no process number of its own, so `processType` repeats the type, and the
 * state is told by `processTypeStr`.
 */
function moneyApplicationRow({ id, kind, amount, status, createdAt }: MoneyApplication): WalletRecord {
  const type = kind === 'recharge' ? walletApplicationTypes.recharge : walletApplicationTypes.deduction
  const processTypeStr = decisionTexts[status]
  return { id, type, processType: type, processTypeStr, changeAmount: toYuan(amount), createTime: timeText(createdAt) }
}

/**
 * A missing or empty type keeps all rows. The type is converted first because a query carries it
 * as text, which would never strictly equal a number.
 */
const filterByType = (rows: WalletRecord[], wanted: unknown) =>
  rows.filter(({ type }) => !wanted || type === Number(wanted))

/**
 * Filters before paging, so that coupons the member can't receive take up no places on a page.
 * Each title is also sent as `hermesTitle`.
 */
const receivableCoupons = (member: Member, query: Record<string, any>) =>
  paginate(
    couponCentreRows(query, member).filter(({ canReceive }) => canReceive),
    query,
  ).rows.map((coupon) => ({ ...coupon, hermesTitle: coupon.title }))

type Remittance = RechargeApplication['processDetail']

/**
 * The pattern demands minutes without seconds and covers the whole text. It runs first, so text of
 * another form never reaches `parseServerTime`.
 */
const isPastTime = (text: string) => /^\d{4}-\d\d-\d\d \d\d:\d\d$/.test(text) && parseServerTime(text) <= now()

/**
 * Reads the details of a bank transfer that the member has made to the shop. The staff compares them with the money
 * that has arrived.
 */
function readRemittance({ body, origin }: MemberCall) {
  // The default lets a request without details end in a normal refusal instead of an error on
  // reading its fields.
  const { changeAmount, processDetail = {} } = body as Partial<RechargeApplication>
  const amount = toCents(Number(changeAmount))
  // The pattern looks at the text as it was sent, because the conversion to cents could hide a
  // third decimal. So 80.5 becomes 8050 cents, while 1.005, -5 and 1e3 are refused. Zero matches
  // the pattern and is caught by `!amount`.
  if (!/^\d+(\.\d{1,2})?$/.test(String(changeAmount)) || !amount || amount > maxRechargeCents)
    throw refuse('金额输入错误')
  // Turns a missing or null field into an empty text, which the checks below then refuse.
  const trimmedField = (field: keyof Remittance) => String((processDetail as Partial<Remittance>)[field] ?? '').trim()
  // Only the number is taken from the request. The rest of the receiving account comes from the
  // shop's own record, so a request can't change the bank or the name that the staff sees.
  const card = shopBankAccounts.find(({ receivingNumber }) => receivingNumber === trimmedField('receivingNumber'))
  if (!card) throw refuse('请重新选择收款卡')
  // Cuts each field to 30 characters after trimming, so leading spaces don't use up the length.
  // The checks below see the shortened values, which are also the ones filed.
  const [remitterBank, remitterSubBank, remitterName, remitterNumber] = (
    ['remitterBank', 'remitterSubBank', 'remitterName', 'remitterNumber'] as const
  ).map((field) => trimmedField(field).slice(0, 30))
  if (!remitterBank || !remitterSubBank || !remitterName || !/^\d+$/.test(remitterNumber))
    throw refuse('请填写完整的汇款人信息')
  const [payTime, payUrl] = [trimmedField('payTime'), trimmedField('payUrl')]
  if (!isPastTime(payTime)) throw refuse('请选择正确的汇款时间')
  if (!isPublicUpload(payUrl, origin)) throw refuse('凭证还未上传成功，请重试')
  return {
    amount,
    remittance: { ...card, remitterBank, remitterSubBank, remitterName, remitterNumber, payTime, payUrl },
  }
}

/**
 * The limit is 99,999,999 yuan, written in cents: the last group of digits holds the two decimals.
 * `readRemittance` may stand above this line because it reads the limit only when a request comes
 * in.
 */
const maxRechargeCents = 99_999_999_00

export const alternatives = defineAlternatives({
  // A real service may put the account's id into the field `id` of all rows.
  'GET /membra-web/frontapi/myindividual/flow/list': ({ data }) => {
    // Changes the rows in place. They all share one id afterwards, so the app can't rely on it to
    // tell rows apart.
    for (const line of data) line.id = 1
  },
})

export default defineServices({
  'GET /membra-web/frontapi/mywallet/detail/get': needsLogin(({ member, query }): WalletSummary => ({
    integration: balanceOf(member.id, 'points'),
    discountCouponNum: usableCouponsOf(member.id).length,
    wallet: toYuan(balanceOf(member.id, 'wallet')),
    commission: toYuan(balanceOf(member.id, 'commission')),
    bankCardNum: bankCardsOf(member.id).length,
    interestsNum: latestEquityCardGrantsOf(member.id).filter(isGrantValid).length,
    giftCardNum: giftCardsOf(member.id).filter(isGiftCardSpendable).length,
    pickingCardNum: pickingCardsOf(member.id).filter(isPickingCardUsable).length,
    couponCenter: Number(query.showDetail) ? receivableCoupons(member, query) : undefined,
  })),

  'GET /membra-web/frontapi/myindividual/account/get': needsLogin(({ member }): WalletBalance => {
    const { free, onWay, earned } = accountOf(member.id, 'wallet')
    // Frozen money is reported apart from the balance, and the cumulated amount comes from
    // `earned`, so it isn't the sum of the other two.
    return { balanceAmount: toYuan(free), cumulateAmount: toYuan(earned), freezenAmount: toYuan(onWay) }
  }),
  'GET /membra-web/frontapi/myindividual/flow/list': needsLogin(({ member, query }) => {
    const rows = transactionsInPeriod(member.id, 'wallet', query.createTimeStart, query.createTimeEnd).flatMap(
      walletFlowRows,
    )
    return pageResponse(filterByType(rows, query.type), query)
  }),
  'GET /membra-web/frontapi/myindividual/apply/list': needsLogin(({ member, query }) => {
    const rows = moneyApplicationsOf(member.id, 'wallet')
      .filter(({ createdAt }) => isInPeriod(createdAt, query.createTimeStart, query.createTimeEnd))
      .map(moneyApplicationRow)
    return pageResponse(filterByType(rows, query.type), query)
  }),

  'GET /membra-web/frontapi/myindividual/receivecard/list': needsLogin(() =>
    shopBankAccounts.map((card) => ({ key: Object.values(card).join('*') })),
  ),
  'GET /membra-web/frontapi/myindividual/remitter/get': needsLogin(({ member }): Remitter | null => {
    // Takes the first application in the list that has a remittance, since applications of other
    // kinds may have none. The app can fill in the form with it.
    const last = moneyApplicationsOf(member.id, 'wallet').find(({ remittance }) => remittance)?.remittance
    if (!last) return null
    const { remitterBank, remitterSubBank, remitterName, remitterNumber } = last
    // Picks the four remitter fields by name, because the stored remittance also holds the
    // receiving account, the time and the voucher.
    return { remitterBank, remitterSubBank, remitterName, remitterNumber }
  }),
  'POST /membra-web/frontapi/myindividual/apply/add': needsLogin((call) => {
    const memberId = call.member.id
    const application = readRemittance(call)
    // Compares with all the member's wallet applications, whatever their status, so a voucher
    // stays used even after a refusal.
    const hasSameVoucher = ({ remittance }: MoneyApplication) => remittance?.payUrl === application.remittance.payUrl
    if (moneyApplicationsOf(memberId, 'wallet').some(hasSameVoucher))
      throw refuse('这张凭证已经提交过了，请查看申请记录')
    // Nothing is awaited between the voucher check and this call, so a second tap can't slip in
    // between them. This files the application only; the balance stays as it is until the staff
    // approves.
    addMoneyApplication({ memberId, account: 'wallet', kind: 'recharge', ...application })
  }),
})
