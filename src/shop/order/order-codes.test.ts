/*
 * Mounts the popup with an order's pickup codes and checks its text for one code, for several
 * parcels, and for lists that are empty or absent.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { OrderCodes } from '@/api/my-order'
import OrderCodePopups from './OrderCodePopups.vue'

const list = [{ verificationCode: '8888', packageUrl: ['/a.jpg'], count: 2 }]

// The kind of business arrives as the text "4" or the number 4, and both must lead to the choice
// of parcels. An entry with a product name is listed under that name instead of a parcel number.
test.each<[string, OrderCodes, string]>([
  ['one code', { reasonType: '0', list }, '核销码：8888'],
  ['a code without a reason', { list }, '核销码：8888'],
  ['several parcels', { reasonType: '0', businessType: '4', list: [list[0], { verificationCode: '9' }] }, '包裹2'],
  ['their kind as a number', { businessType: 4, list: [list[0], { verificationCode: '9' }] }, '请选择核销包裹'],
  [
    'goods beside a parcel',
    { businessType: '4', list: [list[0], { verificationCode: '9', productCname: '锅' }] },
    '锅',
  ],
  ['no codes yet', { reasonType: '1', list: [] }, '暂无核销码'],
  ['no codes at all', {}, '暂无核销码'],
  ['nothing left to collect', { reasonType: '2' }, '订单核销完毕'],
])('the popup with an order’s pickup codes shows %s', (_, codes, text) => {
  // The stub keeps the teleported content inside the wrapper, where `text()` can find it.
  const popup = mount(OrderCodePopups, { props: { codes, orderCode: 'A1' }, global: { stubs: { teleport: true } } })
  expect(popup.text()).toContain(text)
})
