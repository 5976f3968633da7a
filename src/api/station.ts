import { withDefaults } from '@/utils/with-defaults'
import { sameId } from '@/utils/same-id'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { postWithRetry } from '@/utils/sending'
import { withDistrict } from '@/utils/with-district'
import { getRecord } from './requests'
import type { businessStatuses } from './codes/store'
import type { CodeOf, Id } from './types'

export interface StationFace {
  orgName: string
  logo?: string
  /** Address of the station without province, city and district. */
  detailAddress?: string
  /** Distance in metres from the place in the request. */
  distance?: number
  businessStatus?: CodeOf<typeof businessStatuses>
  contactMobile?: string
  /** Whether the station belongs to the member, who is then its captain. */
  captainStation?: boolean | number
}

/** A pickup station. Goods that are picked up there have the prices and the stock of the station's region. */
export interface SelfStation extends StationFace {
  selfStationId: Id
  /**
   * Another id of the station. Promotions refer to their stations by this id, and so do the requests with which
   * captains give up their station.
   */
  orgId?: Id
  province?: string
  city?: string
  region?: string
  provinceCode?: Id
  cityCode?: Id
  regionCode?: Id
  lat?: number
  lng?: number
  /**
   * Whether the station takes part in neighbours' purchases. If false or missing, the member can't choose the station
   * from the list of their earlier stations.
   */
  joinCommunityGroupon?: boolean | number
}

/** A pickup station in the result of a search. */
export interface FoundStation extends StationFace {
  /** Id of the station. Other records call it `selfStationId`. */
  id: Id
  /** Longitude and latitude, in this order. */
  location?: [number, number]
}

export interface MyStations {
  currentStation?: SelfStation | null
  historyStations: SelfStation[]
}

/** Returns the station, or `undefined` if there is none. Some services send zeros in this case. */
const stationIfSet = (station?: SelfStation | null): SelfStation | undefined =>
  station?.selfStationId ? withDistrict(station) : undefined

/**
 * Removes the current station from the list of earlier stations, where some services repeat it. Other services send no
 * such list at all.
 */
function separateStations({ historyStations = [], ...data }: MyStations): MyStations {
  const currentStation = stationIfSet(data.currentStation)
  const isNotCurrent = ({ selfStationId }: SelfStation) => !sameId(selfStationId, currentStation?.selfStationId)
  return { currentStation, historyStations: historyStations.filter(isNotCurrent) }
}

/**
 * Returns the member's current pickup station and the earlier ones. The current station is the one last set by
 * `myStationSet`. With `hermesId`, returns only stations that take part in this promotion.
 */
export const myStationGet = (data: { latitude?: number; longitude?: number; hermesId?: Id }) =>
  loadAfterChanges('station', () => getRecord<MyStations>('/hermes-web/frontapi/mystation/station/get', data))
    .then(withDefaults<MyStations>({ historyStations: [] }))
    .then(({ data, ...response }) => ({ ...response, data: separateStations(data) }))
export const myStationSet = (data: { selfStationId: Id }) =>
  postWithRetry('/hermes-web/frontapi/mystation/station/update', data, { record: 'station' })
export const myStationDelete = (data: { ids: Id[] }) =>
  postWithRetry('/hermes-web/frontapi/mystation/station/delete', data, { record: 'station' })
/**
 * Returns an open pickup station that hands out the goods of a promotion: the member's current station if possible, or
 * else the nearest one to the place in the request.
 */
export const stationHermesGet = (data: { hermesId: Id; latitude?: number; longitude?: number }) =>
  loadAfterChanges('station', () => getRecord<SelfStation>('/hermes-web/frontapi/mystation/hermes/get', data)).then(
    ({ data, ...response }) => ({
      ...response,
      data: stationIfSet(data),
    }),
  )
