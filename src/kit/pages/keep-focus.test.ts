/*
 * Checks where the focus goes, and what screen readers can read, when layers open and close over a
 * page. The router is replaced by a bare list of pages, and the page's elements are plain HTML, so
 * no component is rendered. `keepFocusInPlace` is called once and its listeners stay for all
 * tests, while `beforeEach` puts a new page and new elements in place. Tests open layers through
 * `openLayer`, which waits until the focus has moved.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick, shallowReactive, shallowRef } from 'vue'
import { createPage, type Layer, type Page, type PageRecord } from './page'
import { keepFocusInPlace } from './keep-focus'

/**
 * `vi.mock` is moved above the imports, so the object that its factory fills must be hoisted, too.
 */
const router = vi.hoisted(() => ({ pages: [] as Page[] }))
vi.mock('./router', () => {
  // The list must be reactive, or else the watchers in `keepFocusInPlace` wouldn't notice a new
  // page. A `slideTime` of 0 keeps their timers short.
  router.pages = shallowReactive([])
  return { router, slideTime: 0 }
})

keepFocusInPlace()

let page: Page
const findElement = (selector: string) => document.querySelector<HTMLElement>(selector)!
beforeEach(async () => {
  document.body.innerHTML = `
    <section class="page" id="page">
      <div id="scroller">
        <button id="order">提交订单</button><button id="coupons">优惠券</button><input id="note" /><p id="card">自提点</p>
      </div>
      <div id="overlay">
        <div class="layer" id="sheet" tabindex="-1"><button id="rules">使用规则</button></div>
        <div class="layer" id="dialog" tabindex="-1"><button id="answer">确认</button></div>
      </div>
    </section>`
  const record: PageRecord = {
    name: 'OrderConfirm',
    path: '/',
    aliasPath: '/',
    title: '订单',
    load: async () => ({ default: {} }),
  }
  page = createPage(record, { name: 'OrderConfirm', path: '/', aliasPath: '/', fullPath: '/', query: {} })
  page.scroller.value = findElement('#scroller')
  page.overlay.value = findElement('#overlay')
  router.pages.splice(0, 1, page)
  // The focus moves to a new page in a timer. Without this wait, that timer could move the focus
  // in the middle of a test.
  await vi.waitUntil(() => document.activeElement?.id === 'page')
})

async function openLayer(id: string, { isModal = true, close = () => {} }: Partial<Layer> = {}) {
  const layer = { element: shallowRef(findElement(id)), isModal, close }
  page.layers.add(layer)
  // The watcher runs in this tick and queues the check of the focus as a microtask, which ends
  // before the caller continues.
  await nextTick()
  return async () => {
    page.layers.delete(layer)
    await nextTick()
  }
}
/** Returns the parts of the page that a screen reader can read, and the element that has the focus. */
const readablePartsAndFocus = () => [
  ...['#scroller', '#sheet', '#dialog'].filter((part) => findElement(part).ariaHidden !== 'true'),
  `on ${document.activeElement!.id}`,
]

test('screen readers see only the layer on top, and closing it returns the focus to the element that had it before', async () => {
  findElement('#coupons').focus()
  const closeSheet = await openLayer('#sheet')
  expect(readablePartsAndFocus()).toEqual(['#sheet', 'on sheet'])
  // The focus jumps back to the sheet, and this button isn't remembered as used. That is why the
  // focus later returns to `#coupons`.
  findElement('#order').focus() // simulates a Tab key that leaves the sheet
  expect(readablePartsAndFocus()).toEqual(['#sheet', 'on sheet'])
  findElement('#rules').focus()
  const closeDialog = await openLayer('#dialog')
  expect(readablePartsAndFocus()).toEqual(['#dialog', 'on dialog'])
  await closeDialog()
  expect(readablePartsAndFocus()).toEqual(['#sheet', 'on rules'])
  await closeSheet()
  expect(readablePartsAndFocus()).toEqual(['#scroller', '#sheet', '#dialog', 'on coupons'])
  // The use of `#rules` was forgotten when the sheet closed, so the focus goes to the sheet
  // itself.
  await openLayer('#sheet') // an opened sheet is read from its beginning, even if it was open before
  expect(readablePartsAndFocus()).toEqual(['#sheet', 'on sheet'])
})

test('a menu that doesn’t block the page hides neither the page nor a sheet beneath it from screen readers', async () => {
  findElement('#coupons').focus()
  const closeMenu = await openLayer('#dialog', { isModal: false })
  expect(readablePartsAndFocus()).toEqual(['#scroller', '#sheet', '#dialog', 'on coupons'])
  findElement('#answer').focus()
  await closeMenu()
  expect(readablePartsAndFocus()).toEqual(['#scroller', '#sheet', '#dialog', 'on coupons'])
  await openLayer('#sheet')
  // The sheet is the newest blocking layer. It and the menu above it stay readable, and only the
  // page is hidden.
  await openLayer('#dialog', { isModal: false })
  expect(readablePartsAndFocus()).toEqual(['#sheet', '#dialog', 'on sheet'])
})

test('closing a layer returns the focus to a text field only if its keyboard was open', async () => {
  findElement('#note').focus()
  const closeSheet = await openLayer('#sheet')
  await closeSheet()
  expect(readablePartsAndFocus()).toContain('on note')
  // The tap on plain text becomes the latest use, so the text field no longer counts as being
  // typed in. The text itself can't take the focus, which therefore goes to the page.
  findElement('#card').click()
  const closeDialog = await openLayer('#dialog')
  await closeDialog()
  expect(readablePartsAndFocus()).not.toContain('on note')
})

test('a shopper counts as using a keyboard or screen reader only if the focus moves without a tap or a script', async () => {
  const { dataset } = document.documentElement
  const isReading = () => 'reading' in dataset
  const tap = (button: HTMLElement) => {
    button.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
    button.focus()
  }
  // Earlier tests have moved the focus without a tap, which leaves `data-reading` on the root
  // element. `beforeEach` doesn't reset it, but this tap does.
  tap(findElement('#order'))
  await (
    await openLayer('#sheet')
  )()
  expect([readablePartsAndFocus().at(-1), isReading()]).toEqual(['on order', false])
  await vi.waitUntil(() => (findElement('#coupons').focus(), findElement('#order').focus(), isReading())) // repeated until the focus no longer counts as moved by the tap
  await (
    await openLayer('#sheet')
  )()
  expect([readablePartsAndFocus().at(-1), isReading()]).toEqual(['on order', true])
  tap(findElement('#coupons'))
  expect(isReading()).toBe(false)
  // Lets the tap's mark expire, so that only the window's `focus` event can explain the result
  // below.
  await new Promise((resolve) => setTimeout(resolve))
  window.dispatchEvent(new FocusEvent('focus')) // simulates the app's return from the background
  // The button already has the focus, so `focus()` would send no event.
  findElement('#coupons').dispatchEvent(new FocusEvent('focusin', { bubbles: true }))
  expect(isReading()).toBe(false)
})

test('Escape closes what lies on top and can be closed, but nothing while a word is being typed', async () => {
  const pressEscape = (init: KeyboardEventInit = {}) => {
    const event = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true, ...init })
    // `dispatchEvent` returns false if a handler has called `preventDefault`, so `pressEscape`
    // returns true if a layer was closed.
    return !document.body.dispatchEvent(event)
  }
  const leave = vi.fn(() => false)
  page.on('backPress', leave)
  expect(pressEscape()).toBe(false)
  // Only a result of false means that a layer refuses to close. The mocks return `undefined`,
  // which counts as closed.
  const [sheet, dialog, bar] = [vi.fn(), vi.fn(), () => false]
  await openLayer('#sheet', { close: sheet })
  await openLayer('#dialog', { close: dialog })
  await openLayer('#dialog', { close: bar, isModal: false })
  expect([pressEscape({ isComposing: true }), pressEscape({ keyCode: 229 }), pressEscape({ key: 'Enter' })]).toEqual([
    false,
    false,
    false,
  ])
  expect(dialog).not.toHaveBeenCalled()
  expect(pressEscape()).toBe(true)
  // The newest layer, `bar`, refuses, so the dialog beneath it is asked next and closes. The
  // search ends there: neither the sheet nor the page's `backPress` handler is called.
  expect([dialog, sheet, leave].map(({ mock }) => mock.calls.length)).toEqual([1, 0, 0])
})
