import type { ReturnRecord } from '@/api/after-sale'
import { returnStatus, returnTypes } from '@/api/codes/return'
import { returnedCountOf } from './return-line'

const sumOfAmounts = (...amounts: (number | null | undefined)[]) =>
  amounts.reduce<number>((cents, amount) => cents + Math.round((amount ?? 0) * 100), 0) / 100

export const refundAmountOf = ({ actualUnionReturnAmount, freight, compensatoryAmount }: ReturnRecord) =>
  sumOfAmounts(actualUnionReturnAmount, freight, compensatoryAmount)

/**
 * Returns a refund's two parts: cash, and assets of the account such as points or gift cards. A part that the service
 * leaves out is 0 if the other is the whole refund, and otherwise unknown (`NaN`).
 */
function cashAndAssetsOf(record: ReturnRecord) {
  const { actualUnionReturnAmount: whole, actualReturnAmount: cash, actualReturnAccountAsset: assets } = record
  const missingPartBeside = (other?: number | null) => ((other ?? 0) >= (whole ?? 0) ? 0 : NaN)
  return { cash: cash ?? missingPartBeside(assets), assets: assets ?? missingPartBeside(cash) }
}
export const cashRefundOf = (record: ReturnRecord) => sumOfAmounts(cashAndAssetsOf(record).cash, record.freight)
export const assetRefundOf = (record: ReturnRecord) => cashAndAssetsOf(record).assets

const { refused, turnedBack, revoked } = returnStatus
const refusedOrRevoked: number[] = [refused, turnedBack, revoked]
export const wasRefusedOrRevoked = ({ returnStatus: status }: Pick<ReturnRecord, 'returnStatus'>) =>
  refusedOrRevoked.includes(status)

/**
 * Returns the number of points that the shopper gets back. Exchanges, price adjustments, and refused or revoked returns
 * give none.
 */
export const refundedPointsOf = (record: Pick<ReturnRecord, 'type' | 'returnStatus' | 'returnProduct'>) =>
  record.type >= returnTypes.exchange || wasRefusedOrRevoked(record)
    ? 0
    : (record.returnProduct ?? []).reduce(
        (points, line) => points + (line.productPricePoint ?? 0) * returnedCountOf(line),
        0,
      )

/**
 * Returns the amount that is refunded to the wallet, which the service doesn't send: the part of the account's assets
 * that isn't commission, gift cards or points. These amounts may be rounded up, so the result is limited to at least 0.
 */
export const walletRefundOf = (record: ReturnRecord) => {
  const { actualReturnCommission, actualReturnGiftCard, actualReturnPointMoney } = record
  const others = sumOfAmounts(actualReturnCommission, actualReturnGiftCard, actualReturnPointMoney)
  return Math.max(0, sumOfAmounts(assetRefundOf(record), -others))
}
