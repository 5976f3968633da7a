import { computed, onScopeDispose, ref } from 'vue'
import type { Praise } from '@/api/live-chat'

/** A burst of taps is told once, this long after its last one. */
const burstPause = 300

/** "1.2万" is no number to add to. */
const plus = (count: number | string | undefined, likes: number) => (typeof count === 'number' ? count + likes : count)

/**
 * The likes of a room: what the server counts, and the viewer's own that it doesn't know yet. `send` answers whether
 * the server has them for certain.
 */
export function useLiveLikes(send: (praise: Praise) => Promise<boolean>) {
  /** Nothing until it is known. */
  const total = ref<number | string>()
  /** Tapped here, and not in the total. */
  const own = ref(0)
  /** What others have given since the room was entered. */
  const given = ref(0)
  let waiting = 0
  let telling = 0
  /** Perhaps the server has them: told again under their ids, they count once. */
  let unsure: Praise[] = []
  let timer: ReturnType<typeof setTimeout>

  const count = (likes: number) => (total.value = plus(total.value, likes))
  async function tell(praise: Praise) {
    telling++
    const isCounted = await send(praise)
    telling--
    if (!isCounted) return void unsure.push(praise)
    own.value -= praise.likeCount
    count(praise.likeCount)
  }
  /** Also what got no answer before. */
  async function flush() {
    clearTimeout(timer)
    const praises = unsure
    unsure = []
    if (waiting) praises.push({ type: 'praise', praiseId: `${Date.now()}${Math.random()}`, likeCount: waiting })
    waiting = 0
    await Promise.all(praises.map(tell))
  }
  function flushLater() {
    clearTimeout(timer)
    // Without a connection they gather until there is one.
    if (!unsure.length) timer = setTimeout(telling ? flushLater : flush, burstPause)
  }
  onScopeDispose(() => clearTimeout(timer))

  return {
    likesCount: computed(() => plus(total.value, own.value)),
    given,
    tap() {
      own.value++
      waiting++
      flushLater()
    },
    flush,
    /** Others have tapped. */
    add(likes: number) {
      given.value += likes
      count(likes)
    },
    /** What the server counts now. */
    settle(count: number | string) {
      given.value += Math.max(0, Number(count) - Number(total.value)) || 0
      total.value = count
    },
  }
}
