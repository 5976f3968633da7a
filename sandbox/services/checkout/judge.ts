import { businessTypes } from '@/api/codes/cart'
import { checkoutRefusals } from '@/api/codes/checkout'
import { HermesType } from '@/api/codes/promotion'
import {
  balanceOf,
  cartExtras,
  dealsOn,
  giftCardsOf,
  grouponArrivalPeriodOf,
  goodsOf,
  grouponOf,
  isCard,
  isPickable,
  isService,
  isSpendable,
  madeUntil,
  now,
  orderOf,
  ownCommission,
  pickingCardOf,
  stockOf,
  stationById,
  storeOf,
  usableCoupons,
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
  chosenCoupons,
  evaluateDiscountCodes,
  evaluateCoupons,
  isUsableNow,
  subtractCoupons,
  makeSubtract,
  type Payable,
} from './coupons'
import { deliveryOf, deliveryOptions, stationPoint, type Delivery } from './delivery'
import { findGoods, stop, allowsCoupons, type Goods } from './goods'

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
export interface Part {
  store: Store
  goods: Goods[]
  addOns: AddOn[]
  /** Whether the order will include a surprise gift, which is drawn at random. */
  hasSurprise?: boolean
  delivery: Delivery
  packaging: number
  /** Delivery fee after coupons, no matter whether money or points pay for it. */
  freight: number
  /** Amount that the member still has to pay after points and balances. */
  final: number
}

type Bought = Pick<Checkout, 'kind' | 'goods'>

/** Whether the goods are cards. Cards are bought separately, so either all goods are cards or none. */
const hasCards = ({ goods }: Pick<Checkout, 'goods'>) => goods.some(({ skuId }) => isCard(goodsOf(skuId)!.product))

/**
 * Whether the goods need a delivery. Services, cards and goods of scan shopping, which shoppers take home themselves,
 * need none.
 */
export const isSentAway = ({ kind, goods }: Bought) =>
  kind !== businessTypes.scan && !hasCards({ goods }) && !goods.every(({ skuId }) => isService(goodsOf(skuId)!.product))

/** Whether one store's goods need a delivery. Another store of the same checkout may provide a service instead. */
export const isPartSent = ({ kind }: Checkout, goods: Goods[]) =>
  isSentAway({ kind, goods: goods.map(({ wanted }) => wanted) })

/**
 * Returns the times of delivery and pickup that the app shows, as a text to compare. The day on which a parcel arrives
 * is part of the delivery's name.
 */
export const timesOf = ({ parts }: CalculatedCheckout) =>
  JSON.stringify(parts.map(({ delivery: { mode } }) => [mode.name, mode.estimateDate, mode.estimateStartTime]))

/**
 * Whether the minimum amounts for a delivery and for a free parcel are ignored. This is so for trials, prizes,
 * bargains, and goods bought with points or a picking card.
 */
export const isSentFree = ({ kind }: Checkout) =>
  [
    businessTypes.trial,
    businessTypes.points,
    businessTypes.prize,
    businessTypes.pickingCard,
    businessTypes.bargain,
  ].some((free) => free === kind)

/** Whether the checkout is for a pre-sale with a deposit. Such goods are delivered free. */
const isPreSale = ({ kind }: Checkout) => kind === businessTypes.deposit || kind === businessTypes.balance

export const isOrdinary = ({ kind, goods }: Bought) =>
  allowsCoupons(kind, ...goods.map(({ skuId }) => goodsOf(skuId)!.product))

function partsOf(checkout: Checkout, goods: Goods[], address: Address | undefined): Part[] {
  const stores = [...new Set(goods.map(({ product }) => product.storeId))].map((id) => storeOf(id)!)
  const groupon = grouponOf(checkout.campaignId)
  const parts = stores.map((store) => {
    const own = goods.filter(({ product }) => product.storeId === store.id)
    const amount = isSentFree(checkout) ? Infinity : total(own.map(({ amount }) => amount))
    const options = deliveryOptions(store, amount, address, checkout.point, stores.length === 1)
    const station = stationById(checkout.stationId)
    const isSent = isPartSent(checkout, own) && !station && !isPreSale(checkout)
    // Pre-sale goods are sent on their date, goods that are made to order once they are ready, and neighbours'
    // purchases after their end.
    const sentAt = Math.max(
      now(),
      ...own.map(({ preSale }) => (preSale && 'deliveryTime' in preSale && preSale.deliveryTime) || 0),
      ...own.map(({ product }) => madeUntil(product) ?? 0),
      (groupon && grouponArrivalPeriodOf(groupon)?.from) ?? 0,
    )
    const delivery: Delivery = isSent
      ? options.length
        ? deliveryOf(options, checkout.stores[store.id] ?? {}, address?.mobile ?? '', sentAt)
        : { options, mode: { freight: 0 }, freight: 0 }
      : { options: [], mode: { freight: 0 }, freight: 0 }
    if (isSent && store.delivery) delivery.missing = Math.max(0, toCents(store.delivery.minAmount) - amount)
    if (station) delivery.mode = { freight: 0, pickupAddressId: station.id, pickupAddress: stationPoint(station) }
    const packaging = total(own.map(({ product, wanted }) => toCents(product.packagePrice ?? 0) * wanted.num))
    return {
      part: { store, goods: own, addOns: [], delivery, packaging, freight: 0, final: 0 },
      isRefused: isSent && !options.length,
    }
  })
  const refused = parts.filter(({ isRefused }) => isRefused).map(({ part }) => part.store)
  const left = parts.filter(({ isRefused }) => !isRefused).map(({ part }) => part)
  if (refused.length && !(checkout.skipsStores && left.length))
    throw stop(
      checkoutRefusals.storesApart,
      '以下店铺无法合并结算',
      refused.map(({ name, logo }) => ({ storeName: name, logoUrl: logo })),
    )
  return left
}

/**
 * Returns the gifts and add-ons that the member has chosen in the cart. Those of a deal that the goods no longer reach
 * are left out.
 */
function findAddOns(checkout: Checkout, reached: Deal[], area: unknown): AddOn[] {
  if (!checkout.goods.some(({ isOfCart }) => isOfCart)) return []
  const own = cartExtras.filter((extra) => extra.memberId === checkout.memberId && extra.businessType === checkout.kind)
  return own.flatMap(({ dealId, skuId, num }) => {
    const deal = reached.find(({ id }) => id === dealId)
    const offer = deal?.extras?.find((extra) => extra.skuId === skuId)
    const { product, sku } = goodsOf(skuId)!
    if (!deal || !offer) return []
    if (stockOf(product, sku!, area) < num)
      throw stop(checkoutRefusals.extraRunOut, `${product.name}已被领完`, {
        errorMessage: { type: deal.type === HermesType.gift ? 1 : 2, mpId: skuId, mpName: product.name },
      })
    return { deal, product, sku: sku!, price: toCents(offer.price), num }
  })
}

/** Returns the picking card that pays for the goods. A picking card is valid for one piece of a certain product. */
function cardFor(checkout: Checkout, [one, ...others]: Goods[]) {
  const card = pickingCardOf(checkout.cardCode, checkout.memberId)
  if (!card || !isPickable(card)) throw stop(checkoutRefusals.purchaseOver, '提货卡已使用或已过期')
  if (others.length || one.wanted.num !== 1 || one.sku.id !== card.skuId)
    throw stop(checkoutRefusals.purchaseOver, '提货卡不能兑换该商品')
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
  const parts = partsOf(checkout, findGoods(checkout, area, member), address)
  const goods = parts.flatMap((part) => part.goods)
  const { distribution, target } = grouponOf(checkout.campaignId) ?? {}
  if (distribution && target && total(goods.map(({ amount }) => amount)) < toCents(target.value))
    throw stop(checkoutRefusals.purchaseOver, `单笔订单满${target.value}元起送`)
  const isForAll = isOrdinary(checkout)
  const payables: Payable[] = [
    ...goods.map(({ product, sku, amount }) => ({ storeId: product.storeId, skuId: sku.id, left: amount })),
    ...parts.map(({ store, delivery }) => ({ storeId: store.id, left: delivery.freight })),
  ]
  const all = payables.map((_, index) => index)
  const subtract = makeSubtract(payables)
  const left = () => total(payables.map(({ left }) => left))

  const bought = goods.map((one) => ({
    product: one.product,
    amount: toYuan(one.amount),
    isApart: !!one.contents.combo || one.promotion?.type === HermesType.seckill,
    index: goods.indexOf(one),
  }))
  const reached = isForAll ? dealsOn(bought).filter(({ reached }) => reached) : []
  const deals = reached
    .filter(({ off }) => off > 0)
    .map(({ deal, lines, off, reached }) => {
      const indexes = lines.map(({ index }) => index)
      subtract(toCents(off), indexes)
      return { deal, off: toCents(off), least: reached!.least, skuIds: indexes.map((index) => goods[index].sku.id) }
    })
  const addOns = findAddOns(
    checkout,
    reached.map(({ deal }) => deal),
    area,
  )

  const deposit = orderOf(checkout.balanceOf)?.preSale?.swell ?? 0
  subtract(deposit, all)

  const ofGoods = goods.map((_, index) => index)
  const pickingCard = checkout.kind === businessTypes.pickingCard ? cardFor(checkout, goods) : undefined
  if (pickingCard) subtract(goods[0].amount, ofGoods)

  const evaluatedCoupons = isForAll ? evaluateCoupons(usableCoupons(member.id), payables) : []
  const thresholds = payables.map((payable) => ({ ...payable }))
  const chosen = chosenCoupons(checkout, evaluatedCoupons.filter(isUsableNow), payables)
  const coupons = subtractCoupons(chosen, payables, subtract)

  const codes = isForAll ? evaluateDiscountCodes(member, total(ofGoods.map((index) => payables[index].left))) : []
  const code = codes.find(({ id, cut }) => cut > 0 && checkout.codeIds.includes(id))
  if (code) subtract(code.cut, ofGoods)
  const owed = ofGoods.map((index) => payables[index].left)

  // Add-ons don't count for coupons and discount codes, so their price is added only now.
  const addOnMoney = total(addOns.map(({ price, num }) => price * num))
  const surprises = reached.filter(({ deal }) => deal.surprises).map(({ deal }) => deal)
  for (const part of parts) {
    part.hasSurprise = surprises.some(({ storeIds }) => storeIds.includes(part.store.id))
    part.addOns = addOns.filter(({ deal }) => deal.storeIds.includes(part.store.id))
    const more = part.packaging + total(part.addOns.map(({ price, num }) => price * num))
    all.push(payables.push({ storeId: part.store.id, left: more }) - 1)
  }
  parts.forEach((part, index) => (part.freight = payables[goods.length + index].left))
  const due = left()
  const pay = (isUsed: boolean, balance: number) => {
    const amount = isUsed ? Math.max(0, Math.min(balance, left())) : 0
    subtract(amount, all)
    return amount
  }
  // 100 points are worth 1 yuan. Points can pay for half of the order at most.
  const points = pay(isForAll && checkout.usesPoints, Math.min(balanceOf(member.id, 'points'), Math.floor(due / 2)))
  const commission = pay(isForAll && checkout.usesCommission, ownCommission(member.id))
  const wallet = pay(isForAll && checkout.usesWallet, balanceOf(member.id, 'wallet'))
  const giftCards = (isForAll ? giftCardsOf(member.id).filter(isSpendable) : []).map((card) => ({
    card,
    isChecked: checkout.giftCardIds.includes(card.id),
    amount: pay(checkout.giftCardIds.includes(card.id), toCents(card.balance)),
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
    isForAll,
    isSent: isSentAway(checkout),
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
    final: checkout.kind === businessTypes.deposit ? depositDue : left(),
  }
}

export type CalculatedCheckout = ReturnType<typeof calculateCheckout>

/** Returns the amount in cents that is paid from the member's own accounts. */
export const ownMoney = ({ points, commission, wallet, giftCards }: CalculatedCheckout) =>
  points + commission + wallet + total(giftCards.map(({ amount }) => amount))
