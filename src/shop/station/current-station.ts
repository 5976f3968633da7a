import { businessStatuses } from '@/api/codes/store'
import { myStationGet, stationHermesGet, type SelfStation } from '@/api/station'
import type { Id, PositionInfo } from '@/api/types'

/**
 * Returns the station that the member has chosen for picking up goods, even if it is closed at the moment. With
 * `hermesId`, the station must take part in this promotion.
 */
export const loadChosenStation = async ({ latitude, longitude }: PositionInfo = {}, hermesId?: Id) =>
  (await myStationGet({ latitude, longitude, hermesId })).data?.currentStation ?? undefined

const isStationOpen = ({ businessStatus }: SelfStation) => businessStatus !== businessStatuses.resting

/**
 * Returns the station where the member can pick up goods now: the chosen one or, if it is missing or closed, another
 * station of the promotion `hermesId`. The checkout suggests the same station.
 */
export async function loadOpenStation({ latitude, longitude }: PositionInfo, hermesId?: Id) {
  const own = await loadChosenStation({ latitude, longitude }, hermesId)
  if (own && isStationOpen(own)) return own
  return hermesId ? ((await stationHermesGet({ latitude, longitude, hermesId })).data ?? undefined) : undefined
}
