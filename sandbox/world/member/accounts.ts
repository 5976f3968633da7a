import type { RechargeApplication } from '@/api/recharge'
import { now } from '../tools/clock'
import { nextId, table } from '../tools/table'
import { demoMoneyApplications, demoPointsTransactions } from './demo-transactions'

/**
 * Accounts of a member. `points` and `growth` are counted in points, all others in cents. Growth points decide the
 * member's level.
 */
export type AccountKind = 'points' | 'growth' | (typeof moneyAccounts)[number]
/**
 * Accounts in money. `wallet` is the member's own money. All others are earnings: as a distributor (`commission`), as a
 * captain, as a maker, or by sharing goods. What captains earn is kept in `commission`.
 */
export const moneyAccounts = ['wallet', 'commission', 'captain', 'maker', 'share'] as const

/**
 * Pots between which the money of an account moves:
 * - `outside`: everything that doesn't belong to the member
 * - `free`: can be used now
 * - `frozen`: can be used once the buyer has received the goods
 * - `onWay`: a withdrawal that the staff has yet to approve
 */
type Pot = 'outside' | 'free' | 'frozen' | 'onWay' | 'withdrawn' | 'spent'

/** Pots between which each kind of transaction moves an amount: `withdraw`, for example, from `free` to `onWay`. */
const potsByTransactionKind = {
  earn: ['outside', 'free'],
  takeBack: ['free', 'outside'],
  freeze: ['outside', 'frozen'],
  release: ['frozen', 'free'],
  drop: ['frozen', 'outside'],
  spend: ['free', 'spent'],
  restore: ['spent', 'free'],
  withdraw: ['free', 'onWay'],
  payOut: ['onWay', 'withdrawn'],
  refuse: ['onWay', 'free'],
} as const satisfies Record<string, [Pot, Pot]>

export type TransactionKind = keyof typeof potsByTransactionKind

export interface Transaction {
  id: number
  memberId: number
  account: AccountKind
  move: TransactionKind
  /** Amount without a sign. `move` says whether the member gains or loses it. */
  amount: number
  /** Reason for the transaction, as members read it. Later transactions for the same matter repeat the text. */
  reason: string
  time: number
  orderCode?: string
  /** Code of the after-sale case that has lowered the value of the order. */
  returnCode?: string
  applicationId?: number
}

export type NewTransaction = Omit<Transaction, 'id' | 'time'> & { time?: number }

/**
 * Member's request to withdraw money, or to add money that was sent by bank transfer. The staff approves or refuses it.
 */
export interface MoneyApplication {
  id: number
  memberId: number
  account: AccountKind
  kind: 'withdrawal' | 'recharge'
  amount: number
  status: 'open' | 'approved' | 'refused'
  createdAt: number
  decidedAt?: number
  remark?: string
  /** Account to which a withdrawal is paid. `type` is 1 for Alipay, 2 for WeChat and 3 for a bank card. */
  receiver?: { type: number; accountNo: string; bankName?: string }
  /** Details of the bank transfer for a recharge. */
  remittance?: RechargeApplication['processDetail']
}

/**
 * Kind of transaction that belongs to each status of an application. A withdrawal is taken off the balance at once, and
 * put back if the staff refuses it.
 */
const transactionKindByStatus = {
  withdrawal: { open: 'withdraw', approved: 'payOut', refused: 'refuse' },
  recharge: { open: undefined, approved: 'earn', refused: undefined },
} as const

function applicationTransactions({
  id,
  kind,
  status,
  createdAt,
  decidedAt,
  ...fields
}: MoneyApplication): NewTransaction[] {
  const { memberId, account, amount } = fields
  const move = transactionKindByStatus[kind][status]
  const reason = kind === 'recharge' ? '充值' : '提现'
  return move ? [{ memberId, account, amount, move, reason, time: decidedAt ?? createdAt, applicationId: id }] : []
}

export const moneyApplications = table<MoneyApplication>('applications', demoMoneyApplications)

function demoTransactions(): Transaction[] {
  const opened = moneyApplications.map((one): MoneyApplication => ({ ...one, status: 'open', decidedAt: undefined }))
  const decided = moneyApplications.filter(({ status }) => status !== 'open')
  const rows = [...demoPointsTransactions(), ...[...opened, ...decided].flatMap(applicationTransactions)]
  return rows.map(({ time = now(), ...row }, index) => ({ id: index + 1, time, ...row }))
}

/** Transactions of all accounts. Add rows only by the functions below, and never change a row. */
export const transactions = table<Transaction>('bookings', demoTransactions)

type Pots = Record<Pot, number>
const emptyPots = (): Pots => ({ outside: 0, free: 0, frozen: 0, onWay: 0, withdrawn: 0, spent: 0 })

function moveBetweenPots(pots: Pots, { move, amount }: Transaction) {
  const [from, to] = potsByTransactionKind[move]
  pots[from] -= amount
  pots[to] += amount
  return pots
}

export const amountsByPot = (rows: Transaction[]) => rows.reduce(moveBetweenPots, emptyPots())

/**
 * Captains' earnings are kept in the account `commission`. Transactions name `captain` only to say where the money came
 * from.
 */
const mainAccountOf = (account: AccountKind) => (account === 'captain' ? 'commission' : account)

const sums = new Map<string, Pots>()
let counted = 0
let lastCounted: Transaction | undefined

/**
 * Returns the amounts in an account's pots. The sums are kept and only new transactions are added, since price
 * calculations ask for them thousands of times.
 */
export function accountOf(memberId: number, account: AccountKind) {
  if (transactions[counted - 1] !== lastCounted) {
    sums.clear()
    counted = 0
  }
  for (const transaction of transactions.slice(counted)) {
    const key = `${transaction.memberId} ${mainAccountOf(transaction.account)}`
    sums.set(key, moveBetweenPots(sums.get(key) ?? emptyPots(), transaction))
  }
  counted = transactions.length
  lastCounted = transactions.at(-1)
  const pots = sums.get(`${memberId} ${mainAccountOf(account)}`) ?? emptyPots()
  return { ...pots, earned: 0 - pots.outside }
}

/**
 * Returns the amount that the member can use now. It is negative if the shop took back an amount that was already
 * spent.
 */
export const balanceOf = (memberId: number, account: AccountKind) => accountOf(memberId, account).free

/** Adds a transaction without checking the balance, for things that have already happened. */
export function addTransaction({ time = now(), ...transaction }: NewTransaction) {
  if (!Number.isSafeInteger(transaction.amount) || transaction.amount < 0)
    throw new Error(`${transaction.amount} can't be booked`)
  if (transaction.amount) transactions.push({ id: nextId(transactions), time, ...transaction })
}

/** Adds all of these transactions, or none of them. Returns `false` if the member's balance is too low. */
export function addTransactionsIfCovered(...wanted: NewTransaction[]) {
  const before = transactions.length
  const isCovered = wanted.every((one) => {
    addTransaction(one)
    const isTaken = one.move === 'spend' || one.move === 'withdraw'
    return !isTaken || !one.amount || balanceOf(one.memberId, one.account) >= 0
  })
  if (!isCovered) transactions.length = before
  return isCovered
}

export const givePoints = (memberId: number, amount: number, reason: string, orderCode?: string) =>
  addTransactionsIfCovered({ memberId, account: 'points', move: 'earn', amount, reason, orderCode })

/**
 * Sets what somebody earns by an order to `amount`. Only the difference from the earlier amount is added as a
 * transaction, so a repeated call changes nothing. While `isFree` is `false`, the money is frozen.
 */
export function setOrderEarning({ isFree, amount, ...fields }: Omit<NewTransaction, 'move'> & { isFree: boolean }) {
  const belongsToEarning = (row: Transaction) =>
    row.orderCode === fields.orderCode &&
    row.memberId === fields.memberId &&
    row.account === fields.account &&
    row.reason === fields.reason
  const { outside, frozen } = amountsByPot(transactions.filter(belongsToEarning))
  const less = Math.max(0, -outside - amount)
  const dropped = Math.min(less, frozen)
  addTransactionsIfCovered(
    { ...fields, move: 'drop', amount: dropped },
    { ...fields, move: 'takeBack', amount: less - dropped },
    { ...fields, move: 'release', amount: isFree ? frozen - dropped : 0 },
    { ...fields, move: isFree ? 'earn' : 'freeze', amount: Math.max(0, amount + outside) },
  )
}

const reasonSuffixes: Partial<Record<TransactionKind, string>> = { takeBack: '扣回', restore: '退回' }
export const transactionTitleOf = ({ reason, move }: Transaction) => reason + (reasonSuffixes[move] ?? '')

/** Whether the member sees the transaction as income. Frozen amounts are income, too. */
export const isIncome = ({ move }: Transaction) => {
  const to = potsByTransactionKind[move][1]
  return to === 'free' || to === 'frozen'
}

/**
 * Returns the member's transactions on these accounts, newest first. `captain` and `commission` count as the same
 * account.
 */
export const transactionsOf = (memberId: number, ...accounts: AccountKind[]) =>
  transactions
    .filter((row) => row.memberId === memberId && accounts.map(mainAccountOf).includes(mainAccountOf(row.account)))
    .toSorted((a, b) => b.time - a.time || b.id - a.id)

export const moneyApplicationsOf = (memberId: number, ...accounts: AccountKind[]) =>
  moneyApplications.filter((row) => row.memberId === memberId && accounts.includes(row.account)).toReversed()

/** Adds an application to withdraw or add money. Returns `undefined` if the balance is too low. */
export function addMoneyApplication(given: Omit<MoneyApplication, 'id' | 'status' | 'createdAt'>) {
  const application: MoneyApplication = { id: nextId(moneyApplications), status: 'open', createdAt: now(), ...given }
  if (!addTransactionsIfCovered(...applicationTransactions(application))) return undefined
  moneyApplications.push(application)
  return application
}

/** Approves or refuses an application. Repeated calls change nothing. */
export function decideOnMoneyApplication(application: MoneyApplication, isApproved: boolean, remark?: string) {
  if (application.status !== 'open') return
  Object.assign(application, { status: isApproved ? 'approved' : 'refused', decidedAt: now(), remark })
  addTransactionsIfCovered(...applicationTransactions(application))
}
