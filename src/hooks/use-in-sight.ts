import { onScopeDispose, ref, watch, type Ref } from 'vue'

const marks = new WeakMap<Element, Ref<boolean>>()
let observer: IntersectionObserver | undefined
function look(entries: IntersectionObserverEntry[]) {
  for (const { target, isIntersecting } of entries) marks.get(target)!.value = isIntersecting
}

/** Whether the element is on the screen. Animations out of sight should pause, since they slow down scrolling. */
export function useInSight(element: Ref<HTMLElement | null>): Readonly<Ref<boolean>> {
  const isInSight = ref(true)
  const leave = (before: HTMLElement | null | undefined) => before && observer?.unobserve(before)
  watch(
    element,
    (now, before) => {
      leave(before)
      if (!now) return
      marks.set(now, isInSight)
      observer ??= new IntersectionObserver(look)
      observer.observe(now)
    },
    { flush: 'post' },
  )
  onScopeDispose(() => leave(element.value))
  return isInSight
}
