import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { postAgain, sendOnce } from '@/utils/sending'
import { getList, getRecord, getValue, postList, postRecord, refusedIsNone } from './ask'
import type { OrderItem } from './my-order'
import type { Id } from './types'

/** What the member says about goods that go back. */
interface ReturnWish {
  applyUnionReturnAmount?: number
  goodsStatus?: Id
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
  num?: number
  returnProductItemNum?: number
  name?: string
  attributes?: { value?: string }[]
  picUrl?: string
  productPicPath?: string
  productCname?: string
  productPriceSale?: number
  productPricePoint?: number
}

/** One after-sale case; its own wish sums up those of its lines. */
export interface ReturnRecord extends ReturnWish {
  id: Id
  returnCode: string
  orderCode: string
  orderCreateTime?: string
  createTime?: string
  /** 1 and 2 refund only, 3 return and refund, 4 exchange. */
  type: number
  typeStr?: string
  /** One of `returnStatus`. */
  returnStatus: number
  returnStatusStr?: string
  returnStatusRemark?: string
  returnStatusNote?: string
  /** The steps; `light` marks those reached. */
  roads?: { index: number; name?: string; notes?: string; light?: boolean | number }[]
  returnProduct: ReturnGoods[]
  /** Refunded: the goods over all channels, of that the cash and the account assets. */
  actualUnionReturnAmount?: number
  actualReturnAmount?: number
  actualReturnAccountAsset?: number
  actualReturnCommission?: number | null
  actualReturnGiftCard?: number | null
  actualReturnPointMoney?: number | null
  freight?: number
  compensatoryAmount?: number
  /** 0 the member sends the goods, 1 they are picked up. */
  goodsReturnType?: number
  returnReasonIdStr?: string
  isPickUp?: boolean | number
  /** 0 until the member has told how the goods were sent. */
  sendBackStatus?: number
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
  /** One, unless it says more. */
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
  /** 0 where only money is wanted for goods that were sent. */
  returnProductItemNum: number
  applyUnionReturnAmount: number
  goodsStatus: number
  /** 0 the member sends the goods, 1 they are picked up. */
  goodsReturnType: number
  returnReason: Id
  returnRemark: string
  picList: string[]
  videoList: string[]
  /** What one of the open pieces is worth, and how many are open; 0 when a record is changed. */
  unitPrice: number
  maxItemNum: number
}

export interface ReturnApplication {
  itemList: ReturnItemForm[]
  orderCode: string
  /** The chosen lines, joined by commas. */
  soItemId: string
  type: number
  id?: Id
  goodsReturnType: number
}

export interface ReturnSchedule {
  statusStr?: string
  reason?: string
  time?: string
  picList?: string[]
  vidList?: string[]
}

export interface ReturnListQuery {
  limit: number
  page: number
  /** 1 all, 2 in progress. */
  soReturnStatus?: number
  frontKeyword?: string
  search?: boolean
}

interface ReturnShipment {
  deliveryCompanyId: Id
  deliveryCompanyName: string
  courierNumber: string
  returnCode: string
}

/** Whether an order can still be returned. */
export const availableDate = (data: { orderCode: string; soItemId: string; type: Id; id?: Id }) =>
  getValue<boolean>('/oms-api/frontapi/myreverseordercenter/available/date/get', data)
/** What of an order can be returned in this way. */
export const availableProduct = (data: { orderCode: string; type: Id; returnId: Id }) =>
  getList<ReturnableGoods>('/oms-api/frontapi/myreverseordercenter/available/product/list', data)
export const orderReturnUpdate = (data: ReturnApplication) =>
  postAgain('/oms-api/frontapi/myreverseordercenter/order/return/update', data)

export const queryList = (data: ReturnListQuery) =>
  getList<ReturnRecord>('/oms-api/frontapi/myreverseordercenter/query/list', data)
/** All that was asked for an order so far. Not every service finds them by its code. */
export const returnsOf = async (orderCode: string) =>
  (await queryList({ page: 1, limit: 100, soReturnStatus: 1 })).data.filter((record) =>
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
/** What has happened to a return so far. */
export const queryScheduleList = (data: { id: Id }) =>
  getList<ReturnSchedule>('/oms-api/frontapi/myreverseordercenter/query/schedule/list', data)
export const orderReturnGet = (data: { id: Id }) =>
  getRecord<ReturnRecord>('/oms-api/frontapi/myreverseordercenter/order/return/get', data)
/** Answers the fields that changed. */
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
