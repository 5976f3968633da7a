import { day, now } from '../tools/clock'
import { table } from '../tools/table'

/** Pays any order until it is empty. Whoever types in its password has it from then on. */
export interface GiftCard {
  id: number
  /** Nobody's yet. */
  memberId?: number
  name: string
  password: string
  faceValue: number
  balance: number
  boundAt?: number
  endTime?: number
}

export const giftCards = table<GiftCard>(
  'gift-cards',
  () => [
    {
      id: 1,
      memberId: 10001,
      name: 'Lumeno礼品卡',
      password: 'LMGC000000000001',
      faceValue: 100,
      balance: 63.4,
      boundAt: now() - 20 * day,
    },
    {
      id: 2,
      memberId: 10001,
      name: '中秋礼品卡',
      password: 'LMGC000000000002',
      faceValue: 50,
      balance: 50,
      boundAt: now() - 5 * day,
      endTime: now() + 300 * day,
    },
    { id: 3, name: '生日礼品卡', password: 'LMGC202612312026', faceValue: 200, balance: 200 },
  ],
  { isKept: true },
)

export const giftCardsOf = (memberId: number) => giftCards.filter((card) => card.memberId === memberId)
export const isSpendable = ({ balance, endTime = Infinity }: GiftCard) => balance > 0 && endTime > now()
