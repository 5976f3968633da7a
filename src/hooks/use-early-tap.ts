import { watch } from 'vue'
import { PhoneError } from '@/kit/failure'
import { usePage } from '@/kit/pages'
import { showError } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import { loadInTime } from '@/utils/sending'

/** Longest time in ms that a tap waits for its data. */
const longestWait = 3000

/**
 * Lets a tap wait up to 3 seconds for data that it needs. A shopper may tap before the page has loaded them.
 *
 *   const waitForData = useEarlyTap(() => !!password.data)
 *   async function open() {
 *     if (!(await waitForData())) return
 *     …
 *   }
 *
 * If `load` is given, the tap calls it to load the data. `waitForData` returns false, so that nothing happens, in these
 * cases:
 * - The data haven't arrived in time, or `load` has failed. An error message is shown.
 * - The shopper has tapped another button that waits for the data, or left the page.
 */
export function useEarlyTap(isLoaded: () => boolean, load?: () => Promise<unknown>) {
  const page = usePage()
  const beginTap = newestOnly()
  return async function waitForData(): Promise<boolean> {
    const isNewest = beginTap()
    if (isLoaded()) return true
    const loaded = new Promise((resolve) => watch(isLoaded, resolve, { once: true }))
    await loadInTime(() => Promise.race([loaded, load?.() ?? loaded]), longestWait)
    if (!isNewest() || page?.isTop.value === false) return false
    if (!isLoaded()) showError(new PhoneError('tap:fail timeout'))
    return isLoaded()
  }
}
