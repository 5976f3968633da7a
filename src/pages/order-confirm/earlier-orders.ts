import { initOrder, submitorder, type CheckoutParams, type OrderConfirmParams } from '@/api/checkout'
import { isRefusal } from '@/utils/failures'
import { minCache, type CacheEntries } from '@/utils/min-cache'
import { withSearchTimeout } from '@/utils/sending'
import type { Invoices } from './use-invoices'

// An order may exist without the shopper's knowledge, as after a lost response or if the app was closed too early.
// Three cache entries keep the shopper from ordering twice:
// - `keptCheckout`: the open checkout, which continues after a reload
// - `sentCheckout`: a submitted checkout that may have become an order
// - `untoldOrder`: an order that was placed, but that no page has shown yet

type Purchase = OrderConfirmParams | undefined

const isSamePurchase = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/**
 * Latest request for placing an order. It isn't kept in the checkout's page, since it may still run after the page was
 * left.
 */
let submission: Promise<unknown> | undefined

/**
 * Returns the saved session, consents and invoices of this purchase, so that its checkout continues after a reload.
 * `openCheckout` deletes them, since it starts a new checkout.
 */
export function savedCheckoutFor(purchase: Purchase): Partial<CacheEntries['keptCheckout']> {
  const saved = minCache.get('keptCheckout')
  return saved && isSamePurchase(saved.purchase, purchase) ? saved : {}
}

export function saveCheckout(purchase: Purchase, params: CheckoutParams, invoices?: Invoices): void {
  const { sessionId, ignore, skipNoDelivery, skipOnGiftLimited, skipOnExchangeLimited } = params
  const { receiverId, userAddressId } = params
  const agreed = { ignore, skipNoDelivery, skipOnGiftLimited, skipOnExchangeLimited, receiverId, userAddressId }
  minCache.set('keptCheckout', { purchase: purchase!, sessionId: sessionId!, agreed, invoices })
}

/**
 * Remembers a submitted checkout until the server confirms or refuses the order. If the response is lost, the order may
 * exist, and the next checkout has to ask for it.
 */
export function saveSubmittedCheckout(params: CheckoutParams, response: ReturnType<typeof submitorder>): void {
  const { sessionId } = params
  minCache.set('sentCheckout', { ...params })
  const forgetSubmittedCheckout = () => void (mayHaveBecomeOrder(sessionId) && minCache.delete('sentCheckout'))
  submission = response.then(
    ({ data }) => data?.orderCode && forgetSubmittedCheckout(),
    (error) => void (isRefusal(error) && forgetSubmittedCheckout()),
  )
}

export const mayHaveBecomeOrder = (sessionId?: string): boolean =>
  !!sessionId && minCache.get('sentCheckout')?.sessionId === sessionId

/**
 * Forgets a submitted checkout if the app doesn't know whether it has become an order. Returns whether there was such a
 * checkout.
 */
export function forgetIfOutcomeUnknown(sessionId?: string): boolean {
  const isUnresolved = mayHaveBecomeOrder(sessionId)
  if (isUnresolved) for (const key of ['keptCheckout', 'sentCheckout'] as const) minCache.delete(key)
  return isUnresolved
}

export function saveUnshownOrder(purchase: Purchase, sessionId?: string, orderCode?: string): void {
  if (orderCode) minCache.set('untoldOrder', { purchase, sessionId, orderCode })
}
/** Returns the code of this checkout's order, as long as no page has shown the order. */
export function unshownOrderCodeOf(sessionId?: string): string | undefined {
  const unshown = minCache.get('untoldOrder')
  return unshown?.sessionId === sessionId ? unshown?.orderCode : undefined
}
/**
 * Returns an earlier order for the same purchase that no page has shown, and forgets it. The shopper may not know of
 * the order, or may want to buy the same goods again.
 */
export function findAndForgetUnshownOrder(purchase: Purchase, ownSession?: string): EarlierOrder | undefined {
  const unshown = minCache.get('untoldOrder')
  if (!unshown || unshown.sessionId === ownSession || !isSamePurchase(unshown.purchase, purchase)) return
  minCache.delete('untoldOrder')
  return unshown
}

/**
 * Forgets the checkout once its order is shown. The saved session stays for 5 more seconds: a reload that has already
 * begun returns to the checkout, which must find the order.
 */
export function forgetFinishedCheckout(sessionId?: string): void {
  minCache.delete('untoldOrder')
  setTimeout(() => {
    if (minCache.get('keptCheckout')?.sessionId === sessionId) minCache.delete('keptCheckout')
  }, 5000)
}

export interface EarlierOrder {
  /** Code of the order. If missing: it isn't known whether the order exists. */
  orderCode?: string
}

/**
 * Returns an order from another checkout that the shopper may not know of. Without being asked about this order, the
 * shopper might buy the same goods twice.
 */
export async function findEarlierOrder(purchase: Purchase, ownSession?: string): Promise<EarlierOrder | undefined> {
  if (submission) await withSearchTimeout(submission).catch(() => {})
  const unshown = findAndForgetUnshownOrder(purchase, ownSession)
  if (unshown) return unshown
  const submitted = minCache.get('sentCheckout')
  if (!submitted || submitted.sessionId === ownSession) return
  const response = await withSearchTimeout(initOrder(submitted)).catch((error) => {
    if (error instanceof Error) throw error
    return error
  })
  minCache.delete('sentCheckout')
  return response.data?.sessionId === submitted.sessionId ? undefined : { orderCode: response.data?.orderCode }
}
