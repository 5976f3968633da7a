import type { SubOrder } from '@/api/my-order'

/**
 * Returns the station where a part of an order is picked up, or `undefined` if the part is delivered. For delivered
 * parts, some services send a station that contains only zeros and empty texts.
 */
export const pickupStationOf = ({ orderCommunityGroupon: station }: SubOrder) =>
  station && (station.lat || station.fullAddress || station.detailAddress) ? station : undefined
