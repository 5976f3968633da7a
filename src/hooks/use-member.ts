import { computed } from 'vue'
import { onOnline, onShow } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'

/** Who is logged in, for a page about them: it asks, and tells a refusal, as long as the app hasn't been told. */
export function useMember() {
  const login = useLoginStore()
  const ask = () => void (login.userInfo.id || login.getUserInfo())
  onShow(ask)
  onOnline(ask)
  return computed(() => login.userInfo)
}
