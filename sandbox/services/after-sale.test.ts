import { beforeEach, expect, test, vi } from 'vitest'
import { app } from '../app'
import { member, type Shopper } from '../testing'
import {
  balanceOf,
  cancelOrder,
  day,
  toCents,
  departures,
  giftCards,
  goodsNamed,
  goodsSent,
  hour,
  isPickable,
  memberCoupons,
  members,
  moveClock,
  newOrderCode,
  now,
  orderLine,
  orders,
  orderStatus,
  parcelsOf,
  pickingCards,
  returnCases,
  storeOf,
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

function line(id: number, name: string, num: number, paid: number, own: Partial<OrderLine> = {}): OrderLine {
  const product = goodsNamed(name)
  return { ...orderLine(id, product, product.skus[0], num), paid, ...own }
}

/** Adds a paid order that waits for its shipment. `own` changes single fields. */
function order(lines: OrderLine[], own: Partial<Order> = {}) {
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
  orders.push(made)
  return made
}

const item = (soItemId: number, returnProductItemNum: number, own: object = {}) => {
  const wanted = { soItemId, returnProductItemNum, returnReason: 1, applyUnionReturnAmount: 999 }
  return { ...wanted, ...own }
}
const apply = (shopper: Shopper, type: number, ...itemList: object[]) =>
  shopper.post(`${path}/order/return/add`, { orderCode: code, type, itemList })
const open = async (shopper: Shopper, type = 1) =>
  (await shopper.get(`${path}/available/product/list`, { orderCode: code, type })).data
const record = async (shopper: Shopper, id: number) => (await shopper.get(`${path}/order/return/get`, { id })).data
const decide = (id: number, step: string) =>
  app.request(`http://shop.test/sandbox/returns/${id}/${step}`, { method: 'POST' })
const decideOrder = (step: string) => app.request(`http://shop.test/sandbox/orders/${code}/${step}`, { method: 'POST' })
async function refund(id: number) {
  await decide(id, '同意')
  await decide(id, '退款')
}

test('partial refunds add up to the amount paid, with the freight only once', async () => {
  const shopper = await member()
  const [{ id: skuId }] = goodsNamed('手工拉面').skus
  const takenStock = { skuId, warehouse: 310000, num: 3 }
  departures.push(takenStock)
  const lines = [line(1, '手工拉面', 3, 2500), line(2, '缤纷棒棒糖', 1, 0, { price: 0, addedAs: 1800 })]
  const paid = { points: 500, commission: 0, wallet: 700 }
  const cuts = { packaging: 0, deals: 0, coupons: 0, codes: 0 }
  const made = order(lines, {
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
  const own = () => [balanceOf(demo.id, 'points'), balanceOf(demo.id, 'wallet'), toCents(giftCards[0].balance)]
  const before = own()
  expect((await open(shopper))[0]).toMatchObject({ availableReturnProductAmount: 25, onePrice: 8.33 })

  const refundOf = (one: any) => [one.applyUnionReturnAmount, one.freight]
  const [whole] = (await apply(shopper, 1, item(1, 3))).data
  expect(refundOf(await record(shopper, whole))).toEqual([25, 8]) // the amounts that will be refunded
  await shopper.post(`${path}/order/return/cancel/update`, { id: whole })

  const [two] = (await apply(shopper, 1, item(1, 2))).data
  expect((await apply(shopper, 1, item(1, 2))).code).not.toBe('0')
  const [one] = (await apply(shopper, 1, item(1, 1))).data
  expect((await apply(shopper, 1, item(1, 1))).code).not.toBe('0')
  expect(refundOf(await record(shopper, one))).toEqual([8.34, 8])
  await refund(one)
  await refund(two)
  await refund(two)

  const records = [await record(shopper, two), await record(shopper, one)]
  expect(records.map(({ applyUnionReturnAmount }) => applyUnionReturnAmount)).toEqual([16.66, 8.34])
  expect(records.map(({ freight }) => freight)).toEqual([8, 0])
  expect(records.map(({ returnProduct }) => returnProduct.map(({ num }: { num: number }) => num))).toEqual([
    [2],
    [1, 1],
  ])
  const sum = (field: string) => Math.round(records.reduce((sum, one) => sum + (one[field] ?? 0) * 100, 0))
  expect(sum('actualUnionReturnAmount')).toBe(2500)
  expect(sum('actualReturnAmount') + sum('freight')).toBe(1800)
  expect(own().map((now, index) => now - before[index])).toEqual([500, 700, 300])
  expect(takenStock.num).toBe(0)
  expect(made.status).toBe(orderStatus.cancelled)
})

test('a gift card’s share of a refund goes back to the card, or to the wallet if the card has expired', async () => {
  const shopper = await member()
  const card = giftCards.find(({ id }) => id === 2)!
  const own = { points: 0, commission: 0, wallet: 500 }
  const paid = { packaging: 0, deals: 0, coupons: 0, codes: 0, ...own, giftCards: 1500, final: 1000 }
  const buy = () => {
    const taken = {
      stock: [],
      promotions: [],
      couponIds: [],
      codeIds: [],
      ...own,
      giftCards: [{ id: 2, amount: 1500 }],
    }
    const lines = [line(1, '手工拉面', 1, 1500), line(2, '挂耳咖啡', 1, 1500)]
    return order(lines, { deliveryFee: 0, bill: { goods: 3000, freight: 0, ...paid }, taken })
  }
  const balances = () => [balanceOf(demo.id, 'wallet'), toCents(card.balance)]
  const before = balances()
  buy()
  const [first] = (await apply(shopper, 1, item(1, 1))).data
  await refund(first)
  card.endTime = now()
  const [second] = (await apply(shopper, 1, item(2, 1))).data
  await refund(second)
  expect(balances().map((now, index) => now - before[index])).toEqual([500 + 750, 750])
  const refundFieldsOf = (one: any) => [one.actualReturnAmount, one.actualReturnAccountAsset, one.actualReturnGiftCard]
  expect(refundFieldsOf(await record(shopper, first))).toEqual([5, 10, 7.5])
  expect(refundFieldsOf(await record(shopper, second))).toEqual([5, 10, null])
  expect((await record(shopper, second)).returnStatusRemark).toContain('¥7.50已退到钱包')

  cancelOrder(buy())
  expect(balances().map((now, index) => now - before[index])).toEqual([1250 + 500 + 1500, 750])
})

test('a picking card can be used again after its goods are returned, even if it has expired', async () => {
  const shopper = await member()
  const card = pickingCards.find(({ code }) => code === '60010001')!
  Object.assign(card, { usedAt: now(), endTime: now() })
  const nothing = { points: 0, commission: 0, wallet: 0 }
  const taken = { ...nothing, stock: [], promotions: [], couponIds: [], codeIds: [], giftCards: [] }
  const own = { status: orderStatus.done, doneAt: now(), deliveryFee: 0, taken: { ...taken, pickingCard: card.code } }
  order([line(1, '黄油曲奇礼盒', 1, 0)], own)
  const [id] = (await apply(shopper, 3, item(1, 1, { goodsReturnType: 1 }))).data
  expect(isPickable(card)).toBe(false)
  for (const step of ['同意', '收货并退款']) await decide(id, step)
  expect(isPickable(card)).toBe(true)
  expect((await record(shopper, id)).returnStatusRemark).toBe('提货卡已退回，可以重新使用')
})

test('pieces can be returned again after their return is reduced, cancelled or refused', async () => {
  const shopper = await member()
  order([line(1, '手工拉面', 2, 2000)])
  const first = (await apply(shopper, 1, item(1, 2))).data[0]
  expect(await open(shopper)).toEqual([])
  const change = { id: first, orderCode: code, type: 1, itemList: [item(1, 1, { applyUnionReturnAmount: 3.5 })] }
  expect((await shopper.post(`${path}/order/return/update`, change)).code).toBe('0')
  expect((await record(shopper, first)).applyUnionReturnAmount, 'for what isn’t sent').toBe(10)
  expect((await open(shopper))[0].availableReturnProductItemNum).toBe(1)

  await shopper.post(`${path}/order/return/cancel/update`, { id: first })
  expect((await open(shopper))[0].availableReturnProductItemNum).toBe(2)
  const second = (await apply(shopper, 1, item(1, 2))).data[0]
  await decide(second, '拒绝')
  expect((await open(shopper))[0].availableReturnProductAmount).toBe(20)
  expect((await shopper.post(`${path}/order/return/update`, { ...change, id: second })).code).not.toBe('0')
})

test('an open refund stops the shipment only if it is for all goods of the order', async () => {
  const shopper = await member()
  const made = order([line(1, '手工拉面', 1, 1000), line(2, '挂耳咖啡', 1, 2000)])
  const [all] = (await apply(shopper, 1, item(1, 1), item(2, 1))).data
  await decideOrder('发货')
  expect(made.status).toBe(orderStatus.toShip)
  await shopper.post(`${path}/order/return/cancel/update`, { id: all })

  const [some] = (await apply(shopper, 1, item(1, 1))).data
  await decideOrder('发货')
  expect(made.status).toBe(orderStatus.toReceive)
  expect(await record(shopper, some)).toMatchObject({ type: 2, returnStatus: 4000 })
  const change = { id: some, orderCode: code, type: 3, itemList: [item(1, 1)] }
  expect((await shopper.post(`${path}/order/return/update`, change)).code).toBe('0')
})

test('the parcel leaves out goods that were refunded before the shipment', async () => {
  const shopper = await member()
  const made = order([line(1, '手工拉面', 3, 3000), line(2, '挂耳咖啡', 1, 2000)])
  const [id] = (await apply(shopper, 1, item(1, 1), item(2, 1))).data
  await refund(id)
  await decideOrder('发货')
  expect(parcelsOf(made).map(({ lineIds }) => lineIds)).toEqual([[1]])
  expect(goodsSent([{ order: made }]).map(({ num }) => num)).toEqual([2])
})

test('refunding an unused service cancels its order at once', async () => {
  const shopper = await member()
  const made = order([line(1, '头皮舒缓护理', 1, 16800)], { status: orderStatus.toReceive })
  await refund((await apply(shopper, 1, item(1, 1))).data[0])
  expect(made.status).toBe(orderStatus.cancelled)
  expect(made.cancelledAt).toBeGreaterThanOrEqual(made.createdAt)
})

test('after a refund without a return, the pieces can still be returned for the rest of the money', async () => {
  const shopper = await member()
  order([line(1, '印花纯棉T恤', 3, 23200)], { status: orderStatus.done, doneAt: now(), deliveryFee: 0 })
  const left = async () => {
    const [row] = await open(shopper, 3)
    return row && [row.availableReturnProductItemNum, row.availableReturnProductAmount]
  }
  const applyForRefundOnly = async (applyUnionReturnAmount?: number) =>
    (await apply(shopper, 2, item(1, 0, { applyUnionReturnAmount }))).data?.[0]
  const broken = await applyForRefundOnly(77.33)
  expect([await left(), await applyForRefundOnly(77.33)], 'as long as it isn’t decided').toEqual([undefined, undefined])
  await refund(broken)
  expect((await record(shopper, broken)).returnProduct[0].num).toBe(0)
  expect(await left()).toEqual([3, 154.67])

  const [two] = (await apply(shopper, 3, item(1, 2, { goodsReturnType: 1, applyUnionReturnAmount: 154.66 }))).data
  for (const step of ['同意', '收货并退款']) await decide(two, step)
  expect(await left()).toBeUndefined()

  order([line(1, '印花纯棉T恤', 3, 23200)], { status: orderStatus.done, doneAt: now(), deliveryFee: 0 })
  for (const sum of [100, 132]) await refund(await applyForRefundOnly(sum))
  expect(await left()).toBeUndefined()
})

test.each([
  ['goods', 3, ['同意', '收货并退款']],
  ['money alone', 2, ['同意', '退款']],
])(
  'a coupon can be used again once its received order is refunded completely, by a return of %s',
  async (_, type, steps) => {
    const shopper = await member()
    const coupon = memberCoupons.find(({ memberId, usedAt }) => memberId === demo.id && !usedAt)!
    coupon.usedAt = now()
    const own = { points: 0, commission: 0, wallet: 0 }
    const taken = { ...own, stock: [], promotions: [], couponIds: [coupon.id], codeIds: [], giftCards: [] }
    const done = { status: orderStatus.done, doneAt: now(), deliveryFee: 8, taken }
    order([line(1, '手工拉面', 2, 2000), line(2, '挂耳咖啡', 1, 0)], done)
    for (const [lineId, num] of [
      [1, 2],
      [2, 1],
    ]) {
      expect(coupon.usedAt, 'a part of the order keeps it').toBeTruthy()
      const [id] = (await apply(shopper, type, item(lineId, num, { goodsReturnType: 1 }))).data
      for (const step of steps) await decide(id, step)
    }
    expect(coupon.usedAt).toBeUndefined()
  },
)

const detail = async (shopper: Shopper) =>
  (await shopper.get('/oms-api/frontapi/myorder/detail/get', { orderCode: code })).data
const availableReturnTypes = async (shopper: Shopper) =>
  (await detail(shopper)).orders[0].items[0].supportedReturnTypes.map(({ type }: { type: number }) => type)

test('a return closes after seven days without a parcel, and these days don’t count towards the time limit for returns', async () => {
  const shopper = await member()
  order([line(1, '直筒牛仔裤', 1, 30000)], { status: orderStatus.done, doneAt: now() })
  moveClock(6 * day)
  for (const type of [3, 4]) {
    const [id] = (await apply(shopper, type, item(1, 1))).data
    await decide(id, '同意')
    moveClock(7 * day - hour)
    const { returnStatusStr, returnCode } = await record(shopper, id)
    expect([returnStatusStr, await availableReturnTypes(shopper)]).toEqual(['待寄回', []])
    moveClock(2 * hour)
    expect(await record(shopper, id)).toMatchObject({ returnStatus: 9000, returnStatusStr: '已关闭', isPickUp: 0 })
    expect(await availableReturnTypes(shopper)).toEqual([2, 3, 4])
    const shipment = { returnCode, deliveryCompanyId: 1, courierNumber: 'SF12345678' }
    expect((await shopper.post(`${path}/edit/logistics/update`, shipment)).message).toMatch('已结束')
  }
  moveClock(day)
  expect(await availableReturnTypes(shopper), 'after seven days without a return').toEqual([4])
  const isInTime = async (type: number) =>
    (await shopper.get(`${path}/available/date/get`, { orderCode: code, type })).data
  expect([await isInTime(3), await isInTime(4)]).toEqual([false, true])
  moveClock(8 * day)
  expect(await availableReturnTypes(shopper), 'after fifteen').toEqual([])
})

test('a return with broken data is left out of the list, and the others stay', async () => {
  const shopper = await member()
  const { lines } = order([line(1, '直筒牛仔裤', 1, 30000)])
  await apply(shopper, 1, item(1, 1))
  const listed = async () => (await shopper.get(`${path}/query/list`, { limit: 100 })).data.length
  const all = await listed()
  const errors = vi.spyOn(console, 'error').mockReturnValue()
  lines[0].storeId = 9999
  expect(await listed()).toBe(all - 1)
  errors.mockRestore()
})

test('an open return shows in the order’s status text and stops the automatic receipt', async () => {
  const shopper = await member()
  const statusDescription = async () => (await detail(shopper)).headerVO.statusDescribe
  order([line(1, '直筒牛仔裤', 2, 30000)])
  const [unsent] = (await apply(shopper, 1, item(1, 1))).data
  await decide(unsent, '同意')
  expect(await statusDescription()).toMatch(/^售后处理中.*退款\/售后/)
  await decide(unsent, '退款')
  expect(await statusDescription()).toBe('')
  await decideOrder('发货')
  const until = timeText(now() + 10 * day).slice(0, 16)
  expect(await statusDescription()).toBe(`${until}将自动确认收货`)

  moveClock(9 * day)
  const [id] = (await apply(shopper, 3, item(1, 1))).data
  moveClock(2 * day)
  expect(await statusDescription()).not.toMatch('将自动确认收货')
  await decide(id, '拒绝')
  expect(await statusDescription()).toBe(`${timeText(now() + day).slice(0, 16)}将自动确认收货`)
})

test('members get a message when their return is refused, waits for the goods or is closed', async () => {
  const shopper = await member()
  order([line(1, '直筒牛仔裤', 1, 30000)], { status: orderStatus.done, doneAt: now() })
  for (const [returnMode, ...steps] of [
    [0, '拒绝'],
    [1, '同意', '验货不通过'],
    [0, '同意'],
  ] as const) {
    const [id] = (await apply(shopper, 3, item(1, 1, { goodsReturnType: returnMode }))).data
    for (const step of steps) await decide(id, step)
  }
  moveClock(8 * day)
  const { data } = await shopper.get('/social-web/frontapi/news/message/list', { pageSize: 100 })
  const messages = data.data.filter(({ msgContent }: { msgContent: string }) => msgContent.includes('直筒牛仔裤：'))
  expect(messages.map(({ msgTitle }: { msgTitle: string }) => msgTitle).toSorted()).toEqual(
    ['审核未通过', '验货未通过', '请寄回商品', '已关闭'].toSorted(),
  )
})

test('returned goods can be neither reviewed nor invoiced, and deleting the order keeps its return and invoice', async () => {
  const shopper = await member()
  const done = { status: orderStatus.done, doneAt: now(), deliveryFee: 0 }
  const made = order([line(1, '手工拉面', 1, 1000, { price: 10 }), line(2, '挂耳咖啡', 1, 2000, { price: 20 })], done)
  const remove = () => shopper.post('/oms-api/frontapi/myorder/order/delete', { orderCode: code })
  const [one] = (await apply(shopper, 3, item(1, 1))).data
  expect((await remove()).code).not.toBe('0')
  await decide(one, '同意')
  await shopper.post(`${path}/edit/logistics/update`, {
    returnCode: (await record(shopper, one)).returnCode,
    deliveryCompanyId: 1,
    courierNumber: 'SF12345678',
  })
  await decide(one, '收货并退款')
  expect((await detail(shopper)).invoiceValue).toBe(20)
  const reviews = { orderCode: code }
  const toReview = (await shopper.get('/social-web/frontapi/mycomment/publish/goods/list', reviews)).data
  expect(toReview.map(({ soItemId }: any) => soItemId)).toEqual([2])

  expect((await remove()).code).toBe('0')
  const { data: list } = await shopper.get('/oms-api/frontapi/myorder/query/list', { itemsPerPage: 100 })
  expect(list.map(({ orderCode }: any) => orderCode)).not.toContain(made.code)
  const request = { invoiceType: 1, invoiceTitleType: 1, invoiceTitleContent: '小满', email: 'a@b.cn', orderCode: code }
  expect((await shopper.post('/oms-api/frontapi/myinvoice/apply/add', request)).code).toBe('0')
  const { data: invoice } = await shopper.get('/oms-api/frontapi/myinvoice/info/get', { orderCode: code })
  expect(invoice).toMatchObject({ invoiceValue: 20, itemDetails: [{ productCname: made.lines[1].name }] })
  expect((await record(shopper, one)).orderCode).toBe(code)
})

test('a return of several goods keeps the reason, remark and amount of each', async () => {
  const shopper = await member()
  const done = { status: orderStatus.done, doneAt: now() }
  order([line(1, '手工拉面', 1, 1000), line(2, '挂耳咖啡', 1, 2000)], done)
  const leaks = { returnReason: 2, returnRemark: '漏了', applyUnionReturnAmount: 2.5 }
  const [id] = (await apply(shopper, 3, item(1, 1), item(2, 1, leaks))).data
  const { returnProduct, applyUnionReturnAmount, returnReasonIdStr } = await record(shopper, id)
  expect(returnProduct).toMatchObject([
    { returnReasonId: 1, applyUnionReturnAmount: 10 },
    { returnReasonId: 2, applyUnionReturnAmount: 2.5, returnRemark: '漏了' },
  ])
  expect(applyUnionReturnAmount).toBe(12.5)
  expect(returnReasonIdStr).toContain('、')
})

test('delivered goods are refunded or exchanged once they have been sent back', async () => {
  const shopper = await member()
  order([line(1, '直筒牛仔裤', 2, 30000)], { status: orderStatus.done, doneAt: now() })
  expect((await apply(shopper, 1, item(1, 1))).code).not.toBe('0')
  const [id] = (await apply(shopper, 3, item(1, 1))).data
  await decide(id, '同意')
  const { returnCode, sendBackStatus } = await record(shopper, id)
  expect(sendBackStatus).toBe(0)
  const shipment = { returnCode, deliveryCompanyId: 1, courierNumber: 'SF12345678' }
  expect((await shopper.post(`${path}/edit/logistics/update`, shipment)).data.sendBackStatus).toBe(1)
  await decide(id, '收货并退款')
  expect(await record(shopper, id)).toMatchObject({ returnStatus: 4099, actualReturnAmount: 150, freight: 0 })

  const [exchange] = (await apply(shopper, 4, item(1, 1, { goodsReturnType: 1 }))).data
  for (const step of ['同意', '收货并换新']) await decide(exchange, step)
  expect((await record(shopper, exchange)).returnStatus).toBe(4040)
  expect((await open(shopper, 3))[0].availableReturnProductItemNum).toBe(1)
})

test('a return of goods from two stores is split, and each store gets only its goods and remark', async () => {
  const shopper = await member()
  const own = { status: orderStatus.done, doneAt: now() }
  const names = ['麦饭石不粘平底锅', '直筒牛仔裤']
  const stores = names.map((name) => storeOf(goodsNamed(name).storeId)!)
  order(
    names.map((name, index) => line(index + 1, name, 1, 10000, { storeId: stores[index].id })),
    own,
  )
  const ids = (await apply(shopper, 3, item(1, 1, { returnRemark: '有划痕' }), item(2, 1))).data
  const records = await Promise.all(ids.map((id: number) => record(shopper, id)))
  expect(records.map((one) => [one.consigneeName, one.returnRemark])).toEqual([
    [`${stores[0].name}售后部`, '有划痕'],
    [`${stores[1].name}售后部`, ''],
  ])
})

test('nobody can request, see or change returns of another member’s order', async () => {
  const [shopper, other] = [await member(), await member('13900000000')]
  order([line(1, '手工拉面', 1, 1000)])
  const [id] = (await apply(shopper, 1, item(1, 1))).data
  const { code: returnCode } = returnCases.at(-1)!
  const tries = [
    apply(other, 1, item(1, 1)),
    other.get(`${path}/order/return/get`, { id }),
    other.get(`${path}/query/schedule/list`, { id }),
    other.post(`${path}/order/return/cancel/update`, { id }),
    other.post(`${path}/order/return/delete`, { id }),
    other.post(`${path}/edit/logistics/update`, { returnCode, deliveryCompanyId: 1, courierNumber: 'SF12345678' }),
  ]
  for (const response of await Promise.all(tries)) expect(response.code).not.toBe('0')
  expect((await other.get(`${path}/query/list`)).data).toEqual([])
  expect((await shopper.get(`${path}/query/list`, { frontKeyword: returnCode })).data).toHaveLength(1)
})
