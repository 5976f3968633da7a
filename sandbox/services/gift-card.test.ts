/*
 * Tests electronic gift cards and pickup cards from purchase to use, through the same requests
 * that a shopper sends. The helpers open a checkout, place an order and bind a card. Payment alone
 * is triggered directly in the world, with `payOrder`, as are the additions to its addresses. The
 * steps within a test build on each other: codes appear after payment, and a card can be spent
 * only after it is bound.
 */
import { expect, test } from 'vitest'
import { encrypted, logInOrRegister, logInMember, setPayPassword, type Shopper } from '../testing'
import { addresses, productByName, orderByCode, payOrder } from '../world'

const apiPath = '/membra-web/frontapi'
const checkout = '/frontier-trade-web/frontapi/checkout'

const skuIdOf = (name: string) => productByName(name).skus[0].id
/**
 * Goods whose names end in 卡 are ordered twice, others once. This is why a paid card order below
 * yields two codes.
 */
const openCheckout = (shopper: Shopper, ...names: string[]) =>
  shopper.post(`${checkout}/initorder/post`, {
    businessType: 10,
    mpList: names.map((name) => ({ storeMpId: skuIdOf(name), num: name.endsWith('卡') ? 2 : 1 })),
  })
/**
 * Returns only the response code, where '0' means that the card was bound. `kind` selects the
 * service that receives the password.
 */
const bindCard = async (shopper: Shopper, cardPwd: string, kind = 'mygiftcard') =>
  (await shopper.post(`${apiPath}/${kind}/bind/add`, { cardPwd: await encrypted(cardPwd) })).code

async function placeOrder(shopper: Shopper, name: string): Promise<string> {
  const { sessionId } = (await openCheckout(shopper, name)).data
  const { orderCode } = (await shopper.post(`${checkout}/submitorder/post`, { sessionId })).data
  return orderCode
}

test('a bought gift card can be given away, and gets its money back when the order that it paid is cancelled', async () => {
  const buyer = await logInMember()
  const orderCode = await placeOrder(buyer, '电子礼品卡')
  const loadCardCodes = async (shopper: Shopper) =>
    (await shopper.get(`${apiPath}/mycami/gift/list`, { orderCode })).data
  // Before payment the list is empty; the codes come into being with `payOrder`.
  expect(await loadCardCodes(buyer)).toEqual([])
  payOrder(orderByCode(orderCode)!)
  const [card, other] = await loadCardCodes(buyer)
  expect([card.hasBind, card.faceValue, card.cardPwd.length, other.faceValue]).toEqual([0, 100, 16, 100])
  const order = (await buyer.get('/oms-api/frontapi/myorder/detail/get', { orderCode })).data
  expect(order.vCardType).toBe(33)
  expect([order.operations.canGetCarmine.display, order.operations.canAfterSale.display]).toEqual([true, false])

  const friend = await logInOrRegister('13700000021')
  // The order belongs to the buyer, so the friend gets no codes for it.
  expect(await loadCardCodes(friend)).toBeFalsy()
  // Six attempts at the service for the wrong kind of card are more than the five wrong passwords
  // that block a member in the test below. The next binding still succeeds, so these attempts
  // don't use up the limit.
  for (let count = 0; count < 6; count++) expect(await bindCard(friend, card.cardPwd, 'mypickingcard')).not.toBe('0')
  // The first round binds the card, the second reports with '1' that the friend already has it.
  // The leading space and lower case check that the password is normalised.
  for (const code of ['0', '1']) expect(await bindCard(friend, ` ${card.cardPwd.toLowerCase()}`)).toBe(code)
  // Once the friend has bound the card, even its buyer can't bind it any more.
  expect(await bindCard(buyer, card.cardPwd, 'mycami')).not.toBe('0')
  expect((await loadCardCodes(buyer))[0].hasBind).toBe(1)

  const loadUsableCards = async () => (await friend.get(`${apiPath}/mygiftcard/card/list`, { canUse: 1 })).data
  const { cardInfoList, balanceAmount } = await loadUsableCards()
  expect([cardInfoList.total, balanceAmount]).toEqual([1, 100])
  const [{ id }] = cardInfoList.list
  const { id: memberId } = (await friend.get('/crm-web/frontapi/member/info/get')).data
  // Gives the friend a copy of an existing address, under their own member id, before the checkout
  // starts.
  addresses.push({ ...addresses[0], id: 921, memberId })
  await setPayPassword(friend, '13700000021', '135790')
  const { sessionId } = (await openCheckout(friend, '麦饭石不粘平底锅')).data
  // The card is chosen for this checkout session. Its amount, 100, is compared below with what the
  // records say.
  const { giftCardAmount } = (
    await friend.post(`${checkout}/user/giftcard/update`, { sessionId, giftCardIdList: [id] })
  ).data
  // The pay password is checked for the same session, and the resulting `sign` has to accompany
  // the order that spends the card.
  const proof = { password: await encrypted('135790'), sessionId }
  const { sign } = (await friend.post(`${apiPath}/verifi/paypassword/validate/get`, proof)).data
  const paid = (await friend.post(`${checkout}/submitorder/post`, { sessionId, sign })).data.orderCode
  expect(giftCardAmount).toBe(100)
  expect((await loadUsableCards()).balanceAmount).toBe(0)
  await friend.post('/oms-api/frontapi/myorder/order/cancel/update', { orderCode: paid })
  const loadCardRecords = async (shopper: Shopper) =>
    (await shopper.get(`${apiPath}/mygiftcard/order/list`, { id })).data
  // Newest first: the cancellation brings the balance from 0 back to 100, and before that the
  // payment took it from 100 to 0. Both amounts are positive; the type tells the direction.
  expect((await loadCardRecords(friend)).orderDetailList).toMatchObject([
    { orderCode: paid, type: 1, changeAmount: giftCardAmount, balanceAmount: 100 },
    { orderCode: paid, type: 2, changeAmount: giftCardAmount, balanceAmount: 0 },
  ])
  expect(await loadCardRecords(buyer)).toBeFalsy()
})

test('cards can’t be bought together with other goods, and after five wrong passwords even the right one is refused', async () => {
  const shopper = await logInMember()
  expect((await openCheckout(shopper, '电子礼品卡', '黄油曲奇礼盒')).code).toBe('130029')
  const { finalAmount, payTypeList, orderConfig } = (await openCheckout(shopper, '电子礼品卡')).data
  // Two cards of 100 each make 200. Only one way to pay is offered, and platform coupons aren't
  // allowed.
  expect([finalAmount, payTypeList.length, orderConfig.allowUsePlatformCoupon]).toEqual([200, 1, 0])

  const orderCode = await placeOrder(shopper, '黄油曲奇提货卡')
  payOrder(orderByCode(orderCode)!)
  const [card] = (await shopper.get(`${apiPath}/mycami/picking/list`, { orderCode })).data
  expect(card.giftMpName).toContain('黄油曲奇礼盒')
  for (let count = 0; count < 5; count++) expect(await bindCard(shopper, `ABCD${count}`)).not.toBe('0')
  // The wrong passwords went to the gift card service, yet the pickup card service refuses too, so
  // both share the limit.
  expect(await bindCard(shopper, card.cardPwd, 'mypickingcard')).not.toBe('0')
  // Another member can still bind the same card: the block applies to the member who guessed, not
  // to the card.
  expect(await bindCard(await logInMember('13900000000'), card.cardPwd, 'mypickingcard')).toBe('0')
})
