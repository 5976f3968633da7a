import { ref } from 'vue'
import { tellFailedTap } from '@/utils/failed-tap'

/** What a button starts. A second tap does nothing until it has ended; its failure is told. */
export function useAction<Given extends unknown[]>(act: (...given: Given) => unknown) {
  const isBusy = ref(false)
  async function run(...given: Given): Promise<void> {
    if (isBusy.value) return
    isBusy.value = true
    try {
      await act(...given)
    } catch (error) {
      tellFailedTap(error)
    }
    isBusy.value = false
  }
  return { run, isBusy }
}
