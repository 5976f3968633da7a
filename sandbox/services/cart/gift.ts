/*
 * Lists the gifts or add-ons of a deal and saves the member's choice among them. Listing and
 * saving both start by resolving the deal and checking whether the cart has reached it. They share
 * the rows in `cartExtras`, which listing reads to mark what is chosen and saving replaces.
 */
import type { CartGiftChoice, CartGiftLine, HermesGiftGoods } from '@/api/cart'
import { HermesType } from '@/api/codes/promotion'
import { businessTypeOf, checkedBuyableLinesOf } from './priced-lines'
import { needsLogin, refuse, defineServices, type MemberCall } from '../../service'
import {
  areaCodeOfCart,
  cartExtras,
  dealById,
  findDealsFor,
  dropRows,
  productAndSkuById,
  nextId,
  priceOf,
  type CartExtra,
  type Deal,
} from '../../world'

type DealExtra = NonNullable<Deal['extras']>[number]

/** Returns the number of pieces of a gift or add-on that can be sold in the member's area. */
function sellableStockOf({ skuId }: DealExtra, areaCode: unknown) {
  const { product, sku } = productAndSkuById(skuId)!
  const { canDeliver, stock } = priceOf(product, sku!, areaCode)
  // Goods that can't be delivered count as 0 even if `stock` is positive, so they are listed as
  // disabled and can't be saved.
  return canDeliver ? stock : 0
}

/**
 * Finds the deal that a request is about. `refusal` says why the member can't choose its gifts or add-ons yet, and
 * `isOfDeal` recognises those already chosen.
 */
function requestedDealChoice({ query, body, member }: MemberCall) {
  // Saving names the deal in the body, listing in the query.
  const fields = body?.hermesId ? body : query
  const deal = dealById(fields.hermesId)
  const businessType = businessTypeOf(fields)
  if (!deal?.extras) throw refuse('活动已结束')
  // The business type is compared too, so a choice made in one kind of cart leaves the others
  // alone.
  const isOfDeal = (extra: CartExtra) =>
    extra.memberId === member.id && extra.dealId === deal.id && extra.businessType === businessType
  // Only checked lines that can be bought count, so unchecking goods can make a reached deal
  // unreached again.
  const isReached = findDealsFor(checkedBuyableLinesOf(member, businessType)).some(
    (found) => found.deal === deal && found.reached,
  )
  const refusal = isReached
    ? ''
    : `活动商品未满${deal.steps[0].least}元，暂不能${deal.type === HermesType.gift ? '选择赠品' : '换购'}`
  // `refusal` is returned and not thrown, because listing reports it as a normal response and
  // saving must still allow removals.
  return { deal, offers: deal.extras, isOfDeal, refusal, businessType }
}

const makeDealExtrasHandler =
  (list: 'giftList' | 'exchangeList') =>
  (call: MemberCall): CartGiftChoice => {
    const { deal, offers, isOfDeal, refusal } = requestedDealChoice(call)
    const { areaCode } = call.query
    if (refusal) return { overLimit: 1, overLimitPrompt: refusal, hermesList: [], disableList: [] }
    const dealExtraRow = (offer: DealExtra): HermesGiftGoods => {
      const { product, sku } = productAndSkuById(offer.skuId)!
      // Undefined if the member hasn't chosen this offer, which gives `checked` 0 and `checkedNum`
      // 0.
      const num = cartExtras.find((extra) => isOfDeal(extra) && extra.skuId === offer.skuId)?.num
      return {
        mpId: offer.skuId,
        mpName: product.name,
        picUrl: sku!.picture,
        changeBuyPrice: offer.price,
        checked: Number(!!num),
        giftNum: 1,
        checkedNum: num ?? 0,
        refId: deal.id,
        availableQuantity: sellableStockOf(offer, areaCode),
        changeBuyNum: offer.most,
        changeBuyIndividualLimit: 0,
        changeBuyStoreLimit: 0,
      }
    }
    const isInStock = (offer: DealExtra) => sellableStockOf(offer, areaCode) > 0
    const terms = {
      tagName: deal.tag,
      tagDesc: `满${deal.steps[0].least}元可选${deal.kinds}种`,
      giftLineLimit: deal.kinds,
    }
    return {
      overLimit: 0,
      hermesList: [{ ...terms, [list]: offers.filter(isInStock).map(dealExtraRow) }],
      disableList: offers.filter((offer) => !isInStock(offer)).map(dealExtraRow),
    }
  }

/**
 * Saves the gifts or add-ons that a member has chosen, in place of the earlier ones. If the list contains goods with a
 * `num` of 0, only these goods are removed.
 */
function saveChosenDealExtras(call: MemberCall) {
  const { deal, offers, isOfDeal, refusal, businessType } = requestedDealChoice(call)
  const { body, member } = call
  const chosen: CartGiftLine[] = body.giftList ?? body.exchangeList ?? []
  const dropped = chosen.filter(({ num }) => !num).map(({ storeMpId }) => Number(storeMpId))
  // Comes before the check of `refusal`, so that members can still remove goods after the cart has
  // dropped below the required amount.
  if (dropped.length) return void dropRows(cartExtras, (extra) => isOfDeal(extra) && dropped.includes(extra.skuId))

  // An empty list passes even if the deal isn't reached, and then clears the earlier choice.
  if (chosen.length && refusal) throw refuse(refusal)
  // Ids are compared as strings, so 12 and "12" count as the same goods.
  if (new Set(chosen.map(({ storeMpId }) => String(storeMpId))).size < chosen.length) throw refuse('请勿重复选择')
  if (chosen.length > (deal.kinds ?? 0)) throw refuse(`最多只可选择${deal.kinds}种商品哦~`)
  // Checks the whole list before anything is changed, so a refusal for the second item leaves the
  // earlier choice intact.
  for (const { storeMpId, num } of chosen) {
    const offer = offers.find(({ skuId }) => skuId === Number(storeMpId))
    if (!offer) throw refuse('该商品不在活动中')
    // The lower limit wins: with `most` 3 and 2 in stock, choosing 3 is refused. The area is the
    // one saved for the cart, not one from the request.
    const maxNum = Math.min(offer.most, sellableStockOf(offer, areaCodeOfCart({ memberId: member.id, businessType })))
    if (!Number.isInteger(Number(num)) || num < 0 || num > maxNum) throw refuse(`该商品最多可选${maxNum}件`)
  }
  dropRows(cartExtras, isOfDeal)
  for (const { storeMpId, num } of chosen) {
    // The id is computed inside the loop, after the previous row was added to the list from which
    // `nextId` works.
    const own = { id: nextId(cartExtras), memberId: member.id, businessType, dealId: deal.id }
    cartExtras.push({ ...own, skuId: Number(storeMpId), num: Number(num) })
  }
}

export default defineServices({
  'GET /frontier-trade-web/frontapi/cart/gift/hermes/list': needsLogin(makeDealExtrasHandler('giftList')),
  'GET /frontier-trade-web/frontapi/cart/exchange/hermes/list': needsLogin(makeDealExtrasHandler('exchangeList')),
  'POST /frontier-trade-web/frontapi/cart/gift/edit/update': needsLogin(saveChosenDealExtras),
})
