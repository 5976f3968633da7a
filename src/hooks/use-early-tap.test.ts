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
  const isKnown = ref(false)
  const page = createPage({ name: 'Index' } as PageRecord, {} as Route)
  page.stage.value = 'top'
  const led: string[] = []
  let early!: ReturnType<typeof useEarlyTap>
  const setup = () => ((early = useEarlyTap(() => isKnown.value, load)), () => null)
  mount({ setup }, { global: { provide: { [pageKey as symbol]: page } } })
  const tap = async (row: string) => void ((await early.untilKnown(row)) && led.push(row))
  return { isKnown, page, led, tap, waiting: () => ['name', 'birthday'].filter((row) => early.waits(row)) }
}

test('if several rows are tapped before the data have loaded, only the last one opens, and only once', async () => {
  const { isKnown, led, tap, waiting } = openPage()
  void tap('name')
  void tap('birthday')
  void tap('birthday')
  expect(waiting()).toEqual(['birthday'])
  isKnown.value = true
  await vi.advanceTimersByTimeAsync(0)
  expect([led, waiting()]).toEqual([['birthday'], []])
  await tap('name')
  expect(led).toEqual(['birthday', 'name'])
})

test('a tap opens nothing and shows a toast if the data fail to load or take longer than 3 s', async () => {
  const late = openPage()
  void late.tap('name')
  await vi.advanceTimersByTimeAsync(2900)
  expect([late.waiting(), feedback.toast]).toEqual([['name'], undefined])
  await vi.advanceTimersByTimeAsync(100)
  expect([late.waiting(), feedback.toast?.title]).toEqual([[], '网络不给力，请稍后再试'])
  late.isKnown.value = true
  await vi.advanceTimersByTimeAsync(3000)
  expect([late.led, feedback.toast]).toEqual([[], undefined])

  const refused = openPage(() => Promise.reject({ code: '1' }))
  await refused.tap('name')
  expect([refused.led, feedback.toast?.title]).toEqual([[], '网络不给力，请稍后再试'])
})

test('a tap opens nothing if the shopper leaves the page before the data have loaded', async () => {
  const { isKnown, page, led, tap } = openPage()
  void tap('name')
  page.stage.value = 'hidden'
  isKnown.value = true
  await vi.advanceTimersByTimeAsync(0)
  expect(led).toEqual([])
})
