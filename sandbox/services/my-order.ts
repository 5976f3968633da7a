/*
 * Answers the app's requests about a member's orders: lists, details, badges, pickup codes and the
 * changes a buyer may make. Stored orders become responses in layers: fields that the list and the
 * details share are built once, and each view adds its own. Requests that change an order first
 * look it up for the caller, then check whether the change is allowed, and only then alter the
 * stored order. Deleting merely hides an order, so some queries start from all orders and others
 * from the visible ones. The alternatives at the end reshape finished responses.
 */
import {
  buyTypes,
  countDownTypes,
  deliveryTimeTypes,
  orderFilterTypes,
  orderPaymentTypes,
  orderTypes,
  presellStatus,
  presellTypes,
  productSaleTypes,
} from '@/api/codes/order'
import { HermesType } from '@/api/codes/promotion'
import { returnTypes } from '@/api/codes/return'
import type {
  BoughtGoods,
  OrderCodes,
  OrderCounts,
  OrderFilterGroup,
  OrderItem,
  OrderPresell,
  OrderRecord,
  SubOrder,
} from '@/api/my-order'
import { sameId } from '@/utils/same-id'
import { formatTime } from '@/utils/server-time'
import {
  toList,
  needsLogin,
  defineAlternatives,
  pageResponse,
  refuse,
  defineServices,
  type MemberCall,
} from '../service'
import {
  addressesOf,
  badgeCounts,
  homeDeliverySubOrdersOf,
  canCancelOrder,
  canChangeAddress,
  canDelayReceipt,
  canDeleteOrder,
  canDeliver,
  canConfirmReceipt,
  cancelOrder,
  captainGroupsOf,
  grouponArrivalPeriodOf,
  grouponById,
  boughtCardKindOf,
  day,
  deliveryMethodIds,
  refundableFreightOf,
  goodsAmount,
  productAndSkuById,
  invoicedAmount,
  needsStationPickup,
  awaitsTrialDraw,
  isNeverSent,
  linesOfSubOrder,
  linesToCollect,
  linesToReview,
  now,
  openSharingOffersOf,
  ordersOf,
  orderStatus,
  subOrderStatusText,
  paymentYuan,
  findOrCreatePickupCodes,
  itemCountOfLine,
  pieceCountsOf,
  preSaleStatus,
  confirmReceipt,
  receiverOf,
  returnDeadlineOf,
  availableReturnTypes,
  settingLists,
  settingTexts,
  orderStateOf,
  storeById,
  storeIdsForInvoiceRequest,
  timeText,
  serviceUsableUntil,
  roundYuan,
  total,
  toYuan,
  type Order,
  type OrderLine,
} from '../world'
import { nextParcelFields } from './my-order/parcels'
import { hasGoodsNamed, ownOrder } from './own-order'
import { goodsRow } from './product/info'

/**
 * A missing time gives undefined, so the field stays empty instead of showing a made-up date.
 */
const optionalTimeText = (time?: number) => (time ? timeText(time) : undefined)

/**
 * Builds one line of goods for sub-orders and list rows alike. The price in points is stored for
 * the whole order, so 300 points for 3 pieces give 100 each. A line without a store of its own
 * takes the order's store.
 */
const orderItemOf = (order: Order, line: OrderLine): OrderItem => ({
  id: line.id,
  soItemId: line.id,
  orderCode: order.code,
  storeId: line.storeId ?? order.storeId,
  storeMpId: line.skuId,
  seriesParentId: line.productId,
  liveId: line.liveId,
  productCname: line.name,
  productPicPath: line.picture,
  standard: line.options,
  productPriceSale: line.price,
  productPricePoint: order.pointsPrice && order.pointsPrice / line.num, // an order from the points mall has a single line of goods
  productItemNum: line.num,
  productItemAmount: roundYuan(line.price * line.num),
  buyType: line.addedAs === HermesType.addOn ? buyTypes.addOn : undefined,
  productSaleType: line.addedAs === HermesType.gift ? productSaleTypes.gift : undefined,
  serviceTimeStart: line.serviceTime,
  serviceDateTimeStr: line.serviceTime,
  expiryTime: optionalTimeText(serviceUsableUntil(order, line)),
  supportedReturnTypes: availableReturnTypes(order, line),
})

/** Returns the time at which the goods of a neighbours' purchase can be picked up, if they are sent together. */
function pickupTimeTextOf(order: Order) {
  // Without a station the list is empty, so `group` and then `period` are undefined, and so is the
  // result. Otherwise the first group's period counts.
  const [group] = order.stationId ? captainGroupsOf(order) : []
  const period = group && grouponArrivalPeriodOf(grouponById(group.grouponId)!, group)
  return period && [period.from, period.until].map((time) => formatTime(time, 'MM月DD日 HH:mm')).join('-')
}

/** Returns the delivery of one store's goods as a text, with the agreed time and the phone number for a pickup. */
const deliveryTextOf = ({ delivery, expected, pickupMobile }: Order['parts'][number]) =>
  // If a time was agreed, the promise of a quick delivery, such as "最快30分钟", is left out.
  expected
    ? [delivery.split('，')[0], expected, pickupMobile && `提货电话 ${pickupMobile}`].filter(Boolean).join(' ')
    : delivery

/** Returns an order's sub-orders, one for each store. */
const subOrdersOf = (order: Order): SubOrder[] =>
  order.parts.map((subOrder) => {
    const lines = linesOfSubOrder(order, subOrder)
    // A time agreed for this sub-order wins. The pickup time of the neighbours' purchase is only
    // the default when there is none.
    const { pickupPoint, storeId, expected = pickupTimeTextOf(order) } = subOrder
    // The delivery text and the status are joined, and an empty one is dropped. For example, a
    // delivery of "自提，最快30分钟" with the agreed time "周六" and no phone number becomes "自提 周六", and
    // the status follows after a "，".
    return {
      storeId,
      storeName: storeById(storeId)!.name,
      items: lines.map((line) => orderItemOf(order, line)),
      orderDeliveryMethod: [deliveryTextOf({ ...subOrder, expected }), subOrderStatusText(order, subOrder)]
        .filter(Boolean)
        .join('，'),
      orderCommunityGroupon: pickupPoint && {
        lat: pickupPoint.latitude,
        lng: pickupPoint.longitude,
        detailAddress: pickupPoint.name,
        fullAddress: pickupPoint.address,
      },
    }
  })

function presellOf(order: Order): OrderPresell | undefined {
  const { preSale } = order
  if (!preSale) return undefined
  // The deposit and the balance are each sent under two names. The alternative response removes
  // `presellDownPrice` and `balanceDue`, so the other name of each has to stay.
  return {
    status: preSaleStatus(order)!,
    presellType: presellTypes.inTwoParts,
    presellStartTime: timeText(preSale.from),
    firstPayment: toYuan(preSale.deposit),
    finalPayment: toYuan(preSale.balance),
    presellTotalPrice: paymentYuan(order),
    presellDownPrice: toYuan(preSale.deposit),
    presellOffsetPrice: toYuan(preSale.swell),
    balanceDue: toYuan(preSale.balance),
    deliveryTimeType: deliveryTimeTypes.afterPayment,
    deliveryOfAfterPaymentDay: preSale.sentWithin,
  }
}

function amountBreakdownOf({ bill, preSale }: Order): OrderRecord['orderShareAmount'] {
  // A deposit of ¥50 may count as ¥80. The ¥30 between them are the discount. Pre-sales have no other discounts.
  if (preSale) return { amountSharePromotion: toYuan(preSale.swell - preSale.deposit) }
  // An order without a bill has no breakdown at all, not one full of zeros.
  if (!bill) return undefined
  return {
    amountSharePackaging: toYuan(bill.packaging),
    amountSharePromotion: toYuan(bill.deals),
    amountShareCoupon: toYuan(bill.coupons),
    orderReferralAmount: toYuan(bill.codes),
    pmUsedMoney: toYuan(bill.points),
    pmPaidByAccount: toYuan(bill.commission),
    extField1: toYuan(bill.wallet),
    pmGiftCardAmount: toYuan(bill.giftCards),
    pickupCardAmount: toYuan(bill.pickingCard ?? 0),
  }
}

/**
 * Returns the fields that decide which address an order's page shows:
 * - the buyer's address, if goods are delivered there
 * - the pickup place, if all goods are picked up at one place
 * - otherwise none
 */
function addressFieldsOf(order: Order) {
  // The first sub-order is the one the others are compared with, so an order needs at least one.
  const [{ deliveryId, pickupPoint }, ...others] = order.parts
  const isBroughtHome = homeDeliverySubOrdersOf(order).length > 0
  // Places are compared by their address. With a single sub-order `others` is empty and the check
  // passes. A sub-order without a pickup place fails it if the first one has a place.
  const isOnePoint = others.every((subOrder) => subOrder.pickupPoint?.address === pickupPoint?.address)
  // Delivery to the buyer comes first: one such sub-order is enough to show the buyer's address,
  // even if other goods are picked up. An undefined order type stands for that case, and `none`
  // for several places or no place at all.
  if (isBroughtHome || !pickupPoint || !isOnePoint) return { orderType: isBroughtHome ? undefined : orderTypes.none }
  // Pickup in a store is marked by its delivery method, any other place by its name. The details
  // page sends them as `orderDeliveryMethodId` and `pickupAddressName`.
  return deliveryId === deliveryMethodIds.inStore ? { deliveryId } : { name: pickupPoint.name }
}

/** Returns the fields of an order that its own page and the list of orders both need. */
function commonOrderFields(order: Order): OrderRecord {
  const { code, source, storeId, receiver, groupCode, pointsPrice, bill } = order
  // The status comes from orderStateOf and not from the stored field, so the list, the details and
  // the tab filter all rest on the same calculation.
  const { status, operations, due } = orderStateOf(order)
  // The points are sent here as a plain number, while the breakdown of amounts gives `bill.points`
  // in yuan. An order with a price in points uses that price instead.
  return {
    orderCode: code,
    parentOrderCode: '0',
    orderStatus: status,
    orderSource: source,
    orderSourceCode: groupCode,
    storeId,
    storeName: storeById(storeId)!.name,
    paymentAmount: paymentYuan(order),
    remainPaymentAmount: toYuan(due),
    pmUsedPoints: pointsPrice ?? bill?.points,
    presell: presellOf(order),
    operations,
    vCardType: boughtCardKindOf(order),
    itemsTotalCount: total(order.lines.map(itemCountOfLine)),
    orders: subOrdersOf(order),
    goodReceiverName: receiver.name,
    goodReceiverMobile: receiver.mobile,
    fullGoodReceiverAddress: receiver.address,
  }
}

function countdownFieldsOf(order: Order) {
  const { deadline } = orderStateOf(order)
  // Without a deadline this returns undefined, and spreading undefined adds no fields, so callers
  // need no check of their own.
  return deadline ? { countDownType: countDownTypes.toPay, countDownEndTimeStr: timeText(deadline) } : undefined
}

function orderDetail(order: Order): OrderRecord {
  const { code, source, deliveryFee, groupCode, isPaidLater } = order
  const { status, text, description } = orderStateOf(order)
  const record = commonOrderFields(order)
  const { presell, remainPaymentAmount: due } = record
  const address = addressFieldsOf(order)
  // `deliveryVO` is meant for list rows and is taken out here. The remaining parcel fields go into
  // the header.
  const { deliveryVO: _, ...parcel } = nextParcelFields(order)
  // The shared fields come first and the page's own fields follow. While a pre-sale waits for its
  // balance, the amount to pay now is that balance, otherwise it is whatever is due. A paid
  // deposit already makes the payment status 1, although `paidAt` may still be missing. A rider's
  // name on the parcel decides the delivery method before the address does. Return dates appear
  // only once the order is done.
  return {
    ...record,
    invoiceValue: toYuan(total(storeIdsForInvoiceRequest(order).map((id) => invoicedAmount(order, id)))),
    hermesList: [
      ...openSharingOffersOf(order),
      ...(awaitsTrialDraw(order) ? [{ type: HermesType.trial, orderCode: code }] : []),
    ],
    headerVO: {
      orderStatus: status,
      orderStatusStr: text,
      statusDescribe: description,
      orderSource: source,
      orderSourceCode: groupCode,
      orderType: address.orderType,
      orderPaymentType: isPaidLater ? orderPaymentTypes.onDelivery : 1,
      currentPaymentAmount: presell?.status === presellStatus.waiting ? presell.finalPayment : due,
      presell,
      ...countdownFieldsOf(order),
      ...parcel,
    },
    productAmount: order.bill ? toYuan(order.bill.goods) : goodsAmount(order),
    orderBeforeDeliveryFee: deliveryFee,
    orderDeliveryFee: toYuan(refundableFreightOf(order)),
    orderShareAmount: amountBreakdownOf(order),
    orderPaymentStatus: order.paidAt || order.preSale?.depositPaidAt ? 1 : 0,
    orderPaymentTypeStr: isPaidLater ? '货到付款' : '在线支付',
    orderCreateTimeStr: timeText(order.createdAt),
    orderPaymentTimeStr: optionalTimeText(order.paidAt),
    orderCancelDateStr: optionalTimeText(order.cancelledAt),
    orderDeliveryMethodId: parcel.delivery?.name ? deliveryMethodIds.byRider : address.deliveryId,
    pickupAddressName: address.name,
    switches: { showDelivery: !order.lines.every((line) => isNeverSent(order, line)) },
    latestReturnDates: order.doneAt ? { return: timeText(returnDeadlineOf(order)) } : {},
  }
}

/**
 * `storeName` must come after the shared fields, because it replaces the name they set. With two
 * or more sub-orders it becomes undefined.
 */
const orderRow = (order: Order): OrderRecord => ({
  ...commonOrderFields(order),
  ...countdownFieldsOf(order),
  // The list shows the names of all stores only if the order has no name of its own.
  storeName: order.parts.length > 1 ? undefined : storeById(order.storeId)!.name,
  orderStatusStr: orderStateOf(order).text,
  deliveryVO: nextParcelFields(order).deliveryVO,
  allItems: order.lines.map((line) => orderItemOf(order, line)),
})

/** Returns the products that the member has paid for, those of the newest order first. Deleted orders count, too. */
function boughtGoods(call: MemberCall): BoughtGoods[] {
  // The map keeps the order in which products are added, and the check below never replaces an
  // entry. A product bought twice therefore appears once, with the code of its newest order.
  const found = new Map<number, BoughtGoods>()
  // Only orders with a payment time count, so one with payment on delivery is missing until it is
  // received.
  const paid = ordersFromRequestedSources(call).filter(({ paidAt }) => paidAt)
  for (const { code, lines } of paid.toSorted((a, b) => b.createdAt - a.createdAt))
    for (const { productId } of lines) {
      // A product that can no longer be found is skipped, while the other goods of its order stay.
      const product = productAndSkuById(productId)?.product
      if (product && !found.has(productId)) found.set(productId, { ...goodsRow(product), orderCode: code })
    }
  return [...found.values()]
}

/** Returns the member's orders from the requested sources, such as group buying or the points mall. */
function ordersFromRequestedSources({ query, member }: MemberCall) {
  // An empty list of wanted sources means all of them. Exclusion is stronger: with "17,7"
  // excluded, source 7 is left out even if it is also wanted.
  const wanted = toList(query.orderSourceList).map(Number)
  const excluded = toList(query.excludeOrderSourceList).map(Number)
  return ordersOf(member.id).filter(
    ({ source }) =>
      !excluded.includes(source) &&
      (!wanted.length || wanted.includes(source)) &&
      (!query.orderSource || Number(query.orderSource) === source),
  )
}

/**
 * The order list and most badges start from here. Bought goods use the unfiltered orders instead,
 * since deleting an order must not remove them.
 */
const visibleOrdersFor = (call: MemberCall) => ordersFromRequestedSources(call).filter(({ isHidden }) => !isHidden)

/**
 * Returns the numbers for the app's badges. `unEvaluate` counts order lines, all others count orders. The numbers of
 * reviews and after-sale cases include all kinds of orders, even deleted ones, since the app has a single list of each.
 */
function orderBadgeCounts(call: MemberCall): OrderCounts {
  const all = ordersOf(call.member.id)
  const { isAfter } = badgeCounts(all)
  // Both overall numbers must come after the spread, which has an `isAfter` of its own that covers
  // only the visible orders.
  return { ...badgeCounts(visibleOrdersFor(call)), isAfter, unEvaluate: all.flatMap(linesToReview).length }
}

/**
 * Each `conditionField` is the name of a query parameter that orderList reads, and each value is
 * what it receives there. A new field here has no effect until orderList handles it.
 */
const filterGroups: OrderFilterGroup[] = [
  {
    type: orderFilterTypes.months,
    conditionField: 'lastMonths',
    conditionDetail: [
      { conditionName: '近一个月', conditionValue: 1 },
      { conditionName: '近三个月', conditionValue: 3 },
      { conditionName: '近半年', conditionValue: 6 },
    ],
  },
  {
    type: orderFilterTypes.years,
    conditionField: 'yearsAgo',
    conditionDetail: [
      { conditionName: '去年', conditionValue: 1 },
      { conditionName: '前年', conditionValue: 2 },
    ],
  },
  {
    type: orderFilterTypes.kinds,
    conditionField: 'kinds',
    conditionDetail: [
      { conditionName: '普通订单', conditionValue: '0,20,21' },
      { conditionName: '拼团订单', conditionValue: '1' },
      { conditionName: '积分订单', conditionValue: '6' },
    ],
  },
]

/**
 * Takes the year from the formatted time, so it agrees with the dates the app shows.
 */
const yearOf = (time: number) => Number(timeText(time).slice(0, 4))

function orderList(call: MemberCall) {
  const { orderStatus: status, frontKeyword = '', lastMonths, yearsAgo } = call.query
  const kinds = toList(call.query.kinds).map(Number)
  // Each filter lets everything pass if its parameter is missing. A month counts as 30 days, so 3
  // months reach back 90 days, while `yearsAgo` compares calendar years: 1 means the whole of last
  // year. The status is compared with the order's tab, and 0 turns that filter off. The keyword is
  // searched for in the code and the names of the goods together.
  const found = visibleOrdersFor(call)
    .filter(({ createdAt }) => !lastMonths || createdAt > now() - Number(lastMonths) * 30 * day)
    .filter(({ createdAt }) => !yearsAgo || yearOf(createdAt) === yearOf(now()) - Number(yearsAgo))
    .filter(({ source }) => !kinds.length || kinds.includes(source))
    .filter((order) => !Number(status) || orderStateOf(order).tab === Number(status))
    .filter(({ code, lines }) => `${code} ${lines.map(({ name }) => name).join(' ')}`.includes(frontKeyword.trim()))
    .toSorted((a, b) => b.createdAt - a.createdAt)
  // Paging comes last, so that pages are cut from the filtered and sorted orders. orderRow turns
  // the orders into rows.
  return pageResponse(found, call.query, orderRow)
}

/**
 * Returns the pickup codes of an order. `reasonType` is "0" if goods are ready, "1" if none are there yet, and "2" if
 * everything was picked up.
 */
function orderPickupCodes(order: Order): OrderCodes {
  // Each code stands for some of the order's lines, so the lines are collected again for every
  // code.
  const codes = findOrCreatePickupCodes(order).map(({ code, lineIds }) => {
    const lines = order.lines.filter(({ id }) => lineIds.includes(id))
    const here = lines.filter((line) => pieceCountsOf(order, line).here)
    // Only lines with pieces ready are listed and counted. With 2 pieces of one line here and none
    // of another, the code shows the first line and the number 2. If nothing is here, all its
    // lines are shown with the number 0.
    return { code, lines: here.length ? here : lines, num: total(here.map((line) => pieceCountsOf(order, line).here)) }
  })
  const ready = codes.filter(({ num }) => num)
  // The first line of each code decides, so a code must cover at least one line. Without any codes
  // this is true as well, and the list is simply empty.
  const isOfParcels = codes.every(({ lines }) => needsStationPickup(order, lines[0]))
  // Codes with something ready hide the others. If none is ready, all codes are listed, and the
  // reason depends on what is left: "2" if codes exist but no lines remain to be collected,
  // otherwise "1", also when there are no codes at all.
  return {
    reasonType: ready.length ? '0' : codes.length && !linesToCollect(order).length ? '2' : '1',
    businessType: isOfParcels ? '4' : '1',
    list: (ready.length ? ready : codes).map(({ code, lines, num }) =>
      isOfParcels
        ? { verificationCode: code, packageUrl: lines.map(({ picture }) => picture), count: num }
        : {
            verificationCode: code,
            productPicPath: lines[0].picture,
            productCname: lines.map(({ name }) => name).join('、'),
            standardStr: lines.length > 1 ? undefined : lines[0].options,
            canVerifyNum: num,
          },
    ),
  }
}

export default defineServices({
  'GET /oms-api/frontapi/myorder/query/list': needsLogin(orderList),
  'GET /oms-api/frontapi/myorder/filtercondtion/list': () => filterGroups,
  'GET /oms-api/frontapi/myorder/detail/get': needsLogin((call) => orderDetail(ownOrder(call, call.query.orderCode))),
  'GET /oms-api/frontapi/myorder/count/presell/get': needsLogin(({ member }) => {
    // Counts pre-sale orders that still wait for a payment, and gives the picture of the first
    // line of each, so there are as many pictures as orders.
    const open = ordersOf(member.id).filter(({ status, preSale }) => preSale && status === orderStatus.toPay)
    return { count: open.length, productImageUrl: open.map(({ lines }) => lines[0].picture) }
  }),

  'POST /oms-api/frontapi/myorder/order/cancel/update': needsLogin((call) => {
    const { orderCode, orderCancelReasonId, orderCsCancelReason } = call.body
    const order = ownOrder(call, orderCode)
    // After a double tap, the second request does nothing, since the order is already cancelled.
    if (order.status === orderStatus.cancelled) return
    if (!canCancelOrder(order)) throw refuse('订单已不能取消，请申请售后')
    // The id is looked up in the list of reasons from the settings. An id that is not in the list
    // falls back to the text sent with the request.
    cancelOrder(order, settingLists.ORDER_CANCEL_REASON_NEW[orderCancelReasonId] ?? orderCsCancelReason)
  }),
  'POST /oms-api/frontapi/myorder/order/confirm/update': needsLogin((call) => {
    const order = ownOrder(call, call.body.orderCode)
    if (!canConfirmReceipt(order)) throw refuse('订单状态已变化，请刷新后重试')
    confirmReceipt(order)
  }),
  'POST /oms-api/frontapi/myorder/delayReceiveDays/update': needsLogin((call) => {
    const order = ownOrder(call, call.body.orderCode)
    if (!canDelayReceipt(order)) throw refuse('每笔订单只可延长一次')
    // The number of days comes from the settings, where it is a text. The number in the request is
    // not read, so the app cannot choose a longer time.
    order.delayedDays = Number(settingTexts.DELAY_RECEIVE_DAYS)
  }),
  'GET /oms-api/frontapi/myorder/query/code/info': needsLogin((call) =>
    orderPickupCodes(ownOrder(call, call.query.orderCode)),
  ),
  'POST /oms-api/frontapi/myorder/order/delete': needsLogin((call) => {
    const order = ownOrder(call, call.body.orderCode)
    // The two refusals tell the buyer what to wait for: the end of the after-sale case or the
    // completion of the order.
    if (!canDeleteOrder(order)) throw refuse(order.isAfterSale ? '售后处理中，暂不能删除订单' : '订单完成后才能删除')
    // The order stays in the world and is only marked. Reviews, after-sale counts and bought goods
    // still find it, while the list and the other badges leave it out.
    order.isHidden = true
  }),

  'POST /oms-api/frontapi/myorder/address/update': needsLogin((call) => {
    const order = ownOrder(call, call.body.orderCode)
    // The search covers only the member's own addresses, so an id from anyone else's address book
    // is refused like a missing one.
    const address = addressesOf(call.member.id).find(({ id }) => sameId(id, call.body.addressId))
    if (!address) throw refuse('请选择地址')
    if (!canChangeAddress(order)) throw refuse('订单已发货，不能再修改地址')
    // All goods must be deliverable to the new region. A single line that is not refuses the whole
    // change, and the old receiver stays.
    if (!order.lines.every(({ skuId }) => canDeliver(productAndSkuById(skuId)!.product, address.regionCode)))
      throw refuse('订单中有商品不支持配送到该地址')
    order.receiver = receiverOf(address)
  }),

  'GET /oms-api/frontapi/myorder/product/bought/list': needsLogin((call) =>
    pageResponse(boughtGoods(call), call.query),
  ),

  'GET /oms-api/frontapi/myorder/count/get': needsLogin(orderBadgeCounts),
})

const { refundUnsent, exchange } = returnTypes
/**
 * Turns an order into an alternative response: some fields are missing, some are sent although they are empty, and
 * times have other forms.
 */
function turnIntoAlternative(order: OrderRecord) {
  // Rows of the list have no return dates, so the default lets the loop at the end run over
  // nothing.
  const { orders, operations, latestReturnDates = {} } = order
  delete order.allItems
  delete order.headerVO?.currentPaymentAmount
  delete order.presell?.presellDownPrice
  delete order.presell?.balanceDue
  if (orders.length > 1) delete order.storeName
  // The review button moves to the other operation that can offer it, so the app has to find it
  // under either name.
  if (operations.canImmediatelyEvaluate?.display) {
    operations.canReview = operations.canImmediatelyEvaluate
    delete operations.canImmediatelyEvaluate
  }
  for (const part of orders) {
    // A sub-order without a pickup place gets an empty one, so its mere presence says nothing: the
    // app has to look at its contents.
    part.orderCommunityGroupon ??= { lat: 0, lng: 0, detailAddress: '', fullAddress: '' }
    for (const item of part.items) {
      // The list is extended in place and only if it has an entry. One that starts with the refund
      // for unsent goods gains an exchange with the same other fields. Any other gains that refund
      // with 0 pieces.
      const types = item.supportedReturnTypes!
      // A real service may also offer an exchange for unsent goods. For sent goods, it may also list the refund for
      // unsent goods, with 0 pieces.
      if (types[0])
        types.push(
          types[0].type === refundUnsent
            ? { ...types[0], type: exchange }
            : { type: refundUnsent, availableReturnProductItemNum: 0 },
        )
      // A time such as "2030-05-01 09:00:00" becomes "2030-05-01 09:00-23:59", a period instead of
      // a moment.
      if (item.serviceDateTimeStr) item.serviceDateTimeStr = `${item.serviceDateTimeStr.slice(0, 16)}-23:59`
    }
  }
  // Ten characters keep the day and drop the time.
  for (const name in latestReturnDates) latestReturnDates[name] = latestReturnDates[name].slice(0, 10)
}

/**
 * Each function changes the finished response in place and returns nothing that matters, so a new
 * one must alter the object it is given.
 */
export const alternatives = defineAlternatives({
  'GET /oms-api/frontapi/myorder/query/list'(response, { query }) {
    // This has to run before the loop, because turnIntoAlternative deletes `allItems`, which the
    // search by name needs.
    response.data = response.data.filter(({ allItems }: OrderRecord) => hasGoodsNamed(allItems!, query))
    for (const order of response.data as OrderRecord[]) {
      turnIntoAlternative(order)
      order.deliveryVO ??= { deliveryStatus: 0, deliveryStatusStr: '', describe: '' }
    }
  },
  'GET /oms-api/frontapi/myorder/detail/get'({ data }) {
    turnIntoAlternative(data)
    // Here the goods lose their order code, so the details page must take it from the order
    // itself. In the list they keep it.
    for (const { items } of data.orders) for (const item of items) delete item.orderCode
  },
  'GET /oms-api/frontapi/myorder/query/code/info'({ data }) {
    // A single code moves to the top level and leaves an empty list behind. Several codes, or
    // none, stay as they are.
    if (data.list.length !== 1) return
    data.verificationCode = data.list[0].verificationCode
    data.list = []
  },
})
