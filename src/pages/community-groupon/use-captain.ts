import { computed } from 'vue'
import { refusedIsNone } from '@/api/ask'
import { captainInfoGet, mineCaptainGet, type MineCaptain } from '@/api/captain'
import { captainStatus, selfStationTypes } from '@/api/codes/neighbours'
import { useRecord, type ShownRecord } from '@/hooks'
import { ownId } from '@/shop/people/own-id'
import { useLoginStore } from '@/store/modules/login'

/**
 * The member's part as a captain. It may say no more than how far that has come: the rest stands in their record then,
 * without which a captain can share, but has no tools.
 */
export async function askOwnPart(refused?: typeof refusedIsNone): Promise<{ data?: MineCaptain | null }> {
  const { data } = await mineCaptainGet()
  const captain = data?.captainInfo
  const isWhole =
    captain?.isAvailable !== undefined && (captain.selfStation || captain.selfStationType === selfStationTypes.none)
  if (captain?.status !== captainStatus.approved || isWhole) return { data }
  const { data: record } = await ownId()
    .then((id) => captainInfoGet({ id }))
    .catch(refused)
  return { data: { ...data!, captainInfo: { isAvailable: 1, ...record, ...captain } } }
}

/**
 * The member's own record as a captain or as who wants to be one, `isAvailable` only while they lead buying groups: a captain
 * whose change is looked at reads like an applicant, and the server alone knows them apart. Null if there is none, nothing
 * until that is known.
 */
export function useCaptain() {
  const login = useLoginStore()
  const mine: ShownRecord<MineCaptain> = useRecord(async () =>
    login.isLoggedIn ? askOwnPart(mine.data ? undefined : refusedIsNone) : {},
  )
  return computed(() => {
    if (!mine.askedAt && mine.state === 'loading') return
    const { captain, captainInfo, exitingCaptain } = mine.data ?? {}
    const leads = captainInfo?.status === captainStatus.approved && !!captainInfo.isAvailable && !exitingCaptain
    return captain ? { ...captainInfo!, isAvailable: Number(leads) } : null
  })
}
