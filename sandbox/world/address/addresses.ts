import { placeOfDistrict, placeNameOf, regionByCode } from './regions'
import { table } from '../tools/table'

export interface Address {
  id: number
  memberId: number
  /**
   * Whether this is only a contact for orders that are picked up. A contact has a name and a number, but no address.
   */
  isPickup?: boolean
  userName: string
  /** Title of the person. 0: not given, 1: 先生 (Mr), 2: 女士 (Ms). */
  sex: number
  mobile: string
  /** Code of the district. */
  regionCode?: number
  detailAddress: string
  label: string
  isDefault: boolean
  /**
   * Latitude of the place that the member has picked on the map. Missing if none was picked, or if the address was
   * changed by hand since.
   */
  latitude?: number
  /** Longitude of the place that the member has picked on the map. */
  longitude?: number
}

const demoFields = { memberId: 10001, sex: 2, userName: '小满', mobile: '13800000000', isDefault: false }

export const addresses = table<Address>('addresses', () => [
  {
    ...demoFields,
    id: 1,
    regionCode: 310115,
    detailAddress: '世纪大道100号12楼',
    label: '公司',
    isDefault: true,
    latitude: 31.2356,
    longitude: 121.5065,
  },
  { ...demoFields, id: 2, regionCode: 310104, detailAddress: '天平路320弄6号502室', label: '家' },
  {
    ...demoFields,
    id: 3,
    userName: '林建国',
    sex: 1,
    mobile: '13700001111',
    regionCode: 330106,
    detailAddress: '文二路391号西湖花园3幢1单元201室',
    label: '爸妈家',
  },
  {
    ...demoFields,
    id: 4,
    isPickup: true,
    userName: '陈知远',
    sex: 1,
    mobile: '13912345678',
    detailAddress: '',
    label: '',
    isDefault: true,
  },
])

/**
 * Returns the member's addresses, or the contacts for pickup if `isPickup`. The default comes first, then the newest.
 */
export const addressesOf = (memberId: number, isPickup = false) =>
  addresses
    .filter((address) => address.memberId === memberId && !!address.isPickup === isPickup)
    .toSorted((a, b) => Number(b.isDefault) - Number(a.isDefault) || b.id - a.id)

/**
 * Returns the copy of an address that an order keeps, since the member may change the address later. Without a place
 * picked on the map, the copy has the coordinates of the district.
 */
export function receiverOf({ userName, mobile, regionCode, detailAddress, latitude, longitude }: Address) {
  const district = regionByCode(regionCode)
  const [middle] = district?.points ?? []
  return {
    name: userName,
    mobile,
    address: (district ? placeNameOf(placeOfDistrict(district)) : '') + detailAddress,
    latitude: latitude ?? middle?.[0],
    longitude: longitude ?? middle?.[1],
  }
}
