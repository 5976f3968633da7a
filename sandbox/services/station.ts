import type { MyStations, SelfStation } from '@/api/station'
import { listOf, needsLogin, refuse, services } from '../service'
import {
  campaignOf,
  distance,
  dropRows,
  nearbyStores,
  now,
  stationChoices,
  storeOf,
  type Member,
  type Station,
} from '../world'

/** Parcels are picked up at the shops nearby. */
export const stationRow = ({ id, name, logo, place, street, latitude, longitude }: Station): SelfStation => ({
  selfStationId: id,
  id,
  orgId: id,
  orgName: name,
  logo,
  detailAddress: street,
  province: place.province.name,
  city: place.city.name,
  region: place.district.name,
  provinceCode: place.province.code,
  cityCode: place.city.code,
  regionCode: place.district.code,
  lat: latitude,
  lng: longitude,
  location: [longitude, latitude],
  businessStatus: 1,
  joinCommunityGroupon: 1,
})

/** The latest first. */
const chosenBy = (member?: Member) =>
  stationChoices
    .filter(({ memberId }) => memberId === member?.id)
    .toSorted((a, b) => b.chosenAt - a.chosenAt)
    .map(({ stationId }) => storeOf(stationId)!)

export default services({
  'GET /hermes-web/frontapi/mystation/station/get': ({ query, member }): MyStations => {
    const place = { latitude: Number(query.latitude), longitude: Number(query.longitude) }
    const [current, ...earlier] = chosenBy(member).map((store) => ({
      ...stationRow(store),
      distance: place.latitude ? Math.round(distance(store, place) * 1000) : undefined,
    }))
    return { currentStation: current, historyStations: earlier }
  },
  'GET /hermes-web/frontapi/mystation/hermes/get': ({ query }) =>
    campaignOf(query.hermesId)?.type === 2900 ? stationRow(nearbyStores[0]) : undefined,

  'POST /hermes-web/frontapi/mystation/station/update': needsLogin(({ body, member }) => {
    const station = nearbyStores.find(({ id }) => id === Number(body.selfStationId))
    if (!station) throw refuse('该自提点已停止服务')
    dropRows(stationChoices, (row) => row.memberId === member.id && row.stationId === station.id)
    stationChoices.push({ memberId: member.id, stationId: station.id, chosenAt: now() })
  }),
  'POST /hermes-web/frontapi/mystation/station/delete': needsLogin(({ body, member }) => {
    const ids = listOf(body.ids).map(Number)
    dropRows(stationChoices, (row) => row.memberId === member.id && ids.includes(row.stationId))
  }),
})
