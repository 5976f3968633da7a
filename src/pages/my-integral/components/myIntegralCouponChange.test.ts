/*
 * Mounts the coupon list and reads its rendered text: the amount on each tile, and the stamp on a
 * coupon that can't be exchanged.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { Coupon } from '@/api/coupon'
import { globalStore } from '@/store'
import myIntegralCouponChange from './myIntegralCouponChange.vue'

const offer = { hermesId: 1, couponType: 0, spentPoints: 20 } as const
/**
 * The component takes a list of lists, so the coupons go in as one inner group.
 */
const mountCoupons = (...coupons: Coupon[]) =>
  mount(myIntegralCouponChange, { props: { coupons: [coupons] }, global: { plugins: [globalStore] } })

test('a coupon whose amount is drawn by luck shows the highest possible amount', () => {
  // Of the range '1~20' only the upper end is shown, with 最高 before it, while the fixed 10 stays
  // plain.
  const tiles = mountCoupons({ ...offer, subType: 4603, faceValue: '1~20' }, { ...offer, subType: 4601, faceValue: 10 })
  expect(tiles.findAll('.coupon-value').map((value) => value.text())).toEqual(['最高¥20', '¥10'])
})

test.each([
  [{ canReceive: 0, isReceive: 1 }, '已领取'],
  [{ canReceive: 0, isReceive: 0 }, '已抢光'],
])('a coupon with %o shows why it can’t be exchanged', (state, stamp) => {
  expect(mountCoupons({ ...offer, subType: 4601, faceValue: 10, ...state }).text()).toContain(stamp)
})
