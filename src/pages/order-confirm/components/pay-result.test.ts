import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { OrderRecord } from '@/api/my-order'
import orderConfirmPaySuccessHeader from './orderConfirmPaySuccessHeader.vue'

const preSale = (status: number) => ({
  paymentAmount: 214.2,
  presell: { status, presellType: 1, firstPayment: 23.8, finalPayment: 190.4 },
})

test.each<[string, Partial<OrderRecord>, string]>([
  ['money', { paymentAmount: 129 }, '实付金额 ¥129.00'],
  ['the deposit of a pre-sale', preSale(20), '实付金额 ¥23.80'],
  ['its balance', preSale(40), '实付金额 ¥190.40'],
  ['points', { paymentAmount: 0, pmUsedPoints: 600 }, '实付金额 600积分'],
  ['points and money', { paymentAmount: 16, pmUsedPoints: 600 }, '实付金额 600积分+16.00元'],
  [
    'own money',
    { paymentAmount: 0, orderShareAmount: { extField1: 100, pmGiftCardAmount: 29 } },
    '实付金额 钱包 ¥100.00礼品卡 ¥29.00',
  ],
  ['own money and more', { paymentAmount: 29, orderShareAmount: { extField1: 100 } }, '实付金额 ¥29.00'],
])('the result says what was just paid: %s', (_, order, text) => {
  const props = { params: { orderCode: 'A1' }, order: order as OrderRecord, state: 'paid' as const, settings: {} }
  const amount = mount(orderConfirmPaySuccessHeader, { props }).get('.pay-result__amount')
  expect(amount.text().replace(/\s+/g, ' ')).toContain(text)
})
