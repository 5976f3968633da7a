import { titleReviews } from '@/api/codes/invoice'
import {
  invoicedAmount,
  invoicesOf,
  invoiceTitles,
  isReported,
  issueInvoice,
  isWaiting,
  memberName,
  now,
  orders as allOrders,
  orderStatus,
  orderStatusText,
  paymentAmount,
  samples as allSamples,
  stepsOf,
  storeOf,
  upToDate,
  toYuan,
} from '../world'
import type { Section } from './section'

export const orders: Section = {
  title: '订单',
  rows: () =>
    allOrders
      .map(upToDate)
      .toSorted((a, b) => b.createdAt - a.createdAt)
      .map((order) => ({
        id: order.code,
        cells: {
          订单号: order.code,
          会员: memberName(order.memberId),
          商品: order.lines.map(({ name, num }) => `${name} ×${num}`).join('、'),
          金额: `¥${paymentAmount(order).toFixed(2)}`,
          状态:
            isWaiting(order) && order.status === orderStatus.toShip ? '待成团或开奖' : orderStatusText[order.status],
        },
        actions: stepsOf(order),
      })),
}

export const invoices: Section = {
  title: '待开发票',
  rows: () =>
    allOrders.flatMap((order) =>
      invoicesOf(order)
        .filter(({ isReplaced }) => !isReplaced)
        .map((invoice, index) => ({
          invoice,
          id: index ? `${order.code}-${index + 1}` : order.code,
          cells: {
            订单号: order.code,
            店铺: storeOf(invoice.storeId)!.name,
            抬头: invoice.request.invoiceTitleContent ?? '',
            金额: `¥${toYuan(invoicedAmount(order, invoice.storeId)).toFixed(2)}`,
            状态: orderStatusText[order.status],
          },
          actions: { 开票: order.status === orderStatus.done ? () => issueInvoice(invoice) : undefined },
        }))
        .filter(({ invoice }) => !invoice.issuedAt),
    ),
}

export const titles: Section = {
  title: '待审核发票抬头',
  rows: () =>
    invoiceTitles
      .filter(({ auditStatus }) => !auditStatus)
      .map((title) => ({
        id: title.id,
        cells: { 单位: title.invoiceTitleContent, 纳税人识别号: title.invoiceIdentificationCode },
        actions: {
          通过: () => (title.auditStatus = titleReviews.approved),
          不通过: () => (title.auditStatus = titleReviews.refused),
        },
      })),
}

export const samples: Section = {
  title: '待检测样本',
  rows: () =>
    allSamples
      .filter((sample) => sample.sentAt && !isReported(sample))
      .map((sample) => ({
        id: sample.fileCode,
        cells: { 订单号: sample.orderCode, 采集人: sample.name, 试剂盒码: sample.code },
        actions: { 出具报告: () => (sample.reportedAt = now()) },
      })),
}
