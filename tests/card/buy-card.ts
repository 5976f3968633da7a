import type { Page } from '@playwright/test'
import { placeOrder } from '../order/place-order'

/** Buys and pays so many cards for whoever is logged in. Answers with the order's code. */
export async function buyCard(page: Page, name: string, num = 1): Promise<string> {
  const { orderCode } = await placeOrder(page, { [name]: num })
  await page.request.post(`/sandbox/orders/${orderCode}/付款`)
  return orderCode
}
