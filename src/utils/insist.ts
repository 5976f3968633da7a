import { pauseUntilReturn } from '@/kit/network'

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
