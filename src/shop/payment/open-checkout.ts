import type { OrderConfirmParams } from '@/api/checkout'
import type { Router } from '@/kit/pages'
import { formHasValue } from '@/utils/form-has-value'
import { minCache } from '@/utils/min-cache'

/** Hands what is bought over to the checkout, and the page that it returns to when that can't be bought. */
export function openCheckout(router: Router, purchase: OrderConfirmParams): Promise<void> {
  const { name, query } = router.currentRoute
  minCache.set('OrderConfirmParams', formHasValue(purchase))
  minCache.set('OrderConfirmBack', { name, params: query })
  minCache.delete('keptCheckout') // the same goods may be bought again
  return router.push({ name: 'OrderConfirm' })
}
