/*
 * Plays a shopper's return from the payment app against a fake router, whose `push` adds to the
 * list of open pages that `reopenCashierIfClosed` searches.
 */
import { expect, test, vi } from 'vitest'
import { router, type Target } from '@/kit/pages'
import { reportedPaidOrderCode } from './reported-payment'
import { forgetUnfinishedPayment, saveUnfinishedPayment, reopenCashierIfClosed } from './unfinished-payment'

/**
 * Must be hoisted because Vitest moves `vi.mock`, whose factory uses this list, above the imports.
 */
const { pages } = vi.hoisted(() => ({ pages: [] as { record: { name?: string } }[] }))
vi.mock('@/kit/pages', () => ({
  router: { push: vi.fn(({ name }: Target) => pages.push({ record: { name } })), pages },
}))

test('returning from the payment app opens the closed cashier again, until the payment is finished', () => {
  const params = { orderCode: '7', opayOrderCode: 'P1' }
  saveUnfinishedPayment(params)
  reopenCashierIfClosed('success')
  // Finds the cashier that the first call has pushed, and so doesn't open a second one.
  reopenCashierIfClosed()
  expect(router.push).toHaveBeenCalledExactlyOnceWith({ name: 'OrderConfirmCashier', params })
  expect(reportedPaidOrderCode.value, 'and takes no second payment meanwhile').toBe('7')

  // Closes the cashier, so that only the removal of the saved payment can prevent another push.
  pages.pop()
  forgetUnfinishedPayment()
  reopenCashierIfClosed()
  expect(router.push).toHaveBeenCalledTimes(1)
})
