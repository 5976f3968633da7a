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
 *   const { untilKnown, waits } = useEarlyTap(() => !!password.data)
 *   async function open() {
 *     if (!(await untilKnown())) return
 *     …
 *   }
 *
 * If there is a button in each row, pass the row: `untilKnown(row)`. `waits(row)` tells whether a row's tap is waiting,
 * so that the row can show it. If `load` is given, the tap itself loads the data by it.
 *
 * `untilKnown` returns false, so that nothing happens, in these cases:
 * - The data haven't arrived in time, or `load` has failed. An error message is shown.
 * - The shopper has tapped another row meanwhile, or left the page.
 * - An earlier tap on the same row is still waiting.
 */
export function useEarlyTap(isKnown: () => boolean, load?: () => Promise<unknown>) {
  const page = usePage()
  const tapped = shallowRef<unknown>()

  async function untilKnown(target: unknown = true): Promise<boolean> {
    if (isKnown()) return true
    if (tapped.value === target) return false
    tapped.value = target
    const loaded = new Promise((resolve) => watch(isKnown, resolve, { once: true }))
    await loadInTime(() => Promise.race([loaded, load?.() ?? loaded]), longestWait)
    if (tapped.value !== target) return false
    tapped.value = undefined
    if (page?.isTop.value === false) return false
    if (!isKnown()) showError(new PhoneError('tap:fail timeout'))
    return isKnown()
  }
  return { untilKnown, waits: (target: unknown = true) => tapped.value === target }
}
