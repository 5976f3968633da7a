/*
 * Answers two GET routes from the product data in `world`: one returns the full record of a
 * product, the other the SKU rows for a list of ids. Both handlers build option codes with
 * `valueCode`, so a page can match a chosen value to the SKU that has it. Prices and stock of the
 * SKU rows come from `priceStock`, which gets the area and the member of the call. `goodsRow` is
 * exported separately and takes its price straight from the product, without area or member.
 */
import type { ProductInfo, ProductSku } from '@/api/product'
import type { SearchGoods } from '@/api/search'
import { listOf, refuse, services, type Call } from '../service'
import { categories, goodsOf, storeOf, type Product } from '../world'
import { priceStock } from './price'

/** 0 plain, 3 a series whose SKUs are chosen by their options. */
const kindOf = ({ options }: Product) => (options.length ? 3 : 0)

/** What a list shows before the price of the area has come. */
export function goodsRow(product: Product): SearchGoods & { parentId: number; typeOfProduct: number } {
  // The `!` relies on each product naming an existing store. Likewise, the product needs at least
  // one SKU, because the price of the first one is read without a check.
  const store = storeOf(product.storeId)!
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

function skuList({ query: { ids, areaCode }, member }: Call): ProductSku[] {
  // An id without a product yields an empty array, which `flatMap` drops, so one unknown id
  // doesn't fail the whole request. A product with four SKUs adds four rows.
  return listOf(ids).flatMap((id) => {
    const product = goodsOf(id)?.product
    if (!product) return []
    // `sku.values` runs parallel to `product.options`: the value at place 1 belongs to the option
    // at place 1. Reordering either list alone would give SKUs the wrong codes.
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

function description({ name, sellingPoints, pictures }: Product) {
  // The pictures start from the second and wrap around. With three pictures, the first three
  // selling points get pictures 1, 2 and 0; with a single picture, each gets picture 0.
  const blocks = sellingPoints.map(
    (point, place) => `<h3>${point}</h3><p><img src="${pictures[(place + 1) % pictures.length]}" alt="${point}"></p>`,
  )
  return `<p>${name}</p>${blocks.join('')}<p>图片仅供参考，请以收到的实物为准。</p>`
}

function productInfo({ query }: Call): ProductInfo {
  const product = goodsOf(query.mpId)?.product
  // Unlike the SKU list, which skips unknown ids, a request for one unknown product is refused.
  if (!product) throw refuse('商品不存在或已下架')
  const { name, brand, options, sellingPoints, pictures, categoryIds } = product
  // The third category id must exist in `categories`, since its name is read below for the
  // parameters.
  const category = categories.find(({ id }) => id === categoryIds[2])!
  const parameters = { 品牌: brand, 类别: category.name, 商品编号: String(product.id), 发货时间: '24小时内' }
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

export default services({
  'GET /back-product-web2/frontapi/product/get': productInfo,
  'GET /social-web/frontapi/searchresult/mp/polymerization': skuList,
})
