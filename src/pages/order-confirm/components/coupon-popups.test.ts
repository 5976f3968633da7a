/*
 * Mounts the coupon and code popups with one coupon in two date formats, and expects the same
 * validity period from both.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import type { Checkout } from '../use-checkout'
import orderConfirmCodePopup from './orderConfirmCodePopup.vue'
import orderConfirmCouponPopup from './orderConfirmCouponPopup.vue'

const couponWithPeriod = (startTime: unknown, endTime: unknown) => ({
  id: 1,
  isAvailable: 1,
  subType: 4202,
  startTime,
  endTime,
})
const texts = couponWithPeriod('2026-12-01 00:00:00', '2026-12-31 23:59:59')
/**
 * The offset pins the timestamps to China's time, so they denote the same moments as the texts
 * wherever the test runs.
 */
const numbers = couponWithPeriod(Date.parse(`${texts.startTime}+0800`), Date.parse(`${texts.endTime}+0800`))
/**
 * The mock reads this variable whenever `useCheckout` is called, so a new value reaches the next
 * popup that is mounted.
 */
let coupon = texts
vi.mock('../use-checkout', () => ({
  useCheckout: () => ({
    info: {
      userCoupon: { couponList: [coupon] },
      userReferral: { referralList: [coupon] },
    } as unknown as Checkout['info'],
  }),
}))

test.each<[string, Component]>([
  ['coupon', orderConfirmCouponPopup],
  ['code', orderConfirmCodePopup],
])(
  'the %s popup shows the same validity dates whether the service sends them as texts or numbers',
  async (_, popup) => {
    // The loop assigns the outer `coupon` instead of declaring its own variable; with `const` here
    // the mock would keep returning the texts.
    for (coupon of [texts, numbers]) {
      const shown = mount(popup, { global: { stubs: { mPopup: { template: '<div><slot /></div>' } } } })
      await shown.setProps({ visible: true })
      await vi.waitFor(() => expect(shown.text()).toMatch(/2026\.12\.01 ?- ?2026\.12\.31/))
    }
  },
)
