/*
 * Returns the price and stock of products, variants and sets, and tells whether a product can be
 * delivered to an area. Each requested id is looked up, combined with a promotion if one applies,
 * and turned into a row by `priceAndStockRow`, which adds the fields for sets and points prices
 * where they are needed. The alternative responses then remove or change fields of finished rows,
 * so the app is also tried with sparser data.
 */
import { pricingMethods } from '@/api/codes/product'
import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import type { CombineItem, MpPriceStock } from '@/api/price'
import { toList, defineAlternatives, defineServices } from '../service'
import {
  canDeliver,
  commissionPercentOf,
  pointsPurchasesLeft,
  productAndSkuById,
  findGrouponSelling,
  isBoughtWithoutCart,
  pointsPriceOf,
  priceOf,
  sharingRewardOf,
  groupsOfProductSet,
  timeText,
  defaultPartsOfProductSet,
  toYuan,
  type Member,
  type Product,
  type SetPart,
  type Sku,
} from '../world'

type PriceQuery = Record<string, any>

/**
 * `id` is returned as requested, whether it names a product or a variant, so that the app can
 * match the row to its request.
 */
export function priceAndStockRow(
  id: unknown,
  sku: Sku,
  product: Product,
  query: PriceQuery,
  member?: Member,
): MpPriceStock {
  const price = priceOf(product, sku, query.areaCode, member, query.hermesId)
  const { sale, member: memberPrice, market, promotion, stock, canDeliver } = price
  const tags = promotion ? [{ tagName: promotion.title }] : []
  // A promotion that is announced but not yet running shows its price, but keeps the product out
  // of the cart.
  const isAnnounced = promotion?.status === hermesStatuses.announced
  const pointPriceVO =
    Number(query.pricingMethod) === pricingMethods.points ? pointsPriceFields(product, stock, member) : undefined
  // Without a promotion, the `hermes` fields are undefined. With 30 items left and a quota of 2,
  // `hermesStockNum` is 2, and without a quota it is 30. The reward is based on the points price's
  // amount, or else the promotion's price, or else the sale price. The fields of a set come after
  // `stockNum` and so replace it.
  return {
    mpId: Number(id),
    skuId: sku.id,
    storeId: product.storeId,
    salePriceWithTax: sale,
    memberPrice,
    marketPrice: market,
    hermesPrice: promotion?.price,
    hermesPriceTag: promotion?.tag,
    hermesId: promotion?.id,
    hermesType: promotion?.type,
    hermesSubType: promotion?.subType,
    hermesStatus: promotion?.status,
    hermesStartTime: promotion && timeText(promotion.startTime),
    hermesEndTime: promotion && timeText(promotion.endTime),
    hermesStockNum: promotion && Math.min(promotion.left, promotion.quota ?? Infinity),
    hermesTotalStockNum: promotion?.stock,
    limitRule: promotion && Number(promotion.quota === undefined || !!promotion.sellsMore),
    stockNum: stock,
    canAddCart: canDeliver && stock > 0 && !product.isOffSale && !isAnnounced && !isBoughtWithoutCart(promotion),
    optionTagList: tags,
    singleTagList: tags,
    commissionRate: commissionPercentOf(product),
    rewardsValue: toYuan(sharingRewardOf(product, pointPriceVO?.amount ?? promotion?.price ?? sale)) || undefined,
    ...(product.set && productSetFields(product, query.areaCode)),
    pointPriceVO,
  }
}

/**
 * Gives no fields for a product without a points price.
 */
function pointsPriceFields(product: Product, totalNum: number, member?: Member) {
  const price = pointsPriceOf(product)
  return (
    price && {
      point: price.point,
      amount: price.amount,
      totalNum,
      exchangeNum: pointsPurchasesLeft(product, member?.id),
    }
  )
}

/** Returns the fields about the parts of a set. The number of sets in stock depends on the part that runs out first. */
function productSetFields(product: Product, areaCode: unknown): Partial<MpPriceStock> {
  const groups = groupsOfProductSet(product, areaCode)
  // The group is found by comparing variant objects, not ids. The default parts must therefore
  // hold the same objects as the groups, or else no group is found and this throws.
  const productSetPartRow = ({ product: { name }, sku, num, extra, stock }: SetPart): CombineItem => ({
    subMpId: sku.id,
    subNum: num,
    combineGroupId: groups.find(({ items }) => items.some((item) => item.sku === sku))!.id,
    stockNum: stock,
    subAddPrice: extra,
    mainPictureUrl: sku.picture,
    chineseName: name,
  })
  // The stock of the set comes from these default parts alone: stocks of 8 and 3 give 3.
  const parts = defaultPartsOfProductSet(product, areaCode)
  return {
    mpCombineGroup: groups.map(({ id, name, pick, items }) => ({
      id,
      groupName: name,
      selectNum: pick,
      mpCombineList: items.map(productSetPartRow),
    })),
    checkedCombine: parts.map(productSetPartRow),
    stockNum: Math.min(...parts.map(({ stock }) => stock)),
  }
}

/**
 * Returns price and stock for each id. The id of a product gets the price of its first variant, the id of a variant its
 * own.
 */
function priceAndStockRows(query: PriceQuery, member?: Member): MpPriceStock[] {
  // Only an explicit 0 asks for group prices. If the field is missing or 1, no group promotion is
  // looked up.
  const isForGroups = query.ignoreCommunityGroupon !== undefined && !Number(query.ignoreCommunityGroupon)
  return toList(query.ids).flatMap((id) => {
    // An unknown id gets no row, so the response can be shorter than the list of ids.
    const { product, sku } = productAndSkuById(id) ?? {}
    if (!product) return []
    // A promotion named in the request takes precedence over a group promotion that is looked up.
    const hermesId = query.hermesId ?? (isForGroups ? findGrouponSelling(product.id)?.id : undefined)
    return priceAndStockRow(id, sku ?? product.skus[0], product, { ...query, hermesId }, member)
  })
}

/**
 * Turns the prices of sets into an alternative response, without fields that follow from others, such as the stock of a
 * set whose parts are fixed.
 */
function omitProductSetFields({ data }: { data: MpPriceStock[] }) {
  for (const row of data) {
    const { mpCombineGroup: groups = [], checkedCombine } = row
    // The default parts are separate row objects, even where they repeat a part of a group, so
    // both lists have to be changed.
    const parts = [...groups!.flatMap(({ mpCombineList = [] }) => mpCombineList), ...(checkedCombine ?? [])]
    // A set is fixed if each group requires all of its items. This is also true of a product
    // without groups, so the next line checks for parts as well, and a plain product keeps its
    // stock.
    const isFixed = groups!.every(({ selectNum, mpCombineList }) => selectNum === mpCombineList?.length)
    if (parts.length && isFixed) delete row.stockNum
    // Has to be worked out before the loop, which deletes stock numbers or turns them into text.
    const areAllInStock = parts.every(({ stockNum }) => stockNum)
    for (const part of parts) {
      if (part.stockNum! > 99) Object.assign(part, { stockNum: '99+' })
      // If the shopper can choose and all parts are in stock, their numbers are left out. If one
      // part is sold out, the numbers stay, since they show which one it is.
      if (areAllInStock && !isFixed) delete part.stockNum
      if (part.subNum === 1) delete part.subNum
      delete part.combineGroupId
    }
  }
}

export const alternatives = defineAlternatives({
  'GET /social-web/frontapi/searchresult/mp/pricestock/list'(response, { query }) {
    omitProductSetFields(response)
    // A stock that was deleted above stays missing, because undefined is not greater than 99.
    for (const row of response.data) if (row.stockNum > 99) row.stockNum = '99+'
    for (const row of response.data) {
      row.hermesPrice ??= 0 // 0 means no promotion
      row.pointPriceVO ??= { point: 777, amount: 0 } // used only in the points mall
    }
    // For bargains, a real service may leave out `skuId`, since the shopper chooses the variant.
    if (toList(query.hermesTypeList).includes(String(HermesType.bargain)))
      for (const row of response.data) delete row.skuId
  },
  'POST /social-web/frontapi/searchresult/mp/pricestock/list': omitProductSetFields,
})

export default defineServices({
  'GET /social-web/frontapi/searchresult/mp/pricestock/list': ({ query, member }) => priceAndStockRows(query, member),
  'POST /social-web/frontapi/searchresult/mp/pricestock/list': ({ body, member }) => priceAndStockRows(body, member),
  'GET /back-product-web/frontapi/product/salearea/get': ({ query }) => {
    const product = productAndSkuById(query.mpId)?.product
    // An unknown product gives false, the same as one that can be delivered.
    return { canAreaNotSale: !!product && !canDeliver(product, query.areaCode) }
  },
})
