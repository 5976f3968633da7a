import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { orNone } from '@/utils/or-none'
import type { JsonText } from '@/utils/request/json-text'
import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { postAgain, sendOnce } from '@/utils/sending'
import { getList, getRecord, getValue, postValue } from './ask'
import { putOnce } from './cart'
import type { businessTypes } from './codes/cart'
import {
  type consultTypes,
  type descriptionTypes,
  type goodsKinds,
  type mediaTypes,
  type noticeWays,
  type priceScenes,
  pricingMethods,
  type productParts,
  productTypes,
  type reviewTags,
} from './codes/product'
import { answeredAs, byLatestRow } from './has-arrived'
import type { HermesType } from './codes/promotion'
import type { deliveryTimeTypes } from './codes/order'
import type { combineTypes, MpPriceStock } from './price'
import { getAnswerList } from './qa'
import type { Coupon } from './coupon'
import type { CodeOf, Id, Paging, PositionInfo, Tag } from './types'

export interface MaterialGroup {
  id: Id
  groupName?: string
  /** The most that may be chosen, one of each; 0 is any number. */
  selectNum?: number
  mpChargings?: Charging[]
}

/** What is added to a dish. */
interface Charging {
  id: Id
  storeMpId: Id
  chargingName: string
  /** What it adds to the price of each dish. */
  chargingPrice?: number
  /** With 0 it has run out; missing, there is enough. */
  actualVirtualAvailableStockNum?: number
}

/** A parameter of the product, or a group of what can be chosen. */
export interface ProductAttribute {
  attNameId?: Id
  /** Its name, such as "颜色". */
  attValue: string
  /** Its values. Only what can be chosen has codes. */
  selectValues?: JsonText<{ value: string; code?: Id }[]>
}

export interface ProductMedium {
  type?: CodeOf<typeof mediaTypes>
  /** Of a film its poster. */
  pictureUrl?: string
  videoUrl?: string
  isMainPicture?: number
}

/** Holds the parts that were asked for by their numbers. */
export interface ProductInfo {
  /** 1. */
  productVO?: {
    typeOfProduct: CodeOf<typeof productTypes>
    /** It is on sale, also while it is sold out: without it nobody can buy it. */
    canSale: boolean | number
    /** Who sells it. */
    storeId?: Id
    /** The series', also where a variant was asked for. */
    merchantProductId: Id
    /** May stand here as well as in the other part. */
    type?: CodeOf<typeof goodsKinds>
    mpChargingGroupList?: MaterialGroup[]
  }
  /** 2. */
  productInfoVO?: {
    chineseName?: string
    type?: CodeOf<typeof goodsKinds>
    combineType?: CodeOf<typeof combineTypes>
    shareDesc?: string
    sellingPoints?: JsonText<string[]>
    /** When it will be sent, in ms. */
    preDeliveryDate?: number
    /** The packaging fee, and how many pieces it covers: one where it isn't told. */
    packagePrice?: number
    packageNum?: number
  }
  /** 3. The list's place 1 holds the parameters, 2 what can be chosen: without it no variant of a series can be bought. */
  mpAttributes?: (ProductAttribute[] | null)[]
  /** 4. */
  merchantProdSecurityList?: { title: string; contentPlain?: string }[]
  /** 5. `content` is HTML, here and in 6. */
  describeList?: { type: CodeOf<typeof descriptionTypes>; content?: string }[]
  /** 6. */
  merchantProdAftersaleInVO?: { content?: string }
  /** 7, or with 5 alone. */
  merchantProdMediaList?: ProductMedium[]
  /** 8. Corner marks: 0 top left, 1 top right, 2 bottom left, 3 bottom right. */
  superscriptVO?: { displayType: number; iconUrl?: string }[]
}

export interface ProductSku extends MpPriceStock {
  /** What is bought: the variant's own id. Cart and checkout know it as `storeMpId`. */
  skuId: Id
  serialProductVO: {
    /** `series`: the series itself, which can't be bought. */
    typeOfProduct: CodeOf<typeof productTypes>
    /** The `skuId` once more. */
    merchantProductId: Id
    /** What makes the variant: the `code` of one choice in each group of the product's `mpAttributes`. */
    serialAttrList?: { attNameId: Id; attValue?: string; attValueVCode?: string }[]
    merchantProdMedia?: { pictureUrl?: string }
    packageNum?: number
    packagePrice?: number
  }
}

/** Of the variant that was bought. */
export interface BoughtAttribute {
  name: string
  value?: string
}

export interface SpecValue {
  code: string
  value: string
}

/** What a series lets choose: colour, size. */
export interface SpecGroup {
  title: string
  list: SpecValue[]
}

/** A SKU by the values that make it, in the order of the groups. */
export interface SpecCombination extends ProductSku {
  specs: string[]
  attrs: string[]
  src?: string
  /** How many pieces one packaging fee covers. */
  packageNum?: number
  packagePrice?: number
}

export interface SpecMaterialGroup extends MaterialGroup {
  materialList: Charging[]
}

/** The promotion in which a page offers a product. A page's address writes numbers as texts. */
export interface HermesContext {
  hermesId?: Id
  hermesType?: Id
  hermesSubType?: Id
  /** The shared order of a community group. */
  hermesOrderCode?: string
  /** The group to join. */
  groupBuyCode?: string
  businessType?: Id
  /** What the button says that starts a bargain or applies for a trial. */
  btnText?: string
}

/** A product as a tile or its page knows it before its record has come. */
export interface KnownGoods extends Partial<MpPriceStock> {
  name?: string
  src?: string
  packageNum?: number
  packagePrice?: number
}

/** What the shopper has settled in the SKU sheet. */
export interface SkuChoice {
  /** The button that was tapped. */
  type: string
  mpId?: Id
  /** Empty for what is no series. */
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
  /** The promotion whose prices are shown. What isn't part of it stays, at its ordinary price. */
  hermesId?: Id
  /** The only variant that is offered. */
  childMpId?: Id
  pricingMethod?: CodeOf<typeof pricingMethods>
  /** Always 3. */
  stockType?: number
}

export interface ProductComment {
  id: Id
  /** The SKU that was bought. */
  mpId?: Id
  userImg?: string
  userNickname?: string
  /** In stars, up to 5. */
  rate: number
  content?: string
  createTime?: string
  productColor?: string
  mpAttr?: JsonText<BoughtAttribute[]>
  snsMerchantProductCommentShine?: CommentShine
  followUpCommentList?: Pick<ProductComment, 'createTime' | 'content' | 'snsMerchantProductCommentShine'>[]
  snsMpCommentReplyList?: { replyContent?: string }[]
  /** The member likes it, and how many do. */
  up?: boolean | number
  upNum: number
}

export interface CommentShine {
  videoUrl?: string
  videoCover?: string
  pic?: JsonText<string[]>
}

export interface ProductCommentQuery extends Paging {
  /** Of a variant its series. */
  mainMpId: Id
  /** Only reviews of this variant. */
  mpId?: Id
  /** 1: only with pictures. */
  hasPic?: number
  /** 1: only with a follow-up. */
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
  /** All published answers: lists count them, and show the first. */
  children?: ProductConsultAnswer[]
}

interface ProductConsultDraft {
  merchantProductId: Id
  content: string
  headerType: CodeOf<typeof consultTypes>
  type?: Id
}

export interface ConsultPermissions {
  /** Questions to buyers; below, those to the shop. */
  qaConfigVO?: { view?: boolean | number; publish?: boolean | number }
  consultConfigVO?: { publish?: boolean | number }
}

export interface ArrivalNotice {
  pushType: CodeOf<typeof noticeWays>
  /** Not encrypted. */
  pushMobile?: string
  /** The member wants it. */
  isAvailable: number
}

export interface ProductTags {
  couponTagList?: { tagDesc?: string }[]
  /** `id` is the promotion's. The product's combos show only if one of them stands here (`HermesType.combo`). */
  optionTagList?: (Tag & { id: Id; type: number; subType: number; tagDesc?: string })[]
  singleTagList?: Tag[]
}

interface ProductHermesQuery {
  /** Of the variant, or else of the product. */
  id: Id
  sceneType: CodeOf<typeof priceScenes>
  /** The promotion whose price is meant, or else the best. */
  hermesId?: Id
  areaCode?: Id
  /** The extras, and the parts of a set, that are chosen with it: the prices include what they cost. */
  chosenIds?: Id[]
}

type Described = { description?: string }[]

/**
 * How little a product can cost, all in yuan and without a sign. The page shows how it comes about:
 * `finalPrice` = ((`hermesPrice`, or else `productSalePrice`) × `bestHermesNum` − `depositSwellDiscount` − `discountPrice` −
 * `coupon`) ÷ `bestHermesNum`.
 */
export interface ProductHermesDetail {
  /** For one, with the coupons that the member has, and those that they can still take. */
  finalPrice?: number
  /** For one, as the ordinary price is. */
  hermesPrice?: number | null
  productSalePrice?: number
  /** How many have to be bought for `finalPrice`. */
  bestHermesNum?: number
  singleHermesType?: CodeOf<typeof HermesType>
  /** `hermesPrice` is the one for members. */
  useVipPrice?: boolean
  /** What other promotions take off `hermesPrice`, and what coupons do: of all `bestHermesNum` together. */
  discountPrice?: number
  coupon?: number
  platformDiscountItems?: Described
  merchantDiscountItems?: Described
  platformCouponItems?: Described
  merchantCouponItems?: Described
}

/**
 * The promotion band of a product page: of what runs now, and only as long as `MpPriceStock` tells this member of it, too. Its
 * prices mean what those of `ProductHermesDetail` do.
 *
 * Goods without a promotion need this record, too, where coupons or discounts lower their price. The record then has no `hermesId`.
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
   * The `hermesId`s of the coupons that `finalPrice` counts and the member doesn't have yet, as a list or joined by ",". The app
   * receives the free ones of these coupons before the purchase, and no others: if one is missing here, the checkout asks for
   * more than `finalPrice`.
   */
  couponIds?: Id[] | string
  bestHermesNum?: number
  /** How many members a group takes. */
  groupBuyTargetPopulation?: number
  /** Of a seckill those of its slot; a pre-sale ends with its deposit, not with the balance. In ms, as all times here. */
  startTime?: number
  endTime?: number
  /** All for one. */
  presell?: {
    deposit: number
    /** What the deposit counts for, and how much more that is. */
    depositSwell?: number
    depositSwellDiscount?: number
    depositEndTime?: number
    /** What is left to pay: `hermesPrice` without what the deposit counts for. */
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
  /** What one costs in the combo, and by itself. */
  hermesPrice: number
  salePriceWithTax: number
  /** Pieces in one combo, if it is a `fixedCombo`. Of others the buyer takes any parts, and any number of each. */
  num: number
  stockNum?: number
  attributeList?: { attValue?: string }[]
  isMain?: boolean | number
  /** The group that it is chosen from. */
  level?: Id
}

export interface Combo {
  hermesId: Id
  /** `fixedCombo` or `chosenCombo`. */
  hermesSubType: CodeOf<typeof HermesType>
  /** Pieces in it. */
  num: number
  totalPrice: number
  stockNum: number
  /** One piece. */
  mainProductInfo: ComboGoods
  /** The others. */
  productList: ComboGoods[]
}

interface ComboQuery {
  storeMpId: Id
  areaCode?: Id
  hermesId?: Id
}

/** The lives of the store that sells the product. */
export interface ProductLiveInfo {
  /** The one that runs now, and what it shows: three of its goods at most, at their promotion's or their ordinary price. */
  progress?: { liveId: Id }
  progressProducts?: { pictureUrl?: string; price?: number; salePriceWithTaxSnapshot?: number }[]
  /** The next one, shown only while none runs, and whether the member will be reminded of it. */
  trailer?: { liveId: Id; expectStartTime: string; isSubscribed: number }
}

/** The combo that goes into the cart with a product: `num` are the pieces in one combo. */
export interface PackageHermes {
  hermesId: Id
  groupList: { level: string; packageList: { storeMpId: Id; num: number }[] }[]
}

export interface CartLineChoice {
  /** Always 0. */
  itemType?: number
  storeMpId: Id
  /** How many more: what is in the cart already stays. */
  num: number
  materialGroupList?: { id: Id; materialList: { storeMpId: Id; num: number }[] }[]
  combinationGroupList?: { id: Id; combinationList: { storeMpId: Id }[] }[]
  packageHermes?: PackageHermes | null
  /** The live in whose room it was chosen. Other pages tell none. */
  liveId?: Id
}

export interface CartAddition {
  /** Where the shopper shops. What neighbours pick up counts by the region of its station instead. */
  addAddress: Pick<PositionInfo, 'provinceCode' | 'cityCode' | 'regionCode' | 'latitude' | 'longitude'>
  /** Which cart. */
  businessType: CodeOf<typeof businessTypes>
  /** Whose cart it is: the `storeId` of a store's, the `hermesId` of a neighbours' purchase. The mall's has none. */
  refId?: Id | null
  /** The captain's group that the line counts for, until it is bought: the checkout of a cart doesn't name it again. */
  hermesOrderCode?: string | null
  /** What is added; a scanned product goes by its barcode. */
  detail: CartLineChoice | { barcode: string; storeId: Id }
}

/** Asked by the id of a variant, it answers the series. With `needChargingStock` 1 a dish's extras tell their stock. */
export const getProductInfo = (data: {
  mpId: Id
  type: CodeOf<typeof productParts>
  childMpId?: Id
  needChargingStock?: number
}) => getRecord<ProductInfo>('/back-product-web2/frontapi/product/get', data)
/**
 * All SKUs of the series in `ids` that are on sale, with the series itself. Some services leave `skuId` out, and name the SKU
 * by another id.
 */
export async function getProductSkuList(data: ProductSkuQuery) {
  const path = '/social-web/frontapi/searchresult/mp/polymerization'
  const reply = await getList<ProductSku>(path, { activityPlatform, ...data })
  // Who asks by a SKU's id is told of its series, too.
  const series =
    reply.data.find(({ serialProductVO }) => serialProductVO?.typeOfProduct === productTypes.series)?.mpId ??
    data.ids[0]
  for (const row of reply.data) {
    row.skuId ??= sameId(row.mpId, series) ? row.serialProductVO?.merchantProductId : row.mpId
    if (data.pricingMethod !== pricingMethods.points) row.pointPriceVO = null
  }
  return reply
}
/**
 * How many pieces of the one product in `mpIds` were sold within `periodName`, which is always "month": of a series all
 * variants together. With `is_point_mp` 1 those sold for points.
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
/** How many reviews each filter finds. The list is filtered by `reviewTags` alone: a tap on another tag does nothing. */
export const getProductCommentStatistic = (data: { mainMpId: Id; mpId?: Id }) =>
  getList<{ key: CodeOf<typeof reviewTags> | string; desc?: string; count?: number }>(
    '/social-web/frontapi/productcommentlist/product/comment/statistic',
    data,
  )
/** The first page is enough: `page` is 0. */
export const getProductDetailComment = (data: Paging & { merchantProductId: Id }) =>
  getRecord<{
    /** In percent, and of how many reviews. */
    rate?: { positiveRate?: number; total?: number }
    /** Questions to the shop. */
    count: number
    /** The latest questions to buyers. */
    consult?: { list?: ProductConsultRecord[] }
  }>('/social-web/frontapi/productcommentlist/product/comment/info/get', data).then(orNone({ count: 0 }))

export { getProductConsultDetail } from './qa'
/** Also what nobody has answered yet. */
export const getProductConsultList = (
  data: Paging & { merchantProductId: Id; headerType: CodeOf<typeof consultTypes> },
) => getList<ProductConsultRecord>('/social-web/frontapi/productcommentlist/product/consult/header/list', data)
/** Answers 2 when the text is held for review: it doesn't stand with the product then. */
export function addProductConsult(data: ProductConsultDraft) {
  const { headerType, merchantProductId } = data
  const own = async () => (await getAnswerList({ headerType, currentPage: 1, itemsPerPage: 10 })).data
  const published = () => getProductConsultList({ merchantProductId, headerType, page: 1, limit: 100 })
  return sendOnce({
    name: `question ${headerType}`,
    content: data,
    send: () => postValue<number>('/social-web/frontapi/productconsultpublish/product/consult/header/add', data),
    ...answeredAs(byLatestRow(own), async ({ merchantProductConsultHeaderId }) => {
      const isPublished = (await published()).data.some(({ id }) => sameId(id, merchantProductConsultHeaderId))
      return { data: isPublished ? 1 : 2 }
    }),
  })
}
/** Whether questions about a product are shown, and may be asked. */
export const getPermissionsConsult = (data: { merchantProductId: Id }) =>
  getRecord<ConsultPermissions>('/social-web/frontapi/product/consult/permissions/get', data)

/** For the variant, or for a series of which none was chosen. */
export const productArrivalNoticeAdd = (data: { areaCode?: Id; merchantProductId: Id; pushList: ArrivalNotice[] }) =>
  postAgain('/back-product-web/frontapi/productarrivalnotice/imStockAlarm/add', data)
export const productArrivalNoticeList = (data: { mpId: Id }) =>
  getList<ArrivalNotice>('/back-product-web/frontapi/productarrivalnotice/imStockAlarm/list', data)

/** Always for one product, in one row. */
export const getProductHermesTagList = (data: { ids: Id[]; hermesId?: Id }) =>
  getList<ProductTags>('/hermes-web/frontapi/common/mp/tag/list', { activityPlatform, ...data })
export const getProductHermesDetail = (data: ProductHermesQuery) =>
  getRecord<ProductHermesDetail>('/hermes-web/frontapi/productdetail/mp/hermesdetail/get', {
    activityPlatform,
    ...data,
  })
export const getProductHermesBelt = (data: ProductHermesQuery) =>
  getRecord<ProductHermesBelt>('/hermes-web/frontapi/productdetail/mp/hermesbelt/get', { activityPlatform, ...data })
/** `fixedComboNum` counts the fixed combos; the product's page shows the first `comboShowNum` of them. */
export async function getProductComboList(data: ComboQuery) {
  const reply = await getRecord<{ comboList?: Combo[]; fixedComboNum: number; comboShowNum: number }>(
    '/hermes-web/frontapi/common/mp/combo/list',
    { activityPlatform, ...data },
  )
  for (const combo of reply.data?.comboList ?? []) combo.productList ??= []
  return reply
}
export const getProductCoupon = (data: { id: Id; hermesId?: Id }) =>
  getRecord<{ couponList?: Coupon[]; couponUserList?: Coupon[] }>('/hermes-web/frontapi/productdetail/coupon/get', {
    activityPlatform,
    ...data,
  })

export const getLiveInfo = (data: { storeId: Id; mpId: Id; areaCode?: Id }) =>
  getRecord<ProductLiveInfo>('/live-web/frontapi/productdetail/store/live/get', data)
/** How many minutes before a live show its followers are told: a setting. */
export const subscribleLiveAddTip = (data: { key: 'sendNoticeTimeConfig' }) =>
  getValue<string>('/live-web/public/page/getStringValue', data)

/** Adds to the cart. */
export function cardAdd(data: CartAddition) {
  const { businessType, refId, detail } = data
  const num = 'num' in detail ? detail.num : 1
  return putOnce({ businessType, refId: refId ?? undefined }, detail, num, () =>
    minRequest.post('/frontier-trade-web/frontapi/cart/add/update', { activityPlatform, ...data }),
  )
}
