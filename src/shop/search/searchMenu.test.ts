/*
 * Taps the buttons of the search menu and checks which sort orders it emits.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import searchMenu from './searchMenu.vue'

test('without other sort options, a tap on the default order ends the sorting by sales', async () => {
  const menu = mount(searchMenu, { props: { searchType: { model: 1, type: 0 } } })
  const [defaultOrder, bySales] = menu.findAll('button')
  // Three taps must lead to just two events, first the order by sales and then "10".
  for (const item of [bySales, bySales, defaultOrder]) await item.trigger('click')
  const orders = menu.emitted<[{ sortType: string }]>('getActiveData')!.map(([{ sortType }]) => sortType)
  expect(orders).toEqual(['volume4sale_desc', '10'])
})
