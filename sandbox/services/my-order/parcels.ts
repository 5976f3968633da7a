/*
 * Answers where the parcels of an order are: the list of parcels, the tracking of one and the
 * position of its rider. Tracking and rider go through accessibleParcel, which finds the parcel
 * and an order the member may see it for, while the list starts from the member's own order.
 * nextParcelFields gives other code a summary of one parcel, built from the same events as the
 * tracking.
 */
import type { OrderHeader, OrderParcel, OrderRecord, ParcelTrack, RiderPlaces } from '@/api/my-order'
import { deliveryStatuses } from '@/api/codes/order'
import { ownOrder } from '../own-order'
import { needsLogin, refuse, defineServices, type MemberCall } from '../../service'
import {
  parcelEventsOf,
  hasParcelArrived,
  workingStationOf,
  orderByCode,
  ordersOf,
  parcelByCode,
  parcels,
  parcelsOf,
  findSubOrder,
  riderAndDestinationOf,
  timeText,
  type Order,
} from '../../world'

/**
 * Returns the fields of an order about the parcel that arrives next. If all parcels have arrived, the fields are about
 * the last parcel.
 */
export function nextParcelFields(
  order: Order,
): Pick<OrderHeader, 'packageCode' | 'delivery'> & Pick<OrderRecord, 'deliveryVO'> {
  const parcels = parcelsOf(order).toSorted((a, b) => a.arrivesAt - b.arrivesAt)
  // With arrivals at 5 and 9 o'clock, the parcel of 9 is chosen from 5 o'clock on, and stays
  // chosen after it has arrived too. An order without parcels gives no fields.
  const parcel = parcels.find((parcel) => !hasParcelArrived(parcel)) ?? parcels.at(-1)
  if (!parcel) return {}
  // The first event is the newest. There must be at least one, even for a parcel sent later than
  // the clock shows.
  const [{ state, text }] = parcelEventsOf(parcel, order)
  // The courier's details are given only while a rider is on the way.
  const rider = parcel.isByRider && !hasParcelArrived(parcel) ? parcel.courier : undefined
  return {
    packageCode: parcel.code,
    delivery: { ...rider, describe: text, packageStatusStr: state },
    deliveryVO: {
      deliveryStatus: hasParcelArrived(parcel) ? deliveryStatuses.signed : 2,
      deliveryStatusStr: state,
      describe: text,
    },
  }
}

/**
 * Returns a parcel of the member's own order, or one for the pickup station that the member runs. Any other parcel is
 * refused like a missing one, so that nobody learns which codes exist.
 */
function accessibleParcel({ query, member }: MemberCall) {
  const parcel = parcelByCode(query.packageCode)
  // Rows of several orders can share a parcel code, so all rows are searched, not just the one
  // found by parcelByCode.
  const isOrderOfParcel = ({ code }: Order) =>
    parcels.some((row) => row.code === parcel?.code && row.orderCode === code)
  // Without the first check, a parcel without a station would match a member without one, as
  // undefined equals undefined.
  const isForOwnStation = !!parcel?.stationId && parcel.stationId === workingStationOf(member.id)?.id
  const order = isForOwnStation ? orderByCode(parcel.orderCode) : ordersOf(member.id).find(isOrderOfParcel)
  if (!parcel || !order) throw refuse('包裹不存在')
  return { parcel, order }
}

function parcelTrackOf(call: MemberCall): ParcelTrack {
  const { parcel, order } = accessibleParcel(call)
  const events = parcelEventsOf(parcel, order)
  return {
    deliveryRemark: events[0].state,
    deliveryCompanyName: parcel.carrier,
    deliveryExpressNbr: parcel.waybill,
    deliveryCompanyPhone: parcel.courier.mobile,
    deliveryType: hasParcelArrived(parcel) ? deliveryStatuses.signed : 2,
    detailVOList: events.map(({ text, time }) => ({ remark: text, logisticsTime: timeText(time) })),
  }
}

export default defineServices({
  'GET /oms-api/frontapi/myorder/package/list': needsLogin((call): OrderParcel[] => {
    const order = ownOrder(call, call.query.orderCode)
    return parcelsOf(order).map(({ code, lineIds, storeId }) => {
      const { pickupPoint } = findSubOrder(order, storeId)
      // The parcel is shown with the picture of its first line, so it must have at least one line,
      // and that line must belong to the order.
      return {
        packageCode: code,
        productPicPath: order.lines.find(({ id }) => id === lineIds[0])!.picture,
        fullGoodReceiverAddress: pickupPoint && `${pickupPoint.address} ${pickupPoint.name}`,
      }
    })
  }),
  'GET /oms-api/frontapi/myorderlogistics/order/logistics/get': needsLogin(parcelTrackOf),
  'GET /oms-api/frontapi/myrider/info/get': needsLogin((call): RiderPlaces => {
    const { parcel, order } = accessibleParcel(call)
    return riderAndDestinationOf(parcel, order) ?? {}
  }),
})
