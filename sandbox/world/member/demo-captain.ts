/*
 * Provides the demo captain's member id and pickup station, whose region is looked up from the
 * station's own coordinates.
 */
import { productPictureUrl } from '../../pictures/picture-urls'
import { placeAt } from '../address/regions'

const [latitude, longitude] = [31.2412, 121.5078]

export const demoCaptainStation = {
  id: 3001,
  name: '滨江花园自提点',
  logo: productPictureUrl('🏡', 'fresh', 2),
  place: placeAt(latitude, longitude),
  street: '浦城路99弄6号楼102室',
  latitude,
  longitude,
}
export const demoCaptainId = 10002
