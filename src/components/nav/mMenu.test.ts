/*
 * Mounts a menu with four filters and checks, by taps and by `setMenuOptions`, which list opens
 * and what is chosen. `mountFilters` gives each test a page of its own, with the refs behind both
 * models and the texts that `choose` has reported. The menu's model is a pair of a filter's key
 * and its value, where a filter without `item-key` goes by its number, 0 for the first. Taps are
 * awaited, and a change by code needs `nextTick` before the page is read.
 */
import { mount } from '@vue/test-utils'
import { defineComponent, nextTick, ref, useTemplateRef } from 'vue'
import { expect, test } from 'vitest'
import type { MenuOption } from '../parent-links'
import mMenu from './mMenu.vue'
import mMenuItem from './mMenuItem.vue'

/**
 * Among these values, 0 and null are real choices, so a check for truthiness would take them for
 * no choice at all.
 */
const sorts: MenuOption[] = [
  { text: '综合排序', value: 10, alias: '综合' },
  { text: '价格从低到高', value: 0, alias: '低价' },
]
const kinds: MenuOption[] = [
  { text: '全部活动', value: null },
  { text: '自提团', value: 2901 },
]

function mountFilters() {
  const pair = ref<readonly MenuOption['value'][]>([0])
  const sort = ref<MenuOption['value']>()
  const chosen: string[] = []
  // Filled in by `setup`, since `useTemplateRef` needs the current component. Its value is null
  // until the page is mounted.
  let menu!: Readonly<{ value: InstanceType<typeof mMenu> | null }>
  const page = mount(
    defineComponent({
      components: { mMenu, mMenuItem },
      setup() {
        menu = useTemplateRef('menu')
        return { pair, sort, sorts, kinds, recordChoice: (option: MenuOption) => chosen.push(option.text) }
      },
      template: `<mMenu ref="menu" v-model="pair" @choose="recordChoice">
        <mMenuItem v-model="sort" title="排序" :options="sorts" />
        <mMenuItem item-key="kind" title="活动" :options="kinds" />
        <mMenuItem item-key="stock" title="有货" />
        <mMenuItem title="停用" :options="sorts" disabled />
      </mMenu>`,
    }),
  )
  return {
    pair,
    sort,
    chosen,
    setMenuOptions: (...args: Parameters<InstanceType<typeof mMenu>['setMenuOptions']>) =>
      menu.value!.setMenuOptions(...args),
    itemTitles: () => page.findAll('.menu-item').map((item) => item.text()),
    isOpen: () => page.find('.menu--open').exists(),
    markedOption: () => page.find('.menu__option.active').text(),
    tapItem: (index: number) => page.findAll('.menu-item')[index].trigger('click'),
    tapOption: (index: number) => page.findAll('.menu__option')[index].trigger('click'),
  }
}

test('each filter opens with its own chosen option, even if the value is 0 or null', async () => {
  const menu = mountFilters()
  await menu.tapItem(0)
  // The pair starts with a key alone, so the first option supplies the value, 10.
  expect(menu.pair.value).toEqual([0, 10])
  await menu.tapOption(1)
  expect(menu.isOpen()).toBe(false)
  expect([menu.pair.value, menu.sort.value, menu.chosen]).toEqual([[0, 0], 0, ['价格从低到高']])

  await menu.tapItem(1)
  expect(menu.pair.value).toEqual(['kind', null])
  await menu.tapOption(1)
  await menu.tapItem(0)
  expect(menu.pair.value).toEqual([0, 0])
  expect(menu.markedOption()).toBe('价格从低到高')
  await menu.tapItem(1)
  expect(menu.pair.value).toEqual(['kind', 2901])
  // A title is the option's alias if it has one, as 低价, otherwise its text, as 自提团. The last two
  // filters have nothing chosen and keep their own titles.
  expect(menu.itemTitles()).toEqual(['低价', '自提团', '有货', '停用'])
})

test('a second tap closes; a filter without options never opens', async () => {
  const menu = mountFilters()
  await menu.tapItem(1)
  expect(menu.isOpen()).toBe(true)
  await menu.tapItem(1)
  expect(menu.isOpen()).toBe(false)
  // A filter without options still becomes the current one, whereas a tap on the disabled one
  // leaves the pair as it was.
  await menu.tapItem(2)
  expect([menu.isOpen(), menu.pair.value]).toEqual([false, ['stock', null]])
  await menu.tapItem(3)
  expect([menu.isOpen(), menu.pair.value]).toEqual([false, ['stock', null]])
})

test('a filter that is tapped before its options have come opens as they come', async () => {
  const menu = mountFilters()
  menu.setMenuOptions(1, [])
  await menu.tapItem(1)
  expect(menu.isOpen()).toBe(false)
  menu.setMenuOptions(1, kinds)
  await nextTick()
  expect(menu.isOpen()).toBe(true)
})

test('a tap on a filter without options doesn’t open another filter later', async () => {
  const menu = mountFilters()
  await menu.tapItem(2)
  // The tap on `stock` must not stay pending and open the first filter once the pair moves there.
  menu.pair.value = [0, 10]
  await nextTick()
  expect(menu.isOpen()).toBe(false)
  await menu.tapItem(2)
  menu.setMenuOptions(0, sorts)
  await nextTick()
  expect([menu.isOpen(), menu.pair.value]).toEqual([false, [0, 10]])
})

test('setMenuOptions changes the chosen option without emitting `choose`', async () => {
  const menu = mountFilters()
  // The last argument is an index, so 1 chooses `kinds[1]` with the value 2901. Both models have
  // it at once, without a tick.
  menu.setMenuOptions(0, kinds, 1)
  expect([menu.pair.value, menu.sort.value, menu.chosen]).toEqual([[0, 2901], 2901, []])
  menu.setMenuOptions(1, [])
  expect(menu.pair.value).toEqual([0, 2901])
  await menu.tapItem(1)
  expect(menu.pair.value).toEqual(['kind', null])
  await menu.tapItem(0)
  // New options for the filter that is open must not close it.
  menu.setMenuOptions(0, kinds)
  await nextTick()
  expect(menu.isOpen()).toBe(true)
})
