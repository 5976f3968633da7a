/*
 * Checks the rules for returning goods: how much can be refunded, what an edited return starts
 * with and sends, which gifts and pieces belong to it, and what a record shows as buttons,
 * progress and refund. The tests pass small hand-made goods, order lines and records to the
 * functions and compare the results. `loadReturnableLines` reads the order through the mocked
 * `getDetailInfo`, so a test has to set the response before it loads lines.
 */
import { describe, expect, test, vi } from 'vitest'
import type { ReturnRecord } from '@/api/after-sale'
import type { OrderItem } from '@/api/my-order'
import { currentStepOf } from './current-step'
import { giftsToReturnWith } from './gifts-to-return'
import { returnButtonsOf } from './return-buttons'
import { assetRefundOf, cashRefundOf, refundAmountOf, walletRefundOf } from './refund-amounts'
import { maxMoney, newReturnLine, newReturnLines, toReturnFormGoods, limitRefund, toReturnItem } from './return-line'
import { loadReturnableLines } from './use-sell-goods'

/**
 * `vi.mock` is moved above the imports, so the mock function has to come from `vi.hoisted` to
 * exist when the factory runs.
 */
const getDetailInfo = vi.hoisted(() => vi.fn())
vi.mock('@/api/my-order', () => ({ getDetailInfo }))

const goodsWith = (num: number, amount: number, onePrice: number) => ({
  id: 7,
  availableReturnProductItemNum: num,
  availableReturnProductAmount: amount,
  onePrice,
})
const makeReturnRecord = (fields: object) => ({ id: 1, returnProduct: [], ...fields }) as unknown as ReturnRecord

describe('the refundable amount', () => {
  // `all` holds the number of pieces, their total and the price of one. All 3 pieces are worth the
  // total of 25, although 3 × 8.33 is only 24.99. Fewer pieces are worth their price, 2 × 8.33 =
  // 16.66, but no more than the total: 2 × 10 is cut to 15.
  test.each([
    { all: [3, 25, 8.33], num: 3, worth: 25 },
    { all: [3, 25, 8.33], num: 2, worth: 16.66 },
    { all: [3, 25, 10], num: 2, worth: 20 },
    { all: [3, 15, 10], num: 2, worth: 15 },
    { all: [3, 0.3, 0.1], num: 2, worth: 0.2 },
  ])('for $num pieces of $all is $worth', ({ all: [most, amount, onePrice], num, worth }) =>
    expect(maxMoney({ goods: goodsWith(most, amount, onePrice), num })).toBe(worth),
  )

  test('is a share of the total if the service sends no price for one piece', () =>
    expect(maxMoney({ goods: toReturnFormGoods({ ...goodsWith(3, 30, 0), onePrice: undefined }), num: 2 })).toBe(20))

  // In floating point, 3 × 1.1 is 3.3000000000000003, so `toBe` passes only if the product is
  // rounded to cents.
  test('is the price of all pieces if the service sends no total', () =>
    expect(
      toReturnFormGoods({ id: 7, availableReturnProductItemNum: 3, onePrice: 1.1 }).availableReturnProductAmount,
    ).toBe(3.3))

  test('is the most that the shopper can enter, and a cent the least', () => {
    const line = { ...newReturnLine(goodsWith(3, 25, 8.33)), num: 2 }
    // Two pieces are worth at most 2 × 8.33 = 16.66, so 99 is cut to that. 0 and `NaN` become
    // 0.01, and 3.999 is rounded to 4.
    expect([5, 99, 0, NaN, 3.999].map((typed) => limitRefund(line, typed))).toEqual([5, 16.66, 0.01, 0.01, 4])
    // Goods worth nothing are the exception: the upper limit of 0 wins over the least amount of a
    // cent.
    expect(limitRefund(newReturnLine(goodsWith(1, 0, 0)), 0)).toBe(0)
  })
})

test('editing a return starts with the values that were sent, separately for each product', () => {
  const returnProduct = [{ id: 3, soItemId: 7, num: 2 }]
  const earlierApplication = {
    applyUnionReturnAmount: 12.5,
    returnReasonId: 2,
    picUrlList: ['/a.jpg'],
    returnVideoUrlList: ['/b.mp4'],
  }
  const line = newReturnLine(goodsWith(3, 25, 8.33), makeReturnRecord({ ...earlierApplication, returnProduct }))
  expect(toReturnItem(line, 3)).toMatchObject({
    id: 3,
    returnId: 1,
    returnProductItemNum: 2,
    applyUnionReturnAmount: 12.5,
    returnReason: 2,
    picList: ['/a.jpg'],
    videoList: ['/b.mp4'],
  })
  expect(toReturnItem(line, 2).returnProductItemNum).toBe(0)
  // A refund without a return is recorded with 0 pieces. Editing it starts with all 3 available
  // pieces instead, but keeps the amount of 12.5.
  const uncounted = makeReturnRecord({ ...earlierApplication, returnProduct: [{ id: 3, soItemId: 7, num: 0 }] })
  expect(newReturnLine(goodsWith(3, 25, 8.33), uncounted)).toMatchObject({ num: 3, amount: 12.5 })
  const lineWithOwnAmount = { id: 3, soItemId: 7, num: 2, applyUnionReturnAmount: 4, returnRemark: '太小' }
  const withGift = makeReturnRecord({
    ...earlierApplication,
    returnProduct: [...returnProduct, { soItemId: 8, num: 1 }],
  })
  expect(newReturnLine(goodsWith(3, 25, 8.33), withGift).amount).toBe(12.5)
  // A product's own amount wins over that of the whole return, 4 instead of 12.5. The product has
  // no reason of its own, so the reason comes from the return, as a string that `toReturnItem`
  // turns back into a number.
  const ofTwo = makeReturnRecord({ ...earlierApplication, returnProduct: [{ soItemId: 8, num: 1 }, lineWithOwnAmount] })
  expect(newReturnLine(goodsWith(3, 25, 8.33), ofTwo)).toMatchObject({
    amount: 4,
    returnRemark: '太小',
    returnReason: '2',
  })
})

test('a return’s total is divided among its products to the cent if they have no amounts of their own', () => {
  // Three products worth 5 each share the 10, and the fourth is worth 0 and gets nothing. Three
  // times 3.33 would lose a cent, so one product gets 3.34.
  const rows = [1, 2, 3, 4].map((id) => ({ ...goodsWith(1, id === 4 ? 0 : 5, 5), id }))
  for (const missingAmount of [{}, { applyUnionReturnAmount: 0 }]) {
    const returnProduct = rows.map(({ id }) => ({ id, soItemId: id, num: 1, ...missingAmount }))
    const lines = newReturnLines(rows, makeReturnRecord({ applyUnionReturnAmount: 10, returnProduct }))
    expect(lines.map(({ amount }) => amount)).toEqual([3.33, 3.34, 3.33, 0])
  }
})

// A code becomes a number only if no digits are lost: '02' would lose its zero, and 20 digits are
// more than a number holds exactly. An empty code is sent as 0.
test.each([
  ['2', 2],
  ['', 0],
  ['NOT_RECEIVED', 'NOT_RECEIVED'],
  ['02', '02'],
  ['12345678901234567890', '12345678901234567890'],
])('the reason code "%s" of a return is sent as %o', (code, sent) => {
  const line = { ...newReturnLine(goodsWith(1, 5, 5)), goodsStatus: code, returnReason: code }
  expect(toReturnItem(line, 2)).toMatchObject({ goodsStatus: sent, returnReason: sent })
})

test('exchanging a free gift sends its amounts as 0 instead of leaving them out', () => {
  const worthless = toReturnFormGoods({ id: 8, availableReturnProductItemNum: 2 })
  expect(toReturnItem(newReturnLine(worthless), 4)).toMatchObject({
    applyUnionReturnAmount: 0,
    unitPrice: 0,
    maxItemNum: 2,
  })
})

const orderItem = (soItemId: number, fields: Partial<OrderItem> = {}) =>
  ({ soItemId, productItemNum: 1, supportedReturnTypes: [{ type: 1 }], ...fields }) as OrderItem
const giftItem = (soItemId: number) => orderItem(soItemId, { productSaleType: 4, supportedReturnTypes: [] })
/**
 * An earlier return of one piece that went through: its type is below exchange and its status is
 * neither refused nor revoked, so the piece counts as returned.
 */
const returnOf = (soItemId: number, fields: Partial<ReturnRecord> = {}) =>
  makeReturnRecord({ id: 9, type: 3, returnStatus: 4099, returnProduct: [{ soItemId, num: 1 }], ...fields })
/** Refund without a return. Its number of pieces is 0. */
const refundWithoutReturn: Partial<ReturnRecord> = {
  type: 2,
  returnProduct: [{ id: 1, soItemId: 2, storeMpId: 3, num: 0 }],
}

test.each<[string, OrderItem[][], number[], ReturnRecord[], number[]]>([
  [
    'with all goods of its store',
    [
      [orderItem(1), orderItem(2), giftItem(3)],
      [orderItem(4), giftItem(5)],
    ],
    [1, 2],
    [],
    [3],
  ],
  ['with the last of them', [[orderItem(1), orderItem(2), giftItem(3)]], [1], [returnOf(2)], [3]],
  ['not as long as some are kept', [[orderItem(1), orderItem(2), giftItem(3)]], [1], [], []],
  [
    'not when others stay that nobody takes back',
    [[orderItem(1), orderItem(2, { supportedReturnTypes: [] }), giftItem(3)]],
    [1],
    [],
    [],
  ],
  ['not when others were exchanged', [[orderItem(1), orderItem(2), giftItem(3)]], [1], [returnOf(2, { type: 4 })], []],
  [
    'not when only their price was put right',
    [[orderItem(1), orderItem(2), giftItem(3)]],
    [1],
    [returnOf(2, { type: 5 })],
    [],
  ],
  [
    'not when others were turned back',
    [[orderItem(1), orderItem(2), giftItem(3)]],
    [1],
    [returnOf(2, { returnStatus: 4041 })],
    [],
  ],
  ['not when some pieces came in another parcel', [[orderItem(1), giftItem(3)], [orderItem(1)]], [1], [], []],
  ['when the others were cancelled', [[orderItem(1, { itemStatus: 9000 })], [orderItem(1), giftItem(3)]], [1], [], [3]],
  [
    'not when some pieces stay',
    [[orderItem(1), orderItem(2, { productItemNum: 2 }), giftItem(3)]],
    [1],
    [returnOf(2)],
    [],
  ],
  [
    'nor when they are counted otherwise',
    [[orderItem(1), orderItem(2, { productItemNum: 2 }), giftItem(3)]],
    [1],
    [returnOf(2, { returnProduct: [{ id: 1, soItemId: 2, storeMpId: 3, returnProductItemNum: 1 }] })],
    [],
  ],
  [
    'not when a part of their money came back',
    [[orderItem(1), orderItem(2), giftItem(3)]],
    [1],
    [returnOf(2, refundWithoutReturn)],
    [],
  ],
  [
    'when all of their money came back',
    [[orderItem(1), orderItem(2, { supportedReturnTypes: [] }), giftItem(3)]],
    [1],
    [returnOf(2, refundWithoutReturn)],
    [3],
  ],
  ['not twice, when it is returned by itself', [[orderItem(1), giftItem(3)]], [1, 3], [], []],
  ['nor a second one with it', [[orderItem(1), giftItem(2), giftItem(3)]], [2], [returnOf(1)], []],
])('a gift is added to the return %s', (_, stores, chosen, returns, gifts) => {
  const lines = chosen.map((id) => newReturnLine({ ...goodsWith(1, 5, 5), id }))
  const order = { orders: stores.map((items) => ({ items })) }
  expect(giftsToReturnWith(order, lines, returns).map(({ soItemId }) => soItemId)).toEqual(gifts)
})

// The keys of the first object are return types, its values the pieces that the service counts for
// them. Type 1 concerns unsent pieces. The last two columns are the piece counts of the expected
// lines, and an empty array means no line at all.
test.each([
  ['all unsent pieces if the service doesn’t count them', { 1: undefined }, [4], []],
  ['unsent pieces only once, even if they can also be given back', { 1: 3, 3: 3 }, [3], []],
  ['sent pieces', { 2: 2, 4: 2 }, [], [2]],
  ['sent pieces if no unsent ones are left', { 1: 0, 3: 4 }, [], [4]],
  ['unsent and sent pieces separately', { 1: 1, 2: 3 }, [1], [3]],
  ['nothing if no pieces are left', { 1: 0, 2: 0 }, [], []],
])('a return offers %s', async (_, nums, unsent, sent) => {
  const supportedReturnTypes = Object.entries(nums).map(([type, availableReturnProductItemNum]) => ({
    type: Number(type),
    availableReturnProductItemNum,
  }))
  const item = orderItem(1, { productItemNum: 4, supportedReturnTypes })
  // The pieces of the order line are in two parcels. The service may send all return types of the line with each
  // parcel, or only the types for the parcel's own pieces.
  const withAllTypes = [1, 3].map((productItemNum) => ({ ...item, productItemNum }))
  const withOwnTypes = withAllTypes.map((part, index) => ({
    ...part,
    supportedReturnTypes: supportedReturnTypes.slice(index, index + 1),
  }))
  // Both forms of the response must give the same result: one line for the pieces of both parcels,
  // not one for each parcel.
  for (const parts of [withAllTypes, withOwnTypes]) {
    getDetailInfo.mockResolvedValue({ data: { orders: parts.map((part) => ({ items: [part] })) } })
    const { noShipped, shipped } = await loadReturnableLines('A1')
    const pieceCountsOf = (lines: OrderItem[]) => lines.map(({ productItemNum }) => productItemNum)
    expect([noShipped, shipped].map(pieceCountsOf)).toEqual([unsent, sent])
  }
})

test('a return of goods in two parcels leaves out the cancelled parcel', async () => {
  const received = orderItem(1, { productItemNum: 3, supportedReturnTypes: [{ type: 3 }] })
  const parts = [{ ...received, productItemNum: 1, itemStatus: 9000 }, received]
  // The cancelled parcel's single piece must neither be added to the 3 nor replace them, whichever
  // parcel comes first.
  for (const items of [parts, parts.toReversed()]) {
    getDetailInfo.mockResolvedValue({ data: { orders: [{ items }] } })
    expect(await loadReturnableLines('A1')).toMatchObject({ noShipped: [], shipped: [{ productItemNum: 3 }] })
  }
})

// A date without a time includes the whole day, so 1 May is still in time at noon, while 11:00 on
// that day has passed. 0 means that there is no deadline.
test.each([
  ['2024-05-01', false],
  ['2024-04-30', true],
  ['2024-05-01 11:00:00', true],
  [0, false],
])('if goods can be returned until %s, it is too late on 1 May at noon: %s', async (date, isLate) => {
  vi.useFakeTimers({ now: Date.parse('2024-05-01T12:00:00+08:00') })
  getDetailInfo.mockResolvedValue({ data: { orders: [], latestReturnDates: { exchange: '2099-01-01', return: date } } })
  expect((await loadReturnableLines('A1')).isTooLate).toBe(isLate)
  vi.useRealTimers()
})

// The order of the buttons counts, since `toEqual` compares arrays by position. A missing
// `sendBackStatus` acts like 0, and a missing or null `isPickUp` like 1, so 'write' is offered.
test.each([
  [{ returnStatus: 4000, type: 1 }, ['revoke', 'info', 'update']],
  [{ returnStatus: 4010, type: 3 }, ['info']],
  [{ returnStatus: 4010, type: 4, isPickUp: null }, ['info', 'write']],
  [{ returnStatus: 4030, type: 3, sendBackStatus: 0, isPickUp: 1 }, ['write', 'info']],
  [{ returnStatus: 4030, type: 3 }, ['write', 'info']],
  [{ returnStatus: 4030, type: 3, sendBackStatus: 0, isPickUp: 0 }, ['info']],
  [{ returnStatus: 4030, type: 3, sendBackStatus: 1, isPickUp: 1 }, ['info']],
  [{ returnStatus: 9000, type: 2 }, ['del', 'info', 'again']],
  [{ returnStatus: 9000, type: 5 }, ['del', 'info']],
  [{}, []],
])('a return with %j has the buttons %j', (fields, buttons) => {
  expect(returnButtonsOf(makeReturnRecord(fields))).toEqual(buttons)
  expect(returnButtonsOf(makeReturnRecord(fields), true)).toEqual(buttons.filter((button) => button !== 'info'))
})

// `lit` is the number of steps reached. With 3 of 5 reached, the return has been handled but the
// next step is open, so the step before the last is current: index 3 rather than 2. If no step is
// reached, the index is 0 and not -1.
test.each([
  { steps: [1, 2, 3, 4, 5], lit: 5, place: 4 },
  { steps: [1, 2, 3, 4, 5], lit: 3, place: 3 },
  { steps: [1, 2, 4, 6], lit: 2, place: 1 },
  { steps: [1, 2, 3], lit: 3, place: 2 },
  { steps: [1, 2], lit: 0, place: 0 },
])(
  'of a return’s steps $steps with $lit reached, the one at index $place is shown as the current one',
  ({ steps, lit, place }) => {
    const roads = steps.map((index, stepIndex) => ({ index, name: `${stepIndex}`, notes: '', light: stepIndex < lit }))
    expect(currentStepOf({ roads }).reachedIndex).toBe(place)
  },
)

test('the refund shown is the sum of its parts, even if some are missing', () => {
  const sums = { actualUnionReturnAmount: 100, actualReturnAmount: 60, freight: 8, compensatoryAmount: 5 }
  expect([refundAmountOf(makeReturnRecord(sums)), cashRefundOf(makeReturnRecord(sums))]).toEqual([113, 68])
  expect([refundAmountOf(makeReturnRecord({})), cashRefundOf(makeReturnRecord({ actualReturnAmount: 0.1 }))]).toEqual([
    0, 0.1,
  ])
  // Plain subtraction would give 4.300000000000001. Counting in whole cents gives 1450 - 1020 =
  // 430.
  expect(walletRefundOf(makeReturnRecord({ actualReturnAccountAsset: 14.5, actualReturnPointMoney: 10.2 }))).toBe(4.3)
})

// A missing part is 0 only if the other one covers all 50. With 20 in cash, 30 are unaccounted
// for, so the assets are `NaN`. If both parts are missing, both are `NaN`.
test.each([
  ['none', { actualReturnAmount: 50 }, [50, 0]],
  ['none', { actualReturnAccountAsset: 50 }, [0, 50]],
  ['unknown', { actualReturnAmount: 20 }, [20, NaN]],
  ['unknown', {}, [NaN, NaN]],
])('the missing part of a refund of 50 yuan is %s beside %o', (_, fields, parts) => {
  const refund = makeReturnRecord({ actualUnionReturnAmount: 50, ...fields })
  expect([cashRefundOf(refund), assetRefundOf(refund)]).toEqual(parts)
})
