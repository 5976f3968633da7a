/*
 * Builds four tables of work around orders: all orders, invoices to issue, invoice titles to
 * approve and samples without a lab report. The rows are derived from shared lists at each call of
 * `rows`, and the buttons change the objects in those lists or call functions of the world. The
 * last three tables hold only entries that still wait.
 */
import { invoiceTitleApprovals } from '@/api/codes/invoice'
import {
  invoicedAmount,
  invoicesOf,
  invoiceTitles,
  hasLabReport,
  issueInvoice,
  memberName,
  now,
  orders as allOrders,
  orderStatus,
  orderStateOf,
  paymentYuan,
  labSamples as allSamples,
  operatorStepsOf,
  storeById,
  bringOrderUpToDate,
  toYuan,
} from '../world'
import type { Section } from './section'

export const ordersSection: Section = {
  title: '订单',
  // Each order goes through `bringOrderUpToDate` before it is sorted and shown, since the status
  // text and the buttons depend on its state. The newest order comes first.
  rows: () =>
    allOrders
      .map(bringOrderUpToDate)
      .toSorted((a, b) => b.createdAt - a.createdAt)
      .map((order) => ({
        id: order.code,
        cells: {
          订单号: order.code,
          会员: memberName(order.memberId),
          商品: order.lines.map(({ name, num }) => `${name} ×${num}`).join('、'),
          金额: `¥${paymentYuan(order).toFixed(2)}`,
          状态: orderStateOf(order).text,
        },
        actions: operatorStepsOf(order),
      })),
}

export const invoicesSection: Section = {
  title: '待开发票',
  // Issued invoices are filtered out after the ids are given, so issuing one doesn't shift the ids
  // of the others. If order A has two invoices, they are "A" and "A-2", and the second stays "A-2"
  // once the first is issued. The button stays hidden until the order is done.
  rows: () =>
    allOrders.flatMap((order) =>
      invoicesOf(order)
        .filter(({ isReplaced }) => !isReplaced)
        .map((invoice, index) => ({
          invoice,
          id: index ? `${order.code}-${index + 1}` : order.code,
          cells: {
            订单号: order.code,
            店铺: storeById(invoice.storeId)!.name,
            抬头: invoice.request.invoiceTitleContent ?? '',
            金额: `¥${toYuan(invoicedAmount(order, invoice.storeId)).toFixed(2)}`,
            状态: orderStateOf(order).text,
          },
          actions: { 开票: order.status === orderStatus.done ? () => issueInvoice(invoice) : undefined },
        }))
        .filter(({ invoice }) => !invoice.issuedAt),
    ),
}

export const invoiceTitlesSection: Section = {
  title: '待审核发票抬头',
  // A title waits as long as its `auditStatus` is missing or 0.
  rows: () =>
    invoiceTitles
      .filter(({ auditStatus }) => !auditStatus)
      .map((title) => ({
        id: title.id,
        cells: { 单位: title.invoiceTitleContent, 纳税人识别号: title.invoiceIdentificationCode },
        actions: {
          通过: () => (title.auditStatus = invoiceTitleApprovals.approved),
          不通过: () => (title.auditStatus = invoiceTitleApprovals.refused),
        },
      })),
}

export const labSamplesSection: Section = {
  title: '待检测样本',
  rows: () =>
    allSamples
      .filter((sample) => sample.sentAt && !hasLabReport(sample))
      .map((sample) => ({
        id: sample.fileCode,
        cells: { 订单号: sample.orderCode, 采集人: sample.name, 试剂盒码: sample.code },
        actions: { 出具报告: () => (sample.reportedAt = now()) },
      })),
}
