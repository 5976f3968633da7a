import type { Page } from '@playwright/test'
import { goodsNamed } from '../../sandbox/world/goods/goods'

interface PlacedOrder {
  orderCode: string
  orderAmount: number
}

/** Whoever is logged in buys this, as the checkout is asked for it, and hasn't paid yet. */
export async function placePurchase(page: Page, purchase: object): Promise<PlacedOrder> {
  const post = async (call: string, data: object) =>
    (await (await page.request.post(`/frontier-trade-web/frontapi/checkout/${call}/post`, { data })).json()).data
  const { sessionId } = await post('initorder', purchase)
  return post('submitorder', { sessionId })
}

/** So many of each. */
export const placeOrder = (page: Page, wanted: Record<string, number>) =>
  placePurchase(page, {
    businessType: 10,
    mpList: Object.entries(wanted).map(([name, num]) => ({ storeMpId: goodsNamed(name).skus[0].id, num })),
  })
