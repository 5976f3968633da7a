/*
 * Tests popups, dialogs, toasts and bubble menus together with the page that hosts them. Helpers
 * create a page with a real overlay element, mount a component with that page injected, and then
 * look for the visible result inside the overlay rather than in the wrapper. Dialogs are driven
 * through the modal store, toasts through the shared `feedback` state. Both the store and the
 * document are renewed between tests, so each test starts without leftovers.
 */
import { mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick, ref, type Component } from 'vue'
import { pauseComponents } from '@/kit/pages/pause-components'
import { pageKey } from '@/kit/pages/hooks'
import { createPage, type Page } from '@/kit/pages/page'
import { useModalStore, type ModalParams } from '@/store/modules/modal'
import { feedback, showToast } from '@/kit/feedback'
import mModal from './mModal.vue'
import mOverlay from './mOverlay.vue'
import mPopover from './mPopover.vue'
import mPopup from './mPopup.vue'

const wrappers: VueWrapper[] = []
beforeEach(() => void setActivePinia(createPinia()))
// `splice(0)` empties the shared array while handing over its wrappers, so none is carried into
// the next test. Real timers return here even if a test with fake timers has failed.
afterEach(() => {
  for (const wrapper of wrappers.splice(0)) wrapper.unmount()
  document.body.innerHTML = ''
  vi.useRealTimers()
})

/**
 * The overlay element has to be attached to the document, since `document.getElementById` finds no
 * heading in a detached one.
 */
function createTestPage(): Page {
  const name = 'ProductDetail' as const
  const record = { name, path: '/', aliasPath: '/', title: '', load: async () => ({ default: {} }) }
  const page = createPage(record, { name, path: '/', aliasPath: '/', fullPath: '/', query: {} })
  page.overlay.value = document.body.appendChild(document.createElement('div'))
  return page
}

function mountOnPage(component: Component, page: Page, props = {}, slots = {}) {
  const wrapper = mount(component, { props, slots, global: { provide: { [pageKey as symbol]: page } } })
  wrappers.push(wrapper)
  return wrapper
}

/**
 * Opens a popup at once. The returned `visible` is bound with `v-model`, so a test sees there
 * whether the popup has closed itself.
 */
function mountPopup(page: Page, props = {}) {
  const visible = ref(true)
  const popup = mountOnPage(
    {
      components: { mOverlay },
      setup: () => ({ visible, props }),
      template: '<mOverlay v-model:visible="visible" v-bind="props"><p>内容</p></mOverlay>',
    },
    page,
  )
  return { visible, popup }
}

/**
 * Closed layers may stay in the DOM with `display: none`, so finding an element doesn't prove that
 * it is shown. Only the element's own style is checked, not that of its ancestors.
 */
const visibleElements = (page: Page, selector: string) =>
  [...page.overlay.value!.querySelectorAll<HTMLElement>(selector)].filter((element) => element.style.display !== 'none')
const tap = async (element: Element) => {
  // Without `_vts`, the time of the event, Vue ignores taps in the millisecond in which it has added their listener.
  element.dispatchEvent(Object.assign(new MouseEvent('click', { bubbles: true }), { _vts: Infinity }))
  await nextTick()
}

test('the page doesn’t scroll until its last popup has closed, and back closes the newest first', async () => {
  const page = createTestPage()
  const first = mountPopup(page)
  const second = mountPopup(page)
  await nextTick()
  // `zIndex` is a string, and the comparison below needs numbers.
  const [lower, upper] = visibleElements(page, '.overlay').map((layer) => Number(layer.style.zIndex))
  expect(upper).toBeGreaterThan(lower)

  // The first back press closes only the second popup; the page stays blocked because the first is
  // still open.
  expect(page.handleBackPress()).toBe(true)
  await nextTick()
  expect([first.visible.value, second.visible.value, page.isBlocked]).toEqual([true, false, true])

  // Unmounting an open popup must release the page as closing does, or the page could never scroll
  // again.
  first.popup.unmount()
  expect([page.isBlocked, page.handleBackPress()]).toEqual([false, false])
})

test.each([
  ['its title', { title: '选择尺码' }, {}],
  ['a heading of its own', {}, { header: (): string => '选择尺码' }],
  ['its opener', { 'aria-label': '选择尺码' }, { header: (): string => '取消' }],
])('screen readers name a popup by %s', async (_, props, slots) => {
  const page = createTestPage()
  mountOnPage(mPopup, page, { visible: true, ...props }, slots)
  await nextTick()
  const [sheet] = visibleElements(page, '[role=dialog]')
  // A heading takes precedence over `aria-label`. In the third case the header reads 取消, so the
  // test passes only if the popup doesn't refer to it as its heading.
  const heading = document.getElementById(sheet.getAttribute('aria-labelledby') ?? '')
  expect(heading?.textContent?.trim() ?? sheet.getAttribute('aria-label')).toBe('选择尺码')
})

test('back leaves the page instead of closing a popup without a backdrop', async () => {
  const page = createTestPage()
  const { visible } = mountPopup(page, { overlay: false, lockScroll: false })
  await nextTick()
  expect([page.handleBackPress(), visible.value, page.isBlocked]).toEqual([false, true, false])
})

test.each([
  ['closes', 0, 300, false],
  ['stays after a short way', 0, 60, true],
  ['stays while its content scrolls back', 40, 300, true],
])('a bottom sheet that is dragged down %s', async (_, scrollTop, distance, staysOpen) => {
  const page = createTestPage()
  const { visible } = mountPopup(page, { position: 'bottom' })
  await nextTick()
  const [body] = visibleElements(page, '.overlay__body')
  body.scrollTop = scrollTop
  // The test DOM has no layout and would report a height of 0, so the sheet gets 800 px: a drag of
  // 300 is a good third of it, one of 60 less than a tenth.
  Object.defineProperty(visibleElements(page, '.overlay')[0], 'clientHeight', { value: 800 })
  const dispatchTouch = (type: string, clientY: number, timeStamp: number) => {
    // `useSheetDrag` gives up on a move that isn't cancelable. The time stamp is read-only on an
    // event and has to be redefined.
    const event = new Event(type, { bubbles: true, cancelable: true })
    Object.defineProperty(event, 'timeStamp', { value: timeStamp })
    body.firstElementChild!.dispatchEvent(Object.assign(event, { touches: [{ clientX: 0, clientY }] }))
  }
  // Half the distance, 150 or 30 px, already exceeds the 12 px of slop, so the first move decides
  // who gets the gesture. Lifting after 610 ms is too slow for a flick, which leaves the distance
  // to decide.
  dispatchTouch('touchstart', 100, 0)
  dispatchTouch('touchmove', 100 + distance / 2, 300)
  dispatchTouch('touchmove', 100 + distance, 600)
  dispatchTouch('touchend', 0, 610)
  expect(visible.value).toBe(staysOpen)
})

/**
 * The parameters are set before the dialog is shown. They are spread last, so a `pageId` among
 * them would replace that of the page.
 */
function openDialog(page: Page, params: ModalParams) {
  useModalStore().setModalParams({ pageId: page.id, ...params })
  useModalStore().setModalShow(true)
}

test('a dialog appears only on the page that opened it, and a double tap confirms it once', async () => {
  const [lower, upper] = [createTestPage(), createTestPage()]
  mountOnPage(mModal, lower)
  mountOnPage(mModal, upper)
  // The store must already be closed when the callback runs; otherwise closing could hide a dialog
  // that the callback opens.
  const confirm = vi.fn(() => expect(useModalStore().show).toBe(false))
  openDialog(upper, { content: '确认收货？', confirm })
  await nextTick()
  expect([visibleElements(lower, '.modal').length, visibleElements(upper, '.modal').length]).toEqual([0, 1])

  const [button] = visibleElements(upper, '.modal__buttons button')
  // Both taps go to the same button element, as in a double tap that outruns the closing of the
  // dialog.
  await tap(button)
  await tap(button)
  expect(confirm).toHaveBeenCalledOnce()
})

test('cancelling a dialog can open the next one', async () => {
  const page = createTestPage()
  mountOnPage(mModal, page)
  // The second dialog opens from within the callback of the first, so the two share the store
  // during one back press.
  openDialog(page, { content: '一', showCancelButton: true, cancel: () => openDialog(page, { content: '二' }) })
  await nextTick()
  expect(page.handleBackPress()).toBe(true) // the back key cancels the dialog
  await nextTick()
  expect(visibleElements(page, '.modal').map((dialog) => dialog.textContent)).toEqual([expect.stringContaining('二')])
})

test('a page’s own dialog stays open when it is confirmed, and closes when it is cancelled', async () => {
  const page = createTestPage()
  // `modelValue` stays true here because no parent handles the update, so the emitted events alone
  // show what the dialog asks for.
  const dialog = mountOnPage(mModal, page, { custom: true, modelValue: true, params: { showCancelButton: true } })
  await nextTick()
  // The cancel button comes first in the DOM.
  const [cancel, confirm] = visibleElements(page, '.modal__buttons button')
  await tap(confirm)
  expect([dialog.emitted('confirm')?.length, dialog.emitted('update:modelValue')]).toEqual([1, undefined])
  await tap(cancel)
  expect(dialog.emitted('update:modelValue')).toEqual([[false]])
})

test("a toast's callback runs after it has gone; a newer toast drops it", () => {
  vi.useFakeTimers()
  const dropped = vi.fn()
  const callback = vi.fn(() => expect(feedback.toast).toBeUndefined())
  showToast({ title: '一', callback: dropped })
  vi.advanceTimersByTime(1500)
  // Replaces the first toast before its callback has run. Even with a duration of 0, the new
  // callback must not run within 1999 ms.
  showToast({ title: '二', duration: 0, callback })
  vi.advanceTimersByTime(1999)
  expect(callback).not.toHaveBeenCalled()
  // Long enough for both callbacks, so `dropped` would have been called by now if it were still
  // pending.
  vi.advanceTimersByTime(10_000)
  expect(callback).toHaveBeenCalledOnce()
  expect(dropped).not.toHaveBeenCalled()
})

test('a long toast can be read to its end, though it holds back taps no longer than others', () => {
  vi.useFakeTimers()
  showToast({ title: '该商品仅限上海地区的会员购买，请先切换收货地址，再重新加入购物车', mask: true })
  // The mask goes after 2000 ms in all, while the text is still there at 6000 ms and gone at 7000
  // ms.
  vi.advanceTimersByTime(1999)
  expect(feedback.toast?.mask).toBe(true)
  vi.advanceTimersByTime(1)
  expect(feedback.toast?.mask).toBe(false)
  vi.advanceTimersByTime(4000)
  expect(feedback.toast).toBeDefined()
  vi.advanceTimersByTime(1000)
  expect(feedback.toast).toBeUndefined()
})

test('one bubble menu is open at a time, and back closes it', async () => {
  const page = createTestPage()
  const menus = [1, 2].map(() => mountOnPage(mPopover, page, { list: [{ name: '客服' }] }, { reference: '更多' }))
  await menus[0].trigger('click')
  await menus[1].trigger('click')
  // Opening the second menu closes the first, which emits `close` once; the second is still open.
  expect(menus.map((menu) => menu.emitted('close')?.length)).toEqual([1, undefined])
  expect(page.handleBackPress()).toBe(true)
  await nextTick()
  expect(page.handleBackPress()).toBe(false)
})

test('a bubble menu accepts a tap as soon as it opens, and closes even if the choice opens another page', async () => {
  const page = createTestPage()
  // `menu` is assigned on the next line, which works because the callback runs only after a tap.
  // Pausing the menu's own instance imitates a choice that leads to another page.
  const choose = vi.fn(() => pauseComponents(menu.vm.$))
  const menu = mountOnPage(mPopover, page, { list: [{ name: '客服' }], onChoose: choose }, { reference: '更多' })
  await menu.trigger('click')
  await nextTick()
  const [item] = visibleElements(page, '.popover__item')
  visibleElements(page, '.popover__place')[0].parentElement!.className = 'page__overlay' // stray-taps.ts recognises layers by this class
  for (const type of ['pointerdown', 'click'])
    item.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, detail: 1 }))
  expect(choose).toHaveBeenCalledOnce()
  // A paused component may not render its closing, so the item must vanish all the same; this
  // waits, as that can take more than one tick.
  await vi.waitFor(() => expect(visibleElements(page, '.popover__item')).toEqual([]))
})
