import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import type { JsonText } from '@/utils/request/json-text'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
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
  type pricingMethods,
  type productParts,
  productTypes,
  type reviewTags,
} from './codes/product'
import { answeredAs, byLatestRow } from './has-arrived'
import type { HermesType } from './codes/promotion'
import type { combineTypes, MpPriceStock } from './price'
import { getAnswerList } from './qa'
import type { Coupon } from './coupon'
import type { CodeOf, Id, Paging, PositionInfo, Tag } from './types'

export interface MaterialGroup {
  id: Id
  groupName?: string
  /** The most that may be chosen. */
  selectNum?: number
  mpChargings?: Charging[]
}

/** What is added to a dish. */
interface Charging {
  id: Id
  storeMpId: Id
  chargingName: string
  /** For one. */
  chargingPrice?: number
  actualVirtualAvailableStockNum?: number
}

export interface ProductAttribute {
  attNameId?: Id
  attValue: string
  /** Only what can be chosen has codes. */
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
    /** It is on sale: without it nobody can buy it. */
    canSale: boolean | number
    /** Who sells it. */
    storeId?: Id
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
    /** The packaging fee, and how many pieces it covers. */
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
  hermesId?: Id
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
  mainMpId: Id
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
  children?: ProductConsultAnswer[]
}

interface ProductConsultDraft {
  merchantProductId: Id
  content: string
  headerType: CodeOf<typeof consultTypes>
  type?: Id
}

export interface ConsultPermissions {
  qaConfigVO?: { view?: boolean | number; publish?: boolean | number }
  consultConfigVO?: { publish?: boolean | number }
}

export interface ArrivalNotice {
  pushType: CodeOf<typeof noticeWays>
  pushMobile?: string
  /** The member wants it. */
  isAvailable: number
}

export interface ProductTags {
  couponTagList?: { tagDesc?: string }[]
  optionTagList?: (Tag & { id: Id; type: number; subType: number; tagDesc?: string })[]
  singleTagList?: Tag[]
}

interface ProductHermesQuery {
  /** Of the variant, or else of the product. */
  id: Id
  sceneType: CodeOf<typeof priceScenes>
  hermesId?: Id
  areaCode?: Id
  /** The extras, and the parts of a set, that are chosen with it. */
  chosenIds?: Id[]
}

type Described = { description?: string }[]

/** How little a product can cost, all in yuan and without a sign. */
export interface ProductHermesDetail {
  /** For one, with all that is taken off. */
  finalPrice?: number
  hermesPrice?: number | null
  /** The ordinary one. */
  productSalePrice?: number
  /** How many have to be bought for `finalPrice`. */
  bestHermesNum?: number
  singleHermesType?: CodeOf<typeof HermesType>
  /** `hermesPrice` is the one for members. */
  useVipPrice?: boolean
  /** What promotions take off, and what coupons do. */
  discountPrice?: number
  coupon?: number
  platformDiscountItems?: Described
  merchantDiscountItems?: Described
  platformCouponItems?: Described
  merchantCouponItems?: Described
}

/** The promotion band of a product page. Its prices mean what those of `ProductHermesDetail` do. */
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
  /** The coupons that the member has yet to take for it: their `hermesId`s, as a list or joined by ",". */
  couponIds?: Id[] | string
  bestHermesNum?: number
  /** How many members a group takes. */
  groupBuyTargetPopulation?: number
  /** In ms, as all times here. */
  startTime?: number
  endTime?: number
  presell?: {
    deposit: number
    /** What the deposit counts for, and how much more that is. */
    depositSwell?: number
    depositSwellDiscount?: number
    depositEndTime?: number
    /** What is left to pay. */
    balanceDue?: number
    balanceDueStartTime?: number
    balanceDueEndTime?: number
    deliveryTime?: number
    deliveryTimeType?: number
    deliveryOfAfterPaymentDay?: number
  }
}

export interface ComboGoods {
  storeMpId: Id
  parentId?: Id
  mpId: Id
  chineseName?: string
  mainPictureUrl?: string
  /** Its price in the combo, and its own. */
  hermesPrice: number
  salePriceWithTax: number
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
  mainProductInfo: ComboGoods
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

/** The combo that goes into the cart with a product. */
export interface PackageHermes {
  hermesId: Id
  groupList: { level: string; packageList: { storeMpId: Id; num: number }[] }[]
}

export interface CartLineChoice {
  itemType?: number
  storeMpId: Id
  num: number
  materialGroupList?: { id: Id; materialList: { storeMpId: Id; num: number }[] }[]
  combinationGroupList?: { id: Id; combinationList: { storeMpId: Id }[] }[]
  packageHermes?: PackageHermes | null
  /** The live in which it was seen. */
  liveId?: Id
}

export interface CartAddition {
  addAddress: Pick<PositionInfo, 'provinceCode' | 'cityCode' | 'regionCode' | 'latitude' | 'longitude'>
  /** Which cart. */
  businessType: CodeOf<typeof businessTypes>
  refId?: Id | null
  hermesOrderCode?: string | null
  /** What is added; a scanned product goes by its barcode. */
  detail: CartLineChoice | { barcode: string; storeId: Id }
}

/** Asked by the id of a variant, it answers the series. With `needChargingStock` 1 a dish's extras tell their stock. */
export const getProductInfo = (
  data: { mpId: Id; type: CodeOf<typeof productParts>; childMpId?: Id; needChargingStock?: number },
  options: RequestOptions = {},
) => getRecord<ProductInfo>('/back-product-web2/frontapi/product/get', data, options)
/**
 * All SKUs of the series in `ids`, with the series itself. Some services leave `skuId` out, and name the SKU by another id.
 */
export async function getProductSkuList(data: ProductSkuQuery, options: RequestOptions = {}) {
  const path = '/social-web/frontapi/searchresult/mp/polymerization'
  const reply = await getList<ProductSku>(path, { activityPlatform, ...data }, options)
  // Who asks by a SKU's id is told of its series, too.
  const series =
    reply.data.find(({ serialProductVO }) => serialProductVO?.typeOfProduct === productTypes.series)?.mpId ??
    data.ids[0]
  for (const row of reply.data)
    row.skuId ??= sameId(row.mpId, series) ? row.serialProductVO?.merchantProductId : row.mpId
  return reply
}
/** How many were sold within `periodName`: always "month". */
export const getProductSaleNum = (data: { mpIds: Id[]; periodName: string; is_point_mp: number }) =>
  getRecord<{ dataList?: { saleNum: number }[] }>(
    '/search/frontapi/mp/salenum/get',
    { platformId: activityPlatform, ...data },
    quietly,
  )
export const getProductSerialList = (data: object) => getValue('/back-product-web/frontapi/product/serial/list', data)

export const getProductCommentSummary = (data: object) =>
  minRequest.post('/social-web/frontapi/product/comment/summary/get', data)
export const getProductCommentList = (data: ProductCommentQuery, options: RequestOptions = {}) =>
  getList<ProductComment>('/social-web/frontapi/productcommentlist/product/comment/list', data, options)
/** How many reviews each filter finds. */
export const getProductCommentStatistic = (data: { mainMpId: Id; mpId?: Id }) =>
  getList<{ key: CodeOf<typeof reviewTags> | string; desc?: string; count?: number }>(
    '/social-web/frontapi/productcommentlist/product/comment/statistic',
    data,
  )
export const getProductDetailComment = (data: Paging & { merchantProductId: Id }) =>
  getRecord<{
    /** In percent, and of how many reviews. */
    rate?: { positiveRate?: number; total?: number }
    /** Questions to the shop. */
    count: number
    consult?: { list?: ProductConsultRecord[] }
  }>('/social-web/frontapi/productcommentlist/product/comment/info/get', data, quietly)

export { getProductConsultDetail } from './qa'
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
  getRecord<ConsultPermissions>('/social-web/frontapi/product/consult/permissions/get', data, quietly)

export const productArrivalNoticeAdd = (data: { areaCode?: Id; merchantProductId: Id; pushList: ArrivalNotice[] }) =>
  postAgain('/back-product-web/frontapi/productarrivalnotice/imStockAlarm/add', data)
export const productArrivalNoticeList = (data: { mpId: Id }) =>
  getList<ArrivalNotice>('/back-product-web/frontapi/productarrivalnotice/imStockAlarm/list', data)

export const getProductHermesTagList = (data: { ids: Id[]; hermesId?: Id }) =>
  getList<ProductTags>('/hermes-web/frontapi/common/mp/tag/list', { activityPlatform, ...data }, quietly)
export const getProductHermesDetail = (data: ProductHermesQuery) =>
  getRecord<ProductHermesDetail>(
    '/hermes-web/frontapi/productdetail/mp/hermesdetail/get',
    { activityPlatform, ...data },
    quietly,
  )
export const getProductHermesBelt = (data: ProductHermesQuery) =>
  getRecord<ProductHermesBelt>(
    '/hermes-web/frontapi/productdetail/mp/hermesbelt/get',
    { activityPlatform, ...data },
    quietly,
  )
export async function getProductComboList(data: ComboQuery, options: RequestOptions = {}) {
  const reply = await getRecord<{ comboList?: Combo[]; fixedComboNum: number; comboShowNum: number }>(
    '/hermes-web/frontapi/common/mp/combo/list',
    { activityPlatform, ...data },
    options,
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
  getRecord<ProductLiveInfo>('/live-web/frontapi/productdetail/store/live/get', data, quietly)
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
