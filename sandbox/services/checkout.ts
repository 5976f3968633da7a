import { randomBytes } from 'node:crypto'
import { businessTypes } from '@/api/codes/cart'
import { checkoutRefusals } from '@/api/codes/checkout'
import type { CheckoutInfo } from '@/api/checkout'
import { HermesType } from '@/api/codes/promotion'
import { sameId } from '@/utils/same-id'
import { assertCouponsUsable } from './checkout/coupons'
import { deliveryMethodCodes, isAppointmentPossible, deliveryKeyOf } from './checkout/delivery'
import { orderWithBalanceDue, refuseCheckout, requestedGoods } from './checkout/goods'
import { needsDelivery, calculateCheckout, amountFromOwnAccounts, deliveryTimesTextOf } from './checkout/calculate'
import { placeOrder } from './checkout/place-order'
import { payTypesFor, checkoutInfoOf } from './checkout/checkout-info'
import {
  toList,
  needsLogin,
  defineAlternatives,
  refuse,
  defineServices,
  type Call,
  type MemberCall,
  type AlternativeMaker,
} from '../service'
import {
  addressesOf,
  bargains,
  canPickUpAtStation,
  cartExtras,
  findCheckout,
  checkouts,
  dropRows,
  amountDueOf,
  productAndSkuById,
  grouponById,
  now,
  orderByCode,
  placeAt,
  placeOfDistrict,
  priceOf,
  regionByCode,
  roundYuan,
  sellingAreaCodeOf,
  pickupStationFor,
  stationById,
  toYuan,
  type Address,
  type Checkout,
  type Member,
  type StoreChoice,
} from '../world'
import { readInvoiceRequest } from './invoice'
import { coordinatesOf } from './store/info'

type Body = Call['body']

const numberOrUndefined = (value: unknown) => Number(value) || undefined
const isChecked = ({ checked }: Body) => Number(checked) === 1
const toNumbers = (list: unknown) => toList(list).map(Number)

function shopperPlaceOf(body: Body) {
  const point = coordinatesOf(body)
  return point && placeAt(point.latitude, point.longitude)
}

/** Returns the member's addresses. Refuses the request if there are none. */
function requireSavedAddresses(member: Member) {
  const own = addressesOf(member.id)
  if (!own.length) throw refuseCheckout(checkoutRefusals.noAddress, '您还没有收货地址，请新增收货地址')
  return own
}

/**
 * Returns the address that the request names, or else the default or newest address in the city for which the member is
 * looking at goods.
 *
 * The checkout's present address is returned even if it was deleted. `recalculateCheckout` then refuses it, so that no
 * other address replaces it unasked.
 */
function deliveryAddressFor(body: Body, member: Member, current?: Address): Address {
  const own = requireSavedAddresses(member)
  const requested = [...own, ...(current ? [current] : [])].find(({ id }) => sameId(id, body.userAddressId))
  if (requested) return requested
  const city = shopperPlaceOf(body)?.city
  const isInCity = ({ regionCode }: Address) => !city || placeOfDistrict(regionByCode(regionCode)!).city === city
  const near = own.find(isInCity)
  if (!near)
    throw refuseCheckout(checkoutRefusals.unsavedPlace, '您在浏览商品过程中选择了新的地址，是否新建一个收货地址？')
  return near
}

function recalculateCheckout(checkout: Checkout, member: Member) {
  const { address } = checkout
  const isAddressSaved = !address || requireSavedAddresses(member).some(({ id }) => id === address.id)
  if (!isAddressSaved) throw refuseCheckout(checkoutRefusals.unsavedPlace, '收货地址已失效，是否新建一个收货地址？')
  return calculateCheckout(checkout, member, address)
}

/**
 * Works out the whole checkout, saves it and returns it to the app. If something is refused, the saved checkout stays
 * as it was.
 */
function calculateAndSave(checkout: Checkout, member: Member) {
  const calculated = recalculateCheckout(checkout, member)
  const next = {
    ...checkout,
    shown: calculated.final,
    shownTimes: deliveryTimesTextOf(calculated),
    ownMoney: amountFromOwnAccounts(calculated),
    touchedAt: now(),
  }
  const saved = checkouts.find(({ id }) => id === checkout.id)
  if (saved) Object.assign(saved, next)
  else checkouts.push(next)
  return checkoutInfoOf(next, calculated, member)
}

const refuseExpiredCheckout = () => refuseCheckout(checkoutRefusals.sessionEnded, '页面停留时间过长，请重新提交订单')
const refuseAsAlreadyOrdered = (orderCode: string) =>
  refuseCheckout(checkoutRefusals.purchaseOver, '订单已提交，请在“我的订单”中查看', { orderCode })

function unsubmittedCheckoutOf({ body, member }: MemberCall) {
  const checkout = findCheckout(body.sessionId, member.id)
  if (!checkout) throw refuseExpiredCheckout()
  if (checkout.orderCode) throw refuseAsAlreadyOrdered(checkout.orderCode)
  return checkout
}

function createOrUpdateCheckout({ body, member }: MemberCall) {
  const earlier = findCheckout(body.sessionId, member.id)
  if (earlier?.orderCode) throw refuseAsAlreadyOrdered(earlier.orderCode)
  const kind = Number(body.businessType ?? businessTypes.alone)
  if (!Object.values<number>(businessTypes).includes(kind))
    throw refuseCheckout(checkoutRefusals.purchaseOver, '暂不支持此类订单')
  // Removes gifts and add-ons that have run out from the cart. If they were only skipped in this request, the next one
  // would be refused because of them.
  const runOut = [...toNumbers(body.skipOnGiftLimited), ...toNumbers(body.skipOnExchangeLimited)]
  dropRows(cartExtras, (extra) => extra.memberId === member.id && runOut.includes(extra.skuId))
  const isAtStation = Number(body.hermesSubType) === HermesType.communityPickup
  const checkout: Checkout = {
    id: randomBytes(16).toString('hex'),
    number: Math.max(100_000, ...checkouts.map(({ number }) => number)) + 1,
    memberId: member.id,
    touchedAt: now(),
    kind,
    stores: {},
    times: {},
    payType: 1,
    codeIds: [],
    giftCardIds: [],
    usesPoints: false,
    usesCommission: false,
    usesWallet: false,
    ...earlier,
    goods: requestedGoods(body, kind, member),
    // The id of a promotion, such as a bargain, is used only in the promotion's own kind of checkout, whatever else the
    // request contains.
    groupCode: kind === businessTypes.groupBuy ? body.groupBuyCode : undefined,
    campaignId: kind === businessTypes.communityGroup ? numberOrUndefined(body.communityGroupHermesId) : undefined,
    bargainId: kind === businessTypes.bargain ? numberOrUndefined(body.bargainOrderId) : undefined,
    cardCode: body.cardCode ?? [body.mpList].flat()[0]?.cardCode,
    balanceOf: kind === businessTypes.balance ? body.orderCode : undefined,
    skipsStores: !!body.skipNoDelivery,
    areaCode: shopperPlaceOf(body)?.district.code,
    point: coordinatesOf(body),
  }
  const [first] = checkout.goods
  if (first)
    checkout.areaCode = sellingAreaCodeOf({ ...first, memberId: member.id, businessType: kind }, checkout.areaCode)
  if (isAtStation) {
    const groupon = grouponById(checkout.campaignId)
    const named = stationById(body.userAddressId)
    const station =
      groupon &&
      (named && canPickUpAtStation(named, groupon) ? named : pickupStationFor(groupon, member.id, coordinatesOf(body)))
    if (!station) throw refuseCheckout(checkoutRefusals.purchaseOver, '当前商品无可用自提点')
    checkout.stationId = station.id
    const people = addressesOf(member.id, true)
    checkout.receiverId = (people.find(({ id }) => sameId(id, body.receiverId)) ?? people.at(0))?.id
  } else if (checkout.balanceOf) {
    // The balance of a pre-sale is paid for an existing order. This order has its address already, so none is set here.
    // Its notes and invoices are kept.
    const { parts = [] } = orderWithBalanceDue(checkout.balanceOf, member)
    checkout.stores = Object.fromEntries(parts.map(({ storeId, note, invoice }) => [storeId, { note, invoice }]))
  } else if (needsDelivery(checkout)) {
    const { addressId = body.userAddressId } = bargains.find(({ id }) => id === checkout.bargainId) ?? {}
    // The member can't choose another address for a bargain, so a deleted address is replaced automatically.
    const current = checkout.bargainId ? undefined : earlier?.address
    checkout.address = { ...deliveryAddressFor({ ...body, userAddressId: addressId }, member, current) }
  }
  return calculateAndSave(checkout, member)
}

/**
 * Makes a handler for a change of the checkout. The change is made to a copy, which is saved only if the goods can be
 * bought with it.
 */
const makeChangeHandler = (apply: (checkout: Checkout, call: MemberCall) => void) =>
  needsLogin((call) => {
    const checkout = structuredClone(unsubmittedCheckoutOf(call))
    apply(checkout, call)
    return calculateAndSave(checkout, call.member)
  })

/** Makes a handler that changes something for the store that `orderId` names, or for all stores of the checkout. */
const makeStoreChangeHandler = (makeChoice: (body: Body, member: Member, current: StoreChoice) => StoreChoice) =>
  makeChangeHandler((checkout, { body, member }) => {
    const [, requestedStoreId] = String(body.orderId ?? '').split('-')
    for (const { skuId } of checkout.goods) {
      const { storeId } = productAndSkuById(skuId)!.product
      const current = checkout.stores[storeId] ?? {}
      if (!requestedStoreId || requestedStoreId === String(storeId))
        checkout.stores[storeId] = { ...current, ...makeChoice(body, member, current) }
    }
  })

/**
 * Handles a change whose new amounts and times the app doesn't show. So the order is later compared with those that the
 * member saw before the change.
 */
const keepShownAmounts = (handler: (call: Call) => unknown) =>
  needsLogin((call) => {
    const checkout = unsubmittedCheckoutOf(call)
    const { shown, shownTimes, ownMoney } = checkout
    const response = handler(call)
    Object.assign(checkout, { shown, shownTimes, ownMoney })
    return response
  })

const changeStation = makeChangeHandler((checkout, { body }) => {
  const station = stationById(body.pickupAddressId)
  if (!station || !canPickUpAtStation(station, grouponById(checkout.campaignId)!))
    throw refuse('该自提点暂不支持本次团购')
  checkout.stationId = station.id
})

const changeDelivery = makeStoreChangeHandler(({ code, subCode, ...body }, _member, current) => {
  const {
    estimateDate = current.date,
    estimateStartTime: from = current.from,
    pickupAddressId: pointId = current.pointId,
    pickupMobile = current.pickupMobile,
  } = body
  if (code === deliveryMethodCodes.atPoint && !pointId) throw refuse('请选择自提点')
  return { delivery: deliveryKeyOf({ code, subCode }), date: estimateDate?.slice(0, 10), from, pointId, pickupMobile }
})

const path = '/frontier-trade-web/frontapi/checkout'

/** Alternative response: today's delivery times are over, and the chosen date ends with " 00:00:00". */
function removeTodaysDeliveryTimes({ data }: { data: CheckoutInfo }) {
  for (const { deliveryList, deliveryMode } of [data, ...(data.children ?? [])]) {
    for (const { estimateDateTimeList } of deliveryList ?? [])
      if (estimateDateTimeList?.length) estimateDateTimeList[0].estimateTimeList = []
    if (deliveryMode.estimateDate) deliveryMode.estimateDate += ' 00:00:00'
  }
}
/**
 * Alternative response: the price of a dish includes its extras, and free goods, such as prizes, show their ordinary
 * price.
 */
function setAlternativePrices({ data }: { data: CheckoutInfo }) {
  for (const line of [data, ...(data.children ?? [])].flatMap(({ mpList = [] }) => mpList)) {
    for (const { floatPrice } of line.ingredientList ?? []) line.salePrice = roundYuan(line.salePrice + floatPrice)
    if (line.salePrice || line.needPoint) continue
    const { product, sku } = productAndSkuById(line.storeMpId)!
    Object.assign(line, { salePrice: priceOf(product, sku!).sale, hermesPrice: 0 })
  }
}
/**
 * Alternative response: discounts are sent as totals, without the lists that explain them. Empty lists are still sent.
 */
function removeDiscountLists({ data }: { data: CheckoutInfo }) {
  for (const name of ['usedHermesList', 'couponShareList', 'referralShareList'] as const)
    if (data[name]?.length) delete data[name]
}
/** Alternative response: the address has no id, since the app only shows it. */
const removeAddressId: AlternativeMaker = ({ data }) => void delete data.receiveAddress?.id
/** Alternative response: the record of the changed store instead of the whole checkout. */
const returnChangedStoreOnly: AlternativeMaker = ({ data, ...response }: { data: CheckoutInfo }, { body }) => ({
  ...response,
  data: data.children?.find(({ orderId }) => orderId === body.orderId) ?? data,
})

export const alternatives = defineAlternatives({
  [`POST ${path}/initorder/post`]: (response, call) => {
    removeTodaysDeliveryTimes(response)
    setAlternativePrices(response)
    removeDiscountLists(response)
    removeAddressId(response, call)
  },
  [`POST ${path}/user/delivery/update`]: (response: { data: CheckoutInfo }) => {
    removeTodaysDeliveryTimes(response)
    for (const store of [response.data, ...(response.data.children ?? [])]) {
      store.deliveryList = store.deliveryList
        ?.filter((option) => deliveryKeyOf(option) === deliveryKeyOf(store.deliveryMode))
        .map((option) => ({ ...option, estimateDateTimeList: [], pickupMobile: undefined }))
      // Leaves out the pickup point's address, since the app finds it in the list of pickup points.
      if (!response.data.communityGroupHermesId) delete store.deliveryMode.pickupAddress
    }
  },
  [`POST ${path}/user/address/update`]: removeAddressId,
  [`POST ${path}/user/remark/update`]: returnChangedStoreOnly,
  [`POST ${path}/invoice/update`]: returnChangedStoreOnly,
})

export default defineServices({
  [`POST ${path}/initorder/post`]: needsLogin(createOrUpdateCheckout),

  [`POST ${path}/user/address/update`]: makeChangeHandler((checkout, { body, member }) => {
    const id = body.receiverId ?? body.userAddressId
    const chosen = addressesOf(member.id, !!checkout.stationId).find((address) => sameId(address.id, id))
    if (!chosen) throw refuse(checkout.stationId ? '请选择提货人' : '请选择收货地址')
    if (checkout.kind === businessTypes.bargain) throw refuse('砍价商品不能修改收货地址')
    if (checkout.stationId) checkout.receiverId = chosen.id
    else Object.assign(checkout, { address: { ...chosen }, point: coordinatesOf(body) })
  }),

  [`POST ${path}/user/delivery/update`]: needsLogin((call) => {
    const { stationId } = unsubmittedCheckoutOf(call)
    return (stationId ? changeStation : changeDelivery)(call)
  }),
  [`POST ${path}/user/remark/update`]: keepShownAmounts(
    makeStoreChangeHandler(({ note }, _member, current) => ({
      note: note === undefined ? current.note : String(note).slice(0, 60),
    })),
  ),
  [`POST ${path}/invoice/update`]: keepShownAmounts(
    makeStoreChangeHandler((body, member) => ({
      invoice: isChecked(body) ? readInvoiceRequest(body, member) : undefined,
    })),
  ),
  [`POST ${path}/user/service/date/update`]: makeChangeHandler((checkout, { body }) => {
    const { itemId, serviceDate: date, serviceTimeStart: from } = body
    if (!isAppointmentPossible({ date, from })) throw refuse('请选择以后的时间')
    checkout.times[itemId] = { date, from }
  }),
  [`POST ${path}/user/payType/update`]: makeChangeHandler((checkout, { body }) => {
    const chosen = payTypesFor(checkout).find(({ payType }) => payType === Number(body.payType))
    if (!chosen) throw refuse('请选择其他支付方式')
    checkout.payType = chosen.payType
  }),

  [`POST ${path}/user/coupon/update`]: needsLogin((call) => {
    const couponIds = toNumbers(call.body.userCouponIdList)
    const { evaluatedCoupons } = recalculateCheckout(unsubmittedCheckoutOf(call), call.member)
    assertCouponsUsable(couponIds, evaluatedCoupons)
    return makeChangeHandler((checkout) => Object.assign(checkout, { couponIds }))(call)
  }),
  [`POST ${path}/user/referral/update`]: needsLogin((call) => {
    const codeIds = toNumbers(call.body.userReferralIdList)
    const { codes } = recalculateCheckout(unsubmittedCheckoutOf(call), call.member)
    const areUsable = codeIds.every((chosen) => codes.some(({ id, cut }) => id === chosen && cut > 0))
    if (codeIds.length > 1 || !areUsable) throw refuse('所选优惠码不可用，请重新选择')
    return makeChangeHandler((checkout) => Object.assign(checkout, { codeIds }))(call)
  }),
  [`POST ${path}/user/giftcard/update`]: makeChangeHandler((checkout, { body }) => {
    checkout.giftCardIds = toNumbers(body.giftCardIdList)
  }),
  [`POST ${path}/user/point/update`]: makeChangeHandler((checkout, { body }) => {
    checkout.usesPoints = isChecked(body)
  }),
  [`POST ${path}/user/commission/update`]: makeChangeHandler((checkout, { body }) => {
    checkout.usesCommission = isChecked(body)
  }),
  [`POST ${path}/user/wallet/update`]: makeChangeHandler((checkout, { body }) => {
    checkout.usesWallet = isChecked(body)
  }),

  // A checkout becomes a single order, however often it is submitted.
  [`POST ${path}/submitorder/post`]: needsLogin(({ body, member }) => {
    const checkout = findCheckout(body.sessionId, member.id)
    if (!checkout) throw refuseExpiredCheckout()
    const order =
      orderByCode(checkout.orderCode) ?? placeOrder(checkout, recalculateCheckout(checkout, member), member, body)
    checkout.orderCode = order.code
    return { orderCode: order.code, orderAmount: toYuan(amountDueOf(order)) }
  }),
})
