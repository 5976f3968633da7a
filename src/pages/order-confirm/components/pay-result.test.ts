/*
 * Mounts the payment result header with an order, the payment's parameters and the state `paid`,
 * and compares its text with the expected amount. Each row of the table sets only the fields that
 * decide its case, and the casts let such partial orders pass as full ones.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { OrderRecord } from '@/api/my-order'
import orderConfirmPaySuccessHeader from './orderConfirmPaySuccessHeader.vue'

/**
 * The two payments add up to the total, 23.80 + 190.40 = 214.20, so showing `paymentAmount` would
 * fail each pre-sale row.
 */
const preSaleOrder = (status: number) => ({
  paymentAmount: 214.2,
  presell: { status, presellType: 1, firstPayment: 23.8, finalPayment: 190.4 },
})

/**
 * The provider's discount explains the gap between both amounts: 229 in the order less 5 leaves
 * 224.
 */
const byAlipay = { paymentAmount: '224', paymentThirdparty: '支付宝', payDiscount: '5' }
const dueOnDelivery = (orderPaymentStatus?: number) => ({
  headerVO: { orderPaymentType: 2 } as OrderRecord['headerVO'],
  orderPaymentStatus,
})

test.each<[string, Partial<OrderRecord>, string, object?]>([
  ['money', { paymentAmount: 129 }, '实付金额 ¥129.00'],
  ['the deposit of a pre-sale', preSaleOrder(20), '实付金额 ¥23.80'],
  ['a deposit that the order hasn’t heard of', preSaleOrder(10), '实付金额 ¥23.80'],
  ['its balance', preSaleOrder(40), '实付金额 ¥190.40'],
  ['points', { orderSource: 6, paymentAmount: 0, pmUsedPoints: 600 }, '实付金额 600积分'],
  ['points and money', { orderSource: 6, paymentAmount: 16, pmUsedPoints: 600 }, '实付金额 600积分+16.00元'],
  ['money after a cut by points', { orderSource: 0, paymentAmount: 16, pmUsedPoints: 600 }, '实付金额 ¥16.00'],
  [
    'own money',
    { paymentAmount: 0, orderShareAmount: { extField1: 100, pmGiftCardAmount: 29 } },
    '实付金额 钱包 ¥100.00礼品卡 ¥29.00',
  ],
  ['own money and more', { paymentAmount: 29, orderShareAmount: { extField1: 100 } }, '实付金额 ¥29.00'],
  ['less, since the provider pays a part', { paymentAmount: 229 }, '实付金额 ¥224.00支付宝已优惠 ¥5.00', byAlipay],
  ['nothing yet, but at the door', { paymentAmount: 129, ...dueOnDelivery() }, '订单已提交待付金额 ¥129.00'],
  ['at the door', { paymentAmount: 129, ...dueOnDelivery(1) }, '支付成功实付金额 ¥129.00'],
])('the page after the payment shows the amount that was paid: %s', (_, order, text, payment = {}) => {
  const params = { orderCode: 'A1', ...payment }
  const props = { params, order: order as OrderRecord, state: 'paid' as const, settings: {} }
  // Line breaks and indentation between elements collapse to one space, so the expected texts
  // don't depend on the template's layout.
  expect(mount(orderConfirmPaySuccessHeader, { props }).text().replace(/\s+/g, ' ')).toContain(text)
})
