/*
 * Drives `useRecord` through success, refusal and overlapping reloads, and checks which data stay
 * and when a toast appears. Each test mounts a component whose `setup` hands the reactive record
 * to an outer variable, then calls `reload` or emits page events and reads the record again. The
 * toast in `feedback` is shared by the tests, so one that causes a toast has to clear it.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { getRecord } from '@/api/requests'
import { feedback } from '@/kit/feedback'
import { pageKey } from '@/kit/pages'
import { createPage, type PageRecord, type Route } from '@/kit/pages/page'
import { useRecord, type ShownRecord } from './use-record'

vi.mock('@/kit/http', () => ({ send: async () => ({ data: { code: '0', data: {} }, cookies: [], header: {} }) }))

// `useRecord` keeps an empty object, since `{}` is truthy. For the first case to end in
// `undefined`, `getRecord` itself has to drop the empty data.
test.each([
  ['from a service counts as missing', () => getRecord('/a'), undefined],
  ['that the page itself has made is shown', async () => ({ data: {} }), {}],
])('an empty record %s', async (_, load, data) => {
  let record!: ShownRecord<object>
  mount({ setup: () => ((record = useRecord<object>(load, { loads: 'once' })), () => null) })
  await vi.waitFor(() => expect(record.state).toBe('ready'))
  expect(record.data).toEqual(data)
})

test('a reload ends only when the data of the latest one are shown', async () => {
  const responses: ((response: { data: object }) => void)[] = []
  const load = () => new Promise<{ data: object }>((respond) => responses.push(respond))
  let record!: ShownRecord<object>
  mount({ setup: () => ((record = useRecord<object>(load, { loads: 'later' })), () => null) })
  // Reads the data at the moment the first reload resolves, so an early end would yield 30 or 20
  // instead of 10.
  const shown = record.reload().then(() => record.data)
  void record.reload()
  responses[0]({ data: { balance: 30 } })
  // Lets the first reload move on to waiting for the second request before a third one starts. Its
  // loop must therefore notice a newer request more than once.
  await flushPromises()
  void record.reload()
  responses[1]({ data: { balance: 20 } })
  await flushPromises()
  responses[2]({ data: { balance: 10 } })
  expect(await shown).toEqual({ balance: 10 })
})

test('a refusal shows a toast only if no earlier response is shown', async () => {
  const shownMessages: unknown[] = []
  const refuse = (message: string) => () => Promise.reject({ code: '1', message })
  const responses = [refuse('未开通'), async () => ({ data: {} }), refuse('系统繁忙')]
  let record!: ShownRecord<object>
  const load = () => responses.shift()!()
  // `known` gives the page data without a `requestedAt`, which is what makes the first refusal a
  // toast. The success in between sets `requestedAt`, so the last refusal stays silent.
  mount({ setup: () => ((record = useRecord<object>(load, { known: {}, loads: 'later' })), () => null) })
  for (const state of ['failed', 'ready', 'failed']) {
    await record.reload()
    expect(record).toMatchObject({ state, data: {} })
    shownMessages.push(feedback.toast?.title)
    feedback.toast = undefined
  }
  expect(shownMessages).toEqual(['未开通', undefined, undefined])
})

test('a refusal shows no message once the shopper has left the record', async () => {
  let refuse!: (response: object) => void
  const load = () => new Promise<never>((_, reject) => (refuse = reject))
  let record!: ShownRecord<object>
  const shown = mount({ setup: () => ((record = useRecord<object>(load, { known: {}, loads: 'later' })), () => null) })
  const isLoaded = record.reload()
  // Must come before the refusal, because `useRecord` asks whether the component has left only
  // when the request fails.
  shown.unmount()
  refuse({ code: '1', message: '内容已删除' })
  await isLoaded
  expect(feedback.toast).toBeUndefined()
})

test('the record stays visible if an action on the page is refused, and then the reload, too', async () => {
  const page = createPage({ name: 'Index' } as PageRecord, {} as Route)
  page.stage.value = 'top'
  let record!: ShownRecord<object>
  const load = vi.fn(async (): Promise<{ data: object }> => ({ data: {} }))
  const setup = () => ((record = useRecord(load)), () => null)
  mount({ setup }, { global: { provide: { [pageKey as symbol]: page } } })
  page.emit('show')
  await vi.waitFor(() => expect(record.state).toBe('ready'))

  load.mockRejectedValue({ code: '110110', message: '系统繁忙' })
  page.emit('outdated')
  await vi.waitFor(() => expect(record.state).toBe('failed'))
  await flushPromises()
  expect(record.data).toEqual({})
})
