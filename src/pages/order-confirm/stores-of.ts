import type { CheckoutAnswer, CheckoutInfo, CheckoutStore, DeliveryMode, DeliveryOption } from '@/api/checkout'
import { HermesType } from '@/api/hermes-type'
import { toCents } from '@/utils/cents'
import { formHasValue } from '@/utils/form-has-value'

/** The same delivery has the same key. */
export const deliveryKey = ({ code, subCode }: Pick<DeliveryMode, 'code' | 'subCode'>) => `${code}-${subCode || 0}`

/** What there is none of may be left out. */
const none = { deliveryMode: {}, mpList: [], num: 0, freight: 0, freightAmount: 0 }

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
 * Tell the parts of an order apart, in the next session, too: of a part only its name is promised. One store may have two,
 * such as goods in stock and a pre-sale.
 */
function keysOf(parts: Partial<CheckoutStore>[]) {
  const names = parts.map(({ storeName, storeId }) => String(storeName ?? storeId))
  return names.map((name, place) => `${name} ${names.slice(0, place).filter((other) => other === name).length}`)
}

/** What the buyer may do, and where the goods go, stays as it was when an answer doesn't say. */
export function wholeCheckout(answer: CheckoutAnswer, former?: CheckoutInfo): CheckoutInfo {
  const { orderId } = answer
  const finalAmount = isFree(answer) ? 0 : undefined
  const keys = keysOf(answer.children ?? [])
  const children = answer.children?.map((store, at) => ({ orderId, ...none, finalAmount, ...store, key: keys[at] }))
  return {
    key: keysOf([answer])[0],
    ...none,
    finalAmount,
    totalAmount: 0,
    ...answer,
    orderConfig: answer.orderConfig ?? former?.orderConfig ?? {},
    // Who picks up at a station may have been deleted.
    receiveAddress:
      answer.receiveAddress ??
      (former?.hermesSubType === HermesType.communityPickup ? undefined : former?.receiveAddress),
    mpList: answer.mpList?.length ? answer.mpList : (children ?? []).flatMap(({ mpList }) => mpList),
    children,
  }
}

type Part = Partial<CheckoutStore>
/** Each part of an answer, beside what was known of it. */
function withFormer(
  answer: CheckoutAnswer,
  former: CheckoutInfo | undefined,
  merge: (part: Part, before?: Part) => Part,
) {
  const keys = keysOf(answer.children ?? [])
  const formerOf = (at: number) => former?.children?.find(({ key }) => key === keys[at])
  const children = answer.children?.map((store, at) => merge(store, formerOf(at)))
  return { ...merge(answer, former), children }
}

/** The answer to a chosen delivery may tell little of what is on offer: the rest stays, with the phone that was given. */
export const withOptions = (answer: CheckoutAnswer, former?: CheckoutInfo): CheckoutAnswer =>
  withFormer(answer, former, ({ deliveryList = [], ...part }, before) => {
    const held: DeliveryMode = part.deliveryMode ?? {}
    const renew = (option: DeliveryOption) => {
      const isSame = (one: DeliveryMode) => deliveryKey(one) === deliveryKey(option)
      const pickupMobile = isSame(held) && held.pickupMobile
      return { ...option, ...formHasValue(deliveryList.find(isSame)), ...(pickupMobile && { pickupMobile }) }
    }
    return { ...part, deliveryList: before?.deliveryList?.length ? before.deliveryList.map(renew) : deliveryList }
  })

/** A later answer needn't repeat these. What else it doesn't name is gone: a store, a gift, a coupon's worth. */
const lasting = [
  'storeId',
  'storeName',
  'communityGroupHermesId',
  'hermesSubType',
  'hermesName',
  'orderConfig',
  'deliveryList',
  'deliveryMode',
  'invoiceConfigVO',
  'payTypeList',
  'payType',
  'num',
  'totalAmount',
] as const satisfies (keyof CheckoutInfo)[]

function stillOf(former: Partial<CheckoutInfo> = {}, { deliveryList = [], payTypeList = [] }: CheckoutAnswer) {
  const { deliveryMode = {}, payType } = former
  const gone: Partial<Record<keyof CheckoutInfo, boolean>> = {
    deliveryMode:
      deliveryList.length > 0 && !deliveryList.some((one) => deliveryKey(one) === deliveryKey(deliveryMode)),
    payType: payTypeList.length > 0 && !payTypeList.some((one) => one.payType === payType?.payType),
  }
  const names = lasting.filter((name) => former[name] !== undefined && !gone[name])
  return Object.fromEntries(names.map((name) => [name, former[name]]))
}

/** The same checkout, asked for once more. */
export const renewed = (answer: CheckoutAnswer, former?: CheckoutInfo): CheckoutAnswer =>
  withFormer(answer, former, (part, before) => ({ ...stillOf(before, part), ...part }))

/** Whose note and invoice a store has. */
export const choiceKey = ({ key, wholeKey = key }: CheckoutStore) => wholeKey!

/** A checkout that isn't split holds one choice of delivery, invoice and note for the goods of all its stores. */
export function storesOf(whole: CheckoutInfo | undefined): CheckoutStore[] {
  if (!whole) return []
  if (whole.children?.length) return whole.children
  const ids = new Set(whole.mpList.map(({ storeId }) => String(storeId)))
  if (ids.size < 2) return [whole]
  return [...ids].map((id) => {
    const mpList = whole.mpList.filter(({ storeId }) => String(storeId) === id)
    const [{ storeId, storeName }] = mpList
    const isMain = id === String(whole.storeId)
    return { ...whole, key: id, wholeKey: whole.key, mpList, storeId, storeName: isMain ? whole.storeName : storeName }
  })
}
