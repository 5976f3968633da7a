import { nextTick, onScopeDispose, shallowReactive } from 'vue'

/**
 * Scroll speed in px per ms at which nobody can read any more. A list that was flung this fast needs another 500 ms to
 * stop.
 */
const unreadableSpeed = 1.5
/**
 * Largest share of time that creating items may take during a scroll. Their layout and painting then take about twice
 * this time in addition.
 */
const maxCreationShare = 0.1
/**
 * Time in ms after the last fast scroll until items are rendered normally again. This is longer than a finger needs
 * between two flings.
 */
const calmDuration = 200

/** Detects when a list scrolls faster than this phone can create its items. This is rare on quick phones. */
export function useFastScroll() {
  const fastScroll = shallowReactive({ isOn: false, measureCreationTime, checkScrollSpeed })
  /** Average time in ms that it takes to create the items for 1 px of the list. */
  let creationTimePerPx = 0
  let lastFastScrollAt = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  /**
   * Measures the time that it takes to create items. Must be called just before items for `length` px of the list are
   * created.
   */
  async function measureCreationTime(length: number) {
    const start = performance.now()
    await nextTick()
    const latest = (performance.now() - start) / length
    creationTimePerPx = creationTimePerPx ? (2 * creationTimePerPx + latest) / 3 : latest
  }

  /** Checks the speed of the list, in px per ms. Must be called at every scroll. */
  function checkScrollSpeed(speed: number) {
    if (speed < unreadableSpeed || speed * creationTimePerPx < maxCreationShare) return
    lastFastScrollAt = performance.now()
    if (fastScroll.isOn) return
    fastScroll.isOn = true
    endWhenCalm()
  }

  function endWhenCalm() {
    const left = lastFastScrollAt + calmDuration - performance.now()
    if (left > 0) timer = setTimeout(endWhenCalm, left)
    else fastScroll.isOn = false
  }
  return fastScroll
}
export type FastScroll = ReturnType<typeof useFastScroll>
