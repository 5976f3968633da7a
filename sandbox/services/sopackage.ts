import type { SoItemInfo, SopackageInfo } from '@/api/sopackage'
import { needsLogin, paged, refuse, services, type MemberCall } from '../service'
import {
  addressOf,
  captainOf,
  eventsOf,
  hasArrived,
  workingStationOf,
  parcelsFor,
  storeOf,
  markParcelAsArrived,
  timeText,
  totalNum,
  type OrderLine,
  type StationParcel,
} from '../world'

const itemOf = ({ picture, name, options, price, num }: OrderLine): SoItemInfo => ({
  productPicPath: picture,
  productName: name,
  standard: options,
  productPriceSale: price,
  productItemOutNum: num,
})

/**
 * Returns a parcel for the captain who runs its pickup station. The buyers aren't named: they are recognised by their
 * pickup codes.
 */
function parcelRow(parcel: StationParcel, { member }: MemberCall): SopackageInfo {
  const { code, storeId, goods, orders, sentAt, arrivesAt, receivedAt = arrivesAt } = parcel
  const store = storeOf(storeId)!
  const station = workingStationOf(member.id)!
  const isReceived = hasArrived(parcel)
  const [latest] = eventsOf(parcel, orders[0])
  const { name } = captainOf(member.id)!
  const address = `${addressOf(station)} ${station.name}`
  return {
    packageCode: code,
    receiveStatus: isReceived ? 2 : 1,
    receiveStatusStr: isReceived ? '已收货' : '待收货',
    productItemNum: totalNum(goods),
    itemList: goods.map(itemOf),
    deliveryList: [{ deliveryRemark: latest.state, remark: latest.text, logisticsTime: timeText(latest.time) }],
    orderLogisticsTime: timeText(sentAt),
    deliveryTime: isReceived ? timeText(receivedAt) : undefined,
    warehouseName: `${store.name}仓库`,
    warehouseAddress: addressOf(store),
    pickupAddressUserName: name,
    pickupAddressUserMobile: member.mobile,
    pickupAddressDetail: address,
    relevanceOrderCodes: orders.map((order) => order.code),
    fullGoodReceiverAddress: address,
    goodReceiverMobile: member.mobile,
    goodReceiverName: name,
  }
}

const ownParcels = ({ member }: MemberCall) => parcelsFor(workingStationOf(member.id)?.id)

function ownParcel(call: MemberCall, code: unknown) {
  const parcel = ownParcels(call).find((one) => one.code === code)
  if (!parcel) throw refuse('收货单不存在')
  return parcel
}

const path = '/hermes-web/frontapi/mysopackage'

export default services({
  [`GET ${path}/package/list`]: needsLogin((call) => {
    const status = Number(call.query.status ?? 0)
    const wanted = ownParcels(call).filter((parcel) => !status || hasArrived(parcel) === (status === 2))
    return paged(wanted, call.query, (parcel) => parcelRow(parcel, call))
  }),
  [`GET ${path}/package/get`]: needsLogin((call) => parcelRow(ownParcel(call, call.query.packageCode), call)),
  [`GET ${path}/item/list`]: needsLogin((call) => {
    const { code, goods } = ownParcel(call, call.query.packageCode)
    return paged(goods, call.query, (line) => ({ id: code, ...itemOf(line) }))
  }),
  /** Confirms that parcels have arrived at the station. A second request for the same parcel changes nothing. */
  [`POST ${path}/receive/update`]: needsLogin((call) => {
    const wanted: { packageCode?: string }[] = call.body.soPackageDTOList ?? []
    const found = wanted.map(({ packageCode }) => ownParcel(call, packageCode))
    found.forEach((parcel) => markParcelAsArrived(parcel))
  }),
})
