import { computed } from 'vue'
import { captainInfoGet, mineCaptainGet, type MineCaptain } from '@/api/captain'
import { useRecord } from '@/hooks'
import { ownId } from '@/shop/people/own-id'
import { useLoginStore } from '@/store/modules/login'

/** The member's part as a captain. It may say no more than how far that has come: the rest stands in their record then. */
export async function askOwnPart(): Promise<{ data?: MineCaptain | null }> {
  const { data } = await mineCaptainGet()
  const captain = data?.captainInfo
  const isWhole = captain?.isAvailable !== undefined && (captain.selfStation || captain.selfStationType === 3)
  if (captain?.status !== 1 || isWhole) return { data }
  const { data: record } = await captainInfoGet({ id: await ownId() })
  return { data: { ...data!, captainInfo: { isAvailable: 1, ...record, ...captain } } }
}

/**
 * The member's own record if they lead buying groups, and don't wait to give that up. Null if they don't, nothing until
 * that is known.
 */
export function useCaptain() {
  const login = useLoginStore()
  const mine = useRecord<MineCaptain>(async () => (login.isLoggedIn ? askOwnPart() : {}))
  return computed(() => {
    if (!mine.askedAt && mine.state === 'loading') return
    const { captainInfo: captain, exitingCaptain } = mine.data ?? {}
    return captain?.status === 1 && captain.isAvailable && !exitingCaptain ? captain : null
  })
}
