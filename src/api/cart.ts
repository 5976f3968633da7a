import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import { sendAgain, sendOnce } from '@/utils/sending'
import { getRecord, getValue, postRecord } from './ask'
import { businessTypes } from './business-type'
import { cartName, forgetCounts, getCartCount, knownCount, type CartKey } from './cart-count'
import type { Coupon } from './coupon'
import type { CartLineChoice } from './product'
import type { Id, PositionInfo, Tag } from './types'

type Place = Pick<PositionInfo, 'provinceCode' | 'cityCode' | 'regionCode' | 'latitude' | 'longitude'>

export interface CartPromotion {
  hermesId: Id
  /** One of `HermesType`. */
  type: number
  subType?: number
  tagName?: string
  tips?: string
  hasGift?: number
  hasExchange?: number
  satisfyLimit?: boolean | number
}

export interface CartGiftItem {
  itemId: Id
  storeMpId: Id
  hermesId: Id
  storeId: Id
  refId?: Id
  picUrl?: string
  chineseName?: string
  price: number
  num: number
  /** 2 sold out. */
  status?: number
}

export interface CartPackagePart extends Partial<Omit<CartItem, 'num' | 'storeMpId'>> {
  storeMpId: Id
  /** Pieces in one package. */
  num: number
}

export interface CartItem {
  itemId: Id
  storeMpId: Id
  /** The product that the SKU belongs to; goods without variants may name none. */
  parentId?: Id
  storeId?: Id
  refId?: Id
  /** The live in which it was seen. */
  liveId?: Id
  num: number
  checked: number
  disable?: boolean | number
  presell?: {
    deposit: number
    /** 1: the balance can't be paid yet. */
    status: number
    balanceDueStartTime?: string
    balanceDueEndTime?: string
  } | null
  noGoodsButShow?: boolean | number
  /** 2 sold out, 3 running low, 4 can't be bought, 6 not sold in the area. */
  status?: number
  picUrl?: string
  chineseName?: string
  attr?: string
  price: number
  /** A promotion's price, and what is to be expected with coupons: 0 is none. */
  hermesPrice?: number | null
  estimatePrice?: number | null
  useVipPrice?: boolean | number
  stockNum: number
  /** How many more the promotion allows, and how many in all. */
  availableQuantity?: number | null
  limitQuantity?: number
  /** More may be bought at the original price. */
  overLimitCanBuy?: boolean | number
  singleTagList?: Tag[]
  optionTagList?: Tag[]
  singleDiscountTagList?: (Tag & { id: Id; tips?: string })[]
  secondKill?: { hermesId: Id; startTime?: string; endTime?: string } | null
  cartItemMaterialGroupList?: {
    materialList?: { storeMpId: Id; chineseName?: string; price: number; num: number }[]
  }[]
  /** 0 fixed, 1 the buyer chooses the parts; nothing: no combined product. */
  combineType?: number | null
  combinationGroupList?: {
    combinationList?: { storeMpId: Id; chineseName?: string; subAddPrice: number; num: number }[]
  }[]
  /** Of a combo: its `HermesType`. */
  packageType?: number | null
  packagePrice?: number
  packageHermes?: { hermesId: Id; groupList?: { packageList?: CartPackagePart[] }[] }
}

export interface CartPromotionGroup {
  hermesList?: CartPromotion[]
  itemList: CartItem[]
  sendGift?: boolean | number
  giftList?: CartGiftItem[]
  exchangeList?: CartGiftItem[]
}

export interface CartStore {
  storeId: Id
  storeName?: string
  liveStatus?: number
  liveId?: Id
  hasCoupon?: boolean | number
  /** 0 resting. */
  businessStatus?: number
  /** 1: the address is too far away. */
  distributionStatus?: number
  /** Minutes to deliver, and what is missing to the smallest order. */
  o2o?: { time?: number; needDeliveryAmount?: number }
  cartStoreHermesList: CartPromotionGroup[]
}

export interface CartDiscount extends Tag {
  tips?: string
  discountAmount: number
  productPicUrls?: string[]
}

/** Of the checked lines. */
export interface CartSummary {
  totalNum: number
  totalAmount: number
  totalDiscountAmount?: number
  discountAmount?: number
  totalOriginalAmount?: number
  storeDiscountAmount?: number
  platformDiscountAmount?: number
  couponDiscountAmount?: number
  storeSummaryHermesList?: CartDiscount[]
  platformSummaryHermesList?: CartDiscount[]
}

/** The part of the group-buying cart that belongs to one activity. */
export interface CartActivity {
  refId: Id
  cartViewCommunityGrouponInfo?: { name?: string; endTime?: string; hermesId?: Id; communityHermesId?: Id }
  /** The chosen station can't serve it. */
  invalidSelfLifting?: boolean | number
  cartStoreList?: CartStore[] | null
  cartSummary?: CartSummary
}

export interface CartInfo {
  /** Nothing when the cart has no line that can be bought. */
  cartStoreList?: CartStore[] | null
  cartSummary?: CartSummary
  hermesList?: CartPromotion[]
  invalidCartStoreList?: CartStore[]
  invalidItemList?: CartItem[]
  /** How many goods the group-buying cart holds. */
  communityGrouponMpNums?: number
  /** Only in the group-buying cart. */
  cartViewList?: CartActivity[]
}

export interface CartCoupon extends Coupon {
  canUse?: number
  useTips?: string
  products?: { itemId: Id; productPicUrl?: string; price: number; num: number; checkStatus: number }[]
}

/** A gift or add-on to choose, with the limits on it. */
export interface HermesGiftGoods {
  mpId: Id
  mpName?: string
  picUrl?: string
  changeBuyPrice: number
  checked?: boolean | number
  /** Pieces of a gift that go with the promotion. */
  giftNum?: number
  /** Pieces of an add-on that are in the cart. */
  checkedNum?: number
  refId: Id
  availableQuantity?: number
  changeBuyNum?: number
  changeBuyIndividualLimit?: number
  changeBuyStoreLimit?: number
  changeBuyMerchantLimit?: number
}

export interface CartGiftChoice {
  overLimit?: boolean | number
  overLimitPrompt?: string
  hermesList?: (Tag & {
    tagDesc?: string
    giftLineLimit?: number
    /** 0: its goods can't be chosen. */
    isAvailable?: number
    giftList?: HermesGiftGoods[]
    exchangeList?: HermesGiftGoods[]
  })[]
  disableList?: HermesGiftGoods[]
}

interface CartGiftQuery {
  hermesId: Id
  storeId?: Id
  businessType: number
  areaCode?: Id
}

export interface CartGiftLine {
  num: number
  refId?: Id
  storeMpId: Id
  itemId?: Id
}

interface OrderAgain {
  businessType: number
  refId?: Id
  orderCode: string
  addAddress: Place & { userAddressId?: Id }
  /** 2: add what can be added. */
  processType?: number
}

export interface OrderAgainResult {
  /** 0 all were added, 1 some, 2 none. */
  invalidType: number
  /** `status` 1: no longer sold; else the purchase limit is reached. */
  invalidItemList?: {
    status: number
    storeMpId: Id
    picUrl?: string
    chineseName?: string
    attr?: string
    num: number
  }[]
}

export const getCartInfoList = (data: CartKey & Place & { userAddressId?: Id }) =>
  getRecord<CartInfo>('/frontier-trade-web/frontapi/cart/info/list', { activityPlatform, ...data })
export const getCommunityCartInfoList = (data: CartKey & Place & { selfLiftingId?: Id; userAddressId?: Id }) =>
  getRecord<CartInfo>('/frontier-trade-web/frontapi/cart/community/list', { activityPlatform, ...data })

const pageOf = ({ businessType }: CartKey) => {
  if (businessType === businessTypes.communityGroup) return 'CommunityGrouponCart'
  return businessType === businessTypes.scan ? 'ScanShoppingCart' : 'Cart'
}

/** Until its answer has come, nobody knows how many pieces there are. */
async function whileUnknown<Reply>(send: () => Promise<Reply>) {
  forgetCounts()
  return send().finally(forgetCounts)
}
function change(path: string, data: Partial<CartKey>) {
  const send = () => minRequest.post(`/frontier-trade-web/frontapi/cart/${path}/update`, { activityPlatform, ...data })
  return whileUnknown(() => sendAgain(send))
}

/**
 * Puts goods in. Of the same goods a cart can hold any number, so that only its pieces tell whether a lost addition has
 * arrived: how many there were is mostly known, and one addition waits for the other. Without `num` nobody knows how
 * many come.
 */
export function putOnce<Reply>(cart: CartKey, content: object, num: number | undefined, send: () => Promise<Reply>) {
  const count = async () => (await getCartCount(cart)).data
  return sendOnce({
    name: cartName(cart),
    place: pageOf(cart),
    content,
    before: async () => ({ held: knownCount(cart) ?? (await count()), num }),
    send: () => whileUnknown(send),
    async find({ held, num }) {
      const now = await count()
      return num ? now === held + num : now > held
    },
  })
}

export const cartChangeChecked = (data: CartKey & { checked: number; itemIdList: { itemId: Id; refId?: Id }[] }) =>
  change('change/checked', data)
/** The checkout names the lines by their bare ids. */
export const cartDeleteUpdate = (data: Partial<CartKey> & { itemIdList: ({ itemId: Id; refId?: Id } | Id)[] }) =>
  change('delete', data)
export const cartNumEdit = (data: CartKey & { detail: { itemId: Id; num: number } }) => change('edit', data)
/**
 * `itemId` is the line, `detail` what takes its place. Sent again, a line that has become one with another would lose
 * the pieces of that one; but the line tells what it holds: `known`, and what `ask` answers.
 */
export const getCartChangeSkuUpdate = (
  data: CartKey & { itemId: Id; detail: CartLineChoice },
  { known, ask }: { known: string; ask: () => Promise<string> },
) =>
  sendOnce({
    name: `cartLine ${data.itemId}`,
    place: pageOf(data),
    waits: true,
    content: data.detail,
    before: async () => known,
    send: () =>
      whileUnknown(() =>
        minRequest.post('/frontier-trade-web/frontapi/cart/change/sku/update', { activityPlatform, ...data }),
      ),
    find: async (before) => (await ask()) !== before,
  })

export const cartCouponList = (data: CartKey & { storeId: Id; mpId?: Id }) =>
  getRecord<{ canReceiveCoupons?: CartCoupon[]; receivedCoupons?: CartCoupon[] }>(
    '/frontier-trade-web/frontapi/cart/coupon/list',
    { activityPlatform, ...data },
  )
export const getCartGiftList = (data: CartGiftQuery) =>
  getRecord<CartGiftChoice>('/frontier-trade-web/frontapi/cart/gift/hermes/list', { activityPlatform, ...data })
export const getCartExchangeList = (data: CartGiftQuery) =>
  getRecord<CartGiftChoice>('/frontier-trade-web/frontapi/cart/exchange/hermes/list', {
    activityPlatform,
    ...data,
  })
/** Saves the gifts or the add-ons of a promotion; `num` 0 takes one out. */
export const updateGiftCard = (
  data: Omit<CartGiftQuery, 'areaCode'> & { giftList?: CartGiftLine[]; exchangeList?: CartGiftLine[] },
) => change('gift/edit', data)

/** Puts the goods of an order into the cart again. */
export async function getCartAgainUpdate(data: OrderAgain): Promise<{ data: OrderAgainResult }> {
  const send = () =>
    postRecord<OrderAgainResult>('/frontier-trade-web/frontapi/cart/again/update', { activityPlatform, ...data })
  const reply = await putOnce(data, data, undefined, send)
  return { data: { invalidType: 0, ...(reply !== true && reply.data) } }
}

export const getLocationPermission = () =>
  getValue<string>('/api/membra-web/public/page/getStringValue?key=LOCATION_PERMISSION&pool=membra')
export const getAppUpgrade = () => getValue('/social-web/app/upgrade/get?uniqueCode=com.kelm.app&platformId=0')
