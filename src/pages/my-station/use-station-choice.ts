import { businessStatuses } from '@/api/codes/store'
import { myStationSet, type FoundStation, type StationFace } from '@/api/station'
import type { Id } from '@/api/types'
import { confirm, useAction, useAnswer } from '@/hooks'
import { router as pageStack, useRouter } from '@/kit/pages'
import { formHasValue } from '@/utils/form-has-value'

/** What a page for choosing a station is opened with. */
export interface StationQuestion {
  /** Only stations of this activity. */
  hermesId?: Id
  /** "share": an invitation, which leads on to its activity. */
  from?: string
  /** Whom the purchase counts for: the captain's group, and who has shared it. */
  hermesOrderCode?: string
  userId?: Id
}

/** A dialog takes markup; an address is none. */
const asText = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')

/** Makes a station the member's current one, if they agree. */
export async function switchTo(selfStationId: Id, { orgName, detailAddress = orgName }: StationFace): Promise<boolean> {
  const content = `您确定将<p>${asText(detailAddress)}</p>设为当前自提点吗？`
  if (!(await confirm({ title: '温馨提示', content, confirmText: '确定' }))) return false
  await myStationSet({ selfStationId })
  return true
}

/** Chooses one of the stations that were found, and leads back to where it is needed. */
export function useStationChoice({ from, ...invitation }: StationQuestion) {
  const router = useRouter()
  const answer = useAnswer('selfLifting', () => {
    if (pageStack.pages.at(-2)?.record.name === 'MyStation') pageStack.back(2)
    else void router.replace({ name: 'MyStation' })
  })
  const { run: choose } = useAction(async (station: FoundStation) => {
    if (station.businessStatus === businessStatuses.resting || !(await switchTo(station.id, station))) return
    if (from !== 'share') answer({ id: station.id })
    else void router.replace({ name: 'CommunityGrouponDetail', params: formHasValue(invitation) })
  })
  return choose
}
