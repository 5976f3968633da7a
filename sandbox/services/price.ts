import { pricingMethods } from '@/api/codes/product'
import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import type { CombineItem, MpPriceStock } from '@/api/price'
import { listOf, defineAlternatives, services } from '../service'
import {
  canDeliver,
  commissionPercent,
  exchangesLeft,
  goodsOf,
  grouponWith,
  isBoughtWithoutCart,
  pointsPriceOf,
  priceOf,
  rewardOf,
  setGroupsOf,
  timeText,
  usualParts,
  toYuan,
  type Member,
  type Product,
  type SetPart,
  type Sku,
} from '../world'

type PriceQuery = Record<string, any>

export function priceStock(id: unknown, sku: Sku, product: Product, query: PriceQuery, member?: Member): MpPriceStock {
  const price = priceOf(product, sku, query.areaCode, member, query.hermesId)
  const { sale, member: memberPrice, market, promotion, stock, canDeliver } = price
  const tags = promotion ? [{ tagName: promotion.title }] : []
  const isAnnounced = promotion?.status === hermesStatuses.announced
  const pointPriceVO =
    Number(query.pricingMethod) === pricingMethods.points ? inPoints(product, stock, member) : undefined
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
    commissionRate: commissionPercent(product),
    rewardsValue: toYuan(rewardOf(product, pointPriceVO?.amount ?? promotion?.price ?? sale)) || undefined,
    ...(product.set && setFields(product, query.areaCode)),
    pointPriceVO,
  }
}

function inPoints(product: Product, totalNum: number, member?: Member) {
  const price = pointsPriceOf(product)
  return (
    price && { point: price.point, amount: price.amount, totalNum, exchangeNum: exchangesLeft(product, member?.id) }
  )
}

/** Returns the parts of a set. The set is in stock as often as its rarest part. */
function setFields(product: Product, areaCode: unknown): Partial<MpPriceStock> {
  const groups = setGroupsOf(product, areaCode)
  const combineItem = ({ product: { name }, sku, num, extra, stock }: SetPart): CombineItem => ({
    subMpId: sku.id,
    subNum: num,
    combineGroupId: groups.find(({ items }) => items.some((item) => item.sku === sku))!.id,
    stockNum: stock,
    subAddPrice: extra,
    mainPictureUrl: sku.picture,
    chineseName: name,
  })
  const parts = usualParts(product, areaCode)
  return {
    mpCombineGroup: groups.map(({ id, name, pick, items }) => ({
      id,
      groupName: name,
      selectNum: pick,
      mpCombineList: items.map(combineItem),
    })),
    checkedCombine: parts.map(combineItem),
    stockNum: Math.min(...parts.map(({ stock }) => stock)),
  }
}

/**
 * Returns price and stock for each id. The id of a product gets the price of its first variant, the id of a variant its
 * own.
 */
function priceList(query: PriceQuery, member?: Member): MpPriceStock[] {
  const isForGroups = query.ignoreCommunityGroupon !== undefined && !Number(query.ignoreCommunityGroupon)
  return listOf(query.ids).flatMap((id) => {
    const { product, sku } = goodsOf(id) ?? {}
    if (!product) return []
    const hermesId = query.hermesId ?? (isForGroups ? grouponWith(product.id)?.id : undefined)
    return priceStock(id, sku ?? product.skus[0], product, { ...query, hermesId }, member)
  })
}

/**
 * Turns the prices of sets into an alternative response. A part's stock of more than 99 pieces is sent as "99+", and
 * some fields are missing:
 * - the stock of a set whose parts are fixed, since it follows from the stock of the parts
 * - the stock of the parts, if the shopper chooses among them and all are in stock
 * - the number of pieces of a part, if it is 1
 * - the group of a part, since the part is listed in this group
 */
function leaveOutParts({ data }: { data: MpPriceStock[] }) {
  for (const row of data) {
    const { mpCombineGroup: groups = [], checkedCombine } = row
    const parts = [...groups!.flatMap(({ mpCombineList = [] }) => mpCombineList), ...(checkedCombine ?? [])]
    const isFixed = groups!.every(({ selectNum, mpCombineList }) => selectNum === mpCombineList?.length)
    if (parts.length && isFixed) delete row.stockNum
    const canAllBeHad = parts.every(({ stockNum }) => stockNum)
    for (const part of parts) {
      if (part.stockNum! > 99) Object.assign(part, { stockNum: '99+' })
      if (canAllBeHad && !isFixed) delete part.stockNum
      if (part.subNum === 1) delete part.subNum
      delete part.combineGroupId
    }
  }
}

export const alternatives = defineAlternatives({
  'GET /social-web/frontapi/searchresult/mp/pricestock/list'(response, { query }) {
    leaveOutParts(response)
    for (const row of response.data) if (row.stockNum > 99) row.stockNum = '99+'
    for (const row of response.data) {
      row.hermesPrice ??= 0 // 0: no promotion
      row.pointPriceVO ??= { point: 777, amount: 0 } // counts only in the points mall
    }
    // For bargains, `skuId` may be missing, since the shopper chooses the variant.
    if (listOf(query.hermesTypeList).includes(String(HermesType.bargain)))
      for (const row of response.data) delete row.skuId
  },
  'POST /social-web/frontapi/searchresult/mp/pricestock/list': leaveOutParts,
})

export default services({
  'GET /social-web/frontapi/searchresult/mp/pricestock/list': ({ query, member }) => priceList(query, member),
  'POST /social-web/frontapi/searchresult/mp/pricestock/list': ({ body, member }) => priceList(body, member),
  'GET /back-product-web/frontapi/product/salearea/get': ({ query }) => {
    const product = goodsOf(query.mpId)?.product
    return { canAreaNotSale: !!product && !canDeliver(product, query.areaCode) }
  },
})
