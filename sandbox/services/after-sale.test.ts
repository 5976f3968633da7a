/*
 * These tests drive the sandbox shop through its HTTP interface: a logged-in member applies for
 * returns, other requests take the store's part and decide, and the records, balances and stock
 * are checked afterwards. Most tests begin with `addPaidOrder`, which puts an order straight into
 * the shared `orders` list and leaves its code in `code`, where the request helpers pick it up. A
 * test with two orders therefore talks about the one added last. Expected amounts in responses are
 * in yuan, while lines, bills and balances are set up in cents. Time passes only through
 * `moveClock`, so deadlines can be tested without waiting.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { app } from '../app'
import { logInMember, type Shopper } from '../testing'
import {
  balanceOf,
  cancelOrder,
  day,
  toCents,
  soldPieces,
  giftCards,
  productByName,
  sumUpSentGoods,
  hour,
  isPickingCardUsable,
  memberCoupons,
  members,
  moveClock,
  newOrderCode,
  now,
  newOrderLine,
  orders,
  orderStatus,
  parcelsOf,
  pickingCards,
  returnCases,
  storeById,
  timeText,
  type Member,
  type Order,
  type OrderLine,
} from '../world'

const path = '/oms-api/frontapi/myreverseordercenter'
let demo: Member
let code: string

beforeEach(async () => {
  demo = members[0]
})

/**
 * `paid` is what the member paid for the whole line in cents, not for one piece: 3 pieces with
 * `paid` 2500 cost about 8.33 yuan each. It is set apart from the catalogue price, so the expected
 * refunds don't depend on it. `own` is spread last and wins over both.
 */
function newPaidLine(id: number, name: string, num: number, paid: number, own: Partial<OrderLine> = {}): OrderLine {
  const product = productByName(name)
  return { ...newOrderLine(id, product, product.skus[0], num), paid, ...own }
}

/** Adds a paid order that waits for its shipment. `own` changes single fields. */
function addPaidOrder(lines: OrderLine[], own: Partial<Order> = {}) {
  // Overwrites the code that all request helpers below use, so this must run before the first
  // request about the order.
  code = newOrderCode()
  const made: Order = {
    code,
    memberId: demo.id,
    status: orderStatus.toShip,
    source: 0,
    storeId: 1001,
    lines,
    parts: [...new Set(lines.map((line) => line.storeId ?? 1001))].map((storeId) => ({ storeId, delivery: '' })),
    deliveryFee: 8,
    receiver: { name: '小满', mobile: demo.mobile, address: '上海市' },
    createdAt: now(),
    paidAt: now(),
    ...own,
  }
  // The order skips the checkout, so nothing is booked for it. A test that wants stock, coupons or
  // balances given back has to describe them itself in `bill` and `taken`.
  orders.push(made)
  return made
}

/**
 * Asks for 999 yuan by default, more than any line in these tests costs. The service cuts that
 * down to what the goods are worth, so a test that names no amount gets the full refund.
 */
const itemToReturn = (soItemId: number, returnProductItemNum: number, own: object = {}) => {
  const wanted = { soItemId, returnProductItemNum, returnReason: 1, applyUnionReturnAmount: 999 }
  return { ...wanted, ...own }
}
/**
 * Resolves to the whole response, since some tests look at `code` to see a refusal. The ids of the
 * new cases are in `data`, one for each store involved.
 */
const applyForReturn = (shopper: Shopper, type: number, ...itemList: object[]) =>
  shopper.post(`${path}/order/return/add`, { orderCode: code, type, itemList })
const loadReturnableGoods = async (shopper: Shopper, type = 1) =>
  (await shopper.get(`${path}/available/product/list`, { orderCode: code, type })).data
const loadReturnRecord = async (shopper: Shopper, id: number) =>
  (await shopper.get(`${path}/order/return/get`, { id })).data
/**
 * Plays the store's part without a member's login. The response isn't checked here, so a step that
 * the shop turns down goes unnoticed until a later expectation looks at the record.
 */
const decideOnReturn = (id: number, step: string) =>
  app.request(`http://shop.test/sandbox/returns/${id}/${step}`, { method: 'POST' })
/**
 * Acts on the order in `code`. As with the decisions on returns, a step may have no effect, which
 * the test about stopped shipments relies on.
 */
const changeOrderStatus = (step: string) =>
  app.request(`http://shop.test/sandbox/orders/${code}/${step}`, { method: 'POST' })
/**
 * The order of the steps matters: the money is paid in a second step, after the store has agreed.
 */
async function approveAndRefund(id: number) {
  await decideOnReturn(id, '同意')
  await decideOnReturn(id, '退款')
}

test('partial refunds add up to the amount paid, with the freight only once', async () => {
  const shopper = await logInMember()
  const [{ id: skuId }] = productByName('手工拉面').skus
  const takenStock = { skuId, warehouse: 310000, num: 3 }
  // The same object stays in `soldPieces`, so the test can watch its `num` fall from 3 to 0. The
  // order gets a copy in `taken.stock`, which keeps the two counts apart.
  soldPieces.push(takenStock)
  // The second line is a gift: it has no price and was paid with 0. The test never asks for it,
  // and it comes back together with the last piece of the noodles.
  const lines = [newPaidLine(1, '手工拉面', 3, 2500), newPaidLine(2, '缤纷棒棒糖', 1, 0, { price: 0, addedAs: 1800 })]
  const paid = { points: 500, commission: 0, wallet: 700 }
  const cuts = { packaging: 0, deals: 0, coupons: 0, codes: 0 }
  // The bill has to balance for the refund to be split correctly: 2500 for goods and 800 for
  // delivery make 3300, paid with 500 in points, 700 from the wallet, 300 from a gift card and
  // 1800 in cash.
  const made = addPaidOrder(lines, {
    bill: { goods: 2500, freight: 800, ...cuts, ...paid, giftCards: 300, final: 1800 },
    taken: {
      stock: [{ ...takenStock }],
      promotions: [],
      couponIds: [],
      codeIds: [],
      ...paid,
      giftCards: [{ id: 1, amount: 300 }],
    },
  })
  const ownBalances = () => [balanceOf(demo.id, 'points'), balanceOf(demo.id, 'wallet'), toCents(giftCards[0].balance)]
  // Balances are compared with this snapshot, so the test doesn't depend on what the member owned
  // at the start.
  const before = ownBalances()
  expect((await loadReturnableGoods(shopper))[0]).toMatchObject({ availableReturnProductAmount: 25, onePrice: 8.33 })

  const refundAmountsOf = (one: any) => [one.applyUnionReturnAmount, one.freight]
  const [whole] = (await applyForReturn(shopper, 1, itemToReturn(1, 3))).data
  expect(refundAmountsOf(await loadReturnRecord(shopper, whole))).toEqual([25, 8]) // refund for goods and delivery
  // Cancelling frees all three pieces again. Otherwise the next applications would be refused.
  await shopper.post(`${path}/order/return/cancel/update`, { id: whole })

  // Two of three pieces are now taken. The next request for two is refused because only one is
  // left, and after that one is taken, too, another request for one fails.
  const [two] = (await applyForReturn(shopper, 1, itemToReturn(1, 2))).data
  expect((await applyForReturn(shopper, 1, itemToReturn(1, 2))).code).not.toBe('0')
  const [one] = (await applyForReturn(shopper, 1, itemToReturn(1, 1))).data
  expect((await applyForReturn(shopper, 1, itemToReturn(1, 1))).code).not.toBe('0')
  // The last piece gets what the others leave: 2500 − 1666 = 834 cents instead of the rounded 833,
  // so no cent is lost. Its freight is shown as 8, since this case would complete the return of
  // the order.
  expect(refundAmountsOf(await loadReturnRecord(shopper, one))).toEqual([8.34, 8])
  await approveAndRefund(one)
  await approveAndRefund(two)
  // Paying the same case a second time must change nothing. If it did, the sums and balances below
  // would be too high.
  await approveAndRefund(two)

  const records = [await loadReturnRecord(shopper, two), await loadReturnRecord(shopper, one)]
  expect(records.map(({ applyUnionReturnAmount }) => applyUnionReturnAmount)).toEqual([16.66, 8.34])
  // The freight goes with the refund that is paid last. `one` was expected to include it, but
  // `two` was still unpaid at that time, so `two` gets the 8 yuan in the end.
  expect(records.map(({ freight }) => freight)).toEqual([8, 0])
  expect(records.map(({ returnProduct }) => returnProduct.map(({ num }: { num: number }) => num))).toEqual([
    [2],
    [1, 1],
  ])
  // Adds in cents and rounds, because sums of yuan such as 16.66 + 8.34 can be slightly off in
  // floating point.
  const sumInCents = (field: string) => Math.round(records.reduce((sum, one) => sum + (one[field] ?? 0) * 100, 0))
  expect(sumInCents('actualUnionReturnAmount')).toBe(2500)
  // Cash for the goods and the freight together are the 1800 cents paid in cash. The rest of the
  // 3300 went back to points, wallet and gift card, as the next line checks.
  expect(sumInCents('actualReturnAmount') + sumInCents('freight')).toBe(1800)
  expect(ownBalances().map((now, index) => now - before[index])).toEqual([500, 700, 300])
  expect(takenStock.num).toBe(0)
  expect(made.status).toBe(orderStatus.cancelled)
})

test('a gift card’s share of a refund goes back to the card, or to the wallet if the card has expired', async () => {
  const shopper = await logInMember()
  const card = giftCards.find(({ id }) => id === 2)!
  const own = { points: 0, commission: 0, wallet: 500 }
  // Of 3000 cents, 500 came from the wallet, 1500 from the gift card and 1000 were cash. Each of
  // the two lines is half of the order, so its refund is 250 to the wallet, 750 to the card and
  // 500 in cash.
  const paid = { packaging: 0, deals: 0, coupons: 0, codes: 0, ...own, giftCards: 1500, final: 1000 }
  const addOrderPaidByGiftCard = () => {
    const taken = {
      stock: [],
      promotions: [],
      couponIds: [],
      codeIds: [],
      ...own,
      giftCards: [{ id: 2, amount: 1500 }],
    }
    const lines = [newPaidLine(1, '手工拉面', 1, 1500), newPaidLine(2, '挂耳咖啡', 1, 1500)]
    return addPaidOrder(lines, { deliveryFee: 0, bill: { goods: 3000, freight: 0, ...paid }, taken })
  }
  const walletAndCardBalances = () => [balanceOf(demo.id, 'wallet'), toCents(card.balance)]
  const before = walletAndCardBalances()
  addOrderPaidByGiftCard()
  const [first] = (await applyForReturn(shopper, 1, itemToReturn(1, 1))).data
  await approveAndRefund(first)
  // The card expires between the two refunds, so the first still reaches the card and the second
  // has to go elsewhere.
  card.endTime = now()
  const [second] = (await applyForReturn(shopper, 1, itemToReturn(2, 1))).data
  await approveAndRefund(second)
  // The wallet gets 250 from each refund and the 750 that the expired card can't take, which makes
  // 1250. The card keeps the 750 from the first refund.
  expect(walletAndCardBalances().map((now, index) => now - before[index])).toEqual([500 + 750, 750])
  const refundFieldsOf = (one: any) => [one.actualReturnAmount, one.actualReturnAccountAsset, one.actualReturnGiftCard]
  // The three numbers are cash, everything that isn't cash, and the gift card's part of it. For
  // the second case the last one is null, although the 10 yuan still contain the 7.50 that were
  // moved to the wallet.
  expect(refundFieldsOf(await loadReturnRecord(shopper, first))).toEqual([5, 10, 7.5])
  expect(refundFieldsOf(await loadReturnRecord(shopper, second))).toEqual([5, 10, null])
  expect((await loadReturnRecord(shopper, second)).returnStatusRemark).toContain('¥7.50已退到钱包')

  // Cancelling a whole order follows the same rule: the card is still expired, so its full 1500
  // goes to the wallet along with the 500 paid from there. The card's balance stays where it was.
  cancelOrder(addOrderPaidByGiftCard())
  expect(walletAndCardBalances().map((now, index) => now - before[index])).toEqual([1250 + 500 + 1500, 750])
})

test('a picking card can be used again after its goods are returned, even if it has expired', async () => {
  const shopper = await logInMember()
  const card = pickingCards.find(({ code }) => code === '60010001')!
  // The card is both used and expired, so becoming usable again takes more than clearing `usedAt`.
  Object.assign(card, { usedAt: now(), endTime: now() })
  const nothing = { points: 0, commission: 0, wallet: 0 }
  const taken = { ...nothing, stock: [], promotions: [], couponIds: [], codeIds: [], giftCards: [] }
  const own = { status: orderStatus.done, doneAt: now(), deliveryFee: 0, taken: { ...taken, pickingCard: card.code } }
  addPaidOrder([newPaidLine(1, '黄油曲奇礼盒', 1, 0)], own)
  // With `goodsReturnType` 1 the member doesn't have to enter a parcel number, so the store can
  // confirm the receipt right after agreeing.
  const [id] = (await applyForReturn(shopper, 3, itemToReturn(1, 1, { goodsReturnType: 1 }))).data
  expect(isPickingCardUsable(card)).toBe(false)
  for (const step of ['同意', '收货并退款']) await decideOnReturn(id, step)
  expect(isPickingCardUsable(card)).toBe(true)
  expect((await loadReturnRecord(shopper, id)).returnStatusRemark).toBe('提货卡已退回，可以重新使用')
})

test('pieces can be returned again after their return is reduced, cancelled or refused', async () => {
  const shopper = await logInMember()
  addPaidOrder([newPaidLine(1, '手工拉面', 2, 2000)])
  const first = (await applyForReturn(shopper, 1, itemToReturn(1, 2))).data[0]
  // An open case for both pieces leaves nothing to return, and a line without free pieces is left
  // out of the list instead of being shown with 0.
  expect(await loadReturnableGoods(shopper)).toEqual([])
  const change = {
    id: first,
    orderCode: code,
    type: 1,
    itemList: [itemToReturn(1, 1, { applyUnionReturnAmount: 3.5 })],
  }
  // Changes the case from two pieces to one. The 3.5 yuan asked for are ignored, because goods
  // that haven't been sent are refunded in full: one of two pieces for 2000 cents is 10 yuan.
  expect((await shopper.post(`${path}/order/return/update`, change)).code).toBe('0')
  expect((await loadReturnRecord(shopper, first)).applyUnionReturnAmount, 'for what isn’t sent').toBe(10)
  expect((await loadReturnableGoods(shopper))[0].availableReturnProductItemNum).toBe(1)

  await shopper.post(`${path}/order/return/cancel/update`, { id: first })
  expect((await loadReturnableGoods(shopper))[0].availableReturnProductItemNum).toBe(2)
  const second = (await applyForReturn(shopper, 1, itemToReturn(1, 2))).data[0]
  await decideOnReturn(second, '拒绝')
  expect((await loadReturnableGoods(shopper))[0].availableReturnProductAmount).toBe(20)
  // Only an undecided case can be changed, so the same form that worked before is now turned down.
  expect((await shopper.post(`${path}/order/return/update`, { ...change, id: second })).code).not.toBe('0')
})

test('an open refund stops the shipment only if it is for all goods of the order', async () => {
  const shopper = await logInMember()
  const made = addPaidOrder([newPaidLine(1, '手工拉面', 1, 1000), newPaidLine(2, '挂耳咖啡', 1, 2000)])
  const [all] = (await applyForReturn(shopper, 1, itemToReturn(1, 1), itemToReturn(2, 1))).data
  // The order can't be shipped while everything in it waits for a refund, so the status has to
  // stay as it was. Cancelling the case afterwards lifts this block.
  await changeOrderStatus('发货')
  expect(made.status).toBe(orderStatus.toShip)
  await shopper.post(`${path}/order/return/cancel/update`, { id: all })

  const [some] = (await applyForReturn(shopper, 1, itemToReturn(1, 1))).data
  await changeOrderStatus('发货')
  expect(made.status).toBe(orderStatus.toReceive)
  // Shipping turns the open refund for unsent goods into a refund for sent goods, as type 1 no
  // longer fits the order.
  expect(await loadReturnRecord(shopper, some)).toMatchObject({ type: 2, returnStatus: 4000 })
  // The service accepts changes only for undecided cases, so this also shows that the shipment
  // hasn't decided the case. The member can now switch to sending the goods back.
  const change = { id: some, orderCode: code, type: 3, itemList: [itemToReturn(1, 1)] }
  expect((await shopper.post(`${path}/order/return/update`, change)).code).toBe('0')
})

test('the parcel leaves out goods that were refunded before the shipment', async () => {
  const shopper = await logInMember()
  const made = addPaidOrder([newPaidLine(1, '手工拉面', 3, 3000), newPaidLine(2, '挂耳咖啡', 1, 2000)])
  const [id] = (await applyForReturn(shopper, 1, itemToReturn(1, 1), itemToReturn(2, 1))).data
  await approveAndRefund(id)
  await changeOrderStatus('发货')
  expect(parcelsOf(made).map(({ lineIds }) => lineIds)).toEqual([[1]])
  expect(sumUpSentGoods([{ order: made }]).map(({ num }) => num)).toEqual([2])
})

test('refunding an unused service cancels its order at once', async () => {
  const shopper = await logInMember()
  // A service has nothing to ship, so its order waits in `toReceive` from the start. Type 1 must
  // still be accepted there, unlike for goods that are on their way.
  const made = addPaidOrder([newPaidLine(1, '头皮舒缓护理', 1, 16800)], { status: orderStatus.toReceive })
  await approveAndRefund((await applyForReturn(shopper, 1, itemToReturn(1, 1))).data[0])
  expect(made.status).toBe(orderStatus.cancelled)
  expect(made.cancelledAt).toBeGreaterThanOrEqual(made.createdAt)
})

test('after a refund without a return, the pieces can still be returned for the rest of the money', async () => {
  const shopper = await logInMember()
  addPaidOrder([newPaidLine(1, '印花纯棉T恤', 3, 23200)], { status: orderStatus.done, doneAt: now(), deliveryFee: 0 })
  const returnableNumAndAmount = async () => {
    const [row] = await loadReturnableGoods(shopper, 3)
    // Gives undefined if the line isn't offered at all, which is how the list shows that nothing
    // can be returned.
    return row && [row.availableReturnProductItemNum, row.availableReturnProductAmount]
  }
  // Asks for money with 0 pieces. A refused application has no `data`, hence the `?.`, and its
  // result is undefined instead of an id.
  const applyForRefundOnly = async (applyUnionReturnAmount?: number) =>
    (await applyForReturn(shopper, 2, itemToReturn(1, 0, { applyUnionReturnAmount }))).data?.[0]
  const broken = await applyForRefundOnly(77.33)
  expect([await returnableNumAndAmount(), await applyForRefundOnly(77.33)], 'as long as it isn’t decided').toEqual([
    undefined,
    undefined,
  ])
  await approveAndRefund(broken)
  expect((await loadReturnRecord(shopper, broken)).returnProduct[0].num).toBe(0)
  // The money is deducted but no piece is: 232 − 77.33 = 154.67 yuan are left for all three
  // pieces.
  expect(await returnableNumAndAmount()).toEqual([3, 154.67])

  // 154.66 is the price of two of the three pieces. Together with the earlier 77.33 that makes
  // 231.99 of 232 yuan, and the third piece is no longer offered for the cent that remains.
  const [two] = (
    await applyForReturn(shopper, 3, itemToReturn(1, 2, { goodsReturnType: 1, applyUnionReturnAmount: 154.66 }))
  ).data
  for (const step of ['同意', '收货并退款']) await decideOnReturn(two, step)
  expect(await returnableNumAndAmount()).toBeUndefined()

  addPaidOrder([newPaidLine(1, '印花纯棉T恤', 3, 23200)], { status: orderStatus.done, doneAt: now(), deliveryFee: 0 })
  // Two refunds of 100 and 132 yuan use up the whole 232, so the goods can't be returned any more,
  // even though the member still has all of them.
  for (const sum of [100, 132]) await approveAndRefund(await applyForRefundOnly(sum))
  expect(await returnableNumAndAmount()).toBeUndefined()
})

test.each([
  ['goods', 3, ['同意', '收货并退款']],
  ['money alone', 2, ['同意', '退款']],
])(
  'a coupon can be used again once its received order is refunded completely, by a return of %s',
  async (_, type, steps) => {
    const shopper = await logInMember()
    // Takes an unused coupon of the member and marks it as used, just as an order would have done.
    const coupon = memberCoupons.find(({ memberId, usedAt }) => memberId === demo.id && !usedAt)!
    coupon.usedAt = now()
    const own = { points: 0, commission: 0, wallet: 0 }
    const taken = { ...own, stock: [], promotions: [], couponIds: [coupon.id], codeIds: [], giftCards: [] }
    const done = { status: orderStatus.done, doneAt: now(), deliveryFee: 8, taken }
    // The second line was paid with 0 but has no `addedAs`, so it isn't a gift that follows the
    // other goods. It needs its own return before the order counts as completely refunded.
    addPaidOrder([newPaidLine(1, '手工拉面', 2, 2000), newPaidLine(2, '挂耳咖啡', 1, 0)], done)
    for (const [lineId, num] of [
      [1, 2],
      [2, 1],
    ]) {
      // Runs before each of the two returns. In the second round, all the money for the goods is
      // already back, and the coupon must still be used.
      expect(coupon.usedAt, 'a part of the order keeps it').toBeTruthy()
      const [id] = (await applyForReturn(shopper, type, itemToReturn(lineId, num, { goodsReturnType: 1 }))).data
      for (const step of steps) await decideOnReturn(id, step)
    }
    expect(coupon.usedAt).toBeUndefined()
  },
)

const loadOrderDetail = async (shopper: Shopper) =>
  (await shopper.get('/oms-api/frontapi/myorder/detail/get', { orderCode: code })).data
/**
 * Looks at the first line of the order only, which is enough for orders with a single line.
 */
const availableReturnTypes = async (shopper: Shopper) =>
  (await loadOrderDetail(shopper)).orders[0].items[0].supportedReturnTypes.map(({ type }: { type: number }) => type)

test('a return closes after seven days without a parcel, and these days don’t count towards the time limit for returns', async () => {
  const shopper = await logInMember()
  addPaidOrder([newPaidLine(1, '直筒牛仔裤', 1, 30000)], { status: orderStatus.done, doneAt: now() })
  moveClock(6 * day)
  for (const type of [3, 4]) {
    const [id] = (await applyForReturn(shopper, type, itemToReturn(1, 1))).data
    await decideOnReturn(id, '同意')
    // One hour before the seven days for sending the goods back are over, the case is still open.
    // No other kind of return is offered, since the only piece is taken.
    moveClock(7 * day - hour)
    const { returnStatusStr, returnCode } = await loadReturnRecord(shopper, id)
    expect([returnStatusStr, await availableReturnTypes(shopper)]).toEqual(['待寄回', []])
    // One hour past the deadline, the case has closed by itself and the piece is free again.
    // Thirteen days or more have passed since the receipt, but the days of the case don't count,
    // so all types are on offer.
    moveClock(2 * hour)
    expect(await loadReturnRecord(shopper, id)).toMatchObject({
      returnStatus: 9000,
      returnStatusStr: '已关闭',
      isPickUp: 0,
    })
    expect(await availableReturnTypes(shopper)).toEqual([2, 3, 4])
    // The company and number are valid on purpose: the service checks them first, and wrong ones
    // would be refused before the closed case is noticed.
    const shipment = { returnCode, deliveryCompanyId: 1, courierNumber: 'SF12345678' }
    expect((await shopper.post(`${path}/edit/logistics/update`, shipment)).message).toMatch('已结束')
  }
  // Without the two cases, six days had passed, and this is the seventh. The time for returns is
  // over, while exchanges are possible until the fifteenth day, which the next eight days reach.
  moveClock(day)
  expect(await availableReturnTypes(shopper), 'after seven days without a return').toEqual([4])
  const isWithinReturnTime = async (type: number) =>
    (await shopper.get(`${path}/available/date/get`, { orderCode: code, type })).data
  expect([await isWithinReturnTime(3), await isWithinReturnTime(4)]).toEqual([false, true])
  moveClock(8 * day)
  expect(await availableReturnTypes(shopper), 'after fifteen').toEqual([])
})

test('a return with broken data is left out of the list, and the others stay', async () => {
  const shopper = await logInMember()
  const { lines } = addPaidOrder([newPaidLine(1, '直筒牛仔裤', 1, 30000)])
  await applyForReturn(shopper, 1, itemToReturn(1, 1))
  const listedReturnCount = async () => (await shopper.get(`${path}/query/list`, { limit: 100 })).data.length
  // Counted beforehand, so the test only relies on one entry fewer and not on how many returns the
  // member has.
  const all = await listedReturnCount()
  const errors = vi.spyOn(console, 'error').mockReturnValue()
  // No store has this id, so building the record fails on the missing store. `console.error` is
  // silenced above because that failure is expected here.
  lines[0].storeId = 9999
  expect(await listedReturnCount()).toBe(all - 1)
  errors.mockRestore()
})

test('an open return shows in the order’s status text and stops the automatic receipt', async () => {
  const shopper = await logInMember()
  const statusDescription = async () => (await loadOrderDetail(shopper)).headerVO.statusDescribe
  addPaidOrder([newPaidLine(1, '直筒牛仔裤', 2, 30000)])
  const [unsent] = (await applyForReturn(shopper, 1, itemToReturn(1, 1))).data
  await decideOnReturn(unsent, '同意')
  expect(await statusDescription()).toMatch(/^售后处理中.*退款\/售后/)
  await decideOnReturn(unsent, '退款')
  expect(await statusDescription()).toBe('')
  await changeOrderStatus('发货')
  // The text names the time to the minute, so the seconds are cut off.
  const until = timeText(now() + 10 * day).slice(0, 16)
  expect(await statusDescription()).toBe(`${until}将自动确认收货`)

  // Nine of the ten days pass, then a return opens. Two days later the limit would be over, but an
  // open case stops the clock.
  moveClock(9 * day)
  const [id] = (await applyForReturn(shopper, 3, itemToReturn(1, 1))).data
  moveClock(2 * day)
  expect(await statusDescription()).not.toMatch('将自动确认收货')
  await decideOnReturn(id, '拒绝')
  // After the refusal the clock goes on with the one day that was left on opening the case,
  // counted from now.
  expect(await statusDescription()).toBe(`${timeText(now() + day).slice(0, 16)}将自动确认收货`)
})

test('members get a message when their return is refused, waits for the goods or is closed', async () => {
  const shopper = await logInMember()
  addPaidOrder([newPaidLine(1, '直筒牛仔裤', 1, 30000)], { status: orderStatus.done, doneAt: now() })
  // The order has a single piece, so each case must end before the next one can be opened. The
  // last one is agreed to but never sent back, and closes when the clock moves on.
  for (const [returnMode, ...steps] of [
    [0, '拒绝'],
    [1, '同意', '验货不通过'],
    [0, '同意'],
  ] as const) {
    const [id] = (await applyForReturn(shopper, 3, itemToReturn(1, 1, { goodsReturnType: returnMode }))).data
    for (const step of steps) await decideOnReturn(id, step)
  }
  moveClock(8 * day)
  const { data } = await shopper.get('/social-web/frontapi/news/message/list', { pageSize: 100 })
  const messages = data.data.filter(({ msgContent }: { msgContent: string }) => msgContent.includes('直筒牛仔裤：'))
  // Three cases lead to four messages, because the last one brings a request to send the goods and
  // later the closing. The second brings no such request, as its `goodsReturnType` is 1. Both
  // sides are sorted, since the order of the messages isn't tested.
  expect(messages.map(({ msgTitle }: { msgTitle: string }) => msgTitle).toSorted()).toEqual(
    ['审核未通过', '验货未通过', '请寄回商品', '已关闭'].toSorted(),
  )
})

test('returned goods can be neither reviewed nor invoiced, and deleting the order keeps its return and invoice', async () => {
  const shopper = await logInMember()
  const done = { status: orderStatus.done, doneAt: now(), deliveryFee: 0 }
  const made = addPaidOrder(
    [newPaidLine(1, '手工拉面', 1, 1000, { price: 10 }), newPaidLine(2, '挂耳咖啡', 1, 2000, { price: 20 })],
    done,
  )
  const deleteOrder = () => shopper.post('/oms-api/frontapi/myorder/order/delete', { orderCode: code })
  const [one] = (await applyForReturn(shopper, 3, itemToReturn(1, 1))).data
  // As long as the return is open, the order can't be deleted. The same request succeeds below,
  // once the refund is paid.
  expect((await deleteOrder()).code).not.toBe('0')
  await decideOnReturn(one, '同意')
  await shopper.post(`${path}/edit/logistics/update`, {
    returnCode: (await loadReturnRecord(shopper, one)).returnCode,
    deliveryCompanyId: 1,
    courierNumber: 'SF12345678',
  })
  await decideOnReturn(one, '收货并退款')
  // The goods cost 10 and 20 yuan, and the 10 yuan of the returned line can't be invoiced any
  // more.
  expect((await loadOrderDetail(shopper)).invoiceValue).toBe(20)
  const reviews = { orderCode: code }
  const toReview = (await shopper.get('/social-web/frontapi/mycomment/publish/goods/list', reviews)).data
  expect(toReview.map(({ soItemId }: any) => soItemId)).toEqual([2])

  expect((await deleteOrder()).code).toBe('0')
  const { data: list } = await shopper.get('/oms-api/frontapi/myorder/query/list', { itemsPerPage: 100 })
  expect(list.map(({ orderCode }: any) => orderCode)).not.toContain(made.code)
  // The invoice is requested after the deletion on purpose: the order is gone from the member's
  // list but must still be found by its code, by the invoice as well as by the return.
  const request = { invoiceType: 1, invoiceTitleType: 1, invoiceTitleContent: '小满', email: 'a@b.cn', orderCode: code }
  expect((await shopper.post('/oms-api/frontapi/myinvoice/apply/add', request)).code).toBe('0')
  const { data: invoice } = await shopper.get('/oms-api/frontapi/myinvoice/info/get', { orderCode: code })
  expect(invoice).toMatchObject({ invoiceValue: 20, itemDetails: [{ productCname: made.lines[1].name }] })
  expect((await loadReturnRecord(shopper, one)).orderCode).toBe(code)
})

test('a return of several goods keeps the reason, remark and amount of each', async () => {
  const shopper = await logInMember()
  const done = { status: orderStatus.done, doneAt: now() }
  addPaidOrder([newPaidLine(1, '手工拉面', 1, 1000), newPaidLine(2, '挂耳咖啡', 1, 2000)], done)
  // The member asks for 2.5 of 20 yuan for the second line. The first line asks for 999 and gets
  // its 10, so the case adds up to 12.5.
  const leaks = { returnReason: 2, returnRemark: '漏了', applyUnionReturnAmount: 2.5 }
  const [id] = (await applyForReturn(shopper, 3, itemToReturn(1, 1), itemToReturn(2, 1, leaks))).data
  const { returnProduct, applyUnionReturnAmount, returnReasonIdStr } = await loadReturnRecord(shopper, id)
  expect(returnProduct).toMatchObject([
    { returnReasonId: 1, applyUnionReturnAmount: 10 },
    { returnReasonId: 2, applyUnionReturnAmount: 2.5, returnRemark: '漏了' },
  ])
  expect(applyUnionReturnAmount).toBe(12.5)
  expect(returnReasonIdStr).toContain('、')
})

test('delivered goods are refunded or exchanged once they have been sent back', async () => {
  const shopper = await logInMember()
  addPaidOrder([newPaidLine(1, '直筒牛仔裤', 2, 30000)], { status: orderStatus.done, doneAt: now() })
  // Type 1 is for goods that haven't been sent, so it is refused for a received order.
  expect((await applyForReturn(shopper, 1, itemToReturn(1, 1))).code).not.toBe('0')
  const [id] = (await applyForReturn(shopper, 3, itemToReturn(1, 1))).data
  await decideOnReturn(id, '同意')
  const { returnCode, sendBackStatus } = await loadReturnRecord(shopper, id)
  expect(sendBackStatus).toBe(0)
  const shipment = { returnCode, deliveryCompanyId: 1, courierNumber: 'SF12345678' }
  expect((await shopper.post(`${path}/edit/logistics/update`, shipment)).data.sendBackStatus).toBe(1)
  await decideOnReturn(id, '收货并退款')
  // One of two pieces for 30000 cents is 150 yuan. The freight stays 0, as the other piece is
  // still with the member.
  expect(await loadReturnRecord(shopper, id)).toMatchObject({ returnStatus: 4099, actualReturnAmount: 150, freight: 0 })

  const [exchange] = (await applyForReturn(shopper, 4, itemToReturn(1, 1, { goodsReturnType: 1 }))).data
  for (const step of ['同意', '收货并换新']) await decideOnReturn(exchange, step)
  expect((await loadReturnRecord(shopper, exchange)).returnStatus).toBe(4040)
  // An exchange uses up no piece: of two, only the refunded one is gone, and the exchanged one can
  // be returned again.
  expect((await loadReturnableGoods(shopper, 3))[0].availableReturnProductItemNum).toBe(1)
})

test('a return of goods from two stores is split, and each store gets only its goods and remark', async () => {
  const shopper = await logInMember()
  const own = { status: orderStatus.done, doneAt: now() }
  const names = ['麦饭石不粘平底锅', '直筒牛仔裤']
  const stores = names.map((name) => storeById(productByName(name).storeId)!)
  addPaidOrder(
    names.map((name, index) => newPaidLine(index + 1, name, 1, 10000, { storeId: stores[index].id })),
    own,
  )
  // One request brings two ids, one for each store. The remark belongs to the first line and must
  // not show up in the other store's case.
  const ids = (await applyForReturn(shopper, 3, itemToReturn(1, 1, { returnRemark: '有划痕' }), itemToReturn(2, 1)))
    .data
  const records = await Promise.all(ids.map((id: number) => loadReturnRecord(shopper, id)))
  expect(records.map((one) => [one.consigneeName, one.returnRemark])).toEqual([
    [`${stores[0].name}售后部`, '有划痕'],
    [`${stores[1].name}售后部`, ''],
  ])
})

test('nobody can request, see or change returns of another member’s order', async () => {
  const [shopper, other] = [await logInMember(), await logInMember('13900000000')]
  addPaidOrder([newPaidLine(1, '手工拉面', 1, 1000)])
  const [id] = (await applyForReturn(shopper, 1, itemToReturn(1, 1))).data
  // The newest case is the one just added. Its code is used to show that knowing it doesn't help
  // another member.
  const { code: returnCode } = returnCases.at(-1)!
  const tries = [
    applyForReturn(other, 1, itemToReturn(1, 1)),
    other.get(`${path}/order/return/get`, { id }),
    other.get(`${path}/query/schedule/list`, { id }),
    other.post(`${path}/order/return/cancel/update`, { id }),
    other.post(`${path}/order/return/delete`, { id }),
    other.post(`${path}/edit/logistics/update`, { returnCode, deliveryCompanyId: 1, courierNumber: 'SF12345678' }),
  ]
  for (const response of await Promise.all(tries)) expect(response.code).not.toBe('0')
  expect((await other.get(`${path}/query/list`)).data).toEqual([])
  // The owner still finds the case by its code, so the refusals above aren't caused by a missing
  // case.
  expect((await shopper.get(`${path}/query/list`, { frontKeyword: returnCode })).data).toHaveLength(1)
})
