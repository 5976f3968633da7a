import { myStationGet, stationHermesGet } from '@/api/station'
import type { Id, PositionInfo } from '@/api/types'

/** Where the member picks up now. One that rests is none. */
export async function currentStation({ latitude, longitude }: PositionInfo = {}, hermesId?: Id) {
  const { currentStation: station } = (await myStationGet({ latitude, longitude, hermesId })).data ?? {}
  return station && station.businessStatus !== 0 ? station : undefined
}

/** Where they get the goods of an activity: the checkout will name the same station. */
export async function stationOfActivity({ latitude, longitude }: PositionInfo, hermesId: Id) {
  const own = await currentStation({ latitude, longitude }, hermesId)
  return own ?? (await stationHermesGet({ latitude, longitude, hermesId })).data ?? undefined
}
