import type { OrderAgainResult } from '@/api/cart'
import { businessTypes } from '@/api/codes/cart'
import { hermesStatuses } from '@/api/codes/promotion'
import type { CartLineChoice } from '@/api/product'
import { businessTypeOf, pieceCountInPromotion } from './priced-lines'
import { findChosenGoods, readGoodsChoice, type GoodsChoice } from '../../chosen-goods'
import { needsLogin, defineAlternatives, Refusal, refuse, defineServices, type MemberCall } from '../../service'
import {
  cartLines,
  cartLinesOf,
  dropRows,
  productAndSkuById,
  isCartDividedByStore,
  findLiveRoomSelling,
  nextId,
  findOpenCaptainGroup,
  itemCountOfLine,
  priceOf,
  sellingAreaCodeOf,
  storeProducts,
  totalPieces,
  type CartLine,
  type Member,
  type OrderLine,
  type Product,
  type Sku,
} from '../../world'
import { ownOrder } from '../own-order'
import { barcodeOf } from '../product/info'

/** Returns the product and variant that a request names, by barcode in scan shopping and by id otherwise. */
function requestedVariant({ storeMpId, barcode, storeId }: Record<string, any>): { product?: Product; sku?: Sku } {
  const sku = storeProducts(Number(barcode && storeId))
    .flatMap(({ skus }) => skus)
    .find((sku) => barcodeOf(sku) === String(barcode))
  return productAndSkuById(sku?.id ?? storeMpId) ?? {}
}

/**
 * Whether two choices of a product's extras, parts and combo goods are the same. The parts of a fixed set are ignored,
 * since only some requests name them.
 */
function hasSameOptions({ set }: Product, ...choices: [GoodsChoice, GoodsChoice]) {
  const [one, other] = choices.map(({ extras, parts, combo }) => [extras, set?.isChosen && parts, combo])
  return JSON.stringify(one) === JSON.stringify(other)
}

/**
 * Whether goods from a captain's link can be added to this cart line. Goods from another captain's link need a line of
 * their own, since each captain earns only by their own link.
 */
function hasCompatibleCaptainLink(line: CartLine, hermesOrderCode?: string) {
  const captainLinkCode = findOpenCaptainGroup(line.hermesOrderCode, line.campaignId)?.code
  return !captainLinkCode || !hermesOrderCode || captainLinkCode === hermesOrderCode
}

interface WantedLine {
  product: Product
  sku: Sku
  choice: GoodsChoice
  num: number
  businessType: number
  campaignId?: number
  hermesOrderCode?: string
  liveId?: number
  /** Cart line that these goods replace. If missing: the goods are added to the cart. */
  line?: CartLine
}

/** Marks a refusal because of a purchase limit, so that `addOrderToCart` can report this reason to the app. */
const limitExceeded = { isLimited: true }

/** Refuses goods if the member can't buy this many of them. Returns the other cart lines with the same variant. */
function assertBuyableAndFindSameVariant(
  { product, sku, choice, num, businessType, campaignId, line }: WantedLine,
  member: Member,
  regionCode?: number,
) {
  const area = sellingAreaCodeOf({ memberId: member.id, businessType, skuId: sku.id, campaignId }, regionCode)
  if (!(Number.isInteger(num) && num > 0)) throw refuse('请选择购买数量')
  if (product.isOffSale) throw refuse('该商品已下架')
  const { stock, canDeliver, promotion } = priceOf(product, sku, area, member, campaignId)
  if (!canDeliver) throw refuse('该商品在当前区域暂不支持配送', '130191')
  if (campaignId !== undefined && promotion?.id !== campaignId) throw refuse('该团购活动已结束')
  if (promotion?.status === hermesStatuses.announced) throw refuse('活动还未开始，请耐心等待')

  const contents = findChosenGoods(product, sku, choice, area)
  const inCart = cartLinesOf(member.id, businessType).filter((other) => other !== line)
  const others = inCart.filter(({ skuId }) => skuId === sku.id)
  if (num + totalPieces(others) > Math.min(stock, contents.stock)) throw refuse('库存不足')
  const { quota, sellsMore } = promotion ?? {}
  if (promotion && quota !== undefined && !sellsMore && num + pieceCountInPromotion(promotion.id, inCart) > quota)
    throw refuse(`该商品每人限购${promotion.perMember}件`, '1', limitExceeded)
  return others
}

function assertSoldInStore({ storeId }: Product, { businessType, refId }: Record<string, any>) {
  if (Number(businessType) === businessTypes.store && Number(refId) !== storeId) throw refuse('该商品在当前门店不可售')
}

function putIntoCart(wanted: WantedLine, member: Member, regionCode?: number) {
  const { product, sku, choice, num, businessType, campaignId, hermesOrderCode, liveId } = wanted
  const line = assertBuyableAndFindSameVariant(wanted, member, regionCode).find(
    (line) => hasSameOptions(product, line, choice) && hasCompatibleCaptainLink(line, hermesOrderCode),
  )
  if (line) {
    line.num += num
    line.hermesOrderCode = hermesOrderCode ?? line.hermesOrderCode
    line.liveId = liveId ?? line.liveId
  } else
    cartLines.push({
      ...choice,
      id: nextId(cartLines),
      memberId: member.id,
      skuId: sku.id,
      num,
      isChecked: true,
      businessType,
      campaignId,
      hermesOrderCode,
      liveId,
    })
}

function addToCart({ body, member }: MemberCall) {
  const { num = 1 } = body.detail ?? {}
  const { product, sku } = requestedVariant(body.detail ?? {})
  if (!product || !sku) throw refuse(body.detail?.barcode ? '未找到该商品' : '请选择商品规格')
  const businessType = businessTypeOf(body)
  assertSoldInStore(product, body)
  const campaignId = businessType === businessTypes.communityGroup ? Number(body.refId) : undefined
  const choice = readGoodsChoice(body.detail)
  const hermesOrderCode = findOpenCaptainGroup(body.hermesOrderCode, campaignId)?.code
  const liveId = findLiveRoomSelling(product, body.detail.liveId)?.id
  const wanted = { product, sku, choice, num, businessType, campaignId, hermesOrderCode, liveId }
  putIntoCart(wanted, member, body.addAddress?.regionCode)
}

/**
 * Puts the goods of an order into the cart again. If some can't be bought, nothing is added, so that the app can ask
 * the member first. With `processType` 2, the remaining goods are added all the same.
 */
function addOrderToCart(call: MemberCall): OrderAgainResult {
  const { body, member } = call
  const order = ownOrder(call, body.orderCode)
  const regionCode = body.addAddress?.regionCode
  const wantedLineOf = ({ skuId, choice = {}, num }: OrderLine): WantedLine => {
    const { product, sku } = productAndSkuById(skuId)!
    return { product, sku: sku!, choice, num, businessType: businessTypeOf(body) }
  }
  const bought = order.lines.filter(({ addedAs }) => !addedAs)
  /**
   * Returns the line that decides whether `line` can be added. A combo is added as a whole or not at all, so all its
   * lines depend on the line of its main product.
   */
  const mainLineOf = (line: OrderLine) => bought.slice(0, bought.indexOf(line) + 1).findLast(itemCountOfLine)!
  const refusals = new Map<OrderLine, Refusal>()
  for (const line of bought)
    try {
      const wanted = wantedLineOf(mainLineOf(line))
      assertSoldInStore(wanted.product, body)
      assertBuyableAndFindSameVariant(wanted, member, regionCode)
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      refusals.set(line, error)
    }
  if (!refusals.size || (Number(body.processType) === 2 && refusals.size < bought.length)) {
    for (const line of bought)
      if (itemCountOfLine(line) && !refusals.has(line)) putIntoCart(wantedLineOf(line), member, regionCode)
    return { invalidType: 0 }
  }
  return {
    invalidType: refusals.size < bought.length ? 1 : 2,
    invalidItemList: [...refusals].map(([{ skuId, picture, name, options, num }, { response }]) => ({
      status: response.data === limitExceeded ? 2 : 1,
      storeMpId: skuId,
      picUrl: picture,
      chineseName: name,
      attr: options,
      num,
    })),
  }
}

/**
 * Whether a cart line belongs to the neighbours' purchase or store with this id. Also true for lines of the ordinary
 * cart, which belong to neither.
 */
function matchesCartRefId({ businessType, campaignId, skuId }: CartLine, refId: unknown) {
  const purchaseOrStoreId = isCartDividedByStore(businessType) ? productAndSkuById(skuId)!.product.storeId : campaignId
  return purchaseOrStoreId === undefined || purchaseOrStoreId === Number(refId)
}

/**
 * Returns the cart lines that a request names. The cart page names them by `itemId`. The checkout sends only the ids of
 * variants, which mean the checked lines with these variants.
 */
function requestedLines({ body, member }: MemberCall): CartLine[] {
  const names: unknown[] = body.itemIdList ?? []
  const isRequested = (line: CartLine) =>
    names.some((name: any) =>
      name?.itemId
        ? Number(name.itemId) === line.id && matchesCartRefId(line, name.refId)
        : line.isChecked && Number(name) === line.skuId,
    )
  return cartLinesOf(member.id, businessTypeOf(body)).filter(isRequested)
}

function ownCartLine({ member }: MemberCall, id: unknown): CartLine {
  const line = cartLines.find((line) => line.memberId === member.id && line.id === Number(id))
  if (!line) throw refuse('购物车中已没有该商品')
  return line
}

function changeQuantity(call: MemberCall) {
  const { itemId, num } = call.body.detail ?? {}
  const line = ownCartLine(call, itemId)
  if (!line.combo && !matchesCartRefId(line, call.body.refId)) throw refuse('购物车中已没有该商品')
  const { product, sku } = productAndSkuById(line.skuId)!
  assertBuyableAndFindSameVariant({ ...line, choice: line, product, sku: sku!, num, line }, call.member)
  line.num = num
}

/**
 * Changes the variant, the chosen extras and parts, and the number of pieces of a cart line. If another line has the
 * same goods afterwards, the two are merged.
 */
function changeVariantAndChoice(call: MemberCall) {
  const { body, member } = call
  const line = ownCartLine(call, body.itemId)
  const { product, sku } = productAndSkuById((body.detail as CartLineChoice)?.storeMpId) ?? {}
  if (!product || !sku) throw refuse('请选择商品规格')
  const choice = readGoodsChoice(body.detail)
  const wanted = { ...line, choice, product, sku, num: body.detail.num, line }
  const sameLine = assertBuyableAndFindSameVariant(wanted, member).find(
    (other) => hasSameOptions(product, other, choice) && hasCompatibleCaptainLink(other, line.hermesOrderCode),
  )
  const hermesOrderCode = line.hermesOrderCode ?? sameLine?.hermesOrderCode
  Object.assign(line, choice, { skuId: sku.id, num: body.detail.num + (sameLine?.num ?? 0), hermesOrderCode })
  if (sameLine) dropRows(cartLines, (row) => row === sameLine)
}

export default defineServices({
  'POST /frontier-trade-web/frontapi/cart/add/update': needsLogin(addToCart),
  'POST /frontier-trade-web/frontapi/cart/again/update': needsLogin(addOrderToCart),
  'POST /frontier-trade-web/frontapi/cart/edit/update': needsLogin(changeQuantity),
  'POST /frontier-trade-web/frontapi/cart/change/sku/update': needsLogin(changeVariantAndChoice),
  'POST /frontier-trade-web/frontapi/cart/change/checked/update': needsLogin((call) => {
    for (const line of requestedLines(call)) line.isChecked = Number(call.body.checked) === 1
  }),
  'POST /frontier-trade-web/frontapi/cart/delete/update': needsLogin((call) => {
    const requested = requestedLines(call)
    dropRows(cartLines, (line) => requested.includes(line))
  }),
})

export const alternatives = defineAlternatives({
  // A real service may report once more that goods were left out, although the member has already agreed.
  'POST /frontier-trade-web/frontapi/cart/again/update'({ data }, { body }) {
    if (body.processType && !data.invalidType) Object.assign(data, { invalidType: 1, invalidItemList: [] })
  },
})
