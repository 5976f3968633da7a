/*
 * Builds the demo member's past points transactions and money applications. Each entry is placed a
 * number of days before today, and its time of day is seeded with a key and that number, so it
 * doesn't jump between calls. The points come from sign-ins, coupon exchanges and lottery draws,
 * while recharges and withdrawals are spelled out as rows and expanded into full applications.
 */
import { posterPictureUrl } from '../../pictures/picture-urls'
import { day, hour, startOfDay, timeText } from '../tools/clock'
import { seededRandom, seededInteger } from '../tools/seeded-random'
import type { MoneyApplication, NewTransaction } from './accounts'
import { shopBankAccounts } from './shop-bank-accounts'

/**
 * Picks a time between 8:00 and 20:00 on that day. With 0 days the result could lie in the future,
 * so callers start at 1.
 */
const randomTimeDaysAgo = (daysAgo: number, key: string) =>
  startOfDay() - daysAgo * day + 8 * hour + seededInteger(0, 12 * 60 * 60, key, daysAgo) * 1000

export const signInReason = '每日签到'

/**
 * Returns the points for signing in: 1 each day, and 50 more after every seven days in a row. The rules on the sign-in
 * page promise the same.
 */
export const signInRewards = (daysInARow: number) => [
  { amount: 1, reason: signInReason },
  ...(daysInARow % 7 ? [] : [{ amount: 50, reason: '连续签到奖励' }]),
]

/**
 * Runs from 390 days ago to yesterday, oldest first, because the streak in `inARow` is counted
 * along the way.
 */
function demoSignInRewards() {
  let inARow = 0
  return Array.from({ length: 390 }, (_, index) => 390 - index).flatMap((daysAgo) => {
    // The remainder test yields runs of eight days, such as 52 to 45 days ago. Any such run takes
    // the streak past a multiple of seven, so it includes a bonus of 50.
    const isSigned = daysAgo < 4 || daysAgo % 45 < 8 || seededRandom('sign-in', daysAgo) < 0.3
    inARow = isSigned ? inARow + 1 : 0
    const time = randomTimeDaysAgo(daysAgo, 'sign-in')
    return isSigned
      ? signInRewards(inARow).map(({ amount, reason }) => pointsTransaction('earn', amount, reason, time))
      : []
  })
}

const pointsTransaction = (move: 'earn' | 'spend', amount: number, reason: string, time: number): NewTransaction => ({
  memberId: 10001,
  account: 'points',
  move,
  amount,
  reason,
  time,
})

const demoCouponExchanges = () =>
  Array.from({ length: 12 }, (_, index) => {
    // Runs from 14 to 333 days ago, within the period of the sign-ins.
    const daysAgo = 14 + 29 * index
    return pointsTransaction('spend', index % 3 ? 500 : 200, '兑换优惠券', randomTimeDaysAgo(daysAgo, 'coupon'))
  })

const demoLotteryDraws = () =>
  Array.from({ length: 24 }, (_, index) => {
    const time = randomTimeDaysAgo(6 + 14 * index, 'draw')
    // Four draws cost 200 points and win back 165.
    const prize = [10, 50, 5, 100][index % 4]
    return [pointsTransaction('spend', 50, '积分抽奖', time), pointsTransaction('earn', prize, '抽奖奖励', time)]
  }).flat()

/**
 * Returns the demo member's past transactions of points. Those for orders and reviews are missing, since the demo
 * orders and reviews add them themselves.
 */
export const demoPointsTransactions = (): NewTransaction[] => [
  ...demoSignInRewards(),
  ...demoCouponExchanges(),
  ...demoLotteryDraws(),
]

/**
 * Same number and bank as the bank card in the demo documents.
 */
const card = { type: 3, accountNo: '6225880212345678', bankName: '招商银行' }
const alipay = { type: 1, accountNo: '138****0000' }

const voucher = posterPictureUrl({
  title: '电子回单',
  text: '招商银行 转账成功',
  emojis: ['🧾'],
  look: 'blue',
  scene: 'sun',
})

const demoRemittance = (payUrl: string, payTime: number) => ({
  ...shopBankAccounts[0],
  remitterBank: '招商银行',
  remitterSubBank: '上海世纪大道支行',
  remitterName: '林小满',
  remitterNumber: card.accountNo,
  payTime: timeText(payTime).slice(0, 16),
  payUrl,
})

/**
 * Without a status, the row counts as approved.
 */
type Row = [
  daysAgo: number,
  account: MoneyApplication['account'],
  amount: number,
  status?: MoneyApplication['status'],
  remark?: string,
]

/**
 * A decided row must be at least two days old: its decision falls one day after `createdAt`, which
 * for yesterday's row could still be ahead.
 */
const recharges: Row[] = [
  [330, 'wallet', 30_000],
  [214, 'wallet', 20_000],
  [121, 'wallet', 50_000, 'refused', '凭证上的金额与申请不符'],
  [119, 'wallet', 15_000],
  [38, 'wallet', 10_000],
  [1, 'wallet', 20_000, 'open'],
]
const withdrawals: Row[] = [
  [281, 'commission', 30_000],
  [243, 'maker', 20_000],
  [196, 'share', 15_000],
  [122, 'commission', 10_000, 'refused', '收款账户与实名信息不符'],
  [118, 'commission', 10_000],
  [84, 'maker', 10_000],
  [57, 'share', 15_000],
  [3, 'commission', 4641, 'open'],
]

/**
 * Returns the demo member's past recharges and withdrawals. The staff has decided about each of them after one day,
 * except for the open ones.
 */
export function demoMoneyApplications(): MoneyApplication[] {
  // Oldest first, so that ids rise with time: the recharge of 330 days ago gets id 1, the
  // withdrawal of 281 days ago id 2.
  const rows = [
    ...recharges.map((row) => ({ row, kind: 'recharge' as const })),
    ...withdrawals.map((row) => ({ row, kind: 'withdrawal' as const })),
  ].toSorted((a, b) => b.row[0] - a.row[0])
  return rows.map(({ row: [daysAgo, account, amount, status = 'approved', remark], kind }, index) => {
    const createdAt = randomTimeDaysAgo(daysAgo, kind)
    // Recharges carry proof of a transfer made an hour before applying. Withdrawals name a
    // receiver instead: Alipay for commission, the bank card for the other accounts.
    return {
      id: index + 1,
      memberId: 10001,
      account,
      kind,
      amount,
      status,
      createdAt,
      decidedAt: status === 'open' ? undefined : createdAt + day,
      remark,
      ...(kind === 'recharge'
        ? { remittance: demoRemittance(voucher, createdAt - hour) }
        : { receiver: account === 'commission' ? alipay : card }),
    }
  })
}
