import type { Page } from '@playwright/test'
import { goodsNamed } from '../../sandbox/world/goods/goods'
import { tell } from '../shopper'

interface PlacedOrder {
  orderCode: string
  orderAmount: number
}

/** Whoever is logged in buys this, as the checkout is asked for it, and hasn't paid yet. */
export async function placePurchase(page: Page, purchase: object): Promise<PlacedOrder> {
  const { sessionId } = await tell(page, '/frontier-trade-web/frontapi/checkout/initorder/post', purchase)
  return tell(page, '/frontier-trade-web/frontapi/checkout/submitorder/post', { sessionId })
}

/** So many of each. */
export const placeOrder = (page: Page, wanted: Record<string, number>) =>
  placePurchase(page, {
    businessType: 10,
    mpList: Object.entries(wanted).map(([name, num]) => ({ storeMpId: goodsNamed(name).skus[0].id, num })),
  })
