import { goodsNamed } from '../goods/goods'
import { day, now } from '../tools/clock'
import { table } from '../tools/table'

/** Stands for one piece of a product. Whoever types in its password has it from then on. */
export interface PickingCard {
  code: string
  /** Nobody's yet. */
  memberId?: number
  password: string
  skuId: number
  boundAt?: number
  usedAt?: number
  endTime: number
}

const card = (code: string, goods: string, own: Partial<PickingCard> = {}): PickingCard => ({
  code,
  password: `LMPC${code}`,
  skuId: goodsNamed(goods).skus[0].id,
  endTime: now() + 200 * day,
  ...own,
})

export const pickingCards = table<PickingCard>(
  'picking-cards',
  () => [
    card('60010001', '黄油曲奇礼盒', { memberId: 10001, boundAt: now() - 3 * day }),
    card('60010002', '五常稻花香大米'),
  ],
  { isKept: true },
)

export const pickingCardOf = (code: unknown, memberId: number) =>
  pickingCards.find((card) => card.code === String(code) && card.memberId === memberId)

export const isPickable = ({ usedAt, endTime }: PickingCard) => !usedAt && endTime > now()
