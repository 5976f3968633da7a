/*
 * Renders the owner's and the friend's card for the same discount code, and checks that both treat
 * its minimum amount alike.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import exampleCodeCard from '@/shop/coupon/exampleCodeCard.vue'
import { globalStore } from '@/store'
import myDiscountCodeCoupon from './components/myDiscountCodeCoupon.vue'

const code = { id: 1, type: 2, referralCode: 'LUMENO95', hermesSubType: 4202, discount: 9, reductionLimit: 30 }

test.each([
  ['its owner', exampleCodeCard],
  ['a friend', myDiscountCodeCoupon],
])('%s sees the minimum amount of a discount code, if it has one', (_, component) => {
  const cardTextFor = (fullAmount?: number) =>
    mount(component as typeof myDiscountCodeCoupon, {
      props: { model: { ...code, fullAmount } },
      global: { plugins: [globalStore] },
    }).text()
  expect(cardTextFor(100)).toContain('满100元可用')
  // Both 0 and `undefined` mean that there is no minimum. "满" begins the condition's text, so its
  // absence shows that the condition is left out.
  for (const none of [0, undefined]) expect(cardTextFor(none)).not.toContain('满')
})
