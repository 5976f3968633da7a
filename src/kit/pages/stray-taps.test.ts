/*
 * Checks which taps reach a button and which are swallowed after a page, layer, label or message
 * has changed. The tests replay taps as synthetic `pointerdown` and `click` events on a small
 * document, move a fake clock between them, and report changes through `rememberViewChange`,
 * `rememberBackPress` or `addTopLayer`. Click listeners push the buttons' texts to `tapped`, so a
 * swallowed tap shows as a missing entry. The order of calls matters, since a tap is judged by
 * what was reported before it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { shallowRef } from 'vue'
import { showToast } from '@/kit/feedback'
import { rememberBackPress, rememberViewChange } from './stray-taps'
import { addTopLayer } from './layers'

vi.useFakeTimers()

let tapped: string[]
beforeEach(() => {
  vi.advanceTimersByTime(60_000) // a minute passes, so that taps of the previous test no longer count
  tapped = []
  document.body.innerHTML = `
    <section class="page" id="list"><button>row</button></section>
    <section class="page" id="detail">
      <input /><button>buy</button><button>next</button>
      <div class="page__overlay"><div><button>confirm</button></div></div>
    </section>`
  // Registered before any listener that a test adds, so a button that changes its own text is
  // recorded with the text it had when tapped.
  for (const button of document.querySelectorAll('button'))
    button.addEventListener('click', () => tapped.push(button.textContent))
})

const findButton = (name: string) =>
  [...document.querySelectorAll('button')].find(({ textContent }) => textContent === name)!
/**
 * Sends one event to the named button. All events share the same height, so two taps are as far
 * apart as their `place` values: 100 and 125 lie 25 px apart. A `detail` of 0 marks a click
 * without a pointer.
 */
function dispatchMouseEvent(type: string, name: string, { place: x = 100, detail = 1, time = performance.now() } = {}) {
  const target = findButton(name)
  const event = new MouseEvent(type, { bubbles: true, cancelable: true, clientX: x, clientY: 700, detail })
  // `timeStamp` has only a getter on the prototype, so an own property has to shadow it. Tests can
  // thus give an event another time than that of its dispatch.
  Object.defineProperty(event, 'timeStamp', { value: time })
  target.dispatchEvent(event)
}
function tap(name: string, x?: number) {
  dispatchMouseEvent('pointerdown', name, { place: x })
  dispatchMouseEvent('click', name, { place: x })
}
/** Opens a page or layer, which takes the phone `drawing` ms to draw. */
function showNewView(drawing = 0, layer?: string) {
  rememberViewChange(layer ? shallowRef(document.querySelector(layer)) : undefined)
  // At least 20 ms pass even without drawing, so a tap right after this call comes 20 ms after the
  // change.
  vi.advanceTimersByTime(drawing + 20)
}
/** Closes the dialog that contains the button "confirm". */
const closeDialog = () => addTopLayer(() => {}, shallowRef(document.querySelector('.page__overlay > *')))()

// `pass` runs between the two taps. In the third case, the second tap comes 20 + 270 = 290 ms
// after the change and counts. In the fourth, even 400 ms after the dialog has closed are too few.
test.each([
  ['the second half of a double tap', 'row', () => vi.advanceTimersByTime(200), false],
  ['an impatient tap, as the page opens at last', 'row', () => (vi.advanceTimersByTime(2000), showNewView()), false],
  ['a quick shopper, who has seen the page', 'row', () => (showNewView(), vi.advanceTimersByTime(270)), true],
  ['a slow double tap that closes a dialog', 'confirm', () => (closeDialog(), vi.advanceTimersByTime(400)), false],
])('a tap on a new page counts only if the shopper can have seen the page: %s', (_, first, pass, counts) => {
  tap(first)
  pass()
  tap('buy')
  expect(tapped).toEqual(counts ? [first, 'buy'] : [first])
})

test('just after a page has changed by itself, no tap counts', () => {
  tap('row', 40)
  vi.advanceTimersByTime(2000)
  showNewView()
  tap('buy', 300)
  expect(tapped).toEqual(['row'])
  // The change is now 20 + 250 = 270 ms old. The ignored tap in the same place doesn't hold this
  // one back.
  vi.advanceTimersByTime(250)
  tap('buy', 300)
  expect(tapped).toEqual(['row', 'buy'])
})

test('a tap counts at once on the page to which the shopper has gone back by key', () => {
  // Comes before the view change, as in the router's `pressBack`. Without a step back, a tap 20 ms
  // after a change is ignored, as the previous test shows.
  rememberBackPress()
  showNewView()
  tap('buy')
  expect(tapped).toEqual(['buy'])
})

test('a tap beside a menu counts, although the menu closes as the finger goes down', () => {
  // Runs inside `tap`, between its two events, so the click follows the `pointerdown` by 60 + 20 =
  // 80 ms. `once` keeps the listener on `document` from affecting later taps.
  document.addEventListener('pointerdown', () => showNewView(60), { once: true })
  tap('buy', 200)
  expect(tapped).toEqual(['buy'])
})

test('a new layer ignores a second tap in the same place, but not a tap elsewhere', () => {
  tap('buy')
  showNewView()
  tap('confirm')
  expect(tapped).toEqual(['buy'])
  // 80 px away from the first tap. The repetition shows that quick taps on the layer count once
  // they are away from that place.
  tap('confirm', 180)
  tap('confirm', 180)
  expect(tapped).toEqual(['buy', 'confirm', 'confirm'])
})

test.each([
  ['doesn’t press a button that the first tap has put there', 'next', 300, false],
  ['presses a button that the first tap has put there if the shopper has had time to see it', 'next', 400, true],
  ['presses another button if the first one is still there', 'buy', 100, true],
])('a quick second tap on the same page %s', (_, stands, pause, counts) => {
  // Names the button that now stands at any point asked for, whatever the coordinates. With
  // `next`, the first tap has changed what lies under the finger; with `buy`, nothing has moved.
  vi.spyOn(document, 'elementFromPoint').mockImplementation(() => findButton(stands))
  tap('buy', 100)
  vi.advanceTimersByTime(pause)
  tap('next', 125)
  expect(tapped).toEqual(counts ? ['buy', 'next'] : ['buy'])
})

test.each([
  ['编辑', '完成', ['编辑']],
  ['赞 9', '赞 10', ['赞 9', '赞 10']],
])('a double tap on “%s”, which then says “%s”, counts as %j', (before, after, counted) => {
  // Keeps the element itself, since its text changes with the first tap. `tap(after)` finds it
  // only if that tap has counted.
  const button = findButton('buy')
  button.textContent = before
  button.addEventListener('click', () => (button.textContent = after))
  tap(before)
  vi.advanceTimersByTime(200)
  tap(after)
  expect(tapped).toEqual(counted)
})

test('a double tap on a like switches it on', () => {
  findButton('buy').addEventListener('click', ({ currentTarget }) =>
    (currentTarget as Element).setAttribute('aria-pressed', 'true'),
  )
  tap('buy')
  vi.advanceTimersByTime(200)
  tap('buy')
  expect(tapped).toEqual(['buy'])
})

test('a double tap on a button that shows a message counts once, so that the message stays', () => {
  findButton('buy').addEventListener('click', () => showToast({ title: '兑换成功' }))
  // Taps fall at 0, 200 and 1200 ms. Only the second is ignored, which leaves two entries.
  for (const pause of [200, 1000, 200]) {
    tap('buy')
    vi.advanceTimersByTime(pause)
  }
  expect(tapped).toEqual(['buy', 'buy'])
})

test('after the message of one button, quick taps on another one all count', () => {
  vi.spyOn(document, 'elementFromPoint').mockImplementation(() => findButton('buy'))
  findButton('buy').addEventListener('click', () => showToast({ title: '最多4件' }))
  tap('buy')
  for (const _ of ['once', 'twice']) {
    vi.advanceTimersByTime(130)
    tap('next', 180)
  }
  expect(tapped).toEqual(['buy', 'next', 'next'])
})

test('a quick second tap elsewhere doesn’t press a button of the sheet that the first tap has opened', () => {
  tap('buy', 40)
  showNewView(0, '.page__overlay > *')
  vi.advanceTimersByTime(300)
  tap('confirm', 350)
  expect(tapped).toEqual(['buy'])
  tap('row') // accepted, since the page beneath the sheet isn't new
  // The sheet is now 20 + 300 + 50 = 370 ms old. The same tap was ignored at 320 ms.
  vi.advanceTimersByTime(50)
  tap('confirm', 350)
  expect(tapped).toEqual(['buy', 'row', 'confirm'])

  // The sheet counts as new again, but typing ends the wait, although the field lies outside the
  // sheet. The tap is accepted after only 20 ms.
  showNewView(0, '.page__overlay > *')
  document.querySelector('input')!.dispatchEvent(new Event('input', { bubbles: true }))
  tap('confirm', 350)
  expect(tapped).toHaveLength(4)
})

test('a quick second tap doesn’t press a button of a dialog that has just covered all pages', () => {
  tap('buy', 40)
  // The returned function, which would close the layer, isn't called, so the dialog stays open
  // during the second tap.
  addTopLayer(() => {}, shallowRef(document.querySelector('.page__overlay > *')))
  vi.advanceTimersByTime(320)
  tap('confirm', 350)
  expect(tapped).toEqual(['buy'])
})

test('in a popup that the shopper has seen, a tap elsewhere counts even if something else has just opened or closed', () => {
  showNewView(0, '.page__overlay > *')
  vi.advanceTimersByTime(1000)
  tap('confirm')
  showNewView()
  tap('confirm', 350)
  expect(tapped).toEqual(['confirm', 'confirm'])
})

test('a click counts only if the finger went down on the same page or layer, unless it comes from a keyboard or screen reader', () => {
  dispatchMouseEvent('pointerdown', 'row')
  dispatchMouseEvent('click', 'buy')
  expect(tapped).toEqual([])
  dispatchMouseEvent('pointerdown', 'row')
  dispatchMouseEvent('click', 'buy', { detail: 0 })
  expect(tapped).toEqual(['buy'])
})

test('a double tap presses nothing on the page it opens, even if both pointerdowns come before the first click', () => {
  const start = performance.now()
  dispatchMouseEvent('pointerdown', 'row', { time: start })
  dispatchMouseEvent('pointerdown', 'row', { time: start + 100 })
  dispatchMouseEvent('click', 'row', { time: start + 30 })
  // The clock moves on by 520 ms, yet the next click is stamped 130 ms after the start. Judged by
  // the time of its arrival, it would look like a late, separate tap.
  showNewView(500)
  dispatchMouseEvent('click', 'buy', { time: start + 130 })
  expect(tapped).toEqual(['row'])
})

test('if a pointerdown has a later time than its click, single taps still count, and a double tap is still recognised', () => {
  const tapWithLatePointerdown = (name: string) => {
    const time = performance.now()
    // Sent before the click but stamped 5 ms after it, so the order of the time stamps contradicts
    // the order of arrival.
    dispatchMouseEvent('pointerdown', name, { time: time + 5 })
    dispatchMouseEvent('click', name, { time })
  }
  for (const name of ['row', 'buy', 'confirm', 'row']) {
    tapWithLatePointerdown(name)
    showNewView(0)
    vi.advanceTimersByTime(1000)
  }
  // This tap accounts for the second `row` at the end of the expected list. The tap on `buy` 20 ms
  // after the change must add nothing.
  tapWithLatePointerdown('row')
  showNewView()
  tapWithLatePointerdown('buy')
  expect(tapped).toEqual(['row', 'buy', 'confirm', 'row', 'row'])
})

test('after typing on a new page, a tap counts at once', () => {
  tap('row')
  vi.advanceTimersByTime(1000)
  showNewView()
  // Without this event, the tap would come 20 ms after the change and be ignored.
  document.querySelector('input')!.dispatchEvent(new Event('input', { bubbles: true }))
  tap('buy')
  expect(tapped).toEqual(['row', 'buy'])
})
