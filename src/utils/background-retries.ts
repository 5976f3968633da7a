import { PhoneError } from '@/kit/failure'
import { isOffline, waitForNetworkReturn } from '@/kit/network'
import { isResponseUnclear } from './failures'

/** Whether the server has neither sent a result nor refused the request. */
export const isRetryable = (error: unknown): boolean => error instanceof PhoneError || isResponseUnclear(error)

/**
 * Sends a request for data that nobody waits for, such as the prices of goods that are already shown. After a failure,
 * rejects, but repeats the request in the background for some minutes, and when the network is back. If the data are no
 * longer needed, `send` has to resolve without a request, which ends the repetition.
 */
export async function runWithBackgroundRetries(send: () => Promise<unknown>): Promise<void> {
  try {
    await send()
  } catch (error) {
    void retryLater(send)
    throw error
  }
}

async function retryLater(send: () => Promise<unknown>) {
  for (let wait = 2000; wait < 300_000; wait *= isOffline() ? 1 : 2) {
    await waitForNetworkReturn(isOffline() ? 60_000 : wait)
    const hasSucceeded = await send().then(
      () => true,
      () => false,
    )
    if (hasSucceeded) return
  }
}
