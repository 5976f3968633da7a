import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord } from './requests'
import type { invoiceModes, invoiceTitleTypes, invoiceTypes } from './codes/invoice'
import type { orderStatus } from './codes/order'
import { findByNewRow } from './find-outcome'
import type { CodeOf, Id, ItemPaging } from './types'

export interface InvoiceRequest {
  /**
   * Type of the invoice: plain or VAT. A VAT invoice needs one of the member's saved titles, and shows the title in the
   * version that the staff has approved.
   */
  invoiceType: CodeOf<typeof invoiceTypes>
  invoiceMode: CodeOf<typeof invoiceModes>
  invoiceTitleType: CodeOf<typeof invoiceTitleTypes>
  /** Name of the person or company that the invoice is made out to. */
  invoiceTitleContent: string
  /**
   * Tax number of the company. The service must ignore it if the invoice is for a person, since the form may still send
   * a company's number that was entered before.
   */
  invoiceIdentificationCode: string
  /** Registered address of the company. The service must ignore it if the invoice is for a person. */
  registerAddress: string
  /** Phone number of the company. The service must ignore it if the invoice is for a person. */
  registerPhone: string
  /** Bank of the company. The service must ignore it if the invoice is for a person. */
  bankDeposit: string
  /** Bank account of the company. The service must ignore it if the invoice is for a person. */
  bankAccount: string
  /** Text for the goods on the invoice, always "商品明细". */
  invoiceContent: string
  /** E-mail address to which an electronic invoice is sent. A paper invoice is posted to the receiver. */
  email: string
  orderCode: string
  /**
   * Amount that the shopper has seen, or 0 if the invoice is requested in the checkout. The service has to calculate
   * the real amount by itself.
   */
  invoiceValue: number
  /** Id of the saved address from which the receiver's fields were filled in. Only the app uses it. */
  goodReceiverId?: Id
  goodReceiverName: string
  goodReceiverMobile: string
  /** Whole address of the receiver, including province, city and district. The four fields below are always empty. */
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

/**
 * An invoice of an order. Since an order's invoices have no ids, the app tells them apart by `storeId` and
 * `createTime`.
 */
export interface InvoiceRecord {
  orderCode: string
  storeId: Id
  storeName?: string
  createTime: string
  /** Text for the invoice's state. "已提交" until the invoice is issued. */
  invoiceStatusStr?: string
  /** Text for the invoice's mode and type, such as electronic and plain. */
  invoiceTypeNodeStr?: string
  titleName?: string
  invoiceValue: number
  invoiceItems?: InvoiceItem[]
}

export interface InvoiceDetail {
  /** Text for the invoice's state, such as "发票已开具". */
  title: string
  invoiceValue: number
  /** Step that the invoice has reached: "提交申请", "订单完成" or "开票完成". */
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

/**
 * Query for the member's invoices. For one month, the times are its first and its last second, such as "2026-02-28
 * 23:59:59". Without times, the response has the invoices of all months.
 */
interface InvoiceQuery extends ItemPaging {
  invoiceTimeFrom?: string
  invoiceTimeTo?: string
}

/**
 * Returns the latest invoice of an order. With `storeId`, returns the latest one from this store. With `createTime`,
 * returns the one that was requested at this time.
 */
export const myinvoiceviewGet = (data: { orderCode: string; storeId?: Id; createTime?: string }) =>
  getRecord<InvoiceDetail>('/oms-api/frontapi/myinvoice/info/get', data)
export const queryList = (data: InvoiceQuery) => getList<InvoiceRecord>('/oms-api/frontapi/myinvoice/info/list', data)
/**
 * Requests invoices for an order, one for each store that has none yet. With `replaces`, all stores have one, and the
 * new invoices replace them. The two cases have different names for `sendOnce`, so that a first request with a lost
 * response is never taken for a replacement.
 */
export const myinvoiceapplyAdd = (data: InvoiceRequest & { taxpayerIdentificationCode: string }, replaces?: boolean) =>
  sendOnce({
    name: `${replaces ? 'newInvoice' : 'invoice'} ${data.orderCode}`,
    resultPage: 'MyInvoice',
    content: data,
    send: () => minRequest.post('/oms-api/frontapi/myinvoice/apply/add', data),
    ...findByNewRow(async () => {
      const latest = (await queryList({ currentPage: 1, itemsPerPage: 20 })).data
      const ownInvoices = latest.filter(({ orderCode }) => sameId(orderCode, data.orderCode))
      // A new invoice may keep the store and the time of the invoice that it replaces, so the title is compared, too.
      return ownInvoices.map(({ storeId, createTime, titleName }) => ({ id: [storeId, createTime, titleName].join() }))
    }),
  })
