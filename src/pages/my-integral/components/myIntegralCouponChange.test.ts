import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { globalStore } from '@/store'
import myIntegralCouponChange from './myIntegralCouponChange.vue'

test('an amount that luck draws is told as the most that it can be', () => {
  const offer = { hermesId: 1, couponType: 0, spentPoints: 20 } as const
  const coupons = [
    [
      { ...offer, subType: 4603, faceValue: '1~20' },
      { ...offer, hermesId: 2, subType: 4601, faceValue: 10 },
    ],
  ]
  const tiles = mount(myIntegralCouponChange, { props: { coupons }, global: { plugins: [globalStore] } })
  expect(tiles.findAll('.coupon-value').map((value) => value.text())).toEqual(['最高¥20', '¥10'])
})
