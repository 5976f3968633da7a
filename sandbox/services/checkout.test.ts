/*
 * Plays shoppers who buy through the app's requests, and compares the responses with the orders,
 * accounts and stock in the world behind them. A purchase runs in a fixed order: open a checkout
 * and keep its `sessionId`, change its settings, submit it for an `orderCode`, then pay as the
 * payment provider would. Tests also write to the world's lists or move its clock where a request
 * would be roundabout. Because that world is shared, tests that change a price or the time of day
 * put it back before their assertions, so that a failed assertion leaves nothing changed for the
 * tests after it.
 */
import { describe, expect, test } from 'vitest'
import type { CartInfo } from '@/api/cart'
import { bargainStatuses, collageStatuses } from '@/api/codes/promotion'
import { app } from '../app'
import { encrypted, logInOrRegister, logInMember, origin, setPayPassword, type Shopper } from '../testing'
import {
  accountOf,
  addTransaction,
  addMemberCoupon,
  addresses,
  balanceOf,
  bargains,
  bargainStatusOf,
  buyingGroups,
  campaigns,
  cancelOrder,
  commissionPercentOf,
  cartExtras,
  canCancelOrder,
  cartLines,
  combosOf,
  lowerBargainPrice,
  day,
  dealById,
  soldPieces,
  lotteryDraws,
  finishOrder,
  giftCards,
  productByName,
  productAndSkuById,
  runningGroupPurchases,
  groupons,
  buyingGroupStatusOf,
  hour,
  lotteries,
  members,
  minute,
  moveClock,
  nearbyProducts,
  now,
  findOrOpenCaptainGroup,
  orderByCode,
  orders,
  orderStatus,
  paymentYuan,
  priceOf,
  products,
  promotionUses,
  exampleProductIds,
  subtractFromStock,
  timeText,
  toCents,
} from '../world'

const path = '/frontier-trade-web/frontapi/checkout'
const cashier = '/frontier-trade-web/frontapi/cashier'
const digits = '135790'

/**
 * Takes the product's first variant, so tests about variants look up `skus` themselves.
 */
const skuIdOf = (name: string) => productByName(name).skus[0].id
const singleGoods = (name: string, num = 1) => ({ mpList: [{ storeMpId: skuIdOf(name), num }] })
const [pan, trousers] = ['麦饭石不粘平底锅', '直筒牛仔裤'].map(skuIdOf)

/**
 * `fields` is spread last and so replaces the defaults. Passing undefined as `storeMpId` still
 * selects the pan, so a test with other goods must give its own `mpList`; a checkout of the cart
 * sets `mpList` to undefined to drop the default goods.
 */
const openCheckout = (shopper: Shopper, storeMpId: unknown = pan, fields: object = {}) =>
  shopper.post(`${path}/initorder/post`, { businessType: 10, mpList: [{ storeMpId, num: 1 }], ...fields })
const changeCheckout = (shopper: Shopper, setting: string, sessionId: string, fields: object) =>
  shopper.post(`${path}/${setting}/update`, { sessionId, ...fields })
const submitOrder = (shopper: Shopper, sessionId: string, sign?: string) =>
  shopper.post(`${path}/submitorder/post`, { sessionId, sign })
/**
 * Returns the signature that `submitOrder` passes on as proof of the pay password. Ask for it
 * after the last change to the amounts, since a signature for an earlier amount is refused. The
 * password must have been set with the same `digits` before.
 */
const provePayPassword = async (shopper: Shopper, sessionId?: string) =>
  (
    await shopper.post('/membra-web/frontapi/verifi/paypassword/validate/get', {
      password: await encrypted(digits),
      sessionId,
    })
  ).data.sign
const addToCart = (shopper: Shopper, storeMpId: number, num = 1) =>
  shopper.post('/frontier-trade-web/frontapi/cart/add/update', { detail: { storeMpId, num } })

/**
 * Starts a payment and answers it in the provider's place. It doesn't open the payment page but
 * posts the page's own query parameters back to its address together with the outcome. The code
 * returned identifies this one attempt to pay, which `payStatusOf` needs besides the order's code.
 */
async function payWithOutcome(shopper: Shopper, orderCode: string, outcome: string): Promise<string> {
  const returnUrl = `${origin}/#/order-confirm/cashier?orderCode=${orderCode}`
  const { data } = await shopper.post(`${cashier}/pay/add`, { orderCode, paymentConfigId: 1, returnUrl })
  const page = new URL(data.paymentMessage.od)
  // The outcome comes last, so it would win over a query parameter of the same name.
  const body = new URLSearchParams({ ...Object.fromEntries(page.searchParams), outcome }).toString()
  const headers = { 'content-type': 'application/x-www-form-urlencoded' }
  const response = await app.request(page.href, { method: 'POST', body, headers })
  expect(response.headers.get('location')).toBe(returnUrl)
  return data.orderCodeInner
}
const payStatusOf = async (shopper: Shopper, orderCode: string, opayOrderCode?: string) => {
  // The endpoint expects its fields as JSON text inside the field `data`, hence the second
  // nesting.
  const data = JSON.stringify({ data: { orderCode, opayOrderCode } })
  return (await shopper.post(`${cashier}/result/get`, { data })).data?.payStatus
}

test('cart lines and order lines save the live room only for goods that it shows', async () => {
  const shopper = await logInMember()
  const apple = skuIdOf('青王林苹果')
  const addFromLiveRoom = (storeMpId: number, liveId: number) =>
    shopper.post('/frontier-trade-web/frontapi/cart/add/update', { detail: { storeMpId, num: 1, liveId } })
  await addFromLiveRoom(apple, 8001)
  // The pan is sent with the same live room as the apple, but this room doesn't show it, so the
  // room must be dropped without refusing the goods.
  await addFromLiveRoom(pan, 8001)
  const cart = (await shopper.get('/frontier-trade-web/frontapi/cart/info/list', { businessType: 1 })).data
  const items = cart.cartStoreList.flatMap(({ cartStoreHermesList }: any) =>
    cartStoreHermesList.flatMap(({ itemList }: any) => itemList),
  )
  // The pan's entry has an undefined `liveId`, and `toEqual` treats undefined properties as
  // absent. So this passes with the apple alone and would fail if the pan had kept the room.
  expect(Object.fromEntries(items.map((item: any) => [item.storeMpId, item.liveId]))).toEqual({ [apple]: 8001 })

  // Reads the lines from the stored order rather than from a response, since the test is about
  // what gets saved.
  const submitAndListVariantsAndLives = async (record: any) =>
    orderByCode((await submitOrder(shopper, record.sessionId)).data.orderCode)!.lines.map(({ skuId, liveId }) => [
      skuId,
      liveId,
    ])
  expect(
    await submitAndListVariantsAndLives(
      (await openCheckout(shopper, undefined, { businessType: 1, mpList: undefined })).data,
    ),
  ).toEqual([
    [apple, 8001],
    [pan, undefined],
  ])
  // Here the room arrives as text, and the order must still hold it as a number.
  const mpList = [{ storeMpId: apple, num: 1, liveId: '8001' }]
  expect(await submitAndListVariantsAndLives((await openCheckout(shopper, apple, { mpList })).data)).toEqual([
    [apple, 8001],
  ])
})

test('an order is paid only once the payment provider has confirmed its payment', async () => {
  const shopper = await logInMember()
  const record = (await openCheckout(shopper)).data
  const { orderCode, orderAmount } = (await submitOrder(shopper, record.sessionId)).data
  // A second unpaid order, needed below to show that a payment counts for its own order and no
  // other.
  const other = (await submitOrder(shopper, (await openCheckout(shopper)).data.sessionId)).data.orderCode
  expect(orderAmount).toBe(record.finalAmount)
  expect((await shopper.post(`${cashier}/gateway/get`, { orderCode })).data.orderAmount).toBe(orderAmount)

  // A cancelled attempt leaves the order payable: the status stays 1, and a new attempt can still
  // succeed and turn it to 2.
  const cancelled = await payWithOutcome(shopper, orderCode, 'cancel')
  expect(await payStatusOf(shopper, orderCode, cancelled)).toBe(1)
  const paid = await payWithOutcome(shopper, orderCode, 'success')
  expect(await payStatusOf(shopper, orderCode, paid)).toBe(2)
  // This asks about the other order with the code of the successful payment, which must not make
  // that order look paid.
  expect(await payStatusOf(shopper, other, paid)).toBe(1)
  // Nothing is left to pay, while another member gets no answer about this order at all.
  expect((await shopper.post(`${cashier}/gateway/get`, { orderCode })).data.orderAmount).toBe(0)
  expect((await (await logInMember('13900000000')).post(`${cashier}/gateway/get`, { orderCode })).code).not.toBe('0')
  expect((await shopper.post('/payment-web/notice', { trxstatus: '0000' })).message).toBe('支付请求已失效')
})

test('the checkout’s amounts add up to the cent, in total and over all stores', async () => {
  const shopper = await logInMember()
  const [candy] = productByName('缤纷棒棒糖').skus
  const { price } = candy
  // Three pieces at 3.33 come to 9.99, so reductions that are spread over the stores can't be
  // split evenly, and a lost or doubled cent would show up in the sums.
  candy.price = 3.33
  const mpList = [
    { storeMpId: candy.id, num: 3 },
    { storeMpId: trousers, num: 2 },
    { storeMpId: pan, num: 1 },
  ]
  const { sessionId } = (await openCheckout(shopper, undefined, { mpList })).data
  await changeCheckout(shopper, 'user/referral', sessionId, { userReferralIdList: [1] })
  await changeCheckout(shopper, 'user/giftcard', sessionId, { giftCardIdList: [2] })
  await changeCheckout(shopper, 'user/wallet', sessionId, { checked: 1 })
  // Each change returns the whole checkout, so the last response holds the effect of all four
  // settings.
  const { data } = await changeCheckout(shopper, 'user/point', sessionId, { checked: 1 })
  // Restores the shared price as soon as the last amounts are in, ahead of the assertions.
  candy.price = price

  // Converts each amount to whole cents before adding, because sums of yuan as binary fractions
  // could differ in the last digits.
  const sumInCents = (list: any[], of: (one: any) => number) => list.reduce((total, one) => total + toCents(of(one)), 0)
  const taken = [
    data.hermesAmount,
    data.couponShare,
    data.referralShare,
    data.pointShare.usedMoney,
    data.commissionAmount,
    data.walletAmount,
    data.giftCardAmount,
  ]
  // At least five of the seven reductions must be above zero. Otherwise the sum below could be
  // right merely because there was little to subtract.
  expect(taken.filter(Boolean).length).toBeGreaterThan(4)
  expect(toCents(data.finalAmount)).toBe(
    toCents(data.totalAmount) +
      toCents(data.freightAmount) +
      toCents(data.packageAmount) -
      sumInCents(taken, (yuan) => yuan),
  )
  // The stores' shares must add up to exactly the same final amount, so rounding may not gain or
  // lose a cent between them.
  expect(sumInCents(data.children, ({ finalAmount }) => finalAmount)).toBe(toCents(data.finalAmount))
  expect(data.children[0].mpList[0]).toMatchObject({ num: 3 })
  // The three products belong to three stores, so the checkout has three parts with one line each.
  expect(data.children.map(({ mpList }: any) => mpList.length)).toEqual([1, 1, 1])
})

/** Number of checkouts that the following test submits, each several times. Set CHECKOUTS=10000 for a long run. */
const checkoutCount = Number(process.env.CHECKOUTS ?? 40)

// The timeout of 1,800,000 milliseconds is half an hour, which leaves room for a long run with a
// raised number of checkouts.
test(
  'a checkout places one order, even if it is submitted three times at once and again later',
  { timeout: 1_800_000 },
  async () => {
    const shopper = await logInMember()
    await setPayPassword(shopper, members[0].mobile, digits)
    const goods = ['洗碗海绵擦', '鸡翅木筷子', '玻璃密封罐'].map(skuIdOf)
    const [{ id }] = members
    const before = orders.length
    // Grants far more points than the rounds can be expected to use, so that the account doesn't
    // run dry halfway. The balance is read after this, as the starting point for the final
    // comparison.
    addTransaction({ memberId: id, account: 'points', move: 'earn', amount: 10_000_000, reason: '活动奖励' })
    const points = balanceOf(id, 'points')
    const codes = new Set<string>()
    for (let round = 0; round < checkoutCount; round++) {
      // Puts back the stock that earlier rounds have taken.
      soldPieces.length = 0
      const storeMpId = goods[round % goods.length]
      const { sessionId } = (await openCheckout(shopper, storeMpId)).data
      // Odd rounds pay partly with points and need a signature, even ones don't. With three
      // products in turn, each product meets both cases within six rounds.
      const usesPoints = round % 2
      if (usesPoints) await changeCheckout(shopper, 'user/point', sessionId, { checked: 1 })
      const sign = usesPoints ? await provePayPassword(shopper, sessionId) : undefined
      // Submits the order three times at once, and changes its note in between. Then the app is opened again and
      // submits the order once more, as after a lost response.
      const taps = await Promise.all([
        submitOrder(shopper, sessionId, sign),
        submitOrder(shopper, sessionId, sign),
        changeCheckout(shopper, 'user/remark', sessionId, { note: 'x' }),
        submitOrder(shopper, sessionId, sign),
      ])
      // Opening a checkout that has already become an order is refused, but the response names
      // that order, so the app can go there.
      const again = await openCheckout(shopper, storeMpId, { sessionId })
      // No signature is sent this time, even in rounds with points: nothing is paid again, and the
      // existing order's code comes back.
      const last = await submitOrder(shopper, sessionId)
      // Skips the third response, which belongs to the change of the note. Since `codes` is a set,
      // four equal codes add one entry per round, and a second order would make the set larger
      // than the number of rounds.
      for (const { data } of [taps[0], taps[1], taps[3], last]) codes.add(data.orderCode)
      expect(again).toMatchObject({ code: '130029', data: { orderCode: last.data.orderCode } })
      // The list was emptied at the start of the round, so a sum of 1 means that three
      // simultaneous submissions took a single piece.
      expect(soldPieces.reduce((total, { num }) => total + num, 0)).toBe(1)
    }
    expect(codes.size).toBe(checkoutCount)
    expect(orders.length - before).toBe(checkoutCount)
    // New orders are at the end of the list, so the slice holds just those placed by this test.
    const spent = orders.slice(before).reduce((total, { taken }) => total + (taken?.points ?? 0), 0)
    // Without this, the comparison of balances would also hold if no order had used a point.
    expect(spent).toBeGreaterThan(0)
    expect(balanceOf(id, 'points')).toBe(points - spent)
  },
)

describe('the cart', () => {
  test('can be bought only once, even if two checkouts are open', async () => {
    const shopper = await logInMember()
    await addToCart(shopper, pan)
    await addToCart(shopper, trousers, 2)
    const cart = (await shopper.get('/frontier-trade-web/frontapi/cart/info/list', { regionCode: 310115 })).data
    // Both checkouts are opened while the cart is still full. Opening the second one after the
    // first order would test an empty cart instead.
    const [first, second] = [
      await openCheckout(shopper, undefined, { businessType: 1, mpList: undefined }),
      await openCheckout(shopper, undefined, { businessType: 1, mpList: undefined }),
    ]
    // Before buying, the cart's own summary and the checkout must agree on pieces and amount.
    expect(first.data.num).toBe(cart.cartSummary.totalNum)
    expect(first.data.finalAmount).toBe(cart.cartSummary.totalAmount)
    expect((await submitOrder(shopper, first.data.sessionId)).code).toBe('0')
    expect(cartLines).toHaveLength(0)
    // The first order has emptied the cart, so the second checkout has nothing left to buy
    // although it was opened in time.
    expect((await submitOrder(shopper, second.data.sessionId)).code).toBe('130029')
  })
})

test('an order that is cancelled or stays unpaid gives back its points, money, coupon and stock', async () => {
  const shopper = await logInMember()
  await setPayPassword(shopper, members[0].mobile, digits)
  // Collects the wallet page and the pan's stock in one value, so that “everything is back” can be
  // checked with a single comparison.
  const loadBalancesAndStock = async () => [
    (await shopper.get('/membra-web/frontapi/mywallet/detail/get')).data,
    (await shopper.get('/social-web/frontapi/searchresult/mp/pricestock/list', { ids: pan })).data[0].stockNum,
  ]
  const before = await loadBalancesAndStock()
  // Places an order that uses several balances, and checks that each has gone down. It compares
  // with `before`, so an earlier order must have been undone before this is called again.
  const orderWithBalances = async (num: number) => {
    const { sessionId } = (await openCheckout(shopper, undefined, { mpList: [{ storeMpId: pan, num }] })).data
    for (const asset of ['point', 'wallet', 'commission'])
      await changeCheckout(shopper, `user/${asset}`, sessionId, { checked: 1 })
    const { orderCode } = (await submitOrder(shopper, sessionId, await provePayPassword(shopper))).data
    const after = await loadBalancesAndStock()
    expect(after[0].integration).toBeLessThan(before[0].integration)
    expect(after[0].wallet).toBeLessThan(before[0].wallet)
    // The test chooses no coupon: the checkout has picked one by itself, and it counts as used
    // once the order is placed.
    expect(after[0].discountCouponNum).toBe(before[0].discountCouponNum - 1)
    expect(after[1]).toBe(before[1] - num)
    return orderCode
  }
  const cancelled = { orderCode: await orderWithBalances(5), orderCancelReasonId: 1 }
  // Loops over the letters of the string, so the cancellation is sent five times. Only one of them
  // may give anything back, or else the balances and the stock would end up above `before`.
  for (const _ of 'twice') await shopper.post('/oms-api/frontapi/myorder/order/cancel/update', cancelled)
  expect(await loadBalancesAndStock()).toEqual(before)
  await orderWithBalances(5)
  // The second order is neither paid nor cancelled. Moving the clock by 31 minutes takes it past
  // the time for payment, after which the same things must return without a request to cancel.
  moveClock(31 * minute)
  expect(await loadBalancesAndStock()).toEqual(before)
})

test('paying with points, wallet or gift card needs the pay password for exactly this amount', async () => {
  const shopper = await logInMember()
  await setPayPassword(shopper, members[0].mobile, digits)
  const { sessionId } = (await openCheckout(shopper)).data
  await changeCheckout(shopper, 'user/point', sessionId, { checked: 1 })
  // Signed while only the points are ticked. Ticking the wallet afterwards changes what is paid
  // from balances, so this signature no longer fits.
  const sign = await provePayPassword(shopper)
  await changeCheckout(shopper, 'user/wallet', sessionId, { checked: 1 })
  // Tries no signature, an invented one and the outdated one. A refusal must leave the checkout
  // usable, because the same session is submitted again below.
  for (const tried of [undefined, 'forged', sign])
    expect((await submitOrder(shopper, sessionId, tried)).code).toBe('280095')
  const fresh = await provePayPassword(shopper)
  expect((await submitOrder(shopper, sessionId, fresh)).code).toBe('0')

  const next = (await openCheckout(shopper)).data.sessionId
  await changeCheckout(shopper, 'user/giftcard', next, { giftCardIdList: [2] })
  // The signature that has just worked doesn't carry over to another checkout.
  expect((await submitOrder(shopper, next, fresh)).code).toBe('280095')
})

test('the checkout refuses addresses and coupons of other members, and coupons that exclude each other', async () => {
  const shopper = await logInMember()
  const { sessionId, receiveAddress, couponShareList } = (await openCheckout(shopper)).data
  // `push` returns the list's new length, which is above zero, so the expression yields the id
  // 900.
  const foreign = addresses.push({ ...addresses[0], id: 900, memberId: 10002 }) && 900
  const chooseCoupons = (userCouponIdList: number[]) =>
    changeCheckout(shopper, 'user/coupon', sessionId, { userCouponIdList })
  expect((await changeCheckout(shopper, 'user/address', sessionId, { receiverId: foreign })).code).not.toBe('0')
  // Opening a checkout with a foreign address falls back to the member's usual one, whereas
  // choosing it in an open checkout, as above, is an error.
  expect((await openCheckout(shopper, pan, { userAddressId: foreign })).data.receiveAddress.id).toBe(receiveAddress.id)
  expect((await chooseCoupons([1, 4])).code).not.toBe('0')
  expect((await chooseCoupons([777])).code).not.toBe('0')
  expect((await changeCheckout(shopper, 'user/referral', sessionId, { userReferralIdList: [777] })).code).not.toBe('0')
  // A session belongs to the member who opened it; for anyone else it is as good as expired.
  expect((await changeCheckout(await logInMember('13900000000'), 'user/remark', sessionId, {})).code).toBe('280094')
  expect((await chooseCoupons([])).data).toMatchObject({ couponShare: 0, couponShareList: [] })
  // Looks at the first response: a coupon had been chosen automatically, so the empty list above
  // really did remove something.
  expect(couponShareList).toHaveLength(1)
})

test('each store of an order has its own delivery mode, and the order shows the chosen pickup point', async () => {
  const shopper = await logInMember()
  const mpList = [pan, trousers].map((storeMpId) => ({ storeMpId, num: 1 }))
  const { sessionId, children } = (await openCheckout(shopper, undefined, { mpList })).data
  const [first, second] = children
  // Picks whichever option offers pickup points, instead of relying on its code or position.
  const { code, pickupAddressList } = second.deliveryList.find((option: any) => option.pickupAddressList)
  const [point] = pickupAddressList
  // `orderId` names the store's part of the checkout. Without it, the request wouldn't say which
  // of the two deliveries to change.
  const changeDelivery = (fields: object) =>
    changeCheckout(shopper, 'user/delivery', sessionId, { orderId: second.orderId, code, ...fields })
  // Pickup without a point is refused at once, not only when the order is submitted.
  expect((await changeDelivery({})).code).not.toBe('0')
  const changed = (await changeDelivery({ pickupAddressId: point.id })).data
  expect(changed.children[0].deliveryMode).toEqual(first.deliveryMode)
  expect(changed.children[1].deliveryMode.pickupAddress).toEqual(point)
  const { orderCode } = (await submitOrder(shopper, sessionId)).data
  // This `orders` is the response's list of parts, one per store, and hides the world's list of
  // the same name. Only the second part has a pickup point, so the first must show none.
  const { orders } = (await shopper.get('/oms-api/frontapi/myorder/detail/get', { orderCode })).data
  expect(orders.map(({ orderCommunityGroupon }: any) => orderCommunityGroupon?.detailAddress)).toEqual([
    undefined,
    point.detailAddress,
  ])
})

test('an order to pick up in a store needs a pickup time and a mobile number', async () => {
  const shopper = await logInMember()
  const sku = nearbyProducts.find(({ skus: [sku] }) => sku.price > 45)!.skus[0]
  const address = { userAddressId: 1 }
  const record = (await openCheckout(shopper, sku.id, address)).data
  expect(record.consolidatedSettlement).toBeFalsy()
  const inStore = record.deliveryList.find(({ code }: any) => code === '24')
  const changeDelivery = (fields: object) =>
    changeCheckout(shopper, 'user/delivery', record.sessionId, { orderId: record.orderId, code: '24', ...fields })
  // With a mobile number but no time, the order is refused for the time. The steps below turn this
  // round, so that each message is seen on its own.
  expect((await changeDelivery({ pickupMobile: '13812345678' })).data.deliveryMode.pickupMobile).toBe('13812345678')
  expect((await submitOrder(shopper, record.sessionId)).message).toBe('请选择自提时间')
  const [{ estimateDate, estimateTimeList }] = inStore.estimateDateTimeList
  await changeDelivery({ pickupMobile: '' })
  // Sends no `pickupMobile`. The empty number from the step before must stay, rather than be
  // filled in again from the member's account.
  const chosen = await changeDelivery({ estimateDate, estimateStartTime: estimateTimeList[0].beginTime })
  expect(chosen.data.deliveryMode).toMatchObject({ estimateDate, pickupMobile: '' })
  expect((await submitOrder(shopper, record.sessionId)).message).toBe('请输入正确的提货电话')
  await changeDelivery({ estimateDate, estimateStartTime: estimateTimeList[0].beginTime, pickupMobile: '13812345678' })
  const { orderCode } = (await submitOrder(shopper, record.sessionId)).data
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
  const [shopper, friend] = [await logInMember(), await logInMember('13900000000')]
  const earnedCommissions = () => members.slice(0, 2).map(({ id }) => accountOf(id, 'commission').earned)
  const [ownCommission, friends] = earnedCommissions()
  // The shopper buys both times; `one` is who shares the link. The first round is thus a purchase
  // through one's own link, the second one through the friend's.
  for (const one of [shopper, friend]) {
    const mpList = [pan, trousers].map((storeMpId) => ({ storeMpId, num: 1 }))
    const { sessionId } = (await openCheckout(shopper, undefined, { mpList })).data
    // The share names the pan alone, though the order also contains trousers, which must not earn
    // anything.
    const share = { type: 2, bizValue: String(pan) }
    const agentShareCode = (await one.post('/social-web/frontapi/common/share/code/add', share)).data.shareCode
    const { orderCode } = (await shopper.post(`${path}/submitorder/post`, { sessionId, agentShareCode })).data
    await payWithOutcome(shopper, orderCode, 'success')
    // Finishes the order by hand, since the test looks at commission that has been earned, not
    // just expected.
    finishOrder(orders.find(({ code }) => code === orderCode)!)
  }
  const [{ productId, price }] = orders.at(-1)!.lines
  // A price in yuan times a percentage gives cents: 80 yuan at 5 percent are 400 cents. The order
  // has one piece of the pan, so no quantity is needed.
  const commission = Math.round(price * commissionPercentOf(productAndSkuById(productId)!.product))
  // The shopper's own commission is unchanged after both rounds, and the friend's has grown by one
  // commission.
  expect(earnedCommissions()).toEqual([ownCommission, friends + commission])
})

test('an order is refused if a price has changed since the checkout showed it', async () => {
  const shopper = await logInMember()
  const [sku] = productByName('麦饭石不粘平底锅').skus
  const { sessionId } = (await openCheckout(shopper)).data
  // Changes the world's own variant, so the price moves while the checkout is open.
  sku.price += 10
  // The app doesn't show the amounts in the responses to these two requests, so the member hasn't seen the new price.
  await shopper.post(`${path}/user/remark/update`, { sessionId, note: '放门口' })
  await shopper.post(`${path}/invoice/update`, { sessionId, checked: 0 })
  const refused = await submitOrder(shopper, sessionId)
  // Opening the same session again shows the new amount to the member, and from then on the order
  // is accepted at that amount.
  const shown = (await openCheckout(shopper, pan, { sessionId, ignore: true })).data
  const placed = await submitOrder(shopper, sessionId)
  // Undone before the assertions, so that a failure here doesn't make the pan dearer for other
  // tests.
  sku.price -= 10
  expect(refused.code).toBe('130213')
  expect(placed.data.orderAmount).toBe(shown.finalAmount)
})

// Both cases start a minute before a boundary and then wait two minutes: 23:59 becomes 00:01 of
// the next day, which moves a parcel's date, and 10:59 becomes 11:01, which moves a rider's hours.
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
    const shopper = await logInMember()
    const before = now()
    // Keeps the world's current date and sets the time of day in the UTC+8 zone. The distance may
    // be negative, in which case the clock moves back.
    moveClock(Date.parse(`${timeText().slice(0, 10)}T${time}:00+08:00`) - before)
    const { sessionId, deliveryMode } = (await openCheckout(shopper, sku, address)).data
    moveClock(2 * minute)
    await shopper.post(`${path}/user/remark/update`, { sessionId, note: '放门口' })
    const refused = await submitOrder(shopper, sessionId)
    const shown = (await openCheckout(shopper, sku, { ...address, sessionId })).data
    const placed = await submitOrder(shopper, sessionId)
    // Brings the clock back to where it started, before any assertion can fail.
    moveClock(before - now())
    expect(refused.code).toBe('280094') // with this code, the app reloads the whole checkout
    expect(shown.deliveryMode).not.toEqual(deliveryMode)
    expect(placed.code).toBe('0')
  },
)

test('a service can’t be ordered for an appointment that has passed', async () => {
  const shopper = await logInMember()
  const { sessionId, mpList } = (await openCheckout(shopper, skuIdOf('头皮舒缓护理'))).data
  // Cuts the time to minutes and splits it into the date and the start time that the request wants
  // as separate fields.
  const bookAppointment = (time: number) => {
    const [serviceDate, serviceTimeStart] = timeText(time).slice(0, 16).split(' ')
    return changeCheckout(shopper, 'user/service/date', sessionId, {
      itemId: mpList[0].itemId,
      serviceDate,
      serviceTimeStart,
    })
  }
  await bookAppointment(now() + 5 * minute)
  // The appointment was five minutes ahead when it was booked, so it was valid then and is a
  // quarter of an hour old now. The check must therefore happen on submitting, too.
  moveClock(20 * minute)
  expect((await submitOrder(shopper, sessionId)).message).toBe('预约的服务时间已过，请重新选择')
  // A new appointment repairs the same checkout; it needn't be opened again.
  await bookAppointment(now() + day)
  expect((await submitOrder(shopper, sessionId)).code).toBe('0')
})

test('the checkout can leave out goods below a nearby store’s minimum for delivery', async () => {
  const shopper = await logInMember()
  // A product under 15 yuan stays below this store's minimum for delivery, while the pan comes
  // from another store and isn't affected.
  const nearby = nearbyProducts.find(({ storeId, skus: [{ price }] }) => storeId === 2001 && price < 15)!.skus[0].id
  const mpList = [pan, nearby].map((storeMpId) => ({ storeMpId, num: 1 }))
  const store = { storeName: expect.any(String), logoUrl: expect.any(String) }
  // The refusal lists the stores concerned, so that the app can ask whether to go on without them.
  // The second request gives that consent, and just the pan remains.
  expect(await openCheckout(shopper, undefined, { mpList })).toMatchObject({ code: '130304', data: [store] })
  const { data } = await openCheckout(shopper, undefined, { mpList, ignore: true, skipNoDelivery: true })
  expect(data.mpList.map(({ storeMpId }: any) => storeMpId)).toEqual([pan])
})

test('the cart and the checkout show the same amount missing until a nearby store delivers', async () => {
  const shopper = await logInMember()
  const [dish] = productByName('招牌咖喱鸡饭').skus
  await addToCart(shopper, dish.id)
  const cart = (await shopper.get('/frontier-trade-web/frontapi/cart/info/list', { regionCode: 310115 })).data
  const loadMissingAmount = async (num: number) =>
    (await openCheckout(shopper, undefined, { mpList: [{ storeMpId: dish.id, num }] })).data.o2o?.needDeliveryAmount
  // One piece is below the minimum, and two pieces reach it, so the missing amount disappears. The
  // cart holds one piece and must name the same amount as the checkout of one.
  expect(await loadMissingAmount(1)).toBeGreaterThan(0)
  expect(await loadMissingAmount(1)).toBe(cart.cartStoreList[0].o2o.needDeliveryAmount)
  expect(await loadMissingAmount(2)).toBeUndefined()
})

test('pieces beyond a promotion’s limit cost the ordinary price, or can’t be bought', async () => {
  const shopper = await logInMember()
  const [clock, ball] = [exampleProductIds.firstTwoDiscounted, exampleProductIds.onePerMember]
  // Three clocks, of which two have the lower price: 2 × 36 + 45 = 117. In terms of `valuesOf`,
  // that is 36 × 3 plus 9 for the one piece that is dearer.
  await addToCart(shopper, clock, 3)
  await addToCart(shopper, ball)
  const loadCart = async () =>
    (await shopper.get('/frontier-trade-web/frontapi/cart/info/list', { regionCode: 310115 })).data as CartInfo
  const loadCartLine = async (mpId: number) =>
    (await loadCart())
      .cartStoreList!.flatMap(({ cartStoreHermesList }) => cartStoreHermesList.flatMap(({ itemList }) => itemList))
      .find(({ storeMpId }) => storeMpId === mpId)
  expect(await loadCartLine(clock)).toMatchObject({
    overLimitCanBuy: true,
    limitQuantity: 2,
    price: 45,
    hermesPrice: 36,
  })

  const { data } = await openCheckout(shopper, ball)
  expect((await submitOrder(shopper, data.sessionId)).code).toBe('0')
  expect((await openCheckout(shopper, ball)).code).toBe('130212')
  // The ball's single piece per member was used up by the order above. Its line stays in the cart,
  // still ticked, but is shown as unavailable and doesn't get into the checkout below.
  expect(await loadCartLine(ball)).toMatchObject({ noGoodsButShow: 1, checked: 1 })

  const checkout = (await openCheckout(shopper, undefined, { businessType: 1, mpList: undefined })).data
  // The checkout splits the clock's line by price. The piece beyond the limit has no promotion
  // price, so its ordinary price is read instead.
  expect(checkout.mpList.map(({ num, hermesPrice, salePrice }: any) => [num, hermesPrice ?? salePrice])).toEqual([
    [2, 36],
    [1, 45],
  ])
  expect(checkout.finalAmount).toBe((await loadCart()).cartSummary!.totalAmount)
  expect((await submitOrder(shopper, checkout.sessionId)).code).toBe('0')
  // The order has used up both discounted pieces, so even a single further clock costs 45.
  expect((await openCheckout(shopper, clock)).data.totalAmount).toBe(45)
})

test('goods of the points mall can’t be exchanged beyond the limit for each member', async () => {
  const shopper = await logInMember()
  const [{ id }] = productAndSkuById(exampleProductIds.limitedForPoints)!.product.skus
  // Takes one number per line, so that the same goods can be asked for in several lines.
  const openPointsCheckout = (...nums: number[]) =>
    openCheckout(shopper, undefined, { businessType: 4, mpList: nums.map((num) => ({ storeMpId: id, num })) })
  const asked = { ids: id, pricingMethod: 2 }
  const loadExchangesLeft = async () =>
    (await shopper.get('/social-web/frontapi/searchresult/mp/pricestock/list', asked)).data[0].pointPriceVO.exchangeNum
  expect(await loadExchangesLeft()).toBe(2)
  expect((await openPointsCheckout(3)).code).toBe('130212')
  // Neither line exceeds the limit of 2 by itself, but together they ask for 3.
  expect((await openPointsCheckout(1, 2)).code).toBe('130212')
  expect((await submitOrder(shopper, (await openPointsCheckout(1)).data.sessionId)).code).toBe('0')
  expect(await loadExchangesLeft()).toBe(1)
})

test('a promotion’s surprise gift is added to the order as a free line', async () => {
  const shopper = await logInMember()
  const [{ id }] = productAndSkuById(exampleProductIds.withSurprise)!.product.skus
  const { data } = await openCheckout(shopper, id)
  // The checkout announces a gift without naming it, as it is meant to be a surprise; hence the
  // empty list beside `sendGift`.
  expect(data).toMatchObject({ sendGift: 1, giftList: [] })
  const { orderCode } = (await submitOrder(shopper, data.sessionId)).data
  // Skips the bought goods and takes the line that was added. It must be one of the deal's
  // possible surprises, and free.
  const [, gift] = orderByCode(orderCode)!.lines
  expect(dealById(1800002)!.surprises).toContain(gift.skuId)
  expect(gift).toMatchObject({ price: 0, addedAs: 1800 })
})

test('the cart, the checkout and the order show the same number of pieces, without gifts and the parts of combos', async () => {
  const shopper = await logInMember()
  const { product } = productAndSkuById(exampleProductIds.combos)!
  const packageHermes = { hermesId: combosOf(product)[0].id, groupList: [] }
  // Two combos and one product with a surprise gift make the 3 pieces expected below.
  const detail = { storeMpId: product.skus[0].id, num: 2, packageHermes }
  await shopper.post('/frontier-trade-web/frontapi/cart/add/update', { detail })
  await addToCart(shopper, productAndSkuById(exampleProductIds.withSurprise)!.product.skus[0].id)
  const inCart = (await shopper.get('/frontier-trade-web/frontapi/cart/count/get')).data
  const { data } = await openCheckout(shopper, undefined, { businessType: 1, mpList: undefined })
  const { orderCode } = (await submitOrder(shopper, data.sessionId)).data
  const order = (await shopper.get('/oms-api/frontapi/myorder/detail/get', { orderCode })).data
  // Makes sure that the order really has additional lines for parts and gifts. If it had no more
  // lines than pieces, equal counts would prove nothing.
  expect(orderByCode(orderCode)!.lines.length).toBeGreaterThan(3)
  expect([inCart, data.num, order.itemsTotalCount]).toEqual([3, 3, 3])
})

test('the checkout’s delivery date for goods made to order is three days after their shipping date', async () => {
  const shopper = await logInMember()
  const [{ id }] = productAndSkuById(exampleProductIds.madeToOrder)!.product.skus
  const asked = { mpId: exampleProductIds.madeToOrder, type: '2' }
  const { productInfoVO } = (await shopper.get('/back-product-web2/frontapi/product/get', asked)).data
  // Splitting at hyphens and spaces gives year, month, day and time. `Number` drops a leading
  // zero, so “07” matches the 7 in the checkout's text.
  const [, month, date] = timeText(productInfoVO.preDeliveryDate + 3 * day).split(/[- ]/)
  expect((await openCheckout(shopper, id)).data.deliveryMode.name).toContain(`${Number(month)}月${Number(date)}日送达`)
})

test('the checkout names each sold-out gift in turn, and then goes on without them', async () => {
  const shopper = await logInMember()
  // Goods in a flash sale don't count towards gifts. Flash sales change by the hour.
  const snack = products.find((product) => {
    const [sku] = product.skus
    return product.storeId === 1004 && sku.price > 30 && !priceOf(product, sku).promotion
  })!
  await addToCart(shopper, snack.skus[0].id, 2)
  const gifts = dealById(1800001)!.extras!.slice(0, 2)
  // Chooses the gifts by writing to the world directly, as if the member had picked them in the
  // cart.
  const chosen = { memberId: members[0].id, businessType: 1, dealId: 1800001, num: 1 }
  gifts.forEach(({ skuId }, id) => cartExtras.push({ ...chosen, id, skuId }))
  const ofCart = { businessType: 1, mpList: undefined }
  // First shows that both gifts are accepted while in stock, so the refusals below can only come
  // from selling them out.
  expect((await openCheckout(shopper, undefined, ofCart)).data.giftList[0].productList).toHaveLength(2)
  let skipOnGiftLimited
  for (const { skuId } of gifts) subtractFromStock({ skuId, warehouse: 3, num: 1000 })
  for (const { skuId } of gifts) {
    // The first request skips nothing and is refused for the first gift. The second passes that
    // gift's id and is refused for the second one. With this last id, the checkout opens without
    // gifts. The request thus carries one id at a time, not a list.
    const refused = await openCheckout(shopper, undefined, { ...ofCart, skipOnGiftLimited })
    expect(refused).toMatchObject({ code: '599', data: { errorMessage: { type: 1, mpId: skuId } } })
    skipOnGiftLimited = skuId
  }
  expect((await openCheckout(shopper, undefined, { ...ofCart, skipOnGiftLimited })).data.giftList).toEqual([])
})

test('an order in a neighbours’ purchase needs a pickup station and a pickup person', async () => {
  const shopper = await logInMember()
  const { id, productIds } = groupons[0]
  const checkoutFields = { businessType: 2, hermesSubType: 2901, communityGroupHermesId: id, userAddressId: 7001 }
  const mpList = [{ storeMpId: productAndSkuById(productIds[0])!.product.skus[0].id, num: 1, mainHermesId: id }]
  const { data } = await openCheckout(shopper, undefined, { ...checkoutFields, mpList })
  expect(data).toMatchObject({ hermesSubType: 2901, freightAmount: 0, receiveAddress: { userName: '陈知远' } })
  // Changes the pickup station by its id alone; this checkout needs neither an `orderId` nor a
  // delivery code.
  const moved = (await changeCheckout(shopper, 'user/delivery', data.sessionId, { pickupAddressId: 7002 })).data
  expect(moved.deliveryMode.pickupAddress.id).toBe(7002)
  const { orderCode } = (await submitOrder(shopper, data.sessionId)).data
  const order = (await shopper.get('/oms-api/frontapi/myorder/detail/get', { orderCode })).data
  const { detailAddress } = moved.deliveryMode.pickupAddress
  expect(order).toMatchObject({ orderSource: 17, goodReceiverName: '陈知远', pickupAddressName: detailAddress })

  const { sessionId } = (await openCheckout(shopper, undefined, { ...checkoutFields, mpList })).data
  // Deletes the pickup person's address after the checkout was opened, so that the check on
  // submitting is the one that refuses.
  await shopper.post('/crm-web/frontapi/myaddress/address/delete', { id: data.receiveAddress.id })
  expect((await submitOrder(shopper, sessionId)).message).toBe('请选择提货人')
})

test('a finished bargain can be bought only once, at its lowest price, by its member and for its address', async () => {
  const shopper = await logInMember()
  const { id: hermesId, productId } = campaigns.find(
    ({ type, productId }) => type === 2300 && productAndSkuById(productId)!.product.skus.length > 1,
  )!
  // `toSorted` returns a new list, so the product's own variants keep their order. Taking the
  // dearest one shows that the bargain is for the chosen variant.
  const dearest = productAndSkuById(productId)!.product.skus.toSorted((a, b) => b.price - a.price)[0]
  // The bargain is started for address 2, while the checkout fields below ask for address 1. The
  // bargain's address must win.
  const start = { hermesId, mpId: dearest.id, userAddress: { id: 2 } }
  const bargainOrderId = (await shopper.post('/hermes-web/frontapi/bargain/order/add', start)).data
  const mpList = [{ storeMpId: dearest.id, num: 1, mainHermesId: hermesId }]
  const checkoutFields = { businessType: 18, bargainOrderId, userAddressId: 1, mpList }
  // The bargain is still running here, so it can't be bought yet.
  expect((await openCheckout(shopper, undefined, checkoutFields)).code).toBe('130029')

  const bargain = bargains.find(({ id }) => id === bargainOrderId)!
  // Repeats until the bargain's status changes, so the test doesn't depend on how many cuts that
  // takes.
  while (bargainStatusOf(bargain) === bargainStatuses.running) lowerBargainPrice(bargain, 90_000 + bargain.cut)
  const { targetPrice } = (await shopper.get('/hermes-web/frontapi/bargain/order/info', { bargainOrderId })).data
  const { data } = await openCheckout(shopper, undefined, checkoutFields)
  expect(data).toMatchObject({ totalAmount: targetPrice, finalAmount: targetPrice, receiveAddress: { id: 2 } })
  // The address can't be changed in the open checkout either.
  expect((await changeCheckout(shopper, 'user/address', data.sessionId, { receiverId: 1 })).code).not.toBe('0')
  expect((await openCheckout(shopper, undefined, { ...checkoutFields, mpList: [{ ...mpList[0], num: 2 }] })).code).toBe(
    '130029',
  )
  // Two lines of one piece each are refused just like one line of two pieces.
  expect((await openCheckout(shopper, undefined, { ...checkoutFields, mpList: [...mpList, ...mpList] })).code).toBe(
    '130029',
  )
  // The other member gets an address first. Otherwise the checkout could be refused for lack of
  // one, with a different code, before it looked at whose bargain this is.
  addresses.push({ ...addresses[0], id: 902, memberId: members[1].id })
  expect((await openCheckout(await logInMember('13900000000'), undefined, checkoutFields)).code).toBe('130029')

  expect((await submitOrder(shopper, data.sessionId)).code).toBe('0')
  expect((await openCheckout(shopper, undefined, checkoutFields)).code).toBe('130029')
})

test('a lottery prize can’t be claimed twice in one checkout', async () => {
  const [{ id: lotteryId, awards }] = lotteries
  const { id: awardId, productId } = awards.find(({ productId }) => productId)!
  // Records a winning draw directly instead of drawing until a prize turns up. The `refId` in the
  // line below is this draw's id.
  lotteryDraws.push({ id: 1, lotteryId, awardId, memberId: members[0].id, drawnAt: now(), isFree: true })
  const line = { mpId: productId, num: 1, refId: 1 }
  const openPrizeCheckout = async (...mpList: object[]) =>
    openCheckout(await logInMember(), undefined, { businessType: 21, mpList })
  // Both lines name the same draw. The single line afterwards succeeds, so the refusal is due to
  // the repetition and has used nothing up.
  expect((await openPrizeCheckout(line, line)).code).toBe('130029')
  expect((await openPrizeCheckout(line)).data.finalAmount).toBe(0)
})

test('an ordinary order ignores a bargain, a group or a captain that its request names', async () => {
  const [bargain] = bargains
  const { id: communityGroupHermesId } = groupons[0]
  const { code: hermesOrderCode } = findOrOpenCaptainGroup(groupons[0], members[0].id)
  // All of these would matter in a checkout of their own kind. This one is an ordinary purchase of
  // the pan, so the order may not use up the bargain, join the group or count for the captain.
  const named = {
    bargainOrderId: bargain.id,
    groupBuyCode: buyingGroups[0].code,
    communityGroupHermesId,
    hermesOrderCode,
  }
  addresses.push({ ...addresses[0], id: 902, memberId: members[1].id })
  const shopper = await logInMember('13900000000')
  const { orderCode } = (await submitOrder(shopper, (await openCheckout(shopper, pan, named)).data.sessionId)).data
  expect(bargain.orderCode).toBeUndefined()
  expect(orderByCode(orderCode)).toMatchObject({ groupCode: undefined, hermesOrderCode: undefined })
})

test('a picking card pays only for its own product, and only once', async () => {
  const shopper = await logInMember()
  const cardCode = '60010001'
  const { storeMpId } = (await shopper.get('/frontier-trade-web/frontapi/card/product/get', { cardCode })).data
  const openPickingCardCheckout = (id = storeMpId) =>
    openCheckout(shopper, undefined, { businessType: 16, mpList: [{ storeMpId: id, num: 1, cardCode }] })
  // The card is for one particular product, so another product is refused even though the card
  // itself is still unused.
  expect((await openPickingCardCheckout(pan)).code).not.toBe('0')
  const { data } = await openPickingCardCheckout()
  expect(data.pickupCardAmount).toBe(data.totalAmount)
  // The card covers the goods in full, but not their delivery.
  expect(data.finalAmount).toBe(data.freightAmount)
  const { orderCode } = (await submitOrder(shopper, data.sessionId)).data
  expect((await openPickingCardCheckout()).code).toBe('130029')
  // Cancelling the order releases the card, after which a checkout with it opens again.
  cancelOrder(orderByCode(orderCode)!)
  expect((await openPickingCardCheckout()).code).toBe('0')
})

test('newly added discount codes and gift cards appear in an open checkout', async () => {
  const shopper = await logInMember()
  const { sessionId, userReferral, userGiftCard } = (await openCheckout(shopper)).data
  await shopper.post('/hermes-web/frontapi/mydiscountcode/bind/add', { referralCode: 'lumeno95' })
  await shopper.post('/membra-web/frontapi/mygiftcard/bind/add', { cardPwd: await encrypted(giftCards[2].password) })
  // Opens with the existing `sessionId`, which must stay the same. Both lists are longer by one,
  // so they are read afresh and not kept from the first opening.
  const { data } = await openCheckout(shopper, pan, { sessionId })
  expect(data.sessionId).toBe(sessionId)
  expect(data.userReferral.referralList).toHaveLength(userReferral.referralList.length + 1)
  expect(data.userGiftCard.giftCardList).toHaveLength(userGiftCard.giftCardList.length + 1)

  const mobile = '13912341236'
  const newcomer = await logInOrRegister(mobile)
  await newcomer.post('/sandbox/control/session', { mobile, hasAddresses: true })
  // Members without a discount code must see the checkout's row for discount codes, too, or else they couldn't add
  // their first code.
  expect((await openCheckout(newcomer)).data.userReferral).toEqual({ isAvailable: 1, referralList: [] })
})

test('store coupons can be combined unless they are for the same stores', async () => {
  const shopper = await logInMember()
  const offers = [3500014, 3500016, 3500023, 3500014]
  // The first and the last coupon come from the same offer and so are for the same stores, which
  // is the one combination refused below.
  const [ofOne, another, ofBoth, sameAgain] = offers.map((offerId) => addMemberCoupon(members[0].id, offerId).id)
  const mpList = [pan, skuIdOf('全自动露营帐篷')].map((storeMpId) => ({ storeMpId, num: 3 }))
  const { sessionId } = (await openCheckout(shopper, undefined, { mpList })).data
  const chooseCoupons = async (...userCouponIdList: number[]) =>
    (await changeCheckout(shopper, 'user/coupon', sessionId, { userCouponIdList })).code
  expect([
    await chooseCoupons(ofOne, another),
    await chooseCoupons(ofBoth, ofOne),
    await chooseCoupons(1, ofOne),
  ]).toEqual(['0', '0', '0'])
  expect(await chooseCoupons(ofOne, sameAgain)).not.toBe('0')
})

test('a pre-sale is paid in two steps: first the deposit, then the balance', async () => {
  const shopper = await logInMember()
  const crab = productByName('阳澄湖大闸蟹')
  const checkoutFields = { businessType: 13, mpList: [{ storeMpId: crab.skus[0].id, num: 2, mainHermesId: 1900001 }] }
  const { data } = await openCheckout(shopper, undefined, checkoutFields)
  const { deposit, balanceDue, depositSwell, presellPrice } = data.mpList[0].presell
  expect(data.finalAmount).toBe(deposit)
  // The deposit counts for more than was paid. If two pieces at 100 yuan have a deposit that
  // counts for 40, the balance is 160, whatever the deposit itself was.
  expect(depositSwell + balanceDue).toBeCloseTo(presellPrice * 2)
  const demoPreSale = orders.find(({ preSale }) => preSale && !preSale.depositPaidAt)!
  // The world's example order has one piece, and this checkout has two, so its payment is doubled.
  // Its deposit is in cents, and doubling it and converting it to yuan is a division by 50.
  expect([paymentYuan(demoPreSale) * 2, demoPreSale.preSale!.deposit / 50]).toEqual([deposit + balanceDue, deposit])
  const { orderCode } = (await submitOrder(shopper, data.sessionId)).data
  await payWithOutcome(shopper, orderCode, 'success')
  const openBalanceCheckout = () => openCheckout(shopper, undefined, { businessType: 31, orderCode, mpList: undefined })
  // The deposit is paid, but the period for the balance hasn't begun.
  expect((await openBalanceCheckout()).code).toBe('130029')

  // Reads the start time as UTC+8 and moves the clock to one hour after it.
  moveClock(Date.parse(`${data.mpList[0].presell.balanceDueStartTime.replace(' ', 'T')}+08:00`) - now() + hour)
  const due = (await openBalanceCheckout()).data
  expect(due).toMatchObject({ finalAmount: balanceDue, mpList: [{ orderCode, presell: { deposit, balanceDue } }] })
  // The total shows the full price. Taking off the deposit and the reduction leaves the balance,
  // so the extra value of the deposit is part of the reduction.
  expect(due.totalAmount - deposit - due.hermesAmount).toBeCloseTo(balanceDue)
  const order = orders.find(({ code }) => code === orderCode)!
  expect(due.receiveAddress).toMatchObject({ userName: order.receiver.name, detailAddress: order.receiver.address })
  await changeCheckout(shopper, 'user/remark', due.sessionId, { note: '请用冰袋' })
  // Submitting the balance continues the existing order and returns its code, instead of placing a
  // second order.
  expect((await submitOrder(shopper, due.sessionId)).data).toEqual({ orderCode, orderAmount: due.finalAmount })
  expect(order.parts[0]).toMatchObject({ delivery: '普通快递', note: '请用冰袋' })
  // The note was saved with the order, and a newly opened checkout for the balance starts from it.
  expect((await openBalanceCheckout()).data.note).toBe('请用冰袋')
  await payWithOutcome(shopper, orderCode, 'success')
  // The second payment completes the purchase, so the order now waits for shipping.
  expect(order.status).toBe(orderStatus.toShip)
  expect(paymentYuan(order)).toBeCloseTo(deposit + balanceDue)
})

test('a pre-sale can be cancelled after its deposit is paid only if the deposit is refundable', async () => {
  const shopper = await logInMember()
  for (const [mpId, isSafe] of [
    [exampleProductIds.refundableDeposit, true],
    [exampleProductIds.deposit, false],
  ] as const) {
    const [{ id }] = productAndSkuById(mpId)!.product.skus
    const { data } = await openCheckout(shopper, id, { businessType: 13 })
    expect(data.mpList[0].presell.depositRefundable).toBe(Number(isSafe))
    const { orderCode } = (await submitOrder(shopper, data.sessionId)).data
    await payWithOutcome(shopper, orderCode, 'success')
    expect(canCancelOrder(orderByCode(orderCode)!)).toBe(isSafe)
  }
})

describe('a group purchase', () => {
  // Without a code, the purchase starts a new group; with one, it joins that group. The campaign
  // has groups of two, so a single further buyer fills one.
  const groupBuyFields = (groupBuyCode?: string) => {
    const { id, productId } = campaigns.find(({ type, groupSize }) => type === 2100 && groupSize === 2)!
    const mpList = [{ storeMpId: productAndSkuById(productId)!.product.skus[0].id, num: 1, mainHermesId: id }]
    return { businessType: 20, groupBuyCode, mpList }
  }

  test('adds each buyer to the group once they have paid, until the group is full', async () => {
    const [first, second, third] = [
      await logInMember(),
      await logInMember('13900000000'),
      await logInOrRegister('13712340001'),
    ]
    // Gives the second and the third shopper an address, or their checkouts would be refused for
    // that reason. The third has just registered and is therefore the last member.
    for (const memberId of [members[1].id, members.at(-1)!.id])
      addresses.push({ ...addresses[0], id: 900 + memberId, memberId })
    const buyInGroup = async (shopper: Shopper, groupBuyCode?: string) => {
      const { sessionId } = (await openCheckout(shopper, undefined, groupBuyFields(groupBuyCode))).data
      const { orderCode } = (await submitOrder(shopper, sessionId)).data
      await payWithOutcome(shopper, orderCode, 'success')
      // Reads the group's code after the payment, since a buyer belongs to a group only from then
      // on.
      return orders.find(({ code }) => code === orderCode)!.groupCode
    }
    const code = await buyInGroup(first)
    const group = buyingGroups.find((group) => group.code === code)!
    // The first buyer can't fill the group by buying again.
    expect((await openCheckout(first, undefined, groupBuyFields(code))).code).toBe('130029')
    expect(buyingGroupStatusOf(group)).toBe(collageStatuses.forming)
    expect(await buyInGroup(second, code)).toBe(code)
    expect(buyingGroupStatusOf(group)).toBe(collageStatuses.succeeded)
    expect((await openCheckout(third, undefined, groupBuyFields(code))).code).toBe('130029')
    const [{ mainHermesId }] = groupBuyFields().mpList
    // Each of the two paid purchases counts as one use of the promotion; the refused attempts
    // leave no trace.
    expect(promotionUses.filter(({ promotionId }) => promotionId === mainHermesId)).toHaveLength(2)
  })

  test('costs the prices that were shown for buying together and for buying alone', async () => {
    const shopper = await logInMember()
    const isInStock = ({ productId }: { productId: number }) =>
      priceOf(productAndSkuById(productId)!.product, productAndSkuById(productId)!.product.skus[0]).stock > 0
    for (const { id: mainHermesId, productId } of runningGroupPurchases().filter(isInStock)) {
      const [{ id: ids }] = productAndSkuById(productId)!.product.skus
      const [row] = (await shopper.get('/social-web/frontapi/searchresult/mp/pricestock/list', { ids })).data
      const mpList = [{ storeMpId: ids, num: 1, mainHermesId }]
      // Opens the same goods twice, with the same campaign in the line. The business type alone
      // decides between the price for a group and the price for a single buyer.
      const [together, alone] = await Promise.all(
        [20, 10].map(
          async (businessType) => (await openCheckout(shopper, ids, { businessType, mpList })).data.totalAmount,
        ),
      )
      expect({ together, alone }).toEqual({ together: row.hermesPrice, alone: row.salePriceWithTax })
    }
  })

  test('invites friends to the variant that was bought, at its price', async () => {
    const [founder, friend] = [await logInMember(), await logInOrRegister('13712340001')]
    addresses.push({ ...addresses[0], id: 999, memberId: members.at(-1)!.id })
    const hasDearerVariantInStock = ({ productId }: { productId: number }) => {
      const [first, second] = productAndSkuById(productId)!.product.skus
      // The second variant must cost more, so that a mix-up with the first would show in the
      // price, and needs at least two pieces, for the founder and the friend. A product with one
      // variant gives undefined, which compares as false.
      return second?.price > first.price && priceOf(productAndSkuById(productId)!.product, second).stock > 1
    }
    const { id: mainHermesId, productId } = runningGroupPurchases().find(hasDearerVariantInStock)!
    const storeMpId = productAndSkuById(productId)!.product.skus[1].id
    const wanted = { businessType: 20, mpList: [{ storeMpId, num: 1, mainHermesId }] }
    const { sessionId, totalAmount: price } = (await openCheckout(founder, undefined, wanted)).data
    const { orderCode } = (await submitOrder(founder, sessionId)).data
    await payWithOutcome(founder, orderCode, 'success')

    const collage = '/hermes-web/frontapi/collage'
    const [row] = (await founder.get(`${collage}/user/get`, { page: 1, limit: 9 })).data
    const goods = (await friend.get(`${collage}/mp/code`, { code: row.code })).data
    expect([row.orderCode, row.hermesPrice]).toEqual([orderCode, price])
    // The friend's page must offer the founder's variant at the founder's price, not the product's
    // first variant.
    expect(goods).toMatchObject({ storeMpId, basePrice: price })
    expect(
      (await openCheckout(friend, undefined, { ...wanted, groupBuyCode: row.code })).data.finalAmount,
    ).toBeGreaterThan(0)
  })

  test('promises its buyer a refund if the group doesn’t fill up within a day', async () => {
    const shopper = await logInMember()
    const { orderCode } = (
      await submitOrder(shopper, (await openCheckout(shopper, undefined, groupBuyFields())).data.sessionId)
    ).data
    await payWithOutcome(shopper, orderCode, 'success')
    expect(promotionUses).toHaveLength(1)
    // One hour more than the day that a group has to fill up. Nobody joins in the meantime.
    moveClock(25 * hour)
    const order = (await shopper.get('/oms-api/frontapi/myorder/detail/get', { orderCode })).data
    // Searches the whole response as text, so the test doesn't depend on the field that holds the
    // promise.
    expect(JSON.stringify(order)).toContain('拼团失败，已付款项将在1至3个工作日内原路退回')
    const { data: messages } = (await shopper.get('/social-web/frontapi/news/message/list')).data
    expect(messages[0]).toMatchObject({ msgTitle: '拼团失败' })
    // The failed group gives back its use of the promotion, so it no longer counts against a limit
    // for its buyer.
    expect(promotionUses).toHaveLength(0)
  })
})

describe('the checkout', () => {
  const far = { latitude: 43.8256, longitude: 87.6168 }
  // What the app needs to show the goods concerned. The refusals that are about an address or an
  // empty cart carry no such list.
  const named = [{ mpId: expect.any(Number), mpName: expect.any(String), mainPictureUrl: expect.any(String) }]

  // Each row has the code, the case, the member's mobile number or undefined for the usual member,
  // the fields that replace the defaults, and the expected data, if any.
  test.each([
    ['130190', 'without an address', '13712340001', {}],
    ['130196', 'when the usual address lies elsewhere', undefined, far],
    ['130029', 'for an empty cart', undefined, { businessType: 1, mpList: undefined }],
    ['130191', 'where goods aren’t sold', undefined, { userAddressId: 2, ...singleGoods('鲜奶草莓蛋糕') }, named],
    ['130193', 'when there are too few', undefined, singleGoods('麦饭石不粘平底锅', 9999), named],
    ['130211', 'for goods of the past', undefined, singleGoods('2025年台历'), named],
  ])('refuses with code %s %s', async (code, _, mobile, fields, data?: object) => {
    const refused = await openCheckout(mobile ? await logInOrRegister(mobile) : await logInMember(), pan, fields)
    // The message is repeated in `errorMessage`. For rows without data, `toEqual` accepts a
    // missing field as undefined.
    expect(refused).toEqual({ code, message: expect.any(String), errorMessage: refused.message, data })
  })

  test('uses a member’s only address, even if it isn’t the default', async () => {
    const shopper = await logInOrRegister('13712340001')
    const memberId = members.at(-1)!.id
    // This is the new member's single address and is explicitly not the default, so a search for
    // the default alone would find nothing.
    addresses.push({ ...addresses[0], id: 999, memberId, isDefault: false })
    expect((await openCheckout(shopper)).data.receiveAddress.id).toBe(999)
  })

  test('refuses with code 130196 if its address was deleted, and opens again with another address', async () => {
    const shopper = await logInMember()
    const { sessionId } = (await openCheckout(shopper, pan, { userAddressId: 2 })).data
    await shopper.post('/crm-web/frontapi/myaddress/address/delete', { id: 2 })
    // The session remembers a deleted address, and so does the request. The refusal must not end
    // the session, because the next request continues it with another address.
    expect((await openCheckout(shopper, pan, { userAddressId: 2, sessionId })).code).toBe('130196')
    expect((await openCheckout(shopper, pan, { userAddressId: 1, sessionId })).data.receiveAddress.id).toBe(1)
  })
})
