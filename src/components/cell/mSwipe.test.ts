/*
 * Checks how rows slide aside to uncover their buttons, and how a group keeps at most one of them
 * open. The tests send touch, click and focus events to mounted rows, then read each slider's
 * `translate` style and the recorded open and close events. Pages are attached to the document,
 * because focus works only on connected elements.
 */
import { mount, type DOMWrapper } from '@vue/test-utils'
import { defineComponent, nextTick, ref } from 'vue'
import { beforeAll, expect, test } from 'vitest'
import mSwipe from './mSwipe.vue'
import mSwipeGroup from './mSwipeGroup.vue'

// Elements have no width in the test's DOM. Gives the delete buttons a width of 80 px.
beforeAll(() => {
  Object.defineProperty(HTMLElement.prototype, 'offsetWidth', {
    get() {
      // Compares the whole text, so an element that wraps nothing but the delete button, or the
      // bare word, measures 80 as well.
      return this.textContent === '删除' ? 80 : 0
    },
  })
})

function mountAddresses() {
  const events: string[] = []
  const page = mount(
    defineComponent({
      components: { mSwipe, mSwipeGroup },
      setup: () => ({
        recordEvent: (event: string, { name, position }: { name: string; position: string }) =>
          events.push(`${event} ${name} ${position}`),
      }),
      template: `<mSwipeGroup>
        <mSwipe v-for="name in ['a', 'b']" :key="name" :name="name" @open="recordEvent('open', $event)" @close="recordEvent('close', $event)">
          <p>地址</p>
          <template #right><button>删除</button></template>
        </mSwipe>
      </mSwipeGroup>`,
    }),
    { attachTo: document.body },
  )
  const sliders = page.findAll<HTMLElement>('.swipe__slider')
  return {
    page,
    events,
    sliders,
    // A closed row may have `none` as its translate, which parses to NaN and so counts as 0.
    rowOffsets: () => sliders.map(({ element }) => parseFloat(element.style.translate) || 0),
  }
}

/**
 * Moves a finger from (200, 200) by the given distance in a single step. A negative `x` drags to
 * the left.
 */
async function drag(row: DOMWrapper<Element>, x: number, y = 0) {
  await row.trigger('touchstart', { touches: [{ clientX: 200, clientY: 200 }] })
  await row.trigger('touchmove', { touches: [{ clientX: 200 + x, clientY: 200 + y }] })
  await row.trigger('touchend')
}

// The buttons are 80 px wide, so 40 px is exactly half and not yet enough, while 41 px opens the
// row. In the last case the finger moves further down than sideways, which counts as scrolling.
test.each([
  { way: [-40, 0], place: 0, what: 'half of the way' },
  { way: [-41, 0], place: -80, what: 'more than half of the way' },
  { way: [60, 0], place: 0, what: 'towards a side without buttons' },
  { way: [-60, 90], place: 0, what: 'while the page scrolls' },
])('a drag $what ends with the row moved by $place px', async ({ way: [x, y], place }) => {
  const { sliders, rowOffsets } = mountAddresses()
  await drag(sliders[0], x, y)
  expect(rowOffsets()).toEqual([place, 0])
})

test('opening a row closes the other one, and a tap on the open row closes it', async () => {
  const { page, sliders, rowOffsets, events } = mountAddresses()
  await drag(sliders[0], -70)
  await drag(sliders[1], -70)
  expect(rowOffsets()).toEqual([0, -80])
  // Only a click is sent, without a pointerdown, so it is the click that closes the row.
  await page.findAll('p')[1].trigger('click')
  expect(rowOffsets()).toEqual([0, 0])
  // Row a reports its closing before b reports its opening. The position is the way the row moved,
  // not the side where its buttons are.
  expect(events).toEqual(['open a left', 'close a left', 'open b left', 'close b left'])
})

test('an open row stays open when a long list removes and redraws it, unless the shopper has touched the screen meanwhile', async () => {
  const isNear = ref(true)
  const page = mount(
    defineComponent({
      components: { mSwipe, mSwipeGroup },
      setup: () => ({ isNear }),
      template: `<mSwipeGroup><mSwipe v-if="isNear" :name="7"><template #right>删除</template></mSwipe></mSwipeGroup>`,
    }),
    { attachTo: document.body },
  )
  // Looks the slider up each time, since a redrawn row has a new element.
  const slider = () => page.find<HTMLElement>('.swipe__slider')
  // Takes the row out by `v-if` while its group stays mounted, so what is known about the open row
  // has to outlive the row itself. `meanwhile` runs while the row is gone.
  async function removeAndRedrawRow(meanwhile = () => {}) {
    isNear.value = false
    await nextTick()
    meanwhile()
    isNear.value = true
    await nextTick()
    await nextTick()
    return slider().element.style.translate
  }
  await drag(slider(), -70)
  expect(await removeAndRedrawRow()).toBe('-80px')
  const touchElsewhere = () => document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  expect(await removeAndRedrawRow(touchElsewhere)).toBe('none')
})

test('a focused button slides into sight for keyboards and screen readers only', async () => {
  const { page, rowOffsets } = mountAddresses()
  const [first, second] = page.findAll('button')
  first.element.focus()
  expect(rowOffsets()).toEqual([0, 0])
  const { dataset } = document.documentElement
  dataset.reading = ''
  second.element.focus()
  // The mark sits on the root element, which the tests share, so it is removed at once. Focus
  // events are dispatched synchronously, so the row has seen it by then.
  delete dataset.reading
  await nextTick()
  expect(rowOffsets()).toEqual([0, -80])
})
