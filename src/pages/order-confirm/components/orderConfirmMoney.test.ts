/*
 * Checks the rows of the checkout's price summary. Responses pass through `checkoutFromResponse`
 * first, so the component gets the same defaults as in the app.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { CheckoutResponse } from '@/api/checkout'
import { checkoutFromResponse } from '../checkout-from-response'
import orderConfirmMoney from './orderConfirmMoney.vue'

const orderConfig = { allowUseHermes: 1, allowUseStoreCoupon: 1, allowUseReferral: 1 }
const amounts = { hermesAmount: 5, couponShare: 28, referralShare: 3 }

const stubs = Object.fromEntries(
  ['Integral', 'Promotion', 'Coupon', 'Code', 'GiftCard'].map((name) => [`OrderConfirm${name}Popup`, true]),
)
/**
 * Whitespace is removed so that expected rows can be compared as one continuous string.
 */
const shownTextOf = (response: CheckoutResponse) =>
  mount(orderConfirmMoney, { props: { info: checkoutFromResponse(response) }, global: { stubs } })
    .text()
    .replaceAll(/\s/g, '')

// The amounts are the same in both cases. A missing list leaves them in force, while an empty one
// means that no coupon or code is in use, whatever the amount says.
test.each<[string, CheckoutResponse, string[]]>([
  ['is left out', {}, ['促销优惠-¥5.00', '优惠券-¥28.00', '优惠码-¥3.00']],
  ['is empty', { usedHermesList: [], couponShareList: [], referralShareList: [] }, ['优惠券无可用', '优惠码无可用']],
])(
  'the rows for promotions, coupons and discount codes are right if the service’s list of them %s',
  (_, lists, rows) => {
    expect(shownTextOf({ orderConfig, ...amounts, ...lists })).toContain(rows.join(''))
  },
)

// Which deposit counts follows from the sums: 1398 - 300 = 1098, or 1398 - 100 - 200 = 1098 with a
// promotion. In the last case the total is already 1098, so a deposit row would subtract it twice.
test.each<[string, CheckoutResponse, string]>([
  ['is subtracted with the 300 yuan that it counts for', {}, '定金抵扣-¥300.00'],
  [
    'is subtracted with the 200 yuan that were paid if a promotion takes off the rest',
    { hermesAmount: 100 },
    '已付定金-¥200.00',
  ],
  ['isn’t subtracted if the total is already without it', { totalAmount: 1098 }, ''],
])('when a pre-sale’s balance of 1098 yuan is paid, its deposit %s', (_, fields, row) => {
  const presell = { presellPrice: 1398, hermesSubType: 1901, deposit: 200, depositSwell: 300 } as const
  const line = { storeId: 1, storeMpId: 2, itemId: 3, num: 1, salePrice: 1398, orderCode: 'A1', presell }
  const total = fields.totalAmount ?? 1398
  // `toBe` compares the whole text, so an unexpected deposit row fails the last case.
  expect(shownTextOf({ orderConfig: {}, totalAmount: 1398, finalAmount: 1098, mpList: [line], ...fields })).toBe(
    `商品金额¥${total}.00${row}`,
  )
})
