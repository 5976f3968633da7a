/*
 * Feeds partial service responses through `checkoutFromResponse` and checks what the gaps become:
 * a default, the value of the previous checkout, or nothing. Further tables cover when goods count
 * as free and how a checkout is divided into stores. The expectations mostly concern amounts,
 * because a wrongly filled gap would show a price that the service never sent.
 */
import { expect, test } from 'vitest'
import type { CheckoutResponse, CheckoutLine } from '@/api/checkout'
import { areGoodsFree, checkoutStoresOf, checkoutFromResponse } from './checkout-from-response'

// An empty child is added to each response, and its `finalAmount` shows the default that stores
// inherit. For points and a coupon, 30 + 8 - 10 - 28 leaves 0, so the sum is 0. Without reductions
// 38 is left, so the sum stays unknown.
test.each([
  ['a free trial', {}, 0],
  [
    'what points and a coupon pay',
    { totalAmount: 30, freightAmount: 8, couponShare: 10, pointShare: { usedMoney: 28 } },
    0,
  ],
  ['goods that nothing is taken off', { totalAmount: 30, freightAmount: 8 }, undefined],
  ['a store of an order that costs something', { totalAmount: 30, finalAmount: 30 }, undefined],
])('if the service sends no amount to pay for %s, it counts as %s', (_, response, sum) => {
  expect(checkoutFromResponse({ ...response, children: [{}] }).children![0].finalAmount).toBe(sum)
})

const deliveryMode = { code: '10', subCode: 1 }
/**
 * The previous checkout for the next table. Its parts get the keys "甲 0" and "乙 0".
 */
const former = checkoutFromResponse({
  storeName: '甲',
  payType: { payType: 2 },
  couponShare: 10,
  children: [{ storeName: '甲' }, { storeName: '乙', deliveryMode }],
})
// In the second case 乙 comes first, although it was second before: parts are matched by key, not
// by position. Payment method 2 is dropped once the new list offers only 1. `couponShare` isn't a
// lasting field, so its absence means that the coupon no longer applies.
test.each([
  ['the chosen payment method stays', {}, 'payType', { payType: 2 }],
  ['the chosen delivery of a store stays', { children: [{ storeName: '乙' }] }, 'children', [{ deliveryMode }]],
  ['the key for a store’s note and invoice stays the same', {}, 'key', '甲 0'],
  ['a payment method that is no longer offered is removed', { payTypeList: [{ payType: 1 }] }, 'payType', undefined],
  ['a coupon’s reduction is removed', {}, 'couponShare', undefined],
] as const)('if a later response of the checkout leaves out a field, %s', (_, response, field, value) => {
  // The value is wrapped in an object because `toMatchObject` doesn't accept a bare string or
  // `undefined`.
  const { [field]: kept } = checkoutFromResponse(response as CheckoutResponse, former)
  expect({ kept }).toMatchObject({ kept: value })
})

test('after a delivery mode is chosen, the earlier alternatives can still be chosen', () => {
  const [delivered, pickedUp] = ['23', '24'].map((code) => ({ code, freight: 0 }))
  const loadedCheckout = checkoutFromResponse({ children: [{ storeName: '甲', deliveryList: [delivered, pickedUp] }] })
  const storePart = { deliveryMode: pickedUp, deliveryList: [pickedUp] }
  const { children } = checkoutFromResponse(
    { children: ['甲', '乙'].map((storeName) => ({ storeName, ...storePart })) },
    loadedCheckout,
    true,
  )
  // 甲 keeps both options from the loaded checkout, although the response lists only one. 乙 has no
  // earlier part, so the response's own list stands.
  expect(children).toMatchObject([{ deliveryList: [delivered, pickedUp] }, { deliveryList: [pickedUp] }])
})

// Whatever the member's accounts, coupons and codes pay is added back before the comparison with
// freight. Goods for 7.9 with freight 8 and a coupon of 8 leave 7.9 to pay, less than the freight,
// yet 7.9 + 8 exceeds 8, so they aren't free. The deposit of 5 is below the freight too; only its
// `presell` line rules it out.
test.each([
  ['a trial', { finalAmount: 0 }, true],
  ['a prize whose freight is paid', { finalAmount: 8, freightAmount: 8 }, true],
  ['a prize whose freight a card pays', { finalAmount: 0, freightAmount: 8, giftCardAmount: 8 }, true],
  ['goods that points pay', { finalAmount: 8, freightAmount: 8, pointShare: { usedMoney: 20 } }, false],
  ['goods with freight', { finalAmount: 127, freightAmount: 8 }, false],
  ['goods whose sum isn’t told', { freightAmount: 8 }, false],
  ['goods as dear as what a coupon takes off', { finalAmount: 7.9, freightAmount: 8, couponShare: 8 }, false],
  ['goods as dear as what a code takes off', { finalAmount: 7.9, freightAmount: 8, referralShare: 8 }, false],
  ['a deposit', { finalAmount: 5, freightAmount: 8, mpList: [{ presell: { deposit: 5 } }] as CheckoutLine[] }, false],
])('only trials and prizes count as free of charge: %s', (_, order, isFree) => expect(areGoodsFree(order)).toBe(isFree))

const [tea, apples] = [
  { storeId: 1, num: 1 },
  { storeId: 2, num: 3 },
] as CheckoutLine[]
// In the first case the stores are derived from the lines' `storeId`, and the total count of 4
// must become 1 and 3. In the second, only the first part has its own sum; the other must not take
// over 155.84.
test.each([
  ['is one for all stores', { storeId: 1, storeName: '茶庄', num: 4, mpList: [tea, apples] }, [undefined, undefined]],
  [
    'has a part for each',
    { children: [{ mpList: [tea], finalAmount: 134.4 }, { mpList: [apples] }] },
    [134.4, undefined],
  ],
])(
  'if a checkout %s, each store shows its own number of goods, and no amount that the service hasn’t sent',
  (_, response, sums) => {
    const order = { finalAmount: 155.84, needTotalPoint: 20, packageAmount: 2 }
    const stores = checkoutStoresOf(checkoutFromResponse({ ...order, ...response }))
    expect(stores.map(({ num }) => num)).toEqual([1, 3])
    expect(stores.map(({ finalAmount }) => finalAmount)).toEqual(sums)
    for (const { needTotalPoint, packageAmount } of stores)
      expect([needTotalPoint, packageAmount]).toEqual([undefined, undefined])
  },
)
