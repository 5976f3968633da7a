/*
 * Checks the heading of an order's card, which is a button that can be tapped for one store and is
 * disabled when it names several.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { OrderRecord, SubOrder } from '@/api/my-order'
import { globalStore } from '@/store'
import myOrderOrderItem from './myOrderOrderItem.vue'

/**
 * Ids follow the position, so a name given twice belongs to two different ids.
 */
const subOrdersOfStores = (...names: string[]): SubOrder[] =>
  names.map((storeName, index) => ({ storeId: index + 1, storeName, items: [] }))

// The order's own storeName wins over its two sub-orders; without it their names are used. 甲店
// comes twice in the last case, but is named once.
test.each<[Partial<OrderRecord>, head: string, isLink: boolean]>([
  [{ storeName: '甲店', orders: subOrdersOfStores('甲店', '乙店') }, '甲店', true],
  [{ orders: subOrdersOfStores('甲店') }, '甲店', true],
  [{ orders: subOrdersOfStores('甲店', '乙店', '甲店') }, '甲店、乙店', false],
])('an order’s card links to its store, or only names the stores if there are several: %o', (fields, head, isLink) => {
  const item = { orderCode: 'A1', orderStatus: 1050, storeId: 1, operations: {}, ...fields } as OrderRecord
  const store = mount(myOrderOrderItem, { props: { item }, global: { plugins: [globalStore] } }).get('button')
  // A missing disabled attribute means that the button can be tapped.
  expect([store.text(), store.attributes('disabled') === undefined]).toEqual([head, isLink])
})
