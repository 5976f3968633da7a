import { postWithRetry } from '@/utils/sending'
import type { RequestOptions } from '@/utils/request/min-request'
import { getRecord, getValue, postRecord } from './requests'
import type { businessTypes } from './codes/cart'
import type { Coupon, couponScopes } from './coupon'
import type { HermesType } from './codes/promotion'
import type { InvoiceRequest } from './invoice'
import type { UserAddress } from './address'
import type { discountCodeSubTypes, discountCodeTypes } from './codes/card'
import type { deliveryTimeTypes } from './codes/order'
import type { CodeOf, Id } from './types'

export const payTypes = { online: 1, onDelivery: 2 } as const
/**
 * Codes of delivery methods. Any other code means a delivery to the buyer or to a pickup point. `pickupInStore` must be
 * in the `deliveryList` of the whole checkout, since the app doesn't look for it in `children`.
 */
export const deliveryCodes = { pickupInStore: '24' } as const
/** Kinds of goods for which the buyer has to choose a time. Goods of all other kinds need none. */
export const checkoutLineTypes = { service: 37 } as const

/** An extra that the buyer adds to a dish. */
export interface IngredientChoice {
  /** Number of pieces of the extra for one dish. */
  num: number
  /** The `storeMpId` of the extra. */
  refMpId: Id
  groupId: Id
  /** Id of the extra in its group. */
  ingredientId: Id
}

/** A chosen part of a combined product or of a combo. `num` is the number of pieces for one product or combo. */
export interface CombineChoice {
  groupId?: Id
  groupLevel?: Id
  storeMpId: Id
  num: number
}

export interface OrderLine {
  /** Id of the variant. Missing only for a prize from a lottery. */
  storeMpId?: Id
  /** Id of the product, if the line is a prize from a lottery. */
  mpId?: Id
  num: number
  /** Id of the promotion in which the goods are bought. */
  mainHermesId?: Id
  ingredientList?: IngredientChoice[]
  children?: CombineChoice[]
  /** Id of the member's lottery record, if the line is a prize. Each record can be used once, for one piece. */
  refId?: Id
  cardCode?: string
  typeOfProduct?: number
  /** Id of the live stream in which the shopper chose the goods. */
  liveId?: Id
}

/**
 * The purchase that a page passes to the checkout. The ids of a group, a neighbours' purchase or a bargain count only
 * if `businessType` is of the same kind.
 */
export interface OrderConfirmParams {
  businessType?: CodeOf<typeof businessTypes>
  activityPlatform?: number
  /**
   * Goods to buy. If missing, the checkout contains:
   * - with an `orderCode`: the goods of this pre-sale
   * - with a `cardCode`: the product of the picking card, which the app adds to the request
   * - otherwise: the checked lines of the cart that can be bought. From the neighbours' cart, only those of
   *   `communityGroupHermesId`
   */
  mpList?: OrderLine[]
  /** Code of the group that the buyer joins. If missing, a group purchase starts a new group. */
  groupBuyCode?: string
  /** Id of the neighbours' purchase in which the goods are bought. */
  communityGroupHermesId?: Id
  /** Whether the goods of a neighbours' purchase are picked up at a station or delivered. */
  hermesSubType?: CodeOf<typeof HermesType>
  /** Id of the chosen pickup station. Never sent under this name: the app sends it as `userAddressId`. */
  selfStationId?: Id
  /**
   * Code of the captain's group to which a neighbours' purchase belongs. Lines of a cart keep the code with which they
   * were added.
   */
  hermesOrderCode?: string
  /** Id of the member's own bargain that has reached its lowest price. The bargain can be used once, for one piece. */
  bargainOrderId?: Id
  /**
   * Id of the delivery address or the pickup station. If an address is needed but missing, the service takes a saved
   * one in the shopper's city, the default first. It refuses:
   * - with `noAddress`, if the member has no saved address at all
   * - with `unsavedPlace`, if the member has none in this city, or if the address of an open checkout was deleted
   */
  userAddressId?: Id
  /** Code of the picking card (a prepaid card for goods) that pays for the purchase. */
  cardCode?: string
  /** Code of the pre-sale order whose remaining amount is paid. */
  orderCode?: string
  /** Lines of the cart that are bought. The app compares them to tell two purchases apart, and never sends them. */
  cartLines?: string[]
}

/** Data of the open checkout. The app sends them with every change, all except `mpList`. */
export interface CheckoutParams extends OrderConfirmParams {
  sessionId?: string
  orderId?: Id
  deviceNo?: string
  groupBuyId?: Id
  tableNo?: string
  agentShareCode?: string
  latitude?: number
  longitude?: number
  /** Id of the person who picks up the goods at the station. */
  receiverId?: Id
  /** Whether the buyer continues in spite of a warning from the server. */
  ignore?: boolean
  /** Whether to leave out the stores whose goods the server has refused to combine with the rest. */
  skipNoDelivery?: boolean
  /**
   * `mpId` of a gift that has run out, so that the order continues without this gift. Gifts that were left out earlier
   * stay out.
   */
  skipOnGiftLimited?: Id
  /**
   * `mpId` of an add-on that has run out, so that the order continues without this add-on. Add-ons that were left out
   * earlier stay out.
   */
  skipOnExchangeLimited?: Id
}

/** Choices that the buyer has in the checkout, and sections that the checkout's page shows. 1 means yes. */
export interface OrderConfig {
  allowUseHermes?: number
  allowUsePlatformCoupon?: number
  allowUseStoreCoupon?: number
  allowUseReferral?: number
  allowUsePoint?: number
  allowUseCommission?: number
  allowUseWallet?: number
  allowUseGiftCard?: number
  allowModifyReceiveAddress?: number
  allowModifyDeliveryMode?: number
  allowOrderNote?: number
  allowInvoice?: number
  isShowDeliveryMode?: number
  isShowReceiveAddress?: number
}

export interface PickupAddress {
  id: Id
  lng: number
  lat: number
  detailAddress?: string
  fullAddress?: string
  commanderUserMobile?: string
  distanceStr?: string
}

export interface DeliveryDay {
  estimateDate: string
  /** Date as text for the shopper, such as "05-20". */
  estimateDateStr?: string
  estimateTimeList?: { beginTime?: string; endTime?: string }[]
}

export interface DeliveryOption {
  /** Code of the delivery method. Two options with the same `code` and `subCode` are the same method. */
  code: CodeOf<typeof deliveryCodes>
  /** Subtype of the delivery method. Missing means 0. */
  subCode?: number
  name?: string
  subName?: string
  /** Delivery fee with this option, in yuan. */
  freight: number
  /** Times for the delivery, or for the pickup in the store, of which the buyer chooses one. */
  estimateDateTimeList?: DeliveryDay[]
  /** Pickup points, of which the buyer chooses one. */
  pickupAddressList?: PickupAddress[]
  /** Mobile number of the person who picks up the goods, for calls from the store. */
  pickupMobile?: string
}

export interface DeliveryMode {
  code?: DeliveryOption['code']
  subCode?: number
  name?: string
  freight?: number
  estimateDate?: string | null
  estimateStartTime?: string | null
  estimateEndTime?: string | null
  pickupAddressId?: Id
  /**
   * The chosen pickup point. Needed if neighbours pick up their purchase at a station. Otherwise `pickupAddressId` is
   * enough, since the app finds the point in `pickupAddressList`.
   */
  pickupAddress?: PickupAddress
  pickupMobile?: string
}

/**
 * A line of the checkout. Pieces beyond a promotion's limit need a line of their own, such as 2 at ¥139 and 1 at ¥168.
 * If all three were on one line, the shopper would be told that the price has risen.
 */
export interface CheckoutLine {
  storeId: Id
  storeName?: string
  storeMpId: Id
  /**
   * Id of the line. The app sends it when the buyer changes something about the line, such as the time of a service.
   * Must be unique, even if two lines have the same goods at different prices.
   */
  itemId: Id
  picUrl?: string
  mpName?: string
  saleAttributes?: string
  num: number
  /** Price of one piece in points. */
  needPoint?: number
  /** Price of one piece in yuan, on top of the points. */
  needPrice?: number
  /** Ordinary price of one piece, in yuan. 0 for free goods, since a `hermesPrice` of 0 counts as missing. */
  salePrice: number
  /** Members' price of one piece, in yuan. 0 or missing if there is none. */
  vipPrice?: number | null
  /** Promotion price of one piece, in yuan. 0 or missing if there is none. */
  hermesPrice?: number | null
  useVipPrice?: boolean | number
  mainHermesId?: Id
  mainHermesPriceTag?: string
  presell?: {
    presellPrice: number
    hermesSubType: CodeOf<typeof HermesType>
    /** Deposit for all pieces of the line, in yuan. */
    deposit: number
    /** 1 if the deposit can be refunded. */
    depositRefundable?: number
    /**
     * Amount that the deposit takes off the price, for all pieces, in yuan. This amount can be higher than the deposit
     * itself.
     */
    depositSwell?: number
    /** Amount that remains to be paid after the deposit, for all pieces, in yuan. */
    balanceDue?: number
    balanceDueStartTime?: string
    balanceDueEndTime?: string
    deliveryTimeType?: CodeOf<typeof deliveryTimeTypes>
    deliveryTime?: string | number
    deliveryOfAfterPaymentDay?: number
  }
  /** Code of the pre-sale order, if its second payment is made now, after the deposit. */
  orderCode?: string
  /** Extras that the buyer has chosen. `floatPrice` is the surcharge in yuan. */
  ingredientList?: { groupId: Id; groupName?: string; ingredientName?: string; floatPrice: number; num: number }[]
  /** Chosen parts of a combined product, or the other products of a combo. `comboPrice` is the surcharge in yuan. */
  combinationGroupList?: { combinationList?: { mpName?: string; comboPrice: number; num: number }[] }[]
  type?: CodeOf<typeof checkoutLineTypes>
  /** Day on which the buyer wants the service. */
  serviceDate?: string
  /** Time at which the buyer wants the service. */
  serviceTimeStart?: string
  /** Latest date that the buyer can choose for the service. */
  expiryTime?: string
}

export interface CodeOption {
  code: Id
  name?: string
}

/** A gift, or an add-on at a reduced price. */
export interface CheckoutGift {
  picUrl?: string
  mpName?: string
  /** Price of one piece, in yuan. 0 for a gift. */
  price: number
  num: number
}

/** Part of a checkout that belongs to one store. */
export interface CheckoutStore {
  /** Key that the app creates to tell the stores' parts apart. The service doesn't know this key. */
  key?: string
  /** `key` of the whole order, if all stores share one delivery, invoice and note. Set by the app. */
  wholeKey?: string
  storeId?: Id
  storeName?: string
  /** Id of this store's part. The app sends the id with a change, to say which store's part is meant. */
  orderId?: Id
  orderCode?: string
  mpList: CheckoutLine[]
  /**
   * Choices that this store offers. For this store, they replace the whole checkout's `orderConfig`: the two aren't
   * merged.
   */
  orderConfig?: OrderConfig
  communityGroupHermesId?: Id
  hermesSubType?: CodeOf<typeof HermesType>
  hermesName?: string
  /** Whether the buyer gets random gifts. */
  sendGift?: boolean | number
  exchangeList?: { productList?: CheckoutGift[] }[]
  giftList?: { productList?: CheckoutGift[] }[]
  /**
   * The chosen delivery. If the checkout has `children`, it is needed in the whole checkout and in each child. If it is
   * missing, the app reloads the checkout after each change of a delivery.
   */
  deliveryMode: DeliveryMode
  deliveryList?: DeliveryOption[]
  /**
   * `needDeliveryAmount` is the amount in yuan that the order still lacks to reach the store's minimum for delivery.
   */
  o2o?: { needDeliveryAmount?: number }
  /** Goods with free delivery, grouped by the rule that makes it free. */
  freeShippingList?: { tagName?: string; tagDesc?: string; hermesId?: Id; includeSkuList?: { picUrl?: string }[] }[]
  /** Goods without free delivery. */
  withoutFreeShippingSkuList?: { picUrl?: string }[]
  /**
   * Whether delivery is free. The app shows "免邮" only if `freightAmount` is 0 as well. Otherwise it shows `freight`.
   */
  freeShipping?: boolean | number
  /** Delivery fee that is charged, in yuan. */
  freight?: number
  /** The same as `freight`: the delivery fee that is charged, in yuan. */
  freightAmount?: number
  packageAmount?: number
  /** Kinds of invoices that the store offers. The service doesn't return the invoice that the buyer has requested. */
  invoiceConfigVO?: {
    /** Whether the buyer can request an invoice. Only this field counts, not `allowInvoice`. */
    isInvoice?: boolean | number
    invoiceTypeList?: CodeOption[]
    invoiceTitleTypeList?: CodeOption[]
    invoiceModeList?: CodeOption[]
  }
  note?: string
  num?: number
  finalAmount?: number
  needTotalPoint?: number
}

export interface CheckoutCoupon extends Coupon {
  /** Id of the member's own coupon. */
  id: Id
  /**
   * 1 if the coupon can be used for this order, even if it can't be combined with the `checked` coupons. The buyer may
   * use this coupon instead of the checked ones.
   */
  isAvailable: number
  checked?: boolean | number
  /** Ids of the stores that the coupon applies to. Empty or missing means all stores. */
  storeIdList?: Id[]
  /** `storeMpId` of the lines that the coupon applies to. */
  storeMpIdList?: Id[]
  /** Amount that the order still lacks to reach the coupon's minimum, in yuan. */
  lackAmount?: number
}

export interface CheckoutReferral {
  id: Id
  isAvailable: number
  checked?: boolean | number
  referralCode: string
  referralType?: CodeOf<typeof discountCodeTypes>
  tips?: string
  subType: CodeOf<typeof discountCodeSubTypes>
  /** Minimum order amount for the discount code, in yuan. */
  fullAmount?: number
  /** Amount that the order still lacks to reach `fullAmount`, in yuan. */
  lackAmount?: number
  /** Part of the price that remains to be paid, in tenths: 8.5 means 15 % off. */
  discount?: number
  /** Largest amount that a `discount` takes off, in yuan. */
  reductionLimit?: number
  reductionAmount?: number
  startTime?: string
  endTime?: string
}

interface CheckoutGiftCard {
  cardId: Id
  /** 0 if the gift card can't be used for this order. */
  isAvailable?: number
  checked?: boolean | number
  cardMpName?: string
  balanceAmount: number
  faceValue: number
  createTime?: number
  expiredTime?: number
  status?: number
}

/** An account of the member that can pay for the order, such as points or the wallet. */
interface Asset {
  isAvailable: number
  checked?: number
  /** Amount in yuan that the account pays for this order. 0 or missing if the account isn't `checked`. */
  usedMoney?: number
}

export interface UsedHermes {
  scope: CodeOf<typeof couponScopes>
  tagName?: string
  tagDesc?: string
  discountAmount: number
  /** `storeMpId` of the lines that the promotion applies to. */
  mpIds?: Id[]
}

/**
 * Amounts of the order in yuan. Discounts are positive numbers. If `orderConfig` allows a way to pay or to save, its
 * record is needed here, such as `userPoint` for `allowUsePoint`.
 */
export interface CheckoutAmounts {
  /** Price of the goods before any discount. */
  totalAmount?: number
  needTotalPoint?: number
  freightAmount?: number
  packageAmount?: number
  hermesAmount?: number
  usedHermesList?: UsedHermes[]
  couponShare?: number
  /**
   * Coupons that are used. The app shows only their number. If the list is empty, the app doesn't show `couponShare`
   * either.
   */
  couponShareList?: unknown[]
  userCoupon?: { isAvailable: number; couponList?: CheckoutCoupon[] }
  referralShare?: number
  referralShareList?: unknown[]
  /**
   * Discount codes of the member. `isAvailable` is 1 even if there are none, since the member enters the first code in
   * the same popup.
   */
  userReferral?: { isAvailable: number; referralList?: CheckoutReferral[] }
  pointShare?: { usedMoney: number }
  /**
   * `point` is the member's balance before this order. `usedPoint` is the number of points that pay for it, and 0 if
   * the account isn't `checked`.
   */
  userPoint?: Asset & { point: number; usedPoint: number }
  commissionAmount?: number
  /** `commission` is the member's balance before this order. */
  userCommission?: Asset & { commission: number }
  walletAmount?: number
  /** `wallet` is the member's balance before this order. */
  userWallet?: Asset & { wallet: number }
  giftCardAmount?: number
  /**
   * Gift cards of the member. `isAvailable` is 1 even if there are none, since the first card is added in the same
   * popup.
   */
  userGiftCard?: { isAvailable: number; checkedNum: number; giftCardList?: CheckoutGiftCard[] }
  pickupCardAmount?: number
  /**
   * Amount to pay now, in yuan: what is left after all discounts, and after points, commission, wallet and cards. For a
   * pre-sale with a deposit, this is first the deposit only.
   */
  finalAmount?: number
}

export interface PayTypeOption {
  payType: CodeOf<typeof payTypes>
  payTypeName?: string
}

/**
 * The whole checkout, as the app keeps it. The response to each change updates it, except after `remarkUpdate` and
 * `invoice`.
 */
export interface CheckoutInfo extends CheckoutStore, CheckoutAmounts {
  sessionId?: string
  orderConfig: OrderConfig
  /** Each store's part of the checkout, if several stores are paid together. */
  children?: CheckoutStore[]
  /**
   * Whether pickup in the store is impossible. If not set, the buyer may pick up the goods there instead of giving an
   * address, provided that `deliveryList` has this method.
   */
  consolidatedSettlement?: boolean | number
  /**
   * Delivery address, or the person who picks up the goods at a station. If a response has neither, the app keeps an
   * earlier address, unless the member has deleted it. An earlier person isn't kept.
   */
  receiveAddress?: UserAddress | null
  payType?: PayTypeOption
  payTypeList?: PayTypeOption[]
  businessType?: Id
  freightAmount?: number
  packageAmount?: number
  finalAmount?: number
}

/** The checkout as the services return it. Fields without a value may be missing. */
export interface CheckoutResponse extends Partial<Omit<CheckoutInfo, 'children'>> {
  children?: Partial<CheckoutStore>[]
}

/** Parameters of a change: the new choice, with the data of the open checkout. */
type Change<Choice> = CheckoutParams & Choice

/**
 * People who may earn by the purchase. For each order line, only one of them is paid, and never the buyer: in a
 * captain's group the captain, otherwise the first of the people below who can earn. If none of them can, the
 * distributor who has invited the buyer is paid, or else the maker who has. Until their registration is complete,
 * makers can earn only by a share code, or as distributors.
 */
export interface Sharer {
  /** Share code. Its owner earns commission. */
  agentShareCode?: string
  /** Number of a maker who recommended the goods, and earns a maker's income. */
  extField1?: Id
  /** Id of the user who shared the goods, and earns income from sharing. */
  extField3?: Id
}

interface OrderSubmission extends Sharer {
  sessionId: string
  /** Proof that the pay password was entered. Sent if points, commission, wallet or gift cards pay a part. */
  sign?: string
}

/**
 * Opens the checkout or reloads it. The response needs a `sessionId` and an `orderConfig`. A new checkout already uses
 * the coupons that save most, since the product's page and the cart have shown the price with these coupons.
 */
export const initOrder = (data: CheckoutParams) =>
  postRecord<CheckoutResponse & Required<Pick<CheckoutInfo, 'sessionId' | 'orderConfig'>>>(
    '/frontier-trade-web/frontapi/checkout/initorder/post',
    data,
  )
/**
 * Places the order. Rules for the service:
 * - Each session becomes one order, however often the request is sent.
 * - The service removes the goods from the cart, and takes points, money and cards from the member's accounts.
 * - An `orderAmount` of 0 needs no payment.
 * - If the total differs from the last response, such as after a gift card was emptied, the service refuses with
 *   `pricesChanged`.
 * - The service refuses a delivery without its pickup point or time, and an invalid `pickupMobile`.
 */
export const submitorder = (data: OrderSubmission) =>
  postWithRetry<{ orderCode: string; orderAmount: number } | undefined>(
    '/frontier-trade-web/frontapi/checkout/submitorder/post',
    data,
  )

/** Sends a choice to the open checkout. Sending the same choice twice does no harm. */
const updateCheckout = (path: string, data: object, options?: RequestOptions) =>
  postWithRetry<CheckoutResponse | undefined>(`/frontier-trade-web/frontapi/checkout/${path}/update`, data, options)

/**
 * Sets the delivery address. `receiverId` is the id of the address, or of the person who picks up the goods at a
 * station.
 */
export const addressUpdate = (data: Change<{ receiverId: Id }>) => updateCheckout('user/address', data)
export const deliveryUpdate = (data: Change<Partial<DeliveryMode>>) =>
  updateCheckout('user/delivery', data, { noFormHasValue: true })
/**
 * Sets the coupons of the order: at most one for goods and one for freight from the platform, and the same from each
 * store. A service that allows fewer must refuse the request. If it left out a coupon silently, the order would cost
 * more than the shopper expects.
 */
export const couponUpdate = (data: Change<{ userCouponIdList: Id[] }>) => updateCheckout('user/coupon', data)
/**
 * Sets the discount code of the order. The list contains one id, or none. If the code can't be used, the service must
 * refuse the request with a message.
 */
export const referralUpdate = (data: Change<{ userReferralIdList: Id[] }>) => updateCheckout('user/referral', data)
export const giftCardUpdate = (data: Change<{ giftCardIdList: Id[] }>) => updateCheckout('user/giftcard', data)
export const pointUpdate = (data: Change<{ checked: number }>) => updateCheckout('user/point', data)
export const commissionUpdate = (data: Change<{ checked: number }>) => updateCheckout('user/commission', data)
export const userWalletUpdate = (data: Change<{ checked: number }>) => updateCheckout('user/wallet', data)
export const payTypeUpdate = (data: Change<Pick<PayTypeOption, 'payType'>>) => updateCheckout('user/payType', data)
/** Sets the requested invoice. `checked` is 1 if the buyer wants an invoice. */
export const invoice = (
  data: Change<Partial<InvoiceRequest> & { checked: number; takerEmail?: string; taxpayerIdentificationCode?: string }>,
) => updateCheckout('invoice', data)
export const remarkUpdate = (data: Change<{ note: string }>) =>
  updateCheckout('user/remark', data, { noFormHasValue: true })
/** Sets the time of a service. `serviceDate` is "YYYY-MM-DD", `serviceTimeStart` is "HH:mm". */
export const serviceDateUpdate = (data: Change<{ serviceDate: string; serviceTimeStart: string; itemId: Id }>) =>
  updateCheckout('user/service/date', data)

/**
 * Returns the product for which the picking card (a prepaid card for goods) can be exchanged in this area. If there is
 * none, the checkout tells the shopper why.
 */
export const getCardStoreMpId = (data: { cardCode: string; areaCode?: Id }) =>
  getRecord<{ storeMpId: Id; typeOfProduct: number }>('/frontier-trade-web/frontapi/card/product/get', data)
export const getWxPayOpenIdByCode = (data: { code: string }) =>
  getValue<string>('/api/weixin/getWxPayOpenIdByCode', data)
export const getOpenId = (data: object) => getValue<string>('/api/weixin/getOpenId.do', data)
