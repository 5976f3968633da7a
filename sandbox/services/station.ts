import type { MyStations, SelfStation } from '@/api/station'
import { wordsOf } from '../search/find'
import { listOf, needsLogin, pageOf, refuse, services, type Call } from '../service'
import {
  addressOf,
  currentStationOf,
  dropRows,
  grouponOf,
  now,
  orgIdOf,
  serves,
  stationChoices,
  stationFor,
  stationById,
  stations,
  stationsOf,
  type Member,
  type Station,
} from '../world'
import { metresTo, pointOf } from './store/info'

export const stationRow = (station: Station, place: Record<string, any> = {}, member?: Member): SelfStation => {
  const { id, name, logo, street, latitude, longitude, mobile, memberId, isResting } = station
  const { province, city, district } = station.place
  return {
    selfStationId: id,
    id,
    orgId: orgIdOf(station),
    orgName: name,
    logo,
    detailAddress: street,
    province: province.name,
    city: city.name,
    region: district.name,
    provinceCode: province.code,
    cityCode: city.code,
    regionCode: district.code,
    lat: latitude,
    lng: longitude,
    location: [longitude, latitude],
    distance: metresTo(station, place),
    businessStatus: isResting ? 0 : 1,
    joinCommunityGroupon: 1,
    contactMobile: mobile,
    captainStation: memberId && memberId === member?.id ? 1 : 0,
  }
}

/** Whether it hands out the goods of the activity that is asked for, if any. */
const isWanted = (hermesId: unknown) => (station: Station) => {
  const groupon = grouponOf(hermesId)
  return !hermesId || (!!groupon && serves(station, groupon))
}

/** With a radius in km only those around, the nearest first. */
function findStations({ body, member }: Call) {
  const { hermesId, keyword, radius } = body
  const metres = (station: Station) => metresTo(station, body) ?? 0
  const found = stations()
    .filter(isWanted(hermesId))
    .filter((station) => !radius || metres(station) <= Number(radius) * 1000)
    .filter((station) => wordsOf(keyword).every((word) => (station.name + addressOf(station)).includes(word)))
    .toSorted((a, b) => metres(a) - metres(b))
  return {
    selfStationList: pageOf(found, body).rows.map((station) => stationRow(station, body, member)),
    totalCount: found.length,
  }
}

export default services({
  'GET /hermes-web/frontapi/mystation/station/get': ({ query, member }): MyStations => {
    const current = currentStationOf(member?.id)
    const isFit = isWanted(query.hermesId)
    const earlier = stationsOf(member?.id).filter(({ id }) => id !== current?.id)
    return {
      currentStation: current && isFit(current) ? stationRow(current, query, member) : undefined,
      historyStations: earlier.filter(isFit).map((station) => stationRow(station, query, member)),
    }
  },
  'GET /hermes-web/frontapi/mystation/hermes/get': ({ query, member }) => {
    const groupon = grouponOf(query.hermesId)
    const station = groupon && stationFor(groupon, member?.id, pointOf(query))
    return station && stationRow(station, query, member)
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
