import { computed } from 'vue'
import { mineCaptainGet, type MineCaptain } from '@/api/captain'
import { useRecord } from '@/hooks'
import { useLoginStore } from '@/store/modules/login'

/**
 * The member's own record if they lead buying groups, and don't wait to give that up. Null if they don't, nothing until
 * that is known.
 */
export function useCaptain() {
  const login = useLoginStore()
  const mine = useRecord<MineCaptain>(async () => (login.isLoggedIn ? mineCaptainGet() : {}))
  return computed(() => {
    if (!mine.askedAt && mine.state === 'loading') return
    const { captainInfo: captain, exitingCaptain } = mine.data ?? {}
    return captain?.status === 1 && captain.isAvailable && !exitingCaptain ? captain : null
  })
}
