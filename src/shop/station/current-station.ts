import { myStationGet, type SelfStation } from '@/api/station'
import type { PositionInfo } from '@/api/types'

/** Where the member picks up now. One that rests is none. */
export async function currentStation({ latitude, longitude }: PositionInfo = {}): Promise<SelfStation | undefined> {
  const { currentStation: station } = (await myStationGet({ latitude, longitude })).data ?? {}
  return station && station.businessStatus !== 0 ? station : undefined
}
