import { HermesType } from '@/api/codes/promotion'
import { logoPictureUrl } from '../../pictures/picture-urls'
import { distanceInKm, type Place } from '../address/regions'
import { captainStations } from '../member/captains'
import { nearbyStores } from '../store/stores'
import type { Groupon } from '../promotion/groupons'
import { table } from '../tools/table'
import { placesAround } from './map-places'

/** Pickup station for the goods of neighbours' purchases. */
export interface Station {
  /** Id of the station, which the app calls `selfStationId`. */
  id: number
  /**
   * Id of the shop or household that runs the station. Neighbours' purchases name their stations by this id. Captains'
   * stations lack the field, so use `stationOrgIdOf`.
   */
  orgId?: number
  name: string
  logo: string
  mobile?: string
  latitude: number
  longitude: number
  place: Place
  street: string
  /** Member id of the captain who runs the station. Missing for the retailer's stations. */
  memberId?: number
  /** Whether the station takes no new orders for now. */
  isResting?: boolean
}

const [shop] = nearbyStores
/** Buildings that accept parcels for their neighbours. All are near the first store that delivers by rider. */
const parcelHouses = placesAround(shop.latitude, shop.longitude, 3)
  .filter(({ kind }) => ['花园', '家园', '公寓', '超市'].includes(kind))
  .slice(0, 18)

/** Pickup stations of the retailer. Stations that members run as captains are stored with the captains. */
const retailerStations = table<Station>('stations', () => [
  ...nearbyStores.map(({ id, name, logo, latitude, longitude, place, street }, index) => ({
    id: 7001 + index,
    orgId: id,
    name,
    logo,
    mobile: '021-60001234',
    latitude,
    longitude,
    place,
    street,
  })),
  ...parcelHouses.map(({ title, address, latitude, longitude, place }, index) => ({
    id: 7101 + index,
    orgId: 8101 + index,
    name: `${title}自提点`,
    logo: logoPictureUrl(title[0], 'fresh'),
    mobile: `021-6000${2001 + index}`,
    latitude,
    longitude,
    place,
    street: address.slice(address.indexOf(place.district.name) + place.district.name.length),
    isResting: index === 4,
  })),
])

export const allStations = () => [...retailerStations, ...captainStations()]
export const stationById = (id: unknown) => allStations().find((station) => station.id === Number(id))
export const stationOrgIdOf = ({ id, orgId = 6000 + id }: Station) => orgId

export const stationChoices = table<{ memberId: number; stationId: number; chosenAt: number }>(
  'station-choices',
  () => [],
)

/** Returns the stations that the member has chosen, latest choice first. */
export const chosenStationsOf = (memberId?: number) =>
  stationChoices
    .filter((choice) => choice.memberId === memberId)
    .toSorted((a, b) => b.chosenAt - a.chosenAt)
    .flatMap(({ stationId }) => stationById(stationId) ?? [])

/** Returns the station that the member has chosen last, even if it is closed at the moment. */
export const lastChosenStationOf = (memberId?: number) => chosenStationsOf(memberId).at(0)

export const takesPartInGroupon = ({ memberId }: Station, { subType, isForShops }: Groupon) =>
  subType === HermesType.communityPickup && !(isForShops && memberId)

export const canPickUpAtStation = (station: Station, groupon: Groupon) =>
  !station.isResting && takesPartInGroupon(station, groupon)

/**
 * Returns the station at which a member picks up the goods of a neighbours' purchase: the chosen station if it takes
 * part in this purchase, or else the participating station nearest to `place`.
 */
export function pickupStationFor(groupon: Groupon, memberId?: number, place?: Pick<Station, 'latitude' | 'longitude'>) {
  const current = lastChosenStationOf(memberId)
  if (current && canPickUpAtStation(current, groupon)) return current
  const distanceToStation = (station: Station) => (place ? distanceInKm(station, place) : 0)
  return allStations()
    .filter((station) => canPickUpAtStation(station, groupon))
    .toSorted((a, b) => distanceToStation(a) - distanceToStation(b))
    .at(0)
}
