import type { RechargeApplication } from '@/api/recharge'
import { now } from '../tools/clock'
import { nextId, table } from '../tools/table'
import { pastApplications, pastBookings } from './past-bookings'

/** `points` and `growth` count pieces, all others cents. */
export type AccountKind = 'points' | 'growth' | (typeof moneyAccounts)[number]
export const moneyAccounts = ['wallet', 'commission', 'captain', 'maker', 'share'] as const

type Pot = 'outside' | 'free' | 'frozen' | 'onWay' | 'withdrawn' | 'spent'

/** Each movement carries its amount from one pot of an account to another. What lies `outside` isn't the member's. */
const moves = {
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

export type Move = keyof typeof moves

export interface Booking {
  id: number
  memberId: number
  account: AccountKind
  move: Move
  /** Without a sign: the move has it. */
  amount: number
  /** What it is about, as members read it. Later movements of the same matter keep the words. */
  reason: string
  time: number
  orderCode?: string
  /** Of the after-sale that lowered the order's worth. */
  returnCode?: string
  applicationId?: number
}

export type NewBooking = Omit<Booking, 'id' | 'time'> & { time?: number }

/** A member wants money paid out, or has sent some in. The staff looks at it. */
export interface Application {
  id: number
  memberId: number
  account: AccountKind
  kind: 'withdrawal' | 'recharge'
  amount: number
  status: 'open' | 'approved' | 'refused'
  createdAt: number
  decidedAt?: number
  remark?: string
  /** Where a withdrawal goes: 1 Alipay, 2 WeChat, 3 a bank card. */
  receiver?: { type: number; accountNo: string; bankName?: string }
  /** Where a recharge has come from. */
  remittance?: RechargeApplication['processDetail']
}

/** What is asked for is gone from the balance at once, and comes back with a refusal. */
const steps = {
  withdrawal: { open: 'withdraw', approved: 'payOut', refused: 'refuse' },
  recharge: { open: undefined, approved: 'earn', refused: undefined },
} as const

function stepOf({ id, kind, status, createdAt, decidedAt, ...own }: Application): NewBooking[] {
  const { memberId, account, amount } = own
  const move = steps[kind][status]
  const reason = kind === 'recharge' ? '充值' : '提现'
  return move ? [{ memberId, account, amount, move, reason, time: decidedAt ?? createdAt, applicationId: id }] : []
}

export const applications = table<Application>('applications', pastApplications)

function pastRows(): Booking[] {
  const asked = applications.map((one): Application => ({ ...one, status: 'open', decidedAt: undefined }))
  const decided = applications.filter(({ status }) => status !== 'open')
  const rows = [...pastBookings(), ...[...asked, ...decided].flatMap(stepOf)]
  return rows.map(({ time = now(), ...row }, place) => ({ id: place + 1, time, ...row }))
}

/** Rows are only ever added, by the functions below. */
export const bookings = table<Booking>('bookings', pastRows)

type Pots = Record<Pot, number>
const emptyPots = (): Pots => ({ outside: 0, free: 0, frozen: 0, onWay: 0, withdrawn: 0, spent: 0 })

function carry(pots: Pots, { move, amount }: Booking) {
  const [from, to] = moves[move]
  pots[from] -= amount
  pots[to] += amount
  return pots
}

export const potsOf = (rows: Booking[]) => rows.reduce(carry, emptyPots())

/** What captains earn lies with all other commission: the account of a booking tells only where it comes from. */
const purseOf = (account: AccountKind) => (account === 'captain' ? 'commission' : account)

const sums = new Map<string, Pots>()
let counted = 0
let lastCounted: Booking | undefined

/** Prices ask for the member's level by the thousand, so only new rows are added up; after a reset all are new. */
export function accountOf(memberId: number, account: AccountKind) {
  if (bookings[counted - 1] !== lastCounted) {
    sums.clear()
    counted = 0
  }
  for (const booking of bookings.slice(counted)) {
    const key = `${booking.memberId} ${purseOf(booking.account)}`
    sums.set(key, carry(sums.get(key) ?? emptyPots(), booking))
  }
  counted = bookings.length
  lastCounted = bookings.at(-1)
  const pots = sums.get(`${memberId} ${purseOf(account)}`) ?? emptyPots()
  return { ...pots, earned: 0 - pots.outside }
}

/** What the member can use now. Less than nothing when the shop took back what was spent already. */
export const balanceOf = (memberId: number, account: AccountKind) => accountOf(memberId, account).free

/** Without judging, for what has happened already. */
export function addBooking({ time = now(), ...one }: NewBooking) {
  if (!Number.isSafeInteger(one.amount) || one.amount < 0) throw new Error(`${one.amount} can't be booked`)
  if (one.amount) bookings.push({ id: nextId(bookings), time, ...one })
}

/** Judges and books in one step, all or nothing: false when the member has too little. */
export function book(...wanted: NewBooking[]) {
  const before = bookings.length
  const isCovered = wanted.every((one) => {
    addBooking(one)
    const isTaken = one.move === 'spend' || one.move === 'withdraw'
    return !isTaken || !one.amount || balanceOf(one.memberId, one.account) >= 0
  })
  if (!isCovered) bookings.length = before
  return isCovered
}

export const givePoints = (memberId: number, amount: number, reason: string, orderCode?: string) =>
  book({ memberId, account: 'points', move: 'earn', amount, reason, orderCode })

/** Brings what somebody earns by an order to this amount, frozen or free; called again, it books nothing. */
export function settle({ isFree, amount, ...own }: Omit<NewBooking, 'move'> & { isFree: boolean }) {
  const isSame = (row: Booking) =>
    row.orderCode === own.orderCode &&
    row.memberId === own.memberId &&
    row.account === own.account &&
    row.reason === own.reason
  const { outside, frozen } = potsOf(bookings.filter(isSame))
  const less = Math.max(0, -outside - amount)
  const dropped = Math.min(less, frozen)
  book(
    { ...own, move: 'drop', amount: dropped },
    { ...own, move: 'takeBack', amount: less - dropped },
    { ...own, move: 'release', amount: isFree ? frozen - dropped : 0 },
    { ...own, move: isFree ? 'earn' : 'freeze', amount: Math.max(0, amount + outside) },
  )
}

const endings: Partial<Record<Move, string>> = { takeBack: '扣回', restore: '退回' }
export const titleOf = ({ reason, move }: Booking) => reason + (endings[move] ?? '')

/** True when the member sees it come in, be it frozen. */
export const isGain = ({ move }: Booking) => {
  const to = moves[move][1]
  return to === 'free' || to === 'frozen'
}

/** The latest first. */
export const bookingsOf = (memberId: number, ...accounts: AccountKind[]) =>
  bookings
    .filter((row) => row.memberId === memberId && accounts.map(purseOf).includes(purseOf(row.account)))
    .toSorted((a, b) => b.time - a.time || b.id - a.id)

export const applicationsOf = (memberId: number, ...accounts: AccountKind[]) =>
  applications.filter((row) => row.memberId === memberId && accounts.includes(row.account)).toReversed()

/** Nothing when the account has too little. */
export function addApplication(given: Omit<Application, 'id' | 'status' | 'createdAt'>) {
  const application: Application = { id: nextId(applications), status: 'open', createdAt: now(), ...given }
  if (!book(...stepOf(application))) return undefined
  applications.push(application)
  return application
}

/** Counts once, however often the staff presses the button. */
export function judgeApplication(application: Application, isFine: boolean, remark?: string) {
  if (application.status !== 'open') return
  Object.assign(application, { status: isFine ? 'approved' : 'refused', decidedAt: now(), remark })
  book(...stepOf(application))
}
