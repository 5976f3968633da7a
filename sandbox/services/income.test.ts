import { expect, test } from 'vitest'
import type { MakerIncomeDayGroup, MakerIncomeDetail } from '@/api/income'
import { cents, total } from '../checkout/cents'
import { member, newShopper, type Shopper } from '../testing'
import { day, now, timeText } from '../world'

const incomes = '/agent-web/makerOrder/listCom'
const commissions = '/membra-web/frontapi/communitygrouponcommission/commissionOrder/list'
const captain = '/hermes-web/frontapi/communitygrouponcommission'
const wallet = '/membra-web/frontapi/myindividual'
const growth = '/crm-web/frontapi/myvipcenter/grow'

/** Page after page, as a phone asks for them. */
async function all<Row>(load: (page: number) => Promise<Row[]>) {
  const rows: Row[] = []
  for (let page = 1; ; page++) {
    const more = await load(page)
    if (!more.length) return rows
    rows.push(...more)
  }
}

interface Line {
  changeAmount: number
  type?: number
  changeType?: number
  processType?: number
  accountProcessType?: number
}
const sum = (rows: Line[], sign: (row: Line) => number) =>
  total(rows.map((row) => cents(row.changeAmount) * sign(row))) / 100

/** What comes in or goes out while it is frozen or on its way doesn't touch the balance. */
const besides = new Set([8001, 8002, 8003, 8301, 32, 21])
const signOf = ({ processType = 0, changeType }: Line) => (besides.has(processType) ? 0 : changeType === 1 ? 1 : -1)

type Read = (shopper: Shopper) => Promise<[balance: number, sum: number]>

const accounts: [name: string, read: Read, mobile?: string][] = [
  [
    'points',
    async ({ get }) => {
      const load = (page: number) => get('/membra-web/frontapi/myintegraldetail/flow/list', { page, limit: 10 })
      const rows = await all<Line>(async (page) => (await load(page)).data.flowDetailList.list)
      const { balanceAmount } = (await get('/membra-web/frontapi/myintegral/account/get')).data
      return [balanceAmount, sum(rows, ({ type }) => (type === 1 ? 1 : -1))]
    },
  ],
  [
    'growth',
    async ({ get }) => {
      const rows = await all<Line>(async (page) => (await get(`${growth}/flow/list`, { page, limit: 20 })).data)
      expect((await get(`${growth}/total/get`)).data).toBe(sum(rows, signOf))
      return [(await get(`${growth}/account/get`)).data.balanceAmount, sum(rows, signOf)]
    },
  ],
  [
    'the wallet',
    async ({ get }) => {
      const rows = await all<Line>(async (page) => (await get(`${wallet}/flow/list`, { page, limit: 10 })).data)
      const sign = ({ processType }: Line) => ([5001, 5004, 5006].includes(processType!) ? 1 : -1)
      return [(await get(`${wallet}/account/get`)).data.balanceAmount, sum(rows, sign)]
    },
  ],
  [
    'commission',
    async ({ get, post }) => {
      const rows = await all<Line>(async (page) => (await get(commissions, { page, limit: 10 })).data)
      return [(await post('/membra-web/userAccount/getCommissionAccount')).data.balanceAmount, sum(rows, signOf)]
    },
  ],
  ...[undefined, 9].map((accountType): (typeof accounts)[number] => [
    accountType ? 'the share income' : 'a maker’s income',
    async ({ post }) => {
      const days = await all<MakerIncomeDayGroup>(
        async (page) => (await post(incomes, { page, limit: 20, accountType })).data,
      )
      const rows = days.flatMap(({ childList }) => childList) as Line[]
      const [{ balanceAmount }] = (await post('/agent-web/makerOrder/countCom', { accountType })).data
      return [balanceAmount, sum(rows, signOf)]
    },
  ]),
  [
    'a captain’s commission',
    async ({ get }) => {
      const rows = await all<Line>(async (page) => (await get(`${captain}/flow/list`, { page, limit: 10 })).data)
      const sign = ({ accountProcessType }: Line) => (accountProcessType === 5 ? 1 : 0)
      return [(await get(`${captain}/account/get`)).data.balanceAmount, sum(rows, sign)]
    },
    '13900000000',
  ],
]

test.each(accounts)('the lines of %s come to its balance', async (_, read, mobile) => {
  const [balance, lines] = await read(await member(mobile))
  expect(balance).toBeGreaterThan(0)
  expect(lines).toBe(balance)
})

test('a month ends with its last day, however it is written', async () => {
  const shopper = await member()
  const all = (await shopper.get(commissions, { limit: 100 })).data as { createTime: string; processType: number }[]
  const month = all.at(-1)!.createTime.slice(0, 7)
  const own = all.filter(({ createTime }) => createTime.startsWith(month))
  const bounds = { startCreateTime: `${month.replace('-', '/')}/01 00:00:00`, endCreateTime: `${month}-31` }
  expect((await shopper.get(commissions, { limit: 100, ...bounds })).data).toEqual(own)
  const frozen = await shopper.get(commissions, { limit: 100, ...bounds, processType: 32 })
  expect(frozen.data).toEqual(own.filter(({ processType }) => processType === 32))
  expect((await shopper.get(commissions, { startCreateTime: timeText(now() + day) })).data).toEqual([])
})

test('an income names the goods that it came from, to its owner alone', async () => {
  const [shopper, stranger] = [await member(), await member('13900000000')]
  const days: MakerIncomeDayGroup[] = (await shopper.post(incomes, { processType: 8001, limit: 1 })).data
  const [{ id, changeAmount }] = days[0].childList
  const [{ childList }] = (await shopper.post(incomes, { id, page: 1, limit: 1 })).data
  const { items, mobile }: MakerIncomeDetail = JSON.parse(childList[0].changeDetail)
  expect(total(items!.map(({ makerAmount }) => cents(Number(makerAmount))))).toBe(cents(Number(changeAmount)))
  expect(mobile).toMatch(/^\d{3}\*{4}\d{4}$/)
  expect((await stranger.post(incomes, { id, page: 1, limit: 1 })).data).toEqual([])
  expect((await newShopper().post(incomes, {})).statusCode).toBe(401)
})
