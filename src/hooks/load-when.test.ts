/*
 * Drives a hand-made page through its events and counts the calls of three spies, one for each
 * value of `LoadWhen`. The same component is mounted twice, at once and later as a popup, so that
 * loads missed by a late component are counted too.
 */
import { mount } from '@vue/test-utils'
import { defineComponent, h, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { createPage, type PageRecord, type Route } from '@/kit/pages/page'
import { pageKey } from '@/kit/pages/hooks'
import { loadWhen, type LoadWhen } from './load-when'

test('`atShow` loads each time that the page shows or is out of date, `once` only once in each component, `later` never', async () => {
  const loads = { atShow: vi.fn(), once: vi.fn(), later: vi.fn() }
  const loadCounts = () => Object.values(loads).map((load) => load.mock.calls.length)
  const Part = defineComponent({
    setup() {
      for (const when in loads) loadWhen(when as LoadWhen, loads[when as LoadWhen])
      return () => null
    },
  })
  const isPopupOpen = ref(false)
  const page = createPage({ name: 'Index' } as PageRecord, {} as Route)
  page.stage.value = 'top'
  mount(() => [h(Part), isPopupOpen.value && h(Part)], { global: { provide: { [pageKey as symbol]: page } } })
  page.emit('show')
  await nextTick()
  expect(loadCounts()).toEqual([1, 1, 0])

  isPopupOpen.value = true
  await nextTick()
  // The first tick renders the popup. The second lets the `nextTick` in its `onMounted` pass,
  // after which it makes up for the missed `show`.
  await nextTick()
  expect(loadCounts()).toEqual([2, 2, 0])

  // Both copies listen now, so each event adds 2 to `atShow`: 2, 4, 6.
  page.emit('show')
  expect(loadCounts()).toEqual([4, 2, 0])

  // The server has refused an action on the page, since the page's data are out of date.
  page.emit('outdated')
  expect(loadCounts()).toEqual([6, 2, 0])
})
