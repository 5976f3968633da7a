import type { CheckoutAnswer, CheckoutInfo, CheckoutStore } from '@/api/checkout'

/** What there is none of may be left out. */
const none = { deliveryMode: {}, mpList: [], num: 0, freight: 0, freightAmount: 0, finalAmount: 0 }

/** What the buyer may do stays as it was when an answer doesn't say. */
export function wholeCheckout(answer: CheckoutAnswer, former?: CheckoutInfo): CheckoutInfo {
  const { orderId } = answer
  const children = answer.children?.map((store) => ({ orderId, ...none, ...store }))
  return {
    ...none,
    totalAmount: 0,
    ...answer,
    orderConfig: answer.orderConfig ?? former?.orderConfig ?? {},
    mpList: answer.mpList?.length ? answer.mpList : (children ?? []).flatMap(({ mpList }) => mpList),
    children,
  }
}

/** A checkout that isn't split holds one choice of delivery, invoice and note for the goods of all its stores. */
export function storesOf(whole: CheckoutInfo | undefined): CheckoutStore[] {
  if (!whole) return []
  if (whole.children?.length) return whole.children
  const ids = new Set(whole.mpList.map(({ storeId }) => String(storeId)))
  if (ids.size < 2) return [whole]
  return [...ids].map((id) => {
    const mpList = whole.mpList.filter(({ storeId }) => String(storeId) === id)
    const [{ storeId, storeName }] = mpList
    return { ...whole, mpList, storeId, storeName: id === String(whole.storeId) ? whole.storeName : storeName }
  })
}
