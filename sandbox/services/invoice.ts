/*
 * Lists a member's invoices, shows one in detail, draws it as a PDF and takes requests for new
 * ones. Amounts and lines come from the order through invoiceContentOf, so the list, the details
 * and the PDF agree. A request must first pass the checks of the order, of the stores that can
 * still be invoiced and of its fields; it is stored last, so a refusal changes nothing. Only the
 * PDF needs no login.
 */
import type { InvoiceDetail, InvoiceItem, InvoiceRecord, InvoiceRequest } from '@/api/invoice'
import { invoiceModes, invoiceTitleTypes, invoiceTypes, invoiceTitleApprovals } from '@/api/codes/invoice'
import { parseServerTime } from '@/utils/server-time'
import { email as isEmail } from '@/utils/validators'
import { drawPdf } from './pdf'
import { needsLogin, defineAlternatives, pageResponse, refuse, defineServices, type Call } from '../service'
import {
  invoiceContentOf,
  invoicesOf,
  invoices,
  invoiceStatusTexts,
  orderByCode,
  ordersOf,
  orderStateOf,
  itemCountOfLine,
  requestInvoices,
  storeById,
  storeIdsForInvoiceRequest,
  timeText,
  invoiceTitlesOf,
  toYuan,
  type Invoice,
  type Member,
  type Order,
} from '../world'
import { readInvoiceTitle } from './invoice-title'
import { ownOrder } from './own-order'

const invoiceItemsOf = (order: Order, invoice: Invoice): InvoiceItem[] =>
  invoiceContentOf(order, invoice).lines.map((line) => ({
    itemQuantity: Math.max(0, itemCountOfLine(line) - (line.returned ?? 0)),
    productPicPath: line.picture,
    productCname: line.name,
    productStandard: line.options,
  }))

/**
 * Missing fields become NaN, which equals no code, so an empty request reads as an electronic
 * plain invoice, 电子普通发票.
 */
const invoiceKindText = ({ invoiceMode, invoiceType }: Partial<InvoiceRequest>) =>
  (Number(invoiceMode) === invoiceModes.paper ? '纸质' : '电子') +
  (Number(invoiceType) === invoiceTypes.vat ? '增值税专用发票' : '普通发票')

const invoiceRecordOf = (order: Order, invoice: Invoice): InvoiceRecord => ({
  orderCode: order.code,
  storeId: invoice.storeId,
  storeName: storeById(invoice.storeId)!.name,
  createTime: timeText(invoice.appliedAt),
  invoiceStatusStr: invoiceStatusTexts(order, invoice).text,
  invoiceTypeNodeStr: invoiceKindText(invoice.request),
  titleName: invoice.request.invoiceTitleContent ?? '',
  invoiceValue: toYuan(invoiceContentOf(order, invoice).amount),
  invoiceItems: invoiceItemsOf(order, invoice),
})

const filePath = '/oms-api/frontapi/myinvoice/file/get'

/**
 * The receiver's fields use ||, so an empty text also falls back to the receiver of the order,
 * while fields with ?? fall back only if they are missing. Until the invoice is issued it has no
 * invoiceDate, and without a file code it has no pdfUrl.
 */
function invoiceDetailOf(order: Order, invoice: Invoice, origin: string): InvoiceDetail {
  const { request, appliedAt, issuedAt, fileCode } = invoice
  const { progress, title } = invoiceStatusTexts(order, invoice)
  const { name, mobile, address } = order.receiver
  return {
    title,
    invoiceValue: toYuan(invoiceContentOf(order, invoice).amount),
    invoiceProgress: progress,
    invoiceMode: Number(request.invoiceMode ?? invoiceModes.electronic),
    invoiceType: Number(request.invoiceType ?? invoiceTypes.plain),
    invoiceTitleType: Number(request.invoiceTitleType ?? invoiceTitleTypes.person),
    invoiceContent: request.invoiceContent ?? '商品明细',
    invoiceTitleContent: request.invoiceTitleContent,
    taxpayerIdentificationCode: request.invoiceIdentificationCode,
    registerAddress: request.registerAddress,
    registerPhone: request.registerPhone,
    bankDeposit: request.bankDeposit,
    bankAccount: request.bankAccount,
    applyTime: timeText(appliedAt),
    invoiceDate: issuedAt ? timeText(issuedAt) : undefined,
    pdfUrl: fileCode && `${origin}${filePath}?code=${fileCode}`,
    goodReceiverName: request.goodReceiverName || name,
    goodReceiverMobile: request.goodReceiverMobile || mobile,
    fullGoodReceiverAddress: request.goodReceiverAddress || address,
    email: request.email,
    itemDetails: invoiceItemsOf(order, invoice),
    orderStatus: order.status,
    orderStatusStr: orderStateOf(order).text,
    orderCode: order.code,
  }
}

/**
 * Returns an invoice as a PDF to anybody who has its code. Phones open it in a viewer that doesn't know the member's
 * login.
 */
function invoicePdf({ query }: Call) {
  // Without the first condition, a request that has no code would match the first invoice without
  // a file, as undefined equals undefined.
  const invoice = invoices.find(({ fileCode }) => fileCode && fileCode === query.code)
  const order = orderByCode(invoice?.orderCode)
  if (!invoice || !order) throw refuse('发票文件不存在')
  const { request, issuedAt } = invoice
  const { amount, lines } = invoiceContentOf(order, invoice)
  // All positions are fixed. The rows of the table start at y 192 and are 18 apart, so the eighth
  // is at 192 + 18 * 7 = 318, above the total at 356. Further lines aren't printed, but the total
  // isn't summed from the printed rows.
  const texts = [
    {
      text: invoiceKindText(request) + (invoiceStatusTexts(order, invoice).isVoid ? '（已作废）' : ''),
      x: 240,
      y: 48,
      size: 18,
    },
    { text: `开票日期：${timeText(issuedAt).slice(0, 10)}`, x: 400, y: 76 },
    { text: `订单编号：${order.code}`, x: 36, y: 76 },
    { text: `购买方：${request.invoiceTitleContent}`, x: 36, y: 112 },
    { text: `纳税人识别号：${request.invoiceIdentificationCode || '—'}`, x: 36, y: 132 },
    { text: '商品名称', x: 36, y: 168 },
    { text: '数量', x: 420, y: 168 },
    { text: '单价', x: 490, y: 168 },
    ...lines.slice(0, 8).flatMap(({ name, num, returned = 0, price }, index) => [
      { text: name.slice(0, 32), x: 36, y: 192 + 18 * index },
      { text: String(num - returned), x: 420, y: 192 + 18 * index },
      { text: price.toFixed(2), x: 490, y: 192 + 18 * index },
    ]),
    { text: `价税合计：¥${toYuan(amount).toFixed(2)}`, x: 420, y: 356, size: 13 },
    { text: `销售方：${storeById(invoice.storeId)!.name}`, x: 36, y: 356 },
    { text: '演示发票，不作报销凭证', x: 36, y: 388, size: 9 },
  ]
  return new Response(drawPdf(texts, [90, 146, 176, 336]), {
    headers: { 'content-type': 'application/pdf', 'content-disposition': `inline; filename="${order.code}.pdf"` },
  })
}

/** Reads a request for an invoice, which is made either in the checkout or after the order. Refuses invalid fields. */
export function readInvoiceRequest(body: Call['body'], member: Member): Partial<InvoiceRequest> {
  const requestedTitle = readInvoiceTitle(body)
  const isVat = requestedTitle.invoiceType === invoiceTypes.vat
  const approved = invoiceTitlesOf(member.id).find(
    (saved) =>
      saved.invoiceType === invoiceTypes.vat &&
      saved.auditStatus === invoiceTitleApprovals.approved &&
      saved.invoiceIdentificationCode === requestedTitle.invoiceIdentificationCode,
  )
  if (isVat && !approved) throw refuse('增值税专用发票抬头审核通过后才能使用')
  // A VAT invoice takes all fields of its title from the approved one, so a different name or bank
  // account in the request is ignored.
  const title = isVat ? readInvoiceTitle({ ...approved }) : requestedTitle
  const invoiceContent = '商品明细'
  // VAT invoices are on paper whatever invoiceMode says. Paper needs a receiver and no email;
  // receiver fields that are missing here are filled in from the order when the invoice is shown.
  if (isVat || Number(body.invoiceMode) === invoiceModes.paper) {
    const { goodReceiverName, goodReceiverMobile, goodReceiverAddress } = body
    return {
      ...title,
      invoiceMode: invoiceModes.paper,
      invoiceContent,
      goodReceiverName,
      goodReceiverMobile,
      goodReceiverAddress,
    }
  }
  const email = String(body.email ?? '')
  if (!isEmail(email)) throw refuse('请输入正确的邮箱账号')
  return { ...title, invoiceMode: invoiceModes.electronic, invoiceContent, email }
}

export default defineServices({
  'GET /oms-api/frontapi/myinvoice/info/list': needsLogin(({ query, member }) => {
    // An empty text sorts before all others, so a missing start lets every invoice through. A
    // missing end would shut them all out, which is why the filter checks for it separately.
    const { invoiceTimeFrom: from = '', invoiceTimeTo: to = '' } = query
    const found = ordersOf(member.id)
      .flatMap((order) => invoicesOf(order).map((invoice) => invoiceRecordOf(order, invoice)))
      .filter(({ createTime }) => createTime >= from && (!to || createTime <= to))
    // Sorting comes before paging, so the newest are first across all orders. Invoices with equal
    // times keep the order in which they were found.
    return pageResponse(
      found.toSorted((a, b) => b.createTime.localeCompare(a.createTime)),
      query,
    )
  }),
  'GET /oms-api/frontapi/myinvoice/info/get': needsLogin((call) => {
    const order = ownOrder(call, call.query.orderCode)
    const { storeId, createTime } = call.query
    const own = invoicesOf(order)
    const ofStore = own.filter((one) => String(one.storeId) === storeId)
    // Tries the exact time first, then the first invoice of the store, then the first of the
    // order. Requests without a time are meant to get the newest one, so this relies on invoicesOf
    // returning the newest first.
    const invoice = ofStore.find(({ appliedAt }) => timeText(appliedAt) === createTime) ?? ofStore[0] ?? own[0]
    if (!invoice) throw refuse('该订单还没有申请发票')
    return invoiceDetailOf(order, invoice, call.origin)
  }),
  [`GET ${filePath}`]: invoicePdf,

  /** Requests the invoices of an order. Their amounts come from the order, never from the request. */
  'POST /oms-api/frontapi/myinvoice/apply/add': needsLogin((call) => {
    const { body, member } = call
    const order = ownOrder(call, body.orderCode)
    // A store whose issued invoice can be replaced is still among these, so a second request may
    // pass. If there are none, an existing invoice decides which reason is given.
    if (!storeIdsForInvoiceRequest(order).length)
      throw refuse(invoicesOf(order).length ? '该订单已申请过发票' : '该订单没有可开票的金额')
    // The fields are read before requestInvoices runs, so an invalid email or title can't void an
    // invoice that was already issued.
    requestInvoices(order, readInvoiceRequest(body, member))
  }),
})

export const alternatives = defineAlternatives({
  'GET /oms-api/frontapi/myinvoice/info/list'({ data }) {
    for (const row of data) row.orderCode = Number(row.orderCode)
  },
  'GET /oms-api/frontapi/myinvoice/info/get'({ data }) {
    for (const name of ['applyTime', 'invoiceDate']) if (data?.[name]) data[name] = parseServerTime(data[name])
  },
})
