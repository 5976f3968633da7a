import type { ReturnRecord } from '@/api/after-sale'
import { returnStatus, returnTypes } from '@/api/codes/return'
import { returnedNum } from './return-line'

const sum = (...amounts: (number | null | undefined)[]) =>
  amounts.reduce<number>((cents, amount) => cents + Math.round((amount ?? 0) * 100), 0) / 100

export const refundOf = ({ actualUnionReturnAmount, freight, compensatoryAmount }: ReturnRecord) =>
  sum(actualUnionReturnAmount, freight, compensatoryAmount)

/** One of a refund's two parts may be left out: there is none of it if the other is the whole. */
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

/** What points goods have cost comes back beside the money, unless they are exchanged or only their price is put right. */
export const pointsRefundOf = (record: Pick<ReturnRecord, 'type' | 'returnStatus' | 'returnProduct'>) =>
  record.type >= returnTypes.exchange || hasComeToNothing(record)
    ? 0
    : (record.returnProduct ?? []).reduce(
        (points, line) => points + (line.productPricePoint ?? 0) * returnedNum(line),
        0,
      )

/** Of the account's assets only the others are told apart, and those may be rounded up. */
export const walletRefundOf = (record: ReturnRecord) => {
  const { actualReturnCommission, actualReturnGiftCard, actualReturnPointMoney } = record
  const others = sum(actualReturnCommission, actualReturnGiftCard, actualReturnPointMoney)
  return Math.max(0, sum(assetRefundOf(record), -others))
}
