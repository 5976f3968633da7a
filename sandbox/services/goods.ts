/*
 * Serves the shop's goods: search, recommendations, adverts, product pages, and prices with stock.
 * Lists deliver rows with a provisional price, and the app asks for the price of the area
 * separately, by the ids in those rows. Requests may name a product or a single SKU; `goodsOf`
 * resolves both. Search and recommendations share `findGoods`, so filters behave alike in both.
 */
import type { MpPriceStock } from '@/api/price'
import type { ProductInfo, ProductSku } from '@/api/product'
import type { AdInfo, SearchGoods, SearchResult, SortOption } from '@/api/search'
import { listOf, pageOf, refuse, services, type Call } from '../service'
import {
  adverts,
  categories,
  goodsOf,
  hotWords,
  pointsPriceOf,
  priceOf,
  products,
  storeOf,
  storeProducts,
  timeText,
  type Member,
  type Product,
  type Sku,
} from '../world'

/** 0 plain, 3 a series whose SKUs are chosen by their options. */
const kindOf = ({ options }: Product) => (options.length ? 3 : 0)

/** What a list shows before the price of the area has come. */
export function goodsRow(product: Product): SearchGoods & { parentId: number; typeOfProduct: number } {
  // Relies on every product naming an existing store.
  const store = storeOf(product.storeId)!
  // The price is the list price of the first SKU, the same one that `priceList` uses when a
  // product id is requested. The category is the third entry of `categoryIds`, so products need at
  // least three.
  return {
    mpId: product.id,
    parentId: product.id,
    typeOfProduct: kindOf(product),
    mpName: product.name,
    picUrl: product.pictures[0],
    price: product.skus[0].price,
    storeId: store.id,
    storeName: store.name,
    storeLogoUrl: store.logo,
    channelCode: store.channelCode,
    volume4sale: product.monthlySales,
    categoryId: product.categoryIds[2],
  }
}

/**
 * Combines price, promotion and stock of one SKU. `id` is the id that was asked for and returns as
 * `mpId`, so that the app can match the answer to its row; it may be a product's id, while `skuId`
 * names the SKU actually priced. Without a promotion, all fields starting with `hermes` are
 * undefined. If the area can't be delivered to, a stock of 8 is reported as 0 and the goods can't
 * be put in the cart.
 */
function priceStock(id: unknown, sku: Sku, product: Product, areaCode: unknown, member?: Member): MpPriceStock {
  const { sale, member: memberPrice, market, promotion, stock, canDeliver } = priceOf(product, sku, areaCode, member)
  const tags = promotion ? [{ tagName: promotion.title }] : []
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
    hermesStatus: promotion && 4,
    hermesStartTime: promotion && timeText(promotion.startTime),
    hermesEndTime: promotion && timeText(promotion.endTime),
    hermesStockNum: promotion?.left,
    hermesTotalStockNum: promotion?.stock,
    stockNum: canDeliver ? stock : 0,
    canAddCart: canDeliver && stock > 0,
    optionTagList: tags,
    singleTagList: tags,
  }
}

/** A product is priced by its first SKU, a SKU by itself. */
function priceList({ ids, areaCode, pricingMethod }: Record<string, any>, member?: Member): MpPriceStock[] {
  // Unknown ids are dropped, so the result may be shorter than the request and has to be matched
  // by `mpId`, not by position.
  return listOf(ids).flatMap((id) => {
    const { product, sku } = goodsOf(id) ?? {}
    if (!product) return []
    const price = priceStock(id, sku ?? product.skus[0], product, areaCode, member)
    // Method 2 adds the price in points. The conversion accepts both the text of a query and a
    // number in a body, since GET and POST share this function.
    return Number(pricingMethod) === 2 ? { ...price, pointPriceVO: pointsPriceOf(product) } : price
  })
}

function skuList({ query: { ids, areaCode }, member }: Call): ProductSku[] {
  // Each id is expanded to all SKUs of its product, so the id of one SKU also brings its siblings.
  // Two ids of the same product yield its SKUs twice.
  return listOf(ids).flatMap((id) => {
    const product = goodsOf(id)?.product
    if (!product) return []
    // `sku.values` runs parallel to `product.options`: the value at each place belongs to the
    // option at the same place. If option 5 offers 红 and 蓝, a SKU in 蓝 gets the code "5-1".
    return product.skus.map((sku) => ({
      ...priceStock(sku.id, sku, product, areaCode, member),
      serialProductVO: {
        typeOfProduct: product.options.length ? 2 : 0,
        merchantProductId: sku.id,
        serialAttrList: product.options.map(({ id, values }, place) => ({
          attNameId: id,
          attValue: sku.values[place],
          attValueVCode: valueCode(id, values.indexOf(sku.values[place])),
        })),
        merchantProdMedia: { pictureUrl: sku.picture },
      },
    }))
  })
}

/** SKUs and what can be chosen meet in these codes. */
const valueCode = (optionId: number, place: number) => `${optionId}-${place}`

/**
 * Pairs each selling point with a picture, starting from the second, as the first is the main
 * picture. With three pictures, the points 0, 1 and 2 get the pictures 1, 2 and 0; the remainder
 * lets the points outnumber the pictures.
 */
function description({ name, sellingPoints, pictures }: Product) {
  const blocks = sellingPoints.map(
    (point, place) => `<h3>${point}</h3><p><img src="${pictures[(place + 1) % pictures.length]}" alt="${point}"></p>`,
  )
  return `<p>${name}</p>${blocks.join('')}<p>图片仅供参考，请以收到的实物为准。</p>`
}

function productInfo({ query }: Call): ProductInfo {
  // The page is that of the whole product, even if `mpId` names one of its SKUs.
  const product = goodsOf(query.mpId)?.product
  if (!product) throw refuse('商品不存在或已下架')
  const { name, brand, options, sellingPoints, pictures, categoryIds } = product
  const category = categories.find(({ id }) => id === categoryIds[2])!
  // The order of these keys is the order in which the parameters are sent.
  const parameters = { 品牌: brand, 类别: category.name, 商品编号: String(product.id), 发货时间: '24小时内' }
  // The positions in `mpAttributes` carry meaning: place 1 holds the parameters and place 2 the
  // options to choose from, so the `null` at place 0 must stay. `selectValues` is JSON text inside
  // the response, not an array. The codes of the options come from `valueCode`, as in `skuList`;
  // if the two differed, a choice wouldn't lead to its SKU.
  return {
    productVO: {
      typeOfProduct: kindOf(product),
      canSale: true,
      storeId: product.storeId,
      merchantProductId: product.id,
    },
    productInfoVO: {
      chineseName: name,
      shareDesc: sellingPoints.join('，'),
      sellingPoints: JSON.stringify(sellingPoints),
    },
    mpAttributes: [
      null,
      Object.entries(parameters).map(([attValue, value]) => ({ attValue, selectValues: JSON.stringify([{ value }]) })),
      options.map(({ id, name, values }) => ({
        attNameId: id,
        attValue: name,
        selectValues: JSON.stringify(values.map((value, place) => ({ value, code: valueCode(id, place) }))),
      })),
    ],
    merchantProdSecurityList: [
      { title: '正品保障', contentPlain: '所有商品均为正品，假一赔十。' },
      { title: '七天无理由', contentPlain: '签收后七天内，商品完好可无理由退货。' },
      { title: '极速退款', contentPlain: '退货寄出后，退款最快当天到账。' },
    ],
    describeList: [{ type: 0, content: description(product) }],
    merchantProdAftersaleInVO: { content: '<p>签收后如有任何问题，请在订单详情中申请售后。</p>' },
    merchantProdMediaList: pictures.map((pictureUrl, place) => ({ type: 0, pictureUrl, isMainPicture: place ? 0 : 1 })),
    superscriptVO: [],
  }
}

/**
 * The codes 13 and 14 have a comparison in `sortings`. Code 10 has none, which leaves the goods in
 * their existing order.
 */
const sortByList: SortOption[] = [
  { sortTypeCode: '10', sortTypeShort: '综合', sortTypeDesc: '综合排序' },
  { sortTypeCode: '14', sortTypeShort: '价格升序', sortTypeDesc: '价格从低到高' },
  { sortTypeCode: '13', sortTypeShort: '价格降序', sortTypeDesc: '价格从高到低' },
]

const bySales = (a: Product, b: Product) => b.monthlySales - a.monthlySales
/**
 * Prices are compared by the list price of the first SKU, without promotions or the area. Two
 * further keys sort by sales, though `sortByList` doesn't offer them.
 */
const sortings: Record<string, (a: Product, b: Product) => number> = {
  '13': (a, b) => b.skus[0].price - a.skus[0].price,
  '14': (a, b) => a.skus[0].price - b.skus[0].price,
  '15': bySales,
  volume4sale_desc: bySales,
}

/** The default is the order of the shelf. */
export const sortGoods = (goods: Product[], sortType: unknown) =>
  sortings[String(sortType)] ? goods.toSorted(sortings[String(sortType)]) : goods

/**
 * The texts searched are the name, the selling points and the names of the product's categories.
 * They are in lower case, as are the words of the keyword; both sides must stay so for matches to
 * ignore case.
 */
const wordsOf = ({ name, categoryIds, sellingPoints }: Product) =>
  [name, ...sellingPoints, ...categories.filter(({ id }) => categoryIds.includes(id)).map(({ name }) => name)]
    .join(' ')
    .toLowerCase()

/** Every word of the keyword stands somewhere in the goods' texts. */
export function findGoods(asked: Record<string, any>) {
  // All filters are optional and combine: a product has to pass each one that is set. The values
  // may arrive as text, hence the conversions to numbers before comparing.
  const { keyword = '', navCategoryIds, storeId, mpIds, sortType, is_point_mp: forPoints } = asked
  // " Red  Box" becomes "red" and "box". Splitting an empty keyword gives one empty string, which
  // `filter` removes, so no words are left.
  const words = String(keyword).toLowerCase().split(/\s+/).filter(Boolean)
  const inCategories = listOf(navCategoryIds).map(Number)
  const wanted = listOf(mpIds).map(Number)
  const found = (storeId ? storeProducts(Number(storeId)) : products).filter((product) => {
    // One shared category is enough, at any level of the product's categories.
    if (inCategories.length && !product.categoryIds.some((id) => inCategories.includes(id))) return false
    if (wanted.length && !wanted.includes(product.id)) return false
    // A missing value converts to NaN and "0" to 0; both leave the filter off.
    if (Number(forPoints) && !pointsPriceOf(product)) return false
    // The texts are put together only if there is a keyword. Without words, `every` is true and
    // the product stays.
    const text = words.length ? wordsOf(product) : ''
    return words.every((word) => text.includes(word))
  })
  return sortGoods(found, sortType)
}

/** Goods from the shelves of those that the shopper looks at, then what sells best. */
function recommended(asked: Record<string, any>) {
  const seen = listOf(asked.mpIds).flatMap((id) => goodsOf(id)?.product ?? [])
  // Counts the categories shared with the most similar product seen. Categories 1, 11, 111 against
  // 1, 11, 112 give 2. The 0 is the result if nothing has been seen; without it, `Math.max` would
  // return -Infinity.
  const likeness = ({ categoryIds }: Product) =>
    Math.max(0, ...seen.map((product) => categoryIds.filter((id) => product.categoryIds.includes(id)).length))
  // Only the points filter is passed on: with `mpIds`, `findGoods` would return just the seen
  // products, which are then removed. Goods of equal likeness are ordered by sales, so with
  // nothing seen the whole list is.
  return findGoods({ is_point_mp: asked.is_point_mp })
    .filter((product) => !seen.includes(product))
    .toSorted((a, b) => likeness(b) - likeness(a) || bySales(a, b))
}

export default services({
  'GET /search/frontapi/search/list': ({ query }): SearchResult => {
    const { rows, total } = pageOf(findGoods(query), query)
    // Only a search without any match gets suggestions, the ten best-selling products. A page past
    // the end of a successful search stays empty, as `total` isn't 0.
    const suggestions = total ? undefined : products.toSorted(bySales).slice(0, 10).map(goodsRow)
    return { productList: rows.map(goodsRow), totalCount: total, sortByList, zeroRecommendResult: suggestions }
  },
  'GET /search/frontapi/hotWord/list': () => ({
    searchHotWordList: hotWords.map((keyword) => ({ keyword })),
  }),
  'GET /search/rest/searchHotWord': () => hotWords.map((name) => ({ name, linkType: 1 })),
  'GET /search/frontapi/recommend/mp/list': ({ query }) => {
    const { rows, total } = pageOf(recommended(query), query)
    return { dataList: rows.map(goodsRow), totalCount: total }
  },

  'GET /search/ad/search': ({ query }): { adInfos: AdInfo[] } => {
    // A parameter that is given must equal the advert's value. If it is missing, only adverts
    // without such a value match, so an advert for one category doesn't show up in a request that
    // names none.
    const isAsked = (wanted: unknown, value?: number) => (wanted ? Number(wanted) === value : !value)
    const found = adverts.filter(
      ({ space, id, categoryId }) =>
        space === Number(query.space) && isAsked(query.id, id) && isAsked(query.categoryId, categoryId),
    )
    return {
      adInfos: found.map(({ style, pictures }) => ({
        style,
        adMaterialList: pictures.map((picture) => ({ type: 1, material_content: { picture } })),
      })),
    }
  },

  'GET /social-web/frontapi/searchresult/mp/pricestock/list': ({ query, member }) => priceList(query, member),
  'POST /social-web/frontapi/searchresult/mp/pricestock/list': ({ body, member }) => priceList(body, member),
  'GET /back-product-web2/frontapi/product/get': productInfo,
  'GET /social-web/frontapi/searchresult/mp/polymerization': skuList,
})
