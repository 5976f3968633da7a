import { ref } from 'vue'

/**
 * Follows a finger on an element that can be swiped sideways. The first move of more than 10 px decides the direction.
 * If it is vertical, the page scrolls, and `isVertical` tells the caller to leave the element in its place.
 */
export function useTouch() {
  /** Horizontal distance in px that the finger has moved, above 0 to the right. */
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
