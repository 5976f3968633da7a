import { initOrder, type CheckoutParams, type OrderConfirmParams } from '@/api/checkout'
import { isRefusal, isUnclear } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { waitFor } from '@/utils/sending'

type Purchase = OrderConfirmParams | undefined

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** What is bought next is another purchase, even of the same goods. */
let orderedLast: string | undefined
/** Ordered after its page was left: who buys the same again may have missed the word of it, or want more. */
let missed: { ut?: string; purchase: Purchase; sessionId?: string; orderCode: string } | undefined
/** Under way also when its page was left. */
let submission: Promise<unknown> | undefined

/** The checkout of this purchase goes on where its page was closed, with what the buyer has agreed to. */
export function keptParams(purchase: Purchase): CheckoutParams {
  const kept = minCache.get('keptCheckout')
  if (!kept || kept.sessionId === orderedLast || !isSame(kept.purchase, purchase)) return {}
  return { ...kept.agreed, sessionId: kept.sessionId }
}

export function keepCheckout(purchase: Purchase, params: CheckoutParams, isSent?: boolean): void {
  const { sessionId, ignore, skipNoDelivery, skipOnGiftLimited, skipOnExchangeLimited } = params
  const agreed = { ignore, skipNoDelivery, skipOnGiftLimited, skipOnExchangeLimited }
  minCache.set('keptCheckout', { purchase: purchase!, sessionId: sessionId!, agreed, isSent })
}

const keptOf = (sessionId?: string) => {
  const kept = minCache.get('keptCheckout')
  return kept?.sessionId === sessionId ? kept : undefined
}

/** Until the server has answered, nobody knows whether an order has come of it: the next checkout has to ask. */
export function noteSubmission(purchase: Purchase, params: CheckoutParams, answer: Promise<unknown>): void {
  const { sessionId } = params
  keepCheckout(purchase, params, true)
  function settle() {
    const kept = keptOf(sessionId)
    if (kept) minCache.set('keptCheckout', { ...kept, isSent: undefined })
  }
  submission = answer.then(settle, (error) => void (isRefusal(error) && settle()))
}

export const mayBeOrdered = (sessionId?: string): boolean => !!keptOf(sessionId)?.isSent

/** Nobody can tell any more what has come of a checkout. Answers whether it may be an order. */
export function giveUp(sessionId?: string): boolean {
  const isLost = mayBeOrdered(sessionId)
  if (isLost) minCache.delete('keptCheckout')
  return isLost
}

/** It is an order now. A reload that has begun meanwhile still comes back to the checkout, and must find that order. */
export function closeCheckout(purchase: Purchase, sessionId?: string, missedOrder?: string): void {
  if (!missedOrder) missed = undefined
  else if (orderedLast !== sessionId) missed = { ut: minCache.get('ut'), purchase, sessionId, orderCode: missedOrder }
  orderedLast = sessionId
  setTimeout(() => keptOf(sessionId) && minCache.delete('keptCheckout'), 5000)
}

export interface EarlierOrder {
  /** Nothing: the server can't tell whether there is one. */
  orderCode?: string
}

/** Of another purchase, which was sent and never answered, or whose answer was missed. Its goods may be the same. */
export async function findEarlierOrder(purchase: Purchase, ownSession?: string): Promise<EarlierOrder | undefined> {
  if (submission) await waitFor(submission).catch(() => {})
  const isTheirs = missed?.ut === minCache.get('ut')
  if (missed && isTheirs && missed.sessionId !== ownSession && isSame(missed.purchase, purchase)) {
    const { orderCode } = missed
    missed = undefined
    return { orderCode }
  }
  const { sessionId, isSent, purchase: earlier } = minCache.get('keptCheckout') ?? {}
  if (!isSent || sessionId === ownSession) return
  const answer = await waitFor(initOrder({ ...earlier, sessionId }, { hideErrorMessage: true })).catch((error) => {
    if (error instanceof Error) throw error
    return error
  })
  minCache.delete('keptCheckout')
  if (isUnclear(answer)) return {}
  const { orderCode } = answer.data ?? {}
  return orderCode && { orderCode }
}
