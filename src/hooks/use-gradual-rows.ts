import { computed, ref, watch, type ComputedRef } from 'vue'
import { nextFrame } from '@/kit/next-task'

/** The first rows at once, then one more in each frame: all of them in one task would leave taps unanswered. */
export function useGradualRows<T>(rows: () => T[], first = 4): ComputedRef<T[]> {
  const count = ref(first)
  function addOne() {
    if (count.value < rows().length) void nextFrame().then(() => (count.value++, addOne()))
  }
  watch(() => rows().length, addOne, { immediate: true })
  return computed(() => rows().slice(0, count.value))
}
