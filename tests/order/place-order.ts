import type { Page } from '@playwright/test'
import { goodsNamed } from '../../sandbox/world/goods/goods'

/** Whoever is logged in buys so many of each, and hasn't paid yet. */
export async function placeOrder(
  page: Page,
  wanted: Record<string, number>,
): Promise<{ orderCode: string; orderAmount: number }> {
  const post = async (call: string, data: object) =>
    (await (await page.request.post(`/frontier-trade-web/frontapi/checkout/${call}/post`, { data })).json()).data
  const mpList = Object.entries(wanted).map(([name, num]) => ({ storeMpId: goodsNamed(name).skus[0].id, num }))
  const { sessionId } = await post('initorder', { businessType: 10, mpList })
  return post('submitorder', { sessionId })
}
