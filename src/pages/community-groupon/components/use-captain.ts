import { computed } from 'vue'
import { mineCaptainGet, type MineCaptain } from '@/api/captain'
import { useRecord } from '@/hooks'
import { useLoginStore } from '@/store/modules/login'

/** The member's own record if they lead buying groups: not while their application is looked at. */
export function useCaptain() {
  const login = useLoginStore()
  const mine = useRecord<MineCaptain>(async () => (login.isLoggedIn ? mineCaptainGet() : {}))
  return computed(() => (mine.data?.captainInfo?.status === 1 ? mine.data.captainInfo : undefined))
}
