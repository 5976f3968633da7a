/*
 * Mounts the list with a spy as its item slot and appends two rows to the reactive list. The spy's
 * calls then tell how many rows were rendered.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import type { PagedList } from '@/hooks'
import AccountRows from './AccountRows.vue'

test('loading more rows doesn’t render the earlier ones again', async () => {
  const row = (day: number) => ({ createTime: `2026-12-${day} 08:00:00`, title: `${day}日` })
  const list = reactive({ items: [row(24), row(23)], state: 'ready', isFinished: false, isEmpty: false })
  const render = vi.fn(({ item }) => item.title)
  const rows = mount(AccountRows<ReturnType<typeof row>>, {
    props: { list: list as unknown as PagedList<ReturnType<typeof row>>, empty: '' },
    slots: { item: render },
  })
  list.items.push(row(22), row(21))
  await nextTick()
  expect(rows.text()).toContain('24日23日22日21日')
  // Two calls come from mounting and two from the appended rows. Rendering the first two again
  // would make six.
  expect(render).toHaveBeenCalledTimes(4)
})
