import { computed, onScopeDispose, ref } from 'vue'

/** A burst of taps is told once, this long after its last one. */
const burstPause = 300

/**
 * The likes of a room: what the server counts, and the viewer's own that it doesn't know yet. `send` answers whether
 * they went out.
 */
export function useLiveLikes(send: (likeCount: number) => Promise<boolean>) {
  const total = ref<number>()
  /** Tapped here, and not in the total. */
  const own = ref(0)
  /** What others have given since the room was entered. */
  const given = ref(0)
  let waiting = 0
  let timer: ReturnType<typeof setTimeout>

  async function flush() {
    clearTimeout(timer)
    const count = waiting
    if (!count) return
    waiting = 0
    if (await send(count)) {
      own.value -= count
      total.value = (total.value ?? 0) + count
    } else waiting += count
  }
  onScopeDispose(() => clearTimeout(timer))

  return {
    likesCount: computed(() => (total.value ?? 0) + own.value),
    given,
    tap() {
      own.value++
      waiting++
      clearTimeout(timer)
      timer = setTimeout(flush, burstPause)
    },
    flush,
    /** Others have tapped. */
    add(count: number) {
      given.value += count
      total.value = (total.value ?? 0) + count
    },
    /** What the server counts now. */
    settle(count: number) {
      if (total.value !== undefined && count > total.value) given.value += count - total.value
      total.value = count
    },
  }
}
