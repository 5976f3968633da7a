/*
 * Mounts tabs with their panes and checks how the chosen value, taps and counts affect the titles
 * and the panes. `mountTabs` connects a ref with the tabs' model, so a test can follow a tap into
 * `current`, or set it from outside and watch the page. A pane without `pane-key` goes by its
 * number, which makes the keys 0, 1 and 'done'.
 */
import { mount } from '@vue/test-utils'
import { defineComponent, nextTick, ref } from 'vue'
import { expect, test } from 'vitest'
import mTabpane from './mTabpane.vue'
import mTabs from './mTabs.vue'

async function mountTabs(value: number | string) {
  const current = ref(value)
  const clicked: unknown[] = []
  const page = mount(
    defineComponent({
      components: { mTabs, mTabpane },
      setup: () => ({
        current,
        recordClick: (pane: { paneKey: unknown }, index: number) => clicked.push([pane.paneKey, index]),
      }),
      template: `<mTabs v-model="current" @click="recordClick">
        <mTabpane title="全部">all</mTabpane>
        <mTabpane title="待付款">unpaid</mTabpane>
        <mTabpane title="已完成" pane-key="done">done</mTabpane>
      </mTabs>`,
    }),
  )
  // In `joinParent` a pane joins its parent's list only once it is mounted, so the titles need
  // another update to appear.
  await nextTick()
  return {
    current,
    clicked,
    tapTitle: (title: string) =>
      page
        .findAll('.tabs__title')
        .find((element) => element.text() === title)!
        .trigger('click'),
    activeTitles: () => page.findAll('.active').map((title) => title.text()),
    shownPanes: () => page.findAll('.tabpane:not(.tabpane--aside)').map((pane) => pane.text()),
    // Includes the hidden panes, whose text is empty until their content is first rendered.
    renderedPanes: () => page.findAll('.tabpane').map((pane) => pane.text()),
  }
}

// The text '1' finds the pane with the number 1. An unknown value marks no title, but the first
// pane is shown rather than none.
test.each([
  { value: 1, marked: ['待付款'], shown: ['unpaid'] },
  { value: '1', marked: ['待付款'], shown: ['unpaid'] },
  { value: 'done', marked: ['已完成'], shown: ['done'] },
  { value: 'unknown', marked: [], shown: ['all'] },
])('the value $value shows the pane $shown', async ({ value, marked, shown }) => {
  const tabs = await mountTabs(value)
  expect(tabs.activeTitles()).toEqual(marked)
  expect(tabs.shownPanes()).toEqual(shown)
})

test('a pane is rendered when it is first shown, by a tap or from outside, and then kept', async () => {
  const tabs = await mountTabs(0)
  expect(tabs.renderedPanes()).toEqual(['all', '', ''])

  await tabs.tapTitle('已完成')
  expect(tabs.current.value).toBe('done')
  expect(tabs.clicked).toEqual([['done', 2]])
  expect(tabs.renderedPanes()).toEqual(['all', '', 'done'])

  tabs.current.value = 1
  await nextTick()
  expect(tabs.shownPanes()).toEqual(['unpaid'])
  expect(tabs.renderedPanes()).toEqual(['all', 'unpaid', 'done'])
})

test('a tab shows a count of 0, but no badge of 0 and no unknown count', async () => {
  const page = mount({
    components: { mTabs, mTabpane },
    template: `<mTabs>
      <mTabpane title="可用" :count="0" /><mTabpane title="评价" :count="null" />
      <mTabpane title="待付款" :badge="0" /><mTabpane title="待收货" :badge="120" />
    </mTabs>`,
  })
  await nextTick()
  const titles = page.findAll('.tabs__title').map((title) => title.text())
  expect(titles).toEqual(['可用(0)', '评价', '待付款', '待收货99+'])
})

test('only a tap on the tab that is already chosen emits `again`', async () => {
  const page = mount(mTabs, { props: { modelValue: 0 }, slots: { default: [mTabpane, mTabpane] } })
  await nextTick()
  const other = page.findAll('.tabs__title')[1]
  // The `modelValue` prop stays 0 throughout, so the tabs have to remember this tap themselves for
  // the next one to count as `again`.
  await other.trigger('click')
  expect(page.emitted('again')).toBeUndefined()
  await other.trigger('click')
  expect(page.emitted('again')).toHaveLength(1)
  expect(page.emitted('click')).toHaveLength(2)
})
