import { ref } from 'vue'

/** Follows a finger. The first move beyond 10 px settles whether it scrolls or swipes. */
export function useTouch() {
  /** In px; to the right is positive. */
  const deltaX = ref(0)
  let startX = 0
  let startY = 0
  let direction: 'vertical' | 'horizontal' | undefined

  return {
    deltaX,
    start({ touches: [touch] }: TouchEvent) {
      startX = touch.clientX
      startY = touch.clientY
      deltaX.value = 0
      direction = undefined
    },
    move({ touches: [touch] }: TouchEvent) {
      deltaX.value = touch.clientX - startX
      const [x, y] = [Math.abs(deltaX.value), Math.abs(touch.clientY - startY)]
      if (!direction && Math.max(x, y) > 10) direction = y > x ? 'vertical' : 'horizontal'
    },
    isVertical: () => direction === 'vertical',
  }
}
