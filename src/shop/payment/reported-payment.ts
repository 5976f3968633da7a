import { readonly, ref } from 'vue'

/**
 * Time in ms for which a payment app's report of success is believed. The payment provider may inform the back end that
 * much later than the shopper returns.
 */
const trustTime = 30_000

const reportedOrder = ref<string>()
let forgetTimer: ReturnType<typeof setTimeout>

/**
 * Code of an order that a payment app has reported as paid, while the back end doesn't know of the payment yet. The
 * cashier must not accept a second payment for it, even if it is closed and opened again.
 */
export const reportedPaidOrderCode = readonly(reportedOrder)

export function rememberReportedPayment(orderCode: string): void {
  reportedOrder.value = orderCode
  clearTimeout(forgetTimer)
  forgetTimer = setTimeout(forgetReportedPayment, trustTime)
}

/**
 * Clears `reportedPaidOrderCode`. The cashier does this as soon as the back end has confirmed the payment, and doesn't
 * wait for the 30 seconds to pass. Otherwise, a member who buys the same equity card (a card with benefits) again at
 * once would return to the order that is already paid.
 */
export const forgetReportedPayment = (): void => void (reportedOrder.value = undefined)
