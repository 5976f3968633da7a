import { businessStatuses } from '@/api/codes/store'
import { myStationSet, type FoundStation, type StationFace } from '@/api/station'
import type { Id } from '@/api/types'
import { confirm, useLoadingMask, useReturnResult } from '@/hooks'
import { router as pageStack, useRouter } from '@/kit/pages'
import { formHasValue } from '@/utils/form-has-value'

/** Params of the page for choosing a pickup station. */
export interface StationChoiceParams {
  /** Id of a neighbours' purchase. Only stations that take part in it are shown. */
  hermesId?: Id
  /**
   * How the shopper has come to the page. "share": by an invitation to the neighbours' purchase, whose page opens after
   * the choice.
   */
  from?: string
  /** Code of the captain's group to which the shopper was invited, and for which the shopper's purchases count. */
  hermesOrderCode?: string
  /** Id of the member who has shared the invitation. */
  userId?: Id
}

/** Escapes a text for a dialog, since dialogs show their content as HTML. */
const escapeHtml = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')

/**
 * Returns a function that makes a station the member's current station, if the member agrees. The function returns
 * whether the station has changed.
 */
export function useStationSwitch() {
  const runWithLoadingMask = useLoadingMask()
  return async (selfStationId: Id, { orgName, detailAddress = orgName }: StationFace): Promise<boolean> => {
    const content = `您确定将<p>${escapeHtml(detailAddress)}</p>设为当前自提点吗？`
    if (!(await confirm({ title: '温馨提示', content, confirmText: '确定' }))) return false
    await runWithLoadingMask('加载中...', () => myStationSet({ selfStationId }))
    return true
  }
}

/**
 * Returns a function that makes a found station the member's current station. It then goes back to the page for which
 * the station was chosen, such as the checkout. After an invitation, the neighbours' purchase opens instead.
 */
export function useStationChoice({ from, ...invitation }: StationChoiceParams) {
  const router = useRouter()
  const switchIfConfirmed = useStationSwitch()
  const returnStation = useReturnResult('selfLifting', () => {
    if (pageStack.pages.at(-2)?.record.name === 'MyStation') pageStack.back(2)
    else void router.replace({ name: 'MyStation' })
  })
  return async function chooseStation(station: FoundStation) {
    if (station.businessStatus === businessStatuses.resting || !(await switchIfConfirmed(station.id, station))) return
    if (from !== 'share') returnStation({ id: station.id })
    else void router.replace({ name: 'CommunityGrouponDetail', params: formHasValue(invitation) })
  }
}
