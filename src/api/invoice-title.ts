import { minRequest } from '@/utils/request/min-request'
import { postAgain, sendOnce } from '@/utils/sending'
import { getList, getRecord, getValue } from './ask'
import type { titleReviews } from './codes/invoice'
import { byGoneRow, byNewRow } from './has-arrived'
import type { InvoiceRequest } from './invoice'
import type { CodeOf, Id } from './types'

/** What a title says, as an invoice takes it over. */
export type TitleFields = Pick<
  InvoiceRequest,
  | 'invoiceType'
  | 'invoiceTitleType'
  | 'invoiceTitleContent'
  | 'invoiceIdentificationCode'
  | 'registerAddress'
  | 'registerPhone'
  | 'bankDeposit'
  | 'bankAccount'
>

/** A title that the member has saved. */
export interface InvoiceTitle extends Partial<TitleFields> {
  id: Id
  /** The staff reviews those for invoices with VAT, also after each change: until then no invoice can have them. */
  auditStatus?: CodeOf<typeof titleReviews>
}

export const queryId = (data: { id: Id }) =>
  getRecord<InvoiceTitle>('/membra-web/frontapi/myinvoicetitle/query/id', data)
export const queryList = () => getList<InvoiceTitle>('/membra-web/frontapi/myinvoicetitle/query/list')
const saved = async () => (await queryList()).data
/** Without an id (0) it is a new one, for plain invoices: titles with VAT come from the retailer's back office alone. */
export const myinvoiceapplyAdd = (data: TitleFields & { id: Id }) =>
  sendOnce({
    name: 'invoiceTitle',
    place: 'MyInvoiceTitle',
    content: data,
    send: () => minRequest.post('/membra-web/frontapi/myinvoicetitle/info/add', data),
    ...byNewRow(saved),
  })
export const infoUpdate = (data: TitleFields & { id: Id }) =>
  postAgain('/membra-web/frontapi/myinvoicetitle/info/update', data, { noFormHasValue: true })
export const infoDelete = (data: { id: Id }) =>
  sendOnce({
    name: `invoiceTitleDelete ${data.id}`,
    place: 'MyInvoiceTitle',
    send: () => getValue('/membra-web/frontapi/myinvoicetitle/info/delete', data),
    ...byGoneRow(saved, data.id),
  })
/** The titles that can stand on such an invoice; of those with VAT the approved ones. */
export const applyList = (data: Pick<TitleFields, 'invoiceTitleType' | 'invoiceType'>) =>
  getList<InvoiceTitle>('/membra-web/frontapi/myinvoicetitle/apply/list', data)
