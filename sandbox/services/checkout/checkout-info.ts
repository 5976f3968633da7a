/*
 * Turns the result of `calculateCheckout` into the answer that the app shows, without subtracting
 * any discount or balance itself. `checkoutInfoOf` is the entry: it has `checkoutStoreOf` describe
 * each store's part, which in turn builds one row per line of goods with `checkoutLineOf`, and
 * then lays the totals of the whole order over the first store's description. Calculated amounts
 * arrive in cents and leave through `toYuan`, while prices taken directly from records are in yuan
 * already. The switches for what the member may use or change come from `orderConfigOf`, once for
 * the order and once per store.
 */
import type {
  CheckoutGift,
  CheckoutInfo,
  CheckoutLine,
  CheckoutStore,
  OrderConfig,
  PayTypeOption,
  UsedHermes,
} from '@/api/checkout'
import type { UserAddress } from '@/api/address'
import { businessTypes } from '@/api/codes/cart'
import { HermesType } from '@/api/codes/promotion'
import { addressRow } from '../address'
import {
  addresses,
  balanceOf,
  toCents,
  ingredientGroupsOf,
  grouponById,
  isServiceProduct,
  optionTextOf,
  orderByCode,
  spendableCommissionOf,
  timeText,
  total,
  totalPieces,
  serviceUsableUntil,
  toYuan,
  type Checkout,
  type Member,
  type Order,
} from '../../world'
import { discountCodeRow, checkoutCouponRow, isUsableNow } from './coupons'
import { deliveryMethodCodes as deliveryCodes, freeShippingMinimum } from './delivery'
import type { PricedCheckoutGoods } from './goods'
import {
  checkoutAllowsCoupons,
  needsDeliveryFromStore,
  needsDelivery,
  hasNoMinimumAmounts,
  type AddOn,
  type CalculatedCheckout,
  type CheckoutPart,
} from './calculate'

/**
 * Payment online must stay first, because `payTypesFor` cuts the list after its first entry when
 * payment on delivery isn't possible.
 */
const payTypes: PayTypeOption[] = [
  { payType: 1, payTypeName: '在线支付' },
  { payType: 2, payTypeName: '货到付款' },
]

/**
 * Returns the payment methods. Payment on delivery needs an ordinary purchase that is delivered. Group purchases,
 * campaigns, services and goods that shoppers take home must be paid online.
 */
export const payTypesFor = (checkout: Checkout) =>
  checkoutAllowsCoupons(checkout) && needsDelivery(checkout) ? payTypes : payTypes.slice(0, 1)

/**
 * A time of 0 counts as missing, just like `undefined`, so the app never gets a text for it.
 */
const optionalTimeText = (time?: number) => (time ? timeText(time) : undefined)

/** Returns the terms of a pre-sale: the amounts to pay now and later, and the times for the later payment. */
function presellOf(
  { preSale, promotion, wanted, own }: PricedCheckoutGoods,
  checkout: Checkout,
): CheckoutLine['presell'] {
  // When the balance of an earlier order is paid, the terms stored with that order take precedence
  // over the current pre-sale of the goods. Its amounts are in cents and cover the whole order, so
  // they are converted but not multiplied by the number of pieces.
  const preSaleOfOrder = orderByCode(checkout.balanceOf)?.preSale
  if (preSaleOfOrder)
    return {
      hermesSubType: HermesType.preSaleDeposit,
      presellPrice: toYuan(own),
      deposit: toYuan(preSaleOfOrder.deposit),
      depositSwell: toYuan(preSaleOfOrder.swell),
      balanceDue: toYuan(preSaleOfOrder.balance),
      balanceDueStartTime: optionalTimeText(preSaleOfOrder.from),
      balanceDueEndTime: optionalTimeText(preSaleOfOrder.until),
      deliveryOfAfterPaymentDay: preSaleOfOrder.sentWithin,
    }
  if (!preSale || !promotion) return undefined
  // Only one variant of a pre-sale has a later payment. For the other, `terms` is undefined and so
  // are all fields that are read from it below.
  const terms = 'balanceDue' in preSale ? preSale : undefined
  // Amounts of a current pre-sale are in yuan for one piece. Multiplying in cents avoids
  // fractions: a deposit of ¥50 for 3 pieces is 5000 × 3 = 15000 cents, thus ¥150. A missing
  // amount stays undefined instead of becoming ¥0.
  const forAllPieces = (amount?: number) => (amount === undefined ? undefined : toYuan(toCents(amount) * wanted.num))
  // The deposit, its worth and the balance cover all pieces of the line, but `presellPrice` is the
  // promotion's price as it stands, not multiplied.
  return {
    hermesSubType: promotion.subType,
    presellPrice: promotion.price,
    deposit: forAllPieces(preSale.deposit)!,
    depositRefundable: terms?.depositRefundable,
    depositSwell: forAllPieces(terms?.depositSwell),
    balanceDue: forAllPieces(terms?.balanceDue),
    balanceDueStartTime: optionalTimeText(terms?.balanceDueStartTime),
    balanceDueEndTime: optionalTimeText(terms?.balanceDueEndTime),
    deliveryTimeType: preSale.deliveryTimeType,
    deliveryTime: 'deliveryTime' in preSale ? preSale.deliveryTime : undefined,
    deliveryOfAfterPaymentDay: terms?.deliveryOfAfterPaymentDay,
  }
}

/**
 * Mixes two units: `own` is in cents, while `price.sale` and `price.pays` are in yuan. Compare or
 * combine them only after a conversion.
 */
function checkoutLineOf(goods: PricedCheckoutGoods, checkout: Checkout): CheckoutLine {
  const { wanted, product, sku, contents, promotion, own, price, points } = goods
  const { extras, parts, combo, comboParts } = contents
  // Chosen parts are all listed, but the first part of a combo is left out. If nothing remains,
  // the line gets an empty `combinationGroupList` rather than a group without content.
  const combined = [
    ...parts.map(({ product, num, extra }) => ({ mpName: product.name, comboPrice: extra, num })),
    ...comboParts.slice(1).map(({ product, num, price }) => ({ mpName: product.name, comboPrice: price, num })),
  ]
  // Paying a balance counts as promoted even if the goods have no promotion now, so the line still
  // shows `own` as its special price.
  const isPromoted = !!promotion || !!combo || !!checkout.balanceOf
  /** Whether the goods cost what they usually do. Prizes, free trials and bargains have prices of their own. */
  const hasUsualPrice = !isPromoted && !points && own === toCents(price.pays)
  // Example: with a sale price of ¥100, a price to pay of ¥90 and `own` of 9000 cents, the line
  // shows ¥100 as `salePrice` and ¥90 as `vipPrice`. If a promotion, points or a different `own`
  // sets the price, there is no member price.
  const isMembers = hasUsualPrice && price.pays < price.sale
  const time = checkout.times[wanted.itemId]
  // The plus sign gives a line with `isBeyond` an id that differs from the plain `itemId`, under
  // which the service time is looked up. A promoted line shows the usual sale price beside its
  // special price, unless it costs nothing: then `own` is 0 and both are ¥0.
  return {
    storeId: product.storeId,
    storeMpId: sku.id,
    itemId: goods.isBeyond ? `${wanted.itemId}+` : wanted.itemId,
    picUrl: sku.picture,
    mpName: product.name,
    saleAttributes: optionTextOf(sku),
    num: wanted.num,
    salePrice: hasUsualPrice || points || (isPromoted && own) ? price.sale : toYuan(own),
    vipPrice: isMembers ? price.pays : null,
    useVipPrice: Number(isMembers),
    hermesPrice: isPromoted ? toYuan(own) : null,
    mainHermesId: combo?.id ?? promotion?.id,
    mainHermesPriceTag: combo ? '套餐价' : promotion?.tag,
    needPoint: points || undefined,
    needPrice: points ? toYuan(own) : undefined,
    type: isServiceProduct(product) ? 37 : product.kind,
    serviceDate: time?.date,
    serviceTimeStart: time?.from,
    expiryTime: optionalTimeText(serviceUsableUntil({}, { productId: product.id })),
    presell: presellOf(goods, checkout),
    orderCode: checkout.balanceOf,
    ingredientList: extras.map(({ id, name, price }) => {
      // An extra doesn't name its group, so the group is searched by the extra's id. Each extra
      // must belong to a group of this product, otherwise reading `group.id` fails.
      const group = ingredientGroupsOf(product).find(({ items }) => items.some((item) => item.id === id))!
      return { groupId: group.id, groupName: group.name, ingredientName: name, floatPrice: price, num: 1 }
    }),
    combinationGroupList: combined.length ? [{ combinationList: combined }] : [],
  }
}

const toFlag = (is: boolean) => Number(is)

/**
 * Serves the whole order as well as a single store. For a store, the caller replaces only
 * `isSent`; `parts` remains that of the whole checkout, so one store with several delivery options
 * sets `allowModifyDeliveryMode` for all.
 */
function orderConfigOf(
  checkout: Checkout,
  { allowsDiscounts, isSent, parts, deposit }: CalculatedCheckout,
): OrderConfig {
  // Covers both payments of a deposit pre-sale. `calculateCheckout` gives such goods no delivery
  // options, so there is no delivery method to show.
  const isDeposit = checkout.kind === businessTypes.deposit || checkout.kind === businessTypes.balance
  // `allowUseHermes` is also set if a paid deposit reduces the price, although coupons and
  // balances may be barred for such a checkout.
  return {
    allowUseHermes: toFlag(allowsDiscounts || deposit > 0),
    allowUsePlatformCoupon: toFlag(allowsDiscounts),
    allowUseStoreCoupon: toFlag(allowsDiscounts),
    allowUseReferral: toFlag(allowsDiscounts),
    allowUsePoint: toFlag(allowsDiscounts),
    allowUseCommission: toFlag(allowsDiscounts),
    allowUseWallet: toFlag(allowsDiscounts),
    allowUseGiftCard: toFlag(allowsDiscounts),
    allowModifyReceiveAddress: toFlag(
      checkout.kind !== businessTypes.bargain && checkout.kind !== businessTypes.balance,
    ),
    allowModifyDeliveryMode: toFlag(parts.some(({ delivery }) => delivery.options.length > 1)),
    allowOrderNote: 1,
    allowInvoice: toFlag(!isDeposit),
    isShowDeliveryMode: toFlag(isSent && !isDeposit),
    isShowReceiveAddress: toFlag(isSent),
  }
}

const invoiceLists = {
  invoiceTypeList: [
    { code: 1, name: '普通发票' },
    { code: 2, name: '增值税发票' },
  ],
  invoiceTitleTypeList: [
    { code: 1, name: '个人' },
    { code: 2, name: '单位' },
  ],
  invoiceModeList: [
    { code: 1, name: '电子发票' },
    { code: 2, name: '纸质发票' },
  ],
}

/**
 * Returns the id of a store's sub-order in the checkout. When the member changes the sub-order, the request names it by
 * this id.
 */
const subOrderIdOf = (checkout: Checkout, storeId: number) => `${checkout.number}-${storeId}`

/**
 * Groups the add-ons of one type by deal: two gifts of one deal and one of another give two
 * entries, with two products and one. Deals are compared as objects, which works because
 * `findChosenAddOns` takes them from one shared list.
 */
const addOnLists = (addOns: AddOn[], type: number): { productList: CheckoutGift[] }[] =>
  [...new Set(addOns.map(({ deal }) => deal))]
    .filter((deal) => deal.type === type)
    .map((deal) => ({
      productList: addOns
        .filter((addOn) => addOn.deal === deal)
        .map(({ product, sku, price, num }) => ({
          picUrl: sku.picture,
          mpName: product.name,
          price: toYuan(price),
          num,
        })),
    }))

/**
 * Shows the delivery fee before coupons, from `delivery.freight`, not the reduced `part.freight`.
 * What coupons take off the fee shows up in `finalAmount`, which is also net of points and
 * balances.
 */
function checkoutStoreOf(checkout: Checkout, calculated: CalculatedCheckout, part: CheckoutPart): CheckoutStore {
  const { store, goods, delivery, packaging, final } = part
  const { note } = checkout.stores[store.id] ?? {}
  const pictures = goods.map(({ sku }) => ({ picUrl: sku.picture }))
  const express = delivery.options.find(({ code }) => code === deliveryCodes.express)
  // Judges the express option even if the member has chosen another method. If express is free but
  // the chosen method costs ¥5, the free shipping tag is listed while `freeShipping` is 0. Without
  // an express option, nothing counts as free.
  const isFree = express?.freight === 0
  // For kinds without minimum amounts, the delivery options are worked out with an infinite
  // amount, so a text that names a minimum would not explain why the parcel is free.
  const rule = hasNoMinimumAmounts(checkout) ? '活动商品包邮' : `满${toYuan(freeShippingMinimum)}元包邮`
  return {
    orderId: subOrderIdOf(checkout, store.id),
    storeId: store.id,
    storeName: store.name,
    num: totalPieces(goods.map(({ wanted }) => wanted)),
    mpList: goods.map((one) => ({ ...checkoutLineOf(one, checkout), storeName: store.name })),
    orderConfig: orderConfigOf(checkout, { ...calculated, isSent: needsDeliveryFromStore(checkout, goods) }),
    deliveryList: delivery.options,
    // The app expects the delivery method "pickup in the store" for everything that isn't delivered: services, cards,
    // goods of scan shopping, and goods for a pickup station.
    deliveryMode:
      needsDeliveryFromStore(checkout, goods) && !checkout.stationId
        ? delivery.mode
        : { code: deliveryCodes.inStore, ...delivery.mode },
    o2o: delivery.missing ? { needDeliveryAmount: toYuan(delivery.missing) } : undefined,
    freight: toYuan(delivery.freight),
    freightAmount: toYuan(delivery.freight),
    freeShipping: toFlag(isFree && !delivery.freight),
    // Free shipping is mentioned only if there is a delivery.
    ...(delivery.options.length && {
      freeShippingList: isFree ? [{ tagName: '包邮', tagDesc: rule, hermesId: 1, includeSkuList: pictures }] : [],
      withoutFreeShippingSkuList: isFree ? [] : pictures,
    }),
    packageAmount: toYuan(packaging),
    sendGift: toFlag(!!part.hasSurpriseGift),
    giftList: addOnLists(part.addOns, HermesType.gift),
    exchangeList: addOnLists(part.addOns, HermesType.addOn),
    invoiceConfigVO: { isInvoice: toFlag(checkout.kind !== businessTypes.deposit), ...invoiceLists },
    note: note ?? '',
    finalAmount: toYuan(final),
  }
}

/**
 * Returns the amount in cents that a paid deposit is worth beyond itself. Example: if a deposit of ¥50 counts as ¥80,
 * the result is ¥30.
 */
const depositBonusOf = (checkout: Checkout) => {
  // Without an earlier order both values are 0, and so is the bonus. `calculateCheckout` subtracts
  // the whole `swell`; only the part beyond the deposit is a discount, as the member has paid the
  // rest.
  const { swell = 0, deposit = 0 } = orderByCode(checkout.balanceOf)?.preSale ?? {}
  return swell - deposit
}

/**
 * Here `swell` is the bonus from `depositBonusOf`, not the full worth of the deposit. A bonus of 0
 * gives no row.
 */
const depositBonusRows = (swell: number, { goods }: CalculatedCheckout): UsedHermes[] =>
  swell
    ? [
        {
          scope: 1,
          tagName: '定金膨胀',
          tagDesc: '已付定金膨胀优惠',
          discountAmount: toYuan(swell),
          mpIds: goods.map(({ sku }) => sku.id),
        },
      ]
    : []

/** Returns the address of an existing order. Orders keep it as a single text, so all other fields are empty. */
const addressOfOrder = ({ name, mobile, address }: Order['receiver']): UserAddress => ({
  id: 0,
  userName: name,
  sex: 0,
  mobile,
  provinceCode: '',
  provinceName: '',
  cityCode: '',
  cityName: '',
  regionCode: '',
  regionName: '',
  detailAddress: address,
  isDefault: 0,
})

export function checkoutInfoOf(checkout: Checkout, calculated: CalculatedCheckout, member: Member): CheckoutInfo {
  const { parts, address, evaluatedCoupons, coupons, thresholds, codes, code, points, commission, wallet, giftCards } =
    calculated
  const children = parts.map((part) => checkoutStoreOf(checkout, calculated, part))
  // With a pickup station, the goods go to the station, so the person who collects them is looked
  // up by `receiverId` instead of using the delivery address.
  const receiver = checkout.stationId ? addresses.find(({ id }) => id === checkout.receiverId) : address
  const orderReceiver = orderByCode(checkout.balanceOf)?.receiver
  const swell = depositBonusOf(checkout)
  // The checkout must have at least one part, since fields of `first` are read below without a
  // check.
  const [first] = children
  const isCouponUsed = (id: number) => coupons.some((coupon) => coupon.id === id)
  const cardMoney = total(giftCards.map(({ amount }) => amount))
  // Adds the amounts already taken from accounts back to the rest. Example: if the wallet pays all
  // of ¥50, `final` is 0, but 0 + 5000 is above 0, so the wallet stays available and the member
  // can still deselect it.
  const canPay = calculated.allowsDiscounts && calculated.final + points + commission + wallet + cardMoney > 0
  const [ownPoints, ownWallet] = (['points', 'wallet'] as const).map((account) => balanceOf(member.id, account))
  const allCommission = spendableCommissionOf(member.id)
  // `checked` repeats the member's choice, even when nothing was used. Points fit in here because
  // one point is worth one cent: 250 used points give a `usedMoney` of ¥2.5.
  const balanceFields = (balance: number, isChecked: boolean, used: number) => ({
    isAvailable: toFlag(canPay && balance > 0),
    checked: toFlag(isChecked),
    usedMoney: toYuan(used),
  })
  // The first store's fields must be spread first, so that the order's own values replace them.
  // Fields that aren't replaced, such as the store's name, delivery method and note, describe the
  // first store; further stores appear only in `children`. `hermesAmount` joins deals and deposit
  // bonus: ¥20 off and a bonus of ¥30 make ¥50.
  return {
    ...first,
    sessionId: checkout.id,
    orderId: checkout.number,
    businessType: checkout.kind,
    communityGroupHermesId: checkout.campaignId,
    hermesSubType: checkout.stationId
      ? HermesType.communityPickup
      : checkout.campaignId
        ? HermesType.communityDelivery
        : undefined,
    hermesName: grouponById(checkout.campaignId)?.title,
    orderConfig: orderConfigOf(checkout, calculated),
    num: total(children.map(({ num }) => num ?? 0)),
    mpList: children.flatMap(({ mpList }) => mpList),
    // A real service may leave out the `storeId` of each store's part, since the part's lines of goods have it, too.
    children: children.length > 1 ? children.map((part) => ({ ...part, storeId: undefined })) : undefined,
    consolidatedSettlement: toFlag(!first.deliveryList?.some(({ code }) => code === deliveryCodes.inStore)),
    receiveAddress: orderReceiver
      ? addressOfOrder(orderReceiver)
      : receiver && calculated.isSent
        ? { ...addressRow(receiver) }
        : null,
    payTypeList: payTypesFor(checkout),
    payType: payTypes.find(({ payType }) => payType === checkout.payType),

    totalAmount: toYuan(calculated.goodsAmount),
    needTotalPoint: calculated.needPoints,
    freight: toYuan(calculated.freight),
    freightAmount: toYuan(calculated.freight),
    packageAmount: toYuan(calculated.packaging),
    hermesAmount: toYuan(total(calculated.deals.map(({ off }) => off)) + swell),
    usedHermesList: [
      ...depositBonusRows(swell, calculated),
      ...calculated.deals.map(({ deal, off, least, skuIds }) => ({
        scope: deal.isPlatform ? 1 : 2,
        tagName: deal.tag,
        tagDesc: `满${least}减${toYuan(off)}`,
        discountAmount: toYuan(off),
        mpIds: skuIds,
      })),
    ],
    couponShare: toYuan(total(coupons.map(({ amount }) => amount))),
    couponShareList: coupons.map(({ id, title, amount }) => ({ id, title, amount: toYuan(amount) })),
    userCoupon: {
      isAvailable: toFlag(evaluatedCoupons.some(isUsableNow)),
      couponList: evaluatedCoupons.map((one) => checkoutCouponRow(one, isCouponUsed(one.coupon.id), thresholds)),
    },
    referralShare: toYuan(code?.cut ?? 0),
    referralShareList: code ? [{ id: code.id, referralCode: code.code.code, amount: toYuan(code.cut) }] : [],
    userReferral: {
      isAvailable: toFlag(calculated.allowsDiscounts), // true without codes, too, since members add their first code here
      referralList: codes.map((one) => discountCodeRow(one, one === code)),
    },
    pointShare: { usedMoney: toYuan(points) },
    userPoint: { ...balanceFields(ownPoints, checkout.usesPoints, points), point: ownPoints, usedPoint: points },
    commissionAmount: toYuan(commission),
    userCommission: {
      ...balanceFields(allCommission, checkout.usesCommission, commission),
      commission: toYuan(allCommission),
    },
    walletAmount: toYuan(wallet),
    userWallet: { ...balanceFields(ownWallet, checkout.usesWallet, wallet), wallet: toYuan(ownWallet) },
    giftCardAmount: toYuan(cardMoney),
    userGiftCard: {
      isAvailable: toFlag(calculated.allowsDiscounts),
      checkedNum: giftCards.filter(({ isChecked }) => isChecked).length,
      giftCardList: giftCards.map(({ card, isChecked }) => ({
        cardId: card.id,
        isAvailable: 1,
        checked: toFlag(isChecked),
        cardMpName: card.name,
        balanceAmount: card.balance,
        faceValue: card.faceValue,
        createTime: card.boundAt,
        expiredTime: card.endTime,
      })),
    },
    pickupCardAmount: calculated.pickingCard ? toYuan(calculated.goodsAmount) : 0,
    finalAmount: toYuan(calculated.final),
  }
}
