/*
 * Mounts `mTabbar` on a simulated page and checks which items it shows, which one is selected and
 * where a tap leads. On a main page, the items come from the tabbar store; a `tabbarShow` event
 * can replace or empty the list. `mountTabbarOn` sets `mocks.page` and fills the store before
 * mounting, since the component gets its page from the mocked `usePage`.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { navTo } from '@/router/nav-helper'
import { globalStore } from '@/store'
import { useCartStore } from '@/store/modules/cart'
import { useTabbarStore } from '@/store/modules/tabbar'
import { events } from '@/utils/events'
import { minCache } from '@/utils/min-cache'
import mTabbar from './mTabbar.vue'

/**
 * Vitest moves `vi.mock` above the imports, so the object that its factory uses is created by
 * `vi.hoisted`, which runs just as early.
 */
const mocks = vi.hoisted(() => ({ page: {} as object, hide: () => {} }))
vi.mock('@/kit/pages', async (load) => ({
  ...(await load<object>()),
  usePage: () => mocks.page,
  // Keeps the latest handler, so that a test can call `mocks.hide()` to play the page being
  // hidden.
  onHide: (handler: () => void) => (mocks.hide = handler),
}))
vi.mock('@/router/nav-helper', () => ({ navTo: vi.fn() }))

const makeItem = (text: string, pagePath: string) => ({ text, pagePath, iconPath: '', selectedIconPath: '' })
const isTop = ref(true)

function mountTabbarOn(path: string) {
  isTop.value = true
  mocks.page = { isTop, record: {}, route: ref({ path }) }
  useTabbarStore(globalStore).changeList([
    makeItem('首页', '/pages/main/index'),
    makeItem('分类', '/pages/main/category'),
    makeItem('购物车', '/pages/main/cart'),
    makeItem('我的', '/pages/main/mine'),
  ])
  const bar = mount(mTabbar, { global: { plugins: [globalStore] } })
  return {
    itemTexts: () => bar.findAll('button').map((button) => button.text()),
    selectedText: () => bar.find('[aria-current]').text(),
    tapItem: (text: string) =>
      bar
        .findAll('button')
        .find((button) => button.text().includes(text))!
        .trigger('click'),
  }
}
beforeEach(() => {
  vi.mocked(navTo).mockClear()
  minCache.set('position', { longitude: 121.5 })
})

test('only the page on top can hide the tabbar, and it is back when the page returns', async () => {
  const bar = mountTabbarOn('/pages/main/index')
  // The count of 120 is shown as `99+`, in front of the item’s text.
  useCartStore().setCount(120)
  await nextTick()
  expect(bar.itemTexts()).toEqual(['首页', '分类', '99+购物车', '我的'])

  events.emit('tabbarShow', { list: [] })
  await nextTick()
  expect(bar.itemTexts()).toEqual([])

  // From here on the page is hidden and not on top, so neither the empty list nor the list with
  // one item may replace its four tabs.
  mocks.hide()
  isTop.value = false
  events.emit('tabbarShow', { list: [] })
  events.emit('tabbarShow', { list: [makeItem('店铺', '/pages/store/index')] })
  await nextTick()
  expect(bar.itemTexts()).toHaveLength(4)
})

test('without a chosen place, the tabbar opens only 首页 and 我的', async () => {
  minCache.delete('position')
  const bar = mountTabbarOn('/pages/main/index')
  // Four taps lead to two calls: 分类 and 购物车 need a position. 首页 calls `navTo` even though its page
  // is the current one.
  for (const text of ['分类', '购物车', '我的', '首页']) await bar.tapItem(text)
  expect(vi.mocked(navTo).mock.calls.map(([path]) => path)).toEqual(['/pages/main/mine', '/pages/main/index'])
})

test('the tabbar of a store switches between the store’s inner pages', async () => {
  const bar = mountTabbarOn('/pages/store/index')
  expect(bar.itemTexts()).toEqual([])
  events.emit('tabbarShow', {
    list: [
      { ...makeItem('店铺首页', '/pages/store/index'), emit: { name: 'tabSwitch', index: 1 } },
      { ...makeItem('店铺分类', '/pages/store/category'), emit: { name: 'tabSwitch', index: 2 } },
      { ...makeItem('消息', '/pages/news/news-center'), params: { storeId: 7 }, emit: { name: '', index: 9 } },
    ],
  })
  await nextTick()
  expect(bar.selectedText()).toBe('店铺首页')

  const onTabSwitch = vi.fn()
  events.on('tabSwitch', onTabSwitch)
  // An item that emits `tabSwitch` stays on the page: the listener gets the item’s `emit` object,
  // and the item becomes the selected one without `navTo`.
  await bar.tapItem('店铺分类')
  expect(onTabSwitch).toHaveBeenCalledWith({ name: 'tabSwitch', index: 2 })
  expect(bar.selectedText()).toBe('店铺分类')
  expect(navTo).not.toHaveBeenCalled()

  // This item opens another page, and its `params` go along as the second argument.
  await bar.tapItem('消息')
  expect(navTo).toHaveBeenCalledWith('/pages/news/news-center', { storeId: 7 }, undefined)
})
