import { initOrder, type OrderConfirmParams } from '@/api/checkout'
import { minCache } from '@/utils/min-cache'
import { isRefusal } from './refusal'

type Purchase = OrderConfirmParams | undefined

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** What is bought next is another purchase, even of the same goods. */
let orderedLast: string | undefined
/** Ordered after its page was left: who buys the same again may have missed the word of it, or want more. */
let missed: { ut?: string; purchase: Purchase; sessionId?: string; orderCode: string } | undefined
/** Under way also when its page was left. */
let submission: Promise<unknown> | undefined

/** The checkout of this purchase that goes on where its page was closed. */
export function keptSession(purchase: Purchase): string | undefined {
  const kept = minCache.get('keptCheckout')
  return kept && kept.sessionId !== orderedLast && isSame(kept.purchase, purchase) ? kept.sessionId : undefined
}

export const keepCheckout = (purchase: Purchase, sessionId: string, isSent?: boolean) =>
  minCache.set('keptCheckout', { purchase: purchase!, sessionId, isSent })

/** Until the server has answered, nobody knows whether an order has come of it: the next checkout has to ask. */
export function noteSubmission(purchase: Purchase, sessionId: string, answer: Promise<unknown>): void {
  keepCheckout(purchase, sessionId, true)
  const settle = () => void (minCache.get('keptCheckout')?.sessionId === sessionId && keepCheckout(purchase, sessionId))
  submission = answer.then(settle, (error) => void (isRefusal(error) && settle()))
}

/** It is an order now. A reload that has begun meanwhile still comes back to the checkout, and must find that order. */
export function closeCheckout(purchase: Purchase, sessionId?: string, missedOrder?: string): void {
  if (!missedOrder) missed = undefined
  else if (orderedLast !== sessionId) missed = { ut: minCache.get('ut'), purchase, sessionId, orderCode: missedOrder }
  orderedLast = sessionId
  setTimeout(() => minCache.get('keptCheckout')?.sessionId === sessionId && minCache.delete('keptCheckout'), 5000)
}

/** Of another purchase, which was sent and never answered, or whose answer was missed. Its goods may be the same. */
export async function findEarlierOrder(purchase: Purchase, ownSession?: string): Promise<string | undefined> {
  await submission
  const isTheirs = missed?.ut === minCache.get('ut')
  if (missed && isTheirs && missed.sessionId !== ownSession && isSame(missed.purchase, purchase)) {
    const { orderCode } = missed
    missed = undefined
    return orderCode
  }
  const { sessionId, isSent, purchase: earlier } = minCache.get('keptCheckout') ?? {}
  if (!isSent || sessionId === ownSession) return
  const reply = await initOrder({ ...earlier, sessionId }, { hideErrorMessage: true }).catch((error) => {
    if (!isRefusal(error)) throw error
    return error
  })
  minCache.delete('keptCheckout')
  return reply.data?.orderCode
}
