import { businessStatuses } from '@/api/codes/store'
import type { FoundStation, MyStations, SelfStation } from '@/api/station'
import { wordsOf } from './search/find'
import { listOf, needsLogin, defineAlternatives, pageOf, refuse, services, type Call } from '../service'
import {
  addressOf,
  currentStationOf,
  dropRows,
  grouponOf,
  now,
  serves,
  stationChoices,
  stationFor,
  stationById,
  stations,
  stationsOf,
  type Station,
} from '../world'
import { metresTo, pointOf } from './store/info'

const stationSummaryOf = ({ name, logo, street }: Station) => ({ orgName: name, logo, detailAddress: street })

export function stationAddress(station: Station) {
  const { province, city, district } = station.place
  return {
    selfStationId: station.id,
    ...stationSummaryOf(station),
    province: province.name,
    city: city.name,
    region: district.name,
    provinceCode: province.code,
    cityCode: city.code,
    regionCode: district.code,
    lat: station.latitude,
    lng: station.longitude,
  }
}

const stateOf = (station: Station, { body, query, member }: Call) => ({
  distance: metresTo(station, { ...query, ...body }),
  businessStatus: station.isResting ? businessStatuses.resting : businessStatuses.open,
  contactMobile: station.mobile,
  captainStation: station.memberId && station.memberId === member?.id ? 1 : 0,
})

const ownRow = (station: Station, call: Call): SelfStation => ({
  ...stationAddress(station),
  ...stateOf(station, call),
  joinCommunityGroupon: 1,
})
const foundRow = (station: Station, call: Call): FoundStation => ({
  id: station.id,
  ...stationSummaryOf(station),
  ...stateOf(station, call),
  location: [station.longitude, station.latitude],
})

/**
 * Returns a test for stations that hand out the goods of this neighbours' purchase. If the request names none, all
 * stations pass.
 */
const isWanted = (hermesId: unknown) => (station: Station) => {
  const groupon = grouponOf(hermesId)
  return !hermesId || (!!groupon && serves(station, groupon))
}

/** Returns the stations that match a search, the nearest first. `radius` limits the distance in km. */
function findStations(call: Call) {
  const { body } = call
  const { hermesId, keyword, radius } = body
  const metres = (station: Station) => metresTo(station, body) ?? 0
  const found = stations()
    .filter(isWanted(hermesId))
    .filter((station) => !radius || metres(station) <= Number(radius) * 1000)
    .filter((station) => wordsOf(keyword).every((word) => (station.name + addressOf(station)).includes(word)))
    .toSorted((a, b) => metres(a) - metres(b))
  return {
    selfStationList: pageOf(found, body).rows.map((station) => foundRow(station, call)),
    totalCount: found.length,
  }
}

const noStation = { selfStationId: 0, orgName: '', detailAddress: '', lat: 0, lng: 0, distance: 0, businessStatus: 0 }

export const alternatives = defineAlternatives({
  'GET /hermes-web/frontapi/mystation/station/get'({ data }: { data: MyStations }) {
    if (data.currentStation) {
      delete data.currentStation.regionCode
      data.historyStations.unshift(data.currentStation)
    } else data.currentStation = noStation
  },
  'GET /hermes-web/frontapi/mystation/hermes/get': (response) => ({ ...response, data: response.data ?? noStation }),
})

export default services({
  'GET /hermes-web/frontapi/mystation/station/get': (call): MyStations => {
    const { query, member } = call
    const current = currentStationOf(member?.id)
    const isFit = isWanted(query.hermesId)
    const earlier = stationsOf(member?.id).filter(({ id }) => id !== current?.id)
    return {
      currentStation: current && isFit(current) ? ownRow(current, call) : undefined,
      historyStations: earlier.filter(isFit).map((station) => ownRow(station, call)),
    }
  },
  'GET /hermes-web/frontapi/mystation/hermes/get': (call) => {
    const { query, member } = call
    const groupon = grouponOf(query.hermesId)
    const station = groupon && stationFor(groupon, member?.id, pointOf(query))
    return station && ownRow(station, call)
  },
  'POST /search/frontapi/selfStation/list': findStations,

  'POST /hermes-web/frontapi/mystation/station/update': needsLogin(({ body, member }) => {
    const station = stationById(body.selfStationId)
    if (!station || station.isResting) throw refuse('该自提点已停止服务')
    dropRows(stationChoices, (row) => row.memberId === member.id && row.stationId === station.id)
    stationChoices.push({ memberId: member.id, stationId: station.id, chosenAt: now() })
  }),
  'POST /hermes-web/frontapi/mystation/station/delete': needsLogin(({ body, member }) => {
    const ids = listOf(body.ids).map(Number)
    dropRows(stationChoices, (row) => row.memberId === member.id && ids.includes(row.stationId))
  }),
})
