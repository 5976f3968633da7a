/*
 * Follows equity cards from purchase or free receipt through renewal to expiry, using the requests
 * that the app sends and a clock that the tests move. Paying takes two steps: the cashier creates
 * a payment, and a form sent to the payment page confirms it. The effects are then checked from
 * several sides: card detail, own cards, records and a coupon tied to the card.
 */
import { expect, test } from 'vitest'
import { app } from '../app'
import { logInOrRegister, logInMember, type Shopper } from '../testing'
import { day, equityCards, givePoints, moveClock, equityCardReceiveTypes } from '../world'

const equityCardPath = '/membra-web/frontapi/myequitycard'
const cashier = '/frontier-trade-web/frontapi/cashier'
const findCardByReceiveType = (type: number) => equityCards.find(({ receiveType }) => receiveType === type)!

const loadMemberId = async ({ get }: Shopper) => (await get('/crm-web/frontapi/member/info/get')).data.id as number
const loadCardDetail = async ({ get }: Shopper, id: number) => (await get(`${equityCardPath}/card/get`, { id })).data
/**
 * Each call also checks that the number of cards in the wallet equals the total of the list, so
 * the two can't drift apart unnoticed.
 */
const loadOwnCards = async ({ get }: Shopper) => {
  const { interestsNum } = (await get('/membra-web/frontapi/mywallet/detail/get')).data
  const response = await get(`${equityCardPath}/card/list`)
  expect(response).toHaveProperty('total', interestsNum)
  return response.data
}

/**
 * Returns the amount to pay, or `undefined` if the cashier refuses the order. The amount comes
 * from the service: the request names 0.01 yuan, yet the tests expect the card's price.
 */
async function payForCard(shopper: Shopper, orderCode: string) {
  const { data } = await shopper.post(`${cashier}/pay/add`, { orderCode, paymentConfigId: 1, orderAmount: 0.01 })
  if (!data) return undefined
  // The payment message carries the address of the payment page. Its parameters are sent back to
  // it as form fields with a successful outcome, as if the shopper had confirmed there.
  const { searchParams, href } = new URL(data.paymentMessage.od)
  const body = new URLSearchParams({ ...Object.fromEntries(searchParams), outcome: 'success' }).toString()
  await app.request(href, { method: 'POST', body, headers: { 'content-type': 'application/x-www-form-urlencoded' } })
  return data.paymentAmount
}

test('an equity card can be paid only once, and renewed shortly before it expires', async () => {
  const shopper = await logInOrRegister('13700000031')
  // The card must have a term, since one that never expires couldn't be renewed or run out later
  // in the test.
  const card = equityCards.find(({ receiveType, term }) => receiveType === equityCardReceiveTypes.bought && term)!
  const [couponId] = (await loadCardDetail(shopper, card.id)).coupons.map(({ hermesId }: any) => hermesId)
  const receiveCoupon = async () =>
    (await shopper.post('/hermes-web/frontapi/common/user/coupon/receive', { id: couponId })).code
  // The coupon belongs to the card, so it must be refused now and succeed after the purchase.
  expect(await receiveCoupon()).not.toBe('0')

  const [first, second, third] = [1, 2, 3].map((number) => `_${number}`)
  // An order code consists of the card's number, the member's id and an ending that tells repeated
  // purchases apart.
  const makeOrderCode = async (end: string) => `${card.no}_${await loadMemberId(shopper)}${end}`
  // The code contains the shopper's id, so another member can't pay with it. The next payment uses
  // the same code, which shows that the refused attempt didn't use it up.
  expect(await payForCard(await logInMember(), await makeOrderCode(first))).toBeUndefined()
  expect(await payForCard(shopper, await makeOrderCode(first))).toBe(card.receiveValue)
  expect(
    (await shopper.post(`${cashier}/gateway/get`, { orderCode: await makeOrderCode(first) })).data.orderAmount,
  ).toBe(0)
  // A new order code doesn't help while the card is far from its expiry: buying it again is
  // refused until it can be renewed.
  expect(await payForCard(shopper, await makeOrderCode(second))).toBeUndefined()
  expect(await loadCardDetail(shopper, card.id)).toMatchObject({ isReceive: 1, canRenew: 0, isEffective: 1 })
  expect(await receiveCoupon()).toBe('0')
  const [{ cardId, realExpirationTime }] = await loadOwnCards(shopper)
  expect(cardId).toBe(card.id)

  // Moves to two days before the end of the term, when renewal is possible.
  moveClock(card.term! - 2 * day)
  expect((await loadCardDetail(shopper, card.id)).canRenew).toBe(1)
  expect(await payForCard(shopper, await makeOrderCode(third))).toBe(card.receiveValue)
  // Renewal extends the old end and doesn't start from the day of payment. A card of 30 days that
  // is renewed on day 28 lasts until day 60, not day 58.
  expect((await loadOwnCards(shopper))[0].realExpirationTime).toBe(realExpirationTime + card.term!)
  const records = (await shopper.get(`${equityCardPath}/record/list`)).data
  expect(records.map(({ price }: any) => price)).toEqual([card.receiveValue, card.receiveValue])

  // The renewed card ends two terms after the purchase, so three more terms are surely beyond it.
  // The list of invalid cards then has one entry, although the card was paid for twice.
  moveClock(3 * card.term!)
  expect(await loadOwnCards(shopper)).toEqual([])
  expect((await shopper.get(`${equityCardPath}/invalid/list`)).data).toHaveLength(1)
})

test('an equity card for points needs enough points, and one for sale can’t be received for free', async () => {
  const shopper = await logInOrRegister('13700000032')
  const receiveCard = async (id: number) => (await shopper.post(`${equityCardPath}/bind/update`, { id })).code
  const [bought, earned, free] = [
    equityCardReceiveTypes.bought,
    equityCardReceiveTypes.byPoints,
    equityCardReceiveTypes.free,
  ].map(findCardByReceiveType)
  // The first card has to be paid for, and the second needs points that the new member doesn't
  // have yet.
  expect([await receiveCard(bought.id), await receiveCard(earned.id)]).not.toContain('0')
  // The loop runs once for each letter, so five times. Receiving a card that the member already
  // has is answered as a success.
  for (const _ of 'twice') expect(await receiveCard(free.id)).toBe('0')
  givePoints(await loadMemberId(shopper), earned.receiveValue!, '活动奖励')
  const { currentValue } = await loadCardDetail(shopper, earned.id)
  expect(currentValue).toBeGreaterThanOrEqual(earned.receiveValue!)
  expect(await receiveCard(earned.id)).toBe('0')
  // The card received last comes first.
  expect((await loadOwnCards(shopper)).map(({ cardId }: any) => cardId)).toEqual([earned.id, free.id])
  const { details } = (await shopper.get(`${equityCardPath}/center/list`)).data
  // The free card has been received and can't be renewed, so the centre no longer offers it.
  expect(details.list.map(({ id }: any) => id)).not.toContain(free.id)
})
