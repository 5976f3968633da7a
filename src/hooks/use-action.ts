import { ref } from 'vue'
import { sayIfOffline } from '@/utils/say-if-offline'

/** What a button starts. A second tap does nothing until it has ended; its failure is told. */
export function useAction<Given extends unknown[]>(act: (...given: Given) => unknown) {
  const isBusy = ref(false)
  async function run(...given: Given): Promise<void> {
    if (isBusy.value) return
    isBusy.value = true
    try {
      await act(...given)
    } catch (error) {
      sayIfOffline(error)
    }
    isBusy.value = false
  }
  return { run, isBusy }
}
