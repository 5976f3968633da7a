import { reactive } from 'vue'

export interface RewardBubble {
  /** Number of the bubble that contains the reward, from 1 to 9. */
  id: number
  /** State of the reward. 0 means that it can be claimed, 1 that it was claimed. */
  status: 0 | 1
}

/** Creates the nine bubbles with rewards that float over a mini-game. Several can be claimed at the same time. */
export function useRewardBubbles(claim: (id: number) => Promise<unknown>) {
  const bubbles = reactive(Array.from({ length: 9 }, (_, index): RewardBubble => ({ id: index + 1, status: 0 })))
  return {
    bubbles,
    async claimBubble(bubble: RewardBubble) {
      await claim(bubble.id)
      bubble.status = 1
    },
    /** Marks the bubbles whose rewards were claimed earlier, by their numbers. */
    markClaimed(ids: readonly (number | string)[] = []) {
      for (const bubble of bubbles) if (ids.some((id) => Number(id) === bubble.id)) bubble.status = 1
    },
  }
}
