import { reactive, ref } from 'vue'
import { showTapError } from '@/utils/failed-tap'

async function runAndShowError(act: () => unknown): Promise<void> {
  try {
    await act()
  } catch (error) {
    showTapError(error)
  }
}

/**
 * Runs a button's action. Further taps are ignored until it ends, and a failure is shown.
 *
 *   const { run: submit, isBusy } = useAction(async () => { … })
 *   <mButton :loading="isBusy" @click="submit">
 */
export function useAction<Given extends unknown[]>(act: (...given: Given) => unknown) {
  const isBusy = ref(false)
  async function run(...given: Given): Promise<void> {
    if (isBusy.value) return
    isBusy.value = true
    await runAndShowError(() => act(...given))
    isBusy.value = false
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
    await runAndShowError(() => act(row))
    busy.delete(key)
  }
  return { run, isBusy: (row: Row) => busy.has(keyOf(row)) }
}
