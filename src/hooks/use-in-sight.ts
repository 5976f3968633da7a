/*
 * A single `IntersectionObserver`, created for the first element, serves all callers: its callback
 * finds an element's ref in a weak map and updates it.
 */
import { onScopeDispose, ref, watch, type Ref } from 'vue'

const visibilityRefs = new WeakMap<Element, Ref<boolean>>()
let observer: IntersectionObserver | undefined
function updateVisibility(entries: IntersectionObserverEntry[]) {
  for (const { target, isIntersecting } of entries) visibilityRefs.get(target)!.value = isIntersecting
}

/** Whether the element is on the screen. Animations out of sight should pause, since they slow down scrolling. */
export function useInSight(element: Ref<HTMLElement | null>): Readonly<Ref<boolean>> {
  // Counts as visible until the observer first reports, so animations aren't paused too early.
  const isInSight = ref(true)
  const stopObserving = (before: HTMLElement | null | undefined) => before && observer?.unobserve(before)
  watch(
    element,
    (now, before) => {
      stopObserving(before)
      if (!now) return
      // Has to come before `observe`, since the callback expects a ref for each target.
      visibilityRefs.set(now, isInSight)
      observer ??= new IntersectionObserver(updateVisibility)
      observer.observe(now)
    },
    { flush: 'post' },
  )
  onScopeDispose(() => stopObserving(element.value))
  return isInSight
}
