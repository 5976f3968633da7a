import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { withDefaults } from '@/utils/with-defaults'
import type { JsonText } from '@/utils/request/json-text'
import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { postWithRetry, sendOnce } from '@/utils/sending'
import { getList, getRecord, getValue, postValue } from './requests'
import { addToCartOnce } from './cart'
import type { businessTypes } from './codes/cart'
import {
  type consultTypes,
  type descriptionTypes,
  type goodsKinds,
  type mediaTypes,
  type arrivalNoticeChannels,
  type priceScenes,
  pricingMethods,
  type productParts,
  productTypes,
  type reviewTags,
} from './codes/product'
import { withResponseFromRow, findByLatestRow } from './find-outcome'
import type { HermesType } from './codes/promotion'
import type { deliveryTimeTypes } from './codes/order'
import type { combineTypes, MpPriceStock } from './price'
import { getAnswerList } from './qa'
import type { Coupon } from './coupon'
import type { CodeOf, Id, Paging, PositionInfo, Tag } from './types'

export interface MaterialGroup {
  id: Id
  groupName?: string
  /**
   * Largest number of different extras that the buyer may choose from this group, one piece of each. 0 means any
   * number.
   */
  selectNum?: number
  mpChargings?: Charging[]
}

/** An extra that the buyer can add to a dish. */
interface Charging {
  id: Id
  storeMpId: Id
  chargingName: string
  /** Amount that the extra adds to the price of each dish. */
  chargingPrice?: number
  /** Number of pieces of the extra in stock. 0 means sold out. If missing, there are enough. */
  actualVirtualAvailableStockNum?: number
}

/** A parameter of a product, such as its brand, or a group of options for the buyer, such as colours. */
export interface ProductAttribute {
  attNameId?: Id
  /** Name of the parameter or group, such as "颜色". */
  attValue: string
  /** Values of the parameter, or options in the group. Only options have a `code`. */
  selectValues?: JsonText<{ value: string; code?: Id }[]>
}

export interface ProductMedium {
  type?: CodeOf<typeof mediaTypes>
  /** Url of the picture. For a video, this is the picture that is shown before it plays. */
  pictureUrl?: string
  videoUrl?: string
  isMainPicture?: number
}

/** Record of a product. Contains only the parts whose numbers were requested (see `productParts`). */
export interface ProductInfo {
  /** Basic data of the product, such as its type, its store and whether it is on sale. Sent if part 1 was requested. */
  productVO?: {
    typeOfProduct: CodeOf<typeof productTypes>
    /**
     * Whether the product is on sale. Also true while the product is sold out. If false or missing, nobody can buy it.
     */
    canSale: boolean | number
    storeId?: Id
    /**
     * Id of the product. For a series (a product with variants), this is the id of the series, even if one of its
     * variants was requested.
     */
    merchantProductId: Id
    /** Kind of goods. Services may send it here or in `productInfoVO`. */
    type?: CodeOf<typeof goodsKinds>
    mpChargingGroupList?: MaterialGroup[]
  }
  /** Part 2 of the product's record: texts about the product, and how it is sent and packed. */
  productInfoVO?: {
    chineseName?: string
    type?: CodeOf<typeof goodsKinds>
    combineType?: CodeOf<typeof combineTypes>
    shareDesc?: string
    sellingPoints?: JsonText<string[]>
    /** Time at which the product will be sent, in ms. */
    preDeliveryDate?: number
    /** Fee for packing up to `packageNum` pieces, in yuan. */
    packagePrice?: number
    /** Number of pieces that one packaging fee covers. Missing means 1. */
    packageNum?: number
  }
  /**
   * Part 3 of the product's record. Index 1 of the list contains the parameters, index 2 the groups of options. Without
   * index 2, buyers can't choose a variant of a series: they get the one whose price is shown.
   */
  mpAttributes?: (ProductAttribute[] | null)[]
  /** Part 4 of the product's record: services that the shop guarantees. */
  merchantProdSecurityList?: { title: string; contentPlain?: string }[]
  /** Part 5 of the product's record: descriptions. `content` is HTML. */
  describeList?: { type: CodeOf<typeof descriptionTypes>; content?: string }[]
  /** Part 6 of the product's record: text about after-sales service. `content` is HTML. */
  merchantProdAftersaleInVO?: { content?: string }
  /**
   * Part 7 of the product's record: pictures and videos. Some services send them with part 5, so the app always
   * requests both parts.
   */
  merchantProdMediaList?: ProductMedium[]
  /**
   * Part 8 of the product's record: marks for the corners of the picture. The product page shows only the first mark.
   * `displayType` is the corner: 0 is top left, 1 top right, 2 bottom left, 3 bottom right.
   */
  superscriptVO?: { displayType: number; iconUrl?: string }[]
}

export interface ProductSku extends MpPriceStock {
  /** Id of the variant, which is what the buyer buys. The cart and the checkout call it `storeMpId`. */
  skuId: Id
  serialProductVO: {
    /** Type of the product. The list of variants also contains their series, with `productTypes.series`. */
    typeOfProduct: CodeOf<typeof productTypes>
    /** Same id as `skuId`. */
    merchantProductId: Id
    /**
     * Options that make up the variant: one from each group in the product's `mpAttributes`. `attValueVCode` is the
     * option's `code`.
     */
    serialAttrList?: { attNameId: Id; attValue?: string; attValueVCode?: string }[]
    merchantProdMedia?: { pictureUrl?: string }
    packageNum?: number
    packagePrice?: number
  }
}

/** An option of the variant that was bought, such as its colour. */
export interface BoughtAttribute {
  name: string
  value?: string
}

export interface SpecValue {
  code: string
  value: string
}

/** A group of options from which the buyer chooses a variant, such as colours or sizes. */
export interface SpecGroup {
  title: string
  list: SpecValue[]
}

/** A variant with the options that make it up, in the order of the groups. */
export interface SpecCombination extends ProductSku {
  specs: string[]
  attrs: string[]
  src?: string
  /** Number of pieces that one packaging fee covers. */
  packageNum?: number
  packagePrice?: number
}

export interface SpecMaterialGroup extends MaterialGroup {
  materialList: Charging[]
}

/** Promotion in which a page offers a product. Numbers may come as text, since they can be part of the page's url. */
export interface HermesContext {
  hermesId?: Id
  hermesType?: Id
  hermesSubType?: Id
  /** Code of the captain's group to which the order belongs. */
  hermesOrderCode?: string
  /** Code of the group purchase that the buyer joins. */
  groupBuyCode?: string
  businessType?: Id
  /** Text of the button that starts a bargain or applies for a trial. */
  btnText?: string
}

/**
 * Name, picture, price and stock of a product. All fields are optional, since the tile or page that passes them on may
 * know only some of them.
 */
export interface KnownGoods extends Partial<MpPriceStock> {
  name?: string
  src?: string
  packageNum?: number
  packagePrice?: number
}

/** Choices that the buyer has made in the popup for variants and numbers (SKU sheet). */
export interface SkuChoice {
  /** Name of the button that the buyer has tapped. */
  type: string
  mpId?: Id
  /** Id of the variant. Empty if the product has no variants. */
  skuId: Id
  num: number
  sku?: SpecCombination
  materialIds: Id[]
  materialGroupList: NonNullable<CartLineChoice['materialGroupList']>
  combineIds: Id[]
  combinationGroupList: NonNullable<CartLineChoice['combinationGroupList']>
}

interface ProductSkuQuery {
  ids: Id[]
  areaCode?: Id
  /**
   * Id of the promotion whose prices are shown. Variants outside the promotion must be returned, too, at their ordinary
   * price.
   */
  hermesId?: Id
  /** Id of a variant, if the app offers only this one. */
  childMpId?: Id
  pricingMethod?: CodeOf<typeof pricingMethods>
  stockType?: 3
}

export interface ProductComment {
  id: Id
  /** Id of the variant that was bought. */
  mpId?: Id
  userImg?: string
  userNickname?: string
  /** Number of stars, up to 5. */
  rate: number
  content?: string
  createTime?: string
  productColor?: string
  mpAttr?: JsonText<BoughtAttribute[]>
  snsMerchantProductCommentShine?: CommentShine
  followUpCommentList?: Pick<ProductComment, 'createTime' | 'content' | 'snsMerchantProductCommentShine'>[]
  snsMpCommentReplyList?: { replyContent?: string }[]
  /** Whether the member likes the review. */
  up?: boolean | number
  /** Number of likes for the review. */
  upNum: number
}

export interface CommentShine {
  videoUrl?: string
  videoCover?: string
  pic?: JsonText<string[]>
}

export interface ProductCommentQuery extends Paging {
  /**
   * Id of the product. If the page of reviews was opened for a variant, its first request contains the variant's id.
   * The page repeats the request as soon as it has the product's id.
   */
  mainMpId: Id
  /** Id of the variant whose reviews are requested. If missing, the response has the reviews of all variants. */
  mpId?: Id
  /** 1 finds only reviews with pictures. */
  hasPic?: number
  /** 1 finds only reviews with a follow-up. */
  isAdd?: number
}

export interface ProductConsultAnswer {
  content?: string
  userPic?: string
  username?: string
  createTime?: string
}

export interface ProductConsultRecord extends ProductConsultAnswer {
  id: Id
  /** All published answers to the question. Lists show the number of answers and the first one. */
  children?: ProductConsultAnswer[]
}

interface ProductConsultDraft {
  merchantProductId: Id
  content: string
  headerType: CodeOf<typeof consultTypes>
  type?: Id
}

export interface ConsultPermissions {
  /**
   * Settings for questions to buyers. `view` says whether the product page shows such questions, `publish` whether the
   * product page offers to ask the first one.
   */
  qaConfigVO?: { view?: boolean | number; publish?: boolean | number }
  /** Setting for questions to the shop. `publish` says whether the product page links to them. */
  consultConfigVO?: { publish?: boolean | number }
}

export interface ArrivalNotice {
  pushType: CodeOf<typeof arrivalNoticeChannels>
  /** Mobile number for the notification. Not encrypted. */
  pushMobile?: string
  /** 1 if the member wants this notification. */
  isAvailable: number
}

export interface ProductTags {
  couponTagList?: { tagDesc?: string }[]
  /**
   * Tags of promotions. `id` is the promotion's. The page shows the product's combos only if this list contains a tag
   * of type `HermesType.combo`.
   */
  optionTagList?: (Tag & { id: Id; type: number; subType: number; tagDesc?: string })[]
  singleTagList?: Tag[]
}

interface ProductHermesQuery {
  /** Id of the variant, or of the product if no variant is chosen. */
  id: Id
  sceneType: CodeOf<typeof priceScenes>
  /** Id of the promotion whose price is requested. If missing, the service chooses the best promotion. */
  hermesId?: Id
  areaCode?: Id
  /** Ids of the chosen extras, and of the chosen parts of a combined product. The returned prices must include them. */
  chosenIds?: Id[]
}

type Described = { description?: string }[]

/**
 * Lowest possible price of a product, and its calculation. All amounts are in yuan and without a sign.
 * The page shows this calculation: `finalPrice` = ((`hermesPrice`, or else `productSalePrice`) × `bestHermesNum` −
 * `depositSwellDiscount` − `discountPrice` − `coupon`) ÷ `bestHermesNum`.
 */
export interface ProductHermesDetail {
  /**
   * Lowest price of one piece. Takes into account the coupons that the member has, and those that they can still
   * receive.
   */
  finalPrice?: number
  /** Price of one piece in the promotion. */
  hermesPrice?: number | null
  /** Ordinary price of one piece. */
  productSalePrice?: number
  /** Number of pieces that have to be bought to get `finalPrice`. */
  bestHermesNum?: number
  singleHermesType?: CodeOf<typeof HermesType>
  /** Whether `hermesPrice` is the price for members. */
  useVipPrice?: boolean
  /** Discount by other promotions, for all `bestHermesNum` pieces together. */
  discountPrice?: number
  /** Discount by coupons, for all `bestHermesNum` pieces together. */
  coupon?: number
  platformDiscountItems?: Described
  merchantDiscountItems?: Described
  platformCouponItems?: Described
  merchantCouponItems?: Described
}

/**
 * Band on a product page that shows a promotion, its prices and its end. Prices have the same meaning as in
 * `ProductHermesDetail`. The service returns only a promotion that has begun, and that `MpPriceStock` contains for this
 * member, too. Otherwise, the record has no `hermesId`. It is still needed in these cases:
 * - The product has no promotion, but coupons or discounts lower its price.
 * - The requested promotion is only announced. The record then has its future prices.
 */
export interface ProductHermesBelt {
  hermesId?: Id
  hermesStageId?: Id
  singleHermesType?: CodeOf<typeof HermesType>
  singleHermesSubType?: CodeOf<typeof HermesType>
  singleHermesTag?: string
  hermesPrice?: number
  finalPrice?: number
  productSalePrice?: number
  discountPrice?: number
  coupon?: number
  /**
   * The `hermesId`s of coupons that `finalPrice` takes into account, but that the member doesn't have yet, as a list or
   * joined by ",". Before the purchase, the app receives the free ones. If a coupon is missing here, the checkout
   * charges more than `finalPrice`.
   */
  couponIds?: Id[] | string
  bestHermesNum?: number
  /** Number of members that a group purchase needs. */
  groupBuyTargetPopulation?: number
  /** Start of the promotion in ms. For a flash sale, this is the start of its time slot. */
  startTime?: number
  /**
   * End of the promotion in ms. For a flash sale, this is the end of its time slot. For a pre-sale, this is the latest
   * time for paying the deposit, not the balance.
   */
  endTime?: number
  /** Terms of a pre-sale. Amounts are for one piece, times are in ms. */
  presell?: {
    deposit: number
    /** Amount that the deposit takes off the price. */
    depositSwell?: number
    /** Difference between `depositSwell` and the deposit. */
    depositSwellDiscount?: number
    depositEndTime?: number
    /** Balance that remains to be paid: `hermesPrice` minus the amount that the deposit takes off. */
    balanceDue?: number
    balanceDueStartTime?: number
    balanceDueEndTime?: number
    deliveryTime?: number
    deliveryTimeType?: CodeOf<typeof deliveryTimeTypes>
    deliveryOfAfterPaymentDay?: number
  }
}

export interface ComboGoods {
  storeMpId: Id
  parentId?: Id
  mpId: Id
  chineseName?: string
  mainPictureUrl?: string
  /** Price of one piece in the combo. */
  hermesPrice: number
  /** Price of one piece outside the combo. */
  salePriceWithTax: number
  /**
   * Number of pieces in one combo of type `fixedCombo`. In other combos, the buyer chooses the products and the number
   * of each.
   */
  num: number
  stockNum?: number
  attributeList?: { attValue?: string }[]
  isMain?: boolean | number
  /** Id of the group from which the buyer chooses the product. */
  level?: Id
}

export interface Combo {
  hermesId: Id
  /** Type of the combo: `HermesType.fixedCombo` or `HermesType.chosenCombo`. */
  hermesSubType: CodeOf<typeof HermesType>
  /** Number of pieces in the combo. */
  num: number
  totalPrice: number
  stockNum: number
  /** Main product of the combo, which contains one piece of it. */
  mainProductInfo: ComboGoods
  /** All other products of the combo. */
  productList: ComboGoods[]
}

interface ComboQuery {
  storeMpId: Id
  areaCode?: Id
  hermesId?: Id
}

/** Live streams of the store that sells the product. */
export interface ProductLiveInfo {
  /** Live stream that is on air now. */
  progress?: { liveId: Id }
  /**
   * Products shown with the stream that is on air, at most three. Each has its price in a promotion, or its ordinary
   * price.
   */
  progressProducts?: { pictureUrl?: string; price?: number; salePriceWithTaxSnapshot?: number }[]
  /** Next live stream. Shown only if no stream is on air. `isSubscribed` is 1 if the member will be reminded of it. */
  trailer?: { liveId: Id; expectStartTime: string; isSubscribed: number }
}

/**
 * Combo as part of which a product is added to the cart. `groupList` contains the other products of the combo, where
 * `num` is the number of pieces in one combo.
 */
export interface PackageHermes {
  hermesId: Id
  groupList: { level: string; packageList: { storeMpId: Id; num: number }[] }[]
}

export interface CartLineChoice {
  /** The app always sends 0. */
  itemType?: number
  storeMpId: Id
  /**
   * Number of pieces to add. Pieces that are already in the cart stay there. Exception: in `getCartChangeSkuUpdate`,
   * the line has this number afterwards.
   */
  num: number
  materialGroupList?: { id: Id; materialList: { storeMpId: Id; num: number }[] }[]
  combinationGroupList?: { id: Id; combinationList: { storeMpId: Id }[] }[]
  packageHermes?: PackageHermes | null
  /** Id of the live stream in which the buyer chose the product. Missing if the product was chosen elsewhere. */
  liveId?: Id
}

export interface CartAddition {
  /**
   * Place for which the shopper buys. In a neighbours' purchase with pickup, the region of the pickup station counts
   * instead.
   */
  addAddress: Pick<PositionInfo, 'provinceCode' | 'cityCode' | 'regionCode' | 'latitude' | 'longitude'>
  /** Type of the cart to which the product is added. */
  businessType: CodeOf<typeof businessTypes>
  /** The `refId` of the cart, as in `CartKey`. Empty for the mall's cart. */
  refId?: Id | null
  /**
   * Code of the captain's group to which the cart line belongs. The service must keep the code until the purchase,
   * since the checkout of a cart doesn't send it again.
   */
  hermesOrderCode?: string | null
  /** Product to add. A scanned product is identified by its barcode. */
  detail: CartLineChoice | { barcode: string; storeId: Id }
}

/**
 * Returns a product. For the id of a variant, returns the product to which the variant belongs. If `needChargingStock`
 * is 1, the extras of a dish include their stock.
 */
export const getProductInfo = (data: {
  mpId: Id
  type: CodeOf<typeof productParts>
  childMpId?: Id
  needChargingStock?: number
}) => getRecord<ProductInfo>('/back-product-web2/frontapi/product/get', data)
/**
 * Returns the series (a product with variants) in `ids`, and all of its variants that are on sale. Some services leave
 * out `skuId` and identify the variant by another id, so `skuId` is filled in here.
 */
export async function getProductSkuList(data: ProductSkuQuery) {
  const path = '/social-web/frontapi/searchresult/mp/polymerization'
  const response = await getList<ProductSku>(path, { activityPlatform, ...data })
  // After a request with the id of a variant, the response also contains the series to which the variant belongs.
  const series =
    response.data.find(({ serialProductVO }) => serialProductVO?.typeOfProduct === productTypes.series)?.mpId ??
    data.ids[0]
  for (const row of response.data) {
    row.skuId ??= sameId(row.mpId, series) ? row.serialProductVO?.merchantProductId : row.mpId
    if (data.pricingMethod !== pricingMethods.points) row.pointPriceVO = null
  }
  return response
}
/**
 * Returns how many pieces of a product were sold in the last month. `mpIds` contains only this product's id. For a
 * series, all variants count together. `periodName` is always "month". If `is_point_mp` is 1, only pieces sold for
 * points count.
 */
export const getProductSaleNum = (data: { mpIds: Id[]; periodName: string; is_point_mp: number }) =>
  getRecord<{ dataList?: { saleNum: number }[] }>('/search/frontapi/mp/salenum/get', {
    platformId: activityPlatform,
    ...data,
  })
export const getProductSerialList = (data: object) => getValue('/back-product-web/frontapi/product/serial/list', data)

export const getProductCommentSummary = (data: object) =>
  minRequest.post('/social-web/frontapi/product/comment/summary/get', data)
export const getProductCommentList = (data: ProductCommentQuery) =>
  getList<ProductComment>('/social-web/frontapi/productcommentlist/product/comment/list', data)
/**
 * Returns the number of reviews for each filter. Only the filters in `reviewTags` work. A tap on any other filter loads
 * the same reviews again.
 */
export const getProductCommentStatistic = (data: { mainMpId: Id; mpId?: Id }) =>
  getList<{ key: CodeOf<typeof reviewTags> | string; desc?: string; count?: number }>(
    '/social-web/frontapi/productcommentlist/product/comment/statistic',
    data,
  )
/**
 * Returns the latest questions for the product page, and figures about reviews and questions. `page` is 0, since only
 * the first page is needed.
 */
export const getProductDetailComment = (data: Paging & { merchantProductId: Id }) =>
  getRecord<{
    /** Share of good reviews in percent, and number of reviews. */
    rate?: { positiveRate?: number; total?: number }
    /** Number of questions to the shop. */
    count: number
    /** Latest questions to buyers. */
    consult?: { list?: ProductConsultRecord[] }
  }>('/social-web/frontapi/productcommentlist/product/comment/info/get', data).then(withDefaults({ count: 0 }))

export { getProductConsultDetail } from './qa'
/** Returns the questions about a product, including those that nobody has answered yet. */
export const getProductConsultList = (
  data: Paging & { merchantProductId: Id; headerType: CodeOf<typeof consultTypes> },
) => getList<ProductConsultRecord>('/social-web/frontapi/productcommentlist/product/consult/header/list', data)
/**
 * Asks a question about a product. Returns 2 if the text has to be approved first, so that the question isn't shown
 * yet.
 */
export function addProductConsult(data: ProductConsultDraft) {
  const { headerType, merchantProductId } = data
  const loadOwnQuestions = async () => (await getAnswerList({ headerType, currentPage: 1, itemsPerPage: 10 })).data
  const loadPublishedQuestions = () => getProductConsultList({ merchantProductId, headerType, page: 1, limit: 100 })
  return sendOnce({
    name: `question ${headerType}`,
    content: data,
    send: () => postValue<number>('/social-web/frontapi/productconsultpublish/product/consult/header/add', data),
    ...withResponseFromRow(findByLatestRow(loadOwnQuestions), async ({ merchantProductConsultHeaderId }) => {
      const isPublished = (await loadPublishedQuestions()).data.some(({ id }) =>
        sameId(id, merchantProductConsultHeaderId),
      )
      return { data: isPublished ? 1 : 2 }
    }),
  })
}
/**
 * Returns which questions about a product its page shows, and whether the page offers to ask any. The pages with all
 * questions always offer to ask one.
 */
export const getPermissionsConsult = (data: { merchantProductId: Id }) =>
  getRecord<ConsultPermissions>('/social-web/frontapi/product/consult/permissions/get', data)

/**
 * Asks for a notification when a product is in stock again. `merchantProductId` is the id of the variant, or of the
 * series if no variant is chosen.
 */
export const productArrivalNoticeAdd = (data: { areaCode?: Id; merchantProductId: Id; pushList: ArrivalNotice[] }) =>
  postWithRetry('/back-product-web/frontapi/productarrivalnotice/imStockAlarm/add', data, { record: 'arrivalNotice' })
export const productArrivalNoticeList = (data: { mpId: Id }) =>
  loadAfterChanges('arrivalNotice', () =>
    getList<ArrivalNotice>('/back-product-web/frontapi/productarrivalnotice/imStockAlarm/list', data),
  )

/** Returns the tags of a product. `ids` always contains one id, and the response one row. */
export const getProductHermesTagList = (data: { ids: Id[]; hermesId?: Id }) =>
  getList<ProductTags>('/hermes-web/frontapi/common/mp/tag/list', { activityPlatform, ...data })
export const getProductHermesDetail = (data: ProductHermesQuery) =>
  getRecord<ProductHermesDetail>('/hermes-web/frontapi/productdetail/mp/hermesdetail/get', {
    activityPlatform,
    ...data,
  })
export const getProductHermesBelt = (data: ProductHermesQuery) =>
  getRecord<ProductHermesBelt>('/hermes-web/frontapi/productdetail/mp/hermesbelt/get', { activityPlatform, ...data })
/**
 * Returns the combos of a product. The product page shows only combos in which the buyer can't choose the products.
 * `fixedComboNum` is the number of these combos; the page shows the first `comboShowNum` of them.
 */
export async function getProductComboList(data: ComboQuery) {
  const response = await getRecord<{ comboList?: Combo[]; fixedComboNum: number; comboShowNum: number }>(
    '/hermes-web/frontapi/common/mp/combo/list',
    { activityPlatform, ...data },
  )
  for (const combo of response.data?.comboList ?? []) combo.productList ??= []
  return response
}
export const getProductCoupon = (data: { id: Id; hermesId?: Id }) =>
  getRecord<{ couponList?: Coupon[]; couponUserList?: Coupon[] }>('/hermes-web/frontapi/productdetail/coupon/get', {
    activityPlatform,
    ...data,
  })

export const getLiveInfo = (data: { storeId: Id; mpId: Id; areaCode?: Id }) =>
  getRecord<ProductLiveInfo>('/live-web/frontapi/productdetail/store/live/get', data)
/** Returns how many minutes before a live stream its reminders are sent. The retailer sets this number. */
export const subscribleLiveAddTip = (data: { key: 'sendNoticeTimeConfig' }) =>
  getValue<string>('/live-web/public/page/getStringValue', data)

/** Adds a product to the cart. */
export function cardAdd(data: CartAddition) {
  const { businessType, refId, detail } = data
  const num = 'num' in detail ? detail.num : 1
  return addToCartOnce({ businessType, refId: refId ?? undefined }, detail, num, () =>
    minRequest.post('/frontier-trade-web/frontapi/cart/add/update', { activityPlatform, ...data }),
  )
}
