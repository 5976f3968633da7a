import { describe, expect, test } from 'vitest'
import type { CartInfo } from '@/api/cart'
import { bargainStatuses, collageStatuses } from '@/api/codes/promotion'
import { app } from '../app'
import { encrypted, join, member, origin, setPayPassword, type Shopper } from '../testing'
import {
  accountOf,
  addTransaction,
  addCoupon,
  addresses,
  balanceOf,
  bargains,
  bargainStatus,
  buyingGroups,
  campaigns,
  cancelOrder,
  commissionPercent,
  cartExtras,
  canCancel,
  cartLines,
  combosOf,
  cutBargain,
  day,
  dealOf,
  departures,
  draws,
  finishOrder,
  giftCards,
  goodsNamed,
  goodsOf,
  groupOffers,
  groupons,
  groupStatus,
  hour,
  lotteries,
  members,
  minute,
  moveClock,
  nearbyProducts,
  now,
  openCaptainGroup,
  orderOf,
  orders,
  orderStatus,
  paymentAmount,
  priceOf,
  products,
  promotionUses,
  showcase,
  subtractFromStock,
  timeText,
  toCents,
} from '../world'

const path = '/frontier-trade-web/frontapi/checkout'
const cashier = '/frontier-trade-web/frontapi/cashier'
const digits = '135790'

const skuOf = (name: string) => goodsNamed(name).skus[0].id
const only = (name: string, num = 1) => ({ mpList: [{ storeMpId: skuOf(name), num }] })
const [pan, trousers] = ['麦饭石不粘平底锅', '直筒牛仔裤'].map(skuOf)

const open = (shopper: Shopper, storeMpId: unknown = pan, own: object = {}) =>
  shopper.post(`${path}/initorder/post`, { businessType: 10, mpList: [{ storeMpId, num: 1 }], ...own })
const change = (shopper: Shopper, what: string, sessionId: string, fields: object) =>
  shopper.post(`${path}/${what}/update`, { sessionId, ...fields })
const submit = (shopper: Shopper, sessionId: string, sign?: string) =>
  shopper.post(`${path}/submitorder/post`, { sessionId, sign })
const prove = async (shopper: Shopper, sessionId?: string) =>
  (
    await shopper.post('/membra-web/frontapi/verifi/paypassword/validate/get', {
      password: await encrypted(digits),
      sessionId,
    })
  ).data.sign
const addToCart = (shopper: Shopper, storeMpId: number, num = 1) =>
  shopper.post('/frontier-trade-web/frontapi/cart/add/update', { detail: { storeMpId, num } })

async function payAs(shopper: Shopper, orderCode: string, outcome: string): Promise<string> {
  const returnUrl = `${origin}/#/order-confirm/cashier?orderCode=${orderCode}`
  const { data } = await shopper.post(`${cashier}/pay/add`, { orderCode, paymentConfigId: 1, returnUrl })
  const page = new URL(data.paymentMessage.od)
  const body = new URLSearchParams({ ...Object.fromEntries(page.searchParams), outcome }).toString()
  const headers = { 'content-type': 'application/x-www-form-urlencoded' }
  const back = await app.request(page.href, { method: 'POST', body, headers })
  expect(back.headers.get('location')).toBe(returnUrl)
  return data.orderCodeInner
}
const statusOf = async (shopper: Shopper, orderCode: string, opayOrderCode?: string) => {
  const data = JSON.stringify({ data: { orderCode, opayOrderCode } })
  return (await shopper.post(`${cashier}/result/get`, { data })).data?.payStatus
}

test('cart lines and order lines save the live room only for goods that it shows', async () => {
  const shopper = await member()
  const apple = skuOf('青王林苹果')
  const add = (storeMpId: number, liveId: number) =>
    shopper.post('/frontier-trade-web/frontapi/cart/add/update', { detail: { storeMpId, num: 1, liveId } })
  await add(apple, 8001)
  await add(pan, 8001)
  const cart = (await shopper.get('/frontier-trade-web/frontapi/cart/info/list', { businessType: 1 })).data
  const items = cart.cartStoreList.flatMap(({ cartStoreHermesList }: any) =>
    cartStoreHermesList.flatMap(({ itemList }: any) => itemList),
  )
  expect(Object.fromEntries(items.map((item: any) => [item.storeMpId, item.liveId]))).toEqual({ [apple]: 8001 })

  const soldIn = async (record: any) =>
    orderOf((await submit(shopper, record.sessionId)).data.orderCode)!.lines.map(({ skuId, liveId }) => [skuId, liveId])
  expect(await soldIn((await open(shopper, undefined, { businessType: 1, mpList: undefined })).data)).toEqual([
    [apple, 8001],
    [pan, undefined],
  ])
  const mpList = [{ storeMpId: apple, num: 1, liveId: '8001' }]
  expect(await soldIn((await open(shopper, apple, { mpList })).data)).toEqual([[apple, 8001]])
})

test('an order is paid only once the payment provider has confirmed its payment', async () => {
  const shopper = await member()
  const record = (await open(shopper)).data
  const { orderCode, orderAmount } = (await submit(shopper, record.sessionId)).data
  const other = (await submit(shopper, (await open(shopper)).data.sessionId)).data.orderCode
  expect(orderAmount).toBe(record.finalAmount)
  expect((await shopper.post(`${cashier}/gateway/get`, { orderCode })).data.orderAmount).toBe(orderAmount)

  const cancelled = await payAs(shopper, orderCode, 'cancel')
  expect(await statusOf(shopper, orderCode, cancelled)).toBe(1)
  const paid = await payAs(shopper, orderCode, 'success')
  expect(await statusOf(shopper, orderCode, paid)).toBe(2)
  expect(await statusOf(shopper, other, paid)).toBe(1)
  expect((await shopper.post(`${cashier}/gateway/get`, { orderCode })).data.orderAmount).toBe(0)
  expect((await (await member('13900000000')).post(`${cashier}/gateway/get`, { orderCode })).code).not.toBe('0')
  expect((await shopper.post('/payment-web/notice', { trxstatus: '0000' })).message).toBe('支付请求已失效')
})

test('the checkout’s amounts add up to the cent, in total and over all stores', async () => {
  const shopper = await member()
  const [candy] = goodsNamed('缤纷棒棒糖').skus
  const { price } = candy
  candy.price = 3.33
  const mpList = [
    { storeMpId: candy.id, num: 3 },
    { storeMpId: trousers, num: 2 },
    { storeMpId: pan, num: 1 },
  ]
  const { sessionId } = (await open(shopper, undefined, { mpList })).data
  await change(shopper, 'user/referral', sessionId, { userReferralIdList: [1] })
  await change(shopper, 'user/giftcard', sessionId, { giftCardIdList: [2] })
  await change(shopper, 'user/wallet', sessionId, { checked: 1 })
  const { data } = await change(shopper, 'user/point', sessionId, { checked: 1 })
  candy.price = price

  const sum = (list: any[], of: (one: any) => number) => list.reduce((total, one) => total + toCents(of(one)), 0)
  const taken = [
    data.hermesAmount,
    data.couponShare,
    data.referralShare,
    data.pointShare.usedMoney,
    data.commissionAmount,
    data.walletAmount,
    data.giftCardAmount,
  ]
  expect(taken.filter(Boolean).length).toBeGreaterThan(4)
  expect(toCents(data.finalAmount)).toBe(
    toCents(data.totalAmount) + toCents(data.freightAmount) + toCents(data.packageAmount) - sum(taken, (yuan) => yuan),
  )
  expect(sum(data.children, ({ finalAmount }) => finalAmount)).toBe(toCents(data.finalAmount))
  expect(data.children[0].mpList[0]).toMatchObject({ num: 3 })
  expect(data.children.map(({ mpList }: any) => mpList.length)).toEqual([1, 1, 1])
})

/** Number of disturbed checkouts in this test. Set CHECKOUTS=10000 for a long run. */
const checkoutCount = Number(process.env.CHECKOUTS ?? 40)

test(
  'a checkout places one order, even if it is submitted three times at once and again later',
  { timeout: 1_800_000 },
  async () => {
    const shopper = await member()
    await setPayPassword(shopper, members[0].mobile, digits)
    const goods = ['洗碗海绵擦', '鸡翅木筷子', '玻璃密封罐'].map(skuOf)
    const [{ id }] = members
    const before = orders.length
    addTransaction({ memberId: id, account: 'points', move: 'earn', amount: 10_000_000, reason: '活动奖励' })
    const points = balanceOf(id, 'points')
    const codes = new Set<string>()
    for (let round = 0; round < checkoutCount; round++) {
      // Puts back the stock that earlier rounds have taken.
      departures.length = 0
      const storeMpId = goods[round % goods.length]
      const { sessionId } = (await open(shopper, storeMpId)).data
      const usesPoints = round % 2
      if (usesPoints) await change(shopper, 'user/point', sessionId, { checked: 1 })
      const sign = usesPoints ? await prove(shopper, sessionId) : undefined
      // Submits the order three times at once, and changes its note in between. Then the app is opened again and submits
      // the order once more, as after a lost response.
      const taps = await Promise.all([
        submit(shopper, sessionId, sign),
        submit(shopper, sessionId, sign),
        change(shopper, 'user/remark', sessionId, { note: 'x' }),
        submit(shopper, sessionId, sign),
      ])
      const again = await open(shopper, storeMpId, { sessionId })
      const last = await submit(shopper, sessionId)
      for (const { data } of [taps[0], taps[1], taps[3], last]) codes.add(data.orderCode)
      expect(again).toMatchObject({ code: '130029', data: { orderCode: last.data.orderCode } })
      expect(departures.reduce((total, { num }) => total + num, 0)).toBe(1)
    }
    expect(codes.size).toBe(checkoutCount)
    expect(orders.length - before).toBe(checkoutCount)
    const spent = orders.slice(before).reduce((total, { taken }) => total + (taken?.points ?? 0), 0)
    expect(spent).toBeGreaterThan(0)
    expect(balanceOf(id, 'points')).toBe(points - spent)
  },
)

describe('the cart', () => {
  test('can be bought only once, even if two checkouts are open', async () => {
    const shopper = await member()
    await addToCart(shopper, pan)
    await addToCart(shopper, trousers, 2)
    const cart = (await shopper.get('/frontier-trade-web/frontapi/cart/info/list', { regionCode: 310115 })).data
    const [first, second] = [
      await open(shopper, undefined, { businessType: 1, mpList: undefined }),
      await open(shopper, undefined, { businessType: 1, mpList: undefined }),
    ]
    expect(first.data.num).toBe(cart.cartSummary.totalNum)
    expect(first.data.finalAmount).toBe(cart.cartSummary.totalAmount)
    expect((await submit(shopper, first.data.sessionId)).code).toBe('0')
    expect(cartLines).toHaveLength(0)
    expect((await submit(shopper, second.data.sessionId)).code).toBe('130029')
  })
})

test('an order that is cancelled or stays unpaid gives back its points, money, coupon and stock', async () => {
  const shopper = await member()
  await setPayPassword(shopper, members[0].mobile, digits)
  const summary = async () => [
    (await shopper.get('/membra-web/frontapi/mywallet/detail/get')).data,
    (await shopper.get('/social-web/frontapi/searchresult/mp/pricestock/list', { ids: pan })).data[0].stockNum,
  ]
  const before = await summary()
  const buy = async (num: number) => {
    const { sessionId } = (await open(shopper, undefined, { mpList: [{ storeMpId: pan, num }] })).data
    for (const asset of ['point', 'wallet', 'commission'])
      await change(shopper, `user/${asset}`, sessionId, { checked: 1 })
    const { orderCode } = (await submit(shopper, sessionId, await prove(shopper))).data
    const after = await summary()
    expect(after[0].integration).toBeLessThan(before[0].integration)
    expect(after[0].wallet).toBeLessThan(before[0].wallet)
    expect(after[0].discountCouponNum).toBe(before[0].discountCouponNum - 1)
    expect(after[1]).toBe(before[1] - num)
    return orderCode
  }
  const cancelled = { orderCode: await buy(5), orderCancelReasonId: 1 }
  for (const _ of 'twice') await shopper.post('/oms-api/frontapi/myorder/order/cancel/update', cancelled)
  expect(await summary()).toEqual(before)
  await buy(5)
  moveClock(31 * minute)
  expect(await summary()).toEqual(before)
})

test('paying with points, wallet or gift card needs the pay password for exactly this amount', async () => {
  const shopper = await member()
  await setPayPassword(shopper, members[0].mobile, digits)
  const { sessionId } = (await open(shopper)).data
  await change(shopper, 'user/point', sessionId, { checked: 1 })
  const sign = await prove(shopper)
  await change(shopper, 'user/wallet', sessionId, { checked: 1 })
  for (const tried of [undefined, 'forged', sign]) expect((await submit(shopper, sessionId, tried)).code).toBe('280095')
  const fresh = await prove(shopper)
  expect((await submit(shopper, sessionId, fresh)).code).toBe('0')

  const next = (await open(shopper)).data.sessionId
  await change(shopper, 'user/giftcard', next, { giftCardIdList: [2] })
  expect((await submit(shopper, next, fresh)).code).toBe('280095')
})

test('the checkout refuses addresses and coupons of other members, and coupons that exclude each other', async () => {
  const shopper = await member()
  const { sessionId, receiveAddress, couponShareList } = (await open(shopper)).data
  const foreign = addresses.push({ ...addresses[0], id: 900, memberId: 10002 }) && 900
  const coupon = (userCouponIdList: number[]) => change(shopper, 'user/coupon', sessionId, { userCouponIdList })
  expect((await change(shopper, 'user/address', sessionId, { receiverId: foreign })).code).not.toBe('0')
  expect((await open(shopper, pan, { userAddressId: foreign })).data.receiveAddress.id).toBe(receiveAddress.id)
  expect((await coupon([1, 4])).code).not.toBe('0')
  expect((await coupon([777])).code).not.toBe('0')
  expect((await change(shopper, 'user/referral', sessionId, { userReferralIdList: [777] })).code).not.toBe('0')
  expect((await change(await member('13900000000'), 'user/remark', sessionId, {})).code).toBe('280094')
  expect((await coupon([])).data).toMatchObject({ couponShare: 0, couponShareList: [] })
  expect(couponShareList).toHaveLength(1)
})

test('each store of an order has its own delivery mode, and the order shows the chosen pickup point', async () => {
  const shopper = await member()
  const mpList = [pan, trousers].map((storeMpId) => ({ storeMpId, num: 1 }))
  const { sessionId, children } = (await open(shopper, undefined, { mpList })).data
  const [first, second] = children
  const { code, pickupAddressList } = second.deliveryList.find((option: any) => option.pickupAddressList)
  const [point] = pickupAddressList
  const delivery = (fields: object) =>
    change(shopper, 'user/delivery', sessionId, { orderId: second.orderId, code, ...fields })
  expect((await delivery({})).code).not.toBe('0')
  const changed = (await delivery({ pickupAddressId: point.id })).data
  expect(changed.children[0].deliveryMode).toEqual(first.deliveryMode)
  expect(changed.children[1].deliveryMode.pickupAddress).toEqual(point)
  const { orderCode } = (await submit(shopper, sessionId)).data
  const { orders } = (await shopper.get('/oms-api/frontapi/myorder/detail/get', { orderCode })).data
  expect(orders.map(({ orderCommunityGroupon }: any) => orderCommunityGroupon?.detailAddress)).toEqual([
    undefined,
    point.detailAddress,
  ])
})

test('an order to pick up in a store needs a pickup time and a mobile number', async () => {
  const shopper = await member()
  const sku = nearbyProducts.find(({ skus: [sku] }) => sku.price > 45)!.skus[0]
  const address = { userAddressId: 1 }
  const record = (await open(shopper, sku.id, address)).data
  expect(record.consolidatedSettlement).toBeFalsy()
  const inStore = record.deliveryList.find(({ code }: any) => code === '24')
  const delivery = (fields: object) =>
    change(shopper, 'user/delivery', record.sessionId, { orderId: record.orderId, code: '24', ...fields })
  expect((await delivery({ pickupMobile: '13812345678' })).data.deliveryMode.pickupMobile).toBe('13812345678')
  expect((await submit(shopper, record.sessionId)).message).toBe('请选择自提时间')
  const [{ estimateDate, estimateTimeList }] = inStore.estimateDateTimeList
  await delivery({ pickupMobile: '' })
  const chosen = await delivery({ estimateDate, estimateStartTime: estimateTimeList[0].beginTime })
  expect(chosen.data.deliveryMode).toMatchObject({ estimateDate, pickupMobile: '' })
  expect((await submit(shopper, record.sessionId)).message).toBe('请输入正确的提货电话')
  await delivery({ estimateDate, estimateStartTime: estimateTimeList[0].beginTime, pickupMobile: '13812345678' })
  const { orderCode } = (await submit(shopper, record.sessionId)).data
  const detail = (await shopper.get('/oms-api/frontapi/myorder/detail/get', { orderCode })).data
  const [{ orderDeliveryMethod, orderCommunityGroupon }] = detail.orders
  expect(orderDeliveryMethod).toMatch(`到店自提 ${estimateDate} ${estimateTimeList[0].beginTime}`)
  expect(orderDeliveryMethod).toContain('提货电话 13812345678')
  expect(orderCommunityGroupon).toMatchObject({
    detailAddress: detail.storeName,
    fullAddress: expect.stringMatching('市'),
  })
})

test('sharing a product earns commission on this product alone, and none on the sharer’s own purchase', async () => {
  const [shopper, friend] = [await member(), await member('13900000000')]
  const commissions = () => members.slice(0, 2).map(({ id }) => accountOf(id, 'commission').earned)
  const [own, friends] = commissions()
  for (const one of [shopper, friend]) {
    const mpList = [pan, trousers].map((storeMpId) => ({ storeMpId, num: 1 }))
    const { sessionId } = (await open(shopper, undefined, { mpList })).data
    const share = { type: 2, bizValue: String(pan) }
    const agentShareCode = (await one.post('/social-web/frontapi/common/share/code/add', share)).data.shareCode
    const { orderCode } = (await shopper.post(`${path}/submitorder/post`, { sessionId, agentShareCode })).data
    await payAs(shopper, orderCode, 'success')
    finishOrder(orders.find(({ code }) => code === orderCode)!)
  }
  const [{ productId, price }] = orders.at(-1)!.lines
  const part = Math.round(price * commissionPercent(goodsOf(productId)!.product))
  expect(commissions()).toEqual([own, friends + part])
})

test('an order is refused if a price has changed since the checkout showed it', async () => {
  const shopper = await member()
  const [sku] = goodsNamed('麦饭石不粘平底锅').skus
  const { sessionId } = (await open(shopper)).data
  sku.price += 10
  // The app doesn't show the amounts in these two responses, so the member hasn't seen the new price.
  await shopper.post(`${path}/user/remark/update`, { sessionId, note: '放门口' })
  await shopper.post(`${path}/invoice/update`, { sessionId, checked: 0 })
  const refused = await submit(shopper, sessionId)
  const shown = (await open(shopper, pan, { sessionId, ignore: true })).data
  const placed = await submit(shopper, sessionId)
  sku.price -= 10
  expect(refused.code).toBe('130213')
  expect(placed.data.orderAmount).toBe(shown.finalAmount)
})

test.each([
  ['the day of a parcel', '23:59', pan, {}],
  [
    'the hours of a rider',
    '10:59',
    nearbyProducts.find(({ skus }) => skus[0].price > 45)!.skus[0].id,
    { userAddressId: 1 },
  ],
])(
  'an order is refused if the delivery time has changed since the checkout showed it: %s',
  async (_, time, sku, address) => {
    const shopper = await member()
    const before = now()
    moveClock(Date.parse(`${timeText().slice(0, 10)}T${time}:00+08:00`) - before)
    const { sessionId, deliveryMode } = (await open(shopper, sku, address)).data
    moveClock(2 * minute)
    await shopper.post(`${path}/user/remark/update`, { sessionId, note: '放门口' })
    const refused = await submit(shopper, sessionId)
    const shown = (await open(shopper, sku, { ...address, sessionId })).data
    const placed = await submit(shopper, sessionId)
    moveClock(before - now())
    expect(refused.code).toBe('280094') // the app then reloads the whole checkout
    expect(shown.deliveryMode).not.toEqual(deliveryMode)
    expect(placed.code).toBe('0')
  },
)

test('a service can’t be ordered for an appointment that has passed', async () => {
  const shopper = await member()
  const { sessionId, mpList } = (await open(shopper, skuOf('头皮舒缓护理'))).data
  const book = (time: number) => {
    const [serviceDate, serviceTimeStart] = timeText(time).slice(0, 16).split(' ')
    return change(shopper, 'user/service/date', sessionId, { itemId: mpList[0].itemId, serviceDate, serviceTimeStart })
  }
  await book(now() + 5 * minute)
  moveClock(20 * minute)
  expect((await submit(shopper, sessionId)).message).toBe('预约的服务时间已过，请重新选择')
  await book(now() + day)
  expect((await submit(shopper, sessionId)).code).toBe('0')
})

test('the checkout can leave out goods below a nearby store’s minimum for delivery', async () => {
  const shopper = await member()
  const nearby = nearbyProducts.find(({ storeId, skus: [{ price }] }) => storeId === 2001 && price < 15)!.skus[0].id
  const mpList = [pan, nearby].map((storeMpId) => ({ storeMpId, num: 1 }))
  const store = { storeName: expect.any(String), logoUrl: expect.any(String) }
  expect(await open(shopper, undefined, { mpList })).toMatchObject({ code: '130304', data: [store] })
  const { data } = await open(shopper, undefined, { mpList, ignore: true, skipNoDelivery: true })
  expect(data.mpList.map(({ storeMpId }: any) => storeMpId)).toEqual([pan])
})

test('the cart and the checkout show the same amount missing until a nearby store delivers', async () => {
  const shopper = await member()
  const [dish] = goodsNamed('招牌咖喱鸡饭').skus
  await addToCart(shopper, dish.id)
  const cart = (await shopper.get('/frontier-trade-web/frontapi/cart/info/list', { regionCode: 310115 })).data
  const missing = async (num: number) =>
    (await open(shopper, undefined, { mpList: [{ storeMpId: dish.id, num }] })).data.o2o?.needDeliveryAmount
  expect(await missing(1)).toBeGreaterThan(0)
  expect(await missing(1)).toBe(cart.cartStoreList[0].o2o.needDeliveryAmount)
  expect(await missing(2)).toBeUndefined()
})

test('pieces beyond a promotion’s limit cost the ordinary price, or can’t be bought', async () => {
  const shopper = await member()
  const [clock, ball] = [showcase.cheaperByTwo, showcase.oneForEach]
  await addToCart(shopper, clock, 3)
  await addToCart(shopper, ball)
  const cart = async () =>
    (await shopper.get('/frontier-trade-web/frontapi/cart/info/list', { regionCode: 310115 })).data as CartInfo
  const lineOf = async (mpId: number) =>
    (await cart())
      .cartStoreList!.flatMap(({ cartStoreHermesList }) => cartStoreHermesList.flatMap(({ itemList }) => itemList))
      .find(({ storeMpId }) => storeMpId === mpId)
  expect(await lineOf(clock)).toMatchObject({ overLimitCanBuy: true, limitQuantity: 2, price: 45, hermesPrice: 36 })

  const { data } = await open(shopper, ball)
  expect((await submit(shopper, data.sessionId)).code).toBe('0')
  expect((await open(shopper, ball)).code).toBe('130212')
  expect(await lineOf(ball)).toMatchObject({ noGoodsButShow: 1, checked: 1 })

  const checkout = (await open(shopper, undefined, { businessType: 1, mpList: undefined })).data
  expect(checkout.mpList.map(({ num, hermesPrice, salePrice }: any) => [num, hermesPrice ?? salePrice])).toEqual([
    [2, 36],
    [1, 45],
  ])
  expect(checkout.finalAmount).toBe((await cart()).cartSummary!.totalAmount)
  expect((await submit(shopper, checkout.sessionId)).code).toBe('0')
  expect((await open(shopper, clock)).data.totalAmount).toBe(45)
})

test('goods of the points mall can’t be exchanged beyond the limit for each member', async () => {
  const shopper = await member()
  const [{ id }] = goodsOf(showcase.forFewPoints)!.product.skus
  const exchange = (...nums: number[]) =>
    open(shopper, undefined, { businessType: 4, mpList: nums.map((num) => ({ storeMpId: id, num })) })
  const asked = { ids: id, pricingMethod: 2 }
  const left = async () =>
    (await shopper.get('/social-web/frontapi/searchresult/mp/pricestock/list', asked)).data[0].pointPriceVO.exchangeNum
  expect(await left()).toBe(2)
  expect((await exchange(3)).code).toBe('130212')
  expect((await exchange(1, 2)).code).toBe('130212')
  expect((await submit(shopper, (await exchange(1)).data.sessionId)).code).toBe('0')
  expect(await left()).toBe(1)
})

test('a promotion’s surprise gift is added to the order as a free line', async () => {
  const shopper = await member()
  const [{ id }] = goodsOf(showcase.withSurprise)!.product.skus
  const { data } = await open(shopper, id)
  expect(data).toMatchObject({ sendGift: 1, giftList: [] })
  const { orderCode } = (await submit(shopper, data.sessionId)).data
  const [, gift] = orderOf(orderCode)!.lines
  expect(dealOf(1800002)!.surprises).toContain(gift.skuId)
  expect(gift).toMatchObject({ price: 0, addedAs: 1800 })
})

test('the cart, the checkout and the order show the same number of pieces, without gifts and the parts of combos', async () => {
  const shopper = await member()
  const { product } = goodsOf(showcase.combos)!
  const packageHermes = { hermesId: combosOf(product)[0].id, groupList: [] }
  const detail = { storeMpId: product.skus[0].id, num: 2, packageHermes }
  await shopper.post('/frontier-trade-web/frontapi/cart/add/update', { detail })
  await addToCart(shopper, goodsOf(showcase.withSurprise)!.product.skus[0].id)
  const inCart = (await shopper.get('/frontier-trade-web/frontapi/cart/count/get')).data
  const { data } = await open(shopper, undefined, { businessType: 1, mpList: undefined })
  const { orderCode } = (await submit(shopper, data.sessionId)).data
  const order = (await shopper.get('/oms-api/frontapi/myorder/detail/get', { orderCode })).data
  expect(orderOf(orderCode)!.lines.length).toBeGreaterThan(3)
  expect([inCart, data.num, order.itemsTotalCount]).toEqual([3, 3, 3])
})

test('the checkout’s delivery date for goods made to order is three days after their shipping date', async () => {
  const shopper = await member()
  const [{ id }] = goodsOf(showcase.madeToOrder)!.product.skus
  const asked = { mpId: showcase.madeToOrder, type: '2' }
  const { productInfoVO } = (await shopper.get('/back-product-web2/frontapi/product/get', asked)).data
  const [, month, date] = timeText(productInfoVO.preDeliveryDate + 3 * day).split(/[- ]/)
  expect((await open(shopper, id)).data.deliveryMode.name).toContain(`${Number(month)}月${Number(date)}日送达`)
})

test('the checkout names each sold-out gift in turn, and then goes on without them', async () => {
  const shopper = await member()
  // Goods in a flash sale don't count towards gifts. Flash sales change by the hour.
  const snack = products.find((product) => {
    const [sku] = product.skus
    return product.storeId === 1004 && sku.price > 30 && !priceOf(product, sku).promotion
  })!
  await addToCart(shopper, snack.skus[0].id, 2)
  const gifts = dealOf(1800001)!.extras!.slice(0, 2)
  const chosen = { memberId: members[0].id, businessType: 1, dealId: 1800001, num: 1 }
  gifts.forEach(({ skuId }, id) => cartExtras.push({ ...chosen, id, skuId }))
  const ofCart = { businessType: 1, mpList: undefined }
  expect((await open(shopper, undefined, ofCart)).data.giftList[0].productList).toHaveLength(2)
  let skipOnGiftLimited
  for (const { skuId } of gifts) subtractFromStock({ skuId, warehouse: 3, num: 1000 })
  for (const { skuId } of gifts) {
    const refused = await open(shopper, undefined, { ...ofCart, skipOnGiftLimited })
    expect(refused).toMatchObject({ code: '599', data: { errorMessage: { type: 1, mpId: skuId } } })
    skipOnGiftLimited = skuId
  }
  expect((await open(shopper, undefined, { ...ofCart, skipOnGiftLimited })).data.giftList).toEqual([])
})

test('an order in a neighbours’ purchase needs a pickup station and a pickup person', async () => {
  const shopper = await member()
  const { id, productIds } = groupons[0]
  const own = { businessType: 2, hermesSubType: 2901, communityGroupHermesId: id, userAddressId: 7001 }
  const mpList = [{ storeMpId: goodsOf(productIds[0])!.product.skus[0].id, num: 1, mainHermesId: id }]
  const { data } = await open(shopper, undefined, { ...own, mpList })
  expect(data).toMatchObject({ hermesSubType: 2901, freightAmount: 0, receiveAddress: { userName: '陈知远' } })
  const moved = (await change(shopper, 'user/delivery', data.sessionId, { pickupAddressId: 7002 })).data
  expect(moved.deliveryMode.pickupAddress.id).toBe(7002)
  const { orderCode } = (await submit(shopper, data.sessionId)).data
  const order = (await shopper.get('/oms-api/frontapi/myorder/detail/get', { orderCode })).data
  const { detailAddress } = moved.deliveryMode.pickupAddress
  expect(order).toMatchObject({ orderSource: 17, goodReceiverName: '陈知远', pickupAddressName: detailAddress })

  const { sessionId } = (await open(shopper, undefined, { ...own, mpList })).data
  await shopper.post('/crm-web/frontapi/myaddress/address/delete', { id: data.receiveAddress.id })
  expect((await submit(shopper, sessionId)).message).toBe('请选择提货人')
})

test('a finished bargain can be bought only once, at its lowest price, by its member and for its address', async () => {
  const shopper = await member()
  const { id: hermesId, productId } = campaigns.find(
    ({ type, productId }) => type === 2300 && goodsOf(productId)!.product.skus.length > 1,
  )!
  const dearest = goodsOf(productId)!.product.skus.toSorted((a, b) => b.price - a.price)[0]
  const start = { hermesId, mpId: dearest.id, userAddress: { id: 2 } }
  const bargainOrderId = (await shopper.post('/hermes-web/frontapi/bargain/order/add', start)).data
  const mpList = [{ storeMpId: dearest.id, num: 1, mainHermesId: hermesId }]
  const own = { businessType: 18, bargainOrderId, userAddressId: 1, mpList }
  expect((await open(shopper, undefined, own)).code).toBe('130029')

  const bargain = bargains.find(({ id }) => id === bargainOrderId)!
  while (bargainStatus(bargain) === bargainStatuses.running) cutBargain(bargain, 90_000 + bargain.cut)
  const { targetPrice } = (await shopper.get('/hermes-web/frontapi/bargain/order/info', { bargainOrderId })).data
  const { data } = await open(shopper, undefined, own)
  expect(data).toMatchObject({ totalAmount: targetPrice, finalAmount: targetPrice, receiveAddress: { id: 2 } })
  expect((await change(shopper, 'user/address', data.sessionId, { receiverId: 1 })).code).not.toBe('0')
  expect((await open(shopper, undefined, { ...own, mpList: [{ ...mpList[0], num: 2 }] })).code).toBe('130029')
  expect((await open(shopper, undefined, { ...own, mpList: [...mpList, ...mpList] })).code).toBe('130029')
  addresses.push({ ...addresses[0], id: 902, memberId: members[1].id })
  expect((await open(await member('13900000000'), undefined, own)).code).toBe('130029')

  expect((await submit(shopper, data.sessionId)).code).toBe('0')
  expect((await open(shopper, undefined, own)).code).toBe('130029')
})

test('a lottery prize can’t be claimed twice in one checkout', async () => {
  const [{ id: lotteryId, awards }] = lotteries
  const { id: awardId, productId } = awards.find(({ productId }) => productId)!
  draws.push({ id: 1, lotteryId, awardId, memberId: members[0].id, drawnAt: now(), isFree: true })
  const line = { mpId: productId, num: 1, refId: 1 }
  const claim = async (...mpList: object[]) => open(await member(), undefined, { businessType: 21, mpList })
  expect((await claim(line, line)).code).toBe('130029')
  expect((await claim(line)).data.finalAmount).toBe(0)
})

test('an ordinary order ignores a bargain, a group or a captain that its request names', async () => {
  const [bargain] = bargains
  const { id: communityGroupHermesId } = groupons[0]
  const { code: hermesOrderCode } = openCaptainGroup(groupons[0], members[0].id)
  const named = {
    bargainOrderId: bargain.id,
    groupBuyCode: buyingGroups[0].code,
    communityGroupHermesId,
    hermesOrderCode,
  }
  addresses.push({ ...addresses[0], id: 902, memberId: members[1].id })
  const shopper = await member('13900000000')
  const { orderCode } = (await submit(shopper, (await open(shopper, pan, named)).data.sessionId)).data
  expect(bargain.orderCode).toBeUndefined()
  expect(orderOf(orderCode)).toMatchObject({ groupCode: undefined, hermesOrderCode: undefined })
})

test('a picking card pays only for its own product, and only once', async () => {
  const shopper = await member()
  const cardCode = '60010001'
  const { storeMpId } = (await shopper.get('/frontier-trade-web/frontapi/card/product/get', { cardCode })).data
  const redeem = (id = storeMpId) =>
    open(shopper, undefined, { businessType: 16, mpList: [{ storeMpId: id, num: 1, cardCode }] })
  expect((await redeem(pan)).code).not.toBe('0')
  const { data } = await redeem()
  expect(data.pickupCardAmount).toBe(data.totalAmount)
  expect(data.finalAmount).toBe(data.freightAmount)
  const { orderCode } = (await submit(shopper, data.sessionId)).data
  expect((await redeem()).code).toBe('130029')
  cancelOrder(orderOf(orderCode)!)
  expect((await redeem()).code).toBe('0')
})

test('newly added discount codes and gift cards appear in an open checkout', async () => {
  const shopper = await member()
  const { sessionId, userReferral, userGiftCard } = (await open(shopper)).data
  await shopper.post('/hermes-web/frontapi/mydiscountcode/bind/add', { referralCode: 'lumeno95' })
  await shopper.post('/membra-web/frontapi/mygiftcard/bind/add', { cardPwd: await encrypted(giftCards[2].password) })
  const { data } = await open(shopper, pan, { sessionId })
  expect(data.sessionId).toBe(sessionId)
  expect(data.userReferral.referralList).toHaveLength(userReferral.referralList.length + 1)
  expect(data.userGiftCard.giftCardList).toHaveLength(userGiftCard.giftCardList.length + 1)

  const mobile = '13912341236'
  const newcomer = await join(mobile)
  await newcomer.post('/sandbox/control/session', { mobile, hasAddresses: true })
  // Members without a discount code must see this row, too, or else they couldn't add their first code.
  expect((await open(newcomer)).data.userReferral).toEqual({ isAvailable: 1, referralList: [] })
})

test('store coupons can be combined unless they are for the same stores', async () => {
  const shopper = await member()
  const offers = [3500014, 3500016, 3500023, 3500014]
  const [ofOne, another, ofBoth, sameAgain] = offers.map((offerId) => addCoupon(members[0].id, offerId).id)
  const mpList = [pan, skuOf('全自动露营帐篷')].map((storeMpId) => ({ storeMpId, num: 3 }))
  const { sessionId } = (await open(shopper, undefined, { mpList })).data
  const use = async (...userCouponIdList: number[]) =>
    (await change(shopper, 'user/coupon', sessionId, { userCouponIdList })).code
  expect([await use(ofOne, another), await use(ofBoth, ofOne), await use(1, ofOne)]).toEqual(['0', '0', '0'])
  expect(await use(ofOne, sameAgain)).not.toBe('0')
})

test('a pre-sale is paid in two steps: first the deposit, then the balance', async () => {
  const shopper = await member()
  const crab = goodsNamed('阳澄湖大闸蟹')
  const own = { businessType: 13, mpList: [{ storeMpId: crab.skus[0].id, num: 2, mainHermesId: 1900001 }] }
  const { data } = await open(shopper, undefined, own)
  const { deposit, balanceDue, depositSwell, presellPrice } = data.mpList[0].presell
  expect(data.finalAmount).toBe(deposit)
  expect(depositSwell + balanceDue).toBeCloseTo(presellPrice * 2)
  const demoPreSale = orders.find(({ preSale }) => preSale && !preSale.depositPaidAt)!
  expect([paymentAmount(demoPreSale) * 2, demoPreSale.preSale!.deposit / 50]).toEqual([deposit + balanceDue, deposit])
  const { orderCode } = (await submit(shopper, data.sessionId)).data
  await payAs(shopper, orderCode, 'success')
  const balance = () => open(shopper, undefined, { businessType: 31, orderCode, mpList: undefined })
  expect((await balance()).code).toBe('130029')

  moveClock(Date.parse(`${data.mpList[0].presell.balanceDueStartTime.replace(' ', 'T')}+08:00`) - now() + hour)
  const due = (await balance()).data
  expect(due).toMatchObject({ finalAmount: balanceDue, mpList: [{ orderCode, presell: { deposit, balanceDue } }] })
  expect(due.totalAmount - deposit - due.hermesAmount).toBeCloseTo(balanceDue)
  const order = orders.find(({ code }) => code === orderCode)!
  expect(due.receiveAddress).toMatchObject({ userName: order.receiver.name, detailAddress: order.receiver.address })
  await change(shopper, 'user/remark', due.sessionId, { note: '请用冰袋' })
  expect((await submit(shopper, due.sessionId)).data).toEqual({ orderCode, orderAmount: due.finalAmount })
  expect(order.parts[0]).toMatchObject({ delivery: '普通快递', note: '请用冰袋' })
  expect((await balance()).data.note).toBe('请用冰袋')
  await payAs(shopper, orderCode, 'success')
  expect(order.status).toBe(orderStatus.toShip)
  expect(paymentAmount(order)).toBeCloseTo(deposit + balanceDue)
})

test('a pre-sale can be cancelled after its deposit is paid only if the deposit is refundable', async () => {
  const shopper = await member()
  for (const [mpId, isSafe] of [
    [showcase.safeDeposit, true],
    [showcase.deposit, false],
  ] as const) {
    const [{ id }] = goodsOf(mpId)!.product.skus
    const { data } = await open(shopper, id, { businessType: 13 })
    expect(data.mpList[0].presell.depositRefundable).toBe(Number(isSafe))
    const { orderCode } = (await submit(shopper, data.sessionId)).data
    await payAs(shopper, orderCode, 'success')
    expect(canCancel(orderOf(orderCode)!)).toBe(isSafe)
  }
})

describe('a group purchase', () => {
  const groupBuy = (groupBuyCode?: string) => {
    const { id, productId } = campaigns.find(({ type, groupSize }) => type === 2100 && groupSize === 2)!
    const mpList = [{ storeMpId: goodsOf(productId)!.product.skus[0].id, num: 1, mainHermesId: id }]
    return { businessType: 20, groupBuyCode, mpList }
  }

  test('adds each buyer to the group once they have paid, until the group is full', async () => {
    const [first, second, third] = [await member(), await member('13900000000'), await join('13712340001')]
    for (const memberId of [members[1].id, members.at(-1)!.id])
      addresses.push({ ...addresses[0], id: 900 + memberId, memberId })
    const buy = async (shopper: Shopper, groupBuyCode?: string) => {
      const { sessionId } = (await open(shopper, undefined, groupBuy(groupBuyCode))).data
      const { orderCode } = (await submit(shopper, sessionId)).data
      await payAs(shopper, orderCode, 'success')
      return orders.find(({ code }) => code === orderCode)!.groupCode
    }
    const code = await buy(first)
    const group = buyingGroups.find((group) => group.code === code)!
    expect((await open(first, undefined, groupBuy(code))).code).toBe('130029')
    expect(groupStatus(group)).toBe(collageStatuses.forming)
    expect(await buy(second, code)).toBe(code)
    expect(groupStatus(group)).toBe(collageStatuses.succeeded)
    expect((await open(third, undefined, groupBuy(code))).code).toBe('130029')
    const [{ mainHermesId }] = groupBuy().mpList
    expect(promotionUses.filter(({ promotionId }) => promotionId === mainHermesId)).toHaveLength(2)
  })

  test('costs the prices that were shown for buying together and for buying alone', async () => {
    const shopper = await member()
    const isThere = ({ productId }: { productId: number }) =>
      priceOf(goodsOf(productId)!.product, goodsOf(productId)!.product.skus[0]).stock > 0
    for (const { id: mainHermesId, productId } of groupOffers().filter(isThere)) {
      const [{ id: ids }] = goodsOf(productId)!.product.skus
      const [row] = (await shopper.get('/social-web/frontapi/searchresult/mp/pricestock/list', { ids })).data
      const mpList = [{ storeMpId: ids, num: 1, mainHermesId }]
      const [together, alone] = await Promise.all(
        [20, 10].map(async (businessType) => (await open(shopper, ids, { businessType, mpList })).data.totalAmount),
      )
      expect({ together, alone }).toEqual({ together: row.hermesPrice, alone: row.salePriceWithTax })
    }
  })

  test('invites friends to the variant that was bought, at its price', async () => {
    const [founder, friend] = [await member(), await join('13712340001')]
    addresses.push({ ...addresses[0], id: 999, memberId: members.at(-1)!.id })
    const hasDearer = ({ productId }: { productId: number }) => {
      const [first, second] = goodsOf(productId)!.product.skus
      return second?.price > first.price && priceOf(goodsOf(productId)!.product, second).stock > 1
    }
    const { id: mainHermesId, productId } = groupOffers().find(hasDearer)!
    const storeMpId = goodsOf(productId)!.product.skus[1].id
    const wanted = { businessType: 20, mpList: [{ storeMpId, num: 1, mainHermesId }] }
    const { sessionId, totalAmount: price } = (await open(founder, undefined, wanted)).data
    const { orderCode } = (await submit(founder, sessionId)).data
    await payAs(founder, orderCode, 'success')

    const collage = '/hermes-web/frontapi/collage'
    const [row] = (await founder.get(`${collage}/user/get`, { page: 1, limit: 9 })).data
    const goods = (await friend.get(`${collage}/mp/code`, { code: row.code })).data
    expect([row.orderCode, row.hermesPrice]).toEqual([orderCode, price])
    expect(goods).toMatchObject({ storeMpId, basePrice: price })
    expect((await open(friend, undefined, { ...wanted, groupBuyCode: row.code })).data.finalAmount).toBeGreaterThan(0)
  })

  test('promises its buyer a refund if the group doesn’t fill up within a day', async () => {
    const shopper = await member()
    const { orderCode } = (await submit(shopper, (await open(shopper, undefined, groupBuy())).data.sessionId)).data
    await payAs(shopper, orderCode, 'success')
    expect(promotionUses).toHaveLength(1)
    moveClock(25 * hour)
    const order = (await shopper.get('/oms-api/frontapi/myorder/detail/get', { orderCode })).data
    expect(JSON.stringify(order)).toContain('拼团失败，已付款项将在1至3个工作日内原路退回')
    const { data: messages } = (await shopper.get('/social-web/frontapi/news/message/list')).data
    expect(messages[0]).toMatchObject({ msgTitle: '拼团失败' })
    expect(promotionUses).toHaveLength(0)
  })
})

describe('the checkout', () => {
  const far = { latitude: 43.8256, longitude: 87.6168 }
  const named = [{ mpId: expect.any(Number), mpName: expect.any(String), mainPictureUrl: expect.any(String) }]

  test.each([
    ['130190', 'without an address', '13712340001', {}],
    ['130196', 'when the usual address lies elsewhere', undefined, far],
    ['130029', 'for an empty cart', undefined, { businessType: 1, mpList: undefined }],
    ['130191', 'where goods aren’t sold', undefined, { userAddressId: 2, ...only('鲜奶草莓蛋糕') }, named],
    ['130193', 'when there are too few', undefined, only('麦饭石不粘平底锅', 9999), named],
    ['130211', 'for goods of the past', undefined, only('2025年台历'), named],
  ])('refuses with code %s %s', async (code, _, mobile, own, data?: object) => {
    const refused = await open(mobile ? await join(mobile) : await member(), pan, own)
    expect(refused).toEqual({ code, message: expect.any(String), errorMessage: refused.message, data })
  })

  test('uses a member’s only address, even if it isn’t the default', async () => {
    const shopper = await join('13712340001')
    const memberId = members.at(-1)!.id
    addresses.push({ ...addresses[0], id: 999, memberId, isDefault: false })
    expect((await open(shopper)).data.receiveAddress.id).toBe(999)
  })

  test('refuses with code 130196 if its address was deleted, and opens again with another address', async () => {
    const shopper = await member()
    const { sessionId } = (await open(shopper, pan, { userAddressId: 2 })).data
    await shopper.post('/crm-web/frontapi/myaddress/address/delete', { id: 2 })
    expect((await open(shopper, pan, { userAddressId: 2, sessionId })).code).toBe('130196')
    expect((await open(shopper, pan, { userAddressId: 1, sessionId })).data.receiveAddress.id).toBe(1)
  })
})
