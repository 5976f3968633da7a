/*
 * Starts three overlapping calls of `receiveCouponOnce` for one coupon and holds back the
 * response, to show that they share one request and all wait for it.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { receiveCoupon } from '@/api/coupon'
import { useLoginStore } from '@/store/modules/login'
import { receiveCouponOnce } from './use-coupon'

vi.mock('@/api/coupon', async (load) => ({ ...(await load<object>()), receiveCoupon: vi.fn() }))

test('while a coupon is being received, a second tap and a purchase wait for the same request', async () => {
  // Without a login, `receiveCouponOnce` might end before it sends anything.
  useLoginStore().setUt('member')
  let respond!: (response: object) => void
  vi.mocked(receiveCoupon).mockReturnValue(new Promise<any>((resolve) => (respond = resolve)))
  const onEnd = vi.fn()
  const tap = { hasPopup: true }
  const outcomes = [tap, tap, { isQuiet: true }].map((options) => receiveCouponOnce(7, 0, options).finally(onEnd))
  await flushPromises()
  expect(onEnd).not.toHaveBeenCalled()
  respond({ data: { isReceive: 1, canReceive: 0, faceValue: 5 } })
  const [first, ...others] = await Promise.all(outcomes)
  // Only the call that sent the request returns `won`. The others get the plain data, so no second
  // popup opens.
  expect(first?.won).toBe(5)
  for (const other of others) expect(other).toEqual({ isReceive: 1, canReceive: 0, faceValue: 5 })
  expect(receiveCoupon).toHaveBeenCalledOnce()
})
