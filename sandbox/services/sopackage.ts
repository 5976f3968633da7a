/*
 * Shows the captain of a pickup station the parcels sent there and records their arrival. Each
 * request derives the station from the logged-in member and searches only among that station's
 * parcels, so a code from elsewhere is refused like an unknown one. Lists, single parcels and
 * receipts share this lookup, and whether a parcel has arrived decides its status and whether a
 * delivery time is shown.
 */
import type { SoItemInfo, SopackageInfo } from '@/api/sopackage'
import { needsLogin, pageResponse, refuse, defineServices, type MemberCall } from '../service'
import {
  fullAddressOf,
  captainByMemberId,
  parcelEventsOf,
  hasParcelArrived,
  workingStationOf,
  parcelsForStation,
  storeById,
  markParcelAsArrived,
  timeText,
  totalPieces,
  type OrderLine,
  type StationParcel,
} from '../world'

const parcelItemRow = ({ picture, name, options, price, num }: OrderLine): SoItemInfo => ({
  productPicPath: picture,
  productName: name,
  standard: options,
  productPriceSale: price,
  productItemOutNum: num,
})

/**
 * Returns a parcel as the app shows it to the captain of its pickup station. Buyers are recognised by their pickup
 * codes, so their names are left out.
 */
function parcelRow(parcel: StationParcel, { member }: MemberCall): SopackageInfo {
  // Without a recorded receipt, `arrivesAt` serves as the delivery time, which is shown only once
  // the parcel counts as arrived.
  const { code, storeId, goods, orders, sentAt, arrivesAt, receivedAt = arrivesAt } = parcel
  const store = storeById(storeId)!
  const station = workingStationOf(member.id)!
  const isReceived = hasParcelArrived(parcel)
  // The first event is taken as the latest, and the first order speaks for the whole parcel. An
  // empty list of events would throw below.
  const [latest] = parcelEventsOf(parcel, orders[0])
  const { name } = captainByMemberId(member.id)!
  const address = `${fullAddressOf(station)} ${station.name}`
  return {
    packageCode: code,
    receiveStatus: isReceived ? 2 : 1,
    receiveStatusStr: isReceived ? '已收货' : '待收货',
    productItemNum: totalPieces(goods),
    itemList: goods.map(parcelItemRow),
    deliveryList: [{ deliveryRemark: latest.state, remark: latest.text, logisticsTime: timeText(latest.time) }],
    orderLogisticsTime: timeText(sentAt),
    deliveryTime: isReceived ? timeText(receivedAt) : undefined,
    warehouseName: `${store.name}仓库`,
    warehouseAddress: fullAddressOf(store),
    pickupAddressUserName: name,
    pickupAddressUserMobile: member.mobile,
    pickupAddressDetail: address,
    relevanceOrderCodes: orders.map((order) => order.code),
    fullGoodReceiverAddress: address,
    goodReceiverMobile: member.mobile,
    goodReceiverName: name,
  }
}

const parcelsForOwnStation = ({ member }: MemberCall) => parcelsForStation(workingStationOf(member.id)?.id)

function parcelForOwnStation(call: MemberCall, code: unknown) {
  const parcel = parcelsForOwnStation(call).find((one) => one.code === code)
  if (!parcel) throw refuse('收货单不存在')
  return parcel
}

const servicePath = '/hermes-web/frontapi/mysopackage'

export default defineServices({
  [`GET ${servicePath}/package/list`]: needsLogin((call) => {
    const status = Number(call.query.status ?? 0)
    // Status 0 or none keeps all parcels, 2 keeps those that have arrived, and any other number,
    // such as 1, keeps those still awaited.
    const wanted = parcelsForOwnStation(call).filter((parcel) => !status || hasParcelArrived(parcel) === (status === 2))
    return pageResponse(wanted, call.query, (parcel) => parcelRow(parcel, call))
  }),
  [`GET ${servicePath}/package/get`]: needsLogin((call) =>
    parcelRow(parcelForOwnStation(call, call.query.packageCode), call),
  ),
  [`GET ${servicePath}/item/list`]: needsLogin((call) => {
    // Every row gets the parcel's code as its `id`, so the ids don't tell the lines apart.
    const { code, goods } = parcelForOwnStation(call, call.query.packageCode)
    return pageResponse(goods, call.query, (line) => ({ id: code, ...parcelItemRow(line) }))
  }),
  /** Confirms that parcels have arrived at the station. A second request for the same parcel changes nothing. */
  [`POST ${servicePath}/receive/update`]: needsLogin((call) => {
    const wanted: { packageCode?: string }[] = call.body.soPackageDTOList ?? []
    // All codes are looked up before any parcel is marked. If one of two codes is unknown, the
    // request is refused and neither parcel changes.
    const found = wanted.map(({ packageCode }) => parcelForOwnStation(call, packageCode))
    found.forEach((parcel) => markParcelAsArrived(parcel))
  }),
})
