/*
 * Tests which promised coupons are received at a purchase, and that slow requests neither block it
 * nor delete newer promises. Each test stores ids with `savePromisedCoupons`, starts
 * `receivePromisedCoupons` and moves the fake clock, since receiving never ends by itself here.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { getProductCoupon } from '@/api/product'
import { savePromisedCoupons, receivePromisedCoupons } from './promised-coupons'
import { receiveCouponOnce } from './use-coupon'

// This promise never settles, so only the limit of 5 seconds can end the wait.
vi.mock('./use-coupon', () => ({ receiveCouponOnce: vi.fn(() => new Promise(() => {})) }))
vi.mock('@/api/product', () => ({ getProductCoupon: vi.fn() }))
const receivedIds = () => vi.mocked(receiveCouponOnce).mock.calls.map(([hermesId]) => hermesId)

beforeEach(() => {
  vi.useFakeTimers()
  // Clears the recorded calls but keeps the promise that never settles.
  vi.mocked(receiveCouponOnce).mockClear()
  // 7 and 8 qualify, with the fields left out or 0. 9 costs points, 10 has another `receiveType`,
  // 11 is marked as received, 12 is in `couponUserList`, and 13 has a random amount.
  const couponList = [
    { hermesId: 7 },
    { hermesId: 8, receiveType: 0, isReceive: 0 },
    { hermesId: 9, receiveType: 1, spentPoints: 100 },
    { hermesId: 10, receiveType: 2 },
    { hermesId: 11, isReceive: 1, canReceive: 1 },
    { hermesId: 12, canReceive: 1 },
    { hermesId: 13, subType: 4603 },
    { hermesId: 14 },
  ]
  const data = { couponList, couponUserList: [{ hermesId: '12' }] }
  vi.mocked(getProductCoupon).mockResolvedValue({ code: '0', data } as never)
})

test('a promised coupon that gets no response doesn’t stop the purchase', async () => {
  savePromisedCoupons(1, [7])
  const purchase = receivePromisedCoupons().then(() => 'goes on')
  await vi.advanceTimersByTimeAsync(5000)
  expect(await purchase).toBe('goes on')
  expect(receiveCouponOnce).toHaveBeenCalledExactlyOnceWith(7, 0, { isQuiet: true })
})

test('a slow coupon doesn’t delete the coupons promised for the next purchase', async () => {
  savePromisedCoupons(1, [7])
  void receivePromisedCoupons()
  // Replaces the stored object while the first call still waits for 7. After 5 seconds that call
  // finds another object in the cache and leaves it, so the next call asks for 8.
  savePromisedCoupons(1, [8])
  await vi.advanceTimersByTimeAsync(5000)
  void receivePromisedCoupons()
  await vi.advanceTimersByTimeAsync(0)
  expect(receivedIds()).toEqual([7, 8])
})

test('only free coupons with a fixed amount that the member doesn’t own yet are received automatically', async () => {
  // The promised ids are text while the offers have numbers, so the comparison has to ignore that
  // difference.
  savePromisedCoupons(1, ['7', '8', '9', '10', '11', '12', '13'])
  void receivePromisedCoupons()
  await vi.advanceTimersByTimeAsync(0)
  expect(receivedIds()).toEqual([7, 8])
})
