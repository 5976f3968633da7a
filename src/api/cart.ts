import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { postWithRetry, sendOnce } from '@/utils/sending'
import { getRecord, getValue, postRecord } from './requests'
import { businessTypes } from './codes/cart'
import type { businessStatuses } from './codes/store'
import { cartKeyText, forgetCartCounts, getCartCount, loadedCartCount, type CartKey } from './cart-count'
import type { Coupon } from './coupon'
import type { HermesType } from './codes/promotion'
import type { combineTypes } from './price'
import type { CartLineChoice } from './product'
import type { CodeOf, Id, PositionInfo, Tag } from './types'

type Place = Pick<PositionInfo, 'provinceCode' | 'cityCode' | 'regionCode' | 'latitude' | 'longitude'>

/** Availability of goods. Goods can be bought unless their status is `soldOut`, `notForSale` or `outsideArea`. */
export const cartItemStatuses = { soldOut: 2, runningLow: 3, notForSale: 4, outsideArea: 6 } as const
/** State of the remaining payment for a pre-sale, after its deposit. */
export const presellBalanceStatuses = { notDueYet: 1 } as const
export const distributionStatuses = { tooFar: 1 } as const

export interface CartPromotion {
  hermesId: Id
  type: CodeOf<typeof HermesType>
  subType?: CodeOf<typeof HermesType>
  tagName?: string
  tips?: string
  /** Whether the shopper can choose gifts now, or change the choice. */
  hasGift?: number
  /**
   * Whether the shopper can now choose add-ons (goods at a reduced price). Still 1 after the choice, which can be
   * changed.
   */
  hasExchange?: number
  /**
   * Whether the shopper has reached the highest step of the promotion, so that more goods bring no further discount.
   */
  satisfyLimit?: boolean | number
}

export interface CartGiftItem {
  itemId: Id
  storeMpId: Id
  hermesId: Id
  storeId: Id
  /**
   * Id that only the service uses. The app sends this id back when the shopper changes the choice of gifts or add-ons.
   */
  refId?: Id
  picUrl?: string
  chineseName?: string
  /** Price of one piece in this promotion, in yuan. 0 for a gift. */
  price: number
  num: number
  status?: CodeOf<typeof cartItemStatuses>
}

export interface CartPackagePart extends Partial<Omit<CartItem, 'num' | 'storeMpId'>> {
  storeMpId: Id
  /** Number of pieces of this product in one combo. */
  num: number
}

export interface CartItem {
  itemId: Id
  storeMpId: Id
  /** Id of the product that the variant belongs to. May be missing if the product has no variants. */
  parentId?: Id
  storeId?: Id
  /**
   * The `refId` of the cart, as in `CartKey`. Needed in the neighbours' cart for lines that can't be bought, since the
   * app deletes them by it.
   */
  refId?: Id
  /** Id of the live stream in which the shopper chose the goods. */
  liveId?: Id
  num: number
  checked: number
  /** Whether another variant was chosen whose data haven't loaded yet. The app sets this field, not the service. */
  isChanging?: boolean
  /** Whether the line is a pre-sale with a deposit, which can't be paid from the cart. */
  disable?: boolean | number
  /**
   * Data for the second payment of a pre-sale whose deposit is paid. The service shows such a pre-sale in the cart
   * until the rest is paid.
   */
  presell?: {
    /** Deposit for all pieces, in yuan. */
    deposit: number
    status: CodeOf<typeof presellBalanceStatuses>
    balanceDueStartTime?: string
    balanceDueEndTime?: string
  } | null
  /** Whether the goods can't be bought now, but are still shown among those that can. */
  noGoodsButShow?: boolean | number
  status?: CodeOf<typeof cartItemStatuses>
  picUrl?: string
  chineseName?: string
  /** Text that shows the chosen options of the variant, such as its colour and size. */
  attr?: string
  /**
   * Price of one piece without extras, in yuan: the members' price if `useVipPrice` is set, otherwise the ordinary
   * price.
   */
  price: number
  /** Promotion price of one piece without extras, in yuan. 0 or missing if there is none. */
  hermesPrice?: number | null
  /**
   * Price of one piece without extras in yuan, after its share of all discounts on the checked lines. 0 or missing if
   * there is no such price.
   */
  estimatePrice?: number | null
  /** Whether the members' price is charged. Not set if `hermesPrice` is lower. */
  useVipPrice?: boolean | number
  /** Largest number of pieces in this line that the stock allows. */
  stockNum: number
  /** Largest number of pieces in this line at `hermesPrice`. Null means no limit. */
  availableQuantity?: number | null
  /**
   * Number of pieces that each member may buy in the promotion. If `overLimitCanBuy` is set, this is the number that
   * the member can still buy at `hermesPrice`.
   */
  limitQuantity?: number
  /** Whether the member may buy more pieces than the promotion allows. The additional pieces cost `price`. */
  overLimitCanBuy?: boolean | number
  singleTagList?: Tag[]
  optionTagList?: Tag[]
  singleDiscountTagList?: (Tag & { id: Id; tips?: string })[]
  /** Flash sale in which the goods are sold now. If there is none now, this is their next flash sale. */
  secondKill?: { hermesId: Id; startTime?: string; endTime?: string } | null
  cartItemMaterialGroupList?: {
    materialList?: { storeMpId: Id; chineseName?: string; price: number; num: number }[]
  }[]
  /** Kind of a combined product. Other products have none. */
  combineType?: CodeOf<typeof combineTypes> | null
  combinationGroupList?: {
    combinationList?: { storeMpId: Id; chineseName?: string; subAddPrice: number; num: number }[]
  }[]
  /**
   * Kind of a combo: `fixedCombo` or `chosenCombo`. Other lines have none. The line itself is the main product, and
   * `packageHermes` has the others.
   */
  packageType?: CodeOf<typeof HermesType> | null
  /** Price of one combo, in yuan. */
  packagePrice?: number
  packageHermes?: { hermesId: Id; groupList?: { packageList?: CartPackagePart[] }[] }
}

export interface CartPromotionGroup {
  hermesList?: CartPromotion[]
  itemList: CartItem[]
  /** Whether the buyer gets a random gift, which the service chooses when the order is placed. */
  sendGift?: boolean | number
  /** Gifts that the shopper has chosen. */
  giftList?: CartGiftItem[]
  /** Add-ons that the shopper has chosen. */
  exchangeList?: CartGiftItem[]
}

export interface CartStore {
  storeId: Id
  storeName?: string
  /** 1 if the store's live stream is on air. */
  liveStatus?: number
  liveId?: Id
  hasCoupon?: boolean | number
  businessStatus?: CodeOf<typeof businessStatuses>
  distributionStatus?: CodeOf<typeof distributionStatuses>
  /**
   * Delivery from a nearby store. `time` is in minutes. `needDeliveryAmount` is the amount in yuan that the order still
   * lacks to reach the store's minimum.
   */
  o2o?: { time?: number; needDeliveryAmount?: number }
  cartStoreHermesList: CartPromotionGroup[]
}

export interface CartDiscount extends Tag {
  tips?: string
  discountAmount: number
  productPicUrls?: string[]
}

/** Sums over the checked lines, in yuan. Discounts are positive numbers. */
export interface CartSummary {
  /** Number of pieces on the checked lines. */
  totalNum: number
  /** Amount after all discounts. `totalOriginalAmount` is the amount before them. */
  totalAmount: number
  /** Sum of the discounts by stores, by the platform and by coupons. */
  totalDiscountAmount?: number
  discountAmount?: number
  totalOriginalAmount?: number
  storeDiscountAmount?: number
  platformDiscountAmount?: number
  couponDiscountAmount?: number
  storeSummaryHermesList?: CartDiscount[]
  platformSummaryHermesList?: CartDiscount[]
}

/** Part of the neighbours' cart that belongs to one neighbours' purchase. */
export interface CartActivity {
  /** Id of this neighbours' purchase. `cartViewCommunityGrouponInfo` contains it, too, as `hermesId`. */
  refId: Id
  cartViewCommunityGrouponInfo?: { name?: string; endTime?: string; hermesId?: Id; communityHermesId?: Id }
  /** Whether the goods of this neighbours' purchase can't be picked up at the chosen station. */
  invalidSelfLifting?: boolean | number
  cartStoreList?: CartStore[] | null
  cartSummary?: CartSummary
}

export interface CartInfo {
  /**
   * Stores, each with its lines of the cart. Missing if no line can be bought, and in the neighbours' cart, where each
   * neighbours' purchase has its own stores.
   */
  cartStoreList?: CartStore[] | null
  /** Sums of the cart. Missing in the neighbours' cart, where each neighbours' purchase has its own. */
  cartSummary?: CartSummary
  /** Promotions that span several stores. */
  hermesList?: CartPromotion[]
  /** Stores that can't deliver now, since they are closed or too far from the shopper's place. */
  invalidCartStoreList?: CartStore[]
  /** Lines that can't be bought, from stores that can deliver. */
  invalidItemList?: CartItem[]
  /** Number of lines in the neighbours' cart. The mall's cart shows this number on a link to the neighbours' cart. */
  communityGrouponMpNums?: number
  /** Neighbours' purchases in the neighbours' cart. Other carts have none. */
  cartViewList?: CartActivity[]
}

export interface CartCoupon extends Coupon {
  /**
   * 1 if the checked goods reach the coupon's minimum amount. The service has to add up the prices that the checkout
   * would charge, after other promotions.
   */
  canUse?: number
  useTips?: string
  /** Lines of the cart that the coupon applies to. Only checked lines count towards its minimum amount. */
  products?: { itemId: Id; productPicUrl?: string; price: number; num: number; checkStatus: number }[]
}

/** A gift or an add-on that the shopper can choose. */
export interface HermesGiftGoods {
  /** Id of the variant. */
  mpId: Id
  mpName?: string
  picUrl?: string
  changeBuyPrice: number
  checked?: boolean | number
  /** Number of pieces of a gift, as the promotion sets it. */
  giftNum?: number
  /** Number of pieces of an add-on that are already in the cart. */
  checkedNum?: number
  /** Id that only the service uses. The app sends this id back when the shopper chooses the gift or add-on. */
  refId: Id
  /** Number of pieces in stock. 0 means sold out. */
  availableQuantity?: number
  /** Largest number of pieces per purchase. 0 means no limit. */
  changeBuyNum?: number
  /** Largest number of pieces per member. 0 means no limit. */
  changeBuyIndividualLimit?: number
  /** Largest number of pieces per store. 0 means no limit. */
  changeBuyStoreLimit?: number
  /** Largest number of pieces of this add-on that the merchant allows. 0 means no limit. */
  changeBuyMerchantLimit?: number
}

export interface CartGiftChoice {
  /** Whether the shopper can't choose any gifts or add-ons now. `overLimitPrompt` gives the shopper the reason. */
  overLimit?: boolean | number
  overLimitPrompt?: string
  hermesList?: (Tag & {
    tagDesc?: string
    /** Largest number of different gifts or add-ons that the shopper may choose. 0 means no limit. */
    giftLineLimit?: number
    /** 0 if the gifts or add-ons of this promotion can't be chosen. */
    isAvailable?: number
    giftList?: HermesGiftGoods[]
    exchangeList?: HermesGiftGoods[]
  })[]
  /** Gifts and add-ons that aren't available in the shopper's area. */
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

/**
 * Ways to buy an order again if some of its goods aren't available. `addTheRest` adds the others to the cart. Without a
 * `processType`, the service adds nothing, so that the app can ask the shopper first.
 */
export const buyAgainProcessTypes = { addTheRest: 2 } as const
/** Whether all, some or none of an order's goods can be added to the cart again. */
export const buyAgainResults = { all: 0, some: 1, none: 2 } as const
/**
 * Reasons why goods can't be bought again. `noLongerSold` includes goods that are sold out or not sold in the area. Any
 * other number means that the member's purchase limit is reached.
 */
export const unavailableGoodsStatuses = { noLongerSold: 1 } as const

interface OrderAgain extends CartKey {
  orderCode: string
  addAddress: Place & { userAddressId?: Id }
  processType?: CodeOf<typeof buyAgainProcessTypes>
}

export interface OrderAgainResult {
  invalidType: CodeOf<typeof buyAgainResults>
  invalidItemList?: {
    status: CodeOf<typeof unavailableGoodsStatuses>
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

/** Returns the page that shows the cart. `ExampleBackCart` shows the same cart as `Cart`. */
export const cartPageOf = ({ businessType }: CartKey) => {
  if (businessType === businessTypes.communityGroup) return 'CommunityGrouponCart'
  return businessType === businessTypes.scan ? 'ScanShoppingCart' : 'Cart'
}

/**
 * Sends a change of the cart. The known numbers of pieces are forgotten before and after it, since a number that was
 * loaded in between may be wrong.
 */
async function sendAndForgetCounts<Reply>(send: () => Promise<Reply>) {
  forgetCartCounts()
  return send().finally(forgetCartCounts)
}
const updateCart = (path: string, data: Partial<CartKey>) =>
  sendAndForgetCounts(() =>
    postWithRetry(
      `/frontier-trade-web/frontapi/cart/${path}/update`,
      { activityPlatform, ...data },
      { record: 'cart' },
    ),
  )

/**
 * Adds goods to a cart once, even if the response gets lost: then the number of pieces in the cart shows whether they
 * were added. `num` is the number of added pieces. If it is unknown, any increase counts.
 */
export function addToCartOnce<Reply>(
  cart: CartKey,
  content: object,
  num: number | undefined,
  send: () => Promise<Reply>,
) {
  const loadCount = async () => (await getCartCount(cart)).data
  return sendOnce({
    name: cartKeyText(cart),
    resultPage: cartPageOf(cart),
    content,
    before: async () => ({ held: loadedCartCount(cart) ?? (await loadCount()), num }),
    send: () => sendAndForgetCounts(send),
    async find({ held, num }) {
      const now = await loadCount()
      return num ? now === held + num : now > held
    },
  })
}

export const cartChangeChecked = (data: CartKey & { checked: number; itemIdList: { itemId: Id; refId?: Id }[] }) =>
  updateCart('change/checked', data)
/**
 * Deletes lines from the cart by their `itemId`. The checkout doesn't know this id and sends `storeMpId`s instead: the
 * service then deletes the checked lines with these goods.
 */
export const cartDeleteUpdate = (data: Partial<CartKey> & { itemIdList: ({ itemId: Id; refId?: Id } | Id)[] }) =>
  updateCart('delete', data)
export const cartNumEdit = (data: CartKey & { detail: { itemId: Id; num: number } }) => updateCart('edit', data)
/**
 * Replaces the variant, extras and number of pieces of the line `itemId` by `detail`. The line keeps its `liveId`. If
 * another line has the same goods, its pieces are added to this one. A second request would lose them, so after a lost
 * response, the app checks whether the line still has `contentBefore`.
 */
export const getCartChangeSkuUpdate = (
  data: CartKey & { itemId: Id; detail: CartLineChoice },
  { contentBefore, loadContent }: { contentBefore: string; loadContent: () => Promise<string> },
) =>
  sendOnce({
    name: `cartLine ${data.itemId}`,
    resultPage: cartPageOf(data),
    record: 'cart',
    waits: true,
    content: data.detail,
    before: async () => contentBefore,
    send: (options) =>
      sendAndForgetCounts(() =>
        minRequest.post('/frontier-trade-web/frontapi/cart/change/sku/update', { activityPlatform, ...data }, options),
      ),
    find: async (before) => (await loadContent()) !== before,
  })

export const cartCouponList = (data: CartKey & { storeId: Id; mpId?: Id }) =>
  loadAfterChanges('cart', () =>
    getRecord<{ canReceiveCoupons?: CartCoupon[]; receivedCoupons?: CartCoupon[] }>(
      '/frontier-trade-web/frontapi/cart/coupon/list',
      { activityPlatform, ...data },
    ),
  )
export const getCartGiftList = (data: CartGiftQuery) =>
  getRecord<CartGiftChoice>('/frontier-trade-web/frontapi/cart/gift/hermes/list', { activityPlatform, ...data })
export const getCartExchangeList = (data: CartGiftQuery) =>
  getRecord<CartGiftChoice>('/frontier-trade-web/frontapi/cart/exchange/hermes/list', {
    activityPlatform,
    ...data,
  })
/**
 * Saves the chosen gifts or add-ons of a promotion. The list replaces the earlier choice, and an empty list clears it.
 * Exception: a list with a `num` of 0 only removes these goods from the choice.
 */
export const updateGiftCard = (
  data: Omit<CartGiftQuery, 'areaCode'> & { giftList?: CartGiftLine[]; exchangeList?: CartGiftLine[] },
) => updateCart('gift/edit', data)

/** Adds the goods of an order to the cart again, with the same options. A combo is added as a whole or not at all. */
export async function getCartAgainUpdate(data: OrderAgain): Promise<{ data: OrderAgainResult }> {
  const send = () =>
    postRecord<OrderAgainResult>('/frontier-trade-web/frontapi/cart/again/update', { activityPlatform, ...data })
  const response = await addToCartOnce(data, data, undefined, send)
  return { data: { invalidType: buyAgainResults.all, ...(response !== true && response.data) } }
}

export const getLocationPermission = () =>
  getValue<string>('/api/membra-web/public/page/getStringValue?key=LOCATION_PERMISSION&pool=membra')
export const getAppUpgrade = () => getValue('/social-web/app/upgrade/get?uniqueCode=com.kelm.app&platformId=0')
