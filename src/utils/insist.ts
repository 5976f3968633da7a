import { PhoneError } from '@/kit/failure'
import { isOffline, pauseUntilReturn } from '@/kit/network'
import { isUnclear } from './failures'

/** No word of the server has come: neither what was asked for, nor a refusal. */
export const isLost = (error: unknown): boolean => error instanceof PhoneError || isUnclear(error)

/**
 * For what should come though nobody waits for it, such as the prices of rows that are shown already, or the page behind a
 * link: a question that fails goes on being asked in the background, ever less often, for some minutes, and when the network
 * is back. The caller learns of the first failure. By resolving, `ask` also tells that nobody wants the answer any more.
 */
export async function insist(ask: () => Promise<unknown>): Promise<void> {
  try {
    await ask()
  } catch (error) {
    void askAgain(ask)
    throw error
  }
}

async function askAgain(ask: () => Promise<unknown>) {
  for (let wait = 2000; wait < 300_000; wait *= isOffline() ? 1 : 2) {
    await pauseUntilReturn(isOffline() ? 60_000 : wait)
    const isAnswered = await ask().then(
      () => true,
      () => false,
    )
    if (isAnswered) return
  }
}
