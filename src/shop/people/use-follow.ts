import { computed, reactive } from 'vue'
import { showToast } from '@/kit/feedback'
import { useAppStore } from '@/store/modules/app'
import { useToggle, type ToggleState } from './use-toggle'

export type FollowedMember = ToggleState & { isMutual?: boolean | number | null }

/** Returns whether the shopper follows a member, and whether the member also follows the shopper. */
export function useFollow(getMember: () => FollowedMember) {
  const follow = useToggle('member', getMember)
  return reactive({
    isOn: computed(() => follow.isOn),
    isMutual: computed(() => follow.isOn && !!Number(follow.response ?? getMember().isMutual ?? 0)),
    /** Follows or unfollows the member. Returns whether that has worked. */
    async toggle() {
      const result = await follow.toggle()
      if (!result) return false
      showToast({ title: result.isOn ? '关注成功' : '取消关注成功' })
      if (result.isOn) void useAppStore().userBehaviorTrack({ visit_user_id: result.id, ev: 'focus_user' })
      return true
    },
  })
}
