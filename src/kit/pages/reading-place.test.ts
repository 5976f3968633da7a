/*
 * Checks where the focus goes, and what screen readers can reach, while layers open and close over
 * a page. The listeners are registered once and shared by the tests. Fresh markup and a new `Page`
 * before each test keep earlier uses out, since they are remembered by page. The tests change
 * `page.layers` through `open`, let the watchers finish, and compare the outcome through `state`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick, shallowReactive, shallowRef } from 'vue'
import { createPage, type Layer, type Page, type PageRecord } from './page'
import { keepReadingPlace } from './reading-place'

const router = vi.hoisted(() => ({ pages: [] as Page[] }))
// The list must be reactive, or the watchers would miss a new page. With a `slideTime` of 0,
// `settle` follows a page change on the next timer.
vi.mock('./router', () => {
  router.pages = shallowReactive([])
  return { router, slideTime: 0 }
})

keepReadingPlace()

let page: Page
const find = (selector: string) => document.querySelector<HTMLElement>(selector)!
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
  page.scroller.value = find('#scroller')
  page.overlay.value = find('#overlay')
  router.pages.splice(0, 1, page)
  // A new page has no remembered uses, so the focus goes to its root. Without this wait, the
  // pending `settle` could move the focus in the middle of a test.
  await vi.waitUntil(() => document.activeElement?.id === 'page')
})

async function open(id: string, { isModal = true, close = () => {} }: Partial<Layer> = {}) {
  const layer = { element: shallowRef(find(id)), isModal, close }
  page.layers.add(layer)
  // The watcher queues `settle` as a microtask during Vue's flush, so it has run before this wait
  // ends.
  await nextTick()
  return async () => {
    page.layers.delete(layer)
    await nextTick()
  }
}
/** Returns the parts that a screen reader can read, and the element that has the focus. */
const state = () => [
  ...['#scroller', '#sheet', '#dialog'].filter((part) => find(part).ariaHidden !== 'true'),
  `on ${document.activeElement!.id}`,
]

test('screen readers see only the layer on top, and closing it returns the focus to the element that had it before', async () => {
  find('#coupons').focus()
  const closeSheet = await open('#sheet')
  expect(state()).toEqual(['#sheet', 'on sheet'])
  find('#order').focus() // the Tab key has left the sheet
  expect(state()).toEqual(['#sheet', 'on sheet'])
  find('#rules').focus()
  const closeDialog = await open('#dialog')
  expect(state()).toEqual(['#dialog', 'on dialog'])
  await closeDialog()
  expect(state()).toEqual(['#sheet', 'on rules'])
  await closeSheet()
  // Closed layers stay in the markup, and `state` looks only at `ariaHidden`, so all three parts
  // are listed.
  expect(state()).toEqual(['#scroller', '#sheet', '#dialog', 'on coupons'])
  // `settle` forgot the use of `#rules` when the sheet closed, so nothing in it is remembered.
  await open('#sheet') // starts at its beginning again
  expect(state()).toEqual(['#sheet', 'on sheet'])
})

test('a menu that doesn’t block the page hides neither the page nor a sheet beneath it from screen readers', async () => {
  find('#coupons').focus()
  const closeMenu = await open('#dialog', { isModal: false })
  expect(state()).toEqual(['#scroller', '#sheet', '#dialog', 'on coupons'])
  find('#answer').focus()
  await closeMenu()
  expect(state()).toEqual(['#scroller', '#sheet', '#dialog', 'on coupons'])
  await open('#sheet')
  await open('#dialog', { isModal: false })
  // The last modal layer has index 0 of 2, so `partsInReach` returns it and the menu opened after
  // it, without the scroller.
  expect(state()).toEqual(['#sheet', '#dialog', 'on sheet'])
})

test('closing a layer returns the focus to a text field only if its keyboard was open', async () => {
  find('#note').focus()
  const closeSheet = await open('#sheet')
  await closeSheet()
  expect(state()).toContain('on note')
  // This tap is noted as the latest use. The field is then no longer the last one, and `moveFocus`
  // passes over it.
  find('#card').click()
  const closeDialog = await open('#dialog')
  await closeDialog()
  expect(state()).not.toContain('on note')
})

test('a shopper counts as using a keyboard or screen reader only if the focus moves without a tap or a script', async () => {
  const { dataset } = document.documentElement
  const isReading = () => 'reading' in dataset
  const tap = (button: HTMLElement) => {
    button.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
    button.focus()
  }
  tap(find('#order'))
  await (
    await open('#sheet')
  )()
  expect([state().at(-1), isReading()]).toEqual(['on order', false])
  // The focus alternates between two buttons, since focusing the one that has it already fires no
  // `focusin`.
  await vi.waitUntil(() => (find('#coupons').focus(), find('#order').focus(), isReading())) // waits for the tap's end
  await (
    await open('#sheet')
  )()
  expect([state().at(-1), isReading()]).toEqual(['on order', true])
  tap(find('#coupons'))
  expect(isReading()).toBe(false)
  // The tap's own timer clears `mover` first, so that the next `focusin` is judged by the window's
  // `focus` alone.
  await new Promise((resolve) => setTimeout(resolve))
  window.dispatchEvent(new FocusEvent('focus')) // the app has returned from the background
  find('#coupons').dispatchEvent(new FocusEvent('focusin', { bubbles: true }))
  expect(isReading()).toBe(false)
})

test('Escape closes what lies on top and can be closed, but nothing while a word is being typed', async () => {
  const press = (init: KeyboardEventInit = {}) => {
    const event = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true, ...init })
    // `dispatchEvent` returns false after `preventDefault`, so true means that Escape has closed
    // something.
    return !document.body.dispatchEvent(event)
  }
  const leave = vi.fn(() => false)
  page.on('backPress', leave)
  // With no layer open, Escape does nothing: `heedEscape` asks the layers, not the `backPress`
  // handlers.
  expect(press()).toBe(false)
  const [sheet, dialog, bar] = [vi.fn(), vi.fn(), () => false]
  await open('#sheet', { close: sheet })
  await open('#dialog', { close: dialog })
  await open('#dialog', { close: bar, isModal: false })
  expect([press({ isComposing: true }), press({ keyCode: 229 }), press({ key: 'Enter' })]).toEqual([
    false,
    false,
    false,
  ])
  expect(dialog).not.toHaveBeenCalled()
  expect(press()).toBe(true)
  // The bar refuses by returning false, the dialog beneath it closes, and the search ends before
  // it gets to the sheet.
  expect([dialog, sheet, leave].map(({ mock }) => mock.calls.length)).toEqual([1, 0, 0])
})
