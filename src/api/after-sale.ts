import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { postAgain, sendOnce } from '@/utils/sending'
import { getList, getRecord, getValue, postList, postRecord, refusedIsNone } from './ask'
import {
  type goodsReturnTypes,
  type returnStatus,
  type returnTypes,
  type roadSteps,
  type shipStatuses,
  soReturnStatuses,
} from './codes/return'
import type { OrderItem } from './my-order'
import type { CodeOf, Id } from './types'

/** What the member says about goods that go back. */
interface ReturnWish {
  /** Asked for all pieces, in money and account assets together. The freight isn't in it. */
  applyUnionReturnAmount?: number
  /** A code of `RETURN_GOODS_STATUS`, as `CodeLists` names it. */
  goodsStatus?: Id
  /** A code of the `RETURN_REASON_` of its `type`, or of `returnReasons`. */
  returnReasonId?: Id
  returnRemark?: string
  picUrlList?: string[]
  returnVideoUrlList?: string[]
}

export interface ReturnGoods extends ReturnWish {
  /** The record's line; `soItemId` is the order's. */
  id: Id
  soItemId: Id
  storeMpId: Id
  /**
   * Pieces that go back or won't be sent, in one of these. Where money alone is asked for what was sent: all that were open, if
   * it is all that they are worth, and else 0.
   */
  num?: number
  returnProductItemNum?: number
  /** Its name and picture: in lists `productCname` and `productPicPath`. */
  name?: string
  attributes?: { value?: string }[]
  picUrl?: string
  productPicPath?: string
  productCname?: string
  productPriceSale?: number
  /** What one piece of goods for points has cost beside money. It comes back with the piece, and is in none of the amounts. */
  productPricePoint?: number
}

/** One after-sale case; its own wish sums up those of its lines. */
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
  /** More about the state, for the record's own page and for lists. */
  returnStatusRemark?: string
  returnStatusNote?: string
  /** The steps; `light` marks those reached, and `notes` is the page's title at this step. */
  roads?: { index: CodeOf<typeof roadSteps>; name: string; notes: string; light?: boolean | number }[]
  returnProduct: ReturnGoods[]
  /**
   * Refunded for the goods: in all, which open returns tell beforehand; in cash, with the `compensatoryAmount`; and to the
   * member's accounts.
   */
  actualUnionReturnAmount?: number
  actualReturnAmount?: number
  actualReturnAccountAsset?: number
  /** Parts of `actualReturnAccountAsset`, in yuan. The rest went to the wallet. */
  actualReturnCommission?: number | null
  actualReturnGiftCard?: number | null
  actualReturnPointMoney?: number | null
  /** Refunded in cash beside the goods; open returns tell it beforehand. */
  freight?: number
  compensatoryAmount?: number
  /** `GODDS_RETURN_TYPE` has the texts. */
  goodsReturnType?: CodeOf<typeof goodsReturnTypes>
  returnReasonIdStr?: string
  /** 1 for all goods that come back, whoever brings them. With 0 the member learns no address, and can't tell that they are sent. */
  isPickUp?: boolean | number
  /** 0 until the member has told how the goods were sent, or they were picked up. */
  sendBackStatus?: number
  /** Where the goods go back to; the receiver gets the new ones of an exchange. */
  consigneeName?: string
  consigneeMobile?: string
  consigneeAddress?: string
  goodReceiverName?: string
  goodReceiverMobile?: string
  fullGoodReceiverAddress?: string
}

/** A line of an order, as far as it can still be returned. */
export interface ReturnableGoods extends Partial<OrderItem> {
  /** The order's line. */
  id: Id
  standardStr?: string
  /**
   * How many: also those for which a part of the money was paid back, and no piece returned. What has none left isn't listed:
   * nothing and 0 mean one.
   */
  availableReturnProductItemNum?: number
  /** For all these pieces, and for one of several. */
  availableReturnProductAmount?: number
  onePrice?: number
}

/** What is wanted for one line. */
export interface ReturnItemForm {
  soItemId: Id
  /** The record's line and the record, when it is changed. */
  id: Id
  returnId: Id
  /** 0 where only money is wanted for goods that were sent, also if it is all that they are worth. */
  returnProductItemNum: number
  /**
   * As the record's. Whatever is asked for, at most what was paid for these pieces comes back, and what won't be sent is
   * paid back whole.
   */
  applyUnionReturnAmount: number
  /** As the record's; 0 where the goods come back. */
  goodsStatus: Id
  goodsReturnType: CodeOf<typeof goodsReturnTypes>
  /** The record's `returnReasonId`. */
  returnReason: Id
  returnRemark: string
  picList: string[]
  videoList: string[]
  /** What the form knew, to be ignored: what one open piece is worth, and how many are open. 0 when a record is changed. */
  unitPrice: number
  maxItemNum: number
}

export interface ReturnApplication {
  itemList: ReturnItemForm[]
  orderCode: string
  /** The chosen lines, joined by commas. */
  soItemId: string
  type: CodeOf<typeof returnTypes>
  /** What the page knew: the goods may be on their way by now. */
  shipStatus?: CodeOf<typeof shipStatuses>
  /** The record that is changed. */
  id?: Id
  /** That of the first line. */
  goodsReturnType: CodeOf<typeof goodsReturnTypes>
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
  soReturnStatus?: CodeOf<typeof soReturnStatuses>
  /** In names of goods, and in the numbers of orders and returns. */
  frontKeyword?: string
  /** There is a `frontKeyword`. */
  search?: boolean
}

interface ReturnShipment {
  /** A code of `EXPRESS_CONFIG`. */
  deliveryCompanyId: Id
  deliveryCompanyName: string
  courierNumber: string
  returnCode: string
}

/** Whether it isn't too late yet for a return of this `type`: goods can be exchanged for longer. */
export const availableDate = (data: { orderCode: string; soItemId: string; type: Id; id?: Id }) =>
  getValue<boolean>('/oms-api/frontapi/myreverseordercenter/available/date/get', data)
/** What of an order can be returned in this way; with a `returnId` also what that record holds. */
export const availableProduct = (data: { orderCode: string; type: Id; returnId: Id }) =>
  getList<ReturnableGoods>('/oms-api/frontapi/myreverseordercenter/available/product/list', data)
export const orderReturnUpdate = (data: ReturnApplication) =>
  postAgain('/oms-api/frontapi/myreverseordercenter/order/return/update', data)

export const queryList = (data: ReturnListQuery) =>
  getList<ReturnRecord>('/oms-api/frontapi/myreverseordercenter/query/list', data)
/** All that was asked for an order so far. Not every service finds them by its code. */
export const returnsOf = async (orderCode: string) =>
  (await queryList({ page: 1, limit: 100, soReturnStatus: soReturnStatuses.all })).data.filter((record) =>
    sameId(record.orderCode, orderCode),
  )
/** Answers the ids of the new records, one for each store. */
export function orderReturnAdd(data: ReturnApplication) {
  const ids = async () => (await returnsOf(data.orderCode)).map(({ id }) => id)
  return sendOnce({
    name: `return ${data.orderCode}`,
    place: 'MyOrderSellCenter',
    content: data,
    before: ids,
    send: () => postList<Id>('/oms-api/frontapi/myreverseordercenter/order/return/add', data),
    async find(before) {
      const added = (await ids()).filter((id) => !before.includes(id))
      return added.length > 0 && { data: added }
    },
    earlier: '您上次的售后申请已提交',
  })
}
/** What has happened to a return so far, the latest last. */
export const queryScheduleList = (data: { id: Id }) =>
  getList<ReturnSchedule>('/oms-api/frontapi/myreverseordercenter/query/schedule/list', data)
export const orderReturnGet = (data: { id: Id }) =>
  getRecord<ReturnRecord>('/oms-api/frontapi/myreverseordercenter/order/return/get', data)
/** The member gives the return up: it is `revoked`. Answers the fields that changed. */
export const returnCancelUpdate = (data: { id: Id }) =>
  postAgain<Partial<ReturnRecord>>('/oms-api/frontapi/myreverseordercenter/order/return/cancel/update', data)
export const orderReturnDelete = ({ id }: Pick<ReturnRecord, 'id'>) =>
  sendOnce({
    name: `returnDelete ${id}`,
    place: 'MyOrderSellCenter',
    send: () => minRequest.post('/oms-api/frontapi/myreverseordercenter/order/return/delete', { id }),
    find: async () => !(await orderReturnGet({ id }).catch(refusedIsNone)).data,
  })
/** Tells how the goods were sent back; answers the fields that changed. */
export const editLogistics = (id: Id, data: ReturnShipment) =>
  sendOnce({
    name: `returnParcel ${data.returnCode}`,
    place: 'MyOrderSellCenter',
    send: () => postRecord<Partial<ReturnRecord>>('/oms-api/frontapi/myreverseordercenter/edit/logistics/update', data),
    async find() {
      const { data: record } = await orderReturnGet({ id })
      return !!record?.sendBackStatus && { data: record }
    },
  })
