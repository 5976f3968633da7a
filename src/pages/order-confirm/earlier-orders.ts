import { initOrder, submitorder, type CheckoutParams, type OrderConfirmParams } from '@/api/checkout'
import { isRefusal } from '@/utils/failures'
import { minCache, type CacheEntries } from '@/utils/min-cache'
import { waitFor } from '@/utils/sending'
import type { Invoices } from './use-invoices'

type Purchase = OrderConfirmParams | undefined

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** Under way also when its page was left. */
let submission: Promise<unknown> | undefined

/** This checkout goes on where its page was closed, with what the buyer has agreed to; `openCheckout` begins another. */
export function keptCheckout(purchase: Purchase): Partial<CacheEntries['keptCheckout']> {
  const kept = minCache.get('keptCheckout')
  return kept && isSame(kept.purchase, purchase) ? kept : {}
}

export function keepCheckout(purchase: Purchase, params: CheckoutParams, invoices?: Invoices): void {
  const { sessionId, ignore, skipNoDelivery, skipOnGiftLimited, skipOnExchangeLimited } = params
  const { receiverId, userAddressId } = params
  const agreed = { ignore, skipNoDelivery, skipOnGiftLimited, skipOnExchangeLimited, receiverId, userAddressId }
  minCache.set('keptCheckout', { purchase: purchase!, sessionId: sessionId!, agreed, invoices })
}

/** Until the server has answered, nobody knows whether an order has come of it: the next checkout has to ask. */
export function noteSubmission(params: CheckoutParams, answer: ReturnType<typeof submitorder>): void {
  const { sessionId } = params
  minCache.set('sentCheckout', { ...params })
  const settle = () => void (mayBeOrdered(sessionId) && minCache.delete('sentCheckout'))
  submission = answer.then(
    ({ data }) => data?.orderCode && settle(),
    (error) => void (isRefusal(error) && settle()),
  )
}

export const mayBeOrdered = (sessionId?: string): boolean =>
  !!sessionId && minCache.get('sentCheckout')?.sessionId === sessionId

/** Nobody can tell any more what has come of a checkout. Answers whether it may be an order. */
export function giveUp(sessionId?: string): boolean {
  const isLost = mayBeOrdered(sessionId)
  if (isLost) for (const key of ['keptCheckout', 'sentCheckout'] as const) minCache.delete(key)
  return isLost
}

export function noteUntold(purchase: Purchase, sessionId?: string, orderCode?: string): void {
  if (orderCode) minCache.set('untoldOrder', { purchase, sessionId, orderCode })
}
/** What this checkout was answered, as long as no page shows it. */
export function untoldOf(sessionId?: string): string | undefined {
  const untold = minCache.get('untoldOrder')
  return untold?.sessionId === sessionId ? untold?.orderCode : undefined
}
/** Who has left and buys the same again may have missed the word of it, or want more. */
export function takeUntold(purchase: Purchase, ownSession?: string): EarlierOrder | undefined {
  const untold = minCache.get('untoldOrder')
  if (!untold || untold.sessionId === ownSession || !isSame(untold.purchase, purchase)) return
  minCache.delete('untoldOrder')
  return untold
}

/** Its order is on screen. A reload that has begun meanwhile still comes back to the checkout, and must find that order. */
export function closeCheckout(sessionId?: string): void {
  minCache.delete('untoldOrder')
  setTimeout(() => {
    if (minCache.get('keptCheckout')?.sessionId === sessionId) minCache.delete('keptCheckout')
  }, 5000)
}

export interface EarlierOrder {
  /** Nothing: the server can't tell whether there is one. */
  orderCode?: string
}

/** Of another purchase, which was sent and never answered, or whose answer was missed. Its goods may be the same. */
export async function findEarlierOrder(purchase: Purchase, ownSession?: string): Promise<EarlierOrder | undefined> {
  if (submission) await waitFor(submission).catch(() => {})
  const untold = takeUntold(purchase, ownSession)
  if (untold) return untold
  const sent = minCache.get('sentCheckout')
  if (!sent || sent.sessionId === ownSession) return
  const answer = await waitFor(initOrder(sent)).catch((error) => {
    if (error instanceof Error) throw error
    return error
  })
  minCache.delete('sentCheckout')
  return answer.data?.sessionId === sent.sessionId ? undefined : { orderCode: answer.data?.orderCode }
}
