import { businessTypes } from '@/api/codes/cart'
import { checkoutRefusals } from '@/api/codes/checkout'
import type { OrderLine } from '@/api/checkout'
import { bargainStatuses, collageStatuses, hermesStatuses, HermesType } from '@/api/codes/promotion'
import { presellStatus } from '@/api/codes/order'
import { tickedValues } from '../cart/value'
import { chosenGoods, type Choice, type ChosenGoods } from '../../choice'
import { Refusal } from '../../service'
import {
  awardOf,
  bargainRange,
  bargains,
  bargainStatus,
  buyingGroups,
  combos,
  exchangesLeft,
  goodsOf,
  groupStatus,
  openGroupOf,
  isCard,
  liveWith,
  openPrize,
  orderOf,
  piecesAtPrice,
  pointsPriceOf,
  preSaleStatus,
  preSaleTerms,
  priceOf,
  toCents,
  total,
  totalNum,
  type Checkout,
  type Member,
  type Offer,
  type Price,
  type Product,
  type Promotion,
  type Sku,
  type WantedGoods,
} from '../../world'

/** Prices that one gets only in such a checkout. */
const campaignTypes: Record<number, number> = {
  [businessTypes.communityGroup]: HermesType.communityGroup,
  [businessTypes.trial]: HermesType.trial,
  [businessTypes.deposit]: HermesType.preSale,
  [businessTypes.bargain]: HermesType.bargain,
  [businessTypes.groupBuy]: HermesType.groupBuy,
}

export const isOfCampaign = (kind: number) => kind in campaignTypes

/** The checkout that asks a promotion's price. */
export function kindFor({ type, subType }: Partial<Promotion> = {}) {
  // What is paid whole is bought like all other goods.
  const found =
    subType !== HermesType.preSaleWhole && Object.keys(campaignTypes).find((kind) => campaignTypes[+kind] === type)
  return found ? Number(found) : businessTypes.alone
}

const withoutCoupons = new Set<number>([businessTypes.points, businessTypes.balance, businessTypes.pickingCard])

/**
 * Whether coupons, codes, deals and own money lower a price: for lists, tags, carts and checkouts. Some kinds of buying
 * have a price of their own, and cards are as good as money.
 */
export const takesCoupons = (kind: number, ...products: Product[]) =>
  !isOfCampaign(kind) && !withoutCoupons.has(kind) && !products.some(isCard)

/** Goods that friends buy together can be had alone, too, at their ordinary price. */
export const canBuyWithCoupons = (product: Product, promotion?: Promotion) =>
  takesCoupons(promotion?.type === HermesType.groupBuy ? businessTypes.alone : kindFor(promotion), product)

/** Goods that are really bought: found in the shop, with the price of this moment. */
export interface Goods {
  wanted: WantedGoods
  product: Product
  sku: Sku
  price: Price
  contents: ChosenGoods
  promotion?: Offer
  /** In cents: of one piece, alone and with all that is chosen for it. */
  own: number
  each: number
  amount: number
  points: number
  preSale?: ReturnType<typeof preSaleTerms>
  /** The same goods stand on another line at a lower price. */
  isBeyond?: boolean
}

/** The page reads the text from either field. */
export const stop = (code: string, message: string, data?: unknown) =>
  new Refusal({ code, message, errorMessage: message, data })

const row = ({ product, sku }: Pick<Goods, 'product' | 'sku'>) => ({
  mpId: sku.id,
  mpName: product.name,
  mainPictureUrl: sku.picture,
})

const numbers = (list: { storeMpId?: unknown; refMpId?: unknown }[] = []) =>
  list.map(({ refMpId, storeMpId }) => Number(refMpId ?? storeMpId))

function choiceOf({ mainHermesId, ingredientList, children }: OrderLine): Choice {
  const extras = numbers(ingredientList)
  const combo = combos.find(({ id }) => id === Number(mainHermesId))
  if (combo) {
    const parts = (children ?? []).map(({ storeMpId, num }) => ({ skuId: Number(storeMpId), num: Number(num) }))
    return { combo: { id: combo.id, parts } }
  }
  return {
    extras: extras.length ? extras.toSorted() : undefined,
    parts: children?.length ? numbers(children).toSorted() : undefined,
  }
}

/** The pre-sale whose rest is due. */
export function balanceOrder(code: unknown, { id }: Member) {
  const order = orderOf(code)
  if (order?.memberId !== id || preSaleStatus(order) !== presellStatus.balanceDue)
    throw stop(checkoutRefusals.purchaseOver, '尾款暂不能支付，请在“我的订单”中查看')
  return order
}

/** What the shopper came with, or else the chosen lines of the cart. */
export function wantedGoods(body: Record<string, any>, kind: number, member: Member): WantedGoods[] {
  if (kind === businessTypes.balance)
    return balanceOrder(body.orderCode, member).lines.map((line) => ({
      ...line,
      itemId: line.id,
      isOfCart: false,
    }))
  if (!body.mpList) {
    return tickedValues(member, kind, body.storeId)
      .filter(
        ({ line }) => kind !== businessTypes.communityGroup || line.campaignId === Number(body.communityGroupHermesId),
      )
      .map(({ line }) => ({ ...line, itemId: line.id, isOfCart: true }))
  }
  return [body.mpList].flat().map((line: OrderLine, place) => {
    const { product, sku = product?.skus[0] } = goodsOf(line.storeMpId ?? line.mpId) ?? {}
    const num = Number(line.num)
    if (!sku) throw stop(checkoutRefusals.goodsGone, '您购买的商品已失效')
    if (!(Number.isInteger(num) && num > 0)) throw stop(checkoutRefusals.goodsRefused, '请选择购买数量')
    const campaignId = Number(line.mainHermesId ?? body.communityGroupHermesId) || undefined
    const hermesOrderCode = openGroupOf(body.hermesOrderCode, campaignId)?.code
    const prizeId = kind === businessTypes.prize ? Number(line.refId) : undefined
    return {
      ...choiceOf(line),
      itemId: place + 1,
      skuId: sku.id,
      num,
      campaignId,
      hermesOrderCode,
      prizeId,
      liveId: liveWith(product!, line.liveId)?.id,
      isOfCart: false,
    }
  })
}

/** What one piece costs by itself. */
function ownPrice(
  checkout: Checkout,
  { wanted, product, sku, price }: { wanted: WantedGoods; product: Product; sku: Sku; price: Price },
): Pick<Goods, 'own' | 'points' | 'promotion'> {
  const { promotion, pays } = price
  if (checkout.kind === businessTypes.balance) {
    const line = orderOf(checkout.balanceOf)!.lines.find(({ skuId }) => skuId === sku.id)!
    return { own: toCents(line.price), points: 0 }
  }
  if (checkout.kind === businessTypes.points) {
    const inPoints = pointsPriceOf(product)
    if (!inPoints) throw stop(checkoutRefusals.purchaseOver, '该商品不能用积分兑换')
    return { own: toCents(inPoints.amount), points: inPoints.point }
  }
  if (checkout.kind === businessTypes.prize) {
    const draw = openPrize(wanted.prizeId, checkout.memberId)
    if (!draw || totalNum(checkout.goods) !== 1 || awardOf(draw).productId !== product.id)
      throw stop(checkoutRefusals.purchaseOver, '该奖品已领取或已失效')
    return { own: 0, points: 0 }
  }
  const type = campaignTypes[checkout.kind]
  if (type === undefined && promotion?.subType === HermesType.preSaleDeposit)
    throw stop(checkoutRefusals.purchaseOver, '预售商品请先支付定金')
  if (type === undefined)
    return { own: toCents(pays), points: 0, promotion: promotion?.price === pays ? promotion : undefined }
  if (checkout.kind === businessTypes.bargain) return { own: toCents(bargainPrice(checkout, wanted)), points: 0 }
  if (promotion?.type !== type || promotion.status !== hermesStatuses.running)
    throw stop(checkoutRefusals.purchaseOver, '活动已结束，请重新选择商品')
  if (checkout.groupCode) checkGroup(checkout, promotion)
  return { own: toCents(promotion.price), points: 0, promotion }
}

/** What friends have brought down to its lowest price is sold once, to who has asked them. */
function bargainPrice({ bargainId, memberId, goods }: Checkout, { skuId }: WantedGoods) {
  const bargain = bargains.find((bargain) => bargain.id === bargainId && bargain.memberId === memberId)
  if (!bargain || bargainStatus(bargain) !== bargainStatuses.succeeded)
    throw stop(checkoutRefusals.purchaseOver, '还没有砍到底价，暂不能下单')
  if (bargain.orderCode) throw stop(checkoutRefusals.purchaseOver, '该砍价商品已下单，请在“我的订单”中查看')
  const range = bargainRange(bargain)
  if (totalNum(goods) !== 1 || skuId !== range.skuId)
    throw stop(checkoutRefusals.purchaseOver, '只能购买砍价时选择的商品')
  return range.lowest
}

/** A group takes each friend once, until it is complete. */
function checkGroup({ groupCode, memberId }: Checkout, { id }: Offer) {
  const group = buyingGroups.find(({ code, campaignId }) => code === groupCode && campaignId === id)
  if (!group || groupStatus(group) !== collageStatuses.forming)
    throw stop(checkoutRefusals.purchaseOver, '该团已满员或已结束，您可以重新开团')
  if (group.memberIds.includes(memberId)) throw stop(checkoutRefusals.purchaseOver, '您已在该团中，快邀请好友参团吧')
}

function find(checkout: Checkout, wanted: WantedGoods, areaCode: unknown, member: Member): Goods {
  const { product, sku } = goodsOf(wanted.skuId)!
  const price = priceOf(product, sku!, areaCode, member, isOfCampaign(checkout.kind) ? wanted.campaignId : undefined)
  const found = { wanted, product, sku: sku!, price }
  if (product.isOffSale) throw stop(checkoutRefusals.goodsGone, '您购买的商品已失效', [row(found)])
  try {
    const contents = chosenGoods(product, sku!, wanted, areaCode)
    const { own, ...terms } = ownPrice(checkout, found)
    const { extras, parts, comboParts, combo } = contents
    const each = combo
      ? total(comboParts.map(({ price, num }) => toCents(price) * num))
      : own + total([...extras.map(({ price }) => toCents(price)), ...parts.map(({ extra }) => toCents(extra))])
    const preSale =
      terms.promotion?.type === HermesType.preSale ? preSaleTerms(terms.promotion, terms.promotion.price) : undefined
    return {
      ...found,
      ...terms,
      contents,
      promotion: combo ? undefined : terms.promotion,
      own: combo ? toCents(comboParts[0].price) : own,
      each,
      amount: each * wanted.num,
      preSale,
    }
  } catch (error) {
    // What is chosen for the goods is no longer there.
    if (!(error instanceof Refusal) || error.reply.code !== '1') throw error
    throw stop(wanted.combo ? checkoutRefusals.comboGone : checkoutRefusals.goodsRefused, error.message, [row(found)])
  }
}

/** Pieces beyond a promotion's limit stand on a line of their own. */
function splitByPrice(one: Goods): Goods[] {
  const { wanted, price, promotion, own, each } = one
  const num = promotion ? piecesAtPrice(price, wanted.num) : wanted.num
  const rest = wanted.num - num
  if (!rest) return [one]
  const dearer = toCents(price.sale) - own
  return [
    { ...one, wanted: { ...wanted, num }, amount: each * num },
    {
      ...one,
      wanted: { ...wanted, num: rest },
      promotion: undefined,
      own: own + dearer,
      each: each + dearer,
      amount: (each + dearer) * rest,
      isBeyond: true,
    },
  ]
}

/** How many pieces of all lines belong together. */
const piecesBy = (goods: Goods[], isAlike: (one: Goods) => boolean) =>
  totalNum(goods.filter(isAlike).map(({ wanted }) => wanted))

/** Looks everything up anew. It throws what can't be bought like this. */
export function findGoods(checkout: Checkout, areaCode: unknown, member: Member): Goods[] {
  const goods = checkout.goods.flatMap((wanted) => splitByPrice(find(checkout, wanted, areaCode, member)))
  if (!goods.length) throw stop(checkoutRefusals.purchaseOver, '请先选择要购买的商品')
  const [{ product: first }] = goods
  if (goods.some(({ product }) => (isCard(product) || isCard(first)) && product.kind !== first.kind))
    throw stop(checkoutRefusals.purchaseOver, '电子卡需要单独购买，请分开结算')
  // These have been put aside with the deposit.
  if (checkout.kind === businessTypes.balance) return goods
  const check = (code: string, message: string, isRefused: (one: Goods) => boolean) => {
    const refused = goods.filter(isRefused)
    if (refused.length) throw stop(code, message, refused.map(row))
  }
  check(checkoutRefusals.notSoldThere, '您购买的商品在当前区域不可售', ({ price }) => !price.canDeliver)
  check(
    checkoutRefusals.tooFewThere,
    '您购买的商品在当前区域库存不足',
    ({ sku, price, contents, promotion, wanted }) => {
      const pieces = piecesBy(goods, (other) => other.sku === sku)
      return pieces > Math.min(price.stock, promotion?.left ?? Infinity) || wanted.num > contents.stock
    },
  )
  // A bargain was counted when it began.
  if (checkout.kind !== businessTypes.bargain)
    check(checkoutRefusals.goodsRefused, '您购买的商品超出限购数量', ({ promotion }) => {
      const pieces = piecesBy(goods, (other) => other.promotion?.id === promotion?.id)
      return pieces > (promotion?.quota ?? Infinity)
    })
  if (checkout.kind === businessTypes.points)
    check(checkoutRefusals.goodsRefused, '您兑换的商品超出限兑数量', ({ product }) => {
      const pieces = piecesBy(goods, (other) => other.product === product)
      return pieces > (exchangesLeft(product, member.id) ?? Infinity)
    })
  return goods
}
