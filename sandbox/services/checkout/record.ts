/*
 * Describes a checkout and its calculation in the form that the checkout API returns. recordOf
 * builds a record for each store with partRecord, which describes the goods with lineOf. It then
 * takes the first store's record as the base of the overall one and replaces the totals.
 * Calculated amounts arrive in cents and leave in yuan, and yes-or-no values leave as 1 or 0. For
 * the balance of a pre-sale, the terms and the receiver come from the existing order.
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
  extraGroupsOf,
  grouponOf,
  isService,
  optionText,
  orderOf,
  ownCommission,
  timeText,
  total,
  totalNum,
  usableUntil,
  toYuan,
  type Checkout,
  type Member,
  type Order,
} from '../../world'
import { codeRow, couponRow, isUsableNow } from './coupons'
import { codes as deliveryCodes, freeFrom } from './delivery'
import type { Goods } from './goods'
import { isOrdinary, isPartSent, isSentAway, isSentFree, type AddOn, type CalculatedCheckout, type Part } from './judge'

/**
 * The order matters: payTypesFor keeps only the first entry when payment on delivery isn't
 * possible. placeOrder treats payType 2 as paid later.
 */
const payTypes: PayTypeOption[] = [
  { payType: 1, payTypeName: '在线支付' },
  { payType: 2, payTypeName: '货到付款' },
]

/**
 * Returns the ways to pay. Payment on delivery needs an ordinary purchase that is delivered. Group purchases,
 * campaigns, services and goods that shoppers take home must be paid online.
 */
export const payTypesFor = (checkout: Checkout) =>
  isOrdinary(checkout) && isSentAway(checkout) ? payTypes : payTypes.slice(0, 1)

const optionalTimeText = (time?: number) => (time ? timeText(time) : undefined)

/** Returns the terms of a pre-sale: the amounts to pay now and later, and the times for the later payment. */
function presellOf({ preSale, promotion, wanted, own }: Goods, checkout: Checkout): CheckoutLine['presell'] {
  // For a balance the terms come from the order, not from the promotion. These amounts are in
  // cents and already cover the quantity, so they aren't multiplied again.
  const preSaleOfOrder = orderOf(checkout.balanceOf)?.preSale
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
  // Only some pre-sale terms have balanceDue. For the others, terms is undefined, and so are the
  // fields about the later payment.
  const terms = 'balanceDue' in preSale ? preSale : undefined
  // Multiplies in cents to avoid rounding errors of decimal yuan: a deposit of ¥19.9 for 3 pieces
  // is 1990 × 3 = 5970 cents, so ¥59.7. An absent amount stays absent instead of becoming 0.
  // presellPrice below isn't multiplied.
  const all = (amount?: number) => (amount === undefined ? undefined : toYuan(toCents(amount) * wanted.num))
  return {
    hermesSubType: promotion.subType,
    presellPrice: promotion.price,
    deposit: all(preSale.deposit)!,
    depositRefundable: terms?.depositRefundable,
    depositSwell: all(terms?.depositSwell),
    balanceDue: all(terms?.balanceDue),
    balanceDueStartTime: optionalTimeText(terms?.balanceDueStartTime),
    balanceDueEndTime: optionalTimeText(terms?.balanceDueEndTime),
    deliveryTimeType: preSale.deliveryTimeType,
    deliveryTime: 'deliveryTime' in preSale ? preSale.deliveryTime : undefined,
    deliveryOfAfterPaymentDay: terms?.deliveryOfAfterPaymentDay,
  }
}

function lineOf(goods: Goods, checkout: Checkout): CheckoutLine {
  const { wanted, product, sku, contents, promotion, own, price, points } = goods
  const { extras, parts, combo, comboParts } = contents
  // The first combo part is the goods of this row itself, so only the others are listed.
  const combined = [
    ...parts.map(({ product, num, extra }) => ({ mpName: product.name, comboPrice: extra, num })),
    ...comboParts.slice(1).map(({ product, num, price }) => ({ mpName: product.name, comboPrice: price, num })),
  ]
  const isPromoted = !!promotion || !!combo || !!checkout.balanceOf
  /** Whether the goods cost what they usually do. Prizes, free trials and bargains have prices of their own. */
  const isOrdinary = !isPromoted && !points && own === toCents(price.pays)
  // Example without promotion or points: if the sale price is ¥100 and pays is ¥90, own must be
  // 9000 cents for the member price to show. If own is 8000, the goods aren't ordinary, and ¥80 is
  // shown as the sale price.
  const isMembers = isOrdinary && price.pays < price.sale
  const time = checkout.times[wanted.itemId]
  // Promoted goods show the usual price next to hermesPrice, but if they cost nothing, salePrice
  // is 0, too. Goods marked isBeyond get a + after the item id, so their row has an id other than
  // the plain one.
  return {
    storeId: product.storeId,
    storeMpId: sku.id,
    itemId: goods.isBeyond ? `${wanted.itemId}+` : wanted.itemId,
    picUrl: sku.picture,
    mpName: product.name,
    saleAttributes: optionText(sku),
    num: wanted.num,
    salePrice: isOrdinary || points || (isPromoted && own) ? price.sale : toYuan(own),
    vipPrice: isMembers ? price.pays : null,
    useVipPrice: Number(isMembers),
    hermesPrice: isPromoted ? toYuan(own) : null,
    mainHermesId: combo?.id ?? promotion?.id,
    mainHermesPriceTag: combo ? '套餐价' : promotion?.tag,
    needPoint: points || undefined,
    needPrice: points ? toYuan(own) : undefined,
    type: isService(product) ? 37 : product.kind,
    serviceDate: time?.date,
    serviceTimeStart: time?.from,
    expiryTime: optionalTimeText(usableUntil({}, { productId: product.id })),
    presell: presellOf(goods, checkout),
    orderCode: checkout.balanceOf,
    ingredientList: extras.map(({ id, name, price }) => {
      // An extra is listed here without its group, so the group is searched by the extra's id. The
      // assertion relies on the product still having a group with this extra.
      const group = extraGroupsOf(product).find(({ items }) => items.some((item) => item.id === id))!
      return { groupId: group.id, groupName: group.name, ingredientName: name, floatPrice: price, num: 1 }
    }),
    combinationGroupList: combined.length ? [{ combinationList: combined }] : [],
  }
}

const flag = (is: boolean) => Number(is)

/**
 * Serves the whole checkout and single stores. partRecord replaces isSent with the value for its
 * part, while isForAll, deposit and the delivery options still concern the whole checkout.
 */
function configOf(checkout: Checkout, { isForAll, isSent, parts, deposit }: CalculatedCheckout): OrderConfig {
  const isDeposit = checkout.kind === businessTypes.deposit || checkout.kind === businessTypes.balance
  // The discounts and own-money accounts open and close together through isForAll, but a deposit
  // also opens allowUseHermes. The delivery mode can be changed if at least one part has two or
  // more options.
  return {
    allowUseHermes: flag(isForAll || deposit > 0),
    allowUsePlatformCoupon: flag(isForAll),
    allowUseStoreCoupon: flag(isForAll),
    allowUseReferral: flag(isForAll),
    allowUsePoint: flag(isForAll),
    allowUseCommission: flag(isForAll),
    allowUseWallet: flag(isForAll),
    allowUseGiftCard: flag(isForAll),
    allowModifyReceiveAddress: flag(checkout.kind !== businessTypes.bargain && checkout.kind !== businessTypes.balance),
    allowModifyDeliveryMode: flag(parts.some(({ delivery }) => delivery.options.length > 1)),
    allowOrderNote: 1,
    allowInvoice: flag(!isDeposit),
    isShowDeliveryMode: flag(isSent && !isDeposit),
    isShowReceiveAddress: flag(isSent),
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
 * Returns the id of one store's part of the checkout. When the member changes this part, the request names it by this
 * id.
 */
const partNumber = (checkout: Checkout, storeId: number) => `${checkout.number}-${storeId}`

/**
 * Makes one list for each deal of the given type. The Set compares deals by identity, so add-ons
 * of the same deal must share one deal object. Example: three add-ons from two deals of this type
 * give two lists, in the order in which the deals first appear.
 */
const giftLists = (addOns: AddOn[], type: number): { productList: CheckoutGift[] }[] =>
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

function partRecord(checkout: Checkout, calculated: CalculatedCheckout, part: Part): CheckoutStore {
  const { store, goods, delivery, packaging, final } = part
  const { note } = checkout.stores[store.id] ?? {}
  const pictures = goods.map(({ sku }) => ({ picUrl: sku.picture }))
  const express = delivery.options.find(({ code }) => code === deliveryCodes.express)
  // Without an express option the freight is undefined, which doesn't equal 0, so the goods don't
  // count as sent free.
  const isFree = express?.freight === 0
  // freeFrom is in cents: a value of 9900 would give 满99元包邮.
  const rule = isSentFree(checkout) ? '活动商品包邮' : `满${toYuan(freeFrom)}元包邮`
  // In deliveryMode the code for the store is only a default, because a code in delivery.mode is
  // spread after it and wins. freeShipping needs the chosen mode to cost nothing, too, not just
  // express. Without options the length 0 is spread, which adds no fields. o2o appears only while
  // an amount is missing.
  return {
    orderId: partNumber(checkout, store.id),
    storeId: store.id,
    storeName: store.name,
    num: totalNum(goods.map(({ wanted }) => wanted)),
    mpList: goods.map((one) => ({ ...lineOf(one, checkout), storeName: store.name })),
    orderConfig: configOf(checkout, { ...calculated, isSent: isPartSent(checkout, goods) }),
    deliveryList: delivery.options,
    // Services and cards, goods of scan shopping and goods for a pickup station get the code for a pickup in the store.
    deliveryMode:
      isPartSent(checkout, goods) && !checkout.stationId
        ? delivery.mode
        : { code: deliveryCodes.inStore, ...delivery.mode },
    o2o: delivery.missing ? { needDeliveryAmount: toYuan(delivery.missing) } : undefined,
    freight: toYuan(delivery.freight),
    freightAmount: toYuan(delivery.freight),
    freeShipping: flag(isFree && !delivery.freight),
    // Without a delivery, free shipping isn't mentioned.
    ...(delivery.options.length && {
      freeShippingList: isFree ? [{ tagName: '包邮', tagDesc: rule, hermesId: 1, includeSkuList: pictures }] : [],
      withoutFreeShippingSkuList: isFree ? [] : pictures,
    }),
    packageAmount: toYuan(packaging),
    sendGift: flag(!!part.hasSurprise),
    giftList: giftLists(part.addOns, HermesType.gift),
    exchangeList: giftLists(part.addOns, HermesType.addOn),
    invoiceConfigVO: { isInvoice: flag(checkout.kind !== businessTypes.deposit), ...invoiceLists },
    note: note ?? '',
    finalAmount: toYuan(final),
  }
}

/**
 * Returns the amount in cents that a paid deposit is worth beyond itself. Example: if a deposit of ¥50 counts as ¥80,
 * the result is ¥30.
 */
const swellOf = (checkout: Checkout) => {
  // Both defaults are 0, so a checkout that isn't for a balance has no swell.
  const { swell = 0, deposit = 0 } = orderOf(checkout.balanceOf)?.preSale ?? {}
  return swell - deposit
}

/**
 * Shows the swell as one more discount on all goods, with the same scope that recordOf gives to
 * platform deals. A swell of 0 gives an empty list.
 */
const swelledDeposit = (swell: number, { goods }: CalculatedCheckout): UsedHermes[] =>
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
const addressText = ({ name, mobile, address }: Order['receiver']): UserAddress => ({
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

export function recordOf(checkout: Checkout, calculated: CalculatedCheckout, member: Member): CheckoutInfo {
  const { parts, address, evaluatedCoupons, coupons, thresholds, codes, code, points, commission, wallet, giftCards } =
    calculated
  // At least one part is needed, since the first record becomes the base of the whole result.
  const children = parts.map((part) => partRecord(checkout, calculated, part))
  // With a pickup station the receiver is the chosen pickup person, not the calculated address.
  // The receiver of an existing order takes precedence over both.
  const receiver = checkout.stationId ? addresses.find(({ id }) => id === checkout.receiverId) : address
  const known = orderOf(checkout.balanceOf)?.receiver
  const swell = swellOf(checkout)
  const [first] = children
  const isUsed = (id: number) => coupons.some((coupon) => coupon.id === id)
  const cardMoney = total(giftCards.map(({ amount }) => amount))
  // The member's own money is added back to what is left to pay. If the wallet covers all of ¥50,
  // final is 0 but the sum is 5000, so the wallet stays available and can be unchecked.
  const canPay = calculated.isForAll && calculated.final + points + commission + wallet + cardMoney > 0
  const [ownPoints, ownWallet] = (['points', 'wallet'] as const).map((account) => balanceOf(member.id, account))
  const allCommission = ownCommission(member.id)
  // Shared by points, commission and wallet. checked repeats the member's choice even if the
  // account isn't available.
  const asset = (balance: number, isChecked: boolean, used: number) => ({
    isAvailable: flag(canPay && balance > 0),
    checked: flag(isChecked),
    usedMoney: toYuan(used),
  })
  // The first part is spread first, so that the fields below replace its values. Fields that
  // aren't repeated, such as deliveryList, keep the first store's values. hermesAmount includes
  // the swell, to match the entries in usedHermesList. In the text of a deal only off is
  // converted: a least of 200 and an off of 3000 give 满200减30. A used point is worth one cent, so
  // 250 points are shown as ¥2.5.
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
    hermesName: grouponOf(checkout.campaignId)?.title,
    orderConfig: configOf(checkout, calculated),
    num: total(children.map(({ num }) => num ?? 0)),
    mpList: children.flatMap(({ mpList }) => mpList),
    // A service may leave out the `storeId` of the parts, since their lines of goods have it, too.
    children: children.length > 1 ? children.map((part) => ({ ...part, storeId: undefined })) : undefined,
    consolidatedSettlement: flag(!first.deliveryList?.some(({ code }) => code === deliveryCodes.inStore)),
    receiveAddress: known ? addressText(known) : receiver && calculated.isSent ? { ...addressRow(receiver) } : null,
    payTypeList: payTypesFor(checkout),
    payType: payTypes.find(({ payType }) => payType === checkout.payType),

    totalAmount: toYuan(calculated.goodsAmount),
    needTotalPoint: calculated.needPoints,
    freight: toYuan(calculated.freight),
    freightAmount: toYuan(calculated.freight),
    packageAmount: toYuan(calculated.packaging),
    hermesAmount: toYuan(total(calculated.deals.map(({ off }) => off)) + swell),
    usedHermesList: [
      ...swelledDeposit(swell, calculated),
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
      isAvailable: flag(evaluatedCoupons.some(isUsableNow)),
      couponList: evaluatedCoupons.map((one) => couponRow(one, isUsed(one.coupon.id), thresholds)),
    },
    referralShare: toYuan(code?.cut ?? 0),
    referralShareList: code ? [{ id: code.id, referralCode: code.code.code, amount: toYuan(code.cut) }] : [],
    userReferral: {
      isAvailable: flag(calculated.isForAll), // also without codes, since members add their first code there
      referralList: codes.map((one) => codeRow(one, one === code)),
    },
    pointShare: { usedMoney: toYuan(points) },
    userPoint: { ...asset(ownPoints, checkout.usesPoints, points), point: ownPoints, usedPoint: points },
    commissionAmount: toYuan(commission),
    userCommission: {
      ...asset(allCommission, checkout.usesCommission, commission),
      commission: toYuan(allCommission),
    },
    walletAmount: toYuan(wallet),
    userWallet: { ...asset(ownWallet, checkout.usesWallet, wallet), wallet: toYuan(ownWallet) },
    giftCardAmount: toYuan(cardMoney),
    userGiftCard: {
      isAvailable: flag(calculated.isForAll),
      checkedNum: giftCards.filter(({ isChecked }) => isChecked).length,
      giftCardList: giftCards.map(({ card, isChecked }) => ({
        cardId: card.id,
        isAvailable: 1,
        checked: flag(isChecked),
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
