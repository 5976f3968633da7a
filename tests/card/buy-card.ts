import type { Page } from '@playwright/test'
import { goodsNamed } from '../../sandbox/world'

/** Buys and pays so many cards for whoever is logged in. Answers with the order's code. */
export async function buyCard(page: Page, name: string, num = 1): Promise<string> {
  const mpList = [{ storeMpId: goodsNamed(name).skus[0].id, num }]
  const orderCode = await page.evaluate(async (mpList) => {
    const { minRequest } = window.$utils
    const checkout = '/frontier-trade-web/frontapi/checkout'
    const { sessionId } = (await minRequest.post(`${checkout}/initorder/post`, { businessType: 10, mpList })).data
    return (await minRequest.post(`${checkout}/submitorder/post`, { sessionId })).data.orderCode
  }, mpList)
  await page.request.post(`/sandbox/orders/${orderCode}/付款`)
  return orderCode
}
