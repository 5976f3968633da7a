import { computed, shallowRef, watch } from 'vue'
import { commonFollowBatchList, type FollowState } from '@/api/common'
import type { LiveShow } from '@/api/live-room'
import type { ShownRecord } from '@/hooks'
import { isOwnId } from '@/shop/people/own-id'
import { useToggle } from '@/shop/people/use-toggle'
import { useLoginStore } from '@/store/modules/login'
import { logUnlessRefused } from '@/utils/failures'

/**
 * Returns whether the viewer follows the host of a live stream, and the function to change that. The state is loaded
 * again each time the live stream's record is loaded.
 */
export function useHostFollow(live: ShownRecord<LiveShow>, onChange?: (isOn: boolean) => void) {
  const login = useLoginStore()
  const state = shallowRef<FollowState & { requestedAt: number }>()

  async function loadFollowState() {
    const userId = live.data?.userId
    if (!userId || !login.isLoggedIn) return
    const requestedAt = Date.now()
    try {
      const [found] = (await commonFollowBatchList({ userIds: [userId] })).data
      if (found) state.value = { ...found, requestedAt }
    } catch (error) {
      logUnlessRefused('live follow', error)
    }
  }
  watch(() => live.requestedAt, loadFollowState)

  const follow = useToggle('member', () => ({
    id: live.data?.userId,
    isOn: state.value?.isFlow,
    requestedAt: state.value?.requestedAt,
  }))
  return {
    isStateLoaded: computed(() => !!state.value),
    isFollow: computed(() => follow.isOn),
    /** Whether the follow button is shown. Hosts can't follow themselves. */
    flowShow: computed(() => !!live.data?.userId && !isOwnId(live.data.userId)),
    async followHandle() {
      const done = await follow.toggle()
      if (done) onChange?.(done.isOn)
    },
  }
}
