import { postAgain } from '@/utils/sending'
import type { RequestOptions } from '@/utils/request/min-request'
import { getRecord, getValue, postRecord } from './ask'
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
 * Any other is sent to the buyer, or waits at one of its `pickupAddressList`. What is fetched in the store is looked for in
 * the checkout's own `deliveryList`, never in that of its `children`.
 */
export const deliveryCodes = { pickupInStore: '24' } as const
/** Any other kind of goods needs no time. */
export const checkoutLineTypes = { service: 37 } as const

/** What is chosen with a dish, in pieces for one dish. */
export interface IngredientChoice {
  num: number
  /** The extra's `storeMpId`, its group and its `id` there. */
  refMpId: Id
  groupId: Id
  ingredientId: Id
}

/** A chosen part of a combined product or of a combo, in pieces for one of them. */
export interface CombineChoice {
  groupId?: Id
  groupLevel?: Id
  storeMpId: Id
  num: number
}

export interface OrderLine {
  /** The variant; only a lottery's prize has its product instead. */
  storeMpId?: Id
  mpId?: Id
  num: number
  /** The promotion that the line is bought under. */
  mainHermesId?: Id
  ingredientList?: IngredientChoice[]
  children?: CombineChoice[]
  /** The lottery record of a prize: the member's own, which gives one piece, once. */
  refId?: Id
  cardCode?: string
  typeOfProduct?: number
  /** The live in whose room it was chosen. */
  liveId?: Id
}

/** What a page hands over to the checkout. A group, an activity or a bargain counts in its own `businessType` alone. */
export interface OrderConfirmParams {
  businessType?: CodeOf<typeof businessTypes>
  activityPlatform?: number
  /** Nothing when the checked lines of a cart are bought, as far as it shows that they can be. */
  mpList?: OrderLine[]
  /** The group that is joined; without it one is begun. */
  groupBuyCode?: string
  /** The neighbours' activity that the goods are bought in. */
  communityGroupHermesId?: Id
  /** Of a neighbours' activity: whether it is picked up at a station. */
  hermesSubType?: CodeOf<typeof HermesType>
  /** Stays on the phone: it is sent as `userAddressId`. */
  selfStationId?: Id
  /** The captain's group that the purchase counts for. A cart's lines keep the one that they were added with. */
  hermesOrderCode?: string
  /** The member's own, at its lowest price, which is good for one piece, once. */
  bargainOrderId?: Id
  /**
   * The saved address that the order goes to, or the station where it is picked up. If missing: the service takes a saved
   * address in the shopper's city, the default before the others, and answers `unsavedPlace` only if none lies there.
   */
  userAddressId?: Id
  /** The picking card that pays. */
  cardCode?: string
  /** The presell order whose balance is due. */
  orderCode?: string
  /** Stays on the phone: the lines of a cart that are bought, by which two purchases are told apart. */
  cartLines?: string[]
}

/** The checkout's own record, which goes with every change. */
export interface CheckoutParams extends OrderConfirmParams {
  sessionId?: string
  orderId?: Id
  deviceNo?: string
  groupBuyId?: Id
  tableNo?: string
  agentShareCode?: string
  latitude?: number
  longitude?: number
  /** Who picks up at the station. */
  receiverId?: Id
  /** The member goes on in spite of what the server warned of. */
  ignore?: boolean
  /** Without the stores that it named. */
  skipNoDelivery?: boolean
  /** The gift and the add-on that are left out, beside those that were before. */
  skipOnGiftLimited?: Id
  skipOnExchangeLimited?: Id
}

/** 1: the buyer may. */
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
  /** As it is shown: "05-20". */
  estimateDateStr?: string
  estimateTimeList?: { beginTime?: string; endTime?: string }[]
}

export interface DeliveryOption {
  /** The same delivery has the same `code` and `subCode`; nothing counts as 0. */
  code: CodeOf<typeof deliveryCodes>
  subCode?: number
  name?: string
  subName?: string
  /** What this order would pay for it. */
  freight: number
  /** The buyer chooses one of the times, or of the places. */
  estimateDateTimeList?: DeliveryDay[]
  pickupAddressList?: PickupAddress[]
  /** Whom the store calls. */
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
  pickupAddress?: PickupAddress
  pickupMobile?: string
}

/**
 * Pieces beyond a promotion's limit are a line of their own, such as 2 at ¥139 and 1 at ¥168: of all three on one line the
 * shopper is told that their price has risen.
 */
export interface CheckoutLine {
  storeId: Id
  storeName?: string
  storeMpId: Id
  /** By it a change names the line: no two have the same, not even those of the same goods at two prices. */
  itemId: Id
  picUrl?: string
  mpName?: string
  saleAttributes?: string
  num: number
  /** Prices are of one piece. This one costs points, and `needPrice` on top. */
  needPoint?: number
  needPrice?: number
  salePrice: number
  vipPrice?: number | null
  hermesPrice?: number | null
  useVipPrice?: boolean | number
  mainHermesId?: Id
  mainHermesPriceTag?: string
  presell?: {
    presellPrice: number
    hermesSubType: CodeOf<typeof HermesType>
    /** This and the amounts below are for all pieces of the line. */
    deposit: number
    depositRefundable?: number
    /** What the deposit counts for in the end. */
    depositSwell?: number
    balanceDue?: number
    balanceDueStartTime?: string
    balanceDueEndTime?: string
    deliveryTimeType?: CodeOf<typeof deliveryTimeTypes>
    deliveryTime?: string | number
    deliveryOfAfterPaymentDay?: number
  }
  /** Of a pre-sale whose deposit is paid. */
  orderCode?: string
  /** What was chosen with it, each with what it costs on top. */
  ingredientList?: { groupId: Id; groupName?: string; ingredientName?: string; floatPrice: number; num: number }[]
  combinationGroupList?: { combinationList?: { mpName?: string; comboPrice: number; num: number }[] }[]
  type?: CodeOf<typeof checkoutLineTypes>
  /** When the buyer wants the service. */
  serviceDate?: string
  serviceTimeStart?: string
  /** Until when it can be had. */
  expiryTime?: string
}

/** A code and its text; the code comes as a number or as digits. */
export interface CodeOption {
  code: Id
  name?: string
}

/** Given to the buyer, or sold for little beside the goods. */
export interface CheckoutGift {
  picUrl?: string
  mpName?: string
  /** What one piece costs here: nothing, if it is given. */
  price: number
  num: number
}

/** One store's part of a checkout. */
export interface CheckoutStore {
  /** The app's own: tells the parts apart. */
  key?: string
  /** Of a store whose choices are those of the whole order. */
  wholeKey?: string
  storeId?: Id
  storeName?: string
  /** Goes with a change, to tell which store's part it means. */
  orderId?: Id
  orderCode?: string
  mpList: CheckoutLine[]
  /** All of it; that of the whole checkout counts only where there is none. */
  orderConfig?: OrderConfig
  communityGroupHermesId?: Id
  hermesSubType?: CodeOf<typeof HermesType>
  hermesName?: string
  /** Gifts are added that nobody chooses. */
  sendGift?: boolean | number
  exchangeList?: { productList?: CheckoutGift[] }[]
  giftList?: { productList?: CheckoutGift[] }[]
  /**
   * The chosen delivery. A checkout with `children` needs one itself, beside those of its children: without it, the app sends
   * `initorder` after each change of a delivery.
   */
  deliveryMode: DeliveryMode
  deliveryList?: DeliveryOption[]
  /** What is missing until the store brings the goods. */
  o2o?: { needDeliveryAmount?: number }
  /** The goods by the rule that ships them free. */
  freeShippingList?: { tagName?: string; tagDesc?: string; hermesId?: Id; includeSkuList?: { picUrl?: string }[] }[]
  withoutFreeShippingSkuList?: { picUrl?: string }[]
  /** With a `freightAmount` of 0 it reads "免邮", else `freight` is shown. Both are what is charged. */
  freeShipping?: boolean | number
  freight?: number
  freightAmount?: number
  packageAmount?: number
  /** What the store offers. What the buyer has asked for isn't told. */
  invoiceConfigVO?: {
    /** Whether an invoice can be asked for here, whatever `allowInvoice` says. */
    isInvoice?: boolean | number
    invoiceTypeList?: CodeOption[]
    invoiceTitleTypeList?: CodeOption[]
    invoiceModeList?: CodeOption[]
  }
  note?: string
  /** Pieces. */
  num?: number
  finalAmount?: number
  needTotalPoint?: number
}

export interface CheckoutCoupon extends Coupon {
  /** The member's own coupon. */
  id: Id
  /** 1 also where it can't be used beside those that are `checked`: the buyer may change to it. */
  isAvailable: number
  checked?: boolean | number
  /** The stores, and the lines of this order, that it counts for. */
  storeIdList?: Id[]
  storeMpIdList?: Id[]
  /** What is missing to the threshold. */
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
  /** From which amount it applies, and what of that is missing. */
  fullAmount?: number
  lackAmount?: number
  /** A rate is what is left to pay, in tenths, and `reductionLimit` the most that it takes off. */
  discount?: number
  reductionLimit?: number
  reductionAmount?: number
  startTime?: string
  endTime?: string
}

interface CheckoutGiftCard {
  cardId: Id
  /** 0: not for this order. */
  isAvailable?: number
  checked?: boolean | number
  cardMpName?: string
  balanceAmount: number
  faceValue: number
  createTime?: number
  expiredTime?: number
  status?: number
}

/** Something of the member's that can pay. */
interface Asset {
  isAvailable: number
  checked?: number
  /** What it pays of this order, in yuan: nothing while it isn't `checked`. The same holds for `usedPoint`. */
  usedMoney?: number
}

export interface UsedHermes {
  scope: CodeOf<typeof couponScopes>
  tagName?: string
  tagDesc?: string
  discountAmount: number
  /** By the `storeMpId` of the lines. */
  mpIds?: Id[]
}

/**
 * What the order costs, in yuan, and what is taken off it, without a sign: that comes to `finalAmount`. What `orderConfig`
 * allows to use needs its `user…` record.
 */
export interface CheckoutAmounts {
  /** The goods, before anything is taken off. */
  totalAmount?: number
  needTotalPoint?: number
  freightAmount?: number
  packageAmount?: number
  hermesAmount?: number
  usedHermesList?: UsedHermes[]
  couponShare?: number
  /** Those that are used: only how many there are is shown. */
  couponShareList?: unknown[]
  userCoupon?: { isAvailable: number; couponList?: CheckoutCoupon[] }
  referralShare?: number
  referralShareList?: unknown[]
  /** This and `userGiftCard` are available to who has none, too: the first one is added there. */
  userReferral?: { isAvailable: number; referralList?: CheckoutReferral[] }
  pointShare?: { usedMoney: number }
  /** `point`, `commission` and `wallet` are the balances, before this order. */
  userPoint?: Asset & { point: number; usedPoint: number }
  commissionAmount?: number
  userCommission?: Asset & { commission: number }
  walletAmount?: number
  userWallet?: Asset & { wallet: number }
  giftCardAmount?: number
  userGiftCard?: { isAvailable: number; checkedNum: number; giftCardList?: CheckoutGiftCard[] }
  pickupCardAmount?: number
  /** The amount left to pay in money, after everything above is taken off, also points, wallet and gift cards. */
  finalAmount?: number
}

export interface PayTypeOption {
  payType: CodeOf<typeof payTypes>
  payTypeName?: string
}

/** The whole checkout; every change answers it anew. */
export interface CheckoutInfo extends CheckoutStore, CheckoutAmounts {
  sessionId?: string
  orderConfig: OrderConfig
  /** One part per store when several are settled together. */
  children?: CheckoutStore[]
  /** Without it the buyer may fetch the goods in the store, if its `deliveryList` says so, in place of an address. */
  consolidatedSettlement?: boolean | number
  /** The delivery address, or who picks up. Left out, it is the one from before, unless the member has deleted that. */
  receiveAddress?: UserAddress | null
  payType?: PayTypeOption
  payTypeList?: PayTypeOption[]
  businessType?: Id
  freightAmount?: number
  packageAmount?: number
  finalAmount?: number
}

/** As it is answered: the services leave out what they have nothing to say of. */
export interface CheckoutAnswer extends Partial<Omit<CheckoutInfo, 'children'>> {
  children?: Partial<CheckoutStore>[]
}

/** What changes, beside the checkout's own record. */
type Change<Choice> = CheckoutParams & Choice

/**
 * Who may earn by a purchase. It pays one account: the captain's, if it belongs to their group, or else the first of these,
 * and never the buyer's own.
 */
export interface Sharer {
  /** Commission for whose code it is. */
  agentShareCode?: string
  /** A maker's number: their income. */
  extField1?: Id
  /** The user who shared: income from sharing. */
  extField3?: Id
}

interface OrderSubmission extends Sharer {
  sessionId: string
  /** The proof of the pay password. It comes if points, commission, wallet or gift cards take something off. */
  sign?: string
}

/** Opens the checkout, or reads it anew. Without a session nothing can be ordered, nor chosen without `orderConfig`. */
export const initOrder = (data: CheckoutParams) =>
  postRecord<CheckoutAnswer & Required<Pick<CheckoutInfo, 'sessionId' | 'orderConfig'>>>(
    '/frontier-trade-web/frontapi/checkout/initorder/post',
    data,
  )
/**
 * Places the order, one for each session, however often it is sent. The service itself takes what is bought out of the
 * cart, and what pays for it out of its account. An `orderAmount` of 0 needs no payment. `pricesChanged` refuses what
 * costs something else than was answered last, as when a gift card was emptied meanwhile. The service also refuses a
 * delivery that lacks its point or its time, and a `pickupMobile` that is none: the app asks only for the times of what is
 * fetched in the store, and of services.
 */
export const submitorder = (data: OrderSubmission) =>
  postAgain<{ orderCode: string; orderAmount: number } | undefined>(
    '/frontier-trade-web/frontapi/checkout/submitorder/post',
    data,
  )

/** Each of these sets what the checkout holds. */
const change = (path: string, data: object, options?: RequestOptions) =>
  postAgain<CheckoutAnswer | undefined>(`/frontier-trade-web/frontapi/checkout/${path}/update`, data, options)

/** A saved address or, for what waits at a station, who picks it up. */
export const addressUpdate = (data: Change<{ receiverId: Id }>) => change('user/address', data)
export const deliveryUpdate = (data: Change<Partial<DeliveryMode>>) =>
  change('user/delivery', data, { noFormHasValue: true })
/**
 * Sets the coupons of the order. The shopper can choose one for goods and one for freight from the platform, and as many from
 * each store. If your rules allow fewer, refuse the request with a message. Never leave out a chosen coupon without one: the
 * order would cost more than the shopper expects.
 */
export const couponUpdate = (data: Change<{ userCouponIdList: Id[] }>) => change('user/coupon', data)
/** Sets the discount code of the order: one, or none. Refuse a code that can't be used with a message, too. */
export const referralUpdate = (data: Change<{ userReferralIdList: Id[] }>) => change('user/referral', data)
export const giftCardUpdate = (data: Change<{ giftCardIdList: Id[] }>) => change('user/giftcard', data)
export const pointUpdate = (data: Change<{ checked: number }>) => change('user/point', data)
export const commissionUpdate = (data: Change<{ checked: number }>) => change('user/commission', data)
export const userWalletUpdate = (data: Change<{ checked: number }>) => change('user/wallet', data)
export const payTypeUpdate = (data: Change<Pick<PayTypeOption, 'payType'>>) => change('user/payType', data)
/** `checked` 1: an invoice is wanted. */
export const invoice = (
  data: Change<Partial<InvoiceRequest> & { checked: number; takerEmail?: string; taxpayerIdentificationCode?: string }>,
) => change('invoice', data)
export const remarkUpdate = (data: Change<{ note: string }>) => change('user/remark', data, { noFormHasValue: true })
/** "YYYY-MM-DD" and "HH:mm". */
export const serviceDateUpdate = (data: Change<{ serviceDate: string; serviceTimeStart: string; itemId: Id }>) =>
  change('user/service/date', data)

/** The product that a picking card gives in an area. Why it gives none tells the checkout. */
export const getCardStoreMpId = (data: { cardCode: string; areaCode?: Id }) =>
  getRecord<{ storeMpId: Id; typeOfProduct: number }>('/frontier-trade-web/frontapi/card/product/get', data)
export const getWxPayOpenIdByCode = (data: { code: string }) =>
  getValue<string>('/api/weixin/getWxPayOpenIdByCode', data)
export const getOpenId = (data: object) => getValue<string>('/api/weixin/getOpenId.do', data)
