import { minRequest } from '@/utils/request/min-request'
import type { Id } from './types'

export interface ReturnGoods {
  /** The record's line; `soItemId` is the order's. */
  id: Id
  soItemId: Id
  storeMpId: Id
  num: number
  returnProductItemNum?: number
  name: string
  attributes?: { value: string }[]
  picUrl: string
  productPriceSale?: number
  productPricePoint?: number
}

/** One after-sale case. */
export interface ReturnRecord {
  id: Id
  returnCode: string
  orderCode: string
  orderCreateTime: string
  createTime: string
  /** 1 and 2 refund only, 3 return and refund, 4 exchange. */
  type: number
  typeStr: string
  returnStatus: number
  returnStatusStr: string
  returnStatusRemark?: string
  returnStatusNote?: string
  /** The steps; `light` marks those reached. */
  roads?: { index: number; name: string; notes?: string; light?: boolean | number }[]
  returnProduct: ReturnGoods[]
  applyUnionReturnAmount?: number
  /** Refunded: the goods over all channels, of that the cash and the account assets. */
  actualUnionReturnAmount?: number
  actualReturnAmount?: number
  actualReturnAccountAsset?: number
  actualReturnCommission?: number | null
  actualReturnGiftCard?: number | null
  actualReturnPointMoney?: number | null
  freight?: number
  compensatoryAmount?: number
  goodsStatus?: Id
  /** 0 the member sends the goods, 1 they are picked up. */
  goodsReturnType?: number
  returnReasonId?: Id
  returnReasonIdStr?: string
  returnRemark?: string
  picUrlList?: string[]
  returnVideoUrlList?: string[]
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

export const orderReturnGet = (data: { id: Id }) =>
  minRequest.get<ReturnRecord>('/oms-api/frontapi/myreverseordercenter/order/return/get', data)
/** Answers the fields that changed. */
export const returnCancelUpdate = (data: { id: Id }) =>
  minRequest.post<Partial<ReturnRecord>>('/oms-api/frontapi/myreverseordercenter/order/return/cancel/update', data)
