/*
 * Holds a count without bounds, so decreasing it may lead below zero.
 */
import { computed, ref } from 'vue'

export function useCounter(start = 1) {
  const count = ref(start)
  return {
    count,
    multiple: computed(() => count.value * 2),
    increase: (step = 1) => void (count.value += step),
    decrease: (step = 1) => void (count.value -= step),
  }
}
