/*
 * Mounts each coupon component with the same set of coupons and compares the text of its
 * `.coupon-value` element, so that a coupon's worth reads alike wherever it appears. The table
 * supplies, for each place, the component, a function that wraps the coupon in that component's
 * props, and a flag that decides whether "最高" is expected.
 */
import { mount } from '@vue/test-utils'
import type { Component } from 'vue'
import { expect, test } from 'vitest'
import { globalStore } from '@/store'
import couponCoupon from './couponCoupon.vue'
import CouponHead from './CouponHead.vue'
import mCouponCard from './mCouponCard.vue'
import orderConfirmCouponItem from './orderConfirmCouponItem.vue'

const components: Record<string, [Component, (coupon: object) => object, isHeld?: boolean]> = {
  'in lists': [mCouponCard, (model) => ({ model })],
  'among the offers': [mCouponCard, (model) => ({ model, mode: 'reverse' })],
  'at the checkout': [orderConfirmCouponItem, (item) => ({ item: { ...item, isAvailable: 1 } }), true],
  'on a friend’s page': [couponCoupon, (model) => ({ model })],
  'on the page of an offer': [CouponHead, (coupon) => ({ coupon })],
  'on its owner’s page': [CouponHead, (coupon) => ({ coupon, isOwn: true }), true],
}

test.each(Object.keys(components))('a coupon shows the right value %s', (name) => {
  const [component, propsFor, isOwn] = components[name]
  const maximumMark = isOwn ? '' : '最高' // coupons that the shopper already has show their exact amount
  const shownValueOf = (fields: object) => {
    // `fields` comes last, so a case can override `subType` or `couponType` and keep the other
    // defaults.
    const coupon = { id: 1, hermesId: 1, title: '券', couponType: 0, scope: 1, subType: 4601, ...fields }
    const options = { props: propsFor(coupon), global: { plugins: [globalStore] } }
    return mount(component as never, options as never)
      .get('.coupon-value')
      .text()
  }
  // The range '5~20.5' shows only its upper end, ¥20.5, while the single amount '12.36' keeps both
  // decimals.
  expect([
    shownValueOf({ faceValue: 10 }),
    shownValueOf({ subType: 4602, faceValue: '8.5' }),
    shownValueOf({ subType: 4603, faceValue: '5~20.5' }),
    shownValueOf({ subType: 4603, faceValue: '12.36' }),
    shownValueOf({ couponType: 1, faceValue: '8' }),
  ]).toEqual(['¥10', '8.5折', `${maximumMark}¥20.5`, `${maximumMark}¥12.36`, '¥8'])
})
