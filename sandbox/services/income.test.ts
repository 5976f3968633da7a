/*
 * Checks that the money, points and growth shown to a member agree with the transactions behind
 * them. A table gives each account a loader that collects all list pages, gives each amount a sign
 * and returns the sum beside the balance, and one test runs through the table. The other tests
 * cover filters, access to income records and the effect of refunds on commissions. The last one
 * puts an order straight into the world and moves the clock between its steps, so that its income
 * records have a definite order.
 */
import { expect, test } from 'vitest'
import type { MakerIncomeDayGroup, MakerIncomeDetail } from '@/api/income'
import { logInMember, newShopper, type Shopper } from '../testing'
import {
  toCents,
  day,
  makeEarning,
  finishOrder,
  productByName,
  returnLinesOrRefusal,
  members,
  moveClock,
  newOrderCode,
  now,
  addReturnCase,
  newOrderLine,
  orders,
  orderStatus,
  possibleReturnDecisions,
  updateAccountsForOrder,
  earningAfterRefunds,
  timeText,
  total,
  type Order,
  type ReturnedLine,
} from '../world'

const incomes = '/agent-web/makerOrder/listCom'
const commissions = '/membra-web/frontapi/communitygrouponcommission/commissionOrder/list'
const captain = '/hermes-web/frontapi/communitygrouponcommission'
const wallet = '/membra-web/frontapi/myindividual'
const growth = '/crm-web/frontapi/myvipcenter/grow'

/** Loads a list page by page, as a phone does, and returns all its rows. */
async function loadAllRows<Row>(load: (page: number) => Promise<Row[]>) {
  // Stops at the first empty page, so the service must return an empty list beyond the end. With
  // 20 rows and a limit of 10, that takes three requests.
  const rows: Row[] = []
  for (let page = 1; ; page++) {
    const more = await load(page)
    if (!more.length) return rows
    rows.push(...more)
  }
}

/**
 * Combines the fields of several services, each of which marks the direction of a change in its
 * own way. The amount is summed with a sign from a function that reads the field its service uses.
 */
interface ChangeRow {
  changeAmount: number
  type?: number
  changeType?: number
  processType?: number
  accountProcessType?: number
}
/**
 * Adds whole cents and divides once at the end, since the test compares the sum exactly. In yuan,
 * 0.1 + 0.2 would give 0.30000000000000004, while 10 + 20 cents gives 0.3.
 */
const sumOfChanges = (rows: ChangeRow[], sign: (row: ChangeRow) => number) =>
  total(rows.map((row) => toCents(row.changeAmount) * sign(row))) / 100

/**
 * Types of transactions that don't change the balance. The money is frozen, or it left the balance earlier, when its
 * withdrawal was requested.
 */
const typesWithoutEffect = new Set([8001, 8002, 8003, 8301, 32, 21])
/**
 * The set goes first, so a frozen amount counts as 0 even if its `changeType` is 1. A row without
 * a `processType` is judged by its `changeType` alone.
 */
const signOfChange = ({ processType = 0, changeType }: ChangeRow) =>
  typesWithoutEffect.has(processType) ? 0 : changeType === 1 ? 1 : -1

type BalanceLoader = (shopper: Shopper) => Promise<[balance: number, sum: number]>

/**
 * The name completes the test's title, and the mobile number selects the member. Entries without
 * one use the default member of `logInMember`.
 */
const accounts: [name: string, read: BalanceLoader, mobile?: string][] = [
  [
    'points',
    async ({ get }) => {
      const loadPointsPage = (page: number) =>
        get('/membra-web/frontapi/myintegraldetail/flow/list', { page, limit: 10 })
      const rows = await loadAllRows<ChangeRow>(async (page) => (await loadPointsPage(page)).data.flowDetailList.list)
      const { balanceAmount } = (await get('/membra-web/frontapi/myintegral/account/get')).data
      return [balanceAmount, sumOfChanges(rows, ({ type }) => (type === 1 ? 1 : -1))]
    },
  ],
  [
    'growth',
    async ({ get }) => {
      const rows = await loadAllRows<ChangeRow>(
        async (page) => (await get(`${growth}/flow/list`, { page, limit: 20 })).data,
      )
      // Growth has a separate service for the total, which must agree with the same transactions
      // as the balance.
      expect((await get(`${growth}/total/get`)).data).toBe(sumOfChanges(rows, signOfChange))
      return [(await get(`${growth}/account/get`)).data.balanceAmount, sumOfChanges(rows, signOfChange)]
    },
  ],
  [
    'the wallet',
    async ({ get }) => {
      const rows = await loadAllRows<ChangeRow>(
        async (page) => (await get(`${wallet}/flow/list`, { page, limit: 10 })).data,
      )
      // The wallet's direction follows from the type: these three add money and any other type
      // takes it away. No row counts as 0 here, unlike in `signOfChange`.
      const signByType = ({ processType }: ChangeRow) => ([5001, 5004, 5006].includes(processType!) ? 1 : -1)
      return [(await get(`${wallet}/account/get`)).data.balanceAmount, sumOfChanges(rows, signByType)]
    },
  ],
  [
    'commission',
    async ({ get, post }) => {
      const rows = await loadAllRows<ChangeRow>(async (page) => (await get(commissions, { page, limit: 10 })).data)
      return [
        (await post('/membra-web/userAccount/getCommissionAccount', { userId: 1 })).data.balanceAmount,
        sumOfChanges(rows, signOfChange),
      ]
    },
  ],
  ...[undefined, 9].map((accountType): (typeof accounts)[number] => [
    accountType ? 'the share income' : 'a maker’s income',
    async ({ post }) => {
      // Both maker accounts use this loader and differ just in `accountType`. The service pages by
      // day, so the records are taken out of their days before they are added up.
      const days = await loadAllRows<MakerIncomeDayGroup>(
        async (page) => (await post(incomes, { page, limit: 20, accountType })).data,
      )
      const rows = days.flatMap(({ childList }) => childList!) as ChangeRow[]
      const [{ balanceAmount }] = (await post('/agent-web/makerOrder/countCom', { accountType })).data
      return [balanceAmount, sumOfChanges(rows, signOfChange)]
    },
  ]),
  [
    'a captain’s commission',
    async ({ get }) => {
      const rows = await loadAllRows<ChangeRow>(
        async (page) => (await get(`${captain}/flow/list`, { page, limit: 10 })).data,
      )
      // Only type 5 counts towards the balance. Rows of other types are listed but add nothing.
      const signByType = ({ accountProcessType }: ChangeRow) => (accountProcessType === 5 ? 1 : 0)
      return [(await get(`${captain}/account/get`)).data.balanceAmount, sumOfChanges(rows, signByType)]
    },
    '13900000000',
  ],
]

test.each(accounts)('the listed transactions of %s add up to its balance', async (_, loadBalanceAndSum, mobile) => {
  const [balance, lines] = await loadBalanceAndSum(await logInMember(mobile))
  // Without this check, an account with no transactions would pass, as 0 equals 0.
  expect(balance).toBeGreaterThan(0)
  expect(lines).toBe(balance)
})

test('filtering commissions by a month returns all of that month and nothing else, in any date format', async () => {
  const shopper = await logInMember()
  const all = (await shopper.get(commissions, { limit: 100 })).data as { createTime: string; processType: number }[]
  // Takes the month of the last record, which is sure to have one: a time that starts with
  // "2030-05-17" gives "2030-05". The limit of 100 must cover all records, or `own` would be
  // incomplete.
  const month = all.at(-1)!.createTime.slice(0, 7)
  const own = all.filter(({ createTime }) => createTime.startsWith(month))
  // The bounds differ in form on purpose: slashes with a time, and dashes without one. The end
  // must include its whole day, and day 31 has to work for shorter months too.
  const bounds = { startCreateTime: `${month.replace('-', '/')}/01 00:00:00`, endCreateTime: `${month}-31` }
  expect((await shopper.get(commissions, { limit: 100, ...bounds })).data).toEqual(own)
  const frozen = await shopper.get(commissions, { limit: 100, ...bounds, processType: 32 })
  expect(frozen.data).toEqual(own.filter(({ processType }) => processType === 32))
  // A start in the future must give an empty list, and not be ignored.
  expect((await shopper.get(commissions, { startCreateTime: timeText(now() + day) })).data).toEqual([])
})

test('an income record lists the goods that it came from, but only for its owner', async () => {
  const [shopper, stranger] = [await logInMember(), await logInMember('13900000000')]
  const days: MakerIncomeDayGroup[] = (await shopper.post(incomes, { processType: 8001, limit: 1 })).data
  const [{ id, changeAmount }] = days[0].childList!
  // Asks for the record by its ID, which still comes wrapped in its day. The details are a JSON
  // string within it.
  const [{ childList }] = (await shopper.post(incomes, { id, page: 1, limit: 1 })).data
  const { items, mobile }: MakerIncomeDetail = JSON.parse(childList[0].changeDetail)
  // Compares in cents, so the commissions of the goods must add up to the record's amount exactly.
  expect(total(items!.map(({ makerAmount }) => toCents(Number(makerAmount))))).toBe(toCents(Number(changeAmount)))
  expect(mobile).toMatch(/^\d{3}\*{4}\d{4}$/)
  // Another member's record gives an empty list rather than an error, whereas a visitor who isn't
  // logged in gets 401.
  expect((await stranger.post(incomes, { id, page: 1, limit: 1 })).data).toEqual([])
  expect((await newShopper().post(incomes, {})).statusCode).toBe(401)
})

// The line has 2 pieces and a commission of 400. With 250 of 1000 refunded, 750 / 1000 of it is
// left, which is 300, although half of the pieces came back. With nothing paid, money can't give a
// ratio, so 1 of 2 pieces leaves 200, and 2 of 2 leave 0.
test.each([
  ['by the money', { paid: 1000, refunded: 250, returned: 1 }, 300],
  ['by the pieces, if a coupon has paid all', { paid: 0, refunded: 0, returned: 1 }, 200],
  ['nothing once all are back', { paid: 0, refunded: 0, returned: 2 }, 0],
])('a refund reduces the commission on its goods: %s', (_, back, left) => {
  const product = productByName('缤纷棒棒糖')
  // `back` is spread last, so its values replace those of the new line.
  const line = { ...newOrderLine(1, product, product.skus[0], 2), ...back }
  expect(earningAfterRefunds(400, { lines: [line] } as Order, line, line)).toBe(left)
})

test('after a partial refund, the income records still show the amount and commission of each product', async () => {
  const shopper = await logInMember()
  // The first member has to be the one who is logged in above, since the test reads this member's
  // income.
  const [sharer, buyer] = members
  const sold = [productByName('缤纷棒棒糖'), productByName('直筒牛仔裤')]
  // Gives 3 candies at 12.9 and 2 jeans at 139. The prices are set here so that the expected 38.7
  // and 278 don't depend on the catalogue.
  const lines = sold.map((product, index) => ({
    ...newOrderLine(index + 1, product, product.skus[0], 3 - index),
    price: [12.9, 139][index],
  }))
  const order: Order = {
    code: newOrderCode(),
    memberId: buyer.id,
    status: orderStatus.toShip,
    source: 0,
    storeId: 1004,
    lines,
    parts: [{ storeId: 1004, delivery: '' }],
    deliveryFee: 0,
    receiver: { name: '', mobile: '', address: '上海市' },
    createdAt: now(),
    paidAt: now(),
    earnings: [makeEarning('share', sharer.id, lines)],
  }
  // No checkout or payment runs for this order, so the accounts need an explicit update to record
  // the income.
  orders.push(order)
  updateAccountsForOrder(order)
  moveClock(1000) // with the same time, the refund would count as older than the income
  // The shares follow the order of the lines. `candies` is the commission on all three pieces,
  // before the refund.
  const [candies, jeans] = order.earnings![0].shares
  const reason = { goodsStatus: 1, way: 0, reasonId: 1, remark: '', pictures: [], videos: [] }
  const returnedLines = returnLinesOrRefusal(order, 1, [{ lineId: 1, num: 1 }]) as ReturnedLine[]
  const returnCase = addReturnCase(order, { type: 1, lines: returnedLines, ...reason })
  // Looks up the decisions anew for each step, because the first one changes the case. A step that
  // isn't on offer makes the test fail.
  for (const step of ['同意', '退款'])
    possibleReturnDecisions(returnCase)
      .find(({ title }) => title === step)!
      .change(returnCase)
  // Puts the completion after the refund, so the three records have different times.
  moveClock(1000)
  finishOrder(order)

  const days: MakerIncomeDayGroup[] = (await shopper.post(incomes, { accountType: 9, limit: 3 })).data
  const itemAmounts = days
    .flatMap(({ childList }) => childList!)
    .map(({ changeDetail }) => (JSON.parse(changeDetail!) as MakerIncomeDetail).items!)
    .map((items) => items.map(({ itemAmount, makerAmount }) => [itemAmount, toCents(Number(makerAmount))]))
  // Two of the three candies remain. If their commission was 100, 67 is left and the refund's
  // record shows the other 33, so rounding loses nothing.
  const left = Math.round((candies * 2) / 3)
  // The newest record comes first: the completion with 2 candies (25.8) and the jeans, then the
  // refund with the single returned piece, then the original income with 3 candies (38.7). The
  // refund must not change the original record.
  expect(itemAmounts).toEqual([
    [
      [25.8, left],
      [278, jeans],
    ],
    [[12.9, candies - left]],
    [
      [38.7, candies],
      [278, jeans],
    ],
  ])
})
