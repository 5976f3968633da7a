import { businessTypes } from '@/api/codes/cart'
import { searchResultMpPriceStockList, type CombineGroup } from '@/api/price'
import {
  getProductInfo,
  getProductSkuList,
  type HermesContext,
  type KnownGoods,
  type SpecCombination,
  type SpecGroup,
  type SpecMaterialGroup,
} from '@/api/product'
import { goodsKinds, productParts, productTypes } from '@/api/codes/product'
import { SearchPageType } from '@/api/codes/search'
import type { Id } from '@/api/types'
import { isUnsoldIn, type ProductPlace } from '@/shop/product/product-promotion'
import { priceQuestion } from '@/store/shop'
import { noteFailure } from '@/utils/failures'
import { withPromotionPrice } from '@/utils/goods-price'
import { sameId } from '@/utils/same-id'
import { skuHelpers, stocksOf } from './sku-helpers'

export type SkuType = 'cart' | 'detail' | 'detailCart' | 'select' | 'confirm' | 'silence'

/** With what the sheet is opened. */
export interface SkuSettings {
  mpId?: Id
  /** Chosen when it opens. */
  skuId?: Id
  /** The only SKU of the series that is offered. */
  childMpId?: Id
  /** "select" and "confirm" only hand the choice back, "silence" adds one piece without showing the sheet. */
  type?: SkuType
  /** The promotion in which the page offers the product. */
  hermes?: HermesContext
  /** `SearchPageType.points` where goods are paid with points. */
  pageType?: Id
  /** The live that the product is seen in. */
  liveId?: Id
  stepperMin?: Id
  stepperMax?: Id
  stepperExtraText?: string
  materialIds?: Id[]
  combineIds?: Id[]
  /** The product as the page knows it: it is drawn before its record has come. */
  goods?: KnownGoods
  canAddCart?: boolean
  canAreaNotSale?: boolean | number
  /** These are what can be chosen when there is no `mpId` to ask for. */
  specList?: SpecGroup[]
  specCombinationList?: SpecCombination[]
  specMaterialList?: SpecMaterialGroup[]
  specCombineList?: CombineGroup[]
  combineType?: Id
}

/** All that can be chosen of a product, with its prices and stock. */
export interface SkuGoods {
  /** The product itself, as a price row with name and picture. */
  spu: KnownGoods
  isSeries: boolean
  specList: SpecGroup[]
  specCombinationList: SpecCombination[]
  specMaterialList: SpecMaterialGroup[]
  specCombineList: CombineGroup[]
  /** 0: the parts of a combined product are fixed; 1: the shopper chooses them. */
  combineType: number
  canAreaNotSale: boolean
  /** How it is bought outside any promotion. */
  businessType: number
  /** Who sells it. */
  storeId?: Id
}

export const isPointsPage = ({ pageType }: SkuSettings) => Number(pageType) === SearchPageType.points

/** These are done at the shop or sent by mail: no parcel is on its way. */
const serviceTypes = new Set<number>([goodsKinds.giftCard, goodsKinds.service, goodsKinds.otherService])
/** As what goods of a kind are bought outside any promotion. */
export const businessTypeOf = (...types: (number | undefined)[]) =>
  types.some((type = 0) => serviceTypes.has(type)) ? businessTypes.service : businessTypes.alone

/** Of a fixed set there are as many as of its rarest part, unless it has a stock of its own. */
function stockOfParts(groups: CombineGroup[]) {
  const stocks = stocksOf(groups.flatMap(({ mpCombineList = [] }) => mpCombineList))
  return stocks.length ? { stockNum: Math.min(...stocks) } : {}
}

/** What the caller tells of the goods. */
export function givenGoods({ goods: known = {}, ...given }: SkuSettings): SkuGoods {
  const goods = withPromotionPrice(known, given.hermes)
  const { specList = [], specCombinationList = [], specMaterialList = [], specCombineList = [] } = given
  const combineType = Number(given.combineType ?? 0)
  return {
    spu: combineType ? goods : { ...goods, ...stockOfParts(specCombineList) },
    isSeries: specCombinationList.length > 0,
    specList,
    specCombinationList,
    specMaterialList,
    specCombineList,
    combineType,
    canAreaNotSale: !!given.canAreaNotSale,
    businessType: businessTypes.alone,
  }
}

/** What a price row leaves out. */
const none = { stockNum: 0, canAddCart: false }

/** The answers belong to one place and one moment: they come, and change, as a whole. */
export async function loadGoods(mpId: Id, settings: SkuSettings, place: ProductPlace): Promise<SkuGoods> {
  const { childMpId, hermes } = settings
  const hermesId = hermes?.hermesId
  const question = {
    ...priceQuestion({ isPoints: isPointsPage(settings), place }),
    ids: [mpId],
    childMpId,
    hermesId,
  }
  const [{ data: product }, { data: rows }] = await Promise.all([
    getProductInfo({ mpId, type: productParts.choice, childMpId, needChargingStock: 1 }),
    searchResultMpPriceStockList({
      ...question,
      hermesTypeList: hermes?.hermesType ? [Number(hermes.hermesType)] : [],
    }),
  ])
  if (!product) {
    throw { message: '商品不存在或已下架' }
  }
  const { productVO, productInfoVO, mpAttributes, merchantProdMediaList } = product
  const isSeries = productVO?.typeOfProduct === productTypes.series
  const { priceType: _, ...skuQuestion } = question
  const [isUnsold, { data: skus }] = await Promise.all([
    // Whoever sells it knows, too.
    isUnsoldIn(place, { mpId, storeId: productVO?.storeId }, hermes).catch((error) => noteFailure('sale area', error)),
    isSeries ? getProductSkuList(skuQuestion) : { data: [] },
  ])

  const src = merchantProdMediaList?.find(({ type }) => !type)?.pictureUrl
  const { chineseName: name, packagePrice, packageNum, combineType } = productInfoVO ?? {}
  const kinds = [productVO?.type, productInfoVO?.type]
  const attributes = isSeries ? mpAttributes?.[2] : []
  // The list also holds the series itself.
  const offered = (skus ?? [])
    .filter(
      ({ skuId, serialProductVO }) =>
        serialProductVO &&
        serialProductVO.typeOfProduct !== productTypes.series &&
        (!childMpId || sameId(skuId, childMpId)),
    )
    .map((row) => ({ ...none, ...withPromotionPrice(row, hermes) }))
  const specCombineList = (productVO?.typeOfProduct === productTypes.combined && rows?.[0]?.mpCombineGroup) || []
  return {
    spu: {
      ...none,
      ...stockOfParts(specCombineList),
      ...withPromotionPrice(rows?.[0] ?? settings.goods ?? {}, hermes),
      name,
      src,
      packagePrice,
      packageNum,
    },
    isSeries,
    specList: skuHelpers.getSpecList(attributes),
    specCombinationList: skuHelpers.getSpecCombinationList(offered, src, attributes),
    specMaterialList: skuHelpers.getSpecMaterialList(
      kinds.includes(goodsKinds.dish) ? productVO?.mpChargingGroupList : [],
    ),
    specCombineList,
    combineType: combineType ?? 0,
    canAreaNotSale: !!isUnsold,
    businessType: businessTypeOf(...kinds),
    storeId: productVO?.storeId,
  }
}
