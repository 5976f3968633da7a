import { incomeKindsBySource } from '@/api/codes/earning'
import type { MakerIncomeDetail, MakerIncomeRecord } from '@/api/income'
import { parseRecord } from '@/utils/request/json-text'

/**
 * Returns details of the order that an income comes from, or of the return that caused a deduction. Returns an empty
 * object if there are none.
 */
export const incomeDetailOf = ({ changeDetail }: MakerIncomeRecord): MakerIncomeDetail =>
  parseRecord(changeDetail) ?? {}

/**
 * Returns the code of the order or return that caused an income or deduction. Other transactions, such as withdrawals,
 * have no such code.
 */
export function incomeSourceCodeOf(income: MakerIncomeRecord) {
  const { orderCode, returnCode } = incomeDetailOf(income)
  if (incomeKindsBySource.order.includes(income.processType)) return orderCode
  if (incomeKindsBySource.return.includes(income.processType)) return returnCode
}
