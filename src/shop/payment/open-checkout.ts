import { onScopeDispose } from 'vue'
import type { OrderConfirmParams } from '@/api/checkout'
import { onAppVisibility } from '@/kit/app-visibility'
import type { Router } from '@/kit/pages'
import { formHasValue } from '@/utils/form-has-value'
import { minCache } from '@/utils/min-cache'

/**
 * Opens the checkout for a purchase. The current page is saved, too: the checkout returns to it if the goods can't be
 * bought.
 */
export function openCheckout(router: Router, purchase: OrderConfirmParams): Promise<void> {
  const { name, query } = router.currentRoute
  minCache.set('OrderConfirmParams', formHasValue(purchase))
  minCache.set('OrderConfirmBack', { name, params: query })
  minCache.delete('keptCheckout') // keeps an earlier checkout of the same goods from being continued
  saveTabPurchase('')
  return router.push({ name: 'OrderConfirm' })
}

export const purchaseForCheckout = () => minCache.get('OrderConfirmParams')

/** Saves the purchase of this browser tab as JSON text. An empty text means that there is no purchase. */
const saveTabPurchase = (text: string) => (sessionStorage.checkout = text)

/**
 * Keeps the purchases of several browser tabs apart, although the tabs share one cache. A hidden tab saves its purchase
 * in its own `sessionStorage`, since phones reload hidden tabs. The checkout must call this function before it reads
 * the cache.
 */
export function keepPurchasesOfTabsApart(): void {
  const tabKeys = ['OrderConfirmParams', 'OrderConfirmBack', 'keptCheckout'] as const
  const { memberId, ...savedEntries } = JSON.parse(sessionStorage.checkout || '{}')
  saveTabPurchase('')
  // Doesn't restore the purchase if another member has logged in meanwhile.
  if (memberId === minCache.get('memberId'))
    for (const key of tabKeys) if (key in savedEntries) minCache.set(key, savedEntries[key])

  const stop = onAppVisibility((isShown) => {
    const entries = [...tabKeys, 'memberId' as const].map((key) => [key, minCache.get(key)])
    saveTabPurchase(isShown ? '' : JSON.stringify(Object.fromEntries(entries)))
  })
  onScopeDispose(() => (stop(), saveTabPurchase('')))
}
