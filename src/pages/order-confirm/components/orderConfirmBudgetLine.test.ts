/*
 * Checks the shipping time of a pre-sale: type 1 takes a date, as a timestamp or as finished text,
 * and type 2 a number of days after payment.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import orderConfirmBudgetLine from './orderConfirmBudgetLine.vue'

test.each([
  [{ deliveryTimeType: 1, deliveryTime: Date.parse('2027-01-08T00:00:00+0800') }, '2027年01月08日前'],
  [{ deliveryTimeType: 1, deliveryTime: '1月8日' }, '1月8日前'],
  [{ deliveryTimeType: 2, deliveryOfAfterPaymentDay: 3 }, '3天'],
])('a pre-sale with %o shows the shipping time %s', (terms, day) => {
  const model = { presellPrice: 100, hermesSubType: 1901, deposit: 10, ...terms }
  expect(mount(orderConfirmBudgetLine, { props: { model } }).text()).toContain(`完成付款后${day}发货`)
})
