import type { CheckoutAnswer, CheckoutInfo, CheckoutStore } from '@/api/checkout'
import { toCents } from '@/utils/cents'

/** What there is none of may be left out. */
const none = { deliveryMode: {}, mpList: [], num: 0, freight: 0, freightAmount: 0 }

const sum = (...amounts: (number | undefined)[]) => amounts.reduce<number>((all, one) => all + toCents(one ?? 0), 0)
/** So may the sum to pay, if all that the order costs is taken off. */
function isFree(order: CheckoutAnswer) {
  if (order.finalAmount !== undefined) return order.finalAmount === 0
  const offers = sum(order.hermesAmount, order.couponShare, order.referralShare, order.pickupCardAmount)
  const ownMoney = sum(order.pointShare?.usedMoney, order.commissionAmount, order.walletAmount, order.giftCardAmount)
  return sum(order.totalAmount, order.freightAmount, order.packageAmount) <= offers + ownMoney
}

/** What the buyer may do stays as it was when an answer doesn't say. */
export function wholeCheckout(answer: CheckoutAnswer, former?: CheckoutInfo): CheckoutInfo {
  const { orderId } = answer
  const finalAmount = isFree(answer) ? 0 : undefined
  const children = answer.children?.map((store) => ({ orderId, ...none, finalAmount, ...store }))
  return {
    ...none,
    finalAmount,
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
