import { HermesType, type HermesTypeOf } from '@/api/codes/promotion'
import { goodsNamed, isCard, type Product } from '../goods/goods'
import { totalYuan } from '../tools/money'
import { table } from '../tools/table'

/** A promotion on goods that are bought together. */
export interface Deal {
  id: number
  type: HermesTypeOf<'addOn' | 'moneyOff' | 'gift'>
  tag: string
  storeIds: number[]
  /** Counts the goods of all its stores together. */
  isPlatform?: boolean
  /** From the lowest; gifts and add-ons have one step without money off. */
  steps: { least: number; off: number }[]
  /** What may be chosen when the step is reached, for how much a piece, and how many pieces at most. */
  extras?: { skuId: number; price: number; most: number }[]
  /** How many different ones. */
  kinds?: number
  /** SKUs of which luck puts one into the parcel, as long as there are any. */
  surprises?: number[]
}

const extra = (name: string, price = 0, most = 1) => ({ skuId: goodsNamed(name).skus[0].id, price, most })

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
    extras: [extra('缤纷棒棒糖'), extra('海苔仙贝')],
    kinds: 1,
  },
  {
    id: 1800002,
    type: HermesType.gift,
    tag: '满赠',
    storeIds: [1001],
    steps: [{ least: 99, off: 0 }],
    surprises: ['手工冷制皂', '免烤甲油胶', '彩色回形针套装'].map((name) => goodsNamed(name).skus[0].id),
  },
  {
    id: 1600001,
    type: HermesType.addOn,
    tag: '加价购',
    storeIds: [1008],
    steps: [{ least: 99, off: 0 }],
    extras: [extra('洗碗海绵擦', 1.9, 3), extra('鸡翅木筷子', 9.9, 2), extra('大豆香薰蜡烛', 29.9)],
    kinds: 2,
  },
]

export const dealOf = (id: unknown) => deals.find((deal) => deal.id === Number(id))

/** What the member has chosen of a deal's gifts and add-ons. */
export interface CartExtra {
  id: number
  memberId: number
  businessType: number
  dealId: number
  skuId: number
  num: number
}
export const cartExtras = table<CartExtra>('cart-extras', () => [])

interface Bought {
  product: Product
  /** For all pieces. */
  amount: number
  /** Has a price of its own already, such as a combo or a seckill. */
  isApart?: boolean
}

export const isIn = (deal: Deal, { product, isApart }: Bought) =>
  !isApart && !isCard(product) && deal.storeIds.includes(product.storeId)

/** The deals that these goods belong to, with the step that they reach and the one that comes next. */
export const dealsOn = <Line extends Bought>(bought: Line[]) =>
  deals.flatMap((deal) => {
    const lines = bought.filter((line) => isIn(deal, line))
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
