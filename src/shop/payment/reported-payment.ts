import { readonly, ref } from 'vue'

/**
 * Time in ms for which the app believes another app's report that an order was paid. The payment provider may take that
 * long to inform the back end.
 */
const trustTime = 30_000

const reportedOrder = ref<string>()
let forgetTimer: ReturnType<typeof setTimeout>

/**
 * Code of an order that a payment app has reported as paid, while the back end doesn't know of the payment yet. The
 * payment page must not accept a second payment for this order.
 */
export const reportedPaidOrderCode = readonly(reportedOrder)

export function rememberReportedPayment(orderCode: string): void {
  reportedOrder.value = orderCode
  clearTimeout(forgetTimer)
  forgetTimer = setTimeout(forgetReportedPayment, trustTime)
}

/**
 * Clears `reportedPaidOrderCode` when the back end has confirmed the payment. A member who buys the same equity card
 * again at once would otherwise get to the order that is already paid.
 */
export const forgetReportedPayment = (): void => void (reportedOrder.value = undefined)
