import type { CheckoutAnswer, CheckoutInfo, CheckoutLine, CheckoutStore, DeliveryMode } from '@/api/checkout'
import { HermesType } from '@/api/codes/promotion'
import { toCents } from '@/utils/cents'

/** The same delivery has the same key. */
export const deliveryKey = ({ code, subCode }: Pick<DeliveryMode, 'code' | 'subCode'>) => `${code}-${subCode || 0}`

/** What there is none of may be left out. */
const none = { deliveryMode: {}, mpList: [], freight: 0, freightAmount: 0 }

const piecesOf = (lines: CheckoutLine[] = []) => lines.reduce((sum, { num }) => sum + num, 0)

/** What the member's own money pays: points, commission, cards and wallet. */
export const ownMoneyOf = ({
  pointShare,
  commissionAmount = 0,
  giftCardAmount = 0,
  walletAmount = 0,
}: CheckoutAnswer) => (pointShare?.usedMoney ?? 0) + commissionAmount + giftCardAmount + walletAmount

/** In cents: what an order costs, without all that is taken off it. */
export function restOf(order: CheckoutAnswer) {
  const { totalAmount = 0, freightAmount = 0, packageAmount = 0 } = order
  const { hermesAmount = 0, couponShare = 0, referralShare = 0, pickupCardAmount = 0 } = order
  const offers = hermesAmount + couponShare + referralShare + pickupCardAmount
  return toCents(totalAmount + freightAmount + packageAmount) - toCents(offers + ownMoneyOf(order))
}

/** The sum to pay may be left out, too, if nothing is left. */
const isFree = (order: CheckoutAnswer) =>
  order.finalAmount === undefined ? restOf(order) <= 0 : order.finalAmount === 0

/**
 * What is tried or was won costs its freight at most, though its line may show what others pay. A coupon or a small deposit
 * makes nothing free.
 */
export function costsNothing(order: CheckoutAnswer) {
  const { finalAmount = NaN, couponShare = 0, referralShare = 0, freightAmount = 0, packageAmount = 0 } = order
  const paid = finalAmount + ownMoneyOf(order) + couponShare + referralShare
  return toCents(paid) <= toCents(freightAmount + packageAmount) && !order.mpList?.some(({ presell }) => presell)
}

/**
 * Tell the parts of an order apart, in the next session, too: of a part only its name is promised. One store may have two,
 * such as goods in stock and a pre-sale.
 */
function keysOf(parts: Partial<CheckoutStore>[]) {
  const names = parts.map(({ storeName, storeId }) => String(storeName ?? storeId))
  return names.map((name, place) => `${name} ${names.slice(0, place).filter((other) => other === name).length}`)
}

/** A later answer needn't repeat these. Whatever else it leaves out is gone: a store, a gift, a coupon's worth. */
const lasting = [
  'storeId',
  'storeName',
  'communityGroupHermesId',
  'hermesSubType',
  'hermesName',
  'orderConfig',
  'receiveAddress',
  'deliveryList',
  'deliveryMode',
  'invoiceConfigVO',
  'payTypeList',
  'payType',
  'totalAmount',
] as const satisfies (keyof CheckoutInfo)[]

/**
 * An answer, be it the whole checkout or one store's part, with what still holds of the one before. That to a chosen
 * delivery may tell little of what else is on offer.
 */
function withLasting<Part extends CheckoutAnswer>(told: Part, former: CheckoutAnswer = {}, isToDelivery = false): Part {
  const answer = isToDelivery && former.deliveryList?.length ? { ...told, deliveryList: former.deliveryList } : told
  const { deliveryList = [], payTypeList = [] } = answer
  const { deliveryMode = {}, payType, hermesSubType } = former
  const isGone: Partial<Record<keyof CheckoutInfo, boolean>> = {
    deliveryMode:
      deliveryList.length > 0 && !deliveryList.some((one) => deliveryKey(one) === deliveryKey(deliveryMode)),
    payType: payTypeList.length > 0 && !payTypeList.some((one) => one.payType === payType?.payType),
    // Who picks up at a station may have been deleted.
    receiveAddress: hermesSubType === HermesType.communityPickup,
  }
  const names = lasting.filter((name) => former[name] !== undefined && !isGone[name])
  return { ...Object.fromEntries(names.map((name) => [name, former[name]])), ...answer }
}

export function wholeCheckout(answer: CheckoutAnswer, former?: CheckoutInfo, isToDelivery = false): CheckoutInfo {
  const whole = withLasting(answer, former, isToDelivery)
  const { orderId } = whole
  const finalAmount = isFree(whole) ? 0 : undefined
  const keys = keysOf(whole.children ?? [])
  const children = whole.children?.map((part, at) => {
    const before = former?.children?.find(({ key }) => key === keys[at])
    const own = withLasting(part, before, isToDelivery)
    return { orderId, ...none, finalAmount, num: piecesOf(own.mpList), ...own, key: keys[at] }
  })
  const mpList = whole.mpList?.length ? whole.mpList : (children ?? []).flatMap(({ mpList }) => mpList)
  return {
    key: keysOf([whole])[0],
    ...none,
    finalAmount,
    totalAmount: 0,
    orderConfig: {},
    num: piecesOf(mpList),
    ...whole,
    mpList,
    children,
  }
}

/** Whose note and invoice a store has. */
export const choiceKey = ({ key, wholeKey = key }: CheckoutStore) => wholeKey!

/**
 * A checkout that isn't split holds one choice of delivery, invoice and note for the goods of all its stores. Its sums are
 * told for the whole alone.
 */
export function storesOf(whole: CheckoutInfo | undefined): CheckoutStore[] {
  if (!whole) return []
  if (whole.children?.length) return whole.children
  const ids = new Set(whole.mpList.map(({ storeId }) => String(storeId)))
  if (ids.size < 2) return [whole]
  return [...ids].map((id) => {
    const mpList = whole.mpList.filter(({ storeId }) => String(storeId) === id)
    const [{ storeId, storeName }] = mpList
    const isMain = id === String(whole.storeId)
    return {
      ...whole,
      key: id,
      wholeKey: whole.key,
      mpList,
      storeId,
      storeName: isMain ? whole.storeName : storeName,
      num: piecesOf(mpList),
      packageAmount: undefined,
      finalAmount: undefined,
      needTotalPoint: undefined,
    }
  })
}
