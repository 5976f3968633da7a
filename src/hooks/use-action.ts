import { ref } from 'vue'
import { router } from '@/kit/pages'
import { showTapError } from '@/utils/failed-tap'

/**
 * Runs an action that something else must know about: a form, whose fields are locked meanwhile, or several buttons
 * that start the same action. Further taps are ignored until it ends, and a failure is shown.
 *
 *   const { run: submit, isBusy } = useAction(async () => { … })
 *   <mForm :inert="isBusy">…</mForm>
 *   <mButton :loading="isBusy" @click="submit">
 *
 * Any other button just has a listener that returns its promise: `<mButton @click="receive">`.
 */
export function useAction<Given extends unknown[]>(act: (...given: Given) => unknown) {
  const isBusy = ref(false)
  async function run(...given: Given): Promise<void> {
    if (isBusy.value) return
    const page = router.pages.at(-1)
    const focused = document.activeElement as HTMLElement | null
    isBusy.value = true
    try {
      await act(...given)
    } catch (error) {
      showTapError(error)
    }
    isBusy.value = false
    // Gives the focus back to the field in which the shopper has pressed Enter. The field has lost it when it was locked.
    // If the shopper has touched the locked field, the page around it has the focus.
    const wasLocked = focused?.closest('[inert]')
    setTimeout(() => {
      const isLost = wasLocked && document.activeElement?.contains(focused) && router.pages.at(-1) === page
      if (isLost) focused?.focus({ preventScroll: true })
    })
  }
  return { run, isBusy }
}
