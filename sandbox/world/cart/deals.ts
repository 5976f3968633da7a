import { HermesType, type HermesTypeOf } from '@/api/codes/promotion'
import { productByName, isPrepaidCard, type Product } from '../goods/goods'
import { totalYuan } from '../tools/money'
import { table } from '../tools/table'

/** Promotion that applies from a certain amount: money off, a gift, or another product at a lower price (an add-on). */
export interface Deal {
  id: number
  type: HermesTypeOf<'addOn' | 'moneyOff' | 'gift'>
  tag: string
  storeIds: number[]
  /** Whether the promotion spans several stores, whose goods count together. */
  isPlatform?: boolean
  /**
   * Steps of the promotion, lowest first. `least` is the amount in yuan from which a step applies, `off` the discount
   * in yuan. Gifts and add-ons have one step, with an `off` of 0.
   */
  steps: { least: number; off: number }[]
  /**
   * Gifts or add-ons that the shopper can choose once the step is reached. `price` is the price of a piece in yuan,
   * `most` the largest number of pieces.
   */
  extras?: { skuId: number; price: number; most: number }[]
  /** Largest number of different `extras` that the shopper can choose. */
  kinds?: number
  /**
   * Ids of the variants that can be surprise gifts. One of those in stock is drawn at random and added to the order.
   */
  surprises?: number[]
}

const makeDealExtra = (name: string, price = 0, most = 1) => ({ skuId: productByName(name).skus[0].id, price, most })

export const deals: Deal[] = [
  {
    id: 1700001,
    type: HermesType.moneyOff,
    tag: '满减',
    storeIds: [1005],
    steps: [
      { least: 299, off: 40 },
      { least: 599, off: 100 },
    ],
  },
  {
    id: 1700002,
    type: HermesType.moneyOff,
    tag: '跨店满减',
    storeIds: [1001, 1006, 1007, 1008],
    isPlatform: true,
    steps: [
      { least: 999, off: 80 },
      { least: 1999, off: 200 },
    ],
  },
  {
    id: 1800001,
    type: HermesType.gift,
    tag: '满赠',
    storeIds: [1004],
    steps: [{ least: 59, off: 0 }],
    extras: [makeDealExtra('缤纷棒棒糖'), makeDealExtra('海苔仙贝')],
    kinds: 1,
  },
  {
    id: 1800002,
    type: HermesType.gift,
    tag: '满赠',
    storeIds: [1001],
    steps: [{ least: 99, off: 0 }],
    surprises: ['手工冷制皂', '免烤甲油胶', '彩色回形针套装'].map((name) => productByName(name).skus[0].id),
  },
  {
    id: 1600001,
    type: HermesType.addOn,
    tag: '加价购',
    storeIds: [1008],
    steps: [{ least: 99, off: 0 }],
    extras: [
      makeDealExtra('洗碗海绵擦', 1.9, 3),
      makeDealExtra('鸡翅木筷子', 9.9, 2),
      makeDealExtra('大豆香薰蜡烛', 29.9),
    ],
    kinds: 2,
  },
]

export const dealById = (id: unknown) => deals.find((deal) => deal.id === Number(id))

/** Gift or add-on that the member has chosen in the cart. */
export interface CartExtra {
  id: number
  memberId: number
  businessType: number
  dealId: number
  skuId: number
  num: number
}
export const cartExtras = table<CartExtra>('cart-extras', () => [])

interface GoodsForDeals {
  product: Product
  /** Price of all pieces together, in yuan. */
  amount: number
  /**
   * Whether the goods already have a special price, such as in a combo or a flash sale. Such goods don't count for
   * deals.
   */
  isApart?: boolean
}

export const countsForDeal = (deal: Deal, { product, isApart }: GoodsForDeals) =>
  !isApart && !isPrepaidCard(product) && deal.storeIds.includes(product.storeId)

/**
 * Returns the deals for which some of these goods count. `reached` is the highest step of the deal that the goods'
 * price reaches, `next` the step after it. Either can be missing.
 */
export const findDealsFor = <Line extends GoodsForDeals>(bought: Line[]) =>
  deals.flatMap((deal) => {
    const lines = bought.filter((line) => countsForDeal(deal, line))
    if (!lines.length) return []
    const amount = totalYuan(lines.map((line) => line.amount))
    const reached = deal.steps.findLast(({ least }) => least <= amount)
    return {
      deal,
      lines,
      amount,
      reached,
      next: deal.steps.find(({ least }) => least > amount),
      off: reached?.off ?? 0,
    }
  })
