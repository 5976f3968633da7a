import { computed, onScopeDispose, ref } from 'vue'
import type { Praise } from '@/api/live-chat'

/** Time in ms between the last of several quick taps and the request that sends them together. */
const burstPause = 300

/** Adds likes to a count. A text such as "1.2万" stays as it is. */
const addToCount = (count: number | string | undefined, likes: number) =>
  typeof count === 'number' ? count + likes : count

/**
 * Counts the likes of a live room: the server's total, plus the viewer's own likes that the total doesn't include yet.
 * `send` resolves to `true` once the server has received the likes, and to `false` if this isn't certain.
 */
export function useLiveLikes(send: (praise: Praise) => Promise<boolean>) {
  /** Total that the server has counted. `undefined` until it is loaded. */
  const total = ref<number | string>()
  /** Number of the viewer's own likes that `total` doesn't include yet. */
  const uncountedOwnLikes = ref(0)
  /** Number of likes that other viewers have given since the viewer entered the room. */
  const othersLikes = ref(0)
  let unsentLikes = 0
  let runningRequests = 0
  /**
   * Likes that the server may have received or not. They are sent again with the same id, so that the server counts
   * them once.
   */
  let unconfirmed: Praise[] = []
  let timer: ReturnType<typeof setTimeout>

  const addToTotal = (likes: number) => (total.value = addToCount(total.value, likes))
  async function sendPraise(praise: Praise) {
    runningRequests++
    const isCounted = await send(praise)
    runningRequests--
    if (!isCounted) return void unconfirmed.push(praise)
    uncountedOwnLikes.value -= praise.likeCount
    addToTotal(praise.likeCount)
  }
  /** Sends all new likes, and again those that the server hasn't confirmed. */
  async function flush() {
    clearTimeout(timer)
    const praises = unconfirmed
    unconfirmed = []
    if (unsentLikes) praises.push({ type: 'praise', praiseId: `${Date.now()}${Math.random()}`, likeCount: unsentLikes })
    unsentLikes = 0
    await Promise.all(praises.map(sendPraise))
  }
  function flushSoon() {
    clearTimeout(timer)
    // Unconfirmed likes mean that the connection is lost. New likes then wait for the next call of `flush`.
    if (!unconfirmed.length) timer = setTimeout(runningRequests ? flushSoon : flush, burstPause)
  }
  onScopeDispose(() => clearTimeout(timer))

  return {
    likesCount: computed(() => addToCount(total.value, uncountedOwnLikes.value)),
    othersLikes,
    countOwnLike() {
      uncountedOwnLikes.value++
      unsentLikes++
      flushSoon()
    },
    flush,
    addOthersLikes(likes: number) {
      othersLikes.value += likes
      addToTotal(likes)
    },
    /**
     * Replaces the total by the server's latest count. If the total grows, the difference counts as likes from other
     * viewers.
     */
    updateTotal(count: number | string) {
      othersLikes.value += Math.max(0, Number(count) - Number(total.value)) || 0
      total.value = count
    },
  }
}
