import type { RequestOptions } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { postAgain } from '@/utils/sending'
import { getRecord, getValue, postRecord } from './ask'
import type { Coupon } from './coupon'
import type { InvoiceRequest } from './invoice'
import type { UserAddress } from './address'
import type { Id } from './types'

export interface IngredientChoice {
  num: number
  refMpId: Id
  groupId: Id
  ingredientId: Id
}

/** A chosen part of a combined product or of a combo. */
export interface CombineChoice {
  groupId?: Id
  groupLevel?: Id
  storeMpId: Id
  num: number
}

export interface OrderLine {
  /** The SKU, or the product of a lottery prize. */
  storeMpId?: Id
  mpId?: Id
  num: number
  /** The promotion that the line is bought under. */
  mainHermesId?: Id
  ingredientList?: IngredientChoice[]
  children?: CombineChoice[]
  /** The lottery record of a prize. */
  refId?: Id
  cardCode?: string
  typeOfProduct?: number
  /** The live in which it was seen. */
  liveId?: Id
}

/** What a page hands over to the checkout. */
export interface OrderConfirmParams {
  /** The kind of purchase: one of `businessTypes`. */
  businessType?: number
  activityPlatform?: number
  /** Nothing when the checked lines of a cart are bought. */
  mpList?: OrderLine[]
  groupBuyCode?: string
  communityGroupHermesId?: Id
  /** A `HermesType`: whether it is picked up at a station. */
  hermesSubType?: number
  selfStationId?: Id
  hermesOrderCode?: string
  bargainOrderId?: Id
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
  receiverId?: Id
  /** The member goes on in spite of what the server warned of. */
  ignore?: boolean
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
  estimateDateStr?: string
  estimateTimeList?: { beginTime?: string; endTime?: string }[]
}

export interface DeliveryOption {
  /** "24" is pickup in the store. The same delivery has the same `code` and `subCode`; nothing counts as 0. */
  code: string
  subCode?: number
  name?: string
  subName?: string
  freight: number
  estimateDateTimeList?: DeliveryDay[]
  pickupAddressList?: PickupAddress[]
  pickupMobile?: string
}

export interface DeliveryMode {
  code?: string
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

export interface CheckoutLine {
  storeId: Id
  storeName?: string
  storeMpId: Id
  /** By it a change names the line. */
  itemId: Id
  picUrl?: string
  mpName?: string
  saleAttributes?: string
  num: number
  /** A line that costs points, and cash on top. */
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
    hermesSubType: number
    deposit: number
    depositRefundable?: number
    /** What the deposit counts for in the end. */
    depositSwell?: number
    balanceDue?: number
    balanceDueStartTime?: string
    balanceDueEndTime?: string
    /** 1: sent until `deliveryTime`; else so many days after the balance. */
    deliveryTimeType?: number
    deliveryTime?: string | number
    deliveryOfAfterPaymentDay?: number
  }
  orderCode?: string
  ingredientList?: { groupId: Id; groupName?: string; ingredientName?: string; floatPrice: number; num: number }[]
  combinationGroupList?: { combinationList?: { mpName?: string; comboPrice: number; num: number }[] }[]
  /** 37: a service, whose time the buyer chooses. */
  type?: number
  serviceDate?: string
  serviceTimeStart?: string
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
  orderConfig?: OrderConfig
  communityGroupHermesId?: Id
  hermesSubType?: number
  hermesName?: string
  sendGift?: boolean | number
  exchangeList?: { productList?: CheckoutGift[] }[]
  giftList?: { productList?: CheckoutGift[] }[]
  deliveryMode: DeliveryMode
  deliveryList?: DeliveryOption[]
  /** What is missing until the store brings the goods. */
  o2o?: { needDeliveryAmount?: number }
  /** The goods by the rule that ships them free. */
  freeShippingList?: { tagName?: string; tagDesc?: string; hermesId?: Id; includeSkuList?: { picUrl?: string }[] }[]
  withoutFreeShippingSkuList?: { picUrl?: string }[]
  freeShipping?: boolean | number
  freight?: number
  freightAmount?: number
  packageAmount?: number
  /** What the store offers. What the buyer has asked for isn't told. */
  invoiceConfigVO?: {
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
  id: Id
  isAvailable: number
  checked?: boolean | number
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
  /** 1 carries a rebate. */
  referralType?: number
  tips?: string
  /** 4202 a discount rate, else an amount off. */
  subType: number
  fullAmount?: number
  discount?: number
  reductionLimit?: number
  reductionAmount?: number
  lackAmount?: number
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
  usedMoney?: number
}

export interface UsedHermes {
  /** 1 the platform's, 2 a store's. */
  scope: number
  tagName?: string
  tagDesc?: string
  discountAmount: number
  /** By the `storeMpId` of the lines. */
  mpIds?: Id[]
}

/** What the order costs, in yuan. */
export interface CheckoutAmounts {
  totalAmount?: number
  needTotalPoint?: number
  freightAmount?: number
  packageAmount?: number
  hermesAmount?: number
  usedHermesList?: UsedHermes[]
  couponShare?: number
  couponShareList?: unknown[]
  userCoupon?: { isAvailable: number; couponList?: CheckoutCoupon[] }
  referralShare?: number
  referralShareList?: unknown[]
  userReferral?: { isAvailable: number; referralList?: CheckoutReferral[] }
  pointShare?: { usedMoney: number }
  userPoint?: Asset & { point: number; usedPoint: number }
  commissionAmount?: number
  userCommission?: Asset & { commission: number }
  walletAmount?: number
  userWallet?: Asset & { wallet: number }
  giftCardAmount?: number
  userGiftCard?: { isAvailable: number; checkedNum: number; giftCardList?: CheckoutGiftCard[] }
  pickupCardAmount?: number
  finalAmount?: number
}

export interface PayTypeOption {
  /** 2: nothing is paid online. */
  payType: number
  payTypeName?: string
}

/** The whole checkout; every change answers it anew. */
export interface CheckoutInfo extends CheckoutStore, CheckoutAmounts {
  sessionId?: string
  orderConfig: OrderConfig
  /** One part per store when several are settled together. */
  children?: CheckoutStore[]
  consolidatedSettlement?: boolean | number
  /** The delivery address, or who picks up. */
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

/** Whoever has a part in a purchase. */
export interface Sharer {
  agentShareCode?: string
  /** The maker's number and the user who shared. */
  extField1?: Id
  extField3?: Id
}

interface OrderSubmission extends Sharer {
  sessionId: string
  /** The proof of the pay password. */
  sign?: string
}

/** Opens the checkout. */
export const initOrder = (data: CheckoutParams, options: RequestOptions = {}) =>
  postRecord<CheckoutAnswer>('/frontier-trade-web/frontapi/checkout/initorder/post', data, options)
/**
 * Places the order, one for each session, however often it is sent. Code 280095: the pay password has to be given anew.
 */
export const submitorder = (data: OrderSubmission, options: RequestOptions = {}) =>
  postAgain<{ orderCode: string; orderAmount: number } | undefined>(
    '/frontier-trade-web/frontapi/checkout/submitorder/post',
    data,
    options,
  )

/** Each of these sets what the checkout holds. */
const change = (path: string, data: object, options?: RequestOptions) =>
  postAgain<CheckoutAnswer | undefined>(`/frontier-trade-web/frontapi/checkout/${path}/update`, data, options)

export const addressUpdate = (data: Change<{ receiverId: Id }>) => change('user/address', data)
export const deliveryUpdate = (data: Change<Partial<DeliveryMode>>) =>
  change('user/delivery', data, { noFormHasValue: true })
export const couponUpdate = (data: Change<{ userCouponIdList: Id[] }>) => change('user/coupon', data)
export const referralUpdate = (data: Change<{ userReferralIdList: Id[] }>) => change('user/referral', data)
export const giftCardUpdate = (data: Change<{ giftCardIdList: Id[] }>) => change('user/giftcard', data)
export const pointUpdate = (data: Change<{ checked: number }>) => change('user/point', data)
export const commissionUpdate = (data: Change<{ checked: number }>) => change('user/commission', data)
export const userWalletUpdate = (data: Change<{ checked: number }>) => change('user/wallet', data)
export const payTypeUpdate = (data: Change<{ payType: number }>) => change('user/payType', data)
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
  getRecord<{ storeMpId: Id; typeOfProduct: number }>('/frontier-trade-web/frontapi/card/product/get', data, quietly)
export const getWxPayOpenIdByCode = (data: { code: string }) =>
  getValue<string>('/api/weixin/getWxPayOpenIdByCode', data)
export const getOpenId = (data: object) => getValue<string>('/api/weixin/getOpenId.do', data)
