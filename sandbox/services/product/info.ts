import { mediaTypes, productTypes } from '@/api/codes/product'
import { HermesType } from '@/api/codes/promotion'
import type { ProductInfo, ProductMedium, ProductSku } from '@/api/product'
import type { SearchGoods } from '@/api/search'
import { cornerLabelUrl } from '../../pictures/picture-urls'
import { toList, defineAlternatives, defineServices, type Call } from '../../service'
import {
  categories,
  ingredientGroupsOf,
  productAndSkuById,
  isPrepaidCard,
  seededRandom,
  madeToOrderReadyTimeOf,
  monthlySalesForPointsOf,
  preSaleTerms,
  products,
  productById,
  promotionOf,
  storeById,
  timeText,
  type Product,
} from '../../world'
import { priceAndStockRow } from '../price'

export function productTypeOf({ options, set }: Product) {
  if (set) return productTypes.combined
  return options.length ? productTypes.series : productTypes.plain
}

/** Returns a product as lists show it before the price for the shopper's area has loaded. */
export function goodsRow(product: Product): SearchGoods & { parentId: number; typeOfProduct: number } {
  const store = storeById(product.storeId)!
  return {
    mpId: product.id,
    parentId: product.id,
    typeOfProduct: productTypeOf(product),
    mpName: product.name,
    picUrl: product.pictures[0],
    price: product.skus[0].price,
    storeId: store.id,
    storeName: store.name,
    storeLogoUrl: store.logo,
    channelCode: store.channelCode,
    volume4sale: 12 * product.monthlySales, // sales since the shop opened a year ago
    categoryId: product.categoryIds[0],
  }
}

/** Returns the variants of each product that has options. The product itself comes before them. */
function variantRows({ query, member }: Call): ProductSku[] {
  return toList(query.ids).flatMap((id) => {
    const product = productAndSkuById(id)?.product
    if (!product?.options.length) return []
    const wanted = product.skus.filter((sku) => !query.childMpId || sku.id === Number(query.childMpId))
    const series: ProductSku = {
      ...priceAndStockRow(product.id, product.skus[0], product, query, member),
      skuId: product.id,
      serialProductVO: { typeOfProduct: productTypes.series, merchantProductId: product.id, serialAttrList: [] },
    }
    const skus = wanted.map((sku) => ({
      ...priceAndStockRow(sku.id, sku, product, query, member),
      skuId: sku.id,
      serialProductVO: {
        typeOfProduct: productTypes.variant,
        merchantProductId: sku.id,
        serialAttrList: product.options.map(({ id, values }, index) => ({
          attNameId: id,
          attValue: sku.values[index],
          attValueVCode: optionValueCode(id, values.indexOf(sku.values[index])),
        })),
        merchantProdMedia: { pictureUrl: sku.picture },
        packagePrice: product.packagePrice,
        packageNum: product.packagePrice && 1,
      },
    }))
    return [series, ...skus]
  })
}

/** Returns the film and the pictures of a product. The first picture is shown until the film plays. */
function mediaOf({ film, pictures }: Product): ProductMedium[] {
  const images = pictures.map((pictureUrl, index) => ({
    type: mediaTypes.picture,
    pictureUrl,
    isMainPicture: index ? 0 : 1,
  }))
  return film
    ? [{ type: mediaTypes.film, pictureUrl: pictures[0], videoUrl: film, isMainPicture: 0 }, ...images]
    : images
}

/**
 * Returns the barcode of a variant, or of a product. It has 13 digits: 69 for China, the last ten digits of the id and
 * a check digit.
 */
export function barcodeOf({ id }: { id: number }) {
  const digits = `69${String(id).slice(-10)}`
  const sum = [...digits].reduce((total, digit, index) => total + Number(digit) * (index % 2 ? 3 : 1), 0)
  return digits + ((10 - (sum % 10)) % 10)
}

/** Returns the code of a value that can be chosen, such as a colour. Variants name their values by the same codes. */
const optionValueCode = (optionId: number, index: number) => `${optionId}-${index}`

function descriptionHtml({ name, sellingPoints, pictures }: Product) {
  const blocks = sellingPoints.map(
    (point, index) => `<h3>${point}</h3><p><img src="${pictures[(index + 1) % pictures.length]}" alt="${point}"></p>`,
  )
  return `<p>${name}</p>${blocks.join('')}<p>图片仅供参考，请以收到的实物为准。</p>`
}

const bestSellers = new Set(products.toSorted((a, b) => b.monthlySales - a.monthlySales).slice(0, 6))

/** Returns the label for the top left corner of the product's picture, or `undefined` for most products. */
export function cornerLabelUrlOf(product: Product) {
  if (bestSellers.has(product)) return cornerLabelUrl('爆款', '#f0140a')
  return seededRandom('new', product.id) < 0.07 || !product.commentNum ? cornerLabelUrl('新品', '#ff8a00') : undefined
}

function shippingTimeText(product: Product) {
  if (product.madeWithin) return `下单后${product.madeWithin}天内`
  const promotion = promotionOf(product)
  if (promotion?.type !== HermesType.preSale) return '24小时内'
  const terms = preSaleTerms(promotion, 0)
  return 'deliveryTime' in terms
    ? `${timeText(terms.deliveryTime).slice(0, 10)}前`
    : `付尾款后${terms.deliveryOfAfterPaymentDay}天内`
}

/** Returns the requested parts of a product's record. `type` names them by their position in `info`, counted from 1. */
function productInfo({ query }: Call): ProductInfo | undefined {
  const product = productAndSkuById(query.mpId)?.product
  if (!product) return
  const { name, brand, options, sellingPoints, categoryIds } = product
  const store = storeById(product.storeId)!
  const category = categories.find(({ id }) => id === categoryIds[2])!
  const mark = cornerLabelUrlOf(product)
  const parameters = {
    品牌: brand,
    类别: category.name,
    商品编号: String(product.id),
    发货时间: shippingTimeText(product),
  }
  const info: ProductInfo = {
    productVO: {
      typeOfProduct: productTypeOf(product),
      canSale: !product.isOffSale,
      storeId: store.id,
      merchantProductId: product.id,
      mpChargingGroupList: ingredientGroupsOf(product).map(({ id, name, most, items }) => ({
        id,
        groupName: name,
        selectNum: most,
        mpChargings: items.map((extra) => ({
          id: extra.id,
          storeMpId: extra.id,
          chargingName: extra.name,
          chargingPrice: extra.price,
          actualVirtualAvailableStockNum: extra.stock,
        })),
      })),
    },
    productInfoVO: {
      chineseName: name,
      type: product.kind ?? 0,
      combineType: product.set && Number(product.set.isChosen),
      packagePrice: product.packagePrice,
      packageNum: product.packagePrice && 1,
      shareDesc: sellingPoints.join('，'),
      sellingPoints: JSON.stringify(sellingPoints),
      preDeliveryDate: madeToOrderReadyTimeOf(product),
    },
    mpAttributes: [
      null,
      Object.entries(parameters).map(([attValue, value]) => ({ attValue, selectValues: JSON.stringify([{ value }]) })),
      options.map(({ id, name, values }) => ({
        attNameId: id,
        attValue: name,
        selectValues: JSON.stringify(values.map((value, index) => ({ value, code: optionValueCode(id, index) }))),
      })),
    ],
    merchantProdSecurityList: [
      { title: '正品保障', contentPlain: '所有商品均为正品，假一赔十。' },
      ...(isPrepaidCard(product)
        ? [{ title: '不支持退换', contentPlain: '电子卡售出后，卡密即时送达，不支持退换。' }]
        : [
            { title: '七天无理由', contentPlain: '签收后七天内，商品完好可无理由退货。' },
            { title: '极速退款', contentPlain: '退货寄出后，退款最快当天到账。' },
          ]),
    ],
    // Type 1 is the description for computers, type 0 the one for phones.
    describeList: [
      { type: 1, content: `<p>${name}</p>` },
      { type: 0, content: descriptionHtml(product) },
    ],
    merchantProdAftersaleInVO: { content: '<p>签收后如有任何问题，请在订单详情中申请售后。</p>' },
    merchantProdMediaList: mediaOf(product),
    superscriptVO: mark ? [{ displayType: 0, iconUrl: mark }] : [],
  }
  const requestedParts = toList(query.type).map(Number)
  return Object.fromEntries(Object.entries(info).filter((_, index) => requestedParts.includes(index + 1)))
}

export const alternatives = defineAlternatives({
  // A real service may leave out the stock of an available extra, and send a `selectNum` of 0 if all extras of a group
  // can be chosen together. The product's pictures may include those of its variants.
  'GET /back-product-web2/frontapi/product/get'({ data }: { data?: ProductInfo }, { query }) {
    const variants = new Set(productAndSkuById(query.mpId)?.product.skus.map(({ picture }) => picture))
    const media = data?.merchantProdMediaList
    for (const { pictureUrl } of media ?? []) variants.delete(pictureUrl!)
    media?.push(...[...variants].map((pictureUrl) => ({ type: mediaTypes.picture, pictureUrl, isMainPicture: 0 })))
    for (const group of data?.productVO?.mpChargingGroupList ?? []) {
      const { mpChargings = [] } = group
      if (group.selectNum! >= mpChargings.length) group.selectNum = 0
      for (const extra of mpChargings)
        if (extra.actualVirtualAvailableStockNum) delete extra.actualVirtualAvailableStockNum
    }
  },
  // A real service may leave out the `skuId` of the rows, since `mpId` names the variants, too. It may give all rows a
  // price in points, which is used only in the points mall.
  'GET /social-web/frontapi/searchresult/mp/polymerization'({ data }: { data: Partial<ProductSku>[] }) {
    for (const row of data) {
      delete row.skuId
      row.pointPriceVO ??= { point: 777, amount: 0 }
    }
  },
})

export default defineServices({
  'GET /back-product-web2/frontapi/product/get': productInfo,
  'GET /social-web/frontapi/searchresult/mp/polymerization': variantRows,
  'GET /search/frontapi/mp/salenum/get': ({ query }) => ({
    dataList: toList(query.mpIds).flatMap((id) => {
      const product = productById(id)
      return product
        ? { saleNum: Number(query.is_point_mp) ? monthlySalesForPointsOf(product) : product.monthlySales }
        : []
    }),
  }),
})
