import { invoiceTypes } from '@/api/codes/invoice'
import { confirm } from '@/hooks'

/** Shows that the invoice was requested. Resolves when the member closes the message. */
export const showInvoiceRequested = ({ invoiceType }: { invoiceType: number }) =>
  confirm({
    showTitle: true,
    title: '提交成功',
    content:
      invoiceType === invoiceTypes.vat
        ? '当前新增抬头为增值税专用发票抬头，需要在审核通过后使用，审核状态可在发票中心-抬头管理中查看'
        : '开票申请提交成功，发票会在订单完成后进行开票',
    showCancelButton: false,
  })
