import { computed } from 'vue'
import { mineCaptainGet, type CaptainInfo, type MineCaptain } from '@/api/captain'
import { useRecord } from '@/hooks'
import { useLoginStore } from '@/store/modules/login'

/** Who has been approved stays a captain while a change of theirs is looked at, or when it was refused. */
export const isCaptain = ({ status, keepsRole }: Partial<CaptainInfo> = {}) => status === 1 || !!keepsRole

/** The member's own record if they lead buying groups. */
export function useCaptain() {
  const login = useLoginStore()
  const mine = useRecord<MineCaptain>(async () => (login.isLoggedIn ? mineCaptainGet() : {}))
  return computed(() => {
    const captain = mine.data?.captainInfo
    return isCaptain(captain) && captain?.isAvailable ? captain : undefined
  })
}
