import type { ReturnRecord } from '@/api/after-sale'

const sum = (...amounts: (number | null | undefined)[]) =>
  amounts.reduce<number>((cents, amount) => cents + Math.round(Number(amount ?? 0) * 100), 0) / 100

export const refundOf = ({ actualUnionReturnAmount, freight, compensatoryAmount }: ReturnRecord) =>
  sum(actualUnionReturnAmount, freight, compensatoryAmount)
export const cashRefundOf = ({ actualReturnAmount, freight }: ReturnRecord) => sum(actualReturnAmount, freight)
