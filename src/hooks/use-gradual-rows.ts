import { computed, ref, watchEffect, type ComputedRef } from 'vue'
import { nextFrame } from '@/kit/next-task'

/**
 * Returns the first rows at once, then one more row in each frame. Rendering all of them in one frame would delay the
 * response to taps.
 */
export function useGradualRows<T>(rows: () => T[], first: number): ComputedRef<T[]> {
  const count = ref(first)
  watchEffect(async () => {
    const { length } = rows()
    if (count.value > length) count.value = Math.max(length, first) // if the list grows again, its new rows are added one by one
    if (count.value >= length) return
    await nextFrame()
    count.value++
  })
  return computed(() => rows().slice(0, count.value))
}
