import { beforeEach, expect, test, vi } from 'vitest'
import { getProductCoupon } from '@/api/product'
import { promiseCoupons, takePromisedCoupons } from './promised-coupons'
import { takeCoupon } from './use-coupon'

vi.mock('./use-coupon', () => ({ takeCoupon: vi.fn(() => new Promise(() => {})) }))
vi.mock('@/api/product', () => ({ getProductCoupon: vi.fn() }))
const taken = () => vi.mocked(takeCoupon).mock.calls.map(([hermesId]) => hermesId)

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(takeCoupon).mockClear()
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

test('a coupon that doesn’t come keeps nobody from buying', async () => {
  promiseCoupons(1, [7])
  const answer = takePromisedCoupons().then(() => 'goes on')
  await vi.advanceTimersByTimeAsync(5000)
  expect(await answer).toBe('goes on')
  expect(takeCoupon).toHaveBeenCalledExactlyOnceWith(7, 0, { isQuiet: true })
})

test('a slow coupon doesn’t take along what the next purchase was promised', async () => {
  promiseCoupons(1, [7])
  void takePromisedCoupons()
  promiseCoupons(1, [8])
  await vi.advanceTimersByTimeAsync(5000)
  void takePromisedCoupons()
  await vi.advanceTimersByTimeAsync(0)
  expect(taken()).toEqual([7, 8])
})

test('nothing is taken unasked that costs points or friends’ help, is drawn by luck, or is held already', async () => {
  promiseCoupons(1, ['7', '8', '9', '10', '11', '12', '13'])
  void takePromisedCoupons()
  await vi.advanceTimersByTimeAsync(0)
  expect(taken()).toEqual([7, 8])
})
