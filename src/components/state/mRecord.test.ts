/*
 * Checks what a record shows in place of its content when it has failed, is missing or can't be
 * rendered, and that other errors leave it alone. Mocks of `reload` and the router tell whether a
 * button asks again or leads elsewhere.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import mButton from '../base/mButton.vue'
import mEmpty from './mEmpty.vue'
import mRecord from './mRecord.vue'
import mRetry from './mRetry.vue'

/**
 * Vitest moves `vi.mock` above the imports, so the function that its factory refers to is hoisted
 * as well. The rest of the module stays real.
 */
const pushTab = vi.hoisted(() => vi.fn())
vi.mock('@/kit/pages', async (original) => ({ ...(await original<object>()), useRouter: () => ({ pushTab }) }))
beforeEach(() => pushTab.mockClear())

test.each([
  ['failed', undefined, '没有加载成功，请稍后再试', '重试'],
  ['failed', '系统繁忙', '系统繁忙', '重试'],
  ['failed', '订单不存在', '订单不存在', '去逛逛'],
  ['ready', undefined, '内容不存在或已被删除', '去逛逛'],
] as const)('a record that is %s (%s) reads "%s" and offers "%s"', async (state, refusal, text, button) => {
  const reload = vi.fn()
  const components = { mButton, mEmpty, mRetry }
  const shown = mount(mRecord, { props: { record: { state, refusal, reload } }, global: { components } })
  expect(shown.text()).toBe(text + button)
  await shown.get('button').trigger('click')
  // Each button does one thing: a retry must not open a page, and the way to the shop must not
  // reload.
  expect([reload.mock.calls.length, pushTab.mock.calls.length]).toEqual(button === '重试' ? [1, 0] : [0, 1])
})

test('if a record can’t be rendered, an error replaces the record alone, until new data arrive', async () => {
  // Keeps the expected error out of the test's output, and lets the test check that it is logged
  // just once.
  const error = vi.spyOn(console, 'error').mockReturnValue()
  const record = reactive({
    state: 'ready' as const,
    data: { lines: undefined as string[] | undefined },
    reload: vi.fn(),
  })
  // `lines` is undefined at first, so `join()` throws while the slot is rendered. The heading lies
  // outside the record and has to survive.
  const page = mount({
    components: { mRecord },
    setup: () => ({ record }),
    template: '<h1>订单</h1><mRecord v-slot="{ data }" :record="record"><p>{{ data.lines.join() }}</p></mRecord>',
  })
  await vi.waitFor(() => expect(page.text()).toBe('订单没有加载成功，请稍后再试重试'))
  expect(error).toHaveBeenCalledOnce()
  await page.get('button').trigger('click')
  expect(record.reload).toHaveBeenCalledOnce()

  // New data alone bring the record back, without a remount. The test allows two ticks for this.
  record.data = { lines: ['苹果', '梨'] }
  await nextTick()
  await nextTick()
  expect(page.text()).toBe('订单苹果,梨')
})

test('if a button in a record fails, the page gets the error, and the record stays', async () => {
  const errorHandler = vi.fn()
  const refusal = { code: '1', message: '系统繁忙' }
  const page = mount(
    {
      components: { mRecord },
      // Vue hands the rejected promise of a listener to `errorHandler`. The record must not take
      // it for a failure to render, which would replace the content.
      setup: () => ({ record: { state: 'ready', data: {} }, buy: () => Promise.reject(refusal) }),
      template: '<mRecord :record="record"><button @click="buy">购买</button></mRecord>',
    },
    { global: { config: { errorHandler } } },
  )
  await page.get('button').trigger('click')
  await flushPromises()
  expect(errorHandler.mock.calls[0]?.[0]).toBe(refusal)
  expect(page.text()).toBe('购买')
})
