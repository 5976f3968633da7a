import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { CheckoutAnswer } from '@/api/checkout'
import { wholeCheckout } from '../stores-of'
import orderConfirmMoney from './orderConfirmMoney.vue'

const orderConfig = { allowUseHermes: 1, allowUseStoreCoupon: 1, allowUseReferral: 1 }
const amounts = { hermesAmount: 5, couponShare: 28, referralShare: 3 }

test.each<[string, CheckoutAnswer, string[]]>([
  ['is left out', {}, ['促销优惠-¥5.00', '优惠券-¥28.00', '优惠码-¥3.00']],
  ['is empty', { usedHermesList: [], couponShareList: [], referralShareList: [] }, ['优惠券无可用', '优惠码无可用']],
])('what promotions, coupons and codes take off is shown where the list of them %s', (_, lists, rows) => {
  const info = wholeCheckout({ orderConfig, ...amounts, ...lists })
  const stubs = Object.fromEntries(
    ['Integral', 'Promotion', 'Coupon', 'Code', 'GiftCard'].map((name) => [`OrderConfirm${name}Popup`, true]),
  )
  const shown = mount(orderConfirmMoney, { props: { info }, global: { stubs } })
  expect(shown.text().replaceAll(/\s/g, '')).toContain(rows.join(''))
})
