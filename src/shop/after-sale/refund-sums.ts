import type { ReturnRecord } from '@/api/after-sale'

const sum = (...amounts: (number | null | undefined)[]) =>
  amounts.reduce<number>((cents, amount) => cents + Math.round(Number(amount ?? 0) * 100), 0) / 100

export const refundOf = ({ actualUnionReturnAmount, freight, compensatoryAmount }: ReturnRecord) =>
  sum(actualUnionReturnAmount, freight, compensatoryAmount)
export const cashRefundOf = ({ actualReturnAmount, freight }: ReturnRecord) => sum(actualReturnAmount, freight)

/** Of the account's assets only the others are told apart. */
export const walletRefundOf = (record: ReturnRecord) => {
  const { actualReturnAccountAsset, actualReturnCommission, actualReturnGiftCard, actualReturnPointMoney } = record
  const others = sum(actualReturnCommission, actualReturnGiftCard, actualReturnPointMoney)
  return sum(actualReturnAccountAsset, -others)
}
