import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { loadAfterChanges, loadToShow } from '@/utils/send-in-turn'
import { postWithRetry, sendOnce } from '@/utils/sending'
import { getList, getRecord, getValue, postList, postRecord, noRecordIfRefused } from './requests'
import {
  type returnShippingTypes,
  type returnStatus,
  type returnTypes,
  type returnProgressSteps,
  type shipStatuses,
  returnListFilters,
} from './codes/return'
import type { OrderItem } from './my-order'
import type { CodeOf, Id } from './types'

/** Details of a member's request to return, refund or exchange goods. */
interface ReturnWish {
  /**
   * Requested refund for all pieces, in yuan, without the delivery fee. Includes the part that is refunded to the
   * member's accounts, such as points or gift cards.
   */
  applyUnionReturnAmount?: number
  /** Code for the state of the goods, from the list `RETURN_GOODS_STATUS` in `CodeLists`. */
  goodsStatus?: Id
  /**
   * Code for the reason of the return. It comes from the list in `CodeLists` whose name is `RETURN_REASON_` plus
   * `type`, or from `defaultReturnReasons`.
   */
  returnReasonId?: Id
  returnRemark?: string
  picUrlList?: string[]
  returnVideoUrlList?: string[]
}

export interface ReturnGoods extends ReturnWish {
  /** Id of the line in the after-sale record. */
  id: Id
  /** Id of the order line. */
  soItemId: Id
  storeMpId: Id
  /**
   * Number of pieces to return or to cancel. If the buyer keeps the goods: 0 for a partial refund, all returnable
   * pieces for a full one.
   */
  num?: number
  /** Same as `num`. The service fills in one of these two fields. */
  returnProductItemNum?: number
  /** Name of the product in a single after-sale record. Lists have `productCname` instead. */
  name?: string
  attributes?: { value?: string }[]
  /** Picture of the product in a single after-sale record. Lists have `productPicPath` instead. */
  picUrl?: string
  /** Picture of the product in lists of after-sale records. */
  productPicPath?: string
  /** Name of the product in lists of after-sale records. */
  productCname?: string
  productPriceSale?: number
  /** Points that one piece cost, besides money. No amount in yuan includes them. */
  productPricePoint?: number
}

/**
 * The member's request and its outcome, for one or more order lines. The fields of `ReturnWish` are totals for all
 * these lines, except `goodsStatus` and `returnReasonId`, which are the first line's.
 */
export interface ReturnRecord extends ReturnWish {
  id: Id
  returnCode: string
  orderCode: string
  orderCreateTime?: string
  createTime?: string
  type: CodeOf<typeof returnTypes>
  typeStr: string
  returnStatus: CodeOf<typeof returnStatus>
  returnStatusStr: string
  /** Explanation of the status, shown on the record's own page. */
  returnStatusRemark?: string
  /** Explanation of the status, shown in lists. */
  returnStatusNote?: string
  /**
   * Steps of the return. `light` says whether the step is reached. `notes` is the page's title during this step, such
   * as "商家收货中". A refused or withdrawn return has two steps, both reached: the request and `returnProgressSteps.ended`.
   */
  roads?: { index: CodeOf<typeof returnProgressSteps>; name: string; notes: string; light?: boolean | number }[]
  returnProduct: ReturnGoods[]
  /** Total refund for the goods, in yuan. While the return is open, this is the expected refund. */
  actualUnionReturnAmount?: number
  /** Refund in cash for the goods, in yuan. Includes `compensatoryAmount`, but not `freight`. */
  actualReturnAmount?: number
  /** Refund to the member's accounts, in yuan: as commission, gift cards or points, and the rest to the wallet. */
  actualReturnAccountAsset?: number
  /** Part of `actualReturnAccountAsset` that went to the commission account, in yuan. */
  actualReturnCommission?: number | null
  /** Part of `actualReturnAccountAsset` that went to gift cards, in yuan. */
  actualReturnGiftCard?: number | null
  /** Part of `actualReturnAccountAsset` that went back as points, in yuan. */
  actualReturnPointMoney?: number | null
  /**
   * Refunded delivery fee in yuan, paid in cash on top of the refund for the goods. While the return is open, this is
   * the expected refund.
   */
  freight?: number
  /** Compensation in cash, in yuan. Included in `actualReturnAmount`. */
  compensatoryAmount?: number
  /** How the goods go back to the store. `GODDS_RETURN_TYPE` in `CodeLists` has the texts. */
  goodsReturnType?: CodeOf<typeof returnShippingTypes>
  returnReasonIdStr?: string
  /**
   * Whether the goods go back to the store. 0 also means that the store hasn't agreed yet. The app shows the return
   * address only with 1. With 0, the member can't enter a parcel.
   */
  isPickUp?: boolean | number
  /**
   * 1 once the member has saved the tracking number of the return parcel, or a courier has picked up the goods. 0
   * before.
   */
  sendBackStatus?: number
  /** Recipient of the returned goods. */
  consigneeName?: string
  /** Mobile number of the recipient of the returned goods. */
  consigneeMobile?: string
  /** Address to which the goods go back. */
  consigneeAddress?: string
  /** Recipient of the new goods in an exchange. */
  goodReceiverName?: string
  /** Mobile number of the person who receives the new goods in an exchange. */
  goodReceiverMobile?: string
  /** Address to which the new goods are sent in an exchange. */
  fullGoodReceiverAddress?: string
}

/** An order line with pieces that can still be returned. */
export interface ReturnableGoods extends Partial<OrderItem> {
  /** Id of the order line. */
  id: Id
  standardStr?: string
  /**
   * Number of pieces that can still be returned, including those that the buyer has kept with a partial refund. The app
   * takes 0 or a missing number as 1, since lines without returnable pieces aren't listed.
   */
  availableReturnProductItemNum?: number
  /** Largest refund for all returnable pieces, in yuan. */
  availableReturnProductAmount?: number
  /** Largest refund for one piece, in yuan. Used if the buyer returns only some of the returnable pieces. */
  onePrice?: number
}

/** The member's request to return, refund or exchange the goods of one order line. */
export interface ReturnItemForm {
  soItemId: Id
  /** Id of the line in the after-sale record, if the member changes a record. Empty in a new request. */
  id: Id
  /** Id of the after-sale record, if the member changes a record. Empty in a new request. */
  returnId: Id
  /**
   * Number of pieces to return, or to cancel before they are sent. 0 if the buyer keeps the goods, even for a refund of
   * their full value.
   */
  returnProductItemNum: number
  /**
   * Requested refund for all pieces, in yuan. The service limits it to what was paid. Goods that weren't sent are
   * always refunded in full. In an exchange, nothing is refunded, whatever the amount here.
   */
  applyUnionReturnAmount: number
  /** State of the goods, as in `ReturnWish`. 0 if the goods go back. */
  goodsStatus: Id
  goodsReturnType: CodeOf<typeof returnShippingTypes>
  /** Reason for the return: the same codes as `returnReasonId` in `ReturnWish`. */
  returnReason: Id
  returnRemark: string
  picList: string[]
  videoList: string[]
  /** Value of one returnable piece when the form was opened. The service should ignore it. */
  unitPrice: number
  /**
   * Number of returnable pieces when the form was opened. 0 if the member changes a record. The service should ignore
   * it.
   */
  maxItemNum: number
}

export interface ReturnApplication {
  itemList: ReturnItemForm[]
  orderCode: string
  /** Ids of the chosen order lines, joined by commas. */
  soItemId: string
  type: CodeOf<typeof returnTypes>
  /**
   * Whether the goods were sent when the form was opened. Missing if the form was opened from an earlier record. The
   * service has to check the order itself, since the goods may have been sent meanwhile.
   */
  shipStatus?: CodeOf<typeof shipStatuses>
  /** Id of the record that the member changes. Missing in a new request. */
  id?: Id
  /** How the goods go back to the store: the `goodsReturnType` of the first chosen line. */
  goodsReturnType: CodeOf<typeof returnShippingTypes>
}

export interface ReturnSchedule {
  statusStr: string
  reason?: string
  time?: string
  picList?: string[]
  vidList?: string[]
}

export interface ReturnListQuery {
  limit: number
  page: number
  soReturnStatus?: CodeOf<typeof returnListFilters>
  /** Text to find in the names of goods, and in the numbers of orders and returns. */
  frontKeyword?: string
  /** Whether there is a `frontKeyword`. */
  search?: boolean
}

interface ReturnShipment {
  /** Id of the carrier: a code of `EXPRESS_CONFIG` in `CodeLists`. */
  deliveryCompanyId: Id
  deliveryCompanyName: string
  courierNumber: string
  returnCode: string
}

/**
 * Returns whether the order is still within the time limit for this `type` of return. Goods can be exchanged for longer
 * than they can be returned for money.
 */
export const availableDate = (data: { orderCode: string; soItemId: string; type: Id; id?: Id }) =>
  getValue<boolean>('/oms-api/frontapi/myreverseordercenter/available/date/get', data)
/**
 * Returns the order's goods that can be returned by this `type` of return. With a `returnId`, also returns the goods in
 * this after-sale record, so that the member can change the record.
 */
export const availableProduct = (data: { orderCode: string; type: Id; returnId: Id }) =>
  getList<ReturnableGoods>('/oms-api/frontapi/myreverseordercenter/available/product/list', data)
const recordOf = (id?: Id) => `return ${id}`
export const orderReturnUpdate = (data: ReturnApplication) =>
  postWithRetry('/oms-api/frontapi/myreverseordercenter/order/return/update', data, { record: recordOf(data.id) })

const loadReturns = (data: ReturnListQuery) =>
  getList<ReturnRecord>('/oms-api/frontapi/myreverseordercenter/query/list', data)
export const queryList = (data: ReturnListQuery) => loadToShow('return', () => loadReturns(data))
/**
 * Returns the after-sale records of an order. Loads the member's whole list and filters it by the order's code, since
 * not every service can search for the code.
 */
export const loadReturnsOfOrder = async (orderCode: string) =>
  (await loadReturns({ page: 1, limit: 100, soReturnStatus: returnListFilters.all })).data.filter((record) =>
    sameId(record.orderCode, orderCode),
  )
/**
 * Sends a new after-sale request. Returns the ids of the new records: one for each store, or a single one if the buyer
 * keeps the goods.
 */
export function orderReturnAdd(data: ReturnApplication) {
  const hasSameGoods = ({ returnProduct }: ReturnRecord) =>
    returnProduct?.some(({ soItemId }) => data.itemList.some((line) => sameId(line.soItemId, soItemId)))
  const loadReturnIds = async () => (await loadReturnsOfOrder(data.orderCode)).filter(hasSameGoods).map(({ id }) => id)
  return sendOnce({
    name: `return ${data.orderCode} ${data.soItemId}`,
    resultPage: 'MyOrderSellCenter',
    content: data,
    record: 'return',
    before: loadReturnIds,
    send: (options) => postList<Id>('/oms-api/frontapi/myreverseordercenter/order/return/add', data, options),
    async find(idsBefore) {
      const added = (await loadReturnIds()).filter((id) => !idsBefore.includes(id))
      return added.length > 0 && { data: added }
    },
    earlierMessage: '您上次的售后申请已提交',
  })
}
/** Returns the history of a return, the latest event last. */
export const queryScheduleList = (data: { id: Id }) =>
  getList<ReturnSchedule>('/oms-api/frontapi/myreverseordercenter/query/schedule/list', data)
const loadReturn = (data: { id: Id }) =>
  getRecord<ReturnRecord>('/oms-api/frontapi/myreverseordercenter/order/return/get', data)
export const orderReturnGet = (data: { id: Id }) => loadAfterChanges(recordOf(data.id), () => loadReturn(data))
/** Does the same as `orderReturnGet` for pages that only show the record. A change that hangs doesn't hold them up. */
export const orderReturnGetToShow = (data: { id: Id }) => loadToShow(recordOf(data.id), () => loadReturn(data))
/**
 * Withdraws the member's request, which gets the status `revoked`. The response contains at least the fields that have
 * changed.
 */
export const returnCancelUpdate = (data: { id: Id }) =>
  postWithRetry<Partial<ReturnRecord>>('/oms-api/frontapi/myreverseordercenter/order/return/cancel/update', data, {
    record: recordOf(data.id),
  })
export const orderReturnDelete = ({ id }: Pick<ReturnRecord, 'id'>) =>
  sendOnce({
    name: `returnDelete ${id}`,
    resultPage: 'MyOrderSellCenter',
    record: recordOf(id),
    send: (options) => minRequest.post('/oms-api/frontapi/myreverseordercenter/order/return/delete', { id }, options),
    find: async () => !(await loadReturn({ id }).catch(noRecordIfRefused)).data,
  })
/**
 * Saves the carrier and the tracking number of the parcel with which the member has sent the goods back. The response
 * contains at least the fields that have changed.
 */
export const editLogistics = (id: Id, data: ReturnShipment) =>
  sendOnce({
    name: `returnParcel ${data.returnCode}`,
    resultPage: 'MyOrderSellCenter',
    content: data,
    record: recordOf(id),
    send: (options) =>
      postRecord<Partial<ReturnRecord>>('/oms-api/frontapi/myreverseordercenter/edit/logistics/update', data, options),
    async find() {
      const { data: record } = await loadReturn({ id })
      return !!record?.sendBackStatus && { data: record }
    },
  })
