import type { OrderAgainResult } from '@/api/cart'
import { businessTypes } from '@/api/codes/cart'
import type { CartLineChoice } from '@/api/product'
import { businessTypeOf, piecesIn } from './value'
import { chosenGoods, readChoice, type Choice } from '../../choice'
import { needsLogin, otherAnswers, Refusal, refuse, services, type MemberCall } from '../../service'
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

/** Scanned goods go by their barcode. */
function wantedGoods({ storeMpId, barcode, storeId }: Record<string, any>): { product?: Product; sku?: Sku } {
  const sku = storeProducts(Number(barcode && storeId))
    .flatMap(({ skus }) => skus)
    .find((sku) => barcodeOf(sku) === String(barcode))
  return goodsOf(sku?.id ?? storeMpId) ?? {}
}

/** The parts of a fixed set are no choice, though some requests name them. */
function sameChoice({ set }: Product, ...choices: [Choice, Choice]) {
  const [one, other] = choices.map(({ extras, parts, combo }) => [extras, set?.isChosen && parts, combo])
  return JSON.stringify(one) === JSON.stringify(other)
}

/** What two captains' links have sold stands on two lines: each earns by their own. */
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
  /** The line that it takes the place of. */
  line?: CartLine
}

/** By which the refusal of too many pieces is told from others. */
const limited = { isLimited: true }

/** Throws why so many pieces can't lie in the cart. Answers with the other lines of the same goods. */
function checkGoods(
  { product, sku, choice, num, businessType, campaignId, line }: Wanted,
  member: Member,
  place?: number,
) {
  const area = sellingArea({ memberId: member.id, businessType, skuId: sku.id, campaignId }, place)
  if (!(Number.isInteger(num) && num > 0)) throw refuse('请选择购买数量')
  if (product.isOffSale) throw refuse('该商品已下架')
  const { stock, canDeliver, promotion } = priceOf(product, sku, area, member, campaignId)
  if (!canDeliver) throw refuse('该商品在当前区域暂不支持配送', '130191')
  if (campaignId !== undefined && promotion?.id !== campaignId) throw refuse('该团购活动已结束')
  if (promotion?.status === 2) throw refuse('活动还未开始，请耐心等待')

  const contents = chosenGoods(product, sku, choice, area)
  const inCart = cartOf(member.id, businessType).filter((other) => other !== line)
  const others = inCart.filter(({ skuId }) => skuId === sku.id)
  if (num + totalNum(others) > Math.min(stock, contents.stock)) throw refuse('库存不足')
  const { quota, sellsMore } = promotion ?? {}
  if (promotion && quota !== undefined && !sellsMore && num + piecesIn(promotion.id, inCart) > quota)
    throw refuse(`该商品每人限购${promotion.perMember}件`, '1', limited)
  return others
}

/** The shop of one store has a cart of its own. */
function checkStore({ storeId }: Product, { businessType, refId }: Record<string, any>) {
  if (Number(businessType) === businessTypes.store && Number(refId) !== storeId) throw refuse('该商品在当前门店不可售')
}

function put(wanted: Wanted, member: Member, place?: number) {
  const { product, sku, choice, num, businessType, campaignId, hermesOrderCode, liveId } = wanted
  const line = checkGoods(wanted, member, place).find(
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

/** Without `processType` 2 the cart stays as it is when some goods can't be had: the shopper is asked first. */
function buyAgain(call: MemberCall): OrderAgainResult {
  const { body, member } = call
  const order = ownOrder(call, body.orderCode)
  const place = body.addAddress?.regionCode
  const wantedOf = ({ skuId, choice = {}, num }: OrderLine): Wanted => {
    const { product, sku } = goodsOf(skuId)!
    return { product, sku: sku!, choice, num, businessType: businessTypeOf(body) }
  }
  const bought = order.lines.filter(({ addedAs }) => !addedAs)
  /** A combination's other goods follow its first, and come with it or not at all. */
  const firstOf = (line: OrderLine) => bought.slice(0, bought.indexOf(line) + 1).findLast(piecesBought)!
  const refusals = new Map<OrderLine, Refusal>()
  for (const line of bought)
    try {
      const wanted = wantedOf(firstOf(line))
      checkStore(wanted.product, body)
      checkGoods(wanted, member, place)
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      refusals.set(line, error)
    }
  if (!refusals.size || (Number(body.processType) === 2 && refusals.size < bought.length)) {
    for (const line of bought) if (piecesBought(line) && !refusals.has(line)) put(wantedOf(line), member, place)
    return { invalidType: 0 }
  }
  return {
    invalidType: refusals.size < bought.length ? 1 : 2,
    invalidItemList: [...refusals].map(([{ skuId, picture, name, options, num }, { reply }]) => ({
      status: reply.data === limited ? 2 : 1,
      storeMpId: skuId,
      picUrl: picture,
      chineseName: name,
      attr: options,
      num,
    })),
  }
}

/** A line of a neighbourhood's activity, or of a store's own cart, is named together with it. */
function isWithin({ businessType, campaignId, skuId }: CartLine, refId: unknown) {
  const own = isOfOneStore(businessType) ? goodsOf(skuId)!.product.storeId : campaignId
  return own === undefined || own === Number(refId)
}

/** Records name lines; bare ids come from the checkout and mean the goods that were to be bought. */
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

/** Another variant, or other parts; with a line that is the same already it becomes one. */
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

export const otherwise = otherAnswers({
  // It names what is left out once more.
  'POST /frontier-trade-web/frontapi/cart/again/update'({ data }, { body }) {
    if (body.processType && !data.invalidType) Object.assign(data, { invalidType: 1, invalidItemList: [] })
  },
})
