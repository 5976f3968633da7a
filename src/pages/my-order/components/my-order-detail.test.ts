/*
 * Mounts the blocks of the order's page one by one, and the order's card from the list, and checks
 * the text that each shows for a given order. The clock is fixed, the router's push is a mock and
 * the group service is mocked, so countdowns, navigation and group data depend only on the test.
 * Small builders such as mountTitle and presellWithStatus supply a base order, and each case
 * overrides the fields that it is about.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getCollageInfo, type CollageGroup } from '@/api/collage'
import type { OrderHeader, OrderRecord } from '@/api/my-order'
import { picture } from '@/components/pictures'
import { globalStore } from '@/store'
import { minCache } from '@/utils/min-cache'
import { nextOrderChangeTimeOf } from '../next-order-change'
import myOrderDetailAddress from './myOrderDetailAddress.vue'
import myOrderDetailFee from './myOrderDetailFee.vue'
import myOrderDetailGroup from './myOrderDetailGroup.vue'
import myOrderDetailStore from './myOrderDetailStore.vue'
import myOrderDetailTitle from './myOrderDetailTitle.vue'
import myOrderOrderItem from './myOrderOrderItem.vue'

const push = vi.hoisted(() => vi.fn())
const currentRoute = { name: 'MyOrderDetail', query: { orderCode: 'A1' } }
// Keeps the real module and replaces only useRouter, so that other exports still work for the
// components.
vi.mock('@/kit/pages', async (load) => ({ ...(await load<object>()), useRouter: () => ({ push, currentRoute }) }))
vi.mock('@/api/collage')

beforeEach(() => {
  push.mockClear()
  // Countdowns are measured from noon at +08:00, so a deadline of 13:05:00 leaves 1 hour and 5
  // minutes wherever the tests run.
  vi.useFakeTimers({ now: Date.parse('2024-05-01T12:00:00+08:00') })
})
afterEach(() => void vi.useRealTimers())

const mountBlock = (block: object, detail: Partial<OrderRecord>) =>
  mount(block, { props: { detail }, global: { plugins: [globalStore] } })
const unpaid = { orderStatus: 1010, orderStatusStr: '待付款', orderSource: 0, currentPaymentAmount: 88.5 }
const payableUntil = (time: string) => ({ countDownType: 0, countDownEndTimeStr: `2024-05-01 ${time}` })
/**
 * The amount of 90 here differs from the 88.5 in `unpaid`, so the text shows which of the two the
 * title used.
 */
const mountTitle = (header: Partial<OrderHeader>, order: Partial<OrderRecord> = {}) =>
  mountBlock(myOrderDetailTitle, {
    orderCode: 'A1',
    remainPaymentAmount: 90,
    headerVO: { ...unpaid, ...header },
    ...order,
  })

const presellWithStatus = (status: number) => ({ presell: { status, presellStartTime: '2024-05-03 10:00:00' } })
// From an hour up the countdown shows hours and minutes, below that minutes and seconds. A
// pre-sale asks for the deposit at status 10, announces the balance at 20 and lets it be paid at
// 25. With orderPaymentType 2 the button is missing, and without currentPaymentAmount the title
// falls back to the remaining 90.
test.each<[Partial<OrderHeader>, string]>([
  [payableUntil('13:05:00'), '待付款 需支付:￥88.50 01小时05分钟后自动取消 去支付'],
  [payableUntil('12:05:09'), '待付款 需支付:￥88.50 05分钟09秒后自动取消 去支付'],
  [{ ...payableUntil('12:05:09'), orderPaymentType: 2 }, '待付款 需支付:￥88.50 05分钟09秒后自动取消'],
  [{ ...payableUntil('12:05:09'), ...presellWithStatus(10) }, '待付款 需付定金:￥88.50 05分钟09秒后自动取消 支付定金'],
  [presellWithStatus(20), '待付款 需付尾款:￥88.50 05月03日10:00支付尾款'],
  [{ ...payableUntil('12:05:09'), ...presellWithStatus(25) }, '待付款 需付尾款:￥88.50 05分钟09秒后自动取消 支付尾款'],
  [presellWithStatus(25), '待付款 需付尾款:￥88.50 支付尾款'],
  [
    { ...payableUntil('13:05:00'), currentPaymentAmount: undefined },
    '待付款 需支付:￥90.00 01小时05分钟后自动取消 去支付',
  ],
  [{ orderStatus: 9000, orderStatusStr: '已取消', statusDescribe: '超时未支付' }, '已取消 超时未支付'],
])('the order’s title shows the amount due and the deadline: %o', async (header, text) => {
  const title = mountTitle(header)
  await title.vm.$nextTick()
  // Line breaks and indentation from the templates are collapsed to single spaces, so that only
  // the wording counts.
  const lines = title.findAll('h2, p, button').map((line) => line.text().replace(/\s+/g, ' '))
  expect(lines.join(' ')).toBe(text)
})

const groupWithStatus = (status: number) => ({ groupDetail: { status, expiredTime: 'group' } as CollageGroup })
// Words such as 'pay' and 'balance' take the place of times: the chosen field comes back
// unchanged, so the result names the field that it came from.
test.each([
  ['when the time to pay is over', { countDownType: 0 }, 'pay'],
  ['when the time to pay the deposit is over', { presell: { status: 10, presellStartTime: 'balance' } }, 'pay'],
  ['when the balance can be paid', { presell: { status: 20, presellStartTime: 'balance' } }, 'balance'],
  ['when the time to fill its group is over', { orderStatus: 1050, ...groupWithStatus(1) }, 'group'],
  ['at no time if its group is complete', { orderStatus: 1050, ...groupWithStatus(2) }, undefined],
])('the order’s page reloads %s', (_, order, time) => {
  // Every case has the 'pay' countdown, so the two group cases also show that it is ignored once
  // the order has left status 1010.
  expect(nextOrderChangeTimeOf({ orderStatus: 1010, countDownEndTimeStr: 'pay', ...order })).toBe(time)
})

test('members of a group purchase without a picture are shown with the shop’s default avatar', async () => {
  // One member has an empty picture and the other has none at all; both must get the default
  // avatar.
  const joined = { status: 2, targetMembers: 3, currentMembers: 2, memberInfo: [{ headPicUrl: '' }, {}] }
  vi.mocked(getCollageInfo).mockResolvedValue({ code: '0', data: [joined as CollageGroup] })
  const block = mountBlock(myOrderDetailGroup, { headerVO: { ...unpaid, orderStatus: 1050, orderSourceCode: 'G1' } })
  await flushPromises()
  expect(block.findAll('img').map((avatar) => avatar.attributes('src'))).toEqual([picture('avatar'), picture('avatar')])
})

const cancelled = { orderStatus: 9000, orderStatusStr: '已取消' }
// Only a failed group is mentioned on a cancelled order. The service's own text for the group is
// given in each case, so an empty result means that the block held it back.
test.each([
  ['a cancelled order says nothing about a group that is still forming', cancelled, 1, '拼团中', ''],
  ['a cancelled order says nothing about a group that others have filled', cancelled, 2, '拼团成功', ''],
  ['a cancelled order says that its group has failed', cancelled, 3, '拼团失败', '拼团失败'],
  ['an unpaid order says nothing about a group that others have filled', unpaid, 2, '拼团成功', ''],
])('%s, both in the list and on its own page', async (_, state, status, statusStr, text) => {
  const group = { code: 'G1', status, statusStr, targetMembers: 3, currentMembers: 2 } as CollageGroup
  vi.mocked(getCollageInfo).mockResolvedValue({ code: '0', data: [group] })
  const block = mountBlock(myOrderDetailGroup, { headerVO: { ...unpaid, ...state, orderSourceCode: 'G1' } })
  await flushPromises()
  expect(block.text()).toBe(text)
  // The card gets the group inside the order, while the block above gets it from getCollageInfo,
  // so the same group has to be supplied in both ways.
  const item = { ...state, orderCode: 'A1', operations: {}, groupDetail: group } as unknown as OrderRecord
  const card = mount(myOrderOrderItem, { props: { item }, global: { plugins: [globalStore] } })
  expect(card.get('.order-card__status').text()).toBe(state.orderStatusStr)
  // Each of the group texts contains 团, so its absence shows that the card says nothing about the
  // group.
  expect(card.text().includes('团')).toBe(!!text)
})

test('paying the balance of a pre-sale opens the checkout, or the cashier if the order is part of a merged one', async () => {
  const header = { ...presellWithStatus(25), orderSource: 9 }
  await mountTitle(header).get('button').trigger('click')
  expect(push).toHaveBeenLastCalledWith({ name: 'OrderConfirm' })
  // The checkout gets its input through the cache and not through the route, so both entries are
  // checked along with the navigation.
  expect(minCache.get('OrderConfirmParams')).toEqual({ businessType: 31, orderCode: 'A1' })
  expect(minCache.get('OrderConfirmBack')).toEqual({ name: 'MyOrderDetail', params: { orderCode: 'A1' } })
  // With a parent order the cashier opens with the parent's code M1 and not with the order's own
  // A1.
  await mountTitle(header, { parentOrderCode: 'M1' }).get('button').trigger('click')
  expect(push).toHaveBeenLastCalledWith({ name: 'OrderConfirmCashier', params: { orderCode: 'M1' } })
})

// In the first case the expiry time marks the service, and the other goods have none. In the
// second neither has one, and productSaleType 4 is what keeps the other item out.
test.each([
  ['not other goods', { expiryTime: '2024-08-01 00:00:00' }, {}],
  ['also without an end, but not the gifts that come along', {}, { productSaleType: 4 }],
])('the order’s page asks for an appointment for services, %s', (_, serviceFields, otherFields) => {
  const item = { orderCode: 'A1', productPicPath: '', productPriceSale: 1, productItemNum: 1, storeMpId: 1 }
  const service = { ...item, soItemId: 1, productCname: '护理', ...serviceFields }
  const otherGoods = { ...item, soItemId: 2, productCname: '皂', ...otherFields }
  const store = mountBlock(myOrderDetailStore, {
    orders: [{ items: [service, otherGoods] }],
    operations: { canUpdateServiceDate: { display: true, sort: 1 } },
  })
  // Splitting at a text that occurs once gives two parts, so this means exactly one request for an
  // appointment.
  expect(store.text().split('请选择服务时间')).toHaveLength(2)
})

test('goods that were bought for points have no button to add them to the cart', () => {
  const item = { soItemId: 1, orderCode: 'A1', productPriceSale: 1, productItemNum: 1, storeMpId: 1 }
  // Two items that differ in their price in points: one button has to remain, for the item without
  // such a price.
  const store = mountBlock(myOrderDetailStore, {
    orders: [{ items: [item, { ...item, soItemId: 2, productPricePoint: 1250 }] }],
    operations: { canRecart: { display: true, sort: 1 } },
  })
  expect(store.text().split('加入购物车')).toHaveLength(2)
})

// The same two stores are shown in three ways: with a delivered part, with a pickup name on the
// whole order, and with the pickup store alone.
test('an order with a delivered part shows its delivery address, and each store its own pickup point', () => {
  const point = { lat: 31.2, lng: 121.5, detailAddress: '翠湖超市自提点', fullAddress: '银城中路272号' }
  const order = {
    fullGoodReceiverAddress: '世纪大道100号',
    orders: [
      { items: [], orderDeliveryMethod: '自提点自提', orderCommunityGroupon: point },
      { items: [], orderDeliveryMethod: '普通快递' },
    ],
  }
  expect(mountBlock(myOrderDetailAddress, order).text()).toBe('世纪大道100号')
  const pickedUpOrder = { ...order, pickupAddressName: point.detailAddress }
  expect(mountBlock(myOrderDetailAddress, pickedUpOrder).text()).toMatch(/自提点:翠湖超市自提点\s*银城中路272号/)
  // Without the delivered store the order has just its pickup point, and the point's address
  // replaces the delivery address although that is still set.
  const singleStoreOrder = { ...order, orders: order.orders.slice(0, 1) }
  expect(mountBlock(myOrderDetailAddress, singleStoreOrder).text()).toBe('银城中路272号')
  // The store with a pickup point gets two rows, its method and its point; the delivered one gets
  // only its method.
  const rows = mountBlock(myOrderDetailStore, order).findAll('dd')
  expect(rows.map((row) => row.text())).toEqual([
    '自提点自提',
    expect.stringMatching(/^翠湖超市自提点，银城中路272号/),
    '普通快递',
  ])
})

const paid = { orderStatus: 1050, orderPaymentStatus: 1, orderSource: 0, productAmount: 100, paymentAmount: 90 }
// Zero amounts have no row, except that showDelivery forces the delivery fee of 0.00. The last row
// depends on payment: a cancelled pre-sale with only its deposit paid shows 20, and one that still
// owes the balance shows 70 as due. An order with points puts them before the money, as in
// 200积分+5.00元.
test.each<[Partial<OrderRecord>, string[]]>([
  [
    { orderBeforeDeliveryFee: 0, orderShareAmount: { amountShareCoupon: 10, pmUsedMoney: 0 } },
    ['商品总额￥100.00', '优惠券-￥10.00', '实付款:￥90.00'],
  ],
  [{ switches: { showDelivery: true } }, ['商品总额￥100.00', '运费￥0.00', '实付款:￥90.00']],
  [{ orderStatus: 9000, orderPaymentStatus: 0 }, ['商品总额￥100.00', '应付款:￥90.00']],
  [
    { orderStatus: 9000, presell: { status: 25, firstPayment: 20, finalPayment: 70 } },
    ['商品总额￥100.00', '实付款:￥20.00'],
  ],
  [
    { orderSource: 6, pmUsedPoints: 200, productAmount: 5, paymentAmount: 5 },
    ['商品总额200积分+5.00元', '实付款:200积分+5.00元'],
  ],
  [
    { orderStatus: 1010, presell: { status: 25, firstPayment: 20, finalPayment: 70 } },
    ['商品总额￥100.00', '需付款:￥70.00'],
  ],
])('the order’s amounts list only the rows that apply: %o', (order, rows) => {
  const fee = mountBlock(myOrderDetailFee, { ...paid, ...order })
  // All whitespace is removed, because the label and the amount of a row may be separated by
  // template spacing.
  expect(fee.findAll('dl > div').map((row) => row.text().replace(/\s+/g, ''))).toEqual(rows)
})
