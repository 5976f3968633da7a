import { computed, ref, watchEffect, type ComputedRef } from 'vue'
import { nextFrame } from '@/kit/next-task'

/** For rows side by side: the first at once, then one more in each frame. All in one task would leave taps unanswered. */
export function useGradualRows<T>(rows: () => T[], first: number): ComputedRef<T[]> {
  const count = ref(first)
  watchEffect(async () => {
    const { length } = rows()
    if (count.value > length) count.value = Math.max(length, first) // others will come gradually, too
    if (count.value >= length) return
    await nextFrame()
    count.value++
  })
  return computed(() => rows().slice(0, count.value))
}
