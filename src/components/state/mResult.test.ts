/*
 * Runs the countdown of a result page under fake timers and checks when `done` is emitted: at its
 * end, after a tap, or not at all.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import mResult from './mResult.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Notes the second shown before each tick, so the first text is the starting value. The limit of
 * six ends the loop if `done` never comes.
 */
const mountAndCountDown = async (seconds: number, waitText?: string) => {
  const result = mount(mResult, { props: { title: '提现成功', button: '去首页', seconds, waitText } })
  const texts: string[] = []
  for (let second = 0; second < 6 && !result.emitted('done'); second++) {
    // Finds the digit before "s" or " 秒", and notes '-' if no countdown is shown.
    texts.push(result.text().match(/(\d)(s| 秒)/)?.[1] ?? '-')
    await vi.advanceTimersByTimeAsync(1000)
  }
  return { result, texts }
}

test('emits `done` once when its countdown is over', async () => {
  const { result, texts } = await mountAndCountDown(3)
  expect(texts).toEqual(['3', '2', '1'])
  await vi.advanceTimersByTimeAsync(5000)
  expect(result.emitted('done')).toHaveLength(1)
})

test('a countdown below the button runs to 0', async () => {
  const { texts } = await mountAndCountDown(3, ' 秒后自动返回')
  // With a `waitText`, 0 is also shown for a second, so `done` comes one tick later than above.
  expect(texts).toEqual(['3', '2', '1', '0'])
})

test('doesn’t continue by itself without `seconds`, after a tap on the button, or after its page has closed', async () => {
  expect((await mountAndCountDown(0)).texts).toHaveLength(6)

  const result = mount(mResult, { props: { button: '完成', seconds: 3 } })
  await result.get('button').trigger('click')
  await vi.advanceTimersByTimeAsync(5000)
  // The one event is that of the tap; the countdown must not add a second.
  expect(result.emitted('done')).toHaveLength(1)

  const left = mount(mResult, { props: { button: '完成', seconds: 3 } })
  left.unmount()
  await vi.advanceTimersByTimeAsync(5000)
  expect(left.emitted('done')).toBeUndefined()
})
