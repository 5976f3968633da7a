/*
 * Mounts the hook on a hand-made page under a fake clock, then moves the time on and emits `show`
 * to count the reloads.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { pageKey } from '@/kit/pages/hooks'
import { createPage, type PageRecord, type Route } from '@/kit/pages/page'
import { useGoodsReload } from './use-goods-reload'

test('goods are reloaded if the shopper returns after half a day, but not after a few minutes', () => {
  vi.useFakeTimers()
  const page = createPage({ name: 'Index' } as PageRecord, {} as Route)
  page.stage.value = 'top'
  const reload = vi.fn()
  mount({ setup: () => (useGoodsReload(reload), () => null) }, { global: { provide: { [pageKey as symbol]: page } } })
  const reloadCountAfterReturn = (minutes: number) => {
    vi.setSystemTime(Date.now() + minutes * 60_000)
    page.emit('show')
    return reload.mock.calls.length
  }
  // The 5 counts from mounting and stays below the limit of 30 minutes, 720 exceeds it, and the
  // last 5 counts from that reload.
  expect([0, 5, 12 * 60, 5].map(reloadCountAfterReturn)).toEqual([0, 0, 1, 1])
  vi.useRealTimers()
})
