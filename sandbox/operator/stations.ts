/*
 * Moves goods to buyers who collect them. `stationParcelsSection` covers the way to a station:
 * orders that wait are shipped together, and the parcels then stay listed until they are marked as
 * arrived. `pickupCodesSection` covers the last step, where pieces that are ready are handed out.
 * The state lives in the world's orders and parcels, so an action in one table can change what the
 * other shows.
 */
import {
  sumUpSentGoods,
  handOutPieces,
  hasParcelArrived,
  memberName,
  ordersToShipToStation,
  parcelsForStation,
  findOrCreatePickupCodes,
  orders,
  linesToCollect,
  subOrderOfLine,
  pieceCountsOf,
  shipOrdersToStation,
  storeById,
  allStations,
  markParcelAsArrived,
  type OrderLine,
} from '../world'
import type { Section } from './section'

const productNamesText = (lines: OrderLine[]) => lines.map(({ name, num }) => `${name} ×${num}`).join('、')

/** Parcels that the staff can send to pickup stations, and parcels that are on their way there. */
export const stationParcelsSection: Section = {
  title: '自提点包裹',
  rows: () =>
    allStations().flatMap((station) => {
      const waiting = ordersToShipToStation(station)
      // One row stands for all waiting orders of the station, since they are shipped with one
      // button.
      const toShip = {
        id: `station-${station.id}`,
        cells: {
          自提点: station.name,
          包裹: `${waiting.length} 笔订单`,
          商品: productNamesText(sumUpSentGoods(waiting.map((order) => ({ order })))),
          状态: '待发货',
        },
        actions: { 发货: () => shipOrdersToStation(station) } as Record<string, () => void>,
      }
      const sent = parcelsForStation(station.id)
        .filter((parcel) => !hasParcelArrived(parcel))
        .map((parcel) => ({
          id: parcel.code,
          cells: { 自提点: station.name, 包裹: parcel.code, 商品: productNamesText(parcel.goods), 状态: '运输中' },
          actions: { 签收: () => markParcelAsArrived(parcel) },
        }))
      // The row for shipping comes first and is left out if no order waits.
      return [...(waiting.length ? [toShip] : []), ...sent]
    }),
}

/**
 * Pickup codes of goods that buyers collect in stores or at stations. The button hands the goods out, as if the buyer
 * had shown the code.
 */
export const pickupCodesSection: Section = {
  title: '核销码',
  // Orders with nothing to collect are dropped first, so `findOrCreatePickupCodes` isn't called
  // for them.
  rows: () =>
    orders
      .filter((order) => linesToCollect(order).length)
      .flatMap((order) =>
        findOrCreatePickupCodes(order).map(({ code, lineIds }) => {
          const lines = order.lines.filter(({ id }) => lineIds.includes(id))
          // Keeps the lines that have pieces here and counts only those pieces. A line of 3 with 2
          // here is shown and handed out as 2. If nothing is here, the cell says so and the button
          // is hidden.
          const pieces = lines.map((line) => ({ line, num: pieceCountsOf(order, line).here })).filter(({ num }) => num)
          // The first line stands for all lines of the code when the place is looked up, so a code
          // needs at least one line of the order.
          const { pickupPoint, storeId } = subOrderOfLine(order, lines[0])
          return {
            id: code,
            cells: {
              核销码: code,
              会员: memberName(order.memberId),
              地点: pickupPoint?.name ?? storeById(storeId)!.name,
              待核销: productNamesText(pieces.map(({ line, num }) => ({ ...line, num }))) || '未到货',
            },
            actions: { 核销: pieces.length ? () => handOutPieces(order, pieces) : undefined },
          }
        }),
      ),
}
