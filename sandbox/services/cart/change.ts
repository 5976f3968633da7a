import type { OrderAgainResult } from '@/api/cart'
import { businessTypes } from '@/api/codes/cart'
import { hermesStatuses } from '@/api/codes/promotion'
import type { CartLineChoice } from '@/api/product'
import { businessTypeOf, piecesIn } from './value'
import { chosenGoods, readChoice, type Choice } from '../../choice'
import { needsLogin, defineAlternatives, Refusal, refuse, services, type MemberCall } from '../../service'
import {
  cartLines,
  cartOf,
  dropRows,
  goodsOf,
  isOfOneStore,
  liveWith,
  nextId,
  openGroupOf,
  piecesBought,
  priceOf,
  sellingArea,
  storeProducts,
  totalNum,
  type CartLine,
  type Member,
  type OrderLine,
  type Product,
  type Sku,
} from '../../world'
import { ownOrder } from '../own-order'
import { barcodeOf } from '../product/info'

/** Returns the product and variant that a request names, by barcode in scan shopping and by id otherwise. */
function wantedGoods({ storeMpId, barcode, storeId }: Record<string, any>): { product?: Product; sku?: Sku } {
  const sku = storeProducts(Number(barcode && storeId))
    .flatMap(({ skus }) => skus)
    .find((sku) => barcodeOf(sku) === String(barcode))
  return goodsOf(sku?.id ?? storeMpId) ?? {}
}

/**
 * Whether two choices of a product's extras, parts and combo goods are the same. The parts of a fixed set are ignored,
 * since only some requests name them.
 */
function sameChoice({ set }: Product, ...choices: [Choice, Choice]) {
  const [one, other] = choices.map(({ extras, parts, combo }) => [extras, set?.isChosen && parts, combo])
  return JSON.stringify(one) === JSON.stringify(other)
}

/**
 * Whether goods from a captain's link can be added to this cart line. Each captain earns by their own link, so goods
 * from another captain's link need a line of their own.
 */
function isOfOneLink(line: CartLine, hermesOrderCode?: string) {
  const own = openGroupOf(line.hermesOrderCode, line.campaignId)?.code
  return !own || !hermesOrderCode || own === hermesOrderCode
}

interface Wanted {
  product: Product
  sku: Sku
  choice: Choice
  num: number
  businessType: number
  campaignId?: number
  hermesOrderCode?: string
  liveId?: number
  /** Cart line that these goods replace, if any. */
  line?: CartLine
}

/** Marks a refusal because of a purchase limit. `buyAgain` reports such goods with another status. */
const limited = { isLimited: true }

/** Refuses goods if the member can't buy this many of them. Returns the other cart lines with the same variant. */
function checkGoods(
  { product, sku, choice, num, businessType, campaignId, line }: Wanted,
  member: Member,
  regionCode?: number,
) {
  const area = sellingArea({ memberId: member.id, businessType, skuId: sku.id, campaignId }, regionCode)
  if (!(Number.isInteger(num) && num > 0)) throw refuse('请选择购买数量')
  if (product.isOffSale) throw refuse('该商品已下架')
  const { stock, canDeliver, promotion } = priceOf(product, sku, area, member, campaignId)
  if (!canDeliver) throw refuse('该商品在当前区域暂不支持配送', '130191')
  if (campaignId !== undefined && promotion?.id !== campaignId) throw refuse('该团购活动已结束')
  if (promotion?.status === hermesStatuses.announced) throw refuse('活动还未开始，请耐心等待')

  const contents = chosenGoods(product, sku, choice, area)
  const inCart = cartOf(member.id, businessType).filter((other) => other !== line)
  const others = inCart.filter(({ skuId }) => skuId === sku.id)
  if (num + totalNum(others) > Math.min(stock, contents.stock)) throw refuse('库存不足')
  const { quota, sellsMore } = promotion ?? {}
  if (promotion && quota !== undefined && !sellsMore && num + piecesIn(promotion.id, inCart) > quota)
    throw refuse(`该商品每人限购${promotion.perMember}件`, '1', limited)
  return others
}

/** Refuses goods of other stores in the cart of a single store. */
function checkStore({ storeId }: Product, { businessType, refId }: Record<string, any>) {
  if (Number(businessType) === businessTypes.store && Number(refId) !== storeId) throw refuse('该商品在当前门店不可售')
}

function put(wanted: Wanted, member: Member, regionCode?: number) {
  const { product, sku, choice, num, businessType, campaignId, hermesOrderCode, liveId } = wanted
  const line = checkGoods(wanted, member, regionCode).find(
    (line) => sameChoice(product, line, choice) && isOfOneLink(line, hermesOrderCode),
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

function add({ body, member }: MemberCall) {
  const { num = 1 } = body.detail ?? {}
  const { product, sku } = wantedGoods(body.detail ?? {})
  if (!product || !sku) throw refuse(body.detail?.barcode ? '未找到该商品' : '请选择商品规格')
  const businessType = businessTypeOf(body)
  checkStore(product, body)
  const campaignId = businessType === businessTypes.communityGroup ? Number(body.refId) : undefined
  const choice = readChoice(body.detail)
  const hermesOrderCode = openGroupOf(body.hermesOrderCode, campaignId)?.code
  const liveId = liveWith(product, body.detail.liveId)?.id
  const wanted = { product, sku, choice, num, businessType, campaignId, hermesOrderCode, liveId }
  put(wanted, member, body.addAddress?.regionCode)
}

/**
 * Puts the goods of an order into the cart again. If some of them can't be bought, the cart stays as it is, so that the
 * app can ask the member first. With `processType` 2, the remaining goods are added all the same.
 */
function buyAgain(call: MemberCall): OrderAgainResult {
  const { body, member } = call
  const order = ownOrder(call, body.orderCode)
  const regionCode = body.addAddress?.regionCode
  const wantedOf = ({ skuId, choice = {}, num }: OrderLine): Wanted => {
    const { product, sku } = goodsOf(skuId)!
    return { product, sku: sku!, choice, num, businessType: businessTypeOf(body) }
  }
  const bought = order.lines.filter(({ addedAs }) => !addedAs)
  /**
   * Returns the line that decides whether goods can be added. For the other goods of a combo, this is the line of the
   * main product: a combo is added as a whole or not at all.
   */
  const firstOf = (line: OrderLine) => bought.slice(0, bought.indexOf(line) + 1).findLast(piecesBought)!
  const refusals = new Map<OrderLine, Refusal>()
  for (const line of bought)
    try {
      const wanted = wantedOf(firstOf(line))
      checkStore(wanted.product, body)
      checkGoods(wanted, member, regionCode)
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      refusals.set(line, error)
    }
  if (!refusals.size || (Number(body.processType) === 2 && refusals.size < bought.length)) {
    for (const line of bought) if (piecesBought(line) && !refusals.has(line)) put(wantedOf(line), member, regionCode)
    return { invalidType: 0 }
  }
  return {
    invalidType: refusals.size < bought.length ? 1 : 2,
    invalidItemList: [...refusals].map(([{ skuId, picture, name, options, num }, { response }]) => ({
      status: response.data === limited ? 2 : 1,
      storeMpId: skuId,
      picUrl: picture,
      chineseName: name,
      attr: options,
      num,
    })),
  }
}

/**
 * Whether a cart line belongs to the neighbours' purchase or store with this id. Lines of the mall's cart belong to
 * neither, so any id fits.
 */
function isWithin({ businessType, campaignId, skuId }: CartLine, refId: unknown) {
  const own = isOfOneStore(businessType) ? goodsOf(skuId)!.product.storeId : campaignId
  return own === undefined || own === Number(refId)
}

/**
 * Returns the cart lines that a request names. The cart page names a line by a record with its `itemId`. The checkout
 * sends only the ids of variants, which mean the checked lines with these variants.
 */
function namedLines({ body, member }: MemberCall): CartLine[] {
  const names: unknown[] = body.itemIdList ?? []
  const isNamed = (line: CartLine) =>
    names.some((name: any) =>
      name?.itemId
        ? Number(name.itemId) === line.id && isWithin(line, name.refId)
        : line.isChecked && Number(name) === line.skuId,
    )
  return cartOf(member.id, businessTypeOf(body)).filter(isNamed)
}

function lineOf({ member }: MemberCall, id: unknown): CartLine {
  const line = cartLines.find((line) => line.memberId === member.id && line.id === Number(id))
  if (!line) throw refuse('购物车中已没有该商品')
  return line
}

function setNum(call: MemberCall) {
  const { itemId, num } = call.body.detail ?? {}
  const line = lineOf(call, itemId)
  if (!line.combo && !isWithin(line, call.body.refId)) throw refuse('购物车中已没有该商品')
  const { product, sku } = goodsOf(line.skuId)!
  checkGoods({ ...line, choice: line, product, sku: sku!, num, line }, call.member)
  line.num = num
}

/**
 * Changes the variant, the chosen extras and parts, and the number of pieces of a cart line. If another line has the
 * same goods afterwards, the two are merged.
 */
function changeGoods(call: MemberCall) {
  const { body, member } = call
  const line = lineOf(call, body.itemId)
  const { product, sku } = goodsOf((body.detail as CartLineChoice)?.storeMpId) ?? {}
  if (!product || !sku) throw refuse('请选择商品规格')
  const choice = readChoice(body.detail)
  const wanted = { ...line, choice, product, sku, num: body.detail.num, line }
  const same = checkGoods(wanted, member).find(
    (other) => sameChoice(product, other, choice) && isOfOneLink(other, line.hermesOrderCode),
  )
  const hermesOrderCode = line.hermesOrderCode ?? same?.hermesOrderCode
  Object.assign(line, choice, { skuId: sku.id, num: body.detail.num + (same?.num ?? 0), hermesOrderCode })
  if (same) dropRows(cartLines, (row) => row === same)
}

export default services({
  'POST /frontier-trade-web/frontapi/cart/add/update': needsLogin(add),
  'POST /frontier-trade-web/frontapi/cart/again/update': needsLogin(buyAgain),
  'POST /frontier-trade-web/frontapi/cart/edit/update': needsLogin(setNum),
  'POST /frontier-trade-web/frontapi/cart/change/sku/update': needsLogin(changeGoods),
  'POST /frontier-trade-web/frontapi/cart/change/checked/update': needsLogin((call) => {
    for (const line of namedLines(call)) line.isChecked = Number(call.body.checked) === 1
  }),
  'POST /frontier-trade-web/frontapi/cart/delete/update': needsLogin((call) => {
    const named = namedLines(call)
    dropRows(cartLines, (line) => named.includes(line))
  }),
})

export const alternatives = defineAlternatives({
  // The service may report once more that goods were left out, although the member has already agreed.
  'POST /frontier-trade-web/frontapi/cart/again/update'({ data }, { body }) {
    if (body.processType && !data.invalidType) Object.assign(data, { invalidType: 1, invalidItemList: [] })
  },
})
