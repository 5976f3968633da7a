/*
 * Finds pickup stations for the app and remembers the ones that a member has chosen. Rows combine
 * a station's address with fields that depend on the viewer, such as the distance. Choices are
 * kept in the shared `stationChoices` rows, from which the current station and the earlier ones
 * are read. Where a request names a neighbours' purchase, only stations that take part in it are
 * offered.
 */
import { businessStatuses } from '@/api/codes/store'
import type { FoundStation, MyStations, SelfStation } from '@/api/station'
import { searchWordsOf } from './search/find'
import { toList, needsLogin, defineAlternatives, paginate, refuse, defineServices, type Call } from '../service'
import {
  fullAddressOf,
  lastChosenStationOf,
  dropRows,
  grouponById,
  now,
  takesPartInGroupon,
  stationChoices,
  pickupStationFor,
  stationById,
  allStations,
  chosenStationsOf,
  type Station,
} from '../world'
import { metresTo, coordinatesOf } from './store/info'

const stationSummaryOf = ({ name, logo, street }: Station) => ({ orgName: name, logo, detailAddress: street })

export function stationAddressFields(station: Station) {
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

/**
 * Merges query and body, so it works for GET and POST; the body wins if both name a field. The
 * check of `station.memberId` keeps a guest from counting as captain of a station without a
 * member, where undefined would equal undefined.
 */
const stationFieldsForViewer = (station: Station, { body, query, member }: Call) => ({
  distance: metresTo(station, { ...query, ...body }),
  businessStatus: station.isResting ? businessStatuses.resting : businessStatuses.open,
  contactMobile: station.mobile,
  captainStation: station.memberId && station.memberId === member?.id ? 1 : 0,
})

const selfStationRow = (station: Station, call: Call): SelfStation => ({
  ...stationAddressFields(station),
  ...stationFieldsForViewer(station, call),
  joinCommunityGroupon: 1,
})
const foundStationRow = (station: Station, call: Call): FoundStation => ({
  id: station.id,
  ...stationSummaryOf(station),
  ...stationFieldsForViewer(station, call),
  location: [station.longitude, station.latitude],
})

/**
 * Returns a filter for the stations that hand out the goods of a neighbours' purchase. If the request names no
 * purchase, all stations pass.
 */
const makeGrouponFilter = (hermesId: unknown) => (station: Station) => {
  // An id that matches no purchase lets no station pass, unlike a missing id.
  const groupon = grouponById(hermesId)
  return !hermesId || (!!groupon && takesPartInGroupon(station, groupon))
}

/** Returns the stations that match a search, the nearest first. `radius` limits the distance in km. */
function searchStations(call: Call) {
  const { body } = call
  const { hermesId, keyword, radius } = body
  // If no distance can be calculated, it counts as 0, so the station passes every radius and sorts
  // first.
  const distanceOf = (station: Station) => metresTo(station, body) ?? 0
  // A radius of 3 means at most 3000 metres, while 0 or none sets no limit. A station must contain
  // every search word in its name or address.
  const found = allStations()
    .filter(makeGrouponFilter(hermesId))
    .filter((station) => !radius || distanceOf(station) <= Number(radius) * 1000)
    .filter((station) => searchWordsOf(keyword).every((word) => (station.name + fullAddressOf(station)).includes(word)))
    .toSorted((a, b) => distanceOf(a) - distanceOf(b))
  // Only the requested page is turned into rows, but `totalCount` counts all matches.
  return {
    selfStationList: paginate(found, body).rows.map((station) => foundStationRow(station, call)),
    totalCount: found.length,
  }
}

/**
 * Stands in for a missing station in the alternative responses. The object is shared, so it must
 * not be changed in place.
 */
const noStation = { selfStationId: 0, orgName: '', detailAddress: '', lat: 0, lng: 0, distance: 0, businessStatus: 0 }

export const alternatives = defineAlternatives({
  'GET /hermes-web/frontapi/mystation/station/get'({ data }: { data: MyStations }) {
    if (data.currentStation) {
      delete data.currentStation.regionCode
      // The same object becomes both the current station and the first earlier one, so both lack
      // the region code.
      data.historyStations.unshift(data.currentStation)
    } else data.currentStation = noStation
  },
  'GET /hermes-web/frontapi/mystation/hermes/get': (response) => ({ ...response, data: response.data ?? noStation }),
})

export default defineServices({
  'GET /hermes-web/frontapi/mystation/station/get': (call): MyStations => {
    const { query, member } = call
    const current = lastChosenStationOf(member?.id)
    const servesGroupon = makeGrouponFilter(query.hermesId)
    // The current station is removed before the purchase is considered. If it doesn't take part,
    // it therefore appears in neither field.
    const earlier = chosenStationsOf(member?.id).filter(({ id }) => id !== current?.id)
    return {
      currentStation: current && servesGroupon(current) ? selfStationRow(current, call) : undefined,
      historyStations: earlier.filter(servesGroupon).map((station) => selfStationRow(station, call)),
    }
  },
  'GET /hermes-web/frontapi/mystation/hermes/get': (call) => {
    const { query, member } = call
    const groupon = grouponById(query.hermesId)
    // For an unknown purchase, no station is looked for and the response has no data.
    const station = groupon && pickupStationFor(groupon, member?.id, coordinatesOf(query))
    return station && selfStationRow(station, call)
  },
  'POST /search/frontapi/selfStation/list': searchStations,

  'POST /hermes-web/frontapi/mystation/station/update': needsLogin(({ body, member }) => {
    const station = stationById(body.selfStationId)
    if (!station || station.isResting) throw refuse('该自提点已停止服务')
    // Dropping the old choice first leaves one row per member and station, with the time of the
    // latest choice.
    dropRows(stationChoices, (row) => row.memberId === member.id && row.stationId === station.id)
    stationChoices.push({ memberId: member.id, stationId: station.id, chosenAt: now() })
  }),
  'POST /hermes-web/frontapi/mystation/station/delete': needsLogin(({ body, member }) => {
    // The ids become numbers because `includes` compares strictly: '5' would not match a station
    // id of 5.
    const ids = toList(body.ids).map(Number)
    dropRows(stationChoices, (row) => row.memberId === member.id && ids.includes(row.stationId))
  }),
})
