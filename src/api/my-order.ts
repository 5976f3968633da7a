import { minRequest } from '@/utils/request/min-request'
import { loadAfterChanges, loadToShow } from '@/utils/send-in-turn'
import { postWithRetry, sendOnce } from '@/utils/sending'
import { getList, getRecord, requireData, noRecordIfRefused } from './requests'
import type { CollageGroup } from './collage'
import type { SearchGoods } from './search'
import {
  type buyTypes,
  type countDownTypes,
  type deliveryStatuses,
  type deliveryTimeTypes,
  type orderFilterTypes,
  type orderDeliveryMethods,
  type orderSharingOffers,
  type orderPaymentTypes,
  orderSource,
  orderStatus,
  type orderTypes,
  type presellStatus,
  type presellTypes,
  type productSaleTypes,
  type orderCardTypes,
} from './codes/order'
import type { returnTypes } from './codes/return'
import type { CodeOf, Id, ItemPaging, Paging } from './types'

/**
 * Filters orders by their source. `orderSourceList` contains the only source that is wanted. `excludeOrderSourceList`
 * contains the unwanted sources as one text, such as "17,7". At most one of the two is set.
 */
export interface OrderSourceFilter {
  orderSourceList?: Id[]
  excludeOrderSourceList?: string
}

/**
 * Returns the filter for orders from `source`. Without a `source`, returns the filter for the mall's list, which leaves
 * out neighbours' purchases and goods scanned in a store: these have lists of their own.
 */
export const sourceFilter = (source?: number): OrderSourceFilter =>
  source
    ? { orderSourceList: [source] }
    : { excludeOrderSourceList: `${orderSource.neighbourhood},${orderSource.scanAndGo}` }

export interface OrderListQuery extends ItemPaging, OrderSourceFilter {
  /** Names the parts of an order that the response should contain. Always this value. */
  flag: 'fprsci'
  /** Finds only orders in this state. If missing, finds orders in all states. */
  orderStatus?: CodeOf<typeof orderStatus>
  /** Set only in the list of pre-sales that are still to be paid. */
  orderSource?: CodeOf<typeof orderSource>
  /** Always 4 in the list of pre-sales that are still to be paid, otherwise missing. The service may ignore it. */
  leaf?: number
  /** Search text, which is looked for in product names and order numbers. */
  frontKeyword?: string
  /** Values of the chosen filters. The server names these fields in `conditionField`. */
  [field: string]: unknown
}

export interface OrderFilterGroup {
  type: CodeOf<typeof orderFilterTypes>
  /**
   * Name of the field in `OrderListQuery` that takes the chosen value. All filters of type `kinds` must have the same
   * name here.
   */
  conditionField: string
  /**
   * Values from which the member can choose. In filters of type `kinds`, a `conditionValue` may join several values by
   * commas, such as "0,20", which the app sends back as a list.
   */
  conditionDetail: { conditionName: string; conditionValue: Id }[]
}

export interface OrderItem {
  id?: Id
  /** Id of the order line. Sent with later requests about this line, such as a return. */
  soItemId: Id
  orderCode: string
  storeId?: Id
  storeMpId: Id
  /** Id of the product to which the variant belongs. */
  seriesParentId?: Id
  /** Id of the live stream in which the buyer chose the product. */
  liveId?: Id
  productCname?: string
  productPicPath?: string
  /** Text for the variant, such as its colour and size. */
  standard?: string
  /** Price of one piece in yuan. */
  productPriceSale: number
  /** Price of one piece in points. Paid in addition to the price in yuan, or instead of it. */
  productPricePoint?: number
  productItemNum: number
  productItemAmount?: number
  buyType?: CodeOf<typeof buyTypes>
  productSaleType?: CodeOf<typeof productSaleTypes>
  /** Amount refunded for all pieces together, because the price has fallen since the order. */
  differenceAfterAmount?: number
  /**
   * Date and time for which the service was booked. The server must send this field even if `serviceDateTimeStr`
   * replaces it, or else the app shows that no time was chosen.
   */
  serviceTimeStart?: string
  /** New date and time of the service, if the member has changed them. Shown in place of `serviceTimeStart`. */
  serviceDateTimeStr?: string
  /** Latest date for the appointment of a service. */
  expiryTime?: string
  /**
   * Ways in which the goods can be returned now. `availableReturnProductItemNum` is the number of pieces that can still
   * be returned. Without this number, all pieces can be returned.
   */
  supportedReturnTypes?: { type: CodeOf<typeof returnTypes>; availableReturnProductItemNum?: number }[]
  /** `orderStatus.cancelled` if only this line of the order was cancelled. */
  itemStatus?: CodeOf<typeof orderStatus>
}

/** Part of an order that one store sells. */
export interface SubOrder {
  items: OrderItem[]
  storeId?: Id
  storeName?: string
  /** Text about the delivery, such as the delivery method and the agreed time. */
  orderDeliveryMethod?: string
  /** Place at which the goods are picked up, or the service is used. Missing if the goods are delivered. */
  orderCommunityGroupon?: { lat: number; lng: number; detailAddress?: string; fullAddress?: string }
}

export interface OrderPresell {
  status: CodeOf<typeof presellStatus>
  presellType?: CodeOf<typeof presellTypes>
  /** Earliest time at which the balance of the pre-sale can be paid. */
  presellStartTime?: string
  /** Deposit of the pre-sale. */
  firstPayment: number
  /** Balance of the pre-sale. */
  finalPayment: number
  /** Deposit and balance of the pre-sale together. */
  presellTotalPrice?: number
  /** Deposit that the order's page shows. If missing, the page shows `firstPayment`. */
  presellDownPrice?: number
  /**
   * Amount that the deposit takes off the price, which may be more than the deposit itself. If missing, `firstPayment`
   * is taken off.
   */
  presellOffsetPrice?: number
  /** Balance that the order's page shows. If missing, the page shows `finalPayment`. */
  balanceDue?: number
  /**
   * Whether the goods are sent by the day `diliverTime`, or within `deliveryOfAfterPaymentDay` days after the balance
   * is paid.
   */
  deliveryTimeType?: CodeOf<typeof deliveryTimeTypes>
  diliverTime?: string
  deliveryOfAfterPaymentDay?: number
}

/**
 * Parts of an order's price, in yuan and without a sign. `amountSharePackaging` is added to the price. All other
 * amounts are taken off.
 */
interface OrderShareAmount {
  amountSharePackaging?: number
  amountSharePromotion?: number
  amountShareCoupon?: number
  /** Discount by a discount code. */
  orderReferralAmount?: number
  /** Amount in yuan that was paid with points. */
  pmUsedMoney?: number
  /** Amount that was paid with commission. */
  pmPaidByAccount?: number
  /** Amount that was paid from the wallet. */
  extField1?: number
  pmGiftCardAmount?: number
  pickupCardAmount?: number
}

/** Data at the top of an order's page. */
export interface OrderHeader {
  orderStatus: CodeOf<typeof orderStatus>
  orderStatusStr: string
  /**
   * Explanation of the order's state, also shown for cancelled orders. While a return is open, the text explains the
   * return. For an unpaid pre-sale, the page shows this text in place of the amount that is due and the time left to
   * pay.
   */
  statusDescribe?: string
  orderSource: CodeOf<typeof orderSource>
  orderSourceCode?: string
  orderType?: CodeOf<typeof orderTypes>
  orderPaymentType?: CodeOf<typeof orderPaymentTypes>
  /** Amount that is due now. If nothing is due yet, this is the amount of the next payment. */
  currentPaymentAmount?: number
  countDownType?: CodeOf<typeof countDownTypes>
  countDownEndTimeStr?: string
  presell?: Pick<OrderPresell, 'status' | 'presellStartTime'>
  packageCode?: string
  /**
   * Latest state of the parcel `packageCode`. Includes the rider's name and mobile number while a rider is bringing the
   * parcel.
   */
  delivery?: { name?: string; mobile?: string; describe?: string; packageStatusStr?: string }
}

/**
 * Actions that an order can offer. Each is a button, except `canUpdateServiceDate`. The service must not refuse an
 * action only because its button is hidden, since other parts of the app offer payments, returns, reviews and the
 * tracking of parcels, too.
 */
export type OrderOperation =
  | 'canPay'
  /** Pays the deposit of a pre-sale. Replaces `canPay`. */
  | 'canPayBooking'
  /** Pays the balance of a pre-sale. Replaces `canPay`. */
  | 'canPayRemaining'
  | 'canCancel'
  | 'canDelete'
  | 'canConfirmReceive'
  | 'canDelayReceive'
  | 'canQueryShipping'
  /** Shows the codes with which the buyer collects the goods. */
  | 'canViewCoupon'
  /** Shows the gift cards or other cards that were bought. */
  | 'canGetCarmine'
  /** Invites friends to join the buyer's group purchase. */
  | 'canInviteFriend'
  /** Opens the page on which the buyer of a test kit sends in the samples. */
  | 'canCollection'
  /** Opens the page on which the buyer of a test kit reads the reports. */
  | 'canDownloadReport'
  /** Opens the form for a review, like `canImmediatelyEvaluate`. */
  | 'canReview'
  /** Opens the form for a review, like `canReview`. */
  | 'canImmediatelyEvaluate'
  | 'canAfterSale'
  | 'canRequireInvoice'
  | 'canReorderInvoice'
  | 'canShowInvoice'
  /**
   * Puts the products of the order into the cart again. Products that cost points can't be in a cart, so their page
   * opens instead.
   */
  | 'canRecart'
  | 'canUpdateAddress'
  /** Changes the time of a booked service. Shown beside the service. */
  | 'canUpdateServiceDate'

export interface OrderRecord {
  orderCode: string
  /**
   * Code of the joint order with which the balances of several pre-sales are paid together. `getDetailInfo` must accept
   * this code, too. "0" or missing if the order is paid with its own code.
   */
  parentOrderCode?: string
  orderStatus: CodeOf<typeof orderStatus>
  orderSource: CodeOf<typeof orderSource>
  /**
   * Code of the group, if the order is a group purchase. Before the payment, this is the code of the group that the
   * buyer wants to join.
   */
  orderSourceCode?: string
  /** Group of a group purchase. Filled in by the app, which requests the group separately. */
  groupDetail?: CollageGroup
  orderType?: CodeOf<typeof orderTypes>
  /** Id of the store, or of the first one if there are several. */
  storeId: Id
  /** Name of the store. If missing, lists show the names in `orders`. */
  storeName?: string
  /**
   * Amount in yuan that was paid or has to be paid, after all deductions in `orderShareAmount`, such as points, wallet
   * and gift cards. Equal to the checkout's `finalAmount`. For a pre-sale, this is the deposit and the balance
   * together.
   */
  paymentAmount: number
  /** Amount that has to be paid now. For a pre-sale, this is only the deposit, or only the balance. */
  remainPaymentAmount?: number
  /**
   * Number of points used. For products that cost points, this is their price. Other orders can be paid with points in
   * part. `orderSource` tells the two cases apart.
   */
  pmUsedPoints?: number
  presell?: OrderPresell
  /**
   * Actions that the order offers. The one with the lowest `sort` is the main button. The next two are shown beside it,
   * all others under "更多".
   */
  operations: Partial<Record<OrderOperation, { display: boolean; sort: number }>>
  /** Number of pieces in the order. */
  itemsTotalCount: number
  orders: SubOrder[]
  fullGoodReceiverAddress?: string
  goodReceiverName?: string
  goodReceiverMobile?: string
  /** Kind of the cards, if the order consists of cards. */
  vCardType?: CodeOf<typeof orderCardTypes>

  // Fields that only lists of orders contain:
  orderStatusStr?: string
  /**
   * Kind of the countdown. For `toPay`, and for any order with a `presell`, the service cancels the unpaid order at
   * `countDownEndTimeStr`.
   */
  countDownType?: CodeOf<typeof countDownTypes>
  countDownEndTimeStr?: string
  allItems?: OrderItem[]
  deliveryVO?: { deliveryStatus: CodeOf<typeof deliveryStatuses>; deliveryStatusStr?: string; describe?: string }

  // Fields that only the details of a single order contain:
  headerVO?: OrderHeader
  /**
   * Promotions of the order. One of the `orderSharingOffers` means that the buyer can share the order with friends, by
   * the code in `orderCode`. `HermesType.trial` means that the order is an application for a product trial.
   */
  hermesList?: { type: CodeOf<typeof orderSharingOffers>; orderCode: string }[]
  /** Amount for which an invoice can still be requested, after refunds. If 0 or missing, `paymentAmount` is used. */
  invoiceValue?: number
  /** Price of all products before discounts. */
  productAmount?: number
  /** Delivery fee of the order. */
  orderBeforeDeliveryFee?: number
  /**
   * Part of the delivery fee that is refunded if everything that is still unsent is cancelled now. Stores that have
   * already sent something keep their fee.
   */
  orderDeliveryFee?: number
  orderShareAmount?: OrderShareAmount
  /** 0 if nothing has been paid yet, not even a deposit. */
  orderPaymentStatus?: number
  orderPaymentTypeStr?: string
  orderPaymentTimeStr?: string
  orderCreateTimeStr?: string
  orderCancelDateStr?: string
  orderDeliveryMethodId?: CodeOf<typeof orderDeliveryMethods>
  pickupAddressName?: string
  /** `showDelivery` says whether the order includes a delivery. If so, the delivery fee is shown even if it is 0. */
  switches?: { showDelivery?: boolean }
  /**
   * Last date on which any goods of the order can still be returned or exchanged. The key can be any text. The service
   * must not add earlier dates, since the app offers no returns as soon as one of the dates is over.
   */
  latestReturnDates?: Record<string, string>
}

export interface OrderCounts {
  unPay: number
  unDelivery: number
  unReceive: number
  /** Number of order lines that the member can still review. Counts all orders of the member, whatever their source. */
  unEvaluate: number
  /** Number of orders with an open refund or return. Counts all orders of the member, whatever their source. */
  isAfter: number
}

export interface BoughtGoods extends SearchGoods {
  orderCode: string
}

/** Codes that the buyer shows to collect an order. */
export interface OrderCodes {
  /** State of the pickup codes: one of `pickupCodeStates`. If missing, there is a code to show. */
  reasonType?: Id
  /** Purpose of the codes: one of `pickupCodeTypes`. */
  businessType?: Id
  /** Code for collecting the order, if there is only one. Some services leave it out of `list`. */
  verificationCode?: string
  list?: {
    verificationCode: string
    productPicPath?: string
    productCname?: string
    standardStr?: string
    /** Number of pieces that can be collected now. */
    canVerifyNum?: number
    /** Pictures of the goods in a parcel. */
    packageUrl?: string[]
    /** Number of pieces in a parcel. */
    count?: number
  }[]
}

export interface OrderParcel {
  packageCode: string
  productPicPath?: string
  /** Address to which the parcel is sent. Missing if it is the receiver's own address. */
  fullGoodReceiverAddress?: string
}

export interface ParcelTrack {
  /** State of the parcel in a word, such as "运输中". */
  deliveryRemark?: string
  deliveryCompanyName?: string
  deliveryCompanyPhone?: string
  deliveryExpressNbr?: string
  deliveryType?: CodeOf<typeof deliveryStatuses>
  /** Events of the parcel, latest first. `remark` says what has happened. */
  detailVOList?: { remark?: string; logisticsTime?: string }[]
}

/**
 * Positions of the rider and of the delivery address. The map is shown only if both are known. Without `rider`, the
 * goods count as delivered.
 */
export interface RiderPlaces {
  rider?: { lat: number; lng: number }
  destination?: { lat: number; lng: number }
}

export const getOrderList = (data: OrderListQuery) => getList<OrderRecord>('/oms-api/frontapi/myorder/query/list', data)
/** Returns the number of pre-sale orders that are still to be paid. */
export const getPresellCount = () =>
  getRecord<{ count: number; productImageUrl?: string[] }>('/oms-api/frontapi/myorder/count/presell/get', {})
/** Returns the products that the member has paid for. Each product has one row, with the code of its latest order. */
export const getBoughtList = (data: Paging & OrderSourceFilter) =>
  getList<BoughtGoods>('/oms-api/frontapi/myorder/product/bought/list', data)
export const getOrderCount = (source?: number) =>
  getRecord<OrderCounts>('/oms-api/frontapi/myorder/count/get', sourceFilter(source))
/** Returns the filters for the list of orders. */
export const getFilterList = () => getList<OrderFilterGroup>('/oms-api/frontapi/myorder/filtercondtion/list', {})

const recordOf = ({ orderCode }: { orderCode: string }) => `order ${orderCode}`
type OrderQuery = { orderCode: string; flag: 'fdpimcsr' | 'fdpimcsro' }
const loadOrder = (data: OrderQuery) => getRecord<OrderRecord>('/oms-api/frontapi/myorder/detail/get', data)
/**
 * Returns the details of an order. `flag` names the parts that the response should contain. Either of its two values
 * requests all parts that `OrderRecord` describes.
 */
export const getDetailInfo = (data: OrderQuery) => loadAfterChanges(recordOf(data), () => loadOrder(data))
/** Does the same as `getDetailInfo` for pages that only show the order. A change that hangs doesn't hold them up. */
export const getDetailInfoToShow = (data: OrderQuery) => loadToShow(recordOf(data), () => loadOrder(data))
export const getOrderCodeInfo = (data: { orderCode: string }) =>
  getRecord<OrderCodes>('/oms-api/frontapi/myorder/query/code/info', data)

/**
 * Cancels an order. `orderCancelReasonId` is a code of `ORDER_CANCEL_REASON_NEW`, and `orderCsCancelReason` its text.
 * The service must refund money, points and coupons by itself.
 */
export const updateOrderCancel = (data: { orderCode: string; orderCancelReasonId: Id; orderCsCancelReason: string }) =>
  postWithRetry('/oms-api/frontapi/myorder/order/cancel/update', data, { record: recordOf(data) })

const loadOrderOrFail = async (orderCode: string) =>
  (await loadOrder({ orderCode, flag: 'fdpimcsr' }).then(requireData)).data
const { toReceive, received, done } = orderStatus
export const updateOrderConfirm = (data: { orderCode: string }) =>
  sendOnce({
    name: `receipt ${data.orderCode}`,
    resultPage: 'MyOrderList',
    record: recordOf(data),
    send: (options) => minRequest.post('/oms-api/frontapi/myorder/order/confirm/update', data, options),
    async find() {
      const { orderStatus: status, operations } = await loadOrderOrFail(data.orderCode)
      // Goods that are still to be picked up keep the order open after the receipt is confirmed.
      const isLeftOpen = status === toReceive && !operations?.canConfirmReceive?.display
      return status === received || status === done || isLeftOpen
    },
  })
/**
 * Gives the buyer more days to confirm the receipt, once for each order. The service must add the days of the setting
 * `DELAY_RECEIVE_DAYS`, whatever number was sent.
 */
export const getDelayReceive = (data: { orderCode: string; delayReceiveDays: Id }) =>
  sendOnce({
    name: `delay ${data.orderCode}`,
    resultPage: 'MyOrderList',
    record: recordOf(data),
    send: (options) => minRequest.post('/oms-api/frontapi/myorder/delayReceiveDays/update', data, options),
    async find() {
      const { orderStatus: status, operations } = await loadOrderOrFail(data.orderCode)
      return status === toReceive && !operations?.canDelayReceive?.display
    },
  })
/** Deletes an order. Unlike all other calls of the order service, this one takes form data. */
export const postDeleteOrder = ({ orderCode }: { orderCode: string }) =>
  sendOnce({
    name: `orderDelete ${orderCode}`,
    resultPage: 'MyOrderList',
    record: recordOf({ orderCode }),
    send: (options) =>
      minRequest.post('/oms-api/frontapi/myorder/order/delete', { orderCode }, { ...options, contentType: 'fd' }),
    /**
     * Returns whether the order can't be deleted any more, which proves that the deletion has arrived. Some services
     * still return a deleted order.
     */
    async find() {
      const { data } = await loadOrder({ orderCode, flag: 'fdpimcsr' }).catch(noRecordIfRefused)
      return !data?.operations?.canDelete?.display
    },
  })
/** Changes the delivery address of an order. The page shows a refusal in a dialog. */
export const updateAddress = (data: { orderCode: string; addressId: Id }) =>
  postWithRetry('/oms-api/frontapi/myorder/address/update', data, { record: recordOf(data) })
/** Changes the time of a booked service. `serviceDateTime` includes seconds, such as "2026-12-31 09:30:00". */
export const updateServiceDate = (data: { orderCode: string; soItemId: Id; serviceDateTime: string }) =>
  postWithRetry('/oms-api/frontapi/myorder/servicedate/update', data, { record: recordOf(data) })

export const getPackageList = (data: { orderCode: string }) =>
  getList<OrderParcel>('/oms-api/frontapi/myorder/package/list', data)
export const getLogisticsList = (data: { packageCode: string }) =>
  getRecord<ParcelTrack>('/oms-api/frontapi/myorderlogistics/order/logistics/get', data)
/**
 * Returns the positions of the rider and of the delivery address. The app sends this request every few seconds, until a
 * response has no `rider`. After a refusal, the map keeps the last positions.
 */
export const getDriverInfo = (data: { packageCode: string; orderCode: string }) =>
  getRecord<RiderPlaces>('/oms-api/frontapi/myrider/info/get', data)
