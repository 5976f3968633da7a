import { incomeKindsBySource } from '@/api/codes/earning'
import type { MakerIncomeDetail, MakerIncomeRecord } from '@/api/income'
import { parseRecord } from '@/utils/request/json-text'

/**
 * Returns the details of the order or return that an income comes from. Returns an empty object if they can't be read.
 */
export const incomeDetailOf = ({ changeDetail }: MakerIncomeRecord): MakerIncomeDetail =>
  parseRecord(changeDetail) ?? {}

/**
 * Returns the code of the order or return that has caused an income or a deduction. Other movements, such as
 * withdrawals, have none.
 */
export function incomeSourceCodeOf(income: MakerIncomeRecord) {
  const { orderCode, returnCode } = incomeDetailOf(income)
  if (incomeKindsBySource.order.includes(income.processType)) return orderCode
  if (incomeKindsBySource.return.includes(income.processType)) return returnCode
}
