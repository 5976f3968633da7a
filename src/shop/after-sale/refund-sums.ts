import type { ReturnRecord } from '@/api/after-sale'

const sum = (...amounts: (number | null | undefined)[]) =>
  amounts.reduce<number>((cents, amount) => cents + Math.round(Number(amount ?? 0) * 100), 0) / 100

export const refundOf = ({ actualUnionReturnAmount, freight, compensatoryAmount }: ReturnRecord) =>
  sum(actualUnionReturnAmount, freight, compensatoryAmount)
export const cashRefundOf = ({ actualReturnAmount, freight }: ReturnRecord) => sum(actualReturnAmount, freight)

const givesNothing = [4020, 4041, 9000]
/** What points goods have cost comes back beside the money. */
export const pointsRefundOf = ({ returnStatus, returnProduct }: Pick<ReturnRecord, 'returnStatus' | 'returnProduct'>) =>
  givesNothing.includes(returnStatus)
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
