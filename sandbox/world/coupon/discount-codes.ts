import { day, endOfDay, now, startOfDay } from '../tools/clock'
import { nextId, table } from '../tools/table'

export interface DiscountCode {
  id: number
  code: string
  /**
   * Kind of discount. 4201: an amount in yuan (`off`); 4202: a rate (`rate`), with a largest discount in yuan
   * (`mostOff`).
   */
  subType: 4201 | 4202
  /** Amount in yuan from which the discount code can be used. */
  least: number
  /** Tenths of the price that remain to be paid. 9.5 means 5 % off. */
  rate?: number
  off?: number
  mostOff?: number
  /** Text for the shopper, if somebody earns by the use of the code. */
  rebate?: string
  startTime: number
  endTime: number
}

const span = { startTime: startOfDay() - day, endTime: endOfDay(60) }

export const discountCodes: DiscountCode[] = [
  { id: 1, code: 'HELLO5', subType: 4201, least: 39, off: 5, ...span },
  { id: 2, code: 'LUMENO95', subType: 4202, least: 100, rate: 9.5, mostOff: 30, ...span },
  { id: 3, code: 'BIG50', subType: 4201, least: 800, off: 50, ...span },
  {
    id: 4,
    code: 'MAKER88',
    subType: 4202,
    least: 100,
    rate: 8.8,
    mostOff: 20,
    rebate: '使用此优惠码下单，订单完成后推荐人可获得返利，您享受的优惠不受影响。',
    ...span,
  },
  {
    id: 5,
    code: 'AUTUMN10',
    subType: 4201,
    least: 99,
    off: 10,
    startTime: span.startTime - 60 * day,
    endTime: span.startTime,
  },
]

interface MemberDiscountCode {
  id: number
  memberId: number
  codeId: number
  /** Time at which the member has used the discount code. Each member can use it once. */
  usedAt?: number
}

export const memberDiscountCodes = table<MemberDiscountCode>('member-codes', () =>
  [1, 3, 4, 5].map((codeId, index) => ({ id: index + 1, memberId: 10001, codeId })),
)

export const discountCodeByText = (text: unknown) => {
  const name = String(text ?? '')
    .trim()
    .toUpperCase()
  return discountCodes.find(({ code }) => code === name)
}

export const findMemberDiscountCode = (memberId: number, codeId: number) =>
  memberDiscountCodes.find((own) => own.memberId === memberId && own.codeId === codeId)

/** Gives a member the discount code. Returns `false` if the member has it already. */
export function addMemberDiscountCode(memberId: number, codeId: number) {
  if (findMemberDiscountCode(memberId, codeId)) return false
  memberDiscountCodes.push({ id: nextId(memberDiscountCodes), memberId, codeId })
  return true
}

export const isDiscountCodeUsable = ({ codeId, usedAt }: MemberDiscountCode) =>
  !usedAt && discountCodes.find(({ id }) => id === codeId)!.endTime > now()
