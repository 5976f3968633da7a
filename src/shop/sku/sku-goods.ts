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
import { isOutsideSaleArea, type ProductPlace } from '@/shop/product/product-promotion'
import { priceQueryFor } from '@/store/shop'
import { logUnlessRefused } from '@/utils/failures'
import { withPromotionPrice } from '@/utils/goods-price'
import { sameId } from '@/utils/same-id'
import { skuHelpers, knownStocksOf } from './sku-helpers'

export type SkuType = 'cart' | 'detail' | 'detailCart' | 'select' | 'confirm' | 'silence'

/** Settings with which the add-to-cart sheet is opened. */
export interface SkuSettings {
  mpId?: Id
  /** Id of the variant that is chosen when the sheet opens. */
  skuId?: Id
  /** Id of the only variant that is offered. If missing, all variants are offered. */
  childMpId?: Id
  /**
   * Purpose of the sheet.
   * - `cart`: buy the product or add it to the cart
   * - `detail`: the same, with the delivery address
   * - `detailCart`: only add the product to the cart
   * - `select`, `confirm`: only return the shopper's choice
   * - `silence`: add one piece without showing the sheet
   */
  type?: SkuType
  /** Promotion in which the page offers the product. */
  hermes?: HermesContext
  /** `SearchPageType.points` if the product is paid with points. */
  pageType?: Id
  /** Id of the live room in which the shopper sees the product. */
  liveId?: Id
  stepperMin?: Id
  stepperMax?: Id
  stepperExtraText?: string
  materialIds?: Id[]
  combineIds?: Id[]
  /** Data of the product that the page already knows. The sheet shows them until its own data have loaded. */
  goods?: KnownGoods
  canAddCart?: boolean
  canAreaNotSale?: boolean | number
  /** Groups of options, such as colours and sizes. Needed only without `mpId`. */
  specList?: SpecGroup[]
  /** Variants of the product. Needed only without `mpId`. */
  specCombinationList?: SpecCombination[]
  /** Extras that can be added to the product. Needed only without `mpId`. */
  specMaterialList?: SpecMaterialGroup[]
  /** Parts of a combined product. Needed only without `mpId`. */
  specCombineList?: CombineGroup[]
  /**
   * Kind of combined product. 0 means that the parts are fixed, 1 that the shopper chooses them. Needed only without
   * `mpId`.
   */
  combineType?: Id
}

/** Everything that the shopper can choose for a product, with prices and stock. */
export interface SkuGoods {
  /** The product itself, with its price, stock, name and picture. */
  spu: KnownGoods
  /** Whether the product is a series: a product with variants, of which the shopper buys one. */
  isSeries: boolean
  specList: SpecGroup[]
  specCombinationList: SpecCombination[]
  specMaterialList: SpecMaterialGroup[]
  specCombineList: CombineGroup[]
  /** Kind of combined product. 0 means that the parts are fixed, 1 that the shopper chooses them. */
  combineType: number
  canAreaNotSale: boolean
  /** Kind of purchase if no promotion applies, from `businessTypes`. */
  businessType: number
  /** Id of the store that sells the product. */
  storeId?: Id
}

export const isPointsPage = ({ pageType }: SkuSettings) => Number(pageType) === SearchPageType.points

/** Kinds of goods for which no parcel is sent, such as services at a store. */
const serviceTypes = new Set<number>([goodsKinds.giftCard, goodsKinds.service, goodsKinds.otherService])
/**
 * Returns the kind of purchase for these kinds of goods if no promotion applies. The result is one of `businessTypes`.
 */
export const businessTypeOf = (...types: (number | undefined)[]) =>
  types.some((type = 0) => serviceTypes.has(type)) ? businessTypes.service : businessTypes.alone

/**
 * Returns the stock of a combined product, which is the stock of its scarcest part. The result is an empty object if no
 * part's stock is known.
 */
function stockOfParts(groups: CombineGroup[]) {
  const stocks = knownStocksOf(groups.flatMap(({ mpCombineList = [] }) => mpCombineList))
  return stocks.length ? { stockNum: Math.min(...stocks) } : {}
}

/** Returns the data of the product that the caller has passed to the sheet. */
export function goodsInSettings({ goods: passedGoods = {}, ...given }: SkuSettings): SkuGoods {
  const goods = withPromotionPrice(passedGoods, given.hermes)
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

const priceDefaults = { stockNum: 0, canAddCart: false }

/** Loads everything that the shopper can choose for a product, with the prices and the stock for `place`. */
export async function loadSkuGoods(mpId: Id, settings: SkuSettings, place: ProductPlace): Promise<SkuGoods> {
  const { childMpId, hermes } = settings
  const hermesId = hermes?.hermesId
  const priceQuery = {
    ...priceQueryFor({ isPoints: isPointsPage(settings), place }),
    ids: [mpId],
    childMpId,
    hermesId,
  }
  const [{ data: product }, { data: rows }] = await Promise.all([
    getProductInfo({ mpId, type: productParts.choice, childMpId, needChargingStock: 1 }),
    searchResultMpPriceStockList({
      ...priceQuery,
      hermesTypeList: hermes?.hermesType ? [Number(hermes.hermesType)] : [],
    }),
  ])
  if (!product) {
    throw { message: '商品不存在或已下架' }
  }
  const { productVO, productInfoVO, mpAttributes, merchantProdMediaList } = product
  const isSeries = productVO?.typeOfProduct === productTypes.series
  const { priceType: _, ...skuQuery } = priceQuery
  const [isOutside, { data: skus }] = await Promise.all([
    // Treats the product as available in this place if the request fails.
    isOutsideSaleArea(place, { mpId, storeId: productVO?.storeId }, hermes).catch((error) =>
      logUnlessRefused('sale area', error),
    ),
    isSeries ? getProductSkuList(skuQuery) : { data: [] },
  ])

  const src = merchantProdMediaList?.find(({ type }) => !type)?.pictureUrl
  const { chineseName: name, packagePrice, packageNum, combineType } = productInfoVO ?? {}
  const kinds = [productVO?.type, productInfoVO?.type]
  const attributes = isSeries ? mpAttributes?.[2] : []
  // Leaves out the series itself, since the response contains it in addition to its variants.
  const variants = (skus ?? [])
    .filter(
      ({ skuId, serialProductVO }) =>
        serialProductVO &&
        serialProductVO.typeOfProduct !== productTypes.series &&
        (!childMpId || sameId(skuId, childMpId)),
    )
    .map((row) => ({ ...priceDefaults, ...withPromotionPrice(row, hermes) }))
  const specCombineList = (productVO?.typeOfProduct === productTypes.combined && rows?.[0]?.mpCombineGroup) || []
  return {
    spu: {
      ...priceDefaults,
      ...stockOfParts(specCombineList),
      ...withPromotionPrice(rows?.[0] ?? settings.goods ?? {}, hermes),
      name,
      src,
      packagePrice,
      packageNum,
    },
    isSeries,
    specList: skuHelpers.getSpecList(attributes),
    specCombinationList: skuHelpers.getSpecCombinationList(variants, src, attributes),
    specMaterialList: skuHelpers.getSpecMaterialList(
      kinds.includes(goodsKinds.dish) ? productVO?.mpChargingGroupList : [],
    ),
    specCombineList,
    combineType: combineType ?? 0,
    canAreaNotSale: !!isOutside,
    businessType: businessTypeOf(...kinds),
    storeId: productVO?.storeId,
  }
}
