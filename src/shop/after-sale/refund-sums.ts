import type { ReturnRecord } from '@/api/after-sale'
import { returnStatus } from '@/api/return-status'

const sum = (...amounts: (number | null | undefined)[]) =>
  amounts.reduce<number>((cents, amount) => cents + Math.round((amount ?? 0) * 100), 0) / 100

export const refundOf = ({ actualUnionReturnAmount, freight, compensatoryAmount }: ReturnRecord) =>
  sum(actualUnionReturnAmount, freight, compensatoryAmount)
export const cashRefundOf = ({ actualReturnAmount, freight }: ReturnRecord) => sum(actualReturnAmount, freight)

const { refused, turnedBack, revoked } = returnStatus
const toNothing: number[] = [refused, turnedBack, revoked]
export const hasComeToNothing = ({ returnStatus: status }: Pick<ReturnRecord, 'returnStatus'>) =>
  toNothing.includes(status)

/** What points goods have cost comes back beside the money. */
export const pointsRefundOf = (record: Pick<ReturnRecord, 'type' | 'returnStatus' | 'returnProduct'>) =>
  record.type === 4 || hasComeToNothing(record)
    ? 0
    : (record.returnProduct ?? []).reduce(
        (points, { productPricePoint = 0, num }) => points + productPricePoint * num,
        0,
      )

/** Of the account's assets only the others are told apart. */
export const walletRefundOf = (record: ReturnRecord) => {
  const { actualReturnAccountAsset, actualReturnCommission, actualReturnGiftCard, actualReturnPointMoney } = record
  const others = sum(actualReturnCommission, actualReturnGiftCard, actualReturnPointMoney)
  return sum(actualReturnAccountAsset, -others)
}
