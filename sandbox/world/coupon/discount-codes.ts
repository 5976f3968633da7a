import { day, startOfDay } from '../tools/clock'
import { table } from '../tools/table'

export interface DiscountCode {
  id: number
  code: string
  /** 4202 a rate up to a limit, 4201 an amount. */
  subType: 4201 | 4202
  least: number
  rate?: number
  off?: number
  mostOff?: number
  startTime: number
  endTime: number
}

const span = { startTime: startOfDay() - day, endTime: startOfDay() + 60 * day }

export const discountCodes: DiscountCode[] = [
  { id: 1, code: 'HELLO5', subType: 4201, least: 39, off: 5, ...span },
  { id: 2, code: 'LUMENO95', subType: 4202, least: 100, rate: 9.5, mostOff: 30, ...span },
  { id: 3, code: 'BIG50', subType: 4201, least: 800, off: 50, ...span },
]

export interface MemberCode {
  id: number
  memberId: number
  codeId: number
  /** Once for each member. */
  usedAt?: number
}

export const memberCodes = table<MemberCode>(
  'member-codes',
  () => [1, 3].map((codeId, place) => ({ id: place + 1, memberId: 10001, codeId })),
  { isKept: true },
)
