import { PhoneError } from '@/kit/failure'
import { pauseUntilReturn } from '@/kit/network'
import { isUnclear } from './failures'

/** No word of the server has come: neither what was asked for, nor a refusal. */
export const isLost = (error: unknown): boolean => error instanceof PhoneError || isUnclear(error)

/**
 * For what one question decides: it is asked until the server has answered, if only by a refusal. Resolves with nothing
 * when nobody wants the answer any more.
 */
export async function untilAnswered<Answer>(
  ask: () => Promise<Answer>,
  isWanted = () => true,
): Promise<Answer | undefined> {
  for (let wait = 2000; isWanted(); wait = Math.min(2 * wait, 60_000)) {
    try {
      const answer = await ask()
      return isWanted() ? answer : undefined
    } catch (error) {
      if (!isLost(error)) throw error
    }
    await pauseUntilReturn(wait)
  }
}

/**
 * For details of rows that are shown already, such as prices: a question that fails goes on being asked in the background,
 * ever less often, for some minutes, and when the network is back. The caller learns of the first failure.
 */
export async function insist(ask: () => Promise<void>): Promise<void> {
  try {
    await ask()
  } catch (error) {
    void askAgain(ask)
    throw error
  }
}

async function askAgain(ask: () => Promise<void>) {
  for (let wait = 2000; wait < 300_000; wait *= 2) {
    await pauseUntilReturn(wait)
    const isAnswered = await ask().then(
      () => true,
      () => false,
    )
    if (isAnswered) return
  }
}
