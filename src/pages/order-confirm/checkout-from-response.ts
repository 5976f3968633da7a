import type { CheckoutResponse, CheckoutInfo, CheckoutLine, CheckoutStore, DeliveryMode } from '@/api/checkout'
import { HermesType } from '@/api/codes/promotion'
import { toCents } from '@/utils/amounts'

/** Returns a key for comparing delivery options. */
export const deliveryKeyOf = ({ code, subCode }: Pick<DeliveryMode, 'code' | 'subCode'>) => `${code}-${subCode || 0}`

const fieldDefaults = { deliveryMode: {}, mpList: [], freight: 0, freightAmount: 0 }

const pieceCountOf = (lines: CheckoutLine[] = []) => lines.reduce((sum, { num }) => sum + num, 0)

/** Returns the amount that the member's points, commission, gift cards and wallet pay, in yuan. */
export const ownAccountTotalOf = ({
  pointShare,
  commissionAmount = 0,
  giftCardAmount = 0,
  walletAmount = 0,
}: CheckoutResponse) => (pointShare?.usedMoney ?? 0) + commissionAmount + giftCardAmount + walletAmount

/** Returns the amount left to pay, in cents: goods, delivery and packaging, minus everything that reduces the price. */
export function centsLeftToPay(order: CheckoutResponse) {
  const { totalAmount = 0, freightAmount = 0, packageAmount = 0 } = order
  const { hermesAmount = 0, couponShare = 0, referralShare = 0, pickupCardAmount = 0 } = order
  const offers = hermesAmount + couponShare + referralShare + pickupCardAmount
  return toCents(totalAmount + freightAmount + packageAmount) - toCents(offers + ownAccountTotalOf(order))
}

/** The service may leave out a `finalAmount` of 0. */
const isNothingLeftToPay = (order: CheckoutResponse) =>
  order.finalAmount === undefined ? centsLeftToPay(order) <= 0 : order.finalAmount === 0

/**
 * Whether the goods are free, such as trials and prizes. Their order line may still have the normal price. Goods aren't
 * free if a coupon pays for them, or if only a deposit is due now.
 */
export function areGoodsFree(order: CheckoutResponse) {
  const { finalAmount = NaN, couponShare = 0, referralShare = 0, freightAmount = 0, packageAmount = 0 } = order
  const paid = finalAmount + ownAccountTotalOf(order) + couponShare + referralShare
  return toCents(paid) <= toCents(freightAmount + packageAmount) && !order.mpList?.some(({ presell }) => presell)
}

/**
 * Returns a key for each store's part of an order. It consists of the store's name, since only this is sure to stay the
 * same in a new session, and of a number, since a store may have two parts, such as goods in stock and a pre-sale.
 */
function storeKeysOf(parts: Partial<CheckoutStore>[]) {
  const names = parts.map(({ storeName, storeId }) => String(storeName ?? storeId))
  return names.map((name, index) => `${name} ${names.slice(0, index).filter((other) => other === name).length}`)
}

/**
 * Fields that keep their value if a later response leaves them out. Other missing fields, such as a gift or a coupon's
 * reduction, no longer apply.
 */
const lastingFields = [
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
 * Fills in `lastingFields` that are missing in `response` from the previous response, `former`, if they are still
 * valid. After a change of the delivery, the previous list of delivery options stays, since the response may contain
 * only some of them.
 */
function fillInFromFormer<Part extends CheckoutResponse>(
  response: Part,
  former: CheckoutResponse = {},
  isToDelivery = false,
): Part {
  const completed =
    isToDelivery && former.deliveryList?.length ? { ...response, deliveryList: former.deliveryList } : response
  const { deliveryList = [], payTypeList = [] } = completed
  const { deliveryMode = {}, payType, hermesSubType } = former
  const isOutdated: Partial<Record<keyof CheckoutInfo, boolean>> = {
    deliveryMode:
      deliveryList.length > 0 && !deliveryList.some((one) => deliveryKeyOf(one) === deliveryKeyOf(deliveryMode)),
    payType: payTypeList.length > 0 && !payTypeList.some((one) => one.payType === payType?.payType),
    // At a pickup station, `receiveAddress` is the person who picks up the goods. If the response leaves this person
    // out, they may have been deleted.
    receiveAddress: hermesSubType === HermesType.communityPickup,
  }
  const names = lastingFields.filter((name) => former[name] !== undefined && !isOutdated[name])
  return { ...Object.fromEntries(names.map((name) => [name, former[name]])), ...completed }
}

/**
 * Returns the checkout from a response. A missing field gets its value in the previous checkout, `former`, if this is
 * still valid, or a default.
 */
export function checkoutFromResponse(
  response: CheckoutResponse,
  former?: CheckoutInfo,
  isToDelivery = false,
): CheckoutInfo {
  const whole = fillInFromFormer(response, former, isToDelivery)
  const { orderId } = whole
  const finalAmount = isNothingLeftToPay(whole) ? 0 : undefined
  const keys = storeKeysOf(whole.children ?? [])
  const children = whole.children?.map((part, index) => {
    const formerPart = former?.children?.find(({ key }) => key === keys[index])
    const completedPart = fillInFromFormer(part, formerPart, isToDelivery)
    return {
      orderId,
      ...fieldDefaults,
      finalAmount,
      num: pieceCountOf(completedPart.mpList),
      ...completedPart,
      key: keys[index],
    }
  })
  const mpList = whole.mpList?.length ? whole.mpList : (children ?? []).flatMap(({ mpList }) => mpList)
  return {
    key: storeKeysOf([whole])[0],
    ...fieldDefaults,
    finalAmount,
    totalAmount: 0,
    orderConfig: {},
    num: pieceCountOf(mpList),
    ...whole,
    mpList,
    children,
  }
}

/**
 * Returns the key under which a store's note and invoice are saved. Stores that share one note and invoice have the
 * same key.
 */
export const noteAndInvoiceKeyOf = ({ key, wholeKey = key }: CheckoutStore) => wholeKey!

/**
 * Returns the stores of a checkout. If the service hasn't split the checkout by store, all stores share one delivery,
 * invoice and note, and no store has sums of its own.
 */
export function checkoutStoresOf(whole: CheckoutInfo | undefined): CheckoutStore[] {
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
      num: pieceCountOf(mpList),
      packageAmount: undefined,
      finalAmount: undefined,
      needTotalPoint: undefined,
    }
  })
}
