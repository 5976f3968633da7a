import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import { sendAgain, sendOnce } from '@/utils/sending'
import { getRecord, getValue, postRecord } from './ask'
import { businessTypes } from './codes/cart'
import type { businessStatuses } from './codes/store'
import { cartName, forgetCounts, getCartCount, knownCount, type CartKey } from './cart-count'
import type { Coupon } from './coupon'
import type { HermesType } from './codes/promotion'
import type { combineTypes } from './price'
import type { CartLineChoice } from './product'
import type { CodeOf, Id, PositionInfo, Tag } from './types'

type Place = Pick<PositionInfo, 'provinceCode' | 'cityCode' | 'regionCode' | 'latitude' | 'longitude'>

/** Goods with any other can be bought, and so can those that are running low. */
export const cartItemStatuses = { soldOut: 2, runningLow: 3, notForSale: 4, outsideArea: 6 } as const
/** Of what is left to pay of a pre-sale. */
export const balanceStatuses = { notDueYet: 1 } as const
export const distributionStatuses = { tooFar: 1 } as const

export interface CartPromotion {
  hermesId: Id
  type: CodeOf<typeof HermesType>
  subType?: CodeOf<typeof HermesType>
  tagName?: string
  tips?: string
  /** The shopper can choose gifts, or add-ons, now; also anew. */
  hasGift?: number
  hasExchange?: number
  /** Its last step is reached: nothing more is to be gained. */
  satisfyLimit?: boolean | number
}

export interface CartGiftItem {
  itemId: Id
  storeMpId: Id
  hermesId: Id
  storeId: Id
  /** As in `HermesGiftGoods`. */
  refId?: Id
  picUrl?: string
  chineseName?: string
  /** What one piece costs here: nothing, if it is a gift. */
  price: number
  num: number
  status?: CodeOf<typeof cartItemStatuses>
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
  /** As in its cart's `CartKey`. Needed in `invalidItemList`; elsewhere it stands above the lines. */
  refId?: Id
  /** The live in whose room it was chosen. */
  liveId?: Id
  num: number
  checked: number
  /** A pre-sale, which isn't paid from here: the deposit is paid from the product's page, the balance with its order. */
  disable?: boolean | number
  /** A pre-sale lies in the cart from its deposit until its balance is paid, and tells this. */
  presell?: {
    /** For all pieces. */
    deposit: number
    status: CodeOf<typeof balanceStatuses>
    balanceDueStartTime?: string
    balanceDueEndTime?: string
  } | null
  /** It can't be bought now, but stands among the others. */
  noGoodsButShow?: boolean | number
  status?: CodeOf<typeof cartItemStatuses>
  picUrl?: string
  chineseName?: string
  /** The variant's choices, as they are shown. */
  attr?: string
  /** The ordinary one or, with `useVipPrice`, that for members. This and the next two are for one piece, without extras. */
  price: number
  /** What it costs instead in a promotion, and with its share of what is taken off all checked lines: 0 is none. */
  hermesPrice?: number | null
  estimatePrice?: number | null
  /** That for members is the one that is paid: not where `hermesPrice` is lower. */
  useVipPrice?: boolean | number
  /** How many this line may hold, with those that it does: by the stock, and at `hermesPrice` (null: no limit). */
  stockNum: number
  availableQuantity?: number | null
  /** How many the promotion allows a member in all. */
  limitQuantity?: number
  /** More may be bought at `price`. */
  overLimitCanBuy?: boolean | number
  singleTagList?: Tag[]
  optionTagList?: Tag[]
  singleDiscountTagList?: (Tag & { id: Id; tips?: string })[]
  /** The round that is on, or the next one. */
  secondKill?: { hermesId: Id; startTime?: string; endTime?: string } | null
  cartItemMaterialGroupList?: {
    materialList?: { storeMpId: Id; chineseName?: string; price: number; num: number }[]
  }[]
  /** Only of a combined product. */
  combineType?: CodeOf<typeof combineTypes> | null
  combinationGroupList?: {
    combinationList?: { storeMpId: Id; chineseName?: string; subAddPrice: number; num: number }[]
  }[]
  /** Only of a combo. The line itself is its main product, `packageHermes` holds the others. */
  packageType?: CodeOf<typeof HermesType> | null
  /** Of one combo. */
  packagePrice?: number
  packageHermes?: { hermesId: Id; groupList?: { packageList?: CartPackagePart[] }[] }
}

export interface CartPromotionGroup {
  hermesList?: CartPromotion[]
  itemList: CartItem[]
  /** Luck chooses a gift, once the order is made. */
  sendGift?: boolean | number
  /** What was chosen. */
  giftList?: CartGiftItem[]
  exchangeList?: CartGiftItem[]
}

export interface CartStore {
  storeId: Id
  storeName?: string
  /** 1: it is on air. */
  liveStatus?: number
  liveId?: Id
  hasCoupon?: boolean | number
  businessStatus?: CodeOf<typeof businessStatuses>
  distributionStatus?: CodeOf<typeof distributionStatuses>
  /** Minutes to deliver, and what is missing to the smallest order. */
  o2o?: { time?: number; needDeliveryAmount?: number }
  cartStoreHermesList: CartPromotionGroup[]
}

export interface CartDiscount extends Tag {
  tips?: string
  discountAmount: number
  productPicUrls?: string[]
}

/** Of the checked lines. What is taken off has no sign. */
export interface CartSummary {
  /** Pieces. */
  totalNum: number
  /** What is left of `totalOriginalAmount`. */
  totalAmount: number
  /** By stores, the platform and coupons together. */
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
  /** The activity's, as is `hermesId`. */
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
  /** In the group-buying cart each activity has its own. */
  cartSummary?: CartSummary
  /** Those that span all stores. */
  hermesList?: CartPromotion[]
  /** Stores that can't deliver now, and single lines that can't be bought. */
  invalidCartStoreList?: CartStore[]
  invalidItemList?: CartItem[]
  /** How many goods the group-buying cart holds. */
  communityGrouponMpNums?: number
  /** Only in the group-buying cart. */
  cartViewList?: CartActivity[]
}

export interface CartCoupon extends Coupon {
  /** The checked goods reach its threshold at the checkout, where other promotions have lowered them. */
  canUse?: number
  useTips?: string
  /** The lines that count for it. */
  products?: { itemId: Id; productPicUrl?: string; price: number; num: number; checkStatus: number }[]
}

/** A gift or add-on to choose. */
export interface HermesGiftGoods {
  /** The variant's. */
  mpId: Id
  mpName?: string
  picUrl?: string
  changeBuyPrice: number
  checked?: boolean | number
  /** Pieces of a gift that go with the promotion. */
  giftNum?: number
  /** Pieces of an add-on that are in the cart. */
  checkedNum?: number
  /** The service's own, which comes back with the choice. */
  refId: Id
  /** In stock: 0 is sold out. */
  availableQuantity?: number
  /** The most for one purchase, one member, one store and one merchant: 0 is no limit. */
  changeBuyNum?: number
  changeBuyIndividualLimit?: number
  changeBuyStoreLimit?: number
  changeBuyMerchantLimit?: number
}

export interface CartGiftChoice {
  /** Nothing can be chosen now: `overLimitPrompt` says why. */
  overLimit?: boolean | number
  overLimitPrompt?: string
  hermesList?: (Tag & {
    tagDesc?: string
    /** How many different goods may be chosen: 0 is no limit. */
    giftLineLimit?: number
    /** 0: its goods can't be chosen. */
    isAvailable?: number
    giftList?: HermesGiftGoods[]
    exchangeList?: HermesGiftGoods[]
  })[]
  /** What can't be had in the area. */
  disableList?: HermesGiftGoods[]
}

interface CartGiftQuery {
  hermesId: Id
  storeId?: Id
  businessType: CartKey['businessType']
  areaCode?: Id
}

export interface CartGiftLine {
  num: number
  refId?: Id
  storeMpId: Id
  itemId?: Id
}

/** Without it nothing is added if some of the goods can't be: the shopper is asked first. */
export const againProcessTypes = { addTheRest: 2 } as const
/** Whether all of the goods can be added, only some, or none. */
export const againResults = { all: 0, some: 1, none: 2 } as const
/** Or sold out, or not sold there. Goods with any other status have reached their purchase limit. */
export const leftOutStatuses = { noLongerSold: 1 } as const

interface OrderAgain extends CartKey {
  orderCode: string
  addAddress: Place & { userAddressId?: Id }
  processType?: CodeOf<typeof againProcessTypes>
}

export interface OrderAgainResult {
  invalidType: CodeOf<typeof againResults>
  invalidItemList?: {
    status: CodeOf<typeof leftOutStatuses>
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
/** The checkout names no lines, but goods: bare ids are the `storeMpId` of checked lines. */
export const cartDeleteUpdate = (data: Partial<CartKey> & { itemIdList: ({ itemId: Id; refId?: Id } | Id)[] }) =>
  change('delete', data)
export const cartNumEdit = (data: CartKey & { detail: { itemId: Id; num: number } }) => change('edit', data)
/**
 * `itemId` is the line, `detail` what takes its place; its `liveId` stays. If another line holds the same, both become one
 * with the pieces of both. Sent again, it would lose those of the other; but the line tells what it holds: `known`, and
 * what `ask` answers.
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
/**
 * The list takes the place of what was chosen of the promotion, and an empty one clears it; but one with a `num` of 0 only
 * takes that out.
 */
export const updateGiftCard = (
  data: Omit<CartGiftQuery, 'areaCode'> & { giftList?: CartGiftLine[]; exchangeList?: CartGiftLine[] },
) => change('gift/edit', data)

/** Puts the goods of an order into the cart again, as they were chosen: a combo stays one, or all its goods are left out. */
export async function getCartAgainUpdate(data: OrderAgain): Promise<{ data: OrderAgainResult }> {
  const send = () =>
    postRecord<OrderAgainResult>('/frontier-trade-web/frontapi/cart/again/update', { activityPlatform, ...data })
  const reply = await putOnce(data, data, undefined, send)
  return { data: { invalidType: againResults.all, ...(reply !== true && reply.data) } }
}

export const getLocationPermission = () =>
  getValue<string>('/api/membra-web/public/page/getStringValue?key=LOCATION_PERMISSION&pool=membra')
export const getAppUpgrade = () => getValue('/social-web/app/upgrade/get?uniqueCode=com.kelm.app&platformId=0')
