/*
 * Taps the button of `mSendCode` and checks the request it posts, the message it shows and its
 * countdown. Requests, encryption and time are replaced, so nothing reaches a server and half a
 * minute passes at once. Before each test, the cache gets a token and a mobile number, which the
 * component uses with some of the props.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { feedback } from '@/kit/feedback'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import mSendCode from './mSendCode.vue'

// Marks the named fields with `sealed` in place of encrypting them, so that an expected body shows
// which fields were to be encrypted. Other fields, such as `scene`, keep their value and type.
vi.mock('@/utils/encrypt-field', () => ({
  encryptFields: async (data: object, ...names: string[]) =>
    Object.fromEntries(
      Object.entries(data).map(([name, text]) => [name, names.includes(name) ? `sealed ${text}` : text]),
    ),
}))
vi.spyOn(minRequest, 'get').mockResolvedValue({ code: '0', data: '{"continuitySendTime":30}' })
const post = vi.spyOn(minRequest, 'post')

beforeEach(() => {
  vi.useFakeTimers()
  // Without the reset, calls from earlier tests would be counted, too.
  post.mockReset().mockResolvedValue({ code: '0', data: null })
  minCache.set('ut', 'token')
  minCache.set('mobile', '13812345678')
})
afterEach(() => void vi.useRealTimers())

async function mountAndTap(props: object) {
  const button = mount(mSendCode, { props })
  await flushPromises()
  await button.trigger('click')
  await flushPromises()
  return button
}

// The masked number is replaced by the full one from the cache, the text `5` becomes a number, and
// a code sent by email carries the cached mobile number as well.
test.each([
  [{ mobile: '138****5678' }, { mobile: 'sealed 13812345678', scene: 2 }],
  [
    { mobile: '13900001111', scene: '5' },
    { mobile: 'sealed 13900001111', scene: 5 },
  ],
  [
    { email: 'li@lumeno.cn', sendType: '2', scene: 7 },
    { email: 'sealed li@lumeno.cn', mobile: 'sealed 13812345678', scene: 7 },
  ],
])('with the props %o, a tap sends %o', async (props, body) => {
  await mountAndTap(props)
  expect(post.mock.calls.map(([, data]) => data)).toEqual([body])
})

test.each([
  [{}, '手机号不能为空'],
  [{ mobile: '1390000111' }, '手机号格式不正确'],
  [{ sendType: 2, email: 'li@' }, '邮箱格式不正确'],
])('with the props %o, a tap sends nothing and shows “%s”', async (props, message) => {
  await mountAndTap(props)
  expect(feedback.toast?.title).toBe(message)
  expect(post).not.toHaveBeenCalled()
})

test('the countdown to the next code starts only after a code was sent', async () => {
  post.mockRejectedValueOnce({ code: '010021', message: '发送验证码到达上限' })
  const button = await mountAndTap({ mobile: '13900001111' })
  expect([feedback.toast?.title, button.text()]).toEqual(['发送验证码到达上限', '获取验证码'])

  await button.trigger('click')
  await flushPromises()
  expect(button.text()).toBe('30秒')
  // 30 − 29 leaves 1 second, so the next tap sends nothing: the two calls are the refused one and
  // the successful one.
  await vi.advanceTimersByTimeAsync(29_000)
  await button.trigger('click')
  expect([button.text(), post.mock.calls.length]).toEqual(['1秒', 2])

  await vi.advanceTimersByTimeAsync(1000)
  expect(button.text()).toBe('重新获取')
  await button.trigger('click')
  await flushPromises()
  expect(post).toHaveBeenCalledTimes(3)
})
