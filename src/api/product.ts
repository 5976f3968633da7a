import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import type { JsonText } from '@/utils/request/json-text'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { sameId } from '@/utils/same-id'
import { postAgain, sendOnce } from '@/utils/sending'
import { getList, getRecord, getValue, postValue } from './ask'
import { putOnce } from './cart'
import type { consultTypes } from './consult-types'
import { answeredAs, byLatestRow } from './has-arrived'
import type { MpPriceStock } from './price'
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
  /** 0 a picture, 1 a film, whose `pictureUrl` is its poster. */
  type?: number
  pictureUrl?: string
  videoUrl?: string
  isMainPicture?: number
}

/** Holds the parts that were asked for. */
export interface ProductInfo {
  productVO?: {
    /** 0 plain, 3 series, 4 combined. */
    typeOfProduct: number
    canSale?: boolean | number
    storeId?: Id
    merchantProductId: Id
    /** May stand here as well as in the other part. */
    type?: number
    mpChargingGroupList?: MaterialGroup[]
  }
  productInfoVO?: {
    chineseName?: string
    /** 32 a restaurant's dish, 33, 35 and 40 services, anything else goods. */
    type?: number
    /** 1: the buyer chooses the parts. */
    combineType?: number
    shareDesc?: string
    sellingPoints?: JsonText<string[]>
    /** In ms. */
    preDeliveryDate?: number
    packagePrice?: number
    packageNum?: number
  }
  /** By group: 1 the parameters, 2 what can be chosen. */
  mpAttributes?: (ProductAttribute[] | null)[]
  merchantProdSecurityList?: { title: string; contentPlain?: string }[]
  /** `type` 0 is for phones; `content` is HTML. */
  describeList?: { type: number; content?: string }[]
  merchantProdAftersaleInVO?: { content?: string }
  merchantProdMediaList?: ProductMedium[]
  /** Corner marks: 0 top left, 1 top right, 2 bottom left, 3 bottom right. */
  superscriptVO?: { displayType: number; iconUrl?: string }[]
}

export interface ProductSku extends MpPriceStock {
  serialProductVO: {
    /** 3 is the series itself, which can't be bought. */
    typeOfProduct: number
    merchantProductId: Id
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
  /** 2 for points goods. */
  pricingMethod?: number
  stockType?: number
}

export interface ProductComment {
  id: Id
  /** The SKU that was bought. */
  mpId?: Id
  userImg?: string
  userNickname?: string
  rate: number
  content?: string
  createTime?: string
  productColor?: string
  mpAttr?: JsonText<BoughtAttribute[]>
  snsMerchantProductCommentShine?: CommentShine
  followUpCommentList?: Pick<ProductComment, 'createTime' | 'content' | 'snsMerchantProductCommentShine'>[]
  snsMpCommentReplyList?: { replyContent?: string }[]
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
  /** 1 SMS, 3 in the app. */
  pushType: number
  pushMobile?: string
  isAvailable: number
}

export interface ProductTags {
  couponTagList?: { tagDesc?: string }[]
  optionTagList?: (Tag & { id: Id; type: number; subType: number; tagDesc?: string })[]
  singleTagList?: Tag[]
}

interface ProductHermesQuery {
  id: Id
  sceneType: number
  hermesId?: Id
  areaCode?: Id
  /** The extras, and the parts of a set, that are chosen with it. */
  chosenIds?: Id[]
}

type Described = { description?: string }[]

export interface ProductHermesDetail {
  finalPrice?: number
  hermesPrice?: number | null
  productSalePrice?: number
  bestHermesNum?: number
  singleHermesType?: number
  /** `hermesPrice` is the one for members. */
  useVipPrice?: boolean
  discountPrice?: number
  coupon?: number
  platformDiscountItems?: Described
  merchantDiscountItems?: Described
  platformCouponItems?: Described
  merchantCouponItems?: Described
}

/** The promotion band of a product page. */
export interface ProductHermesBelt {
  hermesId?: Id
  hermesStageId?: Id
  singleHermesType?: number
  singleHermesSubType?: number
  singleHermesTag?: string
  hermesPrice?: number
  finalPrice?: number
  productSalePrice?: number
  discountPrice?: number
  coupon?: number
  /** A list, or its ids joined by ",". */
  couponIds?: Id[] | string
  bestHermesNum?: number
  groupBuyTargetPopulation?: number
  startTime?: number
  endTime?: number
  presell?: {
    deposit: number
    depositSwell?: number
    depositSwellDiscount?: number
    depositEndTime?: number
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
  /** A `HermesType`. */
  hermesSubType: number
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
  /** Which cart, by `businessTypes`. */
  businessType: number
  refId?: Id | null
  hermesOrderCode?: string | null
  /** What is added; a scanned product goes by its barcode. */
  detail: CartLineChoice | { barcode: string; storeId: Id }
}

/** `type` names the parts: "1,2,3" or a list. Pictures are part 7; a service may give them with 5 alone. */
export const getProductInfo = (
  data: { mpId: Id; type: string | number[]; childMpId?: Id; needChargingStock?: number },
  options: RequestOptions = {},
) => getRecord<ProductInfo>('/back-product-web2/frontapi/product/get', data, options)
/** All SKUs of a series, with the series itself. Some services leave `skuId` out, and name the SKU by another id. */
export async function getProductSkuList(data: ProductSkuQuery, options: RequestOptions = {}) {
  const path = '/social-web/frontapi/searchresult/mp/polymerization'
  const reply = await getList<ProductSku>(path, { activityPlatform, ...data }, options)
  // Who asks by a SKU's id is told of its series, too.
  const series = reply.data.find(({ serialProductVO }) => serialProductVO?.typeOfProduct === 3)?.mpId ?? data.ids[0]
  for (const row of reply.data)
    row.skuId ??= sameId(row.mpId, series) ? row.serialProductVO?.merchantProductId : row.mpId
  return reply
}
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
/** The filters: `key` 0 all, 1 with a follow-up, 2 with pictures. */
export const getProductCommentStatistic = (data: { mainMpId: Id; mpId?: Id }) =>
  getList<{ key: Id; desc?: string; count?: number }>(
    '/social-web/frontapi/productcommentlist/product/comment/statistic',
    data,
  )
export const getProductDetailComment = (data: Paging & { merchantProductId: Id }) =>
  getRecord<{
    rate?: { positiveRate?: number; total?: number }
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
export const subscribleLiveAddTip = (data: { key: string }) =>
  getValue<string>('/live-web/public/page/getStringValue', data)

/** Adds to the cart. */
export function cardAdd(data: CartAddition) {
  const { businessType, refId, detail } = data
  const num = 'num' in detail ? detail.num : 1
  return putOnce({ businessType, refId: refId ?? undefined }, detail, num, () =>
    minRequest.post('/frontier-trade-web/frontapi/cart/add/update', { activityPlatform, ...data }),
  )
}
