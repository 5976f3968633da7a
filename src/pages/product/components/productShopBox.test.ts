/*
 * Checks that the shop box puts the label for a store's type before its name, and none for type 3.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import productShopBox from './productShopBox.vue'

test.each([
  [2, '直营'],
  ['自营', '自营'],
  [3, ''],
])('a store of type %j has the label "%s"', (storeType, kind) => {
  const box = mount(productShopBox, { props: { config: { storeName: '绿野生鲜', storeType } } })
  expect(box.get('h2').text()).toBe(`${kind}绿野生鲜`)
})
