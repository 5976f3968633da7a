import { shallowRef, watch } from 'vue'
import { PhoneError } from '@/kit/failure'
import { usePage } from '@/kit/pages'
import { showError } from '@/utils/failures'
import { loadInTime } from '@/utils/sending'

/** Longest time in ms that a tap waits for its data. */
const longestWait = 3000

/**
 * Lets a tap wait up to 3 seconds for data that it needs. A shopper may tap before the page has loaded them.
 *
 *   const { waitForData, isTapWaiting } = useEarlyTap(() => !!password.data)
 *   async function open() {
 *     if (!(await waitForData())) return
 *     …
 *   }
 *
 * If there is a button in each row, pass the row: `waitForData(row)`. `isTapWaiting(row)` tells whether a row's tap is
 * waiting, so that the row can show it. If `load` is given, the tap calls it to load the data.
 *
 * `waitForData` returns false, so that nothing happens, in these cases:
 * - The data haven't arrived in time, or `load` has failed. An error message is shown.
 * - The shopper has tapped another row meanwhile, or left the page.
 * - An earlier tap on the same row is still waiting.
 */
export function useEarlyTap(isLoaded: () => boolean, load?: () => Promise<unknown>) {
  const page = usePage()
  const waitingTarget = shallowRef<unknown>()

  async function waitForData(target: unknown = true): Promise<boolean> {
    if (isLoaded()) return true
    if (waitingTarget.value === target) return false
    waitingTarget.value = target
    const loaded = new Promise((resolve) => watch(isLoaded, resolve, { once: true }))
    await loadInTime(() => Promise.race([loaded, load?.() ?? loaded]), longestWait)
    if (waitingTarget.value !== target) return false
    waitingTarget.value = undefined
    if (page?.isTop.value === false) return false
    if (!isLoaded()) showError(new PhoneError('tap:fail timeout'))
    return isLoaded()
  }
  return { waitForData, isTapWaiting: (target: unknown = true) => waitingTarget.value === target }
}
