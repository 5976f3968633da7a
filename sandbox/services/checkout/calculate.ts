import { businessTypes } from '@/api/codes/cart'
import { checkoutRefusals } from '@/api/codes/checkout'
import { HermesType } from '@/api/codes/promotion'
import {
  balanceOf,
  cartExtras,
  findDealsFor,
  giftCardsOf,
  grouponArrivalPeriodOf,
  productAndSkuById,
  grouponById,
  isPrepaidCard,
  isPickingCardUsable,
  isServiceProduct,
  isGiftCardSpendable,
  madeToOrderReadyTimeOf,
  now,
  orderByCode,
  spendableCommissionOf,
  findPickingCard,
  stockOf,
  stationById,
  storeById,
  usableCouponsOf,
  toCents,
  total,
  toYuan,
  type Address,
  type Checkout,
  type Deal,
  type Member,
  type Product,
  type Sku,
  type Store,
} from '../../world'
import {
  chosenOrBestCoupons,
  evaluateDiscountCodes,
  evaluateCoupons,
  isUsableNow,
  subtractCoupons,
  makeProportionalSubtractor,
  type Payable,
} from './coupons'
import { chosenDeliveryOf, deliveryOptions, pickupAddressOfStation, type Delivery } from './delivery'
import { priceAndCheckGoods, refuseCheckout, allowsCoupons, type PricedCheckoutGoods } from './goods'

/** A gift, or goods at a reduced price, which a deal adds to the order. */
export interface AddOn {
  deal: Deal
  product: Product
  sku: Sku
  /** Price in cents of one piece. */
  price: number
  num: number
}

/** One store's part of a checkout. All amounts are in cents. */
export interface CheckoutPart {
  store: Store
  goods: PricedCheckoutGoods[]
  addOns: AddOn[]
  /** Whether the order will include a gift that is drawn at random. */
  hasSurpriseGift?: boolean
  delivery: Delivery
  packaging: number
  /** Delivery fee after coupons, no matter whether money or points pay for it. */
  freight: number
  /** Amount that remains to be paid after points and balances are subtracted. */
  final: number
}

type KindAndGoods = Pick<Checkout, 'kind' | 'goods'>

/** Whether the goods are cards. Cards are bought separately, so either all goods are cards or none. */
const containsPrepaidCards = ({ goods }: Pick<Checkout, 'goods'>) =>
  goods.some(({ skuId }) => isPrepaidCard(productAndSkuById(skuId)!.product))

/**
 * Whether the goods need a delivery. Services, cards and goods of scan shopping, which shoppers take home themselves,
 * need none.
 */
export const needsDelivery = ({ kind, goods }: KindAndGoods) =>
  kind !== businessTypes.scan &&
  !containsPrepaidCards({ goods }) &&
  !goods.every(({ skuId }) => isServiceProduct(productAndSkuById(skuId)!.product))

/** Whether one store's goods need a delivery. Another store of the same checkout may provide a service instead. */
export const needsDeliveryFromStore = ({ kind }: Checkout, goods: PricedCheckoutGoods[]) =>
  needsDelivery({ kind, goods: goods.map(({ wanted }) => wanted) })

/**
 * Returns the delivery and pickup times that the app shows, as one text that can be compared. The name of a parcel
 * delivery contains the day of arrival, so the text includes it.
 */
export const deliveryTimesTextOf = ({ parts }: CalculatedCheckout) =>
  JSON.stringify(parts.map(({ delivery: { mode } }) => [mode.name, mode.estimateDate, mode.estimateStartTime]))

/** Whether the minimum amounts for a delivery and for a free parcel don't apply, as for trials and prizes. */
export const hasNoMinimumAmounts = ({ kind }: Checkout) =>
  [
    businessTypes.trial,
    businessTypes.points,
    businessTypes.prize,
    businessTypes.pickingCard,
    businessTypes.bargain,
  ].some((free) => free === kind)

/** Whether the checkout is for a pre-sale with a deposit. The delivery of such goods is free of charge. */
const isDepositPreSale = ({ kind }: Checkout) => kind === businessTypes.deposit || kind === businessTypes.balance

export const checkoutAllowsCoupons = ({ kind, goods }: KindAndGoods) =>
  allowsCoupons(kind, ...goods.map(({ skuId }) => productAndSkuById(skuId)!.product))

function checkoutPartsOf(
  checkout: Checkout,
  goods: PricedCheckoutGoods[],
  address: Address | undefined,
): CheckoutPart[] {
  const stores = [...new Set(goods.map(({ product }) => product.storeId))].map((id) => storeById(id)!)
  const groupon = grouponById(checkout.campaignId)
  const parts = stores.map((store) => {
    const own = goods.filter(({ product }) => product.storeId === store.id)
    const amount = hasNoMinimumAmounts(checkout) ? Infinity : total(own.map(({ amount }) => amount))
    const options = deliveryOptions(store, amount, address, checkout.point, stores.length === 1)
    const station = stationById(checkout.stationId)
    const isSent = needsDeliveryFromStore(checkout, own) && !station && !isDepositPreSale(checkout)
    // Pre-sale goods are sent on their date, goods that are made to order once they are ready, and neighbours'
    // purchases after their end.
    const sentAt = Math.max(
      now(),
      ...own.map(({ preSale }) => (preSale && 'deliveryTime' in preSale && preSale.deliveryTime) || 0),
      ...own.map(({ product }) => madeToOrderReadyTimeOf(product) ?? 0),
      (groupon && grouponArrivalPeriodOf(groupon)?.from) ?? 0,
    )
    const delivery: Delivery = isSent
      ? options.length
        ? chosenDeliveryOf(options, checkout.stores[store.id] ?? {}, address?.mobile ?? '', sentAt)
        : { options, mode: { freight: 0 }, freight: 0 }
      : { options: [], mode: { freight: 0 }, freight: 0 }
    if (isSent && store.delivery) delivery.missing = Math.max(0, toCents(store.delivery.minAmount) - amount)
    if (station)
      delivery.mode = { freight: 0, pickupAddressId: station.id, pickupAddress: pickupAddressOfStation(station) }
    const packaging = total(own.map(({ product, wanted }) => toCents(product.packagePrice ?? 0) * wanted.num))
    return {
      part: { store, goods: own, addOns: [], delivery, packaging, freight: 0, final: 0 },
      isRefused: isSent && !options.length,
    }
  })
  const refused = parts.filter(({ isRefused }) => isRefused).map(({ part }) => part.store)
  const accepted = parts.filter(({ isRefused }) => !isRefused).map(({ part }) => part)
  if (refused.length && !(checkout.skipsStores && accepted.length))
    throw refuseCheckout(
      checkoutRefusals.storesApart,
      '以下店铺无法合并结算',
      refused.map(({ name, logo }) => ({ storeName: name, logoUrl: logo })),
    )
  return accepted
}

/**
 * Returns the gifts and add-ons that the member has chosen in the cart, if the goods still reach the minimum of their
 * deal.
 */
function findChosenAddOns(checkout: Checkout, reached: Deal[], area: unknown): AddOn[] {
  if (!checkout.goods.some(({ isOfCart }) => isOfCart)) return []
  const own = cartExtras.filter((extra) => extra.memberId === checkout.memberId && extra.businessType === checkout.kind)
  return own.flatMap(({ dealId, skuId, num }) => {
    const deal = reached.find(({ id }) => id === dealId)
    const offer = deal?.extras?.find((extra) => extra.skuId === skuId)
    const { product, sku } = productAndSkuById(skuId)!
    if (!deal || !offer) return []
    if (stockOf(product, sku!, area) < num)
      throw refuseCheckout(checkoutRefusals.extraRunOut, `${product.name}已被领完`, {
        errorMessage: { type: deal.type === HermesType.gift ? 1 : 2, mpId: skuId, mpName: product.name },
      })
    return { deal, product, sku: sku!, price: toCents(offer.price), num }
  })
}

/** Returns the picking card (prepaid card for one piece of a certain product) that pays for the goods. */
function usablePickingCardFor(checkout: Checkout, [one, ...others]: PricedCheckoutGoods[]) {
  const card = findPickingCard(checkout.cardCode, checkout.memberId)
  if (!card || !isPickingCardUsable(card)) throw refuseCheckout(checkoutRefusals.purchaseOver, '提货卡已使用或已过期')
  if (others.length || one.wanted.num !== 1 || one.sku.id !== card.skuId)
    throw refuseCheckout(checkoutRefusals.purchaseOver, '提货卡不能兑换该商品')
  return card
}

/**
 * Works out a whole checkout from current records: its goods, deliveries and discounts, and the amount to pay.
 *
 * The amounts are subtracted in this order: deals, a paid deposit or a picking card, coupons, a discount code, points,
 * commission, wallet, gift cards.
 */
export function calculateCheckout(checkout: Checkout, member: Member, address?: Address) {
  const station = stationById(checkout.stationId)
  const area = station?.place.district.code ?? address?.regionCode ?? checkout.areaCode
  const parts = checkoutPartsOf(checkout, priceAndCheckGoods(checkout, area, member), address)
  const goods = parts.flatMap((part) => part.goods)
  const { distribution, target } = grouponById(checkout.campaignId) ?? {}
  if (distribution && target && total(goods.map(({ amount }) => amount)) < toCents(target.value))
    throw refuseCheckout(checkoutRefusals.purchaseOver, `单笔订单满${target.value}元起送`)
  const allowsDiscounts = checkoutAllowsCoupons(checkout)
  const payables: Payable[] = [
    ...goods.map(({ product, sku, amount }) => ({ storeId: product.storeId, skuId: sku.id, left: amount })),
    ...parts.map(({ store, delivery }) => ({ storeId: store.id, left: delivery.freight })),
  ]
  const allIndexes = payables.map((_, index) => index)
  const subtract = makeProportionalSubtractor(payables)
  const amountLeft = () => total(payables.map(({ left }) => left))

  const bought = goods.map((one) => ({
    product: one.product,
    amount: toYuan(one.amount),
    isApart: !!one.contents.combo || one.promotion?.type === HermesType.seckill,
    index: goods.indexOf(one),
  }))
  const reached = allowsDiscounts ? findDealsFor(bought).filter(({ reached }) => reached) : []
  const deals = reached
    .filter(({ off }) => off > 0)
    .map(({ deal, lines, off, reached }) => {
      const indexes = lines.map(({ index }) => index)
      subtract(toCents(off), indexes)
      return { deal, off: toCents(off), least: reached!.least, skuIds: indexes.map((index) => goods[index].sku.id) }
    })
  const addOns = findChosenAddOns(
    checkout,
    reached.map(({ deal }) => deal),
    area,
  )

  const deposit = orderByCode(checkout.balanceOf)?.preSale?.swell ?? 0
  subtract(deposit, allIndexes)

  const goodsIndexes = goods.map((_, index) => index)
  const pickingCard = checkout.kind === businessTypes.pickingCard ? usablePickingCardFor(checkout, goods) : undefined
  if (pickingCard) subtract(goods[0].amount, goodsIndexes)

  const evaluatedCoupons = allowsDiscounts ? evaluateCoupons(usableCouponsOf(member.id), payables) : []
  const thresholds = payables.map((payable) => ({ ...payable }))
  const chosen = chosenOrBestCoupons(checkout, evaluatedCoupons.filter(isUsableNow), payables)
  const coupons = subtractCoupons(chosen, payables, subtract)

  const codes = allowsDiscounts
    ? evaluateDiscountCodes(member, total(goodsIndexes.map((index) => payables[index].left)))
    : []
  const code = codes.find(({ id, cut }) => cut > 0 && checkout.codeIds.includes(id))
  if (code) subtract(code.cut, goodsIndexes)
  const owed = goodsIndexes.map((index) => payables[index].left)

  // Add-ons don't count for coupons and discount codes, so their price is added only after these are subtracted.
  const addOnMoney = total(addOns.map(({ price, num }) => price * num))
  const surprises = reached.filter(({ deal }) => deal.surprises).map(({ deal }) => deal)
  for (const part of parts) {
    part.hasSurpriseGift = surprises.some(({ storeIds }) => storeIds.includes(part.store.id))
    part.addOns = addOns.filter(({ deal }) => deal.storeIds.includes(part.store.id))
    const more = part.packaging + total(part.addOns.map(({ price, num }) => price * num))
    allIndexes.push(payables.push({ storeId: part.store.id, left: more }) - 1)
  }
  parts.forEach((part, index) => (part.freight = payables[goods.length + index].left))
  const due = amountLeft()
  const payWithBalance = (isUsed: boolean, balance: number) => {
    const amount = isUsed ? Math.max(0, Math.min(balance, amountLeft())) : 0
    subtract(amount, allIndexes)
    return amount
  }
  // 100 points are worth 1 yuan. Points can pay for half of the order at most.
  const points = payWithBalance(
    allowsDiscounts && checkout.usesPoints,
    Math.min(balanceOf(member.id, 'points'), Math.floor(due / 2)),
  )
  const commission = payWithBalance(allowsDiscounts && checkout.usesCommission, spendableCommissionOf(member.id))
  const wallet = payWithBalance(allowsDiscounts && checkout.usesWallet, balanceOf(member.id, 'wallet'))
  const giftCards = (allowsDiscounts ? giftCardsOf(member.id).filter(isGiftCardSpendable) : []).map((card) => ({
    card,
    isChecked: checkout.giftCardIds.includes(card.id),
    amount: payWithBalance(checkout.giftCardIds.includes(card.id), toCents(card.balance)),
  }))
  for (const part of parts)
    part.final = total(payables.filter(({ storeId }) => storeId === part.store.id).map(({ left }) => left))

  const depositDue = total(goods.map(({ preSale, wanted }) => toCents(preSale?.deposit ?? 0) * wanted.num))
  return {
    parts,
    goods,
    /**
     * Amount in cents to pay for each line of goods, after coupons and discount codes but before points and balances.
     */
    owed,
    address,
    allowsDiscounts,
    isSent: needsDelivery(checkout),
    area,
    addOns,
    surprises,
    deals,
    evaluatedCoupons,
    thresholds,
    coupons,
    codes,
    code,
    points,
    commission,
    wallet,
    giftCards,
    needPoints: total(goods.map(({ points, wanted }) => points * wanted.num)),
    goodsAmount: total(goods.map(({ amount }) => amount)) + addOnMoney,
    freight: total(parts.map(({ delivery }) => delivery.freight)),
    packaging: total(parts.map(({ packaging }) => packaging)),
    deposit,
    pickingCard,
    final: checkout.kind === businessTypes.deposit ? depositDue : amountLeft(),
  }
}

export type CalculatedCheckout = ReturnType<typeof calculateCheckout>

/** Returns the amount in cents that is paid from the member's own accounts. */
export const amountFromOwnAccounts = ({ points, commission, wallet, giftCards }: CalculatedCheckout) =>
  points + commission + wallet + total(giftCards.map(({ amount }) => amount))
