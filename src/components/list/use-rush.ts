import { nextTick, onScopeDispose, shallowReactive } from 'vue'

/** In px a millisecond: at this speed nobody reads, and a fling needs another half second to end. */
const flying = 1.5
/** The share of a phone's time that making items may take. Laying them out and painting them takes twice that again. */
const affordable = 0.1
/** In ms: longer than a finger takes to fling again. */
const calm = 200

/** Notices when a list flies by faster than this phone can make its items. The quicker the phone, the rarer that is. */
export function useRush() {
  const rush = shallowReactive({ isOn: false, clock, follow })
  /** In ms for each px of the list. */
  let cost = 0
  let rushedAt = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  /** Told that items for so many px of the list are about to be made. */
  async function clock(length: number) {
    const start = performance.now()
    await nextTick()
    const latest = (performance.now() - start) / length
    cost = cost ? (2 * cost + latest) / 3 : latest
  }

  /** Told at every scroll how fast the list moves. */
  function follow(speed: number) {
    if (speed < flying || speed * cost < affordable) return
    rushedAt = performance.now()
    if (rush.isOn) return
    rush.isOn = true
    awaitCalm()
  }

  function awaitCalm() {
    const left = rushedAt + calm - performance.now()
    if (left > 0) timer = setTimeout(awaitCalm, left)
    else rush.isOn = false
  }
  return rush
}
export type Rush = ReturnType<typeof useRush>
