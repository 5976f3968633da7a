/*
 * Lists, counts and fills a member's cart. Cart lines store choices and amounts but no prices, so
 * the list works out prices, stock and delivery anew for the region of each request. Lines that
 * can't be delivered or are out of stock go to a separate list and don't count towards the total.
 * Adding goods makes the same checks before it changes anything, then raises the amount of a line
 * with the same choice or appends a new one.
 */
import type { CartInfo, CartItem, CartStore } from '@/api/cart'
import { chosenGoods, readChoice, type Choice, type ChosenGoods } from '../choice'
import { needsLogin, refuse, Refusal, services, type MemberCall } from '../service'
import {
  cartLines,
  cartOf,
  goodsOf,
  nextId,
  optionText,
  priceOf,
  storeOf,
  storeProducts,
  toCents,
  type CartLine,
  type Member,
  type Product,
  type Sku,
} from '../world'
import { barcodeOf } from './product/info'

/** Nothing when a part of it is no longer sold. */
function contentsOf(product: Product, sku: Sku, line: CartLine, areaCode: unknown) {
  try {
    return chosenGoods(product, sku, line, areaCode)
  } catch (error) {
    // A refusal means that the saved choice can no longer be bought, and the cart shows the line
    // as out of stock. Other errors are real failures and must pass through.
    if (error instanceof Refusal) return undefined
    throw error
  }
}

/**
 * Translates extras, parts of a set and a combo into the app's fields. A kind that the line
 * doesn't have gives undefined, so the field drops out of the JSON. Combo parts without stock get
 * status 2, the same value that cartInfo uses for a sold-out line.
 */
function contentFields(product: Product, contents: ChosenGoods): Partial<CartItem> {
  const { extras, parts, combo, comboParts, comboPrice } = contents
  return {
    cartItemMaterialGroupList: extras.length
      ? [{ materialList: extras.map(({ id, name, price }) => ({ storeMpId: id, chineseName: name, price, num: 1 })) }]
      : undefined,
    combineType: product.set && Number(product.set.isChosen),
    combinationGroupList: parts.length
      ? [
          {
            combinationList: parts.map(({ product, sku, num, extra }) => ({
              storeMpId: sku.id,
              chineseName: product.name,
              subAddPrice: extra,
              num,
            })),
          },
        ]
      : undefined,
    packageType: combo?.subType,
    packagePrice: comboPrice,
    packageHermes: combo && {
      hermesId: combo.id,
      groupList: [
        {
          packageList: comboParts.map(({ product, sku, price, stock, num }) => ({
            storeMpId: sku.id,
            parentId: product.id,
            picUrl: sku.picture,
            chineseName: product.name,
            attr: optionText(sku),
            price,
            stockNum: stock,
            status: stock ? undefined : 2,
            num,
          })),
        },
      ],
    },
  }
}

function cartInfo(lines: typeof cartLines, areaCode: unknown, member?: Member): CartInfo {
  const stores = new Map<number, CartStore & { cartStoreHermesList: [{ itemList: CartItem[] }] }>()
  const invalidItemList: CartItem[] = []
  const cartSummary = { totalNum: 0, totalAmount: 0 }
  for (const line of lines) {
    const { id, skuId, num, isChecked } = line
    const { product, sku } = goodsOf(skuId) ?? {}
    // Goods that no longer exist are left out altogether, even from the invalid items.
    if (!product || !sku) continue
    const { pays, sale, promotion, canDeliver, ...price } = priceOf(product, sku, areaCode, member, line.campaignId)
    const contents = contentsOf(product, sku, line, areaCode)
    // The scarcest part sets the limit: with 20 pieces in stock and an extra that lasts for 6, the
    // line's stock is 6. Goods off sale count as 0.
    const stock = product.isOffSale || !contents ? 0 : Math.min(price.stock, contents.stock)
    // A promotion may exist without being the best price, so it counts as applied only if its
    // price is what the member pays.
    const isPromoted = promotion?.price === pays
    // Missing delivery takes precedence over missing stock in the status, and fewer than 10 pieces
    // count as scarce: 9 gives 3, while 10 gives none. With a promotion, price holds the usual
    // price and hermesPrice the lower one: a sale price of 50 and a deal at 40 give 50 and 40.
    // Without it, price is what the member pays.
    const item: CartItem = {
      itemId: id,
      storeMpId: sku.id,
      parentId: product.id,
      num,
      checked: Number(isChecked),
      status: !canDeliver ? 6 : !stock ? 2 : stock < 10 ? 3 : undefined,
      picUrl: sku.picture,
      chineseName: product.name,
      attr: optionText(sku),
      price: isPromoted ? sale : pays,
      hermesPrice: isPromoted ? pays : null,
      useVipPrice: !isPromoted && pays < sale,
      stockNum: stock,
      ...(contents && contentFields(product, contents)),
    }
    // Such a line must not reach the code below, or it would create a store and add to the total.
    if (!canDeliver || !stock) {
      invalidItemList.push(item)
      continue
    }
    const store = stores.get(product.storeId) ?? {
      storeId: product.storeId,
      storeName: storeOf(product.storeId)!.name,
      cartStoreHermesList: [{ itemList: [] }],
    }
    stores.set(product.storeId, store)
    store.cartStoreHermesList[0].itemList.push(item)
    // An unchecked line is still listed in its store but adds nothing to the total.
    if (!isChecked) continue
    // A combo's price replaces the price of the goods, while extras are added to it: 26.8 with
    // extras for 12 makes 38.8 for each piece.
    const each = contents?.comboPrice ?? pays + (contents?.extraPrice ?? 0)
    cartSummary.totalNum += num
    // Rounding after each line keeps errors of binary fractions from piling up.
    cartSummary.totalAmount = toCents(cartSummary.totalAmount + each * num)
  }
  return { cartStoreList: stores.size ? [...stores.values()] : null, cartSummary, invalidItemList }
}

/** Scanned goods go by their barcode. */
function wantedGoods({ storeMpId, barcode, storeId }: Record<string, any>): { product?: Product; sku?: Sku } {
  // Without a barcode and a store the number is NaN or 0, no goods are found, and storeMpId
  // decides. It also decides if the barcode is unknown.
  const sku = storeProducts(Number(barcode && storeId))
    .flatMap(({ skus }) => skus)
    .find((sku) => barcodeOf(sku) === String(barcode))
  return goodsOf(sku?.id ?? storeMpId) ?? {}
}

/**
 * Compares the choices as JSON, so the order counts too: the same extras in another order make a
 * separate line.
 */
const sameChoice = (a: Choice, b: Choice) =>
  JSON.stringify([a.extras, a.parts, a.combo]) === JSON.stringify([b.extras, b.parts, b.combo])

function add({ body, member }: MemberCall) {
  const { num = 1 } = body.detail ?? {}
  const { product, sku } = wantedGoods(body.detail ?? {})
  if (!product || !sku) throw refuse(body.detail?.barcode ? '未找到该商品' : '请选择商品规格')
  // Number.isInteger doesn't convert, so an amount sent as text is refused along with 0 and
  // fractions.
  if (!(Number.isInteger(num) && num > 0)) throw refuse('请选择购买数量')
  if (product.isOffSale) throw refuse('该商品已下架')
  const businessType = Number(body.businessType ?? 1)
  if (businessType === 5 && Number(body.refId) !== product.storeId) throw refuse('该商品在当前门店不可售')

  // refId means a campaign for type 2 and a store for type 5.
  const campaignId = businessType === 2 ? Number(body.refId) : undefined
  const areaCode = body.addAddress?.regionCode
  const { stock, canDeliver, promotion } = priceOf(product, sku, areaCode, member, campaignId)
  if (!canDeliver) throw refuse('该商品在当前区域暂不支持配送', '130191')
  if (campaignId !== undefined && promotion?.id !== campaignId) throw refuse('该团购活动已结束')
  if (promotion?.status === 2) throw refuse('活动还未开始，请耐心等待')
  if (promotion?.type === 1900) throw refuse('预售商品不能加入购物车，请直接购买')

  const choice = readChoice(body.detail)
  // Throws if the choice breaks the rules of the product, before the cart is touched.
  const contents = chosenGoods(product, sku, choice, areaCode)
  const ofSku = cartOf(member.id, businessType).filter(({ skuId }) => skuId === sku.id)
  // Adds up the lines of this SKU whatever their extras, since they share one stock: 3 with and 2
  // without leave no room for another if the stock is 5.
  const inCart = ofSku.reduce((sum, line) => sum + line.num, 0)
  if (inCart + num > Math.min(stock, contents.stock)) throw refuse('库存不足')
  // Without a quota the limit is Infinity, and the comparison never refuses.
  if (inCart + num > (promotion?.quota ?? Infinity)) throw refuse(`该商品每人限购${promotion!.perMember}件`)

  // A repeated choice raises the amount and leaves the checkmark as it was; a new line starts
  // checked.
  const line = ofSku.find((line) => sameChoice(line, choice))
  if (line) line.num += num
  else
    cartLines.push({
      ...choice,
      id: nextId(cartLines),
      memberId: member.id,
      skuId: sku.id,
      num,
      isChecked: true,
      businessType,
      campaignId,
    })
}

/**
 * Guests may load the list and the count and get an empty cart, but adding needs a login. The
 * count includes unchecked and invalid lines, unlike totalNum in the list.
 */
export default services({
  'GET /frontier-trade-web/frontapi/cart/info/list': ({ query, member }) =>
    cartInfo(member ? cartOf(member.id, Number(query.businessType ?? 1)) : [], query.regionCode, member),

  'GET /frontier-trade-web/frontapi/cart/count/get': ({ query, member }) =>
    member ? cartOf(member.id, Number(query.businessType ?? 1)).reduce((sum, { num }) => sum + num, 0) : 0,

  'POST /frontier-trade-web/frontapi/cart/add/update': needsLogin(add),
})
