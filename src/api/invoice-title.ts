import { minRequest } from '@/utils/request/min-request'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { postWithRetry, sendOnce } from '@/utils/sending'
import { getList, getRecord, getValue } from './requests'
import type { invoiceTitleApprovals } from './codes/invoice'
import { findByMissingRow, findByNewRow } from './find-outcome'
import type { InvoiceRequest } from './invoice'
import type { CodeOf, Id } from './types'

/** Fields of an invoice title (the buyer's name and tax data). An invoice takes them over from a saved title. */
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

/** An invoice title that the member has saved. */
export interface InvoiceTitle extends Partial<TitleFields> {
  id: Id
  /**
   * Decision of the retailer's staff. Titles for VAT invoices need an approval, and a new one after each change. Until
   * they are approved, they can't be used.
   */
  auditStatus?: CodeOf<typeof invoiceTitleApprovals>
}

export const queryId = (data: { id: Id }) =>
  loadAfterChanges('invoiceTitle', () => getRecord<InvoiceTitle>('/membra-web/frontapi/myinvoicetitle/query/id', data))
const loadTitles = () => getList<InvoiceTitle>('/membra-web/frontapi/myinvoicetitle/query/list')
export const queryList = () => loadAfterChanges('invoiceTitle', loadTitles)
const loadSavedTitles = async () => (await loadTitles()).data
/**
 * Saves a new title for plain invoices. `id` is 0. Titles for VAT invoices can be changed in the app, but not added,
 * since the retailer adds them in its back office.
 */
export const myinvoiceapplyAdd = (data: TitleFields & { id: Id }) =>
  sendOnce({
    name: 'invoiceTitle',
    resultPage: 'MyInvoiceTitle',
    content: data,
    record: 'invoiceTitle',
    send: (options) => minRequest.post('/membra-web/frontapi/myinvoicetitle/info/add', data, options),
    ...findByNewRow(loadSavedTitles),
  })
export const infoUpdate = (data: TitleFields & { id: Id }) =>
  postWithRetry('/membra-web/frontapi/myinvoicetitle/info/update', data, {
    record: 'invoiceTitle',
    noFormHasValue: true,
  })
export const infoDelete = (data: { id: Id }) =>
  sendOnce({
    name: `invoiceTitleDelete ${data.id}`,
    resultPage: 'MyInvoiceTitle',
    record: 'invoiceTitle',
    send: (options) => getValue('/membra-web/frontapi/myinvoicetitle/info/delete', data, options),
    ...findByMissingRow(loadSavedTitles, data.id),
  })
/**
 * Returns the member's titles that can be used for an invoice of this type. Titles for VAT invoices are included only
 * if they are approved.
 */
export const applyList = (data: Pick<TitleFields, 'invoiceTitleType' | 'invoiceType'>) =>
  loadAfterChanges('invoiceTitle', () => getList<InvoiceTitle>('/membra-web/frontapi/myinvoicetitle/apply/list', data))
