import { onOnline } from '@/kit/pages'
import { logUnlessRefused } from '@/utils/failures'
import { useTicker } from './use-ticker'

/**
 * Repeats a failed request for which no shopper waits, with pauses that grow from 2 seconds to 5 minutes, and at once
 * when the network returns. Retries are sent only while the page is on top.
 *
 *   const loadWithRetry = () => load().then(retry.stopRetrying, retry.scheduleRetry)
 *   const retry = useRetry(loadWithRetry)
 */
export function useRetry(request: () => unknown) {
  let pause = 1000
  let due = 0
  const ticker = useTicker(1000, () => {
    if (Date.now() < due) return
    ticker.stop()
    request()
  })
  onOnline(() => void (due = 0))
  return {
    scheduleRetry(error?: unknown) {
      logUnlessRefused('retry', error)
      pause = Math.min(2 * pause, 300_000)
      due = Date.now() + pause
      ticker.start()
    },
    stopRetrying() {
      pause = 1000
      ticker.stop()
    },
  }
}
