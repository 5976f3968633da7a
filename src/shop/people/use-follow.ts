import { computed, reactive } from 'vue'
import { showToast } from '@/kit/feedback'
import { useAppStore } from '@/store/modules/app'
import { useToggle, type Toggled } from './use-toggle'

export type Followed = Toggled & { isMutual?: boolean | number | null }

/** Returns whether the shopper follows a member, and whether the member also follows the shopper. */
export function useFollow(read: () => Followed) {
  const follow = useToggle('member', read)
  return reactive({
    isOn: computed(() => follow.isOn),
    isMutual: computed(() => follow.isOn && !!Number(follow.response ?? read().isMutual ?? 0)),
    /** Follows or unfollows the member. Returns whether that has worked. */
    async toggle() {
      const done = await follow.toggle()
      if (!done) return false
      showToast({ title: done.isOn ? '关注成功' : '取消关注成功' })
      if (done.isOn) void useAppStore().userBehaviorTrack({ visit_user_id: done.id, ev: 'focus_user' })
      return true
    },
  })
}
