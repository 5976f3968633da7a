import type { RechargeApplication, Remitter, WalletBalance, WalletRecord } from '@/api/recharge'
import type { WalletSummary } from '@/api/wallet'
import { rechargeReviews, walletFlows, walletRequests } from '@/api/codes/account'
import { serverTime } from '@/utils/server-time'
import { changeOf, isWithin, movementsOf } from './movements'
import { needsLogin, defineAlternatives, paged, pageOf, refuse, services, type MemberCall } from '../service'
import { isUpload } from '../uploads'
import {
  accountOf,
  addApplication,
  applicationsOf,
  balanceOf,
  now,
  receivingCards,
  bankCardsOf,
  timeText,
  giftCardsOf,
  latestEquityCardGrantsOf,
  isInForce,
  isPickable,
  isSpendable,
  pickingCardsOf,
  usableCoupons,
  toCents,
  toYuan,
  type Application,
  type Transaction,
  type Member,
  type Move,
} from '../world'
import { centreCoupons } from './coupon'

/**
 * Type and process number of each kind of movement that the wallet lists. The app takes the sign of the amount from the
 * process number.
 */
const flows: Partial<Record<Move, [type: number, processType: number]>> = {
  earn: [walletFlows.recharge, 5001],
  takeBack: [walletFlows.deduction, 5007],
  withdraw: [walletFlows.deduction, 5007],
  refuse: [walletFlows.deduction, 5006],
  spend: [walletFlows.order, 5003],
  restore: [walletFlows.order, 5004],
}

function flowRecord(transaction: Transaction): WalletRecord[] {
  const [type, processType] = flows[transaction.move] ?? []
  // Other movements aren't listed. When a withdrawal is paid out, for example, its amount has already left the wallet.
  if (!type || !processType) return []
  const { changeAmount, createTime } = changeOf(transaction)
  return [{ id: transaction.id, type, processType, changeAmount, createTime }]
}

const decisions = { open: '待审核', ...rechargeReviews }

function applicationRecord({ id, kind, amount, status, createdAt }: Application): WalletRecord {
  const type = kind === 'recharge' ? walletRequests.recharge : walletRequests.deduction
  const processTypeStr = decisions[status]
  return { id, type, processType: type, processTypeStr, changeAmount: toYuan(amount), createTime: timeText(createdAt) }
}

const ofType = (rows: WalletRecord[], wanted: unknown) => rows.filter(({ type }) => !wanted || type === Number(wanted))

const waitingCoupons = (member: Member, query: Record<string, any>) =>
  pageOf(
    centreCoupons(query, member).filter(({ canReceive }) => canReceive),
    query,
  ).rows.map((coupon) => ({ ...coupon, hermesTitle: coupon.title }))

type Remittance = RechargeApplication['processDetail']

const isTime = (text: string) => /^\d{4}-\d\d-\d\d \d\d:\d\d$/.test(text) && serverTime(text) <= now()

/**
 * Reads the details of a bank transfer that the member has made to the shop. The staff compares them with the money
 * that has arrived.
 */
function readRemittance({ body, origin }: MemberCall) {
  const { changeAmount, processDetail = {} } = body as Partial<RechargeApplication>
  const amount = toCents(Number(changeAmount))
  if (!/^\d+(\.\d{1,2})?$/.test(String(changeAmount)) || !amount || amount > mostRecharged) throw refuse('金额输入错误')
  const text = (field: keyof Remittance) => String((processDetail as Partial<Remittance>)[field] ?? '').trim()
  const card = receivingCards.find(({ receivingNumber }) => receivingNumber === text('receivingNumber'))
  if (!card) throw refuse('请重新选择收款卡')
  const [remitterBank, remitterSubBank, remitterName, remitterNumber] = (
    ['remitterBank', 'remitterSubBank', 'remitterName', 'remitterNumber'] as const
  ).map((field) => text(field).slice(0, 30))
  if (!remitterBank || !remitterSubBank || !remitterName || !/^\d+$/.test(remitterNumber))
    throw refuse('请填写完整的汇款人信息')
  const [payTime, payUrl] = [text('payTime'), text('payUrl')]
  if (!isTime(payTime)) throw refuse('请选择正确的汇款时间')
  if (!isUpload(payUrl, origin)) throw refuse('凭证还未上传成功，请重试')
  return {
    amount,
    remittance: { ...card, remitterBank, remitterSubBank, remitterName, remitterNumber, payTime, payUrl },
  }
}

/** Highest amount in cents that the form accepts. */
const mostRecharged = 99_999_999_00

export const alternatives = defineAlternatives({
  // All rows may have the same `id`, which is the account's.
  'GET /membra-web/frontapi/myindividual/flow/list': ({ data }) => {
    for (const line of data) line.id = 1
  },
})

export default services({
  'GET /membra-web/frontapi/mywallet/detail/get': needsLogin(({ member, query }): WalletSummary => ({
    integration: balanceOf(member.id, 'points'),
    discountCouponNum: usableCoupons(member.id).length,
    wallet: toYuan(balanceOf(member.id, 'wallet')),
    commission: toYuan(balanceOf(member.id, 'commission')),
    bankCardNum: bankCardsOf(member.id).length,
    interestsNum: latestEquityCardGrantsOf(member.id).filter(isInForce).length,
    giftCardNum: giftCardsOf(member.id).filter(isSpendable).length,
    pickingCardNum: pickingCardsOf(member.id).filter(isPickable).length,
    couponCenter: Number(query.showDetail) ? waitingCoupons(member, query) : undefined,
  })),

  'GET /membra-web/frontapi/myindividual/account/get': needsLogin(({ member }): WalletBalance => {
    const { free, onWay, earned } = accountOf(member.id, 'wallet')
    return { balanceAmount: toYuan(free), cumulateAmount: toYuan(earned), freezenAmount: toYuan(onWay) }
  }),
  'GET /membra-web/frontapi/myindividual/flow/list': needsLogin(({ member, query }) => {
    const rows = movementsOf(member.id, 'wallet', query.createTimeStart, query.createTimeEnd).flatMap(flowRecord)
    return paged(ofType(rows, query.type), query)
  }),
  'GET /membra-web/frontapi/myindividual/apply/list': needsLogin(({ member, query }) => {
    const rows = applicationsOf(member.id, 'wallet')
      .filter(({ createdAt }) => isWithin(createdAt, query.createTimeStart, query.createTimeEnd))
      .map(applicationRecord)
    return paged(ofType(rows, query.type), query)
  }),

  'GET /membra-web/frontapi/myindividual/receivecard/list': needsLogin(() =>
    receivingCards.map((card) => ({ key: Object.values(card).join('*') })),
  ),
  'GET /membra-web/frontapi/myindividual/remitter/get': needsLogin(({ member }): Remitter | null => {
    const last = applicationsOf(member.id, 'wallet').find(({ remittance }) => remittance)?.remittance
    if (!last) return null
    const { remitterBank, remitterSubBank, remitterName, remitterNumber } = last
    return { remitterBank, remitterSubBank, remitterName, remitterNumber }
  }),
  'POST /membra-web/frontapi/myindividual/apply/add': needsLogin((call) => {
    const memberId = call.member.id
    const application = readRemittance(call)
    const isSame = ({ remittance }: Application) => remittance?.payUrl === application.remittance.payUrl
    if (applicationsOf(memberId, 'wallet').some(isSame)) throw refuse('这张凭证已经提交过了，请查看申请记录')
    addApplication({ memberId, account: 'wallet', kind: 'recharge', ...application })
  }),
})
