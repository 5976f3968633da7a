import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord } from './ask'
import { byNewRow } from './has-arrived'
import type { Id, ItemPaging } from './types'

export interface InvoiceRequest {
  /** 1 ordinary, 2 VAT special. */
  invoiceType: number
  /** 1 electronic, 2 on paper. */
  invoiceMode: number
  /** 1 a person, 2 a company. */
  invoiceTitleType: number
  invoiceTitleContent: string
  invoiceIdentificationCode: string
  registerAddress: string
  registerPhone: string
  bankDeposit: string
  bankAccount: string
  invoiceContent: string
  email: string
  orderCode: string
  invoiceValue: number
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

export interface InvoiceRecord {
  orderCode: string
  storeId: Id
  storeName?: string
  createTime: string
  invoiceStatusStr?: string
  invoiceTypeNodeStr?: string
  titleName?: string
  invoiceValue: number
  invoiceItems?: InvoiceItem[]
}

export interface InvoiceDetail {
  title?: string
  invoiceValue: number
  /** "提交申请", "订单完成" or "开票完成". */
  invoiceProgress?: string
  invoiceMode: number
  invoiceType: number
  invoiceTitleType: number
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
  orderStatus: number
  orderStatusStr?: string
  orderCode: string
}

/** The month counts as "YYYY-MM". */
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
