import { businessTypes } from '@/api/codes/cart'
import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import { findChosenGoods, type ChosenGoods } from '../../chosen-goods'
import { Refusal } from '../../service'
import {
  cartLinesOf,
  productAndSkuById,
  isCartDividedByStore,
  ordersOf,
  orderStatus,
  pieceCountAtPrice,
  priceOf,
  promotionOf,
  roundYuan,
  sellingAreaCodeOf,
  totalPieces,
  type CartLine,
  type Member,
  type PreSale,
  type Price,
  type Product,
  type Sku,
} from '../../world'

export const businessTypeOf = ({ businessType }: Record<string, any>) => Number(businessType ?? businessTypes.mall)

/** A cart line with its price and stock, for this member and area. */
export interface PricedLine {
  line: CartLine
  product: Product
  sku: Sku
  price: Price
  /** Chosen extras, parts and combo goods. If missing: some of them are no longer sold. */
  contents?: ChosenGoods
  stock: number
  /** Price in yuan of one piece, including its chosen extras, parts and combo goods. */
  each: number
  /** Price in yuan of all pieces. Pieces beyond the limit of a promotion cost the ordinary price. */
  amount: number
  /** Whether the goods are left out of deals, since they have a special price already. */
  isApart: boolean
  /** Terms of a pre-sale. Only set if the deposit is paid and the balance isn't. */
  preSale?: PreSale
}

/**
 * Returns the number of pieces in these cart lines that belong to a promotion. The purchase limit per member counts all
 * goods of a promotion together.
 */
export const pieceCountInPromotion = (promotionId: number, lines: CartLine[]) =>
  totalPieces(
    lines.filter(({ skuId, campaignId }) => {
      const product = productAndSkuById(skuId)?.product
      return product && promotionOf(product, campaignId)?.id === promotionId
    }),
  )

function findChosenGoodsIfValid(product: Product, sku: Sku, line: CartLine, areaCode: unknown) {
  try {
    return findChosenGoods(product, sku, line, areaCode)
  } catch (error) {
    if (error instanceof Refusal) return undefined
    throw error
  }
}

/**
 * Whether the line is a pre-sale with a deposit. Such goods can't be bought from the cart: the deposit is paid from the
 * product page, the balance from the order.
 */
export const isDepositPreSale = ({ preSale, price }: Pick<PricedLine, 'preSale' | 'price'>) =>
  !!preSale || price.promotion?.subType === HermesType.preSaleDeposit

export const pricedLinesOf = (lines: CartLine[], member?: Member): PricedLine[] =>
  lines.flatMap((line) => {
    const { product, sku } = productAndSkuById(line.skuId) ?? {}
    if (!product || !sku) return []
    const areaCode = sellingAreaCodeOf(line)
    const price = priceOf(product, sku, areaCode, member, line.campaignId)
    const contents = findChosenGoodsIfValid(product, sku, line, areaCode)
    const each = contents?.comboPrice ?? roundYuan(price.pays + (contents?.extraPrice ?? 0))
    const dearer = (price.sale - price.pays) * (line.num - pieceCountAtPrice(price, line.num))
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
        !!contents?.combo ||
        !!line.campaignId ||
        price.promotion?.type === HermesType.seckill ||
        isDepositPreSale({ price }),
    }
  })

/**
 * Returns cart lines for the pre-sales whose deposit the member has paid. The cart shows them until the balance is
 * paid.
 */
export const paidDepositLinesOf = ({ id: memberId }: Member, businessType: number): PricedLine[] =>
  ordersOf(memberId)
    .filter(({ preSale, status }) => preSale?.depositPaidAt && status === orderStatus.toPay)
    .flatMap(({ lines, preSale }) =>
      lines.map(({ id, skuId, num, price: pays }) => {
        const { product, sku } = productAndSkuById(skuId)!
        return {
          // The id of this line is negative, so that no saved cart line can have the same id.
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

/**
 * Whether the goods of a cart line are in stock and sold in the member's area. Goods of a neighbours' purchase are on
 * sale only between the purchase's start and end.
 */
export const isAvailable = ({ price, stock, line }: PricedLine) =>
  price.canDeliver && stock > 0 && (!line.campaignId || price.promotion?.status === hermesStatuses.running)

/** Whether the member has already bought as many pieces as the running promotion allows. */
export const isPurchaseLimitReached = ({ price: { promotion, pays } }: PricedLine) =>
  promotion?.quota === 0 && promotion.price === pays

export const canBuyFromCart = (value: PricedLine) =>
  isAvailable(value) && !isPurchaseLimitReached(value) && !isDepositPreSale(value)

/**
 * Returns the lines of a member's cart that can be bought in their area. `storeId` is ignored unless each store has its
 * own cart.
 */
export const buyableLinesOf = (member: Member, businessType: number, storeId?: unknown) =>
  pricedLinesOf(cartLinesOf(member.id, businessType), member)
    .filter(canBuyFromCart)
    .filter(({ product }) => !isCartDividedByStore(businessType) || !storeId || product.storeId === Number(storeId))

export const checkedBuyableLinesOf = (...cart: Parameters<typeof buyableLinesOf>) =>
  buyableLinesOf(...cart).filter(({ line }) => line.isChecked)
