import { businessStatuses } from '@/api/codes/store'
import { myStationGet, stationHermesGet, type SelfStation } from '@/api/station'
import type { Id, PositionInfo } from '@/api/types'

/** Where the member picks up now, also while it rests. */
export const currentStation = async ({ latitude, longitude }: PositionInfo = {}, hermesId?: Id) =>
  (await myStationGet({ latitude, longitude, hermesId })).data?.currentStation ?? undefined

const isOpen = ({ businessStatus }: SelfStation) => businessStatus !== businessStatuses.resting

/** Where they get goods now, of an activity if it is named: the checkout will name the same station. */
export async function openStation({ latitude, longitude }: PositionInfo, hermesId?: Id) {
  const own = await currentStation({ latitude, longitude }, hermesId)
  if (own && isOpen(own)) return own
  return hermesId ? ((await stationHermesGet({ latitude, longitude, hermesId })).data ?? undefined) : undefined
}
