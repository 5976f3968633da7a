import { reactive, ref } from 'vue'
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
    setTimeout(() => {
      const isLost = document.activeElement === document.body && router.pages.at(-1) === page
      if (isLost) focused?.focus({ preventScroll: true })
    })
  }
  return { run, isBusy }
}

/**
 * Runs the action of a button that each row of a list has. Works like `useAction`, but ignores further taps on the same
 * row only. `keyOf` returns the row's key, by which the row is recognised after a reload.
 */
export function useRowAction<Row>(keyOf: (row: Row) => unknown, act: (row: Row) => unknown) {
  const busy = reactive(new Set<unknown>())
  async function run(row: Row): Promise<void> {
    const key = keyOf(row)
    if (busy.has(key)) return
    busy.add(key)
    try {
      await act(row)
    } catch (error) {
      showTapError(error)
    }
    busy.delete(key)
  }
  return { run, isBusy: (row: Row) => busy.has(keyOf(row)) }
}
