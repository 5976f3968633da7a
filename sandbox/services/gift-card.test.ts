import { expect, test } from 'vitest'
import { encrypted, join, member, setPayPassword, type Shopper } from '../testing'
import { addresses, goodsNamed, orderOf, payOrder } from '../world'

const own = '/membra-web/frontapi'
const checkout = '/frontier-trade-web/frontapi/checkout'

const skuOf = (name: string) => goodsNamed(name).skus[0].id
const open = (shopper: Shopper, ...names: string[]) =>
  shopper.post(`${checkout}/initorder/post`, {
    businessType: 10,
    mpList: names.map((name) => ({ storeMpId: skuOf(name), num: name.endsWith('卡') ? 2 : 1 })),
  })
const bind = async (shopper: Shopper, cardPwd: string, kind = 'mygiftcard') =>
  (await shopper.post(`${own}/${kind}/bind/add`, { cardPwd: await encrypted(cardPwd) })).code

async function buy(shopper: Shopper, name: string): Promise<string> {
  const { sessionId } = (await open(shopper, name)).data
  const { orderCode } = (await shopper.post(`${checkout}/submitorder/post`, { sessionId })).data
  return orderCode
}

test('a bought gift card can be given away, and gets its money back when the order that it paid is cancelled', async () => {
  const buyer = await member()
  const orderCode = await buy(buyer, '电子礼品卡')
  const codes = async (shopper: Shopper) => (await shopper.get(`${own}/mycami/gift/list`, { orderCode })).data
  expect(await codes(buyer)).toEqual([])
  payOrder(orderOf(orderCode)!)
  const [card, other] = await codes(buyer)
  expect([card.hasBind, card.faceValue, card.cardPwd.length, other.faceValue]).toEqual([0, 100, 16, 100])
  const order = (await buyer.get('/oms-api/frontapi/myorder/detail/get', { orderCode })).data
  expect(order.vCardType).toBe(33)
  expect([order.operations.canGetCarmine.display, order.operations.canAfterSale.display]).toEqual([true, false])

  const friend = await join('13700000021')
  expect(await codes(friend)).toBeFalsy()
  for (let count = 0; count < 6; count++) expect(await bind(friend, card.cardPwd, 'mypickingcard')).not.toBe('0')
  for (const code of ['0', '1']) expect(await bind(friend, ` ${card.cardPwd.toLowerCase()}`)).toBe(code)
  expect(await bind(buyer, card.cardPwd, 'mycami')).not.toBe('0')
  expect((await codes(buyer))[0].hasBind).toBe(1)

  const list = async () => (await friend.get(`${own}/mygiftcard/card/list`, { canUse: 1 })).data
  const { cardInfoList, balanceAmount } = await list()
  expect([cardInfoList.total, balanceAmount]).toEqual([1, 100])
  const [{ id }] = cardInfoList.list
  const { id: memberId } = (await friend.get('/crm-web/frontapi/member/info/get')).data
  addresses.push({ ...addresses[0], id: 921, memberId })
  await setPayPassword(friend, '13700000021', '135790')
  const { sessionId } = (await open(friend, '麦饭石不粘平底锅')).data
  const { giftCardAmount } = (
    await friend.post(`${checkout}/user/giftcard/update`, { sessionId, giftCardIdList: [id] })
  ).data
  const proof = { password: await encrypted('135790'), sessionId }
  const { sign } = (await friend.post(`${own}/verifi/paypassword/validate/get`, proof)).data
  const paid = (await friend.post(`${checkout}/submitorder/post`, { sessionId, sign })).data.orderCode
  expect(giftCardAmount).toBe(100)
  expect((await list()).balanceAmount).toBe(0)
  await friend.post('/oms-api/frontapi/myorder/order/cancel/update', { orderCode: paid })
  const records = async (shopper: Shopper) => (await shopper.get(`${own}/mygiftcard/order/list`, { id })).data
  expect((await records(friend)).orderDetailList).toMatchObject([
    { orderCode: paid, type: 1, changeAmount: giftCardAmount, balanceAmount: 100 },
    { orderCode: paid, type: 2, changeAmount: giftCardAmount, balanceAmount: 0 },
  ])
  expect(await records(buyer)).toBeFalsy()
})

test('cards can’t be bought together with other goods, and after five wrong passwords even the right one is refused', async () => {
  const shopper = await member()
  expect((await open(shopper, '电子礼品卡', '黄油曲奇礼盒')).code).toBe('130029')
  const { finalAmount, payTypeList, orderConfig } = (await open(shopper, '电子礼品卡')).data
  expect([finalAmount, payTypeList.length, orderConfig.allowUsePlatformCoupon]).toEqual([200, 1, 0])

  const orderCode = await buy(shopper, '黄油曲奇提货卡')
  payOrder(orderOf(orderCode)!)
  const [card] = (await shopper.get(`${own}/mycami/picking/list`, { orderCode })).data
  expect(card.giftMpName).toContain('黄油曲奇礼盒')
  for (let count = 0; count < 5; count++) expect(await bind(shopper, `ABCD${count}`)).not.toBe('0')
  expect(await bind(shopper, card.cardPwd, 'mypickingcard')).not.toBe('0')
  expect(await bind(await member('13900000000'), card.cardPwd, 'mypickingcard')).toBe('0')
})
