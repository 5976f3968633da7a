import type { Page } from '@playwright/test'
import { productByName } from '../../sandbox/world/goods/goods'
import { postToServer } from '../shopper'

interface PlacedOrder {
  orderCode: string
  orderAmount: number
}

/** Orders goods for the logged-in member, without paying. `purchase` is what the checkout sends when it opens. */
export async function placePurchase(page: Page, purchase: object): Promise<PlacedOrder> {
  const { sessionId } = await postToServer(page, '/frontier-trade-web/frontapi/checkout/initorder/post', purchase)
  return postToServer(page, '/frontier-trade-web/frontapi/checkout/submitorder/post', { sessionId })
}

/** Orders goods by their names, each with the number of pieces. The order isn't paid yet. */
export const placeOrder = (page: Page, piecesByName: Record<string, number>) =>
  placePurchase(page, {
    businessType: 10,
    mpList: Object.entries(piecesByName).map(([name, num]) => ({ storeMpId: productByName(name).skus[0].id, num })),
  })
