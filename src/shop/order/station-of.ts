import type { SubOrder } from '@/api/my-order'

/** Where a part of an order is fetched; some services fill in zeros and empty texts for those that are brought. */
export const stationOf = ({ orderCommunityGroupon: point }: SubOrder) =>
  point && (point.lat || point.fullAddress || point.detailAddress) ? point : undefined
