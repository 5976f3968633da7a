import type { ReturnRecord } from '@/api/after-sale'
import { returnStatus, returnTypes } from '@/api/codes/return'
import { returnedNum } from './return-line'

const sum = (...amounts: (number | null | undefined)[]) =>
  amounts.reduce<number>((cents, amount) => cents + Math.round((amount ?? 0) * 100), 0) / 100

export const refundOf = ({ actualUnionReturnAmount, freight, compensatoryAmount }: ReturnRecord) =>
  sum(actualUnionReturnAmount, freight, compensatoryAmount)

/**
 * Returns a refund's two parts: cash, and assets of the account such as points or gift cards. The service may leave out
 * one part. The missing part is 0 if the other is the whole refund, and otherwise unknown (`NaN`).
 */
function partsOf(record: ReturnRecord) {
  const { actualUnionReturnAmount: whole, actualReturnAmount: cash, actualReturnAccountAsset: assets } = record
  const rest = (other?: number | null) => ((other ?? 0) >= (whole ?? 0) ? 0 : NaN)
  return { cash: cash ?? rest(assets), assets: assets ?? rest(cash) }
}
export const cashRefundOf = (record: ReturnRecord) => sum(partsOf(record).cash, record.freight)
export const assetRefundOf = (record: ReturnRecord) => partsOf(record).assets

const { refused, turnedBack, revoked } = returnStatus
const toNothing: number[] = [refused, turnedBack, revoked]
export const hasComeToNothing = ({ returnStatus: status }: Pick<ReturnRecord, 'returnStatus'>) =>
  toNothing.includes(status)

/**
 * Returns the number of points that the shopper gets back beside the money. Exchanges, price adjustments and returns
 * that were refused or revoked give none.
 */
export const pointsRefundOf = (record: Pick<ReturnRecord, 'type' | 'returnStatus' | 'returnProduct'>) =>
  record.type >= returnTypes.exchange || hasComeToNothing(record)
    ? 0
    : (record.returnProduct ?? []).reduce(
        (points, line) => points + (line.productPricePoint ?? 0) * returnedNum(line),
        0,
      )

/**
 * Returns the amount that is refunded to the wallet. The service sends no such field, so it is the rest of the
 * account's assets after commission, gift cards and points. These amounts may be rounded up, so the rest is limited to
 * at least 0.
 */
export const walletRefundOf = (record: ReturnRecord) => {
  const { actualReturnCommission, actualReturnGiftCard, actualReturnPointMoney } = record
  const others = sum(actualReturnCommission, actualReturnGiftCard, actualReturnPointMoney)
  return Math.max(0, sum(assetRefundOf(record), -others))
}
