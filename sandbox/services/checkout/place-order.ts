/*
 * Turns a calculated checkout into an order, or returns the existing order when the balance of a
 * pre-sale is due. placeOrder first checks choices, price and payment password, then draws gifts,
 * builds the lines and takes the resources. The gifts are added to the calculation that later
 * steps read, so they must be drawn before the lines are built and the stock is taken. Stock,
 * coupons, cart rows and orders are shared collections that are changed in place, and a refusal is
 * thrown as an error.
 */
import { randomInt } from 'node:crypto'
import { businessTypes } from '@/api/codes/cart'
import { checkoutRefusals, submitRefusals } from '@/api/codes/checkout'
import { orderSource } from '@/api/codes/order'
import { mobile as isMobile } from '@/utils/validators'
import {
  statusAfterPayment,
  addresses,
  bargains,
  addTransactionsIfCovered,
  captainGroupByCode,
  cartExtras,
  cartLines,
  deliveryMethodIds,
  lotteryDraws,
  dropRows,
  productAndSkuById,
  grouponById,
  preSaleTermsForOrder,
  isServiceProduct,
  changeGiftCardBalance,
  memberDiscountCodes,
  memberCoupons,
  newOrderCode,
  now,
  findOrOpenCaptainGroup,
  findOpenCaptainGroup,
  optionTextOf,
  orders,
  orderStatus,
  ownMoneyTransactions,
  payOrder,
  promotionUses,
  receiverOf,
  ticketSubjectOfCheckout,
  stockOf,
  subtractFromStock,
  consumeVerificationTicket,
  warehouseNumberOf,
  verificationMethods,
  toCents,
  divideByWeights,
  total,
  toYuan,
  type Checkout,
  type Member,
  type Order,
  type OrderLine,
  type SubOrder,
  type UsedByOrder,
  type VerificationTicket,
} from '../../world'
import { deliveryMethodCodes, isAppointmentPossible, pickupAddressOfStore } from './delivery'
import { earningsOf, stationKeeperEarnings, type Sharers } from './earnings'
import { orderWithBalanceDue, refuseCheckout, type PricedCheckoutGoods } from './goods'
import {
  needsDeliveryFromStore,
  amountFromOwnAccounts,
  deliveryTimesTextOf,
  type AddOn,
  type CalculatedCheckout,
  type CheckoutPart,
} from './calculate'

/**
 * Throws at the first choice that no longer holds. placeOrder calls this before it uses up the
 * verification ticket or takes stock.
 */
function assertChoicesValid(checkout: Checkout, calculated: CalculatedCheckout) {
  const { parts, goods } = calculated
  // The goods may have left the cart, since the member has bought them in another checkout.
  const isStillInCart = ({ wanted }: PricedCheckoutGoods) =>
    !wanted.isOfCart || cartLines.some(({ id }) => id === wanted.itemId)
  // Goods that were bought directly have no cart row and pass. One missing row refuses the whole
  // checkout.
  if (!goods.every(isStillInCart))
    throw refuseCheckout(checkoutRefusals.purchaseOver, '购物车中的商品已下单或已移除，请重新选择')
  if (deliveryTimesTextOf(calculated) !== checkout.shownTimes)
    throw refuseCheckout(checkoutRefusals.sessionEnded, '配送或自提时间有变化，请重新确认')
  // The chosen pickup person may have been deleted meanwhile.
  if (checkout.stationId && !addresses.some(({ id }) => id === checkout.receiverId))
    throw refuseCheckout('1', '请选择提货人')
  // Only a pickup in the store needs a date and a mobile number, and only a pickup point needs an
  // address id.
  for (const { delivery } of parts) {
    const { code, estimateDate, pickupAddressId, pickupMobile = '' } = delivery.mode
    if (code === deliveryMethodCodes.inStore && !estimateDate) throw refuseCheckout('1', '请选择自提时间')
    if (code === deliveryMethodCodes.inStore && !isMobile(pickupMobile))
      throw refuseCheckout('1', '请输入正确的提货电话')
    if (code === deliveryMethodCodes.atPoint && !pickupAddressId) throw refuseCheckout('1', '请选择自提点')
  }
  const services = goods.filter(({ product }) => isServiceProduct(product))
  const appointments = services.map(({ wanted }) => checkout.times[wanted.itemId])
  // A service without an appointment gives undefined here, so this check must come before the one
  // that judges the times. Without services both pass, since every() is true for an empty list.
  if (!appointments.every(Boolean)) throw refuseCheckout('1', '请选择服务时间')
  if (!appointments.every(isAppointmentPossible)) throw refuseCheckout('1', '预约的服务时间已过，请重新选择')
}

/**
 * Builds one line for ordinary goods and one for each piece of a combo, then appends the add-ons.
 * goods and owed must have the same order, since owed[index] is the amount for goods[index].
 */
function newOrderLines({ goods, owed, addOns }: CalculatedCheckout, checkout: Checkout): OrderLine[] {
  // Ids continue from the highest line id of the last order, which works because placeOrder
  // appends new orders at the end. Without orders the first line gets 2001.
  let id = Math.max(2000, ...(orders.at(-1)?.lines.map((line) => line.id) ?? []))
  const bought = goods.flatMap(({ wanted, product, sku, contents, each }, index): Omit<OrderLine, 'id'>[] => {
    const time = checkout.times[wanted.itemId]
    const { extras, parts, comboParts } = contents
    const chosenParts = product.set?.isChosen ? parts.map((part) => part.product.name).join('、') : ''
    // Goods that aren't a combo are treated as a single piece, so the same split works for both.
    // The price is turned into yuan because the weights below convert it back to cents.
    const pieces = comboParts.length ? comboParts : [{ product, sku, price: toYuan(each), num: 1 }]
    const packaging = toCents(product.packagePrice ?? 0) * wanted.num
    // Shares what is owed, including packaging, among the pieces by their value. Example: pieces
    // at ¥60 × 1 and ¥20 × 2 have the weights 6000 and 4000. The number of combos is left out,
    // since it would multiply all weights alike.
    const paid = divideByWeights(
      owed[index] + packaging,
      pieces.map(({ price, num }) => toCents(price) * num),
    )
    // Three combos with two of a piece give a line with num 6. The first line carries sets 3 and
    // the member's choice, the others sets 0 and no choice, so adding up sets counts each combo
    // once.
    return pieces.map((piece, pieceIndex) => ({
      skuId: piece.sku.id,
      productId: piece.product.id,
      // A combo is sent by one store, even if other stores sell some of its goods separately.
      storeId: product.storeId,
      name: piece.product.name,
      picture: piece.sku.picture,
      options: [optionTextOf(piece.sku), ...extras.map(({ name }) => name), chosenParts].filter(Boolean).join(' '),
      price: piece.price,
      num: piece.num * wanted.num,
      sets: comboParts.length ? (pieceIndex ? 0 : wanted.num) : undefined,
      paid: paid[pieceIndex],
      serviceTime: time && `${time.date} ${time.from}:00`,
      choice: pieceIndex ? undefined : { extras: wanted.extras, parts: wanted.parts, combo: wanted.combo },
      liveId: wanted.liveId,
      hermesOrderCode: findOpenCaptainGroup(wanted.hermesOrderCode, checkout.campaignId)?.code,
    }))
  })
  const added = addOns.map(({ deal, product, sku, price, num }) => ({
    skuId: sku.id,
    productId: product.id,
    storeId: deal.storeIds[0],
    name: product.name,
    picture: sku.picture,
    options: optionTextOf(sku),
    price: toYuan(price),
    num,
    addedAs: deal.type,
  }))
  return [...bought, ...added].map((line) => ({ ...line, id: ++id }))
}

/** Returns the name of the delivery. Pre-sales with a deposit offer no choice and are sent as ordinary parcels. */
function deliveryNameOf(checkout: Checkout, { goods, delivery }: CheckoutPart) {
  // The order of the checks decides: services win over a station, and a station wins over the name
  // of the chosen mode.
  if (areAllServices(goods)) return '到店服务'
  if (checkout.stationId) return '自提点自提'
  return delivery.mode.name ?? (needsDeliveryFromStore(checkout, goods) ? '普通快递' : '')
}
const areAllServices = (goods: PricedCheckoutGoods[]) => goods.every(({ product }) => isServiceProduct(product))

function newSubOrder(checkout: Checkout, part: CheckoutPart): SubOrder {
  const { store, goods, delivery, freight, final } = part
  const { code, estimateDate, estimateStartTime, estimateEndTime, pickupAddress, pickupMobile } = delivery.mode
  const { note, invoice } = checkout.stores[store.id] ?? {}
  // Services count as in the store whatever code their delivery mode has, so their pickup point is
  // the store itself. Other parts use the pickup address of the mode, if there is one.
  const isInStore = areAllServices(goods) || code === deliveryMethodCodes.inStore
  const point = isInStore ? pickupAddressOfStore(store) : pickupAddress
  return {
    storeId: store.id,
    delivery: deliveryNameOf(checkout, part),
    deliveryId:
      code === deliveryMethodCodes.byStore
        ? deliveryMethodIds.byRider
        : isInStore
          ? deliveryMethodIds.inStore
          : undefined,
    pickupPoint: point && {
      name: point.detailAddress!,
      address: point.fullAddress!,
      latitude: point.lat,
      longitude: point.lng,
    },
    expected: estimateDate ? `${estimateDate} ${estimateStartTime}-${estimateEndTime}` : undefined,
    pickupMobile,
    note,
    invoice,
    freight,
    final,
  }
}

/**
 * Takes the stock, coupons, points and money for the order. All of this happens in one step, so that no other request
 * can use them in between.
 */
function deductResources(
  checkout: Checkout,
  calculated: CalculatedCheckout,
  member: Member,
  code: string,
): UsedByOrder {
  const { goods, addOns, area, coupons, points, needPoints, commission, wallet, giftCards, pickingCard } = calculated
  const usedCards = giftCards.filter(({ amount }) => amount > 0)
  // This record is kept in the order as taken. Counts are multiplied by the quantity bought: two
  // sets with a part of num 3 take 2 sets and 6 of the part. The first combo part is skipped
  // because the main goods are already listed. Add-ons come with their final count. The points
  // cover both the discount and a price in points.
  const used: UsedByOrder = {
    stock: [
      ...addOns,
      ...goods.flatMap(({ wanted, product, sku, contents }) =>
        [{ product, sku, num: 1 }, ...contents.parts, ...contents.comboParts.slice(1)].map((piece) => ({
          ...piece,
          num: piece.num * wanted.num,
        })),
      ),
    ].map(({ product, sku, num }) => ({ skuId: sku.id, warehouse: warehouseNumberOf(product, area), num })),
    promotions: goods.flatMap(({ promotion, sku, wanted }) =>
      promotion && checkout.kind !== businessTypes.bargain
        ? { promotionId: promotion.id, skuId: sku.id, num: wanted.num }
        : [],
    ),
    couponIds: coupons.map(({ id }) => id),
    codeIds: calculated.code ? [calculated.code.id] : [],
    points: points + needPoints,
    commission,
    wallet,
    pickingCard: pickingCard?.code,
    giftCards: usedCards.map(({ card, amount }) => ({ id: card.id, amount })),
    prizeIds: goods.flatMap(({ wanted }) => wanted.prizeId ?? []),
    bargainId: checkout.bargainId,
  }
  // The member's own balances are charged before anything else changes. If they don't cover the
  // order, the refusal leaves stock, coupons, gift cards and cart as they were.
  const isPaid = addTransactionsIfCovered(
    ...ownMoneyTransactions({ code, memberId: member.id, pointsPrice: needPoints }, 'spend', used),
  )
  if (!isPaid) throw refuseCheckout('1', '您的积分不足')
  used.stock.forEach(subtractFromStock)
  for (const use of used.promotions) promotionUses.push({ ...use, memberId: member.id })
  for (const coupon of memberCoupons) if (used.couponIds.includes(coupon.id)) coupon.usedAt = now()
  for (const code of memberDiscountCodes) if (used.codeIds.includes(code.id)) code.usedAt = now()
  // The amount is in cents, but the change of the card balance is given in yuan.
  for (const { card, amount } of usedCards) changeGiftCardBalance(card.id, code, -toYuan(amount))
  if (pickingCard) pickingCard.usedAt = now()
  for (const draw of lotteryDraws) if (used.prizeIds?.includes(draw.id)) draw.claimedAt = now()
  const bought = new Set(goods.filter(({ wanted }) => wanted.isOfCart).map(({ wanted }) => wanted.itemId))
  dropRows(cartLines, ({ id }) => bought.has(id))
  // Extras are matched by member and kind of business, not by cart row, so they are dropped only
  // if this checkout bought something from the cart.
  if (bought.size)
    dropRows(cartExtras, ({ memberId, businessType }) => memberId === member.id && businessType === checkout.kind)
  return used
}

const orderSources: Record<number, number> = {
  [businessTypes.groupBuy]: orderSource.groupBuy,
  [businessTypes.points]: orderSource.points,
  [businessTypes.scan]: orderSource.scanAndGo,
  [businessTypes.deposit]: orderSource.presell,
  [businessTypes.communityGroup]: orderSource.neighbourhood,
}

/** Draws a surprise gift for each deal that has one, from the gifts that are in stock. */
const drawSurpriseGifts = ({ surprises, area }: CalculatedCheckout): AddOn[] =>
  surprises.flatMap((deal) => {
    const inStock = deal
      .surprises!.map((id) => productAndSkuById(id)!)
      .filter(({ product, sku }) => stockOf(product, sku!, area) > 0)
    // randomInt throws for a maximum of 0, so an empty list uses 1. Index 0 then finds nothing,
    // and the deal gives no gift. With three gifts in stock the index is 0, 1 or 2.
    const { product, sku } = inStock[randomInt(inStock.length || 1)] ?? {}
    return product && sku ? { deal, product, sku, price: 0, num: 1 } : []
  })

interface Submission extends Sharers {
  sign?: unknown
}

/**
 * Creates the order of a checkout. The balance of a pre-sale belongs to an existing order, so this order is returned.
 */
export function placeOrder(
  checkout: Checkout,
  calculated: CalculatedCheckout,
  member: Member,
  submission: Submission,
): Order {
  // For a balance, the existing order only takes over the notes and invoices of this checkout.
  // Nothing is deducted and no order is added.
  if (checkout.kind === businessTypes.balance) {
    const order = orderWithBalanceDue(checkout.balanceOf, member)
    for (const subOrder of order.parts) {
      const { note, invoice } = checkout.stores[subOrder.storeId] ?? {}
      Object.assign(subOrder, { note, invoice })
    }
    return order
  }
  assertChoicesValid(checkout, calculated)
  if (calculated.final !== checkout.shown)
    throw refuseCheckout(checkoutRefusals.pricesChanged, '您购买的商品价格发生了变化，请重新确认')
  const isPayPasswordProof = ({ memberId, way, subject }: VerificationTicket) =>
    memberId === member.id && way === verificationMethods.payPassword && subject === ticketSubjectOfCheckout(checkout)
  const spent = amountFromOwnAccounts(calculated)
  // The conditions stop early: a changed amount is refused without using up the ticket, and a
  // checkout that spends no own money needs no ticket.
  if (spent !== checkout.ownMoney || (spent && !consumeVerificationTicket(submission.sign, isPayPasswordProof)))
    throw refuseCheckout(submitRefusals.passwordUnproven, '支付密码验证已失效，请重新输入')

  calculated.addOns.push(...drawSurpriseGifts(calculated))
  const { parts, goods, address, points, commission, wallet, giftCards, final } = calculated
  const [{ promotion, wanted }] = goods
  const receiver = addresses.find(({ id }) => id === checkout.receiverId) ?? address
  // The code is needed before the order exists, because deductResources passes it on to the money
  // and gift card transactions.
  const code = newOrderCode()
  const lines = newOrderLines(calculated, checkout)
  const groupon = grouponById(checkout.campaignId)
  const group = captainGroupByCode(lines.find(({ hermesOrderCode }) => hermesOrderCode)?.hermesOrderCode)
  // The fields are evaluated from top to bottom. deductResources may throw at taken, which comes
  // before a captain group can be opened at hermesOrderCode and before the order is stored. The
  // bill is in cents, whereas deliveryFee is in yuan.
  const order: Order = {
    code,
    memberId: member.id,
    status: orderStatus.toPay,
    source: orderSources[checkout.kind] ?? orderSource.mall,
    storeId: parts[0].store.id,
    lines,
    deliveryFee: toYuan(calculated.freight),
    receiver: receiver ? receiverOf(receiver) : { name: member.nickname, mobile: member.mobile, address: '' },
    createdAt: now(),
    parts: parts.map((part) => newSubOrder(checkout, part)),
    bill: {
      goods: calculated.goodsAmount,
      freight: calculated.freight,
      packaging: calculated.packaging,
      deals: total(calculated.deals.map(({ off }) => off)),
      coupons: total(calculated.coupons.map(({ amount }) => amount)),
      codes: calculated.code?.cut ?? 0,
      points,
      commission,
      wallet,
      giftCards: total(giftCards.map(({ amount }) => amount)),
      pickingCard: calculated.pickingCard && calculated.goodsAmount,
      final,
    },
    taken: deductResources(checkout, calculated, member, code),
    // Goods with a deposit are bought alone, so the first line has the promotion.
    preSale: checkout.kind === businessTypes.deposit ? preSaleTermsForOrder(promotion!, wanted.num) : undefined,
    pointsPrice: calculated.needPoints || undefined,
    isPaidLater: checkout.payType === 2,
    campaignId: promotion?.id,
    groupCode: checkout.groupCode,
    hermesOrderCode: (group ?? (groupon && findOrOpenCaptainGroup(groupon, 0)))?.code,
    stationId: checkout.stationId,
    earnings: [
      ...earningsOf(submission, member, lines, group),
      ...stationKeeperEarnings(checkout.stationId, member, lines),
    ],
  }
  orders.push(order)
  const bargain = bargains.find(({ id }) => id === checkout.bargainId)
  if (bargain) bargain.orderCode = order.code
  // An order with nothing left to pay is paid at once, even if payment on delivery was chosen.
  // Otherwise payment on delivery skips the wait for money, and the remaining orders stay at
  // toPay.
  if (!final) payOrder(order)
  else if (order.isPaidLater) order.status = statusAfterPayment(order)
  return order
}
