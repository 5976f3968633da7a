/*
 * Mounts the tab bar and a store's navigation separately, then checks that the tabs given to the
 * second appear in the first. Only the bar gets `globalStore` as a plugin, because importing
 * `@/store` already makes it the active Pinia.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import mTabbar from '@/components/frame/mTabbar.vue'
import { navTo } from '@/router/nav-helper'
import { globalStore } from '@/store'
import storeNavBottom from './storeNavBottom.vue'

/**
 * The factory below may run before this line, but `usePage` reads `isTop` only when called.
 */
const isTop = ref(false)
vi.mock('@/kit/pages', async (load) => ({
  ...(await load<object>()),
  usePage: () => ({ isTop, record: {}, route: ref({ path: '/pages/store/index' }) }),
}))
vi.mock('@/router/nav-helper', () => ({ navTo: vi.fn() }))

test('a store’s own tabs appear once its page is on top, and the shown tab is marked', async () => {
  const bar = mount(mTabbar, { global: { plugins: [globalStore] } })
  const list = [1, 2, 4, 8].map((code) => ({ text: `第${code}项`, pagePath: code, iconPath: '', selectedIconPath: '' }))
  mount(storeNavBottom, { props: { templateVariable: { style: 1, list }, storeId: 7, tabIndex: 2 } })
  await nextTick()
  expect(bar.findAll('button')).toEqual([])

  isTop.value = true
  await nextTick()
  await nextTick()
  // Code 8 gets no tab. `tabIndex` 2 marks "第2项", not the entry at index 2.
  expect(bar.findAll('button').map((button) => button.text())).toEqual(['第1项', '第2项', '第4项'])
  expect(bar.find('[aria-current]').text()).toBe('第2项')

  await bar.findAll('button')[2]!.trigger('click')
  expect(navTo).toHaveBeenCalledWith('/pages/main/mine', { storeId: 7 }, 'navigateTo')
})
