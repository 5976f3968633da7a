import type { ReturnRecord } from '@/api/after-sale'
import { returnStatus } from '@/api/return-status'

const sum = (...amounts: (number | null | undefined)[]) =>
  amounts.reduce<number>((cents, amount) => cents + Math.round(Number(amount ?? 0) * 100), 0) / 100

export const refundOf = ({ actualUnionReturnAmount, freight, compensatoryAmount }: ReturnRecord) =>
  sum(actualUnionReturnAmount, freight, compensatoryAmount)
export const cashRefundOf = ({ actualReturnAmount, freight }: ReturnRecord) => sum(actualReturnAmount, freight)

const { refused, turnedBack, revoked } = returnStatus
const givesNothing: number[] = [refused, turnedBack, revoked]
/** What points goods have cost comes back beside the money. */
export const pointsRefundOf = ({
  returnStatus: status,
  returnProduct,
}: Pick<ReturnRecord, 'returnStatus' | 'returnProduct'>) =>
  givesNothing.includes(status)
    ? 0
    : (returnProduct ?? []).reduce(
        (points, { productPricePoint = 0, num }) => points + Number(productPricePoint) * num,
        0,
      )

/** Of the account's assets only the others are told apart. */
export const walletRefundOf = (record: ReturnRecord) => {
  const { actualReturnAccountAsset, actualReturnCommission, actualReturnGiftCard, actualReturnPointMoney } = record
  const others = sum(actualReturnCommission, actualReturnGiftCard, actualReturnPointMoney)
  return sum(actualReturnAccountAsset, -others)
}
