import { computed, ref, watch, type ComputedRef } from 'vue'

/** The first rows at once, then one more in each frame: all of them in one task would leave taps unanswered. */
export function useGradualRows<T>(rows: () => T[], first = 4): ComputedRef<T[]> {
  const count = ref(first)
  function addOne() {
    if (count.value < rows().length) requestAnimationFrame(() => setTimeout(() => (count.value++, addOne())))
  }
  watch(() => rows().length, addOne, { immediate: true })
  return computed(() => rows().slice(0, count.value))
}
