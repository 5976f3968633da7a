import { reactive } from 'vue'
import { tellFailure } from '@/utils/failures'

export interface RewardBubble {
  /** 1 to 9. */
  id: number
  /** 0 open, 1 claimed. */
  status: 0 | 1
}

/** What floats over each game. Tapped twice, a bubble is claimed once; several may be on their way. */
export function useRewardBubbles(claim: (id: number) => Promise<unknown>) {
  const bubbles = reactive(Array.from({ length: 9 }, (_, at): RewardBubble => ({ id: at + 1, status: 0 })))
  const asked = new Set<number>()
  return {
    bubbles,
    async tapBubble(bubble: RewardBubble) {
      if (bubble.status || asked.has(bubble.id)) return
      asked.add(bubble.id)
      try {
        await claim(bubble.id)
        bubble.status = 1
      } catch (error) {
        tellFailure(error)
      }
      asked.delete(bubble.id)
    },
    /** The server names those that are claimed already. */
    markClaimed(ids: readonly (number | string)[] = []) {
      for (const bubble of bubbles) if (ids.some((id) => Number(id) === bubble.id)) bubble.status = 1
    },
  }
}
