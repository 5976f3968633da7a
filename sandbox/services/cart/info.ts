import { businessTypes } from '@/api/codes/cart'
import { businessStatuses } from '@/api/codes/store'
import type { CartActivity, CartDiscount, CartInfo, CartItem, CartPromotion, CartStore, CartSummary } from '@/api/cart'
import { HermesType } from '@/api/codes/promotion'
import {
  businessTypeOf,
  canBuyFromCart,
  paidDepositLinesOf,
  isAvailable,
  isDepositPreSale,
  isPurchaseLimitReached,
  pieceCountInPromotion,
  pricedLinesOf,
  type PricedLine,
} from './priced-lines'
import { calculateDiscounts } from '../checkout/estimate'
import { allowsCoupons } from '../checkout/goods'
import type { ChosenGoods } from '../../chosen-goods'
import { defineAlternatives, refuseGuests, defineServices, type Call } from '../../service'
import {
  saveAreaCodeOfCart,
  canPickUpAtStation,
  cartExtras,
  cartLinesOf,
  couponOffersForStore,
  findDealsFor,
  productAndSkuById,
  grouponById,
  grouponPeriodOf,
  isCartDividedByStore,
  isOnAir,
  liveRooms,
  now,
  optionTextOf,
  roundYuan,
  stationById,
  storeById,
  timeText,
  totalPieces,
  toCents,
  totalYuan,
  toYuan,
  type CartExtra,
  type CartLine,
  type Member,
  type Product,
} from '../../world'

const checkoutKindOf = (value: PricedLine) =>
  isDepositPreSale(value) ? businessTypes.deposit : value.line.businessType
/** Whether deals and coupons can lower the line's price. */
export const allowsDiscounts = (value: PricedLine) => allowsCoupons(checkoutKindOf(value), value.product)

type DealProgress = ReturnType<typeof findDealsFor<PricedLine>>[number]

/** Groups cart lines by a key, in the order in which the keys first appear. */
const groupBy = <Key>(values: PricedLine[], keyOf: (value: PricedLine) => Key) =>
  [...new Set(values.map(keyOf))].map((key) => [key, values.filter((value) => keyOf(value) === key)] as const)

function chosenGoodsFields(product: Product, { extras, parts, combo, comboParts, comboPrice }: ChosenGoods) {
  const fields: Partial<CartItem> = {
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
          // Leaves out the main product of the combo, since the cart line itself shows it.
          packageList: comboParts.slice(1).map(({ product, sku, price, stock, num }) => ({
            storeMpId: sku.id,
            parentId: product.id,
            picUrl: sku.picture,
            chineseName: product.name,
            attr: optionTextOf(sku),
            price,
            stockNum: stock,
            status: stock ? undefined : 2,
            num,
          })),
        },
      ],
    },
  }
  return fields
}

/** Returns the status of a cart line. 2: sold out; 3: running low; 4: no longer sold; 6: not sold in the area. */
function lineStatusOf({ product, contents, stock, price, preSale }: PricedLine) {
  if (preSale) return undefined // the goods were reserved when the deposit was paid
  if (product.isOffSale || !contents) return 4
  if (!price.canDeliver) return 6
  if (!stock) return 2
  return stock < 10 ? 3 : undefined
}

/**
 * Returns a cart line as the app receives it. `left` is the amount in cents that remains to be paid for the line after
 * all deals and coupons.
 */
function cartItemOf(value: PricedLine, member?: Member, left = Infinity): CartItem {
  const { line, product, sku, price, contents, stock, amount, preSale } = value
  const { pays, sale, promotion } = price
  const isPromoted = promotion?.price === pays
  return {
    itemId: line.id,
    storeMpId: sku.id,
    parentId: product.id,
    refId: undefined, // the app gets this id with the neighbours' purchase or store that contains the line
    liveId: line.liveId,
    num: line.num,
    checked: Number(line.isChecked),
    disable: Number(isDepositPreSale(value)),
    presell: preSale && {
      deposit: toYuan(preSale.deposit),
      status: now() < preSale.from ? 1 : 2,
      balanceDueStartTime: timeText(preSale.from),
      balanceDueEndTime: timeText(preSale.until),
    },
    noGoodsButShow: Number(isPurchaseLimitReached(value)),
    status: lineStatusOf(value),
    picUrl: sku.picture,
    chineseName: product.name,
    attr: optionTextOf(sku),
    price: isPromoted ? sale : pays,
    hermesPrice: contents?.combo ? contents.comboParts[0].price : isPromoted ? pays : null,
    // Price of the product alone, after deals and coupons. Its extras are shown with prices of their own.
    estimatePrice: !contents?.combo && left < toCents(amount) ? roundYuan((pays * left) / toCents(amount)) : null,
    useVipPrice: !isPromoted && pays < sale,
    stockNum: stock,
    singleTagList: storeById(product.storeId)!.isOwn ? [{ tagName: '直营' }] : [],
    ...(isPromoted && {
      availableQuantity:
        member && promotion.quota !== undefined
          ? promotion.quota - pieceCountInPromotion(promotion.id, cartLinesOf(member.id, line.businessType)) + line.num
          : null,
      limitQuantity: promotion.sellsMore ? promotion.quota : promotion.perMember,
      overLimitCanBuy: promotion.sellsMore,
      optionTagList: [{ tagName: promotion.tag }],
      singleDiscountTagList: [
        { id: promotion.id, tagName: promotion.title, tips: `每件已优惠${roundYuan(sale - pays).toFixed(2)}元` },
      ],
      secondKill:
        promotion.type === HermesType.seckill
          ? { hermesId: promotion.id, startTime: timeText(promotion.startTime), endTime: timeText(promotion.endTime) }
          : null,
    }),
    ...(contents && chosenGoodsFields(product, contents)),
  }
}

/** Whether the order will include a surprise gift, which is drawn when the order is placed. */
const hasSurpriseGift = ({ deal, reached }: Pick<DealProgress, 'deal' | 'reached'>) => !!reached && !!deal.surprises

function dealRow({ deal, amount, reached, next }: DealProgress): CartPromotion {
  const missing = next && roundYuan(next.least - amount).toFixed(2)
  const offers = {
    [HermesType.addOn]: reached ? '已可加价换购商品' : `再买${missing}元可加价换购`,
    [HermesType.moneyOff]: [reached && `已减${reached.off}元`, next && `再买${missing}元可减${next.off}元`]
      .filter(Boolean)
      .join('，'),
    [HermesType.gift]: reached ? (deal.surprises ? '已可获得赠品' : '已可选择赠品') : `再买${missing}元可得赠品`,
  }
  return {
    hermesId: deal.id,
    type: deal.type,
    subType: deal.type + 1,
    tagName: deal.tag,
    tips: offers[deal.type],
    hasGift: Number(deal.type === HermesType.gift && !!reached && !deal.surprises),
    hasExchange: Number(deal.type === HermesType.addOn && !!reached),
    satisfyLimit: !next,
  }
}

const dealExtraPriceOf = ({ deal }: DealProgress, extra: CartExtra) =>
  deal.extras!.find(({ skuId }) => skuId === extra.skuId)!.price

function chosenDealExtraRows(progress: DealProgress, extras: CartExtra[]) {
  if (!progress.reached) return []
  const { deal } = progress
  return extras
    .filter(({ dealId }) => dealId === deal.id)
    .map((extra) => {
      const { product, sku } = productAndSkuById(extra.skuId)!
      return {
        itemId: extra.id,
        storeMpId: extra.skuId,
        hermesId: deal.id,
        storeId: product.storeId,
        picUrl: sku!.picture,
        chineseName: product.name,
        price: dealExtraPriceOf(progress, extra),
        num: extra.num,
      }
    })
}

/** Returns the price of a cart line without any promotion. The goods of a combo count as if bought separately. */
const ordinaryAmountOf = ({ line, price, contents }: PricedLine) =>
  contents?.combo
    ? totalYuan(contents.comboParts.map(({ sale, num }) => sale * num)) * line.num
    : (price.sale + (contents?.extraPrice ?? 0)) * line.num

/** Returns the totals of a cart. `values` are the checked lines that can be bought. */
function cartSummaryOf(values: PricedLine[], extras: CartExtra[], couponDiscountAmount: number): CartSummary {
  const deals = findDealsFor(values)
  const addOns = totalYuan(
    deals.flatMap((deal) => chosenDealExtraRows(deal, extras)).map(({ price, num }) => price * num),
  )
  const dealDiscounts = (isPlatform: boolean): CartDiscount[] =>
    deals
      .filter(({ deal, off }) => off && !!deal.isPlatform === isPlatform)
      .map(({ deal, lines, off, reached }) => ({
        tagName: deal.tag,
        tips: `满${reached!.least}元减${off}元`,
        discountAmount: off,
        productPicUrls: lines.map(({ sku }) => sku.picture),
      }))
  /** Lines that cost less than usual, grouped by the reason: a combo, a promotion or the member price. */
  const lowered = groupBy(
    values.filter((value) => ordinaryAmountOf(value) > value.amount),
    ({ contents, price }) =>
      contents?.combo ? '套餐优惠' : price.promotion?.price === price.pays ? price.promotion.title : '会员价',
  )
  const lowerPrices = lowered.map(([tips, values]) => ({
    tagName: '优惠价',
    tips,
    discountAmount: totalYuan(values.map((value) => ordinaryAmountOf(value) - value.amount)),
    productPicUrls: values.map(({ sku }) => sku.picture),
  }))
  const storeSummaryHermesList = dealDiscounts(false)
  const platformSummaryHermesList = [...lowerPrices, ...dealDiscounts(true)]
  const [storeDiscountAmount, platformDiscountAmount] = [storeSummaryHermesList, platformSummaryHermesList].map(
    (list) => totalYuan(list.map(({ discountAmount }) => discountAmount)),
  )
  const totalDiscountAmount = roundYuan(storeDiscountAmount + platformDiscountAmount + couponDiscountAmount)
  const totalOriginalAmount = totalYuan([...values.map(ordinaryAmountOf), addOns])
  return {
    totalNum: totalPieces(values.map(({ line }) => line)),
    totalAmount: roundYuan(totalOriginalAmount - totalDiscountAmount),
    totalOriginalAmount,
    totalDiscountAmount,
    discountAmount: totalDiscountAmount,
    storeDiscountAmount,
    platformDiscountAmount,
    couponDiscountAmount,
    storeSummaryHermesList,
    platformSummaryHermesList,
  }
}

function storeFields(storeId: number, values: PricedLine[]): Omit<CartStore, 'cartStoreHermesList'> {
  const room = liveRooms.find((room) => room.storeId === storeId && isOnAir(room))
  return {
    storeId,
    storeName: storeById(storeId)!.name,
    hasCoupon: values.some(allowsDiscounts) && couponOffersForStore(storeId).length > 0,
    liveStatus: Number(!!room),
    liveId: room?.id,
    businessStatus: businessStatuses.open,
    distributionStatus: 0,
  }
}

/**
 * Returns one store's part of the cart. Lines with the same deal form a group, and those without a deal form the last
 * one.
 */
function cartStoreOf(
  storeId: number,
  values: PricedLine[],
  extras: CartExtra[],
  toItem: (value: PricedLine) => CartItem,
): CartStore {
  // Scan shopping has no delivery: shoppers are in the store and take the goods home themselves.
  const delivery = values[0].line.businessType === businessTypes.scan ? undefined : storeById(storeId)!.delivery
  const isCheckedAndBuyable = (value: PricedLine) => value.line.isChecked && canBuyFromCart(value)
  const amount = totalYuan(values.filter(isCheckedAndBuyable).map(({ amount }) => amount))
  const groups = findDealsFor(values)
    .filter(({ deal }) => !deal.isPlatform)
    .map(({ deal, lines }) => {
      // Only checked lines count towards the amount that the deal requires.
      const progress = findDealsFor(lines.filter(isCheckedAndBuyable)).find((found) => found.deal === deal) ?? {
        deal,
        lines: [],
        amount: 0,
        reached: undefined,
        next: deal.steps[0],
        off: 0,
      }
      const chosen = chosenDealExtraRows(progress, extras)
      return {
        lines,
        group: {
          hermesList: [dealRow(progress)],
          itemList: lines.map(toItem),
          sendGift: Number(hasSurpriseGift(progress)),
          giftList: deal.type === HermesType.gift ? chosen : [],
          exchangeList: deal.type === HermesType.addOn ? chosen : [],
        },
      }
    })
  const others = values.filter((value) => !groups.some(({ lines }) => lines.includes(value)))
  return {
    ...storeFields(storeId, values),
    o2o: delivery && {
      time: delivery.minutes,
      needDeliveryAmount: roundYuan(Math.max(0, delivery.minAmount - amount)),
    },
    cartStoreHermesList: [
      ...groups.map(({ group }) => group),
      ...(others.length ? [{ itemList: others.map(toItem) }] : []),
    ],
  }
}

const groupByStore = (values: PricedLine[]) => groupBy(values, ({ product }) => product.storeId)

function cartInfo(found: PricedLine[], member?: Member, businessType: number = businessTypes.mall): CartInfo {
  const extras = cartExtras.filter((extra) => extra.memberId === member?.id && extra.businessType === businessType)
  /**
   * Whether the goods belong to a nearby store that doesn't deliver to the member's area. The cart lists such stores
   * separately.
   */
  const isTooFar = ({ product, price }: PricedLine) => !!storeById(product.storeId)!.delivery && !price.canDeliver
  const [tooFar, near] = [found.filter(isTooFar), found.filter((value) => !isTooFar(value))]
  const valid = near.filter(isAvailable)
  const checked = valid.filter((value) => value.line.isChecked && canBuyFromCart(value))
  const { payables, couponsOff } = calculateDiscounts(businessType, checked, member)
  const toItem = (value: PricedLine) => cartItemOf(value, member, payables[checked.indexOf(value)]?.left)
  const toInvalidItem = (value: PricedLine) => ({ ...cartItemOf(value, member), refId: value.line.campaignId })
  return {
    cartStoreList: valid.length
      ? groupByStore(valid).map(([id, values]) => cartStoreOf(id, values, extras, toItem))
      : null,
    cartSummary: cartSummaryOf(checked, extras, toYuan(couponsOff)),
    hermesList: findDealsFor(checked)
      .filter(({ deal }) => deal.isPlatform)
      .map(dealRow),
    invalidCartStoreList: groupByStore(tooFar).map(([id, values]) => ({
      ...storeFields(id, values),
      distributionStatus: 1,
      cartStoreHermesList: [{ itemList: values.map(toInvalidItem) }],
    })),
    invalidItemList: near.filter((value) => !isAvailable(value)).map(toInvalidItem),
    communityGrouponMpNums:
      member && businessType !== businessTypes.communityGroup
        ? cartLinesOf(member.id, businessTypes.communityGroup).length
        : 0,
  }
}

/** Returns the lines of the requested cart. Scan shopping and single-store apps have a separate cart for each store. */
function cartLinesFor({ query, member }: Call): PricedLine[] {
  if (!member) return []
  const businessType = businessTypeOf(query)
  const deposits = businessType === businessTypes.scan ? [] : paidDepositLinesOf(member, businessType)
  return [...pricedLinesOf(cartLinesOf(member.id, businessType), member), ...deposits].filter(
    ({ product }) => !isCartDividedByStore(businessType) || !query.refId || product.storeId === Number(query.refId),
  )
}

/** Returns the cart for neighbours' purchases. Each purchase is listed and paid for separately. */
function neighbourhoodCart({ query, member }: Call): Partial<CartInfo> {
  const subType = Number(query.subType ?? HermesType.communityPickup)
  const businessType = businessTypes.communityGroup
  // If the request names a pickup station, `regionCode` is the station's region and not the member's, so it isn't
  // saved.
  if (member && !query.selfLiftingId) saveAreaCodeOfCart({ memberId: member.id, businessType }, query.regionCode)
  const lines = cartLinesOf(member?.id ?? 0, businessType).filter(
    ({ campaignId }) => grouponById(campaignId)?.subType === subType,
  )
  const cartInfoOf = (lines: CartLine[]) => cartInfo(pricedLinesOf(lines, member), member, businessType)
  const station = stationById(query.selfLiftingId)
  const cartViewList = [...new Set(lines.map(({ campaignId }) => campaignId!))].flatMap((refId): CartActivity[] => {
    const { cartStoreList, cartSummary } = cartInfoOf(lines.filter(({ campaignId }) => campaignId === refId))
    const groupon = grouponById(refId)!
    const activity = {
      name: groupon.title,
      endTime: timeText(grouponPeriodOf(groupon).endTime),
      hermesId: refId,
      communityHermesId: refId,
    }
    const invalidSelfLifting =
      subType === HermesType.communityPickup &&
      !!query.selfLiftingId &&
      !(station && canPickUpAtStation(station, groupon))
    return cartStoreList
      ? [{ refId, cartViewCommunityGrouponInfo: activity, invalidSelfLifting, cartStoreList, cartSummary }]
      : []
  })
  const { invalidCartStoreList, invalidItemList } = cartInfoOf(lines)
  return { cartViewList, invalidCartStoreList, invalidItemList }
}

export const alternatives = defineAlternatives({
  'GET /frontier-trade-web/frontapi/cart/info/list'({ data }: { data: CartInfo }) {
    const stores = [...(data.cartStoreList ?? []), ...(data.invalidCartStoreList ?? [])]
    const groups = stores.flatMap(({ cartStoreHermesList }) => cartStoreHermesList)
    for (const line of [...groups.flatMap(({ itemList }) => itemList), ...(data.invalidItemList ?? [])]) {
      if (productAndSkuById(line.parentId)?.product.skus.length === 1) line.parentId = 0
      if (line.stockNum > 99) Object.assign(line, { stockNum: '99+' })
      // A real service may also send groups of extras, parts or combo goods from which nothing was chosen.
      line.cartItemMaterialGroupList?.push({})
      line.combinationGroupList?.unshift({})
      line.packageHermes?.groupList?.push({})
    }
  },
  'GET /frontier-trade-web/frontapi/cart/count/get': refuseGuests,
})

export default defineServices({
  'GET /frontier-trade-web/frontapi/cart/community/list': neighbourhoodCart,
  'GET /frontier-trade-web/frontapi/cart/info/list'(call) {
    const { query, member } = call
    const businessType = businessTypeOf(query)
    if (member) saveAreaCodeOfCart({ memberId: member.id, businessType }, query.regionCode)
    return cartInfo(cartLinesFor(call), member, businessType)
  },

  /**
   * Returns the number of pieces in the cart. These don't count:
   * - goods that are sold out or not sold in the member's area
   * - goods of a promotion from which the member can't buy more
   * - pre-sales whose deposit is paid
   */
  'GET /frontier-trade-web/frontapi/cart/count/get'(call) {
    const found = cartLinesFor(call)
    const countsForBadge = (value: PricedLine) => isAvailable(value) && !isPurchaseLimitReached(value) && !value.preSale
    return totalPieces(found.filter(countsForBadge).map(({ line }) => line))
  },
})
