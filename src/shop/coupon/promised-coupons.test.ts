import { expect, test, vi } from 'vitest'
import { promiseCoupons, takePromisedCoupons } from './promised-coupons'
import { takeCoupon } from './use-coupon'

vi.mock('./use-coupon', () => ({ takeCoupon: vi.fn(() => new Promise(() => {})) }))

test('a coupon that doesn’t come keeps nobody from buying', async () => {
  vi.useFakeTimers()
  promiseCoupons([7])
  const taken = takePromisedCoupons().then(() => 'goes on')
  await vi.advanceTimersByTimeAsync(5000)
  expect(await taken).toBe('goes on')
  expect(takeCoupon).toHaveBeenCalledExactlyOnceWith(7, 0, { isQuiet: true })
})

test('a slow coupon doesn’t take along what the next purchase was promised', async () => {
  vi.useFakeTimers()
  vi.mocked(takeCoupon).mockClear()
  promiseCoupons([7])
  void takePromisedCoupons()
  promiseCoupons([8])
  await vi.advanceTimersByTimeAsync(5000)
  void takePromisedCoupons()
  expect(vi.mocked(takeCoupon).mock.calls.map(([hermesId]) => hermesId)).toEqual([7, 8])
})
