import { computed } from 'vue'
import { onOnline, onShow } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'

/**
 * Returns the data of the logged-in member. As long as the data are missing, they are requested when the page is shown
 * and when the network returns.
 */
export function useMember() {
  const login = useLoginStore()
  const loadIfMissing = () => void (login.userInfo.id || login.getUserInfo())
  onShow(loadIfMissing)
  onOnline(loadIfMissing)
  return computed(() => login.userInfo)
}
