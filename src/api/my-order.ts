import { orderStatus } from '@/api/order-status'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { postAgain, sendOnce } from '@/utils/sending'
import { getList, getRecord, orFail, refusedIsNone } from './ask'
import type { CollageGroup } from './collage'
import type { SearchGoods } from './search'
import type { Id, ItemPaging, Paging } from './types'

/** Either the one source that a page is about, or the sources that it leaves out, as one text ("17,7"). */
export interface OrderSourceFilter {
  orderSourceList?: Id[]
  excludeOrderSourceList?: string
}

export interface OrderListQuery extends ItemPaging, OrderSourceFilter {
  /** The parts of an order that the server fills in. */
  flag: string
  orderStatus?: Id
  orderSource?: number
  leaf?: number
  frontKeyword?: string
  /** The filter's fields are named by the server (`conditionField`). */
  [field: string]: unknown
}

export interface OrderFilterGroup {
  /** 1 and 2 times, 3 kinds of orders. */
  type: number
  conditionField: string
  conditionDetail?: { conditionName?: string; conditionValue: Id }[]
}

export interface OrderItem {
  id?: Id
  soItemId: Id
  orderCode: string
  storeId?: Id
  storeMpId: Id
  /** The product that a variant belongs to. */
  seriesParentId?: Id
  /** The live in which it was seen. */
  liveId?: Id
  productCname?: string
  productPicPath?: string
  standard?: string
  productPriceSale: number
  productPricePoint?: number
  productItemNum: number
  productItemAmount?: number
  /** 5 = bought as an add-on. */
  buyType?: number
  /** 4 = a gift. */
  productSaleType?: number
  differenceAfterAmount?: number
  serviceTimeStart?: string
  serviceDateTimeStr?: string
  expiryTime?: string
  /** 1 and 2 refund, 3 return, 4 exchange. */
  supportedReturnTypes?: { type: number; availableReturnProductItemNum?: number }[]
  itemStatus?: number
}

export interface SubOrder {
  items: OrderItem[]
  storeId?: Id
  storeName?: string
  orderDeliveryMethod?: string
  orderCommunityGroupon?: { lat: number; lng: number; detailAddress?: string; fullAddress?: string }
}

export interface OrderPresell {
  /** One of `presellStatus`, or more than `paid`. */
  status: number
  /** 1 = deposit and balance. */
  presellType?: number
  presellStartTime?: string
  firstPayment?: number
  finalPayment?: number
  presellTotalPrice?: number
  presellDownPrice?: number
  presellOffsetPrice?: number
  balanceDue?: number
  /** 1 = ships on `diliverTime`, else within `deliveryOfAfterPaymentDay` days of the balance. */
  deliveryTimeType?: number
  diliverTime?: string
  deliveryOfAfterPaymentDay?: number
}

interface OrderShareAmount {
  amountSharePackaging?: number
  amountSharePromotion?: number
  amountShareCoupon?: number
  orderReferralAmount?: number
  pmUsedMoney?: number
  pmPaidByAccount?: number
  /** Paid from the wallet. */
  extField1?: number
  pmGiftCardAmount?: number
  pickupCardAmount?: number
}

export interface OrderHeader {
  orderStatus: number
  orderStatusStr?: string
  statusDescribe?: string
  orderSource: number
  orderSourceCode?: string
  orderType?: number
  /** 2 = can't be paid in the app. */
  orderPaymentType?: number
  currentPaymentAmount?: number
  countDownType?: number
  countDownEndTimeStr?: string
  presell?: Pick<OrderPresell, 'status' | 'presellStartTime'>
  packageCode?: string
  delivery?: { name?: string; mobile?: string; describe?: string; packageStatusStr?: string }
}

export interface OrderRecord {
  orderCode: string
  /** The order that this one is paid with, when several were merged. */
  parentOrderCode?: string
  /** One of `orderStatus`. */
  orderStatus: number
  /** One of `orderSource`. */
  orderSource: number
  /** The group's code, for group buying. */
  orderSourceCode?: string
  /** That group, once the app has asked for it. */
  groupDetail?: CollageGroup
  orderType?: number
  storeId: Id
  storeName?: string
  paymentAmount: number
  remainPaymentAmount?: number
  /** Beside points goods, whose price they are, others may be paid with them in part: `pointsPrice`. */
  pmUsedPoints?: number
  presell?: OrderPresell
  /** Which buttons the order has; the higher `sort` comes first. */
  operations?: Record<string, { display: boolean; sort: number }>
  itemsTotalCount: number
  orders: SubOrder[]
  fullGoodReceiverAddress?: string
  goodReceiverName?: string
  goodReceiverMobile?: string
  vCardType?: number

  // From here on only in lists.
  orderStatusStr?: string
  /** 0 = `countDownEndTimeStr` is when the payment must have come. */
  countDownType?: number
  countDownEndTimeStr?: string
  allItems?: OrderItem[]
  deliveryVO?: { deliveryStatus: number; deliveryStatusStr?: string; describe?: string }

  // From here on only in the detail.
  headerVO?: OrderHeader
  hermesList?: { type: number; orderCode: string }[]
  /** What an invoice can still be asked for, where the service tells: refunds are taken off. */
  invoiceValue?: number
  productAmount?: number
  orderBeforeDeliveryFee?: number
  orderDeliveryFee?: number
  orderShareAmount?: OrderShareAmount
  /** 0 = not paid. */
  orderPaymentStatus?: number
  orderPaymentTypeStr?: string
  orderPaymentTimeStr?: string
  orderCreateTimeStr?: string
  orderCancelDateStr?: string
  /** 22 = by rider, 50 = collected in the store. */
  orderDeliveryMethodId?: number
  pickupAddressName?: string
  switches?: { showDelivery?: boolean }
  latestReturnDates?: Record<string, string>
}

export interface OrderCounts {
  unPay: number
  unDelivery: number
  unReceive: number
  unEvaluate: number
  /** Refunds and after-sales. */
  isAfter: number
}

export interface BoughtGoods extends SearchGoods {
  orderCode: string
}

/** What the shopper shows when collecting an order. */
export interface OrderCodes {
  /** 0 there is something to collect, 1 not yet, else all has been collected. */
  reasonType?: Id
  /** 4: the code is a parcel's, else that of some goods. */
  businessType?: Id
  /** The only one, which some services don't list. */
  verificationCode?: string
  list?: {
    verificationCode: string
    productPicPath?: string
    productCname?: string
    standardStr?: string
    canVerifyNum?: number
    packageUrl?: string[]
    count?: number
  }[]
}

export interface OrderParcel {
  packageCode: string
  productPicPath?: string
  /** Where it goes, if not to the receiver's own address. */
  fullGoodReceiverAddress?: string
}

export interface ParcelTrack {
  deliveryRemark?: string
  deliveryCompanyName?: string
  deliveryCompanyPhone?: string
  deliveryExpressNbr?: string
  /** 3 = delivered. */
  deliveryType?: number
  /** Newest first. */
  detailVOList?: { remark?: string; logisticsTime?: string }[]
}

/** Without them there is no map. */
export interface RiderPlaces {
  rider?: { lat: number; lng: number }
  destination?: { lat: number; lng: number }
}

export const getOrderList = (data: OrderListQuery) => getList<OrderRecord>('/oms-api/frontapi/myorder/query/list', data)
/** Pre-sale orders whose balance is due. */
export const getPresellCount = () =>
  getRecord<{ count: number; productImageUrl?: string[] }>('/oms-api/frontapi/myorder/count/presell/get', {}, quietly)
export const getBoughtList = (data: Paging & OrderSourceFilter) =>
  getList<BoughtGoods>('/oms-api/frontapi/myorder/product/bought/list', data)
export const getOrderCount = (data: OrderSourceFilter) =>
  getRecord<OrderCounts>('/oms-api/frontapi/myorder/count/get', data, quietly)
/** What the orders can be filtered by. */
export const getFilterList = () =>
  getList<OrderFilterGroup>('/oms-api/frontapi/myorder/filtercondtion/list', {}, quietly)
export const getDetailInfo = (data: { orderCode: string; flag: string }, options?: RequestOptions) =>
  getRecord<OrderRecord>('/oms-api/frontapi/myorder/detail/get', data, options)
/** What the shopper shows when collecting an order. */
export const getOrderCodeInfo = (data: { orderCode: string }) =>
  getRecord<OrderCodes>('/oms-api/frontapi/myorder/query/code/info', data)

export const updateOrderCancel = (data: { orderCode: string; orderCancelReasonId: Id; orderCsCancelReason: string }) =>
  postAgain('/oms-api/frontapi/myorder/order/cancel/update', data)

/** An order's state is the server's word on what was done to it. */
const askState = (orderCode: string) => getDetailInfo({ orderCode, flag: 'fdpimcsr' })
const stateOf = async (orderCode: string) => (await askState(orderCode).then(orFail)).data
const { toReceive, received, done } = orderStatus
export const updateOrderConfirm = (data: { orderCode: string }) =>
  sendOnce({
    name: `receipt ${data.orderCode}`,
    place: 'MyOrderList',
    send: () => minRequest.post('/oms-api/frontapi/myorder/order/confirm/update', data),
    async find() {
      const { orderStatus: status, operations } = await stateOf(data.orderCode)
      // Goods that are still to be fetched keep the order open.
      const isLeftOpen = status === toReceive && !operations?.canConfirmReceive?.display
      return status === received || status === done || isLeftOpen
    },
  })
/** Gives the shopper more days to confirm the receipt, once. */
export const getDelayReceive = (data: { orderCode: string; delayReceiveDays: Id }) =>
  sendOnce({
    name: `delay ${data.orderCode}`,
    place: 'MyOrderList',
    send: () => minRequest.post('/oms-api/frontapi/myorder/delayReceiveDays/update', data),
    async find() {
      const { orderStatus: status, operations } = await stateOf(data.orderCode)
      return status === toReceive && !operations?.canDelayReceive?.display
    },
  })
/** The only call of this service that takes a form. */
export const postDeleteOrder = ({ orderCode }: { orderCode: string }) =>
  sendOnce({
    name: `orderDelete ${orderCode}`,
    place: 'MyOrderList',
    send: () => minRequest.post('/oms-api/frontapi/myorder/order/delete', { orderCode }, { contentType: 'fd' }),
    /** A deleted one may still be told, but can't be deleted any more. */
    async find() {
      const { data } = await askState(orderCode).catch(refusedIsNone)
      return !data?.operations?.canDelete?.display
    },
  })
/** The page explains a refusal in a dialog. */
export const updateAddress = (data: { orderCode: string; addressId: Id }) =>
  postAgain('/oms-api/frontapi/myorder/address/update', data, quietly)
export const updateServiceDate = (data: { orderCode: string; soItemId: Id; serviceDateTime: string }) =>
  postAgain('/oms-api/frontapi/myorder/servicedate/update', data)

export const getPackageList = (data: { orderCode: string }) =>
  getList<OrderParcel>('/oms-api/frontapi/myorder/package/list', data)
export const getLogisticsList = (data: { packageCode: string }) =>
  getRecord<ParcelTrack>('/oms-api/frontapi/myorderlogistics/order/logistics/get', data)
/** Asked every few seconds: a refusal takes nothing from the map. */
export const getDriverInfo = (data: { packageCode: string; orderCode: string }) =>
  getRecord<RiderPlaces>('/oms-api/frontapi/myrider/info/get', data, quietly)
