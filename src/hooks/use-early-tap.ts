import { shallowRef, watch } from 'vue'
import { PhoneError } from '@/kit/failure'
import { usePage } from '@/kit/pages'
import { tellFailure } from '@/utils/failures'
import { askInTime } from '@/utils/sending'

/** In ms. */
const longestWait = 3000

/**
 * For what may be tapped before it is known where the tap leads: `if (!(await untilKnown(row))) return`. Only the row or
 * button that was tapped waits, which it shows by `waits(row)`, and a second tap on it does nothing. What is still unknown
 * after some seconds is told. Who has tapped another one since, or has left the page, is led nowhere.
 */
export function useEarlyTap(isKnown: () => boolean, ask?: () => Promise<unknown>) {
  const page = usePage()
  const tapped = shallowRef<unknown>()

  async function untilKnown(target: unknown = true): Promise<boolean> {
    if (isKnown()) return true
    if (tapped.value === target) return false
    tapped.value = target
    const told = new Promise((resolve) => watch(isKnown, resolve, { once: true }))
    await askInTime(() => Promise.race([told, ask?.() ?? told]), longestWait)
    if (tapped.value !== target) return false
    tapped.value = undefined
    if (page?.isTop.value === false) return false
    if (!isKnown()) tellFailure(new PhoneError('tap:fail timeout'))
    return isKnown()
  }
  return { untilKnown, waits: (target: unknown = true) => tapped.value === target }
}
