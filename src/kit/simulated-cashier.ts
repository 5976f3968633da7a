import { send } from './http'
import { openSheet } from './sheet'

const outcomes: Record<string, string> = { 支付成功: 'success', 取消支付: 'cancel', 支付失败: 'fail' }

/**
 * Simulates the payment provider's payment page in a browser, where no payment app can open. Like the real page, it
 * reports a successful payment to the back end before the shopper returns. Resolves with "success", "cancel" or "fail",
 * or with an empty text if the shopper just closes the page.
 */
export async function openSimulatedCashier(name: string, order: Record<string, string>): Promise<string> {
  const text = `${order.body ?? ''}\n¥${(Number(order.trxamt ?? 0) / 100).toFixed(2)}`
  const choice = await openSheet({ title: `${name} · 模拟收银台`, text, choices: Object.keys(outcomes) })
  if (choice !== '支付成功') return outcomes[choice ?? ''] ?? ''
  return (await reportPayment(order)) ? 'success' : 'fail'
}

/**
 * Reports the payment to the sandbox, and returns whether the sandbox accepted it. A real back end gets no report,
 * since it accepts only those of the real provider. The simulated payment then fails.
 */
async function reportPayment({ notify_url: url = '', ...order }: Record<string, string>): Promise<boolean> {
  if (new URL(url, location.href).origin !== location.origin) return false
  try {
    const { statusCode } = await send({ url, method: 'POST', form: true, data: { ...order, trxstatus: '0000' } })
    return statusCode < 400
  } catch {
    return false
  }
}
