import { computed } from 'vue'
import { noRecordIfRefused } from '@/api/requests'
import { captainInfoGet, mineCaptainGet, type MineCaptain } from '@/api/captain'
import { captainStatus, selfStationTypes } from '@/api/codes/neighbours'
import { useRecord, type ShownRecord } from '@/hooks'
import { loadOwnId } from '@/shop/people/own-id'
import { useLoginStore } from '@/store/modules/login'

/**
 * Returns the member's data as a captain. The first response may contain little more than the status, so the complete
 * record of an approved captain is requested after it. `onRefusal` handles an error of this second request.
 */
export async function loadOwnCaptain(onRefusal?: typeof noRecordIfRefused): Promise<{ data?: MineCaptain | null }> {
  const { data } = await mineCaptainGet()
  const captain = data?.captainInfo
  const isComplete =
    captain?.isAvailable !== undefined && (captain.selfStation || captain.selfStationType === selfStationTypes.none)
  if (captain?.status !== captainStatus.approved || isComplete) return { data }
  const { data: record } = await loadOwnId()
    .then((id) => captainInfoGet({ id }))
    .catch(onRefusal)
  return { data: { ...data!, captainInfo: { isAvailable: 1, ...record, ...captain } } }
}

/**
 * Returns the member's record as a captain or applicant. It is `undefined` until it is loaded, and `null` if there is
 * none or it couldn't be loaded. `isAvailable` is 1 only while the member can lead groups.
 */
export function useCaptain() {
  const login = useLoginStore()
  const mine: ShownRecord<MineCaptain> = useRecord(async () =>
    login.isLoggedIn ? loadOwnCaptain(mine.data ? undefined : noRecordIfRefused) : {},
  )
  return computed(() => {
    if (!mine.requestedAt && mine.state === 'loading') return
    const { captain, captainInfo, exitingCaptain } = mine.data ?? {}
    const canLead = captainInfo?.status === captainStatus.approved && !!captainInfo.isAvailable && !exitingCaptain
    return captain ? { ...captainInfo!, isAvailable: Number(canLead) } : null
  })
}
