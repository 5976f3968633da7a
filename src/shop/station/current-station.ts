import { businessStatuses } from '@/api/codes/store'
import { myStationGet, stationHermesGet, type SelfStation } from '@/api/station'
import type { Id, PositionInfo } from '@/api/types'

/**
 * Returns the station that the member has chosen for picking up goods, even if it is closed at the moment. With
 * `hermesId`, the id of a promotion, the station is returned only if it takes part in this promotion.
 */
export const loadChosenStation = async ({ latitude, longitude }: PositionInfo = {}, hermesId?: Id) =>
  (await myStationGet({ latitude, longitude, hermesId })).data?.currentStation ?? undefined

const isStationOpen = ({ businessStatus }: SelfStation) => businessStatus !== businessStatuses.resting

/**
 * Returns the station where the member can pick up goods now. This is the member's own station or, if that is missing
 * or closed, another station of the promotion `hermesId`. Without `hermesId`, no other station is searched, and the
 * result may be `undefined`. The checkout suggests the same station.
 */
export async function loadOpenStation({ latitude, longitude }: PositionInfo, hermesId?: Id) {
  const own = await loadChosenStation({ latitude, longitude }, hermesId)
  if (own && isStationOpen(own)) return own
  return hermesId ? ((await stationHermesGet({ latitude, longitude, hermesId })).data ?? undefined) : undefined
}
