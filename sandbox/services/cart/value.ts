import { businessTypes } from '@/api/codes/cart'
import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import { chosenGoods, type ChosenGoods } from '../../choice'
import { Refusal } from '../../service'
import {
  cartOf,
  goodsOf,
  isOfOneStore,
  ordersOf,
  orderStatus,
  piecesAtPrice,
  priceOf,
  promotionOf,
  roundYuan,
  sellingArea,
  totalNum,
  type CartLine,
  type Member,
  type PreSale,
  type Price,
  type Product,
  type Sku,
} from '../../world'

/** Which cart a request means. */
export const businessTypeOf = ({ businessType }: Record<string, any>) => Number(businessType ?? businessTypes.mall)

/** A line of a cart, and what it comes to for this shopper in this place. */
export interface LineValue {
  line: CartLine
  product: Product
  sku: Sku
  price: Price
  /** Nothing when a part of it is no longer sold. */
  contents?: ChosenGoods
  stock: number
  each: number
  amount: number
  isApart: boolean
  /** Its deposit is paid, the balance isn't. */
  preSale?: PreSale
}

/** A promotion's limit for a member counts all its goods together. */
export const piecesIn = (promotionId: number, lines: CartLine[]) =>
  totalNum(
    lines.filter(({ skuId, campaignId }) => {
      const product = goodsOf(skuId)?.product
      return product && promotionOf(product, campaignId)?.id === promotionId
    }),
  )

function contentsOf(product: Product, sku: Sku, line: CartLine, areaCode: unknown) {
  try {
    return chosenGoods(product, sku, line, areaCode)
  } catch (error) {
    if (error instanceof Refusal) return undefined
    throw error
  }
}

/** A deposit is no purchase yet: it is paid on the product's page, and the balance with its order. */
export const isPreSale = ({ preSale, price }: Pick<LineValue, 'preSale' | 'price'>) =>
  !!preSale || price.promotion?.subType === HermesType.preSaleDeposit

export const valuesOf = (lines: CartLine[], member?: Member): LineValue[] =>
  lines.flatMap((line) => {
    const { product, sku } = goodsOf(line.skuId) ?? {}
    if (!product || !sku) return []
    const areaCode = sellingArea(line)
    const price = priceOf(product, sku, areaCode, member, line.campaignId)
    const contents = contentsOf(product, sku, line, areaCode)
    const each = contents?.comboPrice ?? roundYuan(price.pays + (contents?.extraPrice ?? 0))
    const dearer = (price.sale - price.pays) * (line.num - piecesAtPrice(price, line.num))
    return {
      line,
      product,
      sku,
      price,
      contents,
      stock: product.isOffSale || !contents ? 0 : Math.min(price.stock, contents.stock),
      each,
      amount: roundYuan(each * line.num + dearer),
      isApart:
        !!contents?.combo || !!line.campaignId || price.promotion?.type === HermesType.seckill || isPreSale({ price }),
    }
  })

/** What the member has paid deposits for lies in the cart until the balance is paid. */
export const depositsOf = ({ id: memberId }: Member, businessType: number): LineValue[] =>
  ordersOf(memberId)
    .filter(({ preSale, status }) => preSale?.depositPaidAt && status === orderStatus.toPay)
    .flatMap(({ lines, preSale }) =>
      lines.map(({ id, skuId, num, price: pays }) => {
        const { product, sku } = goodsOf(skuId)!
        return {
          // Cart lines count from 1.
          line: { id: -id, memberId, skuId, num, isChecked: false, businessType },
          product,
          sku: sku!,
          price: { pays, sale: pays, market: pays, stock: num, canDeliver: true },
          contents: { extras: [], parts: [], comboParts: [], extraPrice: 0, stock: num },
          stock: num,
          each: pays,
          amount: roundYuan(pays * num),
          isApart: true,
          preSale,
        }
      }),
    )

/** Neither sold out nor kept from this place; what a neighbourhood buys together only while that is on. */
export const isOnSale = ({ price, stock, line }: LineValue) =>
  price.canDeliver && stock > 0 && (!line.campaignId || price.promotion?.status === hermesStatuses.running)

/** Who has had all that one may have at a price waits for the end of the promotion. */
export const isUsedUp = ({ price: { promotion, pays } }: LineValue) =>
  promotion?.quota === 0 && promotion.price === pays

export const canBuy = (value: LineValue) => isOnSale(value) && !isUsedUp(value) && !isPreSale(value)

/** What lies in a member's cart and can be bought where they shop. Some carts are those of one store. */
export const buyableValues = (member: Member, businessType: number, storeId?: unknown) =>
  valuesOf(cartOf(member.id, businessType), member)
    .filter(canBuy)
    .filter(({ product }) => !isOfOneStore(businessType) || !storeId || product.storeId === Number(storeId))

/** What such a cart comes to. */
export const tickedValues = (...cart: Parameters<typeof buyableValues>) =>
  buyableValues(...cart).filter(({ line }) => line.isChecked)
