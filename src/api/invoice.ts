import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord } from './ask'
import type { invoiceModes, invoiceTitleTypes, invoiceTypes } from './codes/invoice'
import type { orderStatus } from './codes/order'
import { byNewRow } from './has-arrived'
import type { CodeOf, Id, ItemPaging } from './types'

export interface InvoiceRequest {
  /** With VAT its title has to be one of the member's, and reads as it was `approved`. */
  invoiceType: CodeOf<typeof invoiceTypes>
  invoiceMode: CodeOf<typeof invoiceModes>
  invoiceTitleType: CodeOf<typeof invoiceTitleTypes>
  /** The person's or the company's name. */
  invoiceTitleContent: string
  /** The company's tax number, as all down to `bankAccount`. */
  invoiceIdentificationCode: string
  registerAddress: string
  registerPhone: string
  bankDeposit: string
  bankAccount: string
  /** Always "商品明细". */
  invoiceContent: string
  /** Where an electronic one goes; one on paper goes to the receiver. */
  email: string
  orderCode: string
  /** What the shopper has read, and 0 from the checkout: the service works the amount out by itself. */
  invoiceValue: number
  /** The member's address that the receiver was taken from. The app alone reads it again. */
  goodReceiverId?: Id
  goodReceiverName: string
  goodReceiverMobile: string
  goodReceiverAddress: string
  goodReceiverProvince: string
  goodReceiverCity: string
  goodReceiverArea: string
  goodReceiverCountry: string
}

export interface InvoiceItem {
  itemQuantity: number
  productPicPath?: string
  productCname?: string
  productStandard?: string
}

/** Nothing but the store and the time tells the invoices of an order apart. */
export interface InvoiceRecord {
  orderCode: string
  storeId: Id
  storeName?: string
  createTime: string
  /** "已提交" until it is made out. */
  invoiceStatusStr?: string
  /** Its mode and type, in words. */
  invoiceTypeNodeStr?: string
  titleName?: string
  invoiceValue: number
  invoiceItems?: InvoiceItem[]
}

export interface InvoiceDetail {
  /** How it stands, in words. */
  title: string
  invoiceValue: number
  /** "提交申请", "订单完成" or "开票完成". */
  invoiceProgress: string
  invoiceMode: CodeOf<typeof invoiceModes>
  invoiceType: CodeOf<typeof invoiceTypes>
  invoiceTitleType: CodeOf<typeof invoiceTitleTypes>
  invoiceContent?: string
  invoiceTitleContent?: string
  taxpayerIdentificationCode?: string
  registerAddress?: string
  registerPhone?: string
  bankDeposit?: string
  bankAccount?: string
  applyTime?: string
  invoiceDate?: string
  pdfUrl?: string
  goodReceiverName?: string
  fullGoodReceiverAddress?: string
  goodReceiverMobile?: string
  email?: string
  itemDetails?: InvoiceItem[]
  orderStatus: CodeOf<typeof orderStatus>
  orderStatusStr?: string
  orderCode: string
}

/** From the first to the last second of a month: "2026-02-28 23:59:59". */
interface InvoiceQuery extends ItemPaging {
  invoiceTimeFrom?: string
  invoiceTimeTo?: string
}

/** The invoice of an order: the latest, unless `createTime` says which one. */
export const myinvoiceviewGet = (data: { orderCode: string; storeId?: Id; createTime?: string }) =>
  getRecord<InvoiceDetail>('/oms-api/frontapi/myinvoice/info/get', data)
/** The member's invoices. */
export const queryList = (data: InvoiceQuery) => getList<InvoiceRecord>('/oms-api/frontapi/myinvoice/info/list', data)
/**
 * Asks for the invoices of an order: one for each of its stores that has none yet. When all have theirs, it `replaces`
 * them; a first application whose answer got lost never passes for that.
 */
export const myinvoiceapplyAdd = (data: InvoiceRequest & { taxpayerIdentificationCode: string }, replaces?: boolean) =>
  sendOnce({
    name: `${replaces ? 'newInvoice' : 'invoice'} ${data.orderCode}`,
    place: 'MyInvoice',
    content: data,
    send: () => minRequest.post('/oms-api/frontapi/myinvoice/apply/add', data),
    ...byNewRow(async () => {
      const latest = (await queryList({ currentPage: 1, itemsPerPage: 20 })).data
      const own = latest.filter(({ orderCode }) => sameId(orderCode, data.orderCode))
      // What replaces an invoice may stand in its place, with its time.
      return own.map(({ storeId, createTime, titleName }) => ({ id: [storeId, createTime, titleName].join() }))
    }),
  })
