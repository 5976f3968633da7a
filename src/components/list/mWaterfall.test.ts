/*
 * Mounts `mWaterfall` to check that taps on placeholders reach the real item, and that a single
 * column renders a limited first batch of rows at once.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import mWaterfall from './mWaterfall.vue'

// Keeps `isOn` true, so the list behaves as during a fast scroll and shows skeletons instead of
// whole items.
vi.mock('./use-fast-scroll', () => ({
  useFastScroll: () => ({ isOn: true, measureCreationTime: async () => {}, checkScrollSpeed: () => {} }),
}))

test('a tap on an item’s placeholder opens the item', async () => {
  const open = vi.fn()
  const list = mount(
    {
      components: { mWaterfall },
      setup: () => ({ items: [{ mpId: 1 }, { mpId: 2 }], open }),
      template: `<mWaterfall :value="items">
        <template #item="{ item }"><a data-press @click="open(item.mpId)" /></template>
        <template #skeleton="{ item }"><i>{{ item.mpId }}</i></template>
      </mWaterfall>`,
    },
    { attachTo: document.body },
  )
  // The second placeholder belongs to `mpId` 2, so a single call with 2 is expected.
  await list.findAll('i')[1].trigger('click')
  await nextTick()
  expect(open.mock.calls).toEqual([[2]])
})

test('a list with one column renders enough rows for the first screen at once', () => {
  const value = Array.from({ length: 50 }, (_, mpId) => ({ mpId }))
  const rows = mount(mWaterfall, { props: { value, line: 1 } }).findAll('[role=listitem]')
  expect(rows.length).toBeGreaterThanOrEqual(3)
  expect(rows.length).toBeLessThan(10)
})
