import { orNone } from '@/utils/or-none'
import { sameId } from '@/utils/same-id'
import { postAgain } from '@/utils/sending'
import { withRegion } from '@/utils/with-region'
import { getRecord } from './ask'
import type { businessStatuses } from './codes/store'
import type { CodeOf, Id } from './types'

export interface StationFace {
  orgName: string
  logo?: string
  /** Without its regions. */
  detailAddress?: string
  /** In metres. */
  distance?: number
  businessStatus?: CodeOf<typeof businessStatuses>
  contactMobile?: string
  /** The member's own, as a captain. */
  captainStation?: boolean | number
}

/** A pickup station. What is picked up there has the prices and the stock of its region. */
export interface SelfStation extends StationFace {
  selfStationId: Id
  /** Another id of the station, by which activities name theirs and a captain closes their own. */
  orgId?: Id
  province?: string
  city?: string
  region?: string
  provinceCode?: Id
  cityCode?: Id
  regionCode?: Id
  lat?: number
  lng?: number
  /** Without it an earlier station can't be chosen again. */
  joinCommunityGroupon?: boolean | number
}

/** As the station search answers it. */
export interface FoundStation extends StationFace {
  /** Its `selfStationId`. */
  id: Id
  /** Longitude first. */
  location?: [number, number]
}

export interface MyStations {
  currentStation?: SelfStation | null
  historyStations: SelfStation[]
}

/** Where there is none, some services fill in zeros. */
const stationIn = (given?: SelfStation | null): SelfStation | undefined =>
  given?.selfStationId ? withRegion(given) : undefined

/** Some services tell the current one among the earlier, too, and others no earlier ones at all. */
function ownStations({ historyStations = [], ...data }: MyStations): MyStations {
  const currentStation = stationIn(data.currentStation)
  const isEarlier = ({ selfStationId }: SelfStation) => !sameId(selfStationId, currentStation?.selfStationId)
  return { currentStation, historyStations: historyStations.filter(isEarlier) }
}

/** The current one is that of the last `myStationSet`. With `hermesId` only the stations of that activity. */
export const myStationGet = (data: { latitude?: number; longitude?: number; hermesId?: Id }) =>
  getRecord<MyStations>('/hermes-web/frontapi/mystation/station/get', data)
    .then(orNone<MyStations>({ historyStations: [] }))
    .then(({ data, ...reply }) => ({ ...reply, data: ownStations(data) }))
export const myStationSet = (data: { selfStationId: Id }) =>
  postAgain('/hermes-web/frontapi/mystation/station/update', data)
export const myStationDelete = (data: { ids: Id[] }) => postAgain('/hermes-web/frontapi/mystation/station/delete', data)
/** The nearest station that serves the activity, for a member who has none. */
export const stationHermesGet = (data: { hermesId: Id; latitude?: number; longitude?: number }) =>
  getRecord<SelfStation>('/hermes-web/frontapi/mystation/hermes/get', data).then(({ data, ...reply }) => ({
    ...reply,
    data: stationIn(data),
  }))
