import { randomBytes } from 'node:crypto'
import { invoiceModes, invoiceTitleTypes, invoiceTypes, invoiceTitleApprovals } from '@/api/codes/invoice'
import { HermesType } from '@/api/codes/promotion'
import type { InvoiceRequest } from '@/api/invoice'
import type { TitleFields } from '@/api/invoice-title'
import { day, now } from '../tools/clock'
import { total } from '../tools/money'
import { table } from '../tools/table'
import { isLineReturnedOrRefunded, paymentCents } from './order-money'
import { orders, orderStatus, type Order, type OrderLine } from './orders'

const { plain, vat } = invoiceTypes
const { person, company } = invoiceTitleTypes

export interface SavedInvoiceTitle extends TitleFields {
  id: number
  memberId: number
  /** Decision of the staff about the title: one of `invoiceTitleApprovals`. */
  auditStatus: number
}

const invoiceTitleFields = (
  invoiceType: number,
  invoiceTitleType: number,
  invoiceTitleContent: string,
): TitleFields => ({
  invoiceType,
  invoiceTitleType,
  invoiceTitleContent,
  invoiceIdentificationCode: '',
  registerAddress: '',
  registerPhone: '',
  bankDeposit: '',
  bankAccount: '',
})
const companyFields = {
  invoiceIdentificationCode: '91310115MA1K4XQ25T',
  registerAddress: '上海市浦东新区张江路88号3楼',
  registerPhone: '02150800000',
  bankDeposit: '招商银行上海张江支行',
  bankAccount: '121912345610201',
}

export const invoiceTitles = table<SavedInvoiceTitle>('invoice-titles', () =>
  [
    { ...invoiceTitleFields(plain, person, '小满'), auditStatus: invoiceTitleApprovals.approved },
    {
      ...invoiceTitleFields(plain, company, '上海晴川设计有限公司'),
      ...companyFields,
      auditStatus: invoiceTitleApprovals.approved,
    },
    {
      ...invoiceTitleFields(vat, company, '上海晴川设计有限公司'),
      ...companyFields,
      auditStatus: invoiceTitleApprovals.approved,
    },
    {
      ...invoiceTitleFields(vat, company, '苏州木白文化传播有限公司'),
      ...companyFields,
      invoiceIdentificationCode: '91320594MA27H0PL6X',
      auditStatus: invoiceTitleApprovals.waiting,
    },
  ].map((fields, index) => ({ ...fields, id: index + 1, memberId: 10001 })),
)

export const invoiceTitlesOf = (memberId: number) => invoiceTitles.filter((title) => title.memberId === memberId)

/** Invoice, or a request for one. Each store of an order writes an invoice of its own. */
export interface Invoice {
  orderCode: string
  storeId: number
  memberId: number
  request: Partial<InvoiceRequest>
  appliedAt: number
  issuedAt?: number
  issued?: { amount: number; lines: OrderLine[] }
  /**
   * Random code in the URL of the invoice's file. The URL works in other apps, too, where the member isn't logged in.
   */
  fileCode?: string
  /** Whether the member has requested another invoice in place of this one. */
  isReplaced?: boolean
}

const { toPay, done, cancelled } = orderStatus

const newFileCode = () => randomBytes(16).toString('hex')

/**
 * Returns the ids of the stores that write invoices for an order. Demo orders don't say how much each store has
 * received, so their main store writes a single invoice.
 */
const invoicingStoreIdsOf = ({ parts = [], storeId }: Order) =>
  parts.length > 1 && parts.every(({ final }) => final !== undefined)
    ? parts.map((subOrder) => subOrder.storeId)
    : [storeId]

const invoicedLines = (order: Order, storeId: number) =>
  order.lines.filter(
    (line) =>
      (invoicingStoreIdsOf(order).length < 2 || line.storeId === storeId) &&
      line.addedAs !== HermesType.gift &&
      !isLineReturnedOrRefunded(order, line),
  )

const refundedCashIn = (lines: OrderLine[]) => total(lines.map(({ refundedCash = 0 }) => refundedCash))

/** Returns the amount of a store's invoice in cents: the money that was paid, minus refunds. */
export function invoicedAmount(order: Order, storeId: number) {
  const storeIds = invoicingStoreIdsOf(order)
  if (storeIds.length < 2) return paymentCents(order) - refundedCashIn(order.lines)
  const netAmounts = storeIds.map((id) => {
    const { final } = order.parts!.find((subOrder) => subOrder.storeId === id)!
    return final! - refundedCashIn(order.lines.filter((line) => line.storeId === id))
  })
  // Rounded refunds can leave a store with an amount just below zero. The amounts of the other stores are lowered to
  // make up for it.
  let tooMuch = -total(netAmounts.filter((amount) => amount < 0))
  const correctedAmounts = netAmounts.map((amount) => {
    const cut = Math.min(Math.max(amount, 0), tooMuch)
    tooMuch -= cut
    return Math.max(amount, 0) - cut
  })
  return correctedAmounts[storeIds.indexOf(storeId)]
}

/**
 * Returns the amount and goods of an invoice. An issued invoice keeps its content, even if goods are returned later.
 */
export const invoiceContentOf = (order: Order, { storeId, issued }: Pick<Invoice, 'storeId' | 'issued'>) =>
  issued ?? { amount: invoicedAmount(order, storeId), lines: invoicedLines(order, storeId) }

const issuedInvoiceFields = (order: Order, { storeId }: Pick<Invoice, 'storeId'>, issuedAt = now()) => ({
  issuedAt,
  issued: structuredClone(invoiceContentOf(order, { storeId })),
  fileCode: newFileCode(),
})

/**
 * Returns demo invoices for every second one of the demo member's older orders. The invoice for the newest of them
 * hasn't been issued yet.
 */
function demoInvoices(): Invoice[] {
  return orders
    .filter(({ memberId, status, createdAt }) => memberId === 10001 && status === done && createdAt < now() - 12 * day)
    .toSorted((a, b) => b.createdAt - a.createdAt)
    .filter((_, index) => index % 2 === 0)
    .map((order, index) => ({
      orderCode: order.code,
      storeId: order.storeId,
      memberId: order.memberId,
      request: {
        ...(index % 3
          ? invoiceTitleFields(plain, person, '小满')
          : { ...invoiceTitleFields(plain, company, '上海晴川设计有限公司'), ...companyFields }),
        invoiceMode: invoiceModes.electronic,
        invoiceContent: '商品明细',
        email: 'xiaoman@example.com',
      },
      appliedAt: order.doneAt! + day / 4,
      ...(index && issuedInvoiceFields(order, order, order.doneAt! + day)),
    }))
}

export const invoices = table<Invoice>('invoices', demoInvoices)

/** Whether there is nothing to invoice. A delivery fee alone gets no invoice. */
const hasNothingToInvoice = (order: Order, storeId: number) =>
  invoicedAmount(order, storeId) <= 0 || !invoicedLines(order, storeId).length

/**
 * Returns the invoices of an order, newest first for each store. Invoices that were requested in the checkout are
 * created here: after the payment, or at once if the order is paid on delivery.
 */
export function invoicesOf(order: Order): Invoice[] {
  const { code, memberId, status, createdAt, paidAt, parts = [] } = order
  if (status === toPay || status === cancelled) return []
  return invoicingStoreIdsOf(order).flatMap((storeId) => {
    const existing = invoices.filter((one) => one.orderCode === code && one.storeId === storeId).toReversed()
    if (hasNothingToInvoice(order, storeId)) return existing.filter(({ issuedAt }) => issuedAt)
    const request = parts.find((subOrder) => subOrder.storeId === storeId)?.invoice
    if (existing.length || !request) return existing
    invoices.push({ orderCode: code, storeId, memberId, request, appliedAt: paidAt ?? createdAt })
    return invoices.at(-1)!
  })
}

/** Returns the ids of the stores from which the member can still request a first invoice. */
export function storeIdsWithoutInvoice(order: Order) {
  const invoicedStoreIds = invoicesOf(order).map(({ storeId }) => storeId)
  const lacksInvoice = (storeId: number) => !invoicedStoreIds.includes(storeId) && !hasNothingToInvoice(order, storeId)
  return order.status === done ? invoicingStoreIdsOf(order).filter(lacksInvoice) : []
}

/**
 * Returns the invoices that can be replaced: once for each store, within 30 days after the issue. A request for
 * invoices always concerns all stores, so nothing can be replaced while any other invoice is missing.
 */
export function replaceableInvoicesOf(order: Order) {
  const existing = invoicesOf(order)
  if (storeIdsWithoutInvoice(order).length || existing.some(({ issuedAt }) => !issuedAt)) return []
  const wasNeverReplaced = ({ storeId }: Invoice) => !existing.some((one) => one.isReplaced && one.storeId === storeId)
  return existing.filter(
    (invoice) =>
      now() < invoice.issuedAt! + 30 * day && wasNeverReplaced(invoice) && !hasNothingToInvoice(order, invoice.storeId),
  )
}

export const storeIdsForInvoiceRequest = (order: Order) => [
  ...storeIdsWithoutInvoice(order),
  ...replaceableInvoicesOf(order).map(({ storeId }) => storeId),
]

export function requestInvoices(order: Order, request: Invoice['request']) {
  const storeIds = storeIdsForInvoiceRequest(order)
  let appliedAt = now()
  for (const invoice of replaceableInvoicesOf(order)) {
    invoice.isReplaced = true
    // The app tells a store's invoices apart by the time of their request, so the new one must be at least a second
    // later.
    appliedAt = Math.max(appliedAt, invoice.appliedAt + 1000)
  }
  for (const storeId of storeIds)
    invoices.push({ orderCode: order.code, storeId, memberId: order.memberId, request, appliedAt })
}

export function invoiceStatusTexts(order: Order, { storeId, issuedAt, isReplaced }: Invoice) {
  if (isReplaced) return { progress: '开票完成', text: '已换开', title: '已换开，本发票作废', isVoid: true }
  if (issuedAt && hasNothingToInvoice(order, storeId))
    return { progress: '开票完成', text: '已作废', title: '商品已全部退款，本发票作废', isVoid: true }
  if (issuedAt) return { progress: '开票完成', text: '已开票', title: '发票已开具' }
  if (order.status === done) return { progress: '订单完成', text: '已提交', title: '订单已完成，等待商家开票' }
  return { progress: '提交申请', text: '已提交', title: '开票申请已提交' }
}

export const issueInvoice = (invoice: Invoice) =>
  Object.assign(
    invoice,
    issuedInvoiceFields(
      orders.find(({ code }) => code === invoice.orderCode)!,
      invoice,
    ),
  )
