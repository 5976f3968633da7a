/*
 * Checks which taps continue after waiting for data, with a fake clock and a page provided to a
 * mounted component. `openPage` returns the loading flag, the page and the rows opened so far, so
 * that a test can change conditions during the wait.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { feedback } from '@/kit/feedback'
import { pageKey } from '@/kit/pages'
import { createPage, type PageRecord, type Route } from '@/kit/pages/page'
import { useEarlyTap } from './use-early-tap'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function openPage(load?: () => Promise<unknown>) {
  const isLoaded = ref(false)
  const page = createPage({ name: 'Index' } as PageRecord, {} as Route)
  page.stage.value = 'top'
  const continued: string[] = []
  let waitForData!: ReturnType<typeof useEarlyTap>
  // The hook has to run within `setup` to find the provided page. The component renders nothing.
  const setup = () => ((waitForData = useEarlyTap(() => isLoaded.value, load)), () => null)
  mount({ setup }, { global: { provide: { [pageKey as symbol]: page } } })
  const tap = async (row: string) => void ((await waitForData()) && continued.push(row))
  return { isLoaded, page, continued, tap }
}

test('if several rows are tapped before the data have loaded, only the last one opens', async () => {
  const { isLoaded, continued, tap } = openPage()
  void tap('name')
  void tap('birthday')
  isLoaded.value = true
  // Advancing by 0 ms lets the watcher and the promises run. Both taps resume, but the first is no
  // longer the newest.
  await vi.advanceTimersByTimeAsync(0)
  expect(continued).toEqual(['birthday'])
  await tap('name')
  expect(continued).toEqual(['birthday', 'name'])
})

test('a tap opens nothing and shows a toast if the data fail to load or take longer than 3 s', async () => {
  const late = openPage()
  void late.tap('name')
  await vi.advanceTimersByTimeAsync(2900)
  expect(feedback.toast).toBeUndefined()
  await vi.advanceTimersByTimeAsync(100)
  expect(feedback.toast?.title).toBe('网络不给力，请稍后再试')
  late.isLoaded.value = true
  // Data that arrive after the limit don't revive the tap, and 3 s later the toast has gone.
  await vi.advanceTimersByTimeAsync(3000)
  expect([late.continued, feedback.toast]).toEqual([[], undefined])

  const refused = openPage(() => Promise.reject({ code: '1' }))
  // The clock stands still here, so the rejection itself has to end the wait.
  await refused.tap('name')
  expect([refused.continued, feedback.toast?.title]).toEqual([[], '网络不给力，请稍后再试'])
})

test('a tap opens nothing if the shopper leaves the page before the data have loaded', async () => {
  const { isLoaded, page, continued, tap } = openPage()
  void tap('name')
  // The data do arrive afterwards, so only the page's stage can stop this tap.
  page.stage.value = 'hidden'
  isLoaded.value = true
  await vi.advanceTimersByTimeAsync(0)
  expect(continued).toEqual([])
})
