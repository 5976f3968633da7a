import { minRequest } from '@/utils/request/min-request'
import { postAgain, sendOnce } from '@/utils/sending'
import { getList, getRecord, orFail, refusedIsNone } from './ask'
import type { CollageGroup } from './collage'
import type { SearchGoods } from './search'
import {
  type buyTypes,
  type countDownTypes,
  type deliveryStatuses,
  type deliveryTimeTypes,
  type filterTypes,
  type orderDeliveryMethods,
  type orderOffers,
  type orderPaymentTypes,
  orderSource,
  orderStatus,
  type orderTypes,
  type presellStatus,
  type presellTypes,
  type productSaleTypes,
  type vCardTypes,
} from './codes/order'
import type { returnTypes } from './codes/return'
import type { CodeOf, Id, ItemPaging, Paging } from './types'

/** Either the one source that a page is about, or the sources that it leaves out, as one text ("17,7"). */
export interface OrderSourceFilter {
  orderSourceList?: Id[]
  excludeOrderSourceList?: string
}

/** Neighbours' and scanned orders have lists of their own; the mall's shows all others. */
export const sourceFilter = (source?: number): OrderSourceFilter =>
  source
    ? { orderSourceList: [source] }
    : { excludeOrderSourceList: `${orderSource.neighbourhood},${orderSource.scanAndGo}` }

export interface OrderListQuery extends ItemPaging, OrderSourceFilter {
  /** The parts of an order that are wanted: always these. */
  flag: 'fprsci'
  /** None for all orders. */
  orderStatus?: CodeOf<typeof orderStatus>
  /** Pre-sales that are still to be paid are asked for by it, with a `leaf` of 4, which may be ignored. */
  orderSource?: CodeOf<typeof orderSource>
  leaf?: number
  /** In names of goods and numbers of orders. */
  frontKeyword?: string
  /** The filter's fields are named by the server (`conditionField`). */
  [field: string]: unknown
}

export interface OrderFilterGroup {
  type: CodeOf<typeof filterTypes>
  /** The field of `OrderListQuery` in which the chosen value comes back. */
  conditionField: string
  /** A value may be several, joined by commas: "0,20". They come back as a list. */
  conditionDetail: { conditionName: string; conditionValue: Id }[]
}

export interface OrderItem {
  id?: Id
  /** The line of the order, by which its goods are returned. */
  soItemId: Id
  orderCode: string
  storeId?: Id
  storeMpId: Id
  /** The product that a variant belongs to. */
  seriesParentId?: Id
  /** The live in whose room it was chosen. */
  liveId?: Id
  productCname?: string
  productPicPath?: string
  /** Which variant it is, in words. */
  standard?: string
  /** For one piece; in points beside or instead of money. */
  productPriceSale: number
  productPricePoint?: number
  productItemNum: number
  productItemAmount?: number
  buyType?: CodeOf<typeof buyTypes>
  productSaleType?: CodeOf<typeof productSaleTypes>
  /** Paid back for all pieces, because the price has fallen since. */
  differenceAfterAmount?: number
  /** For when a service was booked, with the day, and what the member has changed that to. */
  serviceTimeStart?: string
  serviceDateTimeStr?: string
  /** Until when it can be had. */
  expiryTime?: string
  /** The ways in which it can be returned now, each with the pieces that are left for it: without a number all. */
  supportedReturnTypes?: { type: CodeOf<typeof returnTypes>; availableReturnProductItemNum?: number }[]
  /** `orderStatus.cancelled` where this line alone was. */
  itemStatus?: CodeOf<typeof orderStatus>
}

/** What one store sells of an order. */
export interface SubOrder {
  items: OrderItem[]
  storeId?: Id
  storeName?: string
  /** In words. */
  orderDeliveryMethod?: string
  /** Where it is fetched. */
  orderCommunityGroupon?: { lat: number; lng: number; detailAddress?: string; fullAddress?: string }
}

export interface OrderPresell {
  status: CodeOf<typeof presellStatus>
  presellType?: CodeOf<typeof presellTypes>
  /** From when on the balance can be paid. */
  presellStartTime?: string
  /** The deposit, the balance, and what both come to. */
  firstPayment: number
  finalPayment: number
  presellTotalPrice?: number
  /** The deposit once more, what it takes off the price, and the balance: the steps on the order's page. */
  presellDownPrice?: number
  presellOffsetPrice?: number
  balanceDue?: number
  /** The days are `deliveryOfAfterPaymentDay`. */
  deliveryTimeType?: CodeOf<typeof deliveryTimeTypes>
  diliverTime?: string
  deliveryOfAfterPaymentDay?: number
}

/** In yuan and without a sign: the packaging is added, all else is taken off. */
interface OrderShareAmount {
  amountSharePackaging?: number
  amountSharePromotion?: number
  amountShareCoupon?: number
  /** By a discount code. */
  orderReferralAmount?: number
  /** Paid with points, with commission and from the wallet. */
  pmUsedMoney?: number
  pmPaidByAccount?: number
  extField1?: number
  pmGiftCardAmount?: number
  pickupCardAmount?: number
}

/** What stands above all on the order's page. */
export interface OrderHeader {
  orderStatus: CodeOf<typeof orderStatus>
  orderStatusStr: string
  /** More about the state, also once it is cancelled. As long as a return is open: that, and where to follow it. */
  statusDescribe?: string
  orderSource: CodeOf<typeof orderSource>
  orderSourceCode?: string
  orderType?: CodeOf<typeof orderTypes>
  orderPaymentType?: CodeOf<typeof orderPaymentTypes>
  /** What is due now, or next. */
  currentPaymentAmount?: number
  countDownType?: CodeOf<typeof countDownTypes>
  countDownEndTimeStr?: string
  presell?: Pick<OrderPresell, 'status' | 'presellStartTime'>
  packageCode?: string
  /** The latest of the parcel `packageCode`; with the rider's name and number as long as one brings it. */
  delivery?: { name?: string; mobile?: string; describe?: string; packageStatusStr?: string }
}

/** Each but `canUpdateServiceDate` is a button, and what isn't displayed can't be done. */
export type OrderOperation =
  | 'canPay'
  /** In its place for a pre-sale: the deposit, and what is left. */
  | 'canPayBooking'
  | 'canPayRemaining'
  | 'canCancel'
  | 'canDelete'
  | 'canConfirmReceive'
  | 'canDelayReceive'
  | 'canQueryShipping'
  /** Shows the codes by which goods are collected. */
  | 'canViewCoupon'
  /** Shows the cards that were bought. */
  | 'canGetCarmine'
  /** To the group that buys together. */
  | 'canInviteFriend'
  /** Of a test kit: sends the samples in, and reads the reports. */
  | 'canCollection'
  | 'canDownloadReport'
  /** Both open the review. */
  | 'canReview'
  | 'canImmediatelyEvaluate'
  | 'canAfterSale'
  | 'canRequireInvoice'
  | 'canReorderInvoice'
  | 'canShowInvoice'
  /** Buys the same again: by the cart, where each of the goods can also go alone, or for points on their own page. */
  | 'canRecart'
  | 'canUpdateAddress'
  /** Another time for a service, beside its goods. */
  | 'canUpdateServiceDate'

export interface OrderRecord {
  orderCode: string
  /**
   * The order by which the balances of several pre-sales are paid together: `getDetailInfo` is asked for it, too. "0" or
   * nothing: none. All other orders are paid by their own code.
   */
  parentOrderCode?: string
  orderStatus: CodeOf<typeof orderStatus>
  orderSource: CodeOf<typeof orderSource>
  /** The group's code, for group buying: before the payment that of the group which is to be joined. */
  orderSourceCode?: string
  /** That group, once the app has asked for it. */
  groupDetail?: CollageGroup
  orderType?: CodeOf<typeof orderTypes>
  /** Of several stores the first. Without a `storeName` lists show those in `orders`. */
  storeId: Id
  storeName?: string
  /**
   * The amount in money that was paid or has to be paid, after everything in `orderShareAmount`: also after points, wallet and
   * gift cards. It equals the checkout's `finalAmount`. A pre-sale's amount is its deposit and balance together.
   */
  paymentAmount: number
  /** The part of `paymentAmount` that is still to be paid. */
  remainPaymentAmount?: number
  /** How many points. Beside points goods, whose price they are, others may be paid with them in part: `pointsPrice`. */
  pmUsedPoints?: number
  presell?: OrderPresell
  /** The lowest `sort` is the main button, the next two stand beside it, and all others under "更多". */
  operations: Partial<Record<OrderOperation, { display: boolean; sort: number }>>
  /** Pieces. */
  itemsTotalCount: number
  orders: SubOrder[]
  fullGoodReceiverAddress?: string
  goodReceiverName?: string
  goodReceiverMobile?: string
  /** Of bought cards. */
  vCardType?: CodeOf<typeof vCardTypes>

  // From here on only in lists.
  orderStatusStr?: string
  /** `toPay`, or with a `presell`: at the `countDownEndTimeStr` the service cancels what isn't paid. */
  countDownType?: CodeOf<typeof countDownTypes>
  countDownEndTimeStr?: string
  allItems?: OrderItem[]
  deliveryVO?: { deliveryStatus: CodeOf<typeof deliveryStatuses>; deliveryStatusStr?: string; describe?: string }

  // From here on only in the detail.
  headerVO?: OrderHeader
  /** For what it can be shared, and the code that is shared then. */
  hermesList?: { type: CodeOf<typeof orderOffers>; orderCode: string }[]
  /** What an invoice can still be asked for, where the service tells: refunds are taken off. */
  invoiceValue?: number
  /** The goods before anything is taken off. */
  productAmount?: number
  /** The freight, and what of it comes back if all that is still unsent is given up now: who has sent something keeps theirs. */
  orderBeforeDeliveryFee?: number
  orderDeliveryFee?: number
  orderShareAmount?: OrderShareAmount
  /** 0: nothing was paid, no deposit either. */
  orderPaymentStatus?: number
  orderPaymentTypeStr?: string
  orderPaymentTimeStr?: string
  orderCreateTimeStr?: string
  orderCancelDateStr?: string
  orderDeliveryMethodId?: CodeOf<typeof orderDeliveryMethods>
  pickupAddressName?: string
  /** Whether a delivery belongs to it: then the freight is told even if it is 0. */
  switches?: { showDelivery?: boolean }
  /** Once one of them is over, nothing of the order can be returned. Their names don't matter. */
  latestReturnDates?: Record<string, string>
}

export interface OrderCounts {
  unPay: number
  unDelivery: number
  unReceive: number
  unEvaluate: number
  /** Refunds and after-sales that are still open. */
  isAfter: number
}

export interface BoughtGoods extends SearchGoods {
  orderCode: string
}

/** What the shopper shows when collecting an order. */
export interface OrderCodes {
  /** One of `pickupCodeStates`; nothing, if there is a code to show. */
  reasonType?: Id
  /** One of `pickupCodeTypes`. */
  businessType?: Id
  /** The only one, which some services don't list. */
  verificationCode?: string
  list?: {
    verificationCode: string
    productPicPath?: string
    productCname?: string
    standardStr?: string
    /** Pieces of some goods that can be collected now. */
    canVerifyNum?: number
    /** Pictures of a parcel's goods, and how many pieces it holds. */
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
  /** The state in a word, such as "运输中". The `remark` of an event tells what has happened. */
  deliveryRemark?: string
  deliveryCompanyName?: string
  deliveryCompanyPhone?: string
  deliveryExpressNbr?: string
  deliveryType?: CodeOf<typeof deliveryStatuses>
  /** Newest first. */
  detailVOList?: { remark?: string; logisticsTime?: string }[]
}

/** Without them there is no map. */
export interface RiderPlaces {
  rider?: { lat: number; lng: number }
  destination?: { lat: number; lng: number }
}

export const getOrderList = (data: OrderListQuery) => getList<OrderRecord>('/oms-api/frontapi/myorder/query/list', data)
/** Pre-sale orders that are still to be paid. */
export const getPresellCount = () =>
  getRecord<{ count: number; productImageUrl?: string[] }>('/oms-api/frontapi/myorder/count/presell/get', {})
/** One row for each product that was paid for, with the latest of its orders. */
export const getBoughtList = (data: Paging & OrderSourceFilter) =>
  getList<BoughtGoods>('/oms-api/frontapi/myorder/product/bought/list', data)
export const getOrderCount = (source?: number) =>
  getRecord<OrderCounts>('/oms-api/frontapi/myorder/count/get', sourceFilter(source))
/** What the orders can be filtered by. */
export const getFilterList = () => getList<OrderFilterGroup>('/oms-api/frontapi/myorder/filtercondtion/list', {})
/** `flag` names the parts of an order that are wanted: all that `OrderRecord` tells of a detail. */
export const getDetailInfo = (data: { orderCode: string; flag: 'fdpimcsr' | 'fdpimcsro' }) =>
  getRecord<OrderRecord>('/oms-api/frontapi/myorder/detail/get', data)
export const getOrderCodeInfo = (data: { orderCode: string }) =>
  getRecord<OrderCodes>('/oms-api/frontapi/myorder/query/code/info', data)

/**
 * The reason is a code of `ORDER_CANCEL_REASON_NEW`, with its text. Money, points and coupons go back without being asked
 * for.
 */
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
/** Gives the shopper more days to confirm the receipt, once: as many as `DELAY_RECEIVE_DAYS` says, whatever comes. */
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
  postAgain('/oms-api/frontapi/myorder/address/update', data)
/** To the second: "2026-12-31 09:30:00". */
export const updateServiceDate = (data: { orderCode: string; soItemId: Id; serviceDateTime: string }) =>
  postAgain('/oms-api/frontapi/myorder/servicedate/update', data)

export const getPackageList = (data: { orderCode: string }) =>
  getList<OrderParcel>('/oms-api/frontapi/myorder/package/list', data)
export const getLogisticsList = (data: { packageCode: string }) =>
  getRecord<ParcelTrack>('/oms-api/frontapi/myorderlogistics/order/logistics/get', data)
/** Asked every few seconds: a refusal takes nothing from the map. */
export const getDriverInfo = (data: { packageCode: string; orderCode: string }) =>
  getRecord<RiderPlaces>('/oms-api/frontapi/myrider/info/get', data)
