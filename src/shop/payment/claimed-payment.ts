import { readonly, ref } from 'vue'

/** The payment provider's notice to the back end may come so much later than the shopper, in ms. */
const patience = 30_000

const order = ref<string>()
let end: ReturnType<typeof setTimeout>

/**
 * The order that a payment app has just called paid, while the back end doesn't know yet. Who pays it again now pays
 * twice, also from a cashier that is opened anew.
 */
export const claimedOrder = readonly(order)

export function noteClaim(orderCode: string): void {
  order.value = orderCode
  clearTimeout(end)
  end = setTimeout(forgetClaim, patience)
}

/** The back end knows. The same card may be bought again at once. */
export const forgetClaim = (): void => void (order.value = undefined)
