/*
 * Tests the coupon card of the lists and the coupon item of the checkout through what a shopper
 * sees and taps: texts, buttons, toasts and emitted events. Both are mounted from one base coupon,
 * over which each case lays its own fields. Toasts and the app's channels live in shared state
 * outside the components, so tests that read a toast set or change that state themselves.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { shareCheck } from '@/api/coupon'
import { globalStore } from '@/store'
import { feedback, showToast } from '@/kit/feedback'
import { handleComponentError } from '@/utils/failed-tap'
import { minCache } from '@/utils/min-cache'
import mCouponCard from './mCouponCard.vue'
import orderConfirmCouponItem from './orderConfirmCouponItem.vue'

// Only `shareCheck` is replaced, and the module's other exports stay real. The mock has no result
// of its own, so a test has to queue one before it taps the share button.
vi.mock('@/api/coupon', async (load) => ({ ...(await load<object>()), shareCheck: vi.fn() }))

const coupon = {
  id: 1,
  hermesId: 7,
  title: '全场通用',
  couponType: 0,
  scope: 1,
  subType: 3501,
  faceValue: 20,
  useLimit: 99,
  startTime: '2026-03-01 00:00:00',
  endTime: '2026-03-31 23:59:59',
}

/**
 * `model` is merged field by field into the base coupon. A `model` inside `props` would replace
 * the whole coupon instead. Errors that escape the card's event handlers go to
 * `handleComponentError`.
 */
const mountCard = (model: object = {}, props: object = {}) =>
  mount(mCouponCard, {
    props: { model: { ...coupon, ...model }, ...props },
    global: { plugins: [globalStore], config: { errorHandler: handleComponentError } },
  })
type Card = ReturnType<typeof mountCard>
/**
 * The text has to match exactly. If no button has it, the call throws and the test fails. Await
 * the result, so that the card has rendered again before it is checked.
 */
const tapButton = (card: Card, text: string) =>
  card
    .findAll('button')
    .find((button) => button.text() === text)!
    .trigger('click')

// Texts beyond the listed ones don't fail a case. In the fourth, `couponType` 1 gives "运费券",
// `scope` 2 gives "店铺券" and `receiveStatus` 2 gives "快过期".
test.each([
  [{}, {}, ['2026.03.01-2026.03.31', '¥20', '满99使用', '商品券', '平台券']],
  [{ subType: 4602, faceValue: 8.5, useLimit: 0 }, {}, ['8.5折', '无门槛']],
  [{ subType: 3503, faceValue: '5~20.5' }, {}, ['最高¥20.5']],
  [{ couponType: 1, scope: 2, receiveStatus: 2 }, {}, ['运费券', '店铺券', '快过期']],
  [{ unusableReasons: ['渠道', '平台'] }, { canUse: false }, ['指定渠道,平台']],
])('a coupon with %o and %o shows %j', (model, props, texts) => {
  const text = mountCard(model, props).text()
  for (const part of texts) expect(text).toContain(part)
})

test.each([{ descZh: '每单限用一张' }, { desc: '每单限用一张' }])(
  'a coupon’s details show its rules from %o',
  async (fields) => {
    const card = mountCard(fields)
    await tapButton(card, '详细信息')
    expect(card.text()).toContain('使用说明：每单限用一张')
  },
)

// `text()` follows the order of the elements in the document, which is also the reading order of
// screen readers, whatever the styles show. The flag `s` lets `.` match line breaks too.
test.each([
  [{ btnTxt: '立即使用' }, /商品券.*全场通用.*¥20.*立即使用/s],
  [{ mode: 'reverse', showGet: true, showBtnTxt: false }, /商品券.*¥20.*全场通用.*立即领取/s],
])('screen readers read the whole coupon before its button, with %o', (props, order) => {
  expect(mountCard({ canReceive: 1 }, props).text()).toMatch(order)
})

test('a coupon without a scope is labelled neither as a store’s nor as the platform’s', () => {
  // The explicit `undefined` overrides the base coupon's `scope` of 1.
  expect(mountCard({ scope: undefined }).text()).not.toMatch(/店铺券|平台券/)
})

// A missing `canReceive` still offers "立即领取" with `showGet`, but a received coupon with
// `canReceive` 0 gets no button there. In the mode "reverse", that coupon gets "立即使用" instead,
// even with `showGet`.
test.each([
  [{ canReceive: 1 }, { showGet: true }, '立即领取'],
  [{}, { showGet: true }, '立即领取'],
  [{ canReceive: 1, isReceive: 1 }, { showGet: true, showAgainGetTxt: true }, '再次领取'],
  [{ canReceive: 1, spentPoints: 200 }, { showIntegralBtn: true }, '200兑换'],
  [{ canReceive: 1 }, { showCustomBtn: true, showGet: true, btnTxt: '查看' }, '查看'],
  [{ canReceive: 0, isReceive: 1 }, { mode: 'reverse' }, '立即使用'],
  [{ canReceive: 0, isReceive: 1 }, { mode: 'reverse', showGet: true }, '立即使用'],
  [{ isReceive: 1 }, { mode: 'reverse' }, '立即使用'],
  [{ canReceive: 0, isReceive: 1 }, { showGet: true }, undefined],
  [{ canReceive: 1 }, {}, undefined],
])('a coupon with %o and %o has the button %s', (model, props, text) => {
  const offered = mountCard(model, { showBtnTxt: false, showDesc: false, ...props }).findAll('button')
  // Comparing the whole list also catches a surplus button. An `undefined` text stands for no
  // button at all.
  expect(offered.map((button) => button.text())).toEqual(text ? [text] : [])
})

const limited = { channelCodes: ['A'], platformTypes: [1] }
// One shared channel is enough: ['A'] matches an app with ['A', 'B']. An app without any channels
// matches none. If `platformTypes` is empty, the coupon passes even though its channel 'A' isn't
// among ['B']. The button "可用商品" works without these checks.
test.each([
  [limited, ['A', 'B'], '立即使用', undefined],
  [limited, ['B'], '立即使用', '此券不支持在改渠道使用'],
  [limited, undefined, '立即使用', '此券不支持在改渠道使用'],
  [{ ...limited, platformTypes: [2] }, ['A'], '立即使用', '此券不支持在改平台使用'],
  [{ ...limited, platformTypes: [2] }, ['B'], '立即使用', '此券不支持在改平台和当前渠道使用'],
  [{ ...limited, platformTypes: [] }, ['B'], '立即使用', undefined],
  [limited, ['B'], '可用商品', undefined],
])(
  'a coupon limited to %o, in an app with the channels %j, responds to "%s" with the toast %s',
  async (model, channelCodes, btnTxt, refusal) => {
    minCache.set('appInfo', { channelCodes })
    // The toast is shared by all cases, so the title of an earlier refusal has to be cleared
    // before the tap.
    showToast({ title: '' })
    const card = mountCard(model, { btnTxt })
    await tapButton(card, btnTxt)
    expect(feedback.toast?.title).toBe(refusal ?? '')
    // `emitted` returns `undefined` for an event that was never sent, so a refusal is expected to
    // give `undefined` here and not 0.
    expect(card.emitted('rightClick')?.length).toBe(refusal ? undefined : 1)
    expect(card.emitted('click')).toBeUndefined()
  },
)

test('a coupon can be shared for others to receive only if the server allows it', async () => {
  const card = mountCard({ canReceive: 1 }, { showShareBtn: true })
  vi.mocked(shareCheck).mockRejectedValueOnce({ code: '1', message: '活动已结束' })
  await tapButton(card, '分享领券')
  // The tap only waits for the next rendering, not for the answer of `shareCheck`, which
  // `flushPromises` lets through.
  await flushPromises()
  expect(card.emitted('btnClick')).toBeUndefined()
  expect(feedback.toast?.title).toBe('活动已结束')

  vi.mocked(shareCheck).mockResolvedValueOnce({ code: '0', data: null })
  await tapButton(card, '分享领券')
  await flushPromises()
  expect(shareCheck).toHaveBeenLastCalledWith({ hermesId: 7 })
  // The same card was refused before, so a length of 1 means that only the allowed attempt emitted
  // the event.
  expect(card.emitted('btnClick')).toHaveLength(1)
})

const mountCheckoutCoupon = (item: object, props: object = {}) =>
  mount(orderConfirmCouponItem, {
    props: { item: { ...coupon, isAvailable: 1, ...item }, showChecked: true, ...props },
    global: { plugins: [globalStore] },
  })

test('a tap chooses a coupon at the checkout, unless another chosen coupon excludes it', async () => {
  // `lackAmount` is set although the coupon is available, which shows that the amount alone
  // doesn't bring up "去凑单".
  const availableCoupon = mountCheckoutCoupon({ lackAmount: 5 })
  await availableCoupon.get('[role=checkbox]').trigger('click')
  expect(availableCoupon.emitted('click')).toHaveLength(1)
  expect(availableCoupon.text()).not.toContain('去凑单')

  const excludedCoupon = mountCheckoutCoupon({ checked: true }, { disabled: true })
  await excludedCoupon.trigger('click')
  expect(excludedCoupon.emitted('click')).toBeUndefined()
  expect(excludedCoupon.get('[role=checkbox]').attributes('aria-checked')).toBe('true')
})

test('a coupon whose minimum amount isn’t reached offers to look for more goods', async () => {
  // `isAvailable` 0 overrides the 1 that `mountCheckoutCoupon` sets.
  const item = mountCheckoutCoupon({ isAvailable: 0, lackAmount: 5, disableTxt: '还差5元可用该券' }, { showTip: true })
  expect(item.text()).toContain('还差5元可用该券')
  for (const text of ['去凑单', '本单可用商品'])
    await item
      .findAll('button')
      .find((button) => button.text() === text)!
      .trigger('click')
  expect(item.emitted('btn')).toHaveLength(1)
  expect(item.emitted('toggle')).toMatchObject([[{ hermesId: 7 }]])
  // Neither button may also count as a tap on the coupon, which would choose it.
  expect(item.emitted('click')).toBeUndefined()
})
