/*
 * Mounts coupons and taps their buttons, to check the label, the request for receiving, the toast
 * and the share page. The request is a fake whose answer each test chooses, while the toast and
 * the login are real shared state that is set anew before each test. Taps are also remembered
 * across blocks by the coupon's id, so both the id and the timing matter here.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { receiveCoupon, type Coupon } from '@/api/coupon'
import { router } from '@/kit/pages'
import { globalStore } from '@/store'
import { feedback } from '@/kit/feedback'
import { useLoginStore } from '@/store/modules/login'
import cmsCouponItem from './cmsCouponItem.vue'

vi.mock('@/api/coupon', async (load) => ({ ...(await load<object>()), receiveCoupon: vi.fn() }))

/** Id of the coupon. Each test needs a new one, since a coupon ignores taps for a moment after it was received. */
let id = 0
beforeEach(() => {
  id++
  // Also drops answers that an earlier test has set, so a test that sets none gets undefined.
  vi.mocked(receiveCoupon).mockReset()
  vi.spyOn(router, 'push').mockReset().mockResolvedValue()
  // A toast left by an earlier test could otherwise satisfy a check by mistake.
  feedback.toast = undefined
  useLoginStore(globalStore).setUt('member')
})

/**
 * `fields` come last, so a test can also remove a value by passing undefined. `hermesId` equals
 * `id` unless a test sets it.
 */
const mountCoupon = (fields: Partial<Coupon> = {}, perRow: 1 | 2 | 3 = 2) =>
  mount(cmsCouponItem, {
    props: {
      item: {
        id,
        hermesId: id,
        title: '满减券',
        couponType: 0,
        subType: 4601,
        faceValue: '15',
        useLimit: 99,
        ...fields,
      },
      templateVariable: { couponColor: '#ff3b30' },
      perRow,
    },
    global: { plugins: [globalStore] },
  })
const toastText = () => feedback.toast?.title ?? ''

// Only a coupon with a row to itself shows its title, and with three in a row the button says 立即领取
// instead of 领取. A limit of 0 means no minimum. A received coupon stays available only if
// `canReceive` is 1, and before the start the status replaces the label for sharing.
test.each<[Partial<Coupon>, 1 | 2 | 3, string]>([
  [{}, 1, '商品券¥15满减券满99元使用领取'],
  [{ couponType: 1, useLimit: 0 }, 3, '运费券¥15无使用门槛立即领取'],
  [{ subType: 4602, faceValue: '8.5' }, 2, '商品券8.5折满99元使用领取'],
  [{ subType: 4603, faceValue: '1.5~20' }, 3, '商品券¥1.5~20满99元使用立即领取'],
  [{ receiveType: 1, spentPoints: 100 }, 2, '商品券¥15满99元使用100积分'],
  [{ receiveType: 2 }, 2, '商品券¥15满99元使用分享'],
  [{ receiveType: 2, status: 2 }, 2, '商品券¥15满99元使用未开始'],
  [{ isReceive: 1, canReceive: 0 }, 2, '商品券¥15满99元使用已领取'],
  [{ isReceive: 1, receiveType: 1, spentPoints: 100 }, 3, '商品券¥15满99元使用已领取'],
  [{ isReceive: 1, canReceive: 1 }, 2, '商品券¥15满99元使用领取'],
])('a coupon with %o, %i in a row, shows %s', (fields, perRow, text) => {
  expect(mountCoupon(fields, perRow).text().replace(/\s/g, '')).toBe(text)
})

test('a double tap on a coupon spends its points only once', async () => {
  vi.mocked(receiveCoupon).mockResolvedValue({ code: '0', data: { faceValue: '15' } })
  // A `hermesId` that differs from the id shows which of the two goes into which argument.
  const button = mountCoupon({ hermesId: 9, receiveType: 1, spentPoints: 100 }).get('button')
  // Both taps are sent before either is awaited, so the second comes while the first request is
  // still open.
  await Promise.all([button.trigger('click'), button.trigger('click')])
  await flushPromises()
  expect(receiveCoupon).toHaveBeenCalledExactlyOnceWith({ id }, 9)
  expect(toastText()).toBe('兑换成功')
})

test('a coupon is received only once by a slower double tap, or by taps on it in two blocks', async () => {
  vi.useFakeTimers()
  vi.mocked(receiveCoupon).mockResolvedValue({ code: '0', data: { faceValue: '15' } })
  // Both blocks show the same coupon, so they must share the memory of a tap. `click()` on the
  // elements runs the handlers at once, without waiting for a render.
  const [firstButton, secondButton] = [mountCoupon(), mountCoupon()].map((ticket) => ticket.get('button').element)
  firstButton.click()
  secondButton.click()
  // The response has arrived by now, but the tap at 200 ms is still too early. The next one, at
  // 2200 ms, counts.
  await vi.advanceTimersByTimeAsync(200)
  firstButton.click()
  expect(receiveCoupon).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(2000)
  firstButton.click()
  await vi.advanceTimersByTimeAsync(2000)
  expect(receiveCoupon).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

test('after a refusal, a coupon can be received by another tap', async () => {
  vi.mocked(receiveCoupon)
    .mockRejectedValueOnce({ code: '1', message: '已领完' })
    .mockResolvedValue({ code: '0', data: {} as never })
  const button = mountCoupon().get('button')
  await button.trigger('click')
  await flushPromises()
  expect(toastText()).toBe('已领完')
  // A refusal must not start the pause that follows a success, so this tap works without any
  // waiting.
  await button.trigger('click')
  await flushPromises()
  expect(toastText()).toBe('领取成功')
})

test('receiving a coupon with a random amount reports the drawn amount instead of showing a toast', async () => {
  vi.mocked(receiveCoupon).mockResolvedValue({ code: '0', data: { faceValue: '11.22' } })
  const ticket = mountCoupon({ subType: 4603, faceValue: '1~20' })
  await ticket.get('button').trigger('click')
  await flushPromises()
  // The outer list holds the emitted events and the inner one the arguments of each, so the event
  // fired once.
  expect(ticket.emitted('received')).toMatchObject([[{ won: '11.22' }]])
  expect(toastText()).toBe('')
})

test('a coupon without an id of its own can be received and shared by its promotion’s id', async () => {
  vi.mocked(receiveCoupon).mockResolvedValue({ code: '0', data: {} as never })
  // The request must fall back to `hermesId`, which here has the value of `id`, for both
  // arguments.
  await mountCoupon({ id: undefined }).get('button').trigger('click')
  expect(receiveCoupon).toHaveBeenCalledExactlyOnceWith({ id }, id)
  await mountCoupon({ id: undefined, receiveType: 2 }).get('button').trigger('click')
  expect(router.push).toHaveBeenCalledWith({ name: 'CouponHelpShare', params: { hermesId: id } })
})

test('a coupon that needs friends’ help opens its share page, but not before its start', async () => {
  await mountCoupon({ receiveType: 2 }).get('button').trigger('click')
  expect(router.push).toHaveBeenCalledWith({ name: 'CouponHelpShare', params: { hermesId: id } })
  await mountCoupon({ receiveType: 2, status: 2 }).get('button').trigger('click')
  expect(toastText()).toBe('活动还未开始')
  // The count is still 1 from the first coupon, so the one that hasn't started opened no page.
  expect(router.push).toHaveBeenCalledTimes(1)
  expect(receiveCoupon).not.toHaveBeenCalled()
})
