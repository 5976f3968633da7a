import { seededPick } from '../tools/seeded-random'
import { table } from '../tools/table'

/** Banks with their clearing codes (`code`) and the first digits of their cards (`starts`). */
export const banks = [
  { id: 1, name: '工商银行', code: '102', starts: ['622202', '621226', '621225'] },
  { id: 2, name: '农业银行', code: '103', starts: ['622848', '623052'] },
  { id: 3, name: '中国银行', code: '104', starts: ['621661', '621785', '601382'] },
  { id: 4, name: '建设银行', code: '105', starts: ['621700', '622700', '436742'] },
  { id: 5, name: '交通银行', code: '301', starts: ['622260', '622262'] },
  { id: 6, name: '招商银行', code: '308', starts: ['621486', '622588', '621483'] },
  { id: 7, name: '邮储银行', code: '403', starts: ['621799', '622188'] },
  { id: 8, name: '中信银行', code: '302', starts: ['622690', '621771'] },
  { id: 9, name: '光大银行', code: '303', starts: ['622660', '621492'] },
  { id: 10, name: '民生银行', code: '305', starts: ['622622', '621691'] },
  { id: 11, name: '浦发银行', code: '310', starts: ['622521', '621793'] },
  { id: 12, name: '兴业银行', code: '309', starts: ['622909', '622908'] },
  { id: 13, name: '平安银行', code: '307', starts: ['622155', '621626'] },
  { id: 14, name: '广发银行', code: '306', starts: ['622568', '621462'] },
]

/**
 * Returns the bank that has issued a card. Unknown numbers get an arbitrary bank, so that every number can be used for
 * trying out.
 */
export const bankOf = (cardNumber: string) =>
  banks.find(({ starts }) => starts.some((start) => cardNumber.startsWith(start))) ??
  seededPick(banks, 'bank', cardNumber.slice(0, 6))

export interface BankCard {
  id: number
  memberId: number
  number: string
  /** Mobile number that the bank knows for this card. */
  mobile: string
}

export const bankCards = table<BankCard>('bankCards', () => [])
export const bankCardsOf = (memberId: number) => bankCards.filter((card) => card.memberId === memberId)
