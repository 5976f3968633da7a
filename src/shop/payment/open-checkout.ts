import { onScopeDispose } from 'vue'
import type { OrderConfirmParams } from '@/api/checkout'
import { onAppVisibility } from '@/kit/app-life'
import type { Router } from '@/kit/pages'
import { formHasValue } from '@/utils/form-has-value'
import { minCache } from '@/utils/min-cache'

/** Hands what is bought over to the checkout, and the page that it returns to when that can't be bought. */
export function openCheckout(router: Router, purchase: OrderConfirmParams): Promise<void> {
  const { name, query } = router.currentRoute
  minCache.set('OrderConfirmParams', formHasValue(purchase))
  minCache.set('OrderConfirmBack', { name, params: query })
  minCache.delete('keptCheckout') // the same goods may be bought again
  keep('')
  return router.push({ name: 'OrderConfirm' })
}

export const handedOver = () => minCache.get('OrderConfirmParams')

/** What this tab was buying when it was last looked at. */
const keep = (text: string) => (sessionStorage.checkout = text)

/**
 * All tabs share the cache, and each may be buying something else. What this one is buying waits beside it while nobody
 * looks: phones load tabs that rest anew. The checkout calls it before it reads anything.
 */
export function keepForTab(): void {
  const ofTab = ['OrderConfirmParams', 'OrderConfirmBack', 'keptCheckout'] as const
  const { memberId, ...resting } = JSON.parse(sessionStorage.checkout || '{}')
  keep('')
  // Somebody else may have logged in meanwhile.
  if (memberId === minCache.get('memberId'))
    for (const key of ofTab) if (key in resting) minCache.set(key, resting[key])

  const stop = onAppVisibility((isShown) => {
    const entries = [...ofTab, 'memberId' as const].map((key) => [key, minCache.get(key)])
    keep(isShown ? '' : JSON.stringify(Object.fromEntries(entries)))
  })
  onScopeDispose(() => (stop(), keep('')))
}
