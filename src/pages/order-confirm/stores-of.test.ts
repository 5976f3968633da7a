/*
 * Checks when `wholeCheckout` fills in a sum of 0 for a store's part that names none.
 */
import { expect, test } from 'vitest'
import { wholeCheckout } from './stores-of'

test.each([
  ['a free trial', {}, 0],
  [
    'what points and a coupon pay',
    { totalAmount: 30, freightAmount: 8, couponShare: 10, pointShare: { usedMoney: 28 } },
    0,
  ],
  ['goods that nothing is taken off', { totalAmount: 30, freightAmount: 8 }, undefined],
  ['a store of an order that costs something', { totalAmount: 30, finalAmount: 30 }, undefined],
])('%s: where no sum to pay is told, it is %s', (_, answer, sum) => {
  // Points and coupon cover everything: 30 + 8 - 10 - 28 = 0.
  expect(wholeCheckout({ ...answer, children: [{}] }).children![0].finalAmount).toBe(sum)
})
