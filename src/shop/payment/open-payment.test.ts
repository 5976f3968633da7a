/*
 * Plays a shopper's return from the payment app against a fake router, in which pushed pages stay
 * open until the test removes them.
 */
import { expect, test, vi } from 'vitest'
import { router, type Target } from '@/kit/pages'
import { claimedOrder } from './claimed-payment'
import { forgetPayment, saveUnfinishedPayment, reopenCashier } from './open-payment'

/**
 * Vitest moves `vi.mock` above the imports, so the list that its factory uses must be created
 * there, too.
 */
const { pages } = vi.hoisted(() => ({ pages: [] as { record: { name?: string } }[] }))
vi.mock('@/kit/pages', () => ({
  router: { push: vi.fn(({ name }: Target) => pages.push({ record: { name } })), pages },
}))

test('returning from the payment app opens the closed cashier again, until the payment is finished', () => {
  const params = { orderCode: '7', opayOrderCode: 'P1' }
  saveUnfinishedPayment(params)
  reopenCashier('success')
  reopenCashier()
  expect(router.push).toHaveBeenCalledExactlyOnceWith({ name: 'OrderConfirmCashier', params })
  expect(claimedOrder.value, 'and takes no second payment meanwhile').toBe('7')

  // Closes the cashier. Otherwise its open page alone would prevent another push.
  pages.pop()
  forgetPayment()
  reopenCashier()
  expect(router.push).toHaveBeenCalledTimes(1)
})
